// Kept in the tab's storage, so that a reload neither opens a lock nor starts the idle time anew. When a tab was locked and
// when the bank was last used are in the browser's storage too: a new tab is no way round the lock, but signing out and in
// again is.
import { queryClient } from "@/kernel/cache/query-client";
import { hasSignedOutSince } from "@/kernel/session/sign-out-steps";
import { browserStorage, tabStorage } from "@/kit/browser/stored";
import { bankingKeys } from "../banking-keys";
import { forgetSca } from "../sca";

export const LOCK_AFTER_MS = 5 * 60_000;

const LOCKED = "locked";
const keyOf = (brandId: string, userEmail: string) => `vault.lock.${brandId}.${userEmail}`;

export function vaultLockOf(brandId: string, userEmail: string) {
  const key = keyOf(brandId, userEmail);
  const usedKey = `${key}.used`;
  const isSince = (time: number) => time > 0 && !hasSignedOutSince(time);
  function noteActivity(at: number): void {
    tabStorage.write(key, String(at));
    browserStorage.write(usedKey, String(at));
  }
  return {
    /** A tab that has never shown the brand's pages is open, unless another has locked them or left them for so long. */
    isDue(timeoutMs: number): boolean {
      const kept = tabStorage.read(key);
      if (kept !== null) return !(Date.now() - Number(kept) < timeoutMs);
      const usedAt = Number(browserStorage.read(usedKey));
      return isSince(Number(browserStorage.read(key))) || (isSince(usedAt) && Date.now() - usedAt >= timeoutMs);
    },
    noteActivity,
    unlock(): void {
      browserStorage.remove(key);
      noteActivity(Date.now());
    },
    /** Nothing of the brand's money stays in the page, and nothing with which to read it again. */
    lock(): void {
      tabStorage.write(key, LOCKED);
      browserStorage.write(key, String(Date.now()));
      forgetSca();
      for (const queryKey of [bankingKeys.root(brandId), ["brand", brandId, "banking"]])
        queryClient.removeQueries({ queryKey });
    },
  };
}
