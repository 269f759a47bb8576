import { useEffect, useRef } from "react";
import { useLocation } from "react-router";
import { recentEventSection, recordRecentEventView, rememberRecentEvent } from "@/events/recent-events";
import { useAppSelector } from "@/kernel/store/store";

const SAME_VIEW_MS = 30_000;

/** Notes which events the user opens, for the home page's recently viewed ones. */
export function RecentEventViewTracker() {
  const { pathname } = useLocation();
  const id = /^\/event\/(\d+)(\/|$)/.exec(pathname)?.[1];
  const card = useAppSelector(({ events }) =>
    id ? [events.selected, ...events.events].find((event) => event?.id === id) : undefined,
  );
  const last = useRef({ view: "", time: 0 });

  useEffect(() => {
    if (!id) return;
    const section = recentEventSection(pathname);
    rememberRecentEvent(id, card, { lastSection: section });
    const view = `${id}/${section}`;
    if (last.current.view === view && Date.now() - last.current.time < SAME_VIEW_MS) return;
    last.current = { view, time: Date.now() };
    void recordRecentEventView(id, { skipCacheUpdate: true, section });
  }, [pathname, id, card]);
  return null;
}
