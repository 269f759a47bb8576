/*
 * Offers a fixed set of durations in minutes and words them in hours and minutes. Inside the
 * select 0 stands for "not set": null and undefined come in as 0, and 0 goes out as null.
 */
import { useTranslation } from "react-i18next";
import { Select } from "@/kit/select/Select";

const PRESETS = [15, 30, 60, 90, 120, 180, 240, 480];

/** "1 h 30 min" */
export function useDuration() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "workload" });
  // 90 gives 1 and 30; 120 gives 2 and 0, which is worded in hours alone.
  return (total: number) => {
    const [hours, minutes] = [Math.floor(total / 60), total % 60];
    return minutes ? t("hoursMinutes", { hours, minutes }) : t("hours", { hours });
  };
}

interface EstimateSelectProps {
  minutes: number | null | undefined;
  /** Null for "Not set". */
  onChange: (minutes: number | null) => void;
  id?: string;
  ariaLabel?: string;
  size?: "default" | "sm";
  disabled?: boolean;
}

/** How long a task takes. */
export function EstimateSelect({ minutes, onChange, ...rest }: EstimateSelectProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "taskEstimate" });
  const write = useDuration();
  const current = minutes || 0;
  // An estimate outside the presets joins them, or the select would have no option to show for it:
  // 45 lands between 30 and 60. The Set drops it where it is a preset or 0 already.
  const choices = [...new Set([0, ...PRESETS, current])].toSorted((one, other) => one - other);
  const options = choices.map((value) => ({ value, label: value ? write(value) : t("none") }));
  return (
    <Select
      {...rest}
      options={options}
      value={options.find(({ value }) => value === current)}
      onChange={(option) => option && option.value !== current && onChange(option.value || null)}
    />
  );
}
