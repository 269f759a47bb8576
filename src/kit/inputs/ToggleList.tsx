/*
 * Draws a chip for all items and one for each of them. It keeps no selection: a press works out
 * the whole new list from `selected` and hands it over, and the chips change once the caller
 * passes it back.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { Hint } from "../popups/Hint";
import { SelectableTile } from "./SelectableTile";

interface ToggleListProps<Value> {
  items: readonly { value: Value; label: ReactNode }[];
  /** None selected means all of them. */
  selected: readonly Value[];
  /** Receives the selection after a press. */
  onToggle: (selected: Value[]) => void;
  allLabel: ReactNode;
  hint?: string;
  ariaLabel?: string;
  disabled?: boolean;
  className?: string;
}

/** Narrows something to a few of its items, or leaves it at all of them. */
export function ToggleList<Value extends string | number>({
  items,
  selected,
  onToggle,
  allLabel,
  hint,
  ariaLabel,
  disabled,
  className,
}: ToggleListProps<Value>) {
  return (
    <fieldset
      aria-label={ariaLabel}
      disabled={disabled}
      className={cn("tw:flex tw:min-w-0 tw:flex-col tw:gap-1.5", className)}
    >
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <SelectableTile variant="chip" selected={selected.length === 0} onClick={() => onToggle([])}>
          {allLabel}
        </SelectableTile>
        {items.map(({ value, label }) => {
          const isOn = selected.includes(value);
          // Builds a new array and leaves the caller's untouched. Additions go to the end, so the
          // order is that of the presses: from [1, 2], pressing 1 gives [2], and pressing it again
          // [2, 1]. Taking away the last value gives [], which selects the chip for all.
          const next = isOn ? selected.filter((other) => other !== value) : [...selected, value];
          return (
            <SelectableTile key={value} variant="chip" selected={isOn} onClick={() => onToggle(next)}>
              {label}
            </SelectableTile>
          );
        })}
      </div>
      {hint && <Hint text={hint} />}
    </fieldset>
  );
}
