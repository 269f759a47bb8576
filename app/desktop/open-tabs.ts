// Remembers the addresses of the open tabs, for the next start. Some of them are keys, so they lie in the secure store,
// and nowhere when the system offers none.
import { toOwnPath } from "../../src/kit/values/web-address";
import { DASHBOARD_ROOT, isAppAddress, parseAddress } from "./addresses";
import { isAvailable, readEntry, writeEntry } from "./secure-store";

const ENTRY = "open-tabs";

let unsaved: string[] | undefined;
let waiting: NodeJS.Timeout | undefined;

/** The tab in front comes first, and is there again whatever it shows. */
export function rememberTabs(front: string, others: string[]): void {
  clearTimeout(waiting);
  if (!isAvailable()) return;
  unsaved = [pageOf(front) ?? front, ...others.flatMap((url) => pageOf(url) ?? [])];
  waiting = setTimeout(saveTabs, 500);
}

export function saveTabs(): void {
  clearTimeout(waiting);
  if (!unsaved) return;
  try {
    writeEntry(ENTRY, JSON.stringify(unsaved));
    unsaved = undefined;
  } catch (error) {
    console.warn("[shell] the open tabs were not saved:", error);
  }
}

/** Who signs in in one tab is signed in everywhere, so of a sign-in only the page counts that it leads to. */
function pageOf(url: string): string | undefined {
  const address = parseAddress(url);
  if (!address?.pathname) return undefined;
  if (!["/signin", "/two-factor"].includes(address.pathname)) return url;
  const next = toOwnPath(address.searchParams.get("next"));
  return next ? new URL(next, DASHBOARD_ROOT).href : undefined;
}

export function rememberedTabs(): string[] {
  const addresses: unknown = JSON.parse(readEntry(ENTRY) ?? "[]");
  return Array.isArray(addresses) ? addresses.filter((url) => typeof url === "string" && isAppAddress(url)) : [];
}
