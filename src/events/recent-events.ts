/*
 * Keeps the recently viewed events of each user in the query cache and in step with the platform.
 * A view goes into the cached list at once, is then posted, and on success the list is fetched
 * again in the background. The hook and the plain functions share one cache entry per user. Each
 * list that is stored passes through `toRecord`, which trims it and rebuilds its pagination.
 */
import { useQuery } from "@tanstack/react-query";
import { normalizeEventResource } from "@/kernel/events/event";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { field, mainList, parse } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { keepOffline } from "@/kernel/cache/query-options";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { appStore, useAppSelector } from "@/kernel/store/store";

const CACHE_LIMIT = 24;
const DISPLAY_LIMIT = 12;

interface RecentEvents {
  /** The most recent first. */
  data: EventListItem[];
  pagination: { offset: number; limit: number; total: number; page: number };
}

const Viewed = mainList(field((sent) => normalizeEventResource(readRecord(sent))));

const signedInId = () => appStore.getState().auth.user?.id;
/**
 * The limit isn't part of the key, so a fetch with a smaller limit replaces the longer list.
 */
const keyOf = (userId: string | undefined) => ["recent-events", userId] as const;
const cachedFor = (userId: string | undefined) => queryClient.getQueryData<RecentEvents>(keyOf(userId));

const toRecord = (events: EventListItem[], limit: number): RecentEvents => {
  // `total` counts what is kept: 30 events with a limit of 24 give a total of 24.
  const data = events.slice(0, limit);
  return { data, pagination: { offset: 0, limit, total: data.length, page: 1 } };
};

const recentEventsQuery = (userId: string | undefined, limit = CACHE_LIMIT) => ({
  queryKey: keyOf(userId),
  staleTime: 0,
  ...keepOffline,
  async queryFn() {
    const { data } = await apiClient.get("me/recent-events", { params: { limit } });
    return toRecord(parse(Viewed, readRecord(data).data), limit);
  },
});

const fetchRecentEvents = ({ limit = CACHE_LIMIT, userId = signedInId() } = {}): Promise<RecentEvents> =>
  queryClient.fetchQuery(recentEventsQuery(userId, limit));

/**
 * `prefetchQuery` swallows failures, so nothing needs catching here.
 */
const refreshQuietly = (userId: string | undefined) => void queryClient.prefetchQuery(recentEventsQuery(userId));

export async function getRecentEvents({ limit = DISPLAY_LIMIT, userId = signedInId() } = {}): Promise<RecentEvents> {
  const cached = cachedFor(userId);
  // A list stored with a small limit may lack events. With limit 3 and 3 events the larger number
  // is 3, below 24, so a refresh starts while the caller still gets the cached list. With limit 24
  // and 2 events there is none.
  if (cached && Math.max(cached.pagination.limit, cached.data.length) < CACHE_LIMIT) refreshQuietly(userId);
  // Without a cached list, the full 24 are fetched and then cut, so the cache isn't shortened to
  // the caller's limit.
  return toRecord((cached ?? (await fetchRecentEvents({ userId }))).data, limit);
}

/** The signed-in user's recently viewed events; follows every view that is remembered. */
export function useRecentEvents() {
  const userId = useAppSelector((state) => state.auth.user?.id);
  return useQuery({ ...recentEventsQuery(userId), enabled: !!userId, select: (recent) => recent.data });
}

export function rememberRecentEvent(
  eventId: string | number,
  card?: EventListItem | null,
  {
    limit = CACHE_LIMIT,
    userId = signedInId(),
    lastSection,
  }: { limit?: number; userId?: string; lastSection?: string } = {},
): RecentEvents | null {
  // Written as a negation so that an id such as "new", which becomes NaN, is turned away along
  // with zero and negative numbers.
  if (!(Number(eventId) > 0) || !userId) return null;
  const isThis = ({ id }: EventListItem) => Number(id) === Number(eventId);
  const known = cachedFor(userId)?.data ?? [];
  // A given card replaces the cached one. With neither there is nothing to show, and the list
  // stays as it is.
  const entry = card ?? known.find(isThis);
  if (!entry) return null;
  // The old entry is filtered out before the trim, so viewing 1 in 3, 2, 1 gives 1, 3, 2 and drops
  // nothing.
  const record = toRecord(
    [lastSection ? { ...entry, lastSection } : entry, ...known.filter((each) => !isThis(each))],
    limit,
  );
  queryClient.setQueryData(keyOf(userId), record);
  return record;
}

/** After a change to an event that may be among them. */
export const refreshRecentEvents = (): void => void queryClient.invalidateQueries({ queryKey: keyOf(signedInId()) });

/** After an event has been deleted. */
export function forgetRecentEvent(eventId: string): void {
  // With nothing cached the updater returns undefined, and the query client then stores nothing.
  queryClient.setQueryData<RecentEvents>(
    keyOf(signedInId()),
    (known) =>
      known &&
      toRecord(
        known.data.filter(({ id }) => id !== eventId),
        known.pagination.limit,
      ),
  );
}

interface ViewOptions {
  eventCard?: EventListItem | null;
  /**
   * Skips just the immediate update; the refresh after a successful post still runs.
   */
  skipCacheUpdate?: boolean;
  section?: string;
}

/** Tells the platform of a view. It never rejects. */
export async function recordRecentEventView(
  eventId: string | number | null | undefined,
  { eventCard, skipCacheUpdate = false, section }: ViewOptions = {},
): Promise<unknown> {
  if (!eventId) return null;
  // Remembered before the request, because another user may have signed in by the time it ends.
  const userId = signedInId();
  // Done before the post, so the list doesn't wait for the network; a failed post doesn't undo it.
  if (!skipCacheUpdate) rememberRecentEvent(eventId, eventCard, { lastSection: section });
  try {
    const { data } = await apiClient.post(`me/recent-events/${eventId}/view`, section ? { section } : undefined);
    if (userId && signedInId() === userId) refreshQuietly(userId);
    return data;
  } catch (failure) {
    console.error("recordRecentEventView failed:", failure);
    return null;
  }
}

/** The section of an event's pages that a path shows: "tickets" for "/event/7/tickets". */
export const recentEventSection = (path: string): string | undefined =>
  /^\/event\/\d+\/(?:v2\/)?([\w-]+)/.exec(path)?.[1];
