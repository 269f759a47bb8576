import { noted } from "../values/sentences";

/** The tabs over one list. While something is searched for, each says how many it finds: "Accepted (1)". */
export const foundTabs = <Tab extends { label: string }>(
  typed: string,
  tabs: readonly Tab[],
  countIn: (tab: Tab) => number,
): readonly Tab[] => (typed.trim() ? tabs.map((tab) => ({ ...tab, label: noted(tab.label, countIn(tab)) })) : tabs);
