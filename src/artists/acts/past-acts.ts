import { useQueries } from "@tanstack/react-query";
import { useListedEvents } from "@/kernel/events/event-list";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { collectionQuery } from "@/workspace/collection-rows";
import { artistKey } from "../documents/artist-files";
import { artists as artistList, type ArtistBooking } from "../artists";
import type { TalentSearch } from "./TalentSearchForm";

/** Each event's acts are a request of their own. */
const MOST_EVENTS = 40;

export interface PastAct {
  /** Their last booking. */
  artist: ArtistBooking;
  event: EventListItem;
  timesBooked: number;
}

const isStreamer = ({ performanceType }: ArtistBooking) => /stream/i.test(performanceType);

/** Whom the brand has booked for its other events, by name, the latest first. Nothing is asked without a search. */
export function usePastActs(search: TalentSearch | undefined) {
  const open = useOpenEvent();
  const listed = useListedEvents();
  const events = listed.events
    .filter(({ id, owner }) => id !== open.id && owner.id === open.owner.id)
    .toSorted((one, other) => (other.startDate ?? "").localeCompare(one.startDate ?? ""))
    .slice(0, MOST_EVENTS);
  const lists = useQueries({
    queries: events.map(({ id }) => ({ ...collectionQuery(artistList, id), enabled: !!search })),
  });

  const found = new Map<string, PastAct>();
  const wanted = artistKey(search?.query ?? "");
  for (const [at, { data = [] }] of lists.entries())
    for (const artist of data) {
      const key = artistKey(artist.name);
      if (!key.includes(wanted) || isStreamer(artist) !== (search?.type === "streamer")) continue;
      const known = found.get(key);
      found.set(
        key,
        known ? { ...known, timesBooked: known.timesBooked + 1 } : { artist, event: events[at]!, timesBooked: 1 },
      );
    }
  return {
    acts: [...found.values()],
    isSearching: !!search && ((!listed.fullReady && !listed.failed) || lists.some(({ isFetching }) => isFetching)),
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
  "cateringRequirements",
  "primaryContactName",
  "primaryContactEmail",
  "primaryContactPhone",
] as const;

/** What is as true of an act's next booking. What it was paid may not be. */
export const lastingDetails = (booking: ArtistBooking) =>
  Object.fromEntries(LASTING.map((key) => [key, booking[key]])) as Pick<ArtistBooking, (typeof LASTING)[number]>;
