import { useEffect, useMemo, useRef } from "react";
import { cn } from "../cn";
import { fadeEdges } from "../layout/fade-edges";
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
  const reachable = (usable.find((tab) => tab.value === selectedValue) ?? usable[0])?.value;

  const state = useMemo(
    () => ({
      selectedValue,
      name,
      reachable,
      choose: (value: string | number, tabName: string | undefined) => {
        const tab = tabs.find((one) => one.value === value);
        if (tab) onChange(tab.value, tabName);
      },
    }),
    [selectedValue, name, reachable, tabs, onChange],
  );

  useEffect(() => fadeEdges(strip.current), []);

  // On narrow screens the strip scrolls; the selected tab stays in sight.
  useEffect(() => {
    const selected = strip.current?.querySelector<HTMLElement>('[aria-selected="true"]');
    const box = strip.current;
    if (!selected || !box || box.scrollWidth <= box.clientWidth) return;
    box.scrollTo({ left: selected.offsetLeft - (box.clientWidth - selected.offsetWidth) / 2, behavior: "smooth" });
  }, [selectedValue]);

  return (
    <TabsContext value={state}>
      <div
        ref={strip}
        role="tablist"
        {...rest}
        className={cn(
          "tw:relative tw:flex tw:min-w-0 tw:gap-1 tw:overflow-x-auto tw:pointer-coarse:-my-1.5 tw:pointer-coarse:py-1.5 tw:[scrollbar-width:none]",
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
