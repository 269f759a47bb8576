import { useEffect, useEffectEvent } from "react";
import { FETCH_EVENTS_INCREMENTAL } from "@/kernel/events/event-actions";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import type { Loadable } from "@/kit/status/LoadState";

export interface EventList extends Loadable<readonly EventListItem[]> {
  /** More pages are on their way. */
  isArriving: boolean;
}

const FRESH_MS = 5 * 60_000;
let askedAt = Date.now();

/** The user's events, which the frame loads page by page. With `data`, `isError` says that some are missing. */
export function useEventList(): EventList {
  const dispatch = useAppDispatch();
  const events = useAppSelector((state) => (state.events.initial ? undefined : state.events.events));
  const isError = useAppSelector((state) => state.events.failed);
  const fullReady = useAppSelector((state) => state.events.fullReady);
  const isFetching = useAppSelector((state) => state.loading.has("FETCH_EVENTS_INCREMENTAL"));
  const refetch = () => dispatch(FETCH_EVENTS_INCREMENTAL());

  // A dashboard stays open for days, while colleagues change events and schedules come due.
  const refreshWhenOld = useEffectEvent(() => {
    if (isFetching || Date.now() - askedAt < FRESH_MS) return;
    askedAt = Date.now();
    void refetch();
  });
  useEffect(() => {
    const refresh = () => refreshWhenOld();
    refresh();
    window.addEventListener("focus", refresh);
    return () => window.removeEventListener("focus", refresh);
  }, []);

  return { data: events, isError, error: null, isFetching, refetch, isArriving: !fullReady && !isError };
}
