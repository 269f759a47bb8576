import { useEffect, useMemo, useSyncExternalStore } from "react";
import { AssistantTabs, type TabsOptions } from "./assistant-tabs";
import type { PanelTabs } from "../run/stored-tabs";

/** Tabs that live as long as the caller; another storage key (another user) gives fresh ones. Draws nothing anew. */
export function useAssistantTabs({ storageKey, stage }: TabsOptions = {}): AssistantTabs {
  const store = useMemo(() => new AssistantTabs({ storageKey, stage }), [storageKey, stage]);
  useEffect(() => store.connect(), [store]);
  return store;
}

/** Draws anew when the part changes, so `pick` gives a plain value or an object of the state itself. */
export const useTabsState = <Part>(store: AssistantTabs, pick: (state: PanelTabs) => Part): Part =>
  useSyncExternalStore(store.subscribe, () => pick(store.getState()));
