/*
 * Draws one tab as a button that takes its selection, look and place in the Tab order from the
 * context of the group around it. A click, Enter or Space hands the value to the group's `choose`;
 * other keys go to `moveFocus`, which shifts the focus along the strip and leaves the selection
 * alone.
 */
import { useContext, type KeyboardEvent, type ReactNode } from "react";
import { cn } from "../cn";
import { OverlayTrigger } from "../popups/OverlayTrigger";
import { TAB_LOOKS } from "./tab-looks";
import { TabsContext } from "./tabs-context";

export interface TabProps<Value extends string | number = string | number> {
  value: Value;
  label: ReactNode;
  name?: string;
  disabled?: boolean;
  /** Says why the tab can't be chosen. */
  disabledTooltip?: ReactNode;
  walkthroughId?: string;
  className?: string;
}

/**
 * Both arrows wrap around. With 4 tabs, ArrowRight from the last gives (3 + 1) % 4 = 0, and
 * ArrowLeft from the first gives (0 - 1 + 4) % 4 = 3; without the added count the remainder would
 * be -1.
 */
const STEPS: Partial<Record<string, (index: number, count: number) => number>> = {
  ArrowRight: (index, count) => (index + 1) % count,
  ArrowLeft: (index, count) => (index - 1 + count) % count,
  Home: () => 0,
  End: (_, count) => count - 1,
};

function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const next = STEPS[event.key];
  const strip = event.currentTarget.closest('[role="tablist"]');
  if (!next || !strip) return;
  // Only reached for the four keys in `STEPS`, so Tab and the rest keep their normal effect.
  event.preventDefault();
  // Disabled tabs can't take the focus, so they are left out before the index is worked out.
  const tabs = [...strip.querySelectorAll<HTMLElement>('[role="tab"]:not(:disabled)')];
  tabs[next(tabs.indexOf(event.currentTarget), tabs.length)]?.focus();
}

export function Tab({ value, label, name, disabled = false, disabledTooltip, walkthroughId, className }: TabProps) {
  const group = useContext(TabsContext);
  if (!group) throw new Error("Tab must be used inside TabsGroup");
  const isSelected = group.selectedValue === value;
  const look = TAB_LOOKS[group.variant];
  const choose = () => {
    if (!disabled) group.choose(value, name ?? group.name);
  };

  const tab = (
    <button
      type="button"
      role="tab"
      data-walkthrough={walkthroughId}
      aria-selected={isSelected}
      tabIndex={group.reachable === value ? 0 : -1}
      disabled={disabled}
      onClick={choose}
      onKeyDown={(event) => {
        if (event.key !== "Enter" && event.key !== " ") return moveFocus(event);
        // Without this, Enter would also set off the button's own click and choose twice.
        event.preventDefault();
        choose();
      }}
      className={cn(
        look.tab,
        "tw:disabled:pointer-events-none tw:disabled:text-ink-disabled",
        isSelected && look.chosen,
        className,
      )}
    >
      {label}
    </button>
  );
  return disabled && disabledTooltip ? (
    <OverlayTrigger tooltip={disabledTooltip} placement="top" offsetValue={6}>
      {tab}
    </OverlayTrigger>
  ) : (
    tab
  );
}
