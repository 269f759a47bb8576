// Remembers the addresses of the open tabs, for the next start. Some of them are keys, so they lie in the secure store,
// and nowhere when the system offers none.
import { isAppAddress, parseAddress } from "./addresses";
import { isAvailable, readEntry, writeEntry } from "./secure-store";

const ENTRY = "open-tabs";
/** Who signs in in one tab is signed in everywhere. */
const isWorthKeeping = (url: string): boolean => !["", "/signin"].includes(parseAddress(url)?.pathname ?? "");

let waiting: NodeJS.Timeout | undefined;

/** The tab in front comes first, and is there again whatever it shows. */
export function rememberTabs(front: string, others: string[]): void {
  clearTimeout(waiting);
  if (!isAvailable()) return;
  waiting = setTimeout(() => {
    try {
      writeEntry(ENTRY, JSON.stringify([front, ...others.filter(isWorthKeeping)]));
    } catch (error) {
      console.warn("[shell] the open tabs were not saved:", error);
    }
  }, 500);
}

export function rememberedTabs(): string[] {
  const addresses: unknown = JSON.parse(readEntry(ENTRY) ?? "[]");
  return Array.isArray(addresses) ? addresses.filter((url) => typeof url === "string" && isAppAddress(url)) : [];
}
