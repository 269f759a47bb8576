// Remembers the addresses of the open tabs, for the next start. Some of them are keys, so they lie in the secure store,
// and nowhere when the system offers none.
import { isAppAddress, parseAddress } from "./addresses";
import { isAvailable, readEntry, writeEntry } from "./secure-store";

const ENTRY = "open-tabs";
/** The first tab shows the dashboard's root anyway, and who signs in there is signed in everywhere. */
const isWorthKeeping = (url: string): boolean => !["", "/", "/signin"].includes(parseAddress(url)?.pathname ?? "");

let waiting: NodeJS.Timeout | undefined;

export function rememberTabs(addresses: string[]): void {
  clearTimeout(waiting);
  if (!isAvailable()) return;
  waiting = setTimeout(() => {
    try {
      writeEntry(ENTRY, JSON.stringify(addresses.filter(isWorthKeeping)));
    } catch (error) {
      console.warn("[shell] the open tabs were not saved:", error);
    }
  }, 500);
}

export function rememberedTabs(): string[] {
  const addresses: unknown = JSON.parse(readEntry(ENTRY) ?? "[]");
  return Array.isArray(addresses) ? addresses.filter((url) => typeof url === "string" && isAppAddress(url)) : [];
}
