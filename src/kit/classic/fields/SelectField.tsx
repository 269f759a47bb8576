/*
 * Binds the kit's select to a form field, for one choice or several. `shared` holds the props that
 * both variants take, and both end in `write`, which normalizes the choice, tells `onChange` and
 * then sets the form. Before `normalizer`, a single choice is the option's value, and several are
 * an array of whole options.
 */
import { cn } from "../../cn";
import { FormControl } from "../../form/FormControl";
import { Select, type SelectOption } from "../../select/Select";
import type { SelectCommonProps } from "../../select/select-props";
import { shownError, unchanged, type BoundFieldProps } from "./field-binding";

type Choice = SelectOption["value"] | SelectOption[] | null | undefined;

interface SelectFieldProps extends BoundFieldProps<Choice>, Partial<SelectCommonProps<SelectOption>> {
  /** The form holds the chosen options, not one value. */
  isMulti?: boolean;
  onChange?: (name: string, value: unknown) => void;
}

export function SelectField({
  field,
  form,
  label,
  required,
  normalizer = unchanged,
  customError,
  showErrorOnlyTouched,
  touchedOnBlur = false,
  options = [],
  isMulti = false,
  onChange,
  onBlur,
  className,
  id = field.name,
  ...rest
}: SelectFieldProps) {
  const { name, value } = field;
  function write(choice: Choice): void {
    const next = normalizer(choice);
    // Runs before the form is set, so anything the handler writes to this same field is replaced
    // by `next`.
    onChange?.(name, next);
    form.setFieldValue(name, next);
  }
  const shared = {
    ...rest,
    id,
    name,
    options,
    onBlur() {
      if (touchedOnBlur) form.setFieldTouched(name, true);
      onBlur?.();
    },
  };

  // A single value is compared as text, so a stored 3 finds the option "3"; clearing it passes ""
  // to `write`. With `isMulti`, a value that isn't an array counts as no choice.
  return (
    <FormControl
      label={label}
      required={required}
      htmlFor={id}
      error={shownError({ field, form }, customError, showErrorOnlyTouched)}
      className={cn("tw:mb-4", className)}
    >
      {isMulti ? (
        <Select {...shared} isMulti value={Array.isArray(value) ? value : []} onChange={write} />
      ) : (
        <Select
          {...shared}
          value={options.find((option) => String(option.value) === String(value))}
          onChange={(option) => write(option?.value ?? "")}
        />
      )}
    </FormControl>
  );
}
