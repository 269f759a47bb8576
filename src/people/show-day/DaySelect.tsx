/*
 * Offers the show days in a select and hands the choice back as a filter value: picking the day
 * that equals start reports "", any other day reports its date.
 */
import { Select } from "@/kit/select/Select";
import { useShowDayLabels } from "./useShowDayLabels";
import type { ShowDay } from "./show-days";

interface DaySelectProps {
  days: ShowDay[];
  value: string;
  /** The day that opens by itself, which is another one tomorrow. */
  start: string;
  /** "" for the day that opens by itself. */
  onChange: (day: string) => void;
  className?: string;
}

export function DaySelect({ days, value, start, onChange, className }: DaySelectProps) {
  const { t, dayLabel } = useShowDayLabels();
  // Build and break days carry their kind after the date; for other kinds the false entry is
  // filtered out, so no lone separator is left.
  const options = days.map(({ date, kind }) => ({
    value: date,
    label: [dayLabel(date), ["build", "break"].includes(kind) && t(`productionDays.kinds.${kind}`)]
      .filter(Boolean)
      .join(" · "),
  }));
  // A value that isn't among the days, such as one from an old address, still shows under its own
  // date.
  return (
    <Select
      className={className}
      ariaLabel={t("daySheets.day")}
      options={options}
      value={options.find((option) => option.value === value) ?? { value, label: dayLabel(value) }}
      onChange={(option) => option && onChange(option.value === start ? "" : option.value)}
    />
  );
}
