import { useQueries } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { useListedEvents } from "@/kernel/events/event-list";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useToday } from "@/kit/status/useNow";
import { collectionQuery } from "@/workspace/collection-rows";
import { artistKey } from "../documents/artist-files";
import { artists as artistList, type ArtistBooking } from "../artists";
import type { TalentSearch } from "./TalentSearchForm";

/** Each event's acts are a request of their own. */
const EVENTS_AT_ONCE = 40;

export interface PastAct {
  /** Their last booking. */
  artist: ArtistBooking;
  event: EventListItem;
  timesBooked: number;
}

const isStreamer = ({ performanceType }: ArtistBooking) => /stream/i.test(performanceType);

/**
 * Whom the brand has booked for its other events, by name, with the events nearest to today first: those far ahead have
 * no acts yet. Nothing is asked without a search.
 */
export function usePastActs(search: TalentSearch | undefined) {
  const open = useOpenEvent();
  const listed = useListedEvents();
  const today = useToday();
  const [most, setMost] = useState(EVENTS_AT_ONCE);
  const isListed = listed.fullReady || listed.failed;
  const others = useMemo(() => {
    const fromToday = ({ startDate }: EventListItem) =>
      startDate ? Math.abs(Date.parse(startDate) - Date.parse(today)) : Infinity;
    return listed.events
      .filter(({ id, owner }) => id !== open.id && owner.id === open.owner.id)
      .toSorted((one, other) => fromToday(one) - fromToday(other));
  }, [listed.events, open.id, open.owner.id, today]);
  const events = others.slice(0, most);
  const lists = useQueries({
    queries: events.map(({ id }) => ({ ...collectionQuery(artistList, id), enabled: !!search && isListed })),
  });

  const found = new Map<string, PastAct>();
  const wanted = artistKey(search?.query ?? "");
  for (const [at, { data = [] }] of lists.entries())
    for (const artist of data) {
      const key = artistKey(artist.name);
      if (!key.includes(wanted) || isStreamer(artist) !== (search?.type === "streamer")) continue;
      const event = events[at]!;
      const known = found.get(key);
      const isLater = !known || (event.startDate ?? "") > (known.event.startDate ?? "");
      found.set(key, {
        ...(isLater ? { artist, event } : known),
        timesBooked: (known?.timesBooked ?? 0) + 1,
      });
    }
  return {
    acts: [...found.values()],
    isSearching: !!search && (!isListed || lists.some(({ isFetching }) => isFetching)),
    /** How many more events are searched next. */
    more: Math.min(others.length - events.length, EVENTS_AT_ONCE),
    searchMore: () => setMost(most + EVENTS_AT_ONCE),
    /** Some of the events couldn't be asked. */
    isPartial: listed.failed || lists.some(({ isError }) => isError),
    retry: () => void Promise.all(lists.filter(({ isError }) => isError).map(({ refetch }) => refetch())),
  };
}

const LASTING = [
  "name",
  "participantKind",
  "performanceType",
  "performanceFeeCurrency",
  "travelPartySize",
  "technicalRequirements",
  "hospitalityRider",
  "accommodationRequirements",
  "cateringRequirements",
  "primaryContactName",
  "primaryContactEmail",
  "primaryContactPhone",
] as const;

/** What is as true of an act's next booking. What it was paid may not be. */
export const lastingDetails = (booking: ArtistBooking) =>
  Object.fromEntries(LASTING.map((key) => [key, booking[key]])) as Pick<ArtistBooking, (typeof LASTING)[number]>;
