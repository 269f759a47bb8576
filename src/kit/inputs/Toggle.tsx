/*
 * Draws a switch as a native checkbox with the switch role, inside a label, so that a press on its
 * texts works it too. It keeps no state: a press reports the event and the wanted value, and the
 * switch moves once the caller passes that value back as `checked`. Of the props, `className` goes
 * to the label, and what isn't named goes to the input.
 */
import type { ChangeEvent, ComponentPropsWithoutRef, ReactNode } from "react";
import { cn } from "../cn";
import { useFieldAria } from "../form/form-field-context";

/**
 * The native `onChange` is left out because the one below takes a second argument, and `type`
 * because the component sets it.
 */
export interface ToggleProps extends Omit<ComponentPropsWithoutRef<"input">, "type" | "onChange"> {
  onChange?: (event: ChangeEvent<HTMLInputElement>, checked: boolean) => void;
  onText?: ReactNode;
  offText?: ReactNode;
  /**
   * Stands under the text of the state and is the same for on and off.
   */
  subText?: ReactNode;
  /** Where the texts stand: after the switch (the default), before it, or under it. */
  direction?: "row" | "row-reverse" | "column";
}

export function Toggle({
  checked = false,
  onChange,
  onText,
  offText,
  subText,
  direction = "row",
  disabled = false,
  className,
  ...rest
}: ToggleProps) {
  // Worked out from the input's own props. Its description is set after `rest` is spread, so it
  // takes the place of one passed there.
  const aria = useFieldAria(rest);
  // A missing text is replaced by that of the other state: with `onText` alone, the switch shows
  // it while off as well. Only null and undefined count as missing, so an empty `offText` leaves
  // the off state without a text.
  const text = (checked ? onText : offText) ?? onText ?? offText;
  return (
    <label
      className={cn(
        "tw:relative tw:inline-flex tw:min-w-0 tw:items-start tw:gap-2.5 tw:text-base tw:text-ink",
        direction === "row-reverse" && "tw:flex-row-reverse tw:justify-between",
        direction === "column" && "tw:flex-col tw:gap-1.5",
        disabled ? "tw:cursor-not-allowed tw:text-ink-disabled" : "tw:cursor-pointer",
        className,
      )}
    >
      <input
        {...rest}
        aria-describedby={aria["aria-describedby"]}
        type="checkbox"
        role="switch"
        checked={checked}
        aria-checked={checked}
        disabled={disabled}
        onChange={(event) => onChange?.(event, event.target.checked)}
        className={cn(
          "tw:relative tw:h-5 tw:w-9 tw:shrink-0 tw:cursor-[inherit] tw:appearance-none tw:rounded-full tw:bg-line-field tw:transition-colors tw:checked:bg-accent tw:disabled:bg-line tw:disabled:checked:bg-accent-line",
          "tw:after:absolute tw:after:top-0.5 tw:after:left-0.5 tw:after:size-4 tw:after:rounded-full tw:after:bg-white tw:after:shadow-raised tw:after:transition-transform tw:after:duration-150 tw:after:content-[''] tw:checked:after:translate-x-4",
          "tw:pointer-coarse:before:absolute tw:pointer-coarse:before:-inset-3",
          // A contrast theme takes away all backgrounds but those that opt out.
          "tw:forced-colors:border tw:forced-colors:forced-color-adjust-none tw:forced-colors:border-[CanvasText] tw:forced-colors:bg-[Canvas] tw:forced-colors:checked:bg-[Highlight] tw:forced-colors:after:-mt-px tw:forced-colors:after:-ml-px tw:forced-colors:after:bg-[CanvasText] tw:forced-colors:checked:after:bg-[HighlightText] tw:forced-colors:disabled:border-[GrayText] tw:forced-colors:disabled:after:bg-[GrayText]",
        )}
      />
      {(text || subText) && (
        <span className="tw:flex tw:min-w-0 tw:flex-col tw:wrap-break-word tw:hyphens-auto">
          {text}
          {subText && (
            <span className={cn("tw:text-sm", disabled ? "tw:text-ink-disabled" : "tw:text-ink-soft")}>{subText}</span>
          )}
        </span>
      )}
    </label>
  );
}
