import { useEffect, useState } from "react";
import { browserStorage, tabStorage } from "@/kit/browser/stored";
import { readList, readRecord } from "@/kernel/api/loose-values";
import { useAppSelector } from "@/kernel/store/store";
import { EVENTS_LIST_KEYS, forgetEventsList } from "@/kernel/session/sign-out-steps";
import type { BrandOption } from "./event-list";

const SAVE_DELAY_MS = 500;

/** A switch that this browser remembers. */
export function useStoredSwitch(key: string) {
  const [isOn, setIsOn] = useState(() => browserStorage.readJson(key) === true);
  function set(next: boolean) {
    setIsOn(next);
    browserStorage.write(key, JSON.stringify(next));
  }
  return [isOn, set] as const;
}

/** What the tab keeps may be somebody else's, whose sign-in has expired. */
function useOwnMemory(): void {
  const owner = String(useAppSelector((state) => state.auth.realUser?.id));
  useState(() => {
    if (tabStorage.read(EVENTS_LIST_KEYS.owner) === owner) return;
    forgetEventsList();
    tabStorage.write(EVENTS_LIST_KEYS.owner, owner);
  });
}

/** The events list's search text, which lasts as long as the tab. */
export function useStoredSearch() {
  useOwnMemory();
  const [search, setSearch] = useState(() => tabStorage.read(EVENTS_LIST_KEYS.search) ?? "");
  useEffect(() => {
    const timer = setTimeout(() => tabStorage.write(EVENTS_LIST_KEYS.search, search), SAVE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [search]);
  return [search, setSearch] as const;
}

/** The events list's chosen brands, which last as long as the tab. */
export function useStoredBrands() {
  useOwnMemory();
  const [brands, setBrands] = useState(() =>
    readList(tabStorage.readJson(EVENTS_LIST_KEYS.brands))
      .map(readRecord)
      .map(({ value, label }): BrandOption => ({ value: String(value), label: String(label ?? value) })),
  );
  function set(next: BrandOption[]) {
    setBrands(next);
    tabStorage.write(EVENTS_LIST_KEYS.brands, JSON.stringify(next));
  }
  return [brands, set] as const;
}
