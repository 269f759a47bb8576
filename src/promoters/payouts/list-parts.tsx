import { useEffect } from "react";
import { Select } from "@/kit/select/Select";
import { parsePayoutFailure } from "../commission/commission-failures";
import type { CommissionTenant } from "../commission-paths";

/** What the payouts page gives each of its views. */
export interface PayoutsViewProps {
  brand: CommissionTenant;
  /** Opens a record's drawer over the view. */
  onOpen: (recordId: string) => void;
  /** The user may not see payouts at all. */
  onRefused: (failure: unknown) => void;
}

const REFUSALS = ["not_available", "not_allowed", "forbidden"];

export function useRefusal({ error }: { error: unknown }, onRefused: PayoutsViewProps["onRefused"]): void {
  useEffect(() => {
    if (error && REFUSALS.includes(parsePayoutFailure(error).code ?? "")) onRefused(error);
  }, [error, onRefused]);
}

interface ListFilterProps {
  label: string;
  /** What the list shows without this filter. */
  all: string;
  options: { value: string; label: string }[];
  value: string;
  onChange: (value: string) => void;
}

export const ListFilter = ({ label, all, options, value, onChange }: ListFilterProps) => (
  <Select
    isClearable
    ariaLabel={label}
    placeholder={all}
    options={options}
    value={options.find((option) => option.value === value) ?? null}
    onChange={(option) => onChange(option?.value ?? "")}
  />
);
