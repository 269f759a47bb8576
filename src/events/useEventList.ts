import { useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { eventListQuery } from "@/kernel/events/event-list";
import type { EventListItem } from "@/kernel/events/event-list-item";
import type { Loadable } from "@/kit/status/LoadState";

export interface EventList extends Loadable<readonly EventListItem[]> {
  /** More pages are on their way. */
  isArriving: boolean;
}

/** The user's events, which arrive page by page. With `data`, `isError` says that some are missing. */
export function useEventList(): EventList {
  const { data, isError, isFetching, isStale, refetch } = useQuery(eventListQuery);

  // A dashboard stays in sight for days, while colleagues change events and schedules come due.
  useEffect(() => {
    if (!isStale) return undefined;
    const renew = () => void refetch({ cancelRefetch: false });
    window.addEventListener("focus", renew);
    return () => window.removeEventListener("focus", renew);
  }, [isStale, refetch]);

  const isArriving = !data?.fullReady && !isError;
  return { data: data?.events, isError, error: null, isFetching, refetch: () => refetch(), isArriving };
}
