/*
 * Binds a `Toggle` to a form field, reading the field's value as a boolean and writing a change
 * back through `normalizer`. The span around it stops clicks from bubbling, so a clickable row
 * that holds the field doesn't react to them.
 */
import type { ReactNode } from "react";
import { Toggle, type ToggleProps } from "../../inputs/Toggle";
import { unchanged, type FieldBinding } from "./field-binding";

export interface CheckboxFieldProps extends FieldBinding<unknown>, Omit<ToggleProps, "form" | "onChange"> {
  label?: ReactNode;
  normalizer?: (isChecked: boolean) => unknown;
  /**
   * Gets the plain boolean, not what `normalizer` made of it.
   */
  onChange?: (name: string, isChecked: boolean) => void;
}

export function CheckboxField({
  field,
  form,
  label,
  title,
  normalizer = unchanged,
  onChange,
  ...rest
}: CheckboxFieldProps) {
  return (
    <span role="presentation" className="tw:flex" onClick={(event) => event.stopPropagation()}>
      <Toggle
        id={field.name}
        name={field.name}
        onText={label ?? title}
        checked={Boolean(field.value)}
        {...rest}
        onChange={(_, isChecked) => {
          form.setFieldValue(field.name, normalizer(isChecked));
          onChange?.(field.name, isChecked);
        }}
      />
    </span>
  );
}
