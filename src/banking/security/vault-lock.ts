// Kept in the tab's storage, so that a reload neither opens a lock nor starts the idle time anew. When a tab was locked and
// when the bank was last used are in the browser's storage too: a new tab is no way round the lock, but signing out and in
// again is.
import { getCookie, removeCookie, setCookie } from "@/kernel/api/cookies";
import { queryClient } from "@/kernel/cache/query-client";
import { hasSignedOutSince } from "@/kernel/session/sign-out-steps";
import { browserStorage, guardedStorage, tabStorage } from "@/kit/browser/stored";
import { digestOf } from "@/kit/values/digest";
import { bankingKeys } from "../banking-keys";
import { forgetSca } from "../sca";

export const LOCK_AFTER_MS = 5 * 60_000;

const LOCKED = "locked";
const keyOf = (brandId: string, userEmail: string) => `vault.lock.${brandId}.${userEmail}`;
const cookieOf = (key: string) => `vault.${digestOf(key)}`;

/** Keep the times through a reload where the browser refuses its storage. */
const cookies = guardedStorage(() => ({
  getItem: (key) => getCookie(cookieOf(key)) ?? null,
  setItem: (key, time) => setCookie(cookieOf(key), time),
  removeItem: (key) => removeCookie(cookieOf(key)),
}));
const readTime = (key: string) => Number(browserStorage.read(key) ?? cookies.read(key));
const writeTime = (key: string, time: number) =>
  browserStorage.write(key, String(time)) || cookies.write(key, String(time));

export function vaultLockOf(brandId: string, userEmail: string) {
  const key = keyOf(brandId, userEmail);
  const usedKey = `${key}.used`;
  const isSince = (time: number) => time > 0 && !hasSignedOutSince(time);
  function noteActivity(at: number): void {
    tabStorage.write(key, String(at));
    writeTime(usedKey, at);
  }
  return {
    /** A tab that has never shown the brand's pages is open, unless another has locked them or left them for so long. */
    isDue(timeoutMs: number): boolean {
      const kept = tabStorage.read(key);
      if (kept !== null) return !(Date.now() - Number(kept) < timeoutMs);
      const usedAt = readTime(usedKey);
      return isSince(readTime(key)) || (isSince(usedAt) && Date.now() - usedAt >= timeoutMs);
    },
    noteActivity,
    unlock(): void {
      for (const place of [browserStorage, cookies]) place.remove(key);
      noteActivity(Date.now());
    },
    /** Nothing of the brand's money stays in the page, and nothing with which to read it again. */
    lock(): void {
      tabStorage.write(key, LOCKED);
      writeTime(key, Date.now());
      forgetSca();
      for (const queryKey of [bankingKeys.root(brandId), ["brand", brandId, "banking"]])
        queryClient.removeQueries({ queryKey });
    },
  };
}
