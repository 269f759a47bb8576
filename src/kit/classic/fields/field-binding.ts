import { getIn, type FieldInputProps } from "formik";
import type { ReactNode } from "react";

/** What the form library hands to the component of a `<Field>`. */
export interface FieldBinding<Value> {
  field: FieldInputProps<Value>;
  form: {
    touched: object;
    errors: object;
    setFieldValue: (name: string, value: unknown) => unknown;
    setFieldTouched: (name: string, isTouched: boolean, shouldValidate?: boolean) => unknown;
  };
}

export interface BoundFieldProps<Value, Raw = Value> extends FieldBinding<Value> {
  /** Turns what the control gives into what the form holds. */
  normalizer?: (raw: Raw) => unknown;
  label?: ReactNode;
  required?: boolean;
  /** Replaces the form's error. */
  customError?: string;
  showErrorOnlyTouched?: boolean;
  touchedOnBlur?: boolean;
}

export const unchanged = <Value>(value: Value): Value => value;

/** The error that a bound field shows now: by default none until the user has been there. */
export function shownError(
  { field, form }: { field: { name: string }; form: { touched: object; errors: object } },
  customError?: string,
  showErrorOnlyTouched = true,
): string | undefined {
  const error: unknown = customError || getIn(form.errors, field.name);
  const isDue = !showErrorOnlyTouched || Boolean(getIn(form.touched, field.name));
  return isDue && typeof error === "string" ? error : undefined;
}
