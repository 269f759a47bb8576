import { useEffect, useEffectEvent, useSyncExternalStore } from "react";
import { claimFailure, tryFormAgain } from "@/kernel/form/untold-failures";
import { dropWrites, hasSaved, isForVisitors, siteWrites, watchSiteWrites, type SiteWrite } from "./site-writes";

/** Runs a failed write again. How that goes, the status tells. */
function retryWrite({ failure, retry, input }: SiteWrite, isAsked: boolean): void {
  if (!tryFormAgain(failure, isAsked)) retry(input).catch(claimFailure);
}

const useOpenWrites = (siteId: string): SiteWrite[] =>
  useSyncExternalStore(watchSiteWrites, siteWrites).filter((write) => write.siteId === siteId);

/** What visitors are to see and the server doesn't have yet: it is being saved, or couldn't be. */
export const useUnsavedChanges = (siteId: string): SiteWrite[] => useOpenWrites(siteId).filter(isForVisitors);

/** Whether everything that was changed on the site is saved. */
export function useSaveStatus(siteId: string) {
  const writes = useOpenWrites(siteId);
  const isSaving = writes.some(({ state }) => state === "running");
  const last = writes.findLast(({ state, canRetry }) => state === "failed" && canRetry);
  const idle = hasSaved(siteId) ? "saved" : "idle";

  const sendWhatWasCutOff = useEffectEvent(() => {
    for (const write of writes) if (write.state === "failed" && write.isCutOff) retryWrite(write, false);
  });
  useEffect(() => {
    const onOnline = () => sendWhatWasCutOff();
    window.addEventListener("online", onOnline);
    return () => window.removeEventListener("online", onOnline);
  }, []);

  return {
    status: isSaving ? "saving" : writes.length ? "failed" : idle,
    canRetry: !!last,
    retry: () => last && retryWrite(last, true),
  } as const;
}

/** For unsaved changes that the user discards: their failed writes no longer count as unsaved. */
export const clearFailedWrites = (siteId: string, ...kinds: string[]): void =>
  dropWrites((write) => write.state === "failed" && write.siteId === siteId && kinds.includes(write.kind));
