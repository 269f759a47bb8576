/*
 * Tells components whether the browser is online and draws them again when that changes.
 */
import { useSyncExternalStore } from "react";

/**
 * Only an explicit `false` means offline; a missing navigator counts as online.
 */
export const isOnline = (): boolean => globalThis.navigator?.onLine !== false;

function watchNetwork(changed: () => void): () => void {
  window.addEventListener("online", changed);
  window.addEventListener("offline", changed);
  return () => {
    window.removeEventListener("online", changed);
    window.removeEventListener("offline", changed);
  };
}

export const useIsOnline = (): boolean => useSyncExternalStore(watchNetwork, isOnline);
