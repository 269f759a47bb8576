/*
 * A searchable select for one act, which maps between null outside and "" inside, the value of the
 * "No act" option. An act id that is not among the acts shows the placeholder.
 */
import { Select } from "@/kit/select/Select";
import { useHireListsFormat } from "../useHireListsFormat";
import type { HireActOption } from "./useHireActs";

interface HireActSelectProps {
  id?: string;
  acts: readonly HireActOption[];
  value: string | null;
  onChange: (actId: string | null) => void;
  /** Whether "No act" can be chosen. */
  allowNone?: boolean;
}

export function HireActSelect({ id, acts, value, onChange, allowNone = true }: HireActSelectProps) {
  const { t } = useHireListsFormat();
  // With allowNone false there is no "" option, so null finds no match and the select stays empty.
  const options = [
    ...(allowNone ? [{ value: "", label: t("fields.noAct") }] : []),
    ...acts.map((act) => ({ value: act.id, label: act.name })),
  ];
  return (
    <Select
      id={id}
      isSearchable
      placeholder={t("fields.actPlaceholder")}
      options={options}
      value={options.find((option) => option.value === (value ?? "")) ?? null}
      onChange={(option) => onChange(option?.value || null)}
    />
  );
}
