/*
 * Draws one checkbox per option and keeps no state: what is ticked comes from `value`, and a
 * change hands the caller a whole new array.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { TwCheckbox } from "./TwCheckbox";

interface CheckboxGroupProps<Value extends string | number> {
  id?: string;
  label?: string;
  options: readonly { value: Value; label: ReactNode; disabled?: boolean }[];
  /**
   * A value that matches no option is not shown, but stays in the array that `onChange` gets.
   */
  value: readonly Value[];
  disabled?: boolean;
  /** For short choices, in a line. */
  isInline?: boolean;
  onChange: (value: Value[]) => void;
}

/** Any of a few choices, all in view. */
export function CheckboxGroup<Value extends string | number>(props: CheckboxGroupProps<Value>) {
  const { id, label, options, value, disabled, isInline, onChange } = props;
  // The toggled choice is taken out first and put back at the end if ticked, so it can't appear
  // twice: with ["a", "b"], unticking "a" gives ["b"], and ticking it again gives ["b", "a"].
  const others = (choice: Value) => value.filter((each) => each !== choice);
  return (
    <fieldset
      id={id}
      aria-label={label}
      className={cn("tw:flex tw:min-w-0 tw:items-start tw:gap-3", isInline ? "tw:flex-wrap tw:gap-x-5" : "tw:flex-col")}
    >
      {options.map((option) => (
        <TwCheckbox
          key={option.value}
          label={option.label}
          checked={value.includes(option.value)}
          disabled={disabled || option.disabled}
          onChange={({ target }) => onChange([...others(option.value), ...(target.checked ? [option.value] : [])])}
        />
      ))}
    </fieldset>
  );
}
