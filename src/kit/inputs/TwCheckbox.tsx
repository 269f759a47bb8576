/*
 * Draws a native checkbox with a look of its own, an optional label and a third, indeterminate
 * state. The input remains the real control; the icon above it only shows the state and lets
 * presses through. The tick follows the input by CSS alone, while the indeterminate flag has to be
 * written to the element after rendering.
 */
import { Check, Minus } from "lucide-react";
import {
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  type ComponentPropsWithoutRef,
  type ReactNode,
  type Ref,
} from "react";
import { cn } from "../cn";
import { isInvalid, useFieldAria } from "../form/form-field-context";

interface TwCheckboxProps extends Omit<ComponentPropsWithoutRef<"input">, "type"> {
  label?: ReactNode;
  labelClassName?: string;
  /**
   * Affects the look only and goes before `checked`: while it is true, the dash stands in place of
   * the tick.
   */
  indeterminate?: boolean;
  ref?: Ref<HTMLInputElement>;
}

export function TwCheckbox({
  label,
  labelClassName,
  indeterminate = false,
  disabled = false,
  className,
  ref,
  ...rest
}: TwCheckboxProps) {
  const input = useRef<HTMLInputElement>(null);
  // Both the component and its caller need the element, so the own ref holds it and this passes it
  // on. The input is drawn in every case, so the ref is filled by the time this runs.
  useImperativeHandle(ref, () => input.current!, []);
  // React has no attribute for the third state, and every press clears it.
  useLayoutEffect(() => {
    // Has no dependency list on purpose: after a press the prop may still be true, and an effect
    // that waited for it to change wouldn't set the flag again.
    if (input.current) input.current.indeterminate = indeterminate;
  });
  const aria = useFieldAria(rest);
  // Hides the icon until something shows it. The dash is visible whenever it is drawn; the tick
  // relies on `peer-checked`, which works only while the icon comes after the input under the same
  // parent.
  const mark =
    "tw:pointer-events-none tw:absolute tw:inset-0 tw:m-auto tw:text-on-accent tw:opacity-0 tw:forced-colors:text-[CanvasText]";
  return (
    <label
      className={cn(
        "tw:relative tw:inline-flex tw:min-w-0 tw:items-start tw:gap-2.5 tw:text-base tw:text-ink",
        disabled ? "tw:cursor-not-allowed tw:text-ink-disabled" : "tw:cursor-pointer",
        className,
      )}
    >
      <span className="tw:relative tw:mt-px tw:size-[18px] tw:shrink-0">
        <input
          {...rest}
          aria-describedby={aria["aria-describedby"]}
          aria-invalid={aria["aria-invalid"]}
          type="checkbox"
          disabled={disabled}
          ref={input}
          className={cn(
            "tw:peer tw:block tw:size-full tw:cursor-[inherit] tw:appearance-none tw:rounded-tag tw:border tw:border-line-field tw:bg-surface tw:transition-colors",
            // Enlarges what a finger can hit.
            "tw:pointer-coarse:before:absolute tw:pointer-coarse:before:-inset-3",
            "tw:not-disabled:hover:border-ink-faint tw:checked:border-accent tw:checked:bg-accent tw:indeterminate:border-accent tw:indeterminate:bg-accent",
            "tw:disabled:border-line tw:disabled:bg-sunken tw:disabled:checked:border-transparent tw:disabled:checked:bg-ink-disabled",
            isInvalid(aria["aria-invalid"]) && "tw:border-danger",
          )}
        />
        {indeterminate ? (
          <Minus aria-hidden size={14} strokeWidth={3} className={cn(mark, "tw:opacity-100")} />
        ) : (
          <Check aria-hidden size={14} strokeWidth={3} className={cn(mark, "tw:peer-checked:opacity-100")} />
        )}
      </span>
      {label != null && label !== "" && <span className={cn("tw:min-w-0", labelClassName)}>{label}</span>}
    </label>
  );
}
TwCheckbox.displayName = "TwCheckbox";
