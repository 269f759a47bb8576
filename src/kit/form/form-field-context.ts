import { createContext, useContext } from "react";

interface FormFieldState {
  error: boolean;
  required?: boolean;
  /** Ids of the elements that describe the field, separated by blanks. */
  describedBy?: string;
}

export const FormFieldContext = createContext<FormFieldState>({ error: false });

/** Where a control says why what was typed in it didn't become the value: to the field of the form around it. */
export const RefusalContext = createContext<((reason: string | undefined) => void) | undefined>(undefined);

interface OwnAria {
  error?: unknown;
  "aria-invalid"?: React.AriaAttributes["aria-invalid"];
  "aria-describedby"?: string;
  "aria-required"?: React.AriaAttributes["aria-required"];
}

/** What a field tells assistive technology: its own properties first, then those of the frame around it. */
export function useFieldAria(own: OwnAria) {
  const field = useContext(FormFieldContext);
  return {
    "aria-invalid": own["aria-invalid"] ?? (Boolean(own.error) || field.error || undefined),
    "aria-describedby": own["aria-describedby"] ?? field.describedBy,
    "aria-required": own["aria-required"] ?? field.required,
  };
}

export const isInvalid = (value: React.AriaAttributes["aria-invalid"]): boolean =>
  value !== undefined && value !== false && value !== "false";
