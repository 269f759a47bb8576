/*
 * Works out one day of an event's ground transport from the stored journeys, the shuttle routes
 * and the roster. Pickups and shuttle runs are computed anew on each call, and the runs kept in
 * `runs` then take the place of planned ones. `groundDayOf` builds the page of a day,
 * `drivingDays` calls it for each candidate day, and `warningsOn` checks a plan, with or without a
 * change that isn't stored yet. Days and times are text with the year first, so they're compared,
 * sorted and cut as strings. Drivers and vehicles are matched by name, since journeys and routes
 * hold no id of theirs.
 */
import { eveningOf } from "../../../src/kernel/format/wall-clock.ts";
import { laterBy, minutesBetween } from "../../people/cues.ts";
import { personOf } from "../../people/person.ts";
import type { PersonRef } from "../../people/person-ref.ts";
import { isAtSameTime, LONGEST_DAY, SHORTEST_REST, type Times } from "../../people/rota/staffing.ts";
import { placesOf } from "../../people/shift-places.ts";
import { shifts } from "../../people/shifts.ts";
import { groupBy } from "../../rows.ts";
import { table } from "../../table.ts";
import { isCancelled, isDayUnknown } from "../../tickets/inventory.ts";
import { openProposals } from "../../workspace/proposals.ts";
import type { World } from "../../world.ts";
import { nightsBetween } from "../nights.ts";
import {
  arrivalOf,
  hasPickup,
  isFlightOff,
  pickupTimeOf,
  travelReservations,
  type JourneyRow,
} from "../reservations.ts";
import { driversAt, shuttles, vehiclesAt } from "./roster.ts";

/**
 * In minutes. It stands in where no drive time is entered, and `showPickup` then calls the time
 * "estimated".
 */
const USUAL_DRIVE = 40;

/**
 * One departure in one direction. `passengers` is null while the run is just planned.
 */
interface Run {
  starts_at: string;
  direction: string;
  from: string;
  to: string;
  status: string;
  passengers: number | null;
}

/** The shuttles' runs that have left, as they were then. */
export const runs = table<Run & { id: string }>();
/**
 * The day comes right after the route, as `runsOf` finds a day's stored runs by the start of this
 * key, such as "1/2031-01-06". With the whole key a stored run replaces the planned one.
 */
export const runId = (route: string | number, startsAt: string, direction: string) =>
  `${route}/${startsAt}/${direction}`;

/** Until a pickup for the way home has its time, it stands at that of the flight. */
const timeOf = (journey: JourneyRow): string =>
  pickupTimeOf(journey) ?? journey.segments[0]?.scheduled_departure_at ?? "";
/**
 * An entered drive of 0 minutes counts as entered: `??` falls back for null or undefined alone.
 */
const driveOf = (journey: JourneyRow): number => journey.pickup_drive_minutes ?? USUAL_DRIVE;
/**
 * A pickup at 18:00 without an entered drive time ends at 18:40. Callers first make sure that
 * there is a time.
 */
const endOf = (journey: JourneyRow): string => laterBy(timeOf(journey), driveOf(journey));

/** Pickups in their order. `planned` stands in place of the journey that it would replace. */
const pickupsAt = (world: World, eventId: string, planned?: JourneyRow): JourneyRow[] =>
  travelReservations(world)
    .all((row) => row.eventId === eventId)
    .map((row) => (row.id === planned?.id ? planned : row))
    .filter((row) => hasPickup(row) && timeOf(row))
    .toSorted((one, other) => timeOf(one).localeCompare(timeOf(other)));

/** A trip before five is the last of an evening for whoever drives it, not the first of a day. */
const workDayOf = (journey: JourneyRow): string => eveningOf(timeOf(journey));

/**
 * The time is checked first because `drivesDuring` passes journeys straight from the table, and
 * some may have neither a pickup time nor a flight's.
 */
const isDuring = (journey: JourneyRow, shift: Times): boolean =>
  !!timeOf(journey) && isAtSameTime(shift, { starts_at: timeOf(journey), ends_at: endOf(journey) });

/**
 * Goes over the ends of months, so one day after 2031-01-31 is 2031-02-01. A negative count goes
 * back.
 */
const dayAfter = (day: string, days: number): string => laterBy(`${day} 00:00:00`, days * 24 * 60).slice(0, 10);

type ShuttleRow = ReturnType<ReturnType<typeof shuttles>["all"]>[number];

/** What goes on a day and in its night. Out at the full time, and back in between. */
function timetableOf(route: ShuttleRow, day: string): Run[] {
  // The last run has the date of the next day if its hour is before the first one's: from 22:00 to
  // 01:00 on 6 January ends at 01:00 on the 7th. The seconds are added so that both sides of the
  // comparison below have the same form.
  const { first_at, last_at, every_minutes, from_place, to_place } = route;
  const last = `${dayAfter(day, last_at < first_at ? 1 : 0)} ${last_at}:00`;
  const all = [];
  // A run at exactly `last` still goes. The interval must be above zero or `at` would never pass
  // `last`; the shuttle routes refuse fewer than 5 minutes.
  for (let at = `${day} ${first_at}:00`; at <= last; at = laterBy(at, every_minutes)) {
    // Half an interval later, so 09:00 out at every 60 minutes is back from 09:30. The last one
    // back leaves after `last_at`.
    const back = laterBy(at, Math.round(every_minutes / 2));
    const planned = { status: "planned", passengers: null };
    all.push({ starts_at: at, direction: "out", from: from_place, to: to_place, ...planned });
    all.push({ starts_at: back, direction: "back", from: to_place, to: from_place, ...planned });
  }
  return all;
}

/** When somebody drives shuttles: each day from the first run until the last has arrived. */
const shuttleHoursOf = (world: World, eventId: string, driverName: string): Times[] =>
  shuttles(world)
    .all((route) => route.eventId === eventId && route.driver_name === driverName)
    .flatMap((route) =>
      nightsBetween(route.first_day, route.last_day && dayAfter(route.last_day, 1)).map((day) => {
        // At least one run out and one back exist, since `last` is never before the first run.
        // That's what the `!` below rely on.
        const all = timetableOf(route, day);
        // The last entry is a run back, which takes the other half of the interval. From 22:00 to
        // 01:00 each hour, it leaves at 01:30 and the driver is busy until 02:00.
        const arrives = laterBy(all.at(-1)!.starts_at, Math.round(route.every_minutes / 2));
        return { starts_at: all[0]!.starts_at, ends_at: arrives };
      }),
    );

/** Whether somebody fetches or brings people during a shift. */
export function drivesDuring(world: World, person: PersonRef, shift: Times & { eventId: string }): boolean {
  // The shift knows a person, while journeys and shuttles know a name, so the roster translates.
  // Somebody who isn't on it drives nothing.
  const driver = driversAt(world, shift.eventId).find(
    ({ person_kind, person_id }) => person_kind === person.person_kind && person_id === person.person_id,
  );
  // Shuttles take up the whole span from first run to last arrival, pauses included. A pickup
  // counts while it is "assigned".
  return (
    !!driver &&
    (shuttleHoursOf(world, shift.eventId, driver.name).some((hours) => isAtSameTime(hours, shift)) ||
      travelReservations(world).all(
        (row) =>
          row.eventId === shift.eventId &&
          row.pickup_driver_name === driver.name &&
          row.pickup_status === "assigned" &&
          isDuring(row, shift),
      ).length > 0)
  );
}

/** What doesn't fit in a day's plan, or wouldn't with `planned`. */
export function warningsOn(world: World, eventId: string, day: string, planned?: JourneyRow) {
  // Takes the pickups of all the event's days, because a rest or a clash may reach over midnight.
  // The last filter brings it back to `day`.
  const all = pickupsAt(world, eventId, planned);
  // Trips with another status neither clash nor fill a car, but they stay in `all` and count
  // towards the driver's hours.
  const trips = all.filter(({ pickup_status }) => pickup_status === "needed" || pickup_status === "assigned");
  // The order of the rows matters: the first one decides on which day the warning is shown.
  const warning = (code: string, ...rows: JourneyRow[]) => ({ code, trip_keys: rows.map(({ id }) => id) });
  // Compares each trip with the next one of the same driver or vehicle, which needs the order by
  // time from `pickupsAt`. A trip at 23:55 with a drive of 40 minutes ends at 00:35, so one at
  // 00:10 clashes and is named first. Starting just as the other ends is no clash, and trips
  // without a name in the field are skipped.
  const clashes = (field: "pickup_driver_name" | "pickup_vehicle", code: string) =>
    [...groupBy(trips, (trip) => trip[field])].flatMap(([name, own]) =>
      name
        ? own.flatMap((trip, at) =>
            own[at + 1] && timeOf(own[at + 1]!) < endOf(trip) ? warning(code, own[at + 1]!, trip) : [],
          )
        : [],
    );
  // Groups each driver's trips by working day, so that 23:45 and 00:50 are one evening and 22:00
  // on the next date begins another.
  const hours = [...groupBy(all, (trip) => trip.pickup_driver_name)].flatMap(([name, own]) => {
    const days = name ? [...groupBy(own, workDayOf).values()] : [];
    return days.flatMap((driven, at) => {
      // `before` is the last trip of the previous working day. The first day has none, and so no
      // rest to measure.
      const [first, last, before] = [driven[0]!, driven.at(-1)!, days[at - 1]?.at(-1)];
      // Both limits are in hours and are turned into minutes here. A day lasts from the first
      // pickup to the end of the last drive, and a rest from that end to the next first pickup.
      return [
        minutesBetween(timeOf(first), endOf(last)) > LONGEST_DAY * 60 ? [warning("long_day", last)] : [],
        before && minutesBetween(endOf(before), timeOf(first)) < SHORTEST_REST * 60
          ? [warning("short_rest", first)]
          : [],
      ].flat();
    });
  });
  const shiftsOf = (driverName: string): Times[] => {
    const driver = driversAt(world, eventId).find(({ name }) => name === driverName);
    // Hired drivers have no record among the event's people, and so no shifts to look up.
    if (!driver?.person_id || driver.person_kind === "external") return [];
    // A place counts once it is confirmed or the person has checked in; with any other status it
    // doesn't stop them from driving.
    const agreed = placesOf(world, driver as PersonRef).filter(({ status }) => /^(confirmed|checked_in)$/.test(status));
    // A place whose shift isn't found adds nothing, thanks to the empty list.
    return agreed.flatMap(({ shift_id }) => shifts(world).find(shift_id) ?? []).filter(({ cancelled }) => !cancelled);
  };
  const atWork = trips.filter((trip) => {
    const name = trip.pickup_driver_name;
    return name && [...shiftsOf(name), ...shuttleHoursOf(world, eventId, name)].some((hours) => isDuring(trip, hours));
  });
  // Journeys name their vehicle, so the name is the key. A vehicle that isn't on the roster gives
  // no warning about seats or bags.
  const cars = new Map(vehiclesAt(world, eventId).map((vehicle) => [vehicle.name, vehicle]));
  // A vehicle without a stated luggage space has no limit, and a trip without a count of bags has
  // none.
  const loads = trips.flatMap((trip) => {
    const car = cars.get(trip.pickup_vehicle ?? "");
    const arrival = arrivalOf(trip);
    return [
      car && trip.traveler_count > car.seats ? [warning("too_few_seats", trip)] : [],
      car && (trip.pickup_bags ?? 0) > (car.luggage_space ?? Infinity) ? [warning("too_many_bags", trip)] : [],
      trip.travel_direction === "inbound" && arrival && timeOf(trip) < arrival ? [warning("before_arrival", trip)] : [],
      // Another plan doesn't bring the flight back, so it isn't refused for that.
      !planned && isFlightOff(trip) ? [warning("flight_off", trip)] : [],
    ].flat();
  });
  // Trips that start on `day`. A trip at 00:10 belongs here to its own date, even though its hours
  // count to the evening before.
  const shown = new Set(trips.filter((trip) => timeOf(trip).startsWith(day)).map(({ id }) => id));
  // A warning that involves `planned` is kept whatever its day or position, so that a move is also
  // checked against trips on a neighbouring date.
  return [
    ...clashes("pickup_driver_name", "driver_busy"),
    ...atWork.map((trip) => warning("on_shift", trip)),
    ...clashes("pickup_vehicle", "vehicle_busy"),
    ...loads,
    ...hours,
  ].filter(({ trip_keys }) => shown.has(trip_keys[0]!) || (planned && trip_keys.includes(planned.id)));
}

/** Whoever travels, and the others who are told; each number once. */
function contactsOf(world: World, journey: JourneyRow) {
  const { talent_booking_id, crew_id, passenger_manifest, pickup_notification_recipients } = journey;
  // A booking comes before a crew member if the journey has both.
  const traveller = talent_booking_id
    ? personOf(world, { person_kind: "talent_booking", person_id: talent_booking_id })
    : crew_id && personOf(world, { person_kind: "crew", person_id: crew_id });
  // The traveller stands first, so their entry wins where a number is repeated further on. If
  // nobody is found, the empty list disappears in `flat`.
  const all = [traveller || [], passenger_manifest, pickup_notification_recipients].flat();
  // Entries without a number are dropped, and of equal numbers the first is kept.
  return all.flatMap(({ name, phone }, at) =>
    phone && all.findIndex((other) => other.phone === phone) === at ? { name, phone } : [],
  );
}

export function showPickup(world: World, journey: JourneyRow, withContacts = false) {
  // A journey may name somebody who isn't on the roster: then `driver_id` is null and the name is
  // still shown. The same goes for the vehicle.
  const driver = driversAt(world, journey.eventId).find(({ name }) => name === journey.pickup_driver_name);
  const vehicle = vehiclesAt(world, journey.eventId).find(({ name }) => name === journey.pickup_vehicle);
  // The arrival is that of the last segment, whereas `timeOf` falls back on the departure of the
  // first.
  const last = journey.segments.at(-1);
  return {
    id: Number(journey.id),
    status: journey.pickup_status,
    version: journey.version,
    pickup_at: journey.pickup_due_at,
    arrives_at: journey.travel_direction === "outbound" ? null : arrivalOf(journey),
    scheduled_arrival_at: last?.scheduled_arrival_at ?? null,
    flight_number: last?.flight_number ?? null,
    traveller_name: journey.traveler_name,
    traveller_count: journey.traveler_count,
    location: journey.pickup_location,
    notes: journey.pickup_notes,
    driver_id: driver?.id ?? null,
    driver_name: journey.pickup_driver_name,
    vehicle_id: vehicle ? Number(vehicle.id) : null,
    vehicle: journey.pickup_vehicle,
    drive_time: {
      minutes: driveOf(journey),
      source: journey.pickup_drive_minutes === null ? "estimated" : "entered",
    },
    bags: journey.pickup_bags,
    contacts: withContacts ? contactsOf(world, journey) : [],
  };
}

/** A day's runs. What goes after midnight stands with the next day, as pickups do; what has left stays as it was. */
export function runsOf(world: World, day: string, route: ShuttleRow): Run[] {
  // The timetable of the day before is needed for its runs after midnight. With hourly runs from
  // 22:00 to 01:00, the next date has 00:00, 00:30, 01:00 and 01:30, even if the route's last day
  // is over.
  const planned = [dayAfter(day, -1), day]
    .filter((start) => route.first_day <= start && start <= route.last_day)
    .flatMap((start) => timetableOf(route, start))
    .filter(({ starts_at }) => starts_at.startsWith(day));
  // Isn't held to the route's days or timetable, so a run that has left remains after either
  // changes. The slash keeps route 1 from finding those of route 12.
  const left = runs(world).all(({ id }) => id.startsWith(`${route.id}/${day}`));
  // The stored runs come second and overwrite planned ones with the same key. Those with no match
  // are added at the end, hence the sorting.
  const all = new Map([...planned, ...left].map((run) => [runId(route.id, run.starts_at, run.direction), run]));
  return [...all.values()].toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
}

/** With `driverName`, only what is theirs. A driver's page has it, though null for one of every driver's trips. */
export function groundDayOf(
  world: World,
  eventId: string,
  day: string,
  { driverName, withContacts }: { driverName?: string | null; withContacts?: boolean } = {},
) {
  // Both null and undefined let everybody's trips through; they differ in `runsForNobody`.
  const isTheirs = (name: string | null) => !driverName || name === driverName;
  const event = world.events.find(eventId)!;
  // No guests come, but an act may be on its way already.
  const runsForNobody = driverName !== undefined && (isCancelled(event) || isDayUnknown(event));
  // `runsForNobody` empties the shuttles alone, so pickups stay on a driver's page after the event
  // is cancelled. A shuttle without runs on this day is left out.
  return {
    day,
    pickups: pickupsAt(world, eventId)
      .filter((journey) => timeOf(journey).startsWith(day) && isTheirs(journey.pickup_driver_name))
      .map((journey) => showPickup(world, journey, withContacts)),
    shuttles: shuttles(world)
      .all((route) => route.eventId === eventId && isTheirs(route.driver_name) && !runsForNobody)
      .map((route) => ({ route: { ...route, id: Number(route.id) }, runs: runsOf(world, day, route) }))
      .filter((shuttle) => shuttle.runs.length > 0),
  };
}

/** The days on which somebody drives: this driver, if one is named. */
export function drivingDays(world: World, eventId: string, driverName: string | null): string[] {
  const isOfEvent = (row: { eventId: string }) => row.eventId === eventId;
  // Gathers more days than needed, over all drivers and routes; `isDriven` then keeps those with
  // something on them.
  const days = [
    ...travelReservations(world)
      .all(isOfEvent)
      .map((journey) => timeOf(journey).slice(0, 10)),
    // The last runs may go after midnight.
    ...shuttles(world)
      .all(isOfEvent)
      .flatMap(({ first_day, last_day }) => nightsBetween(first_day, last_day && dayAfter(last_day, 2))),
  ];
  // Passes `driverName` even when it is null, so a day that has just shuttles drops out for a
  // cancelled event.
  const isDriven = (day: string) => {
    const { pickups, shuttles: routes } = groundDayOf(world, eventId, day, { driverName });
    return pickups.length + routes.length > 0;
  };
  // A journey without any time gives an empty day, which is removed here.
  return [...new Set(days)].filter((day) => day && isDriven(day)).toSorted();
}

/**
 * The action by which `replansOn` knows its own among the workspace's open proposals.
 */
export const REPLAN = "replan_transport";

/**
 * The payload's day has to be the same text as `day` for a proposal to appear.
 */
export const replansOn = (world: World, eventId: string, day: string) =>
  openProposals(world, eventId)
    .filter(({ action, payload }) => action === REPLAN && payload.day === day)
    .map(({ id, version, status, title, summary }) => ({ proposal_id: Number(id), version, status, title, summary }));
