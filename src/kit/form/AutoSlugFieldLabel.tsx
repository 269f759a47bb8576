import type { ReactNode } from "react";
import { FormControlLabel } from "./FormControlLabel";

export interface SlugLabelParts {
  id: string;
  label: ReactNode;
  /** The base address followed by the slug. */
  fullUrl: string;
  required: boolean;
}

/** The label of a slug field, with the whole address where the field is too narrow to show its base. */
export function AutoSlugFieldLabel({ id, label, fullUrl, required }: SlugLabelParts) {
  return (
    <span className="tw:flex tw:min-w-0 tw:flex-col">
      <FormControlLabel htmlFor={id} required={required}>
        {label}
      </FormControlLabel>
      <span className="tw:text-xs tw:wrap-anywhere tw:text-ink-faint tw:sm:hidden">{fullUrl}</span>
    </span>
  );
}
