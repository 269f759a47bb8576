import { useSearchParams } from "react-router";
import type { TabProps } from "./Tab";
import { TabsGroup, type TabsGroupProps } from "./TabsGroup";

/** The tab that the address's `tab` parameter names, else the first that can be chosen, and the way to change it. */
export function useAddressTab<Value extends string>(tabs: readonly Pick<TabProps<Value>, "value" | "disabled">[]) {
  const [search, setSearch] = useSearchParams();
  const usable = tabs.filter((tab) => !tab.disabled);
  const selected = (usable.find((tab) => tab.value === search.get("tab")) ?? usable[0])?.value;
  function select(value: Value): void {
    const next = new URLSearchParams(search);
    next.set("tab", value);
    next.delete("page");
    setSearch(next, { replace: true, preventScrollReset: true });
  }
  return [selected, select] as const;
}

/** A tab strip whose choice survives a reload and travels with a link; the page reads it with `useAddressTab`. */
export function AddressTabsGroup<Value extends string>(
  props: Omit<TabsGroupProps<Value>, "selectedValue" | "onChange">,
) {
  const [selected, select] = useAddressTab(props.tabs);
  return <TabsGroup {...props} selectedValue={selected} onChange={select} />;
}
