/*
 * A row or column of buttons of which the one matching `value` looks pressed. It keeps no state: a
 * press reports the option's value, and the choice moves when the caller passes that back. The
 * layout flags decide between a grid of equal columns and a flex box.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { fadeEdges } from "../layout/fade-edges";

interface SegmentOption<Value> {
  /**
   * Has to be unique as text too, since it becomes the React key: 1 and "1" would clash.
   */
  value: Value;
  /**
   * Plain text, because it also names the button when just the icon is in view.
   */
  label: string;
  /**
   * Without an icon the label stays visible, whatever the flags for hiding it say.
   */
  icon?: ReactNode;
  /**
   * The button can still be focused, as it is marked with `aria-disabled` and its click is
   * ignored.
   */
  disabled?: boolean;
}

interface SegmentedSwitchProps<Value> {
  options: readonly SegmentOption<Value>[];
  /**
   * With null or undefined no option looks chosen, unless one has that very value.
   */
  value: Value | null | undefined;
  /**
   * Also called when the option already chosen is pressed again.
   */
  onChange: (value: Value) => void;
  ariaLabel?: string;
  ariaDescribedBy?: string;
  size?: "small" | "medium" | "large";
  /** The chosen option shows only its icon. */
  hideActiveLabel?: boolean;
  /** Every option shows only its icon. */
  iconsOnly?: boolean;
  /** Options are as wide as their content, not all alike. */
  isAutoWidth?: boolean;
  isFullWidth?: boolean;
  wrap?: boolean;
  stackOnSmallScreens?: boolean;
  /**
   * A column on screens of any width, whereas `stackOnSmallScreens` goes back to a row on wider
   * ones.
   */
  isStacked?: boolean;
  walkthroughId?: string;
  className?: string;
}

const SIZES = {
  small: "tw:min-h-7 tw:px-2.5 tw:text-sm",
  medium: "tw:min-h-8 tw:px-3 tw:text-base",
  large: "tw:min-h-9 tw:px-4 tw:text-base",
};

/**
 * `const` keeps literal types: options "day" and "week" make `onChange` take "day" | "week" rather
 * than any string.
 */
export function SegmentedSwitch<const Value extends string | number | boolean>({
  options,
  value,
  onChange,
  ariaLabel,
  ariaDescribedBy,
  size = "medium",
  hideActiveLabel = false,
  iconsOnly = false,
  isAutoWidth = false,
  isFullWidth = false,
  wrap = false,
  stackOnSmallScreens = false,
  isStacked = false,
  walkthroughId,
  className,
}: SegmentedSwitchProps<Value>) {
  // Equal columns can't go with content widths, wrapping or stacking, so any of these switches to
  // flex.
  const isEven = !isAutoWidth && !wrap && !stackOnSmallScreens && !isStacked;
  return (
    <div
      ref={fadeEdges}
      role="group"
      aria-label={ariaLabel}
      aria-describedby={ariaDescribedBy}
      data-walkthrough={walkthroughId}
      className={cn(
        "tw:max-w-full tw:gap-0.5 tw:overflow-x-auto tw:rounded-control tw:bg-sunken tw:p-0.5 tw:[scrollbar-width:none]",
        isEven ? "tw:grid tw:auto-cols-[1fr] tw:grid-flow-col" : "tw:flex",
        isFullWidth ? "tw:w-full" : "tw:w-fit",
        wrap && "tw:flex-wrap",
        stackOnSmallScreens && "tw:max-sm:w-full tw:max-sm:flex-col",
        isStacked && "tw:w-full tw:flex-col",
        className,
      )}
    >
      {options.map((option) => {
        // Strict comparison: the number 1 does not choose an option whose value is "1".
        const isChosen = option.value === value;
        return (
          <button
            key={String(option.value)}
            type="button"
            aria-label={option.label}
            title={iconsOnly ? option.label : undefined}
            aria-pressed={isChosen}
            aria-disabled={option.disabled || undefined}
            aria-describedby={ariaDescribedBy}
            onClick={() => !option.disabled && onChange(option.value)}
            className={cn(
              "tw:inline-flex tw:shrink-0 tw:items-center tw:justify-center tw:gap-1.5 tw:rounded-[6px] tw:font-medium tw:whitespace-nowrap tw:text-ink-soft tw:-outline-offset-2 tw:transition-colors tw:hover:text-ink tw:pointer-coarse:min-h-10",
              SIZES[size],
              isFullWidth && "tw:grow",
              stackOnSmallScreens && "tw:max-sm:min-h-11 tw:max-sm:whitespace-normal",
              isStacked && "tw:min-h-11 tw:whitespace-normal tw:pointer-coarse:min-h-11",
              isChosen && "tw:bg-surface tw:text-ink tw:shadow-raised",
              option.disabled && "tw:cursor-not-allowed tw:text-ink-disabled tw:hover:text-ink-disabled",
            )}
          >
            {option.icon}
            {!((iconsOnly || (hideActiveLabel && isChosen)) && option.icon) && option.label}
          </button>
        );
      })}
    </div>
  );
}
