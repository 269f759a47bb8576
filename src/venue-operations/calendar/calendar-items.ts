import { recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { daysShown, dayText, todayAt } from "@/kit/calendar/calendar";
import { lastDayOf, VenueCalendar, type VenueEvent, type VenueHold, type VenueOffer } from "../work/records";
import { isAgreed } from "../offers/offers";
import { spacesQuery } from "../spaces/spaces";
import { venuePath } from "../work/venue-work";

/** Both days are part of the period. */
export const calendarQuery = (brandId: string, from: string, to: string) =>
  recordQuery({ path: `${venuePath(brandId)}/calendar`, of: VenueCalendar, params: { from, to } });

/** Asks for the month that opens by itself. */
export async function prefetchCalendar(brandId: string): Promise<void> {
  const days = daysShown("month", todayAt(new Date())).map(dayText);
  const month = calendarQuery(brandId, days[0]!, days.at(-1)!);
  await Promise.all([queryClient.prefetchQuery(spacesQuery(brandId)), queryClient.prefetchQuery(month)]);
}

export type CalendarItem =
  | { kind: "event"; event: VenueEvent }
  | { kind: "hold"; hold: VenueHold }
  | { kind: "offer"; offer: VenueOffer };

const covers = (day: string, first: string, last: string) => !!first && first <= day && day <= (last || first);

/** Events first, then the holds space by space in the order of their queue, then offers. A space has no events. */
export function calendarItemsOfDay(calendar: VenueCalendar | undefined, day: string, spaceId?: string): CalendarItem[] {
  if (!calendar) return [];
  const isThere = (place: { spaceId: string | null }) => !spaceId || place.spaceId === spaceId;
  const events = spaceId ? [] : calendar.events.filter(({ startsOn, endsOn }) => covers(day, startsOn, endsOn));
  const holds = calendar.holds.filter((hold) => covers(day, hold.startsOn, hold.endsOn) && isThere(hold));
  const offers = calendar.offers.filter((offer) => covers(day, offer.showDate, offer.showEndDate) && isThere(offer));
  return [
    ...events.map((event) => ({ kind: "event", event }) as const),
    ...holds
      .toSorted((one, other) => Number(one.spaceId) - Number(other.spaceId) || one.rank - other.rank)
      .map((hold) => ({ kind: "hold", hold }) as const),
    ...offers.map((offer) => ({ kind: "offer", offer }) as const),
  ];
}

interface Stay {
  spaceId: string | null;
  /** The performer, or for whom the space is held. */
  name: string;
  eventId: string | null;
  /** What is held for an agency, say, may be offered to a performer. */
  holdId?: string | null;
}

const isSameName = (one: string, other: string) => one.trim().toLowerCase() === other.trim().toLowerCase();

const isSameStay = (one: Stay, other: Stay): boolean =>
  isSameName(one.name, other.name) || (!!one.holdId && one.holdId === other.holdId);

const offeredIn = ({ offers }: VenueCalendar) => offers.map((offer) => ({ ...offer, name: offer.performerName }));

const heldIn = ({ holds }: VenueCalendar) => holds.map((hold) => ({ ...hold, name: hold.holdFor, holdId: hold.id }));

/** A stay that names no event belongs to those that its performer has offers for, or that it is called after. */
const eventsOf = (calendar: VenueCalendar, stay: Stay): string[] =>
  stay.eventId
    ? [stay.eventId]
    : [
        ...offeredIn(calendar).flatMap((offer) => (offer.eventId && isSameStay(offer, stay) ? offer.eventId : [])),
        ...calendar.events.filter(({ name }) => isSameName(name, stay.name)).map(({ id }) => id),
      ];

/** The acts of one event share its space. */
function belongTogether(calendar: VenueCalendar, one: Stay, other: Stay): boolean {
  const events = eventsOf(calendar, one);
  return isSameStay(one, other) || eventsOf(calendar, other).some((id) => events.includes(id));
}

/** Their own hold in a period, while it isn't confirmed. */
export const openHoldFor = (calendar: VenueCalendar, stay: Stay): VenueHold | undefined =>
  heldIn(calendar).find(
    (hold) => hold.spaceId === stay.spaceId && hold.status !== "confirmed" && belongTogether(calendar, hold, stay),
  );

/** Those who are to get the same space, without the acts of the same event. */
const namesOfOthers = (calendar: VenueCalendar, all: Stay[], stay: Stay): string[] => [
  ...new Set(
    all
      .filter((each) => each.spaceId === stay.spaceId && !belongTogether(calendar, each, stay))
      .map(({ name }) => name),
  ),
];

/**
 * For whom else a space is confirmed in a period. The acts of one event share it. Whoever has a confirmed hold is where
 * that says, though their offer may still name another space.
 */
export function othersConfirmed(calendar: VenueCalendar, stay: Stay): string[] {
  const held = heldIn(calendar).filter(({ status }) => status === "confirmed");
  const offered = offeredIn(calendar).filter(isAgreed);
  const unheld = offered.filter((offer) => !held.some((hold) => isSameStay(hold, offer)));
  return namesOfOthers(calendar, [...held, ...unheld], stay);
}

const isOnSameDays = (one: VenueHold, other: VenueHold): boolean =>
  one.startsOn <= lastDayOf(other) && other.startsOn <= lastDayOf(one);

/** Whether anybody else waits for a space that a hold is about to book. */
export const hasOtherHolds = ({ holds }: VenueCalendar, hold: VenueHold): boolean =>
  holds.some(
    (other) =>
      other.id !== hold.id &&
      other.spaceId === hold.spaceId &&
      ["hold", "challenged"].includes(other.status) &&
      isOnSameDays(other, hold),
  );

/** A long hold may be second because of one of its days, and the first or only one on the others. */
const isAhead = (one: VenueHold, other: VenueHold): boolean =>
  isOnSameDays(one, other) && (one.rank - other.rank || Number(one.id) - Number(other.id)) < 0;

/** For whom else a space is held first in a period in which it is confirmed for nobody yet. */
export function othersHeldFirst(calendar: VenueCalendar, stay: Stay): string[] {
  const held = heldIn(calendar).filter(({ spaceId }) => spaceId === stay.spaceId);
  const first = held.filter((hold) => !held.some((other) => isAhead(other, hold)));
  return held.some(({ status }) => status === "confirmed") ? [] : namesOfOthers(calendar, first, stay);
}

/** The other events in a period that no space is known for, and which may so need the same one. */
export function eventsWithoutSpace(calendar: VenueCalendar, stay: Stay): string[] {
  const placed = [...heldIn(calendar), ...offeredIn(calendar).filter(isAgreed)].filter(({ spaceId }) => spaceId);
  const known = new Set([stay, ...placed].flatMap((each) => eventsOf(calendar, each)));
  return calendar.events.filter(({ id }) => !known.has(id)).map(({ name }) => name);
}
