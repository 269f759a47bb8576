/*
 * Draws a strip of tabs and shares the selection and a `choose` function with them through a
 * context. Choosing only calls `onChange`; the strip changes once the caller passes the new
 * `selectedValue` back. The key handler moves the focus and leaves the selection alone.
 */
import { useEffect, useMemo, useRef, type KeyboardEvent } from "react";
import { cn } from "./cn";
import { Tab, type TabProps } from "./Tab";
import { TabsContext } from "./tabs-context";

export interface TabsGroupProps<Value extends string | number> {
  tabs: readonly TabProps<Value>[];
  selectedValue: Value | null | undefined;
  onChange: (value: Value, name: string | undefined) => void;
  name?: string;
  className?: string;
  "aria-label"?: string;
  "aria-labelledby"?: string;
  "data-walkthrough"?: string;
}

/**
 * Maps a key to the index that gets the focus next. The arrows wrap: of 3 tabs, right from 2 gives
 * 3 % 3 = 0, and left from 0 gives (0 - 1 + 3) % 3 = 2. Without the added `count` that would be
 * -1.
 */
const STEPS: Partial<Record<string, (index: number, count: number) => number>> = {
  ArrowRight: (index, count) => (index + 1) % count,
  ArrowLeft: (index, count) => (index - 1 + count) % count,
  Home: () => 0,
  End: (_, count) => count - 1,
};

/** A strip of tabs; the caller owns the selection and shows what belongs to it. */
export function TabsGroup<Value extends string | number>({
  tabs,
  selectedValue,
  onChange,
  name,
  className,
  ...rest
}: TabsGroupProps<Value>) {
  const strip = useRef<HTMLDivElement>(null);
  const usable = tabs.filter((tab) => !tab.disabled);
  // Falls back to the first enabled tab when the selected one is missing or disabled; undefined if
  // none is enabled.
  const reachable = (usable.find((tab) => tab.value === selectedValue) ?? usable[0])?.value;

  const state = useMemo(
    () => ({
      selectedValue,
      name,
      reachable,
      choose: (value: string | number, tabName: string | undefined) => {
        // Finding the tab again turns the context's loose `string | number` back into `Value`. A
        // value that no tab has is ignored.
        const tab = tabs.find((one) => one.value === value);
        if (tab) onChange(tab.value, tabName);
      },
    }),
    [selectedValue, name, reachable, tabs, onChange],
  );

  // On narrow screens the strip scrolls; the selected tab stays in sight.
  useEffect(() => {
    const selected = strip.current?.querySelector<HTMLElement>('[aria-selected="true"]');
    const box = strip.current;
    if (!selected || !box || box.scrollWidth <= box.clientWidth) return;
    // Centres the tab: 100 px wide at offset 400 in a strip of 300, it scrolls to 400 - (300 -
    // 100) / 2 = 300. `offsetLeft` counts from the strip because that is `relative`.
    box.scrollTo({ left: selected.offsetLeft - (box.clientWidth - selected.offsetWidth) / 2, behavior: "smooth" });
  }, [selectedValue]);

  const moveFocus = (event: KeyboardEvent<HTMLDivElement>) => {
    const next = STEPS[event.key];
    const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]:not(:disabled)')];
    const index = buttons.findIndex((button) => button === document.activeElement);
    // Leaves other keys, and a focus outside the enabled tabs, to the browser.
    if (!next || index < 0) return;
    event.preventDefault();
    buttons[next(index, buttons.length)]?.focus();
  };

  return (
    <TabsContext value={state}>
      <div
        ref={strip}
        role="tablist"
        onKeyDown={moveFocus}
        {...rest}
        className={cn(
          "tw:relative tw:flex tw:min-w-0 tw:gap-5 tw:overflow-x-auto tw:border-b tw:border-line tw:[scrollbar-width:none]",
          className,
        )}
      >
        {tabs.map((tab) => (
          <Tab key={tab.value} {...tab} />
        ))}
      </div>
    </TabsContext>
  );
}
