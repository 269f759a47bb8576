import { Suspense } from "react";
import { useTranslation } from "react-i18next";
import { lazyPart } from "../lazy-part";
import { cn } from "../cn";
import { Select } from "../select/Select";
import { asDayText, parseDateValue, type DateLimits } from "./date-values";
import { isPeriodPreset, periodDays, type PeriodPreset } from "./period";

const DatePicker = lazyPart(async () => (await import("./DatePicker")).DatePicker);

interface PeriodPickerProps extends Pick<DateLimits, "minDate" | "maxDate"> {
  /** A preset's name or two days; `periodDays` gives the days of either. */
  value: string;
  onChange: (period: string) => void;
  presets?: readonly PeriodPreset[];
  /** Today where the report's days are counted, if not in the viewer's own zone. */
  today?: Date;
  /** The accessible name. */
  label?: string;
  /** What the choice of one's own days is called. */
  customLabel?: string;
  id?: string;
  className?: string;
}

const USUAL: PeriodPreset[] = ["last7Days", "last30Days", "last90Days", "thisYear"];

/** The days that a report covers: a preset, or days of one's own, which start as those of the last preset. */
export function PeriodPicker(props: PeriodPickerProps) {
  const { value, onChange, today, presets = USUAL, label, customLabel, id, className, ...limits } = props;
  const { t } = useTranslation();
  const custom = { value: "custom", label: customLabel ?? t("datePresets.custom") };
  const optionOf = (preset: PeriodPreset) => ({ value: preset, label: t(`datePresets.${preset}`) });
  const { from, to } = periodDays(value, today);
  const ownDays = from ? `${from}..${to}` : custom.value;
  return (
    <div className={cn("tw:flex tw:gap-2 tw:max-sm:w-full tw:max-sm:flex-col", className)}>
      <Select
        id={id}
        ariaLabel={label ?? t("dateRangePicker.label")}
        className="tw:grow tw:sm:w-40"
        options={[...presets.map(optionOf), custom]}
        value={isPeriodPreset(value) ? optionOf(value) : custom}
        onChange={(option) => option && onChange(option === custom ? ownDays : option.value)}
      />
      {!isPeriodPreset(value) && (
        <Suspense fallback={<div className="tw:grow tw:sm:w-64" />}>
          <DatePicker
            {...limits}
            selectsRange
            ariaLabel={t("dateRangePicker.placeholder")}
            placeholder={t("dateRangePicker.placeholder")}
            className="tw:grow tw:sm:w-64"
            range={[parseDateValue(from), parseDateValue(to)]}
            onChange={([first, last]) => first && last && onChange(`${asDayText(first)}..${asDayText(last)}`)}
          />
        </Suspense>
      )}
    </div>
  );
}
