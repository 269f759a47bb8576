/*
 * Gathers an act's flights, pickups, hotel and calls into one list in order of start, and tells
 * how that list differs from the one stored at an earlier look. The list is built anew from the
 * workspace's tables on every read; only the looks are stored here. The team's read just compares
 * with the last look, while the act's own read also stores a new one, so it moves the point from
 * which the team's changes count.
 */
import { artists } from "../../artists/artists.ts";
import { programmingItems } from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { accommodations } from "../../travel/accommodations.ts";
import { pickupTimeOf, travelReservations } from "../../travel/reservations.ts";
import type { World } from "../../world.ts";
import { actsOf, cueOfSet, cues, endOf, programmeOn, setIdOf, type CueRow } from "../cues.ts";

interface StayItem {
  /**
   * Ties an item to itself between two looks. If the key changed for the same thing, it would be
   * reported as one item removed and another added.
   */
  key: string;
  /** "flight", "pickup", "hotel", or a cue's. */
  kind: string;
  starts_at: string | null;
  ends_at: string | null;
  details: Record<string, string | number | null | undefined>;
}

/** All that awaits an act, from its arrival to its departure. */
function stayOf(world: World, bookingId: number): StayItem[] {
  const act = artists(world).find(bookingId);
  const journeys = travelReservations(world).all(
    ({ talent_booking_id, status }) => talent_booking_id === bookingId && status !== "cancelled",
  );
  // Each segment is an item of its own. An estimated arrival goes before the scheduled one, so a
  // new estimate shows up as a change of `ends_at`.
  const flights = journeys.flatMap(({ id, travel_direction, segments }) =>
    segments.map((segment) => ({
      key: `flight-${id}-${segment.segment_order}`,
      kind: "flight",
      starts_at: segment.scheduled_departure_at ?? null,
      ends_at: segment.estimated_arrival_at ?? segment.scheduled_arrival_at ?? null,
      details: {
        flight_number: segment.flight_number,
        from: segment.origin_iata,
        to: segment.destination_iata,
        direction: travel_direction === "inbound" ? "arrival" : "departure",
      },
    })),
  );
  // A pickup that is cancelled later drops out here and so is reported as removed.
  const pickups = journeys
    .filter((journey) => pickupTimeOf(journey) && !/^(not_required|cancelled)$/.test(journey.pickup_status))
    .map((journey) => ({
      key: `pickup-${journey.id}`,
      kind: "pickup",
      starts_at: pickupTimeOf(journey),
      ends_at: null,
      details: {
        location: journey.pickup_location,
        driver_name: journey.pickup_driver_name,
        vehicle: journey.pickup_vehicle,
      },
    }));
  // A hotel is found only through the act's own row, which is why `act!` holds below. The hours
  // are fixed, and a missing date stays missing instead of becoming a bare hour.
  const hotel = accommodations(world).find(act?.accommodation_id ?? "");
  const hotels = hotel
    ? [
        {
          key: `hotel-${hotel.id}`,
          kind: "hotel",
          starts_at: act!.check_in_date && `${act!.check_in_date} 15:00:00`,
          ends_at: act!.check_out_date && `${act!.check_out_date} 11:00:00`,
          details: {
            name: hotel.name,
            address: hotel.address,
            check_in: act!.check_in_date,
            check_out: act!.check_out_date,
          },
        },
      ]
    : [];
  // Without an act this matches no row, so there are no days to go through and `act!.eventId`
  // further down isn't reached.
  const isOfEvent = ({ eventId }: { eventId: string }) => eventId === act?.eventId;
  const sets = programmingItems(world).all(isOfEvent);
  // These only supply the days to look at; the sets are in it for days that have no cue yet.
  const plans = [...cues(world).all(isOfEvent), ...sets.map((set) => cueOfSet(world, set))];
  const calls = [...new Set(plans.map(({ day_date }) => day_date))]
    .flatMap((day) => programmeOn(world, act!.eventId, day))
    .filter((cue) => cue.status !== "skipped" && actsOf(world, cue).includes(bookingId))
    .map((cue) => ({
      // The same once its set is planned.
      key: setIdOf(cue) ? `set-${setIdOf(cue)}` : `call-${cue.id}`,
      kind: cue.kind,
      starts_at: cue.starts_at,
      ends_at: endOf(cue),
      details: { stage: placeOfCue(world, cue) },
    }));
  // Times start with the year, so "9" puts items without a start last.
  return [...flights, ...pickups, ...hotels, ...calls].toSorted((one, other) =>
    (one.starts_at ?? "9").localeCompare(other.starts_at ?? "9"),
  );
}

/** What an act saw of its stay, when it last looked. */
interface LookRow {
  id: string;
  items: StayItem[];
  at: Date;
  /** The time before, while the page is open. */
  before?: Omit<LookRow, "id" | "before">;
}
const looks = table<LookRow>();

/**
 * Values are compared with `===`, so details have to stay flat. Null and missing count as the
 * same: a vehicle that goes from undefined to "van" gives `{ field: "vehicle", from: null, to:
 * "van" }`.
 */
const changedFields = (old: StayItem, now: StayItem) => {
  const [from, to] = [old, now].map(({ starts_at, ends_at, details }) => ({ starts_at, ends_at, ...details }));
  return Object.entries({ ...from, ...to }).flatMap(([field]) => {
    const values = [from, to].map((each) => (each as StayItem["details"])[field] ?? null);
    return values[0] === values[1] ? [] : [{ field, from: values[0], to: values[1] }];
  });
};

/**
 * With keys a and b then, and b at another time and c now, b is changed, c added and a removed, in
 * this order.
 */
function changesSince(then: StayItem[], now: StayItem[]) {
  const known = new Map(then.map((item) => [item.key, item]));
  const kept = new Set(now.map(({ key }) => key));
  const about = ({ key, kind, starts_at }: StayItem) => ({ key, kind, starts_at });
  return [
    ...now.flatMap((item) => {
      const old = known.get(item.key);
      if (!old) return [{ ...about(item), change: "added", fields: [] }];
      const fields = changedFields(old, item);
      return fields.length ? [{ ...about(item), change: "changed", fields }] : [];
    }),
    ...then.filter(({ key }) => !kept.has(key)).map((item) => ({ ...about(item), change: "removed", fields: [] })),
  ];
}

/**
 * Without an earlier look nothing is reported as added.
 */
const answer = (items: StayItem[], look?: Omit<LookRow, "id">) => ({
  items,
  changes: look ? changesSince(look.items, items) : [],
  last_seen_at: look ? toIso(look.at) : null,
});

/** For the event's team: with what has changed since the act last looked. */
export const teamStayOf = (world: World, bookingId: number) =>
  answer(stayOf(world, bookingId), looks(world).find(bookingId));

/** For the act itself, which has now seen it. An open page that reads on doesn't look anew. */
export function actStayOf(world: World, bookingId: number, isNewLook: boolean) {
  const items = stayOf(world, bookingId);
  const last = looks(world).find(bookingId);
  // After looks at 10:00 and 12:00, a reread at 12:05 still compares with 10:00, so the changes
  // don't vanish from the open page.
  const before = isNewLook || !last ? last : last.before;
  looks(world).add({ id: String(bookingId), items, at: world.now(), before });
  return answer(items, before);
}

export const stageName = (world: World, id: number | null): string | null => stages(world).find(id ?? "")?.name ?? null;

/** A talk may be in a room that is no stage. */
export function placeOfCue(world: World, { stage_id, programming_item_id }: CueRow): string | null {
  // `||` lets an empty stage name fall through to the label, too.
  return stageName(world, stage_id) || (programmingItems(world).find(programming_item_id ?? "")?.venue_label ?? null);
}
