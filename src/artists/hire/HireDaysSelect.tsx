/*
 * A select for several days that works on plain day strings and hands them back sorted, in
 * whatever order they were picked.
 */
import { Select } from "@/kit/select/Select";
import { useHireListsFormat } from "../useHireListsFormat";

interface HireDaysSelectProps {
  id?: string;
  /** Those that are offered; chosen ones stay among them. */
  days: readonly string[];
  value: readonly string[];
  onChange: (days: string[]) => void;
}

export function HireDaysSelect({ id, days, value, onChange }: HireDaysSelectProps) {
  const { t, day } = useHireListsFormat();
  // One function makes both the options and the chosen values, so their labels agree.
  const optionOf = (each: string) => ({ value: each, label: day(each) });
  // The Set drops days that are both offered and chosen. Sorting is by text, which puts year-first
  // dates in time order.
  return (
    <Select
      isMulti
      id={id}
      closeMenuOnSelect={false}
      placeholder={t("fields.daysPlaceholder")}
      options={[...new Set([...days, ...value])].toSorted().map(optionOf)}
      value={value.map(optionOf)}
      onChange={(options) => onChange(options.map((option) => option.value).toSorted())}
    />
  );
}
