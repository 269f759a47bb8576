/*
 * Binds a `Toggle` to a form field whose value may be a boolean, a text or a number. `normalizer`
 * runs once per change, and its result goes first to the form and then to `onChange`.
 */
import { useId, type ReactNode } from "react";
import { Toggle, type ToggleProps } from "../../inputs/Toggle";
import { unchanged, type FieldBinding } from "./field-binding";

interface CustomToggleFieldProps extends FieldBinding<unknown>, Omit<ToggleProps, "form" | "onChange"> {
  label?: ReactNode;
  normalizer?: (isChecked: boolean) => unknown;
  onChange?: (name: string, value: unknown) => void;
}

/**
 * Compared strictly, so "TRUE" and 2 read as off, as do null and undefined.
 */
const ON: readonly unknown[] = ["true", "1", "yes", "on", true, 1];

/** A switch over a value that older records hold as a text or a number. */
export function CustomToggleField({
  field,
  form,
  label,
  normalizer = unchanged,
  onChange,
  ...rest
}: CustomToggleFieldProps) {
  // Keeps ids apart when several switches share a field name.
  const ownId = useId();
  return (
    <Toggle
      id={`${field.name}_${ownId}`}
      name={field.name}
      onText={label}
      {...rest}
      checked={ON.includes(field.value)}
      onChange={(_, isChecked) => {
        const value = normalizer(isChecked);
        form.setFieldValue(field.name, value);
        onChange?.(field.name, value);
      }}
    />
  );
}
