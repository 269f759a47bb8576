/*
 * Keeps one brand's pages locked or open: it locks them after idle time and opens them through a
 * security check. The first state comes from what vault.isDue finds stored. After that, locked
 * decides whether an effect locks the vault or watches for idleness, which it does only for an
 * active account.
 */
import { useEffect, useMemo, useState } from "react";
import { postToMobileApp } from "@/kernel/device";
import { keepFormsOverLock } from "@/kernel/form/KeptInMemory";
import { RequestCancelledError, ScaRetryError } from "../banking-errors";
import { requestSca } from "../sca";
import { useBankingAccountStatus } from "../BankingAccountStatusProvider";
import { useBankingAccount } from "../account/useBankingAccount";
import { LOCK_AFTER_MS, vaultLockOf } from "./vault-lock";

const ACTIVITY = ["pointerdown", "pointermove", "keydown", "touchstart", "wheel"];
const NOTED_EVERY_MS = 1000;

/** Calls back once nobody has used the page for so long. Answers what stops the watch. */
function watchIdleness(timeoutMs: number, onActivity: (at: number) => void, onIdle: () => void): () => void {
  const life = new AbortController();
  let last = Date.now();
  let noted = last;
  let timer = setTimeout(check, timeoutMs);
  function check() {
    clearTimeout(timer);
    // Activity moves last but not the timer. With a limit of five minutes and the last use at
    // minute 3, the check at 5 finds three minutes left and waits again.
    const left = timeoutMs - (Date.now() - last);
    if (left <= 0) onIdle();
    else timer = setTimeout(check, left);
  }
  function note() {
    // Timers stand still while a computer sleeps, and whoever wakes it comes too late.
    if (Date.now() - last >= timeoutMs) return onIdle();
    last = Date.now();
    // Pointer moves come in floods, so the time is passed on for storing at most once a second.
    if (last - noted >= NOTED_EVERY_MS) onActivity((noted = last));
  }
  onActivity(last);
  for (const sign of ACTIVITY) addEventListener(sign, note, { capture: true, passive: true, signal: life.signal });
  document.addEventListener("visibilitychange", check, { signal: life.signal });
  return () => {
    life.abort();
    clearTimeout(timer);
  };
}

/** The lock of one brand. Its component is keyed by the brand. */
export function useVaultLock(brandId: string, userEmail: string, timeoutMs = LOCK_AFTER_MS) {
  const vault = useMemo(() => vaultLockOf(brandId, userEmail), [brandId, userEmail]);
  const [locked, setLocked] = useState(() => vault.isDue(timeoutMs));
  const [attempt, setAttempt] = useState<"running" | "failed">();
  // Without a brand id nothing is read for a locked page.
  const { isActive } = useBankingAccount(locked ? undefined : brandId);
  const { hasFetchedStatus, setAccountStatus } = useBankingAccountStatus();
  const isStatusUnknown = !hasFetchedStatus(brandId);

  useEffect(() => {
    if (locked) return vault.lock();
    if (!isActive) return undefined;
    return watchIdleness(timeoutMs, vault.noteActivity, () => {
      // Must come first, because locking unmounts the pages and the forms in them.
      keepFormsOverLock();
      setLocked(true);
    });
  }, [vault, locked, isActive, timeoutMs]);

  // The menu shows the pages of an active account, and no other is ever locked.
  useEffect(() => {
    if (locked && isStatusUnknown) setAccountStatus(brandId, "ACTIVE");
  }, [locked, isStatusUnknown, brandId, setAccountStatus]);

  async function unlock() {
    setAttempt("running");
    try {
      await requestSca({ scaSessionCode: "", userEmail, brandId, actionSummary: { kind: "unlockVault" } });
    } catch (failure) {
      // Closing the check or having just enrolled is no failure, so the plain unlock button
      // returns without an alert.
      const isQuiet = failure instanceof RequestCancelledError || failure instanceof ScaRetryError;
      return setAttempt(isQuiet ? undefined : "failed");
    }
    vault.unlock();
    setLocked(false);
    setAttempt(undefined);
    postToMobileApp({ type: "vault-unlocked", brandId });
  }

  return { locked, unlocking: attempt === "running", unlockFailed: attempt === "failed", unlock };
}
