/*
 * Joins a multi-line input to its label, hint and error, for use alone or as the component of a
 * Formik `<Field>`.
 */
import type { FieldInputProps } from "formik";
import { useId, type ReactNode } from "react";
import { FormControl } from "../../form/FormControl";
import { Textarea, type TextareaProps } from "../../inputs/Textarea";

export interface TextAreaProps extends Omit<TextareaProps, "form"> {
  field?: Partial<FieldInputProps<string | undefined>>;
  /** Comes with the form library's binding; nothing of it is needed here. */
  form?: unknown;
  label?: ReactNode;
  hint?: ReactNode;
  /**
   * Left out, it hides the error.
   */
  touched?: boolean;
}

/**
 * `rest` is spread after `field`, so a handler given directly replaces the form's. `id` and
 * `value` come last: the label must point at this id, and the fallback "" keeps the input
 * controlled when the form holds undefined.
 */
export function TextArea({
  field,
  form: _form,
  label,
  hint,
  error,
  touched,
  required,
  id: givenId,
  ...rest
}: TextAreaProps) {
  const ownId = useId();
  const id = givenId ?? ownId;
  return (
    <FormControl label={label} htmlFor={id} required={required} hint={hint} error={touched && error}>
      <Textarea {...field} {...rest} id={id} value={rest.value ?? field?.value ?? ""} />
    </FormControl>
  );
}
