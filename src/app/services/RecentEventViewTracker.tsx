/*
 * Remembers the event and section in the address and sends a view to the server, leaving out quick
 * repeats.
 */
import { useEffect, useRef } from "react";
import { useLocation } from "react-router";
import { recentEventSection, recordRecentEventView, rememberRecentEvent } from "@/events/recent-events";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";

const SAME_VIEW_MS = 30_000;

/** Notes which events the user opens, for the home page's recently viewed ones. */
export function RecentEventViewTracker() {
  const { pathname } = useLocation();
  // Only numeric ids count: `/event/101` and `/event/101/tickets` both give "101".
  const id = /^\/event\/(\d+)(\/|$)/.exec(pathname)?.[1];
  const card = useFrameNavigation().viewer.event ?? undefined;
  const last = useRef({ view: "", at: 0 });

  useEffect(() => {
    if (!id) return;
    const section = recentEventSection(pathname);
    rememberRecentEvent(id, card, { lastSection: section });
    const view = `${id}/${section}`;
    // The effect also runs when the event's data arrives, which must not count as another view.
    // Only the latest view is compared, so going to tickets and back to details is sent again.
    if (last.current.view === view && Date.now() - last.current.at < SAME_VIEW_MS) return;
    last.current = { view, at: Date.now() };
    void recordRecentEventView(id, { skipCacheUpdate: true, section });
  }, [pathname, id, card]);
  return null;
}
