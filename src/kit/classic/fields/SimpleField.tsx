/*
 * Binds a text input to a form field, with its label, hint and error. While the user types,
 * `onChange` hears the raw text and the form gets what `normalizer` makes of it; on blur,
 * `onBlurNormalizer` can replace that value. With `disableSet` neither step writes the value, and
 * `onChange` is called on blur as well.
 */
import type { CSSProperties, FocusEvent, ReactNode, SyntheticEvent } from "react";
import { cn } from "../../cn";
import { FormControl } from "../../form/FormControl";
import { Input, type InputProps } from "../../inputs/Input";
import { shownError, unchanged, type BoundFieldProps } from "./field-binding";

interface SimpleFieldProps
  extends BoundFieldProps<string | number | undefined, string>, Omit<InputProps, "form" | "onChange" | "onBlur"> {
  hint?: ReactNode;
  /**
   * Its result is written as it is, without passing through `normalizer`.
   */
  onBlurNormalizer?: (text: string) => string;
  /** The screen writes the form itself. */
  disableSet?: boolean;
  /**
   * The event is a focus event when the call comes from a blur, hence the wide type.
   */
  onChange?: (name: string, text: string, event: SyntheticEvent) => void;
  onBlur?: (text: string, event: FocusEvent) => void;
  formclassname?: string;
  formstyle?: CSSProperties;
}

export function SimpleField({
  field,
  form,
  label,
  required,
  hint,
  normalizer = unchanged,
  onBlurNormalizer,
  customError,
  showErrorOnlyTouched,
  touchedOnBlur = false,
  disableSet = false,
  onChange,
  onBlur,
  formclassname,
  formstyle,
  id = field.name,
  ...rest
}: SimpleFieldProps) {
  const { name } = field;
  return (
    <FormControl
      label={label}
      required={required}
      hint={hint}
      htmlFor={id}
      error={shownError({ field, form }, customError, showErrorOnlyTouched)}
      className={cn("tw:mb-4", formclassname)}
      style={formstyle}
    >
      <Input
        name={name}
        id={id}
        value={field.value ?? ""}
        {...rest}
        onChange={(event) => {
          // Comes before the form's own write, which replaces anything the handler sets on this
          // field.
          onChange?.(name, event.target.value, event);
          if (!disableSet) form.setFieldValue(name, normalizer(event.target.value));
        }}
        onBlur={(event) => {
          // Read once, so `onBlur` gets the text as it stood in the input, not as
          // `onBlurNormalizer` changed it.
          const text = event.target.value;
          if (disableSet) onChange?.(name, onBlurNormalizer?.(text) ?? text, event);
          // Without one there is nothing to write: the bare text would undo what `normalizer` made of it.
          else if (onBlurNormalizer) form.setFieldValue(name, onBlurNormalizer(text));
          // Validating again would judge the value from before the write above.
          if (touchedOnBlur) form.setFieldTouched(name, true, !onBlurNormalizer);
          onBlur?.(text, event);
        }}
      />
    </FormControl>
  );
}
