import { useEffect, useSyncExternalStore } from "react";
import { browserStorage } from "@/kit/browser/stored";
import { releasesAfter, type ListedRelease } from "./releases";

const MARK_KEY = "ksr_whats_new_last_seen";
const listeners = new Set<() => void>();

/** Holds the mark where the browser refuses to store it. */
let unstoredMark: string | null = null;

/** The newest release that the user has seen, or the day of their first visit. */
export const readMark = () => unstoredMark ?? browserStorage.read(MARK_KEY);

function writeMark(id: string): void {
  unstoredMark = browserStorage.write(MARK_KEY, id) ? null : id;
  for (const listener of listeners) listener();
}

function watchMark(listener: () => void): () => void {
  listeners.add(listener);
  window.addEventListener("storage", listener);
  return () => {
    listeners.delete(listener);
    window.removeEventListener("storage", listener);
  };
}

/** Which releases the user has not seen yet. To somebody who is here for the first time none is news. */
export function useWhatsNewUnread(releases: ListedRelease[], today: string) {
  const mark = useSyncExternalStore(watchMark, readMark);
  const newestId = releases.find((release) => !release.upcoming)?.id;
  useEffect(() => {
    if (mark === null) writeMark(today);
  }, [mark, today]);

  const unreadIds = new Set(mark === null ? [] : releasesAfter(releases, mark).map(({ id }) => id));
  return {
    unreadIds,
    unreadCount: unreadIds.size,
    markAllSeen: () => void (newestId && unreadIds.size && writeMark(newestId)),
  };
}
