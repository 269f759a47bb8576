/*
 * Draws a native radio button with a look of its own and an optional label. The mark is the
 * button's own border, which grows to 5px when checked and leaves a dot in the middle, so no icon
 * is needed. Grouping and choice stay with the native input, which gets `name`, `value`, `checked`
 * and the handlers through `rest`.
 */
import type { ComponentPropsWithRef, ReactNode } from "react";
import { cn } from "../cn";

interface TwRadioProps extends Omit<ComponentPropsWithRef<"input">, "type"> {
  label?: ReactNode;
}

/**
 * `className` styles the label around the button, not the button.
 */
export function TwRadio({ label, disabled = false, className, ...rest }: TwRadioProps) {
  return (
    <label
      className={cn(
        "tw:relative tw:inline-flex tw:min-w-0 tw:items-start tw:gap-2.5 tw:text-base tw:text-ink",
        disabled ? "tw:cursor-not-allowed tw:text-ink-disabled" : "tw:cursor-pointer",
        className,
      )}
    >
      <input
        {...rest}
        type="radio"
        disabled={disabled}
        className={cn(
          "tw:relative tw:mt-px tw:size-[18px] tw:shrink-0 tw:cursor-[inherit] tw:appearance-none tw:rounded-full tw:border tw:border-line-field tw:bg-surface tw:transition-[border-width,border-color]",
          "tw:pointer-coarse:before:absolute tw:pointer-coarse:before:-inset-3",
          "tw:not-disabled:not-checked:hover:border-ink-faint tw:checked:border-[5px] tw:not-disabled:checked:border-accent",
          "tw:disabled:border-line tw:disabled:bg-sunken tw:disabled:checked:border-ink-disabled tw:disabled:checked:bg-surface",
        )}
      />
      {label != null && label !== "" && <span className="tw:min-w-0">{label}</span>}
    </label>
  );
}
TwRadio.displayName = "TwRadio";
