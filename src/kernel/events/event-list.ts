/*
 * Keeps the user's events in one query cache entry and fills it page by page. The query function
 * merges each page into the entry as it arrives, then returns the final list without the events
 * that no page named. Changes from other code are patched into the same entry, so the loader reads
 * it anew before each merge. The hook subscribes to the entry without starting a load.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { freshFor } from "../cache/freshness";
import { patchQuery } from "../cache/patch";
import { getWhiteLabelConfig } from "../frame/white-label";
import { appStore } from "../store/store";
import { ParallelPager } from "../uploads/parallel-pager";
import type { Event } from "./event";
import type { EventListItem } from "./event-list-item";
import { eventKeys, EventService } from "./event-service";

const FIRST_PAGE = 50;
const LATER_PAGES = 500;
const freshness = freshFor(5 * 60_000);

export interface ListedEvents {
  events: EventListItem[];
  /** Every page has arrived at least once. */
  fullReady: boolean;
}

/**
 * A Map keeps the place of an id's first entry and the value of its last: [old A, B] merged with
 * [new A, C] gives new A, B, C.
 */
const mergeById = (current: EventListItem[], incoming: EventListItem[]): EventListItem[] => [
  ...new Map([...current, ...incoming].map((event) => [event.id, event])).values(),
];

/** A partner's domain shows only that partner's events. */
function isShownHere({ externalEventPartner = "" }: Event): boolean {
  const { isVlDomain, isQhDomain } = appStore.getState().shared;
  if (isVlDomain) return externalEventPartner === "velmora";
  return !isQhDomain || !!getWhiteLabelConfig().global?.CONSTANTS?.DOMAINS?.includes(externalEventPartner);
}

/** The user's events. Each page shows as it arrives; a load that breaks off is a failure, and drops nothing. */
export const eventListQuery = queryOptions<ListedEvents>({
  queryKey: eventKeys.list,
  staleTime: (query) => (query.state.data?.fullReady ? freshness(query) : 0),
  gcTime: Infinity,
  retry: false,
  structuralSharing: false,
  async queryFn({ client, queryKey, signal }): Promise<ListedEvents> {
    const known = () => client.getQueryData<ListedEvents>(queryKey) ?? { events: [], fullReady: false };
    // Ids that were cached before the load began. Each page strikes out those it names, and what
    // is left at the end is dropped. An event added during the load isn't in this set, so it stays
    // even if no page holds it.
    const unlisted = new Set(known().events.map(({ id }) => id));
    const pager = new ParallelPager(
      (offset, limit) => EventService.listEvents({ offset, limit }),
      (answer) => answer.pagination,
    );
    signal.addEventListener("abort", () => pager.abort());
    let failure: unknown;
    await pager.run(FIRST_PAGE, LATER_PAGES, (refusal, answer) => {
      failure = refusal;
      if (!answer) return pager.abort();
      const events = answer.events.filter(isShownHere);
      for (const { id } of events) unlisted.delete(id);
      client.setQueryData(queryKey, { ...known(), events: mergeById(known().events, events) });
    });
    // Thrown before the filter below, because after a broken load the ids still in this set may
    // stand on pages that didn't arrive.
    if (failure) throw failure;
    return { events: known().events.filter(({ id }) => !unlisted.has(id)), fullReady: true };
  },
});

/**
 * One shared array, so that renders without data get the same reference and effects that depend on
 * it don't run again.
 */
const NO_EVENTS: EventListItem[] = [];

/** What the frame has loaded of the user's events; it asks for nothing itself. */
export function useListedEvents(): ListedEvents & { failed: boolean } {
  const { data, isError } = useQuery({ ...eventListQuery, enabled: false });
  return { events: data?.events ?? NO_EVENTS, fullReady: !!data?.fullReady, failed: isError };
}

const changeList = (change: (events: EventListItem[]) => EventListItem[]) =>
  patchQuery<ListedEvents>(eventKeys.list, (list) => list && { ...list, events: change(list.events) });

export const addToList = (event: EventListItem): void => changeList((events) => mergeById(events, [event]));

export const removeFromList = (id: string): void => changeList((events) => events.filter((each) => each.id !== id));

export const changeInList = (id: string, change: (entry: EventListItem) => Partial<EventListItem>): void =>
  changeList((events) => events.map((entry) => (entry.id === id ? { ...entry, ...change(entry) } : entry)));
