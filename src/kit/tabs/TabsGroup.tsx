import { useMemo } from "react";
import { cn } from "../cn";
import { Tab, type TabProps } from "./Tab";
import { TAB_LOOKS, type TabVariant } from "./tab-looks";
import { TabsContext } from "./tabs-context";
import { useTabStrip } from "./useTabStrip";

export interface TabsGroupProps<Value extends string | number> {
  tabs: readonly TabProps<Value>[];
  selectedValue: Value | null | undefined;
  onChange: (value: Value, name: string | undefined) => void;
  name?: string;
  /** "sections" for the parts of a page, "states" for the ways to narrow one list. */
  variant?: TabVariant;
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
  variant = "states",
  className,
  ...rest
}: TabsGroupProps<Value>) {
  // Tabs that arrive later may push the chosen one out of sight.
  const strip = useTabStrip<HTMLDivElement>(`${selectedValue} of ${tabs.length}`);
  const usable = tabs.filter((tab) => !tab.disabled);
  const reachable = (usable.find((tab) => tab.value === selectedValue) ?? usable[0])?.value;

  const state = useMemo(
    () => ({
      selectedValue,
      name,
      variant,
      reachable,
      choose: (value: string | number, tabName: string | undefined) => {
        const tab = tabs.find((one) => one.value === value);
        if (tab) onChange(tab.value, tabName);
      },
    }),
    [selectedValue, name, variant, reachable, tabs, onChange],
  );

  return (
    <TabsContext value={state}>
      <div ref={strip} role="tablist" {...rest} className={cn(TAB_LOOKS[variant].strip, className)}>
        {tabs.map((tab) => (
          <Tab key={tab.value} {...tab} />
        ))}
      </div>
    </TabsContext>
  );
}
