import { createContext } from "react";
import type { TabVariant } from "./tab-looks";

interface TabsState {
  selectedValue: string | number | null | undefined;
  name?: string;
  variant: TabVariant;
  choose: (value: string | number, name: string | undefined) => void;
  /** The one tab that the Tab key reaches; the arrow keys reach the others. */
  reachable?: string | number;
}

export const TabsContext = createContext<TabsState | null>(null);
