// Kept in the tab's storage, so that a reload neither opens a lock nor starts the idle time anew. When a tab was locked is
// in the browser's storage too: a new tab is no way round it, but signing out and in again is.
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
  return {
    /** A brand whose pages this tab has never shown is open, unless another tab has locked it. */
    isDue(timeoutMs: number): boolean {
      const kept = tabStorage.read(key);
      if (kept === null) {
        const lockedAt = Number(browserStorage.read(key));
        return lockedAt > 0 && !hasSignedOutSince(lockedAt);
      }
      return !(Date.now() - Number(kept) < timeoutMs);
    },
    noteActivity: (at: number) => void tabStorage.write(key, String(at)),
    unlock(): void {
      browserStorage.remove(key);
      tabStorage.write(key, String(Date.now()));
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
