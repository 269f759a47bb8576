/*
 * Binds the number variant of `Field` to a form value, and shows `customError` when `shownError`
 * yields nothing for the form alone.
 */
import { Field, type FieldProps } from "./Field";
import { shownError, type FieldBinding } from "./field-binding";

interface NumberInputWithArrowsProps extends FieldBinding<string | number | undefined>, Omit<FieldProps, "form"> {
  customError?: string;
  onIncrease?: () => void;
  onDecrease?: () => void;
}

/** Writes nothing and knows no bounds: the screen's handlers do both. */
export function NumberInputWithArrows({
  field,
  form,
  customError,
  onIncrease,
  onDecrease,
  ...rest
}: NumberInputWithArrowsProps) {
  // A missing value becomes "" below, which keeps the input controlled from the first draw. The
  // step handlers come after `rest`, so `onIncrease` and `onDecrease` are what count.
  const binding = { field, form };
  return (
    <Field
      inputMode="numeric"
      id={field.name}
      name={field.name}
      value={field.value ?? ""}
      onBlur={field.onBlur}
      error={shownError(binding) ?? shownError(binding, customError)}
      touched
      {...rest}
      isNumberInput
      handleIncrease={onIncrease}
      handleDecrease={onDecrease}
    />
  );
}
