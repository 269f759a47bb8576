/*
 * Follows the flights of journeys, moves a pickup when its flight is late and suggests another
 * driver if the planned one can't make the new time. `followFlights` checks every hour and
 * `trackSoon` once shortly after it is called; both end in `track`. That calls `moveFlight` for a
 * delay, which saves the new times and then asks `proposeReplan` for a suggestion. A suggestion
 * changes no driver by itself: it is put to the team as a proposal.
 */
import { HOUR, SECOND } from "../../clock.ts";
import { clockAt } from "../../events/event-rules.ts";
import { laterBy, minutesBetween } from "../../people/cues.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { amend } from "../../workspace/collection.ts";
import { openProposals, proposeToTeam, type ProposalRow } from "../../workspace/proposals.ts";
import type { UserRow, World } from "../../world.ts";
import { arrivalOf, isFlightOff, pickupTimeOf, travelReservations, untold, type JourneyRow } from "../reservations.ts";
import { REPLAN, warningsOn } from "./ground-day.ts";
import { driversAt, vehiclesAt } from "./roster.ts";

const KIND = "travel_reservation";

/** How late a flight lands, as the airport says once it is in the air. */
const delays = table<{ id: string; minutes: number }>(() => [{ id: "NV418", minutes: 45 }]);

/** What was suggested for a pickup that has been planned anew. */
export function dropReplans(world: World, { id, eventId }: JourneyRow): void {
  // The payload holds the reservation's id as a number, while the journey's own is a string.
  const isOfPickup = ({ action, payload }: ProposalRow) => action === REPLAN && payload.reservation_id === Number(id);
  for (const old of openProposals(world, eventId).filter(isOfPickup))
    amend(world, "proposal", old, { status: "rejected" });
}

/** Why a driver can't make a pickup. */
export const ELSEWHERE = ["driver_busy", "on_shift"];
/**
 * A new driver is tested against more than the current one, since the car may change along with
 * the driver.
 */
const OBSTACLES = [...ELSEWHERE, "vehicle_busy", "too_few_seats", "too_many_bags"];

/** Suggests a free driver for a pickup whose own can't make it. */
export function proposeReplan(world: World, journey: JourneyRow): ProposalRow | undefined {
  const pickupAt = pickupTimeOf(journey) ?? "";
  const day = pickupAt.slice(0, 10);
  // Counts a warning only if it names this trip, so trouble elsewhere on the same day doesn't
  // matter. The trip passed in may be an altered copy.
  const isStuck = (trip: JourneyRow, ...obstacles: string[]) =>
    warningsOn(world, trip.eventId, day, trip).some(
      ({ code, trip_keys }) => obstacles.includes(code) && trip_keys.includes(trip.id),
    );
  // A car that is too small doesn't lead to a suggestion; a driver who is busy or off shift does.
  if (!isStuck(journey, ...ELSEWHERE)) return undefined;
  // The driver's own vehicle, or the one already planned if they have none.
  const vehicleOf = ({ vehicle_id }: { vehicle_id: number | null }) =>
    vehiclesAt(world, journey.eventId).find(({ id }) => id === String(vehicle_id))?.name ?? journey.pickup_vehicle;
  // Tries the driver out on a copy, so the journey isn't changed by the search.
  const isFree = (driver: ReturnType<typeof driversAt>[number]) =>
    !isStuck({ ...journey, pickup_driver_name: driver.name, pickup_vehicle: vehicleOf(driver) }, ...OBSTACLES);
  // Takes the first who fits, in the order of the roster. A driver with no `on_team` value counts
  // as being on the team.
  const free = driversAt(world, journey.eventId).find((driver) => driver.on_team !== false && isFree(driver));
  if (!free) return undefined;
  // Comes after the search, so an earlier suggestion stays open when nobody is free now.
  dropReplans(world, journey);
  return proposeToTeam(world, journey.eventId, {
    kind: "transport_replan",
    action: REPLAN,
    title: `${free.name} drives ${journey.traveler_name} at ${pickupAt.slice(11, 16)}`,
    summary: `${journey.pickup_driver_name} is busy at that time.`,
    impact: "high",
    section: "travel",
    evidence: [{ label: journey.traveler_name, entity_kind: KIND, entity_id: Number(journey.id) }],
    // Evaluated when asked, not now: the pickup must still lie ahead, its driver still be unable
    // to make it and the suggested one still be free.
    stillHolds: () =>
      minutesBetween(clockAt(world.events.find(journey.eventId)!, world.now()), pickupAt) > 0 &&
      isStuck(journey, ...ELSEWHERE) &&
      isFree(free),
    payload: {
      day,
      reservation_id: Number(journey.id),
      pickup_at: pickupAt,
      instead_of: journey.pickup_driver_name,
      driver: free.name,
      vehicle: vehicleOf(free),
    },
  });
}

/** The flight lands later, or earlier where `minutes` is negative, and the pickup moves with it. */
export function moveFlight(world: World, journey: JourneyRow, minutes: number, user?: UserRow) {
  const arrival = arrivalOf(journey);
  // Only the last flight gets the new time, because it is the one the pickup waits for. Without a
  // known arrival the flights stay as they are.
  const segments = journey.segments.map((segment, at) =>
    at === journey.segments.length - 1 && arrival
      ? { ...segment, estimated_arrival_at: laterBy(arrival, minutes), status: minutes > 0 ? "delayed" : "on_time" }
      : segment,
  );
  const from = pickupTimeOf(journey);
  // A journey without a pickup time keeps none.
  const changes = { segments, pickup_due_at: from && laterBy(from, minutes) };
  amend<JourneyRow>(world, KIND, journey, { ...changes, ...untold(journey, changes) }, user);
  // Must follow the save, as the driver's conflicts depend on the new pickup time.
  return proposeReplan(world, journey);
}

/** Looks where a journey's flights are. Nobody tracks them before the last two days. */
function track(world: World, journey: JourneyRow): void {
  // The event's local time, to compare with landing times that are written the same way.
  const now = clockAt(world.events.find(journey.eventId)!, world.now());
  const landing = journey.segments.at(-1)?.scheduled_arrival_at;
  if (!landing) return;
  const left = minutesBetween(now, landing);
  const isOpen = left < 48 * 60;
  const seen = { provider_status: isOpen ? null : "flightaware_window_not_open", last_tracked_at: toIso(world.now()) };
  // The time of the check is noted even when the flight turns out to be too far off or cancelled.
  amend<JourneyRow>(world, KIND, journey, { segments: journey.segments.map((segment) => ({ ...segment, ...seen })) });
  // Stops here, or a cancelled flight would be marked as arrived once its landing time had passed.
  if (isFlightOff(journey)) return;
  const late = delays(world).find(journey.segments.at(-1)!.flight_number)?.minutes ?? 0;
  // A flight that has an estimate was moved before. Without this test each hourly check would add
  // the 45 minutes again.
  const isKnown = !!journey.segments.at(-1)!.estimated_arrival_at;
  if (left < 3 * 60 && late && !isKnown) moveFlight(world, journey, late);
  // Waits for the delayed landing: 30 minutes after schedule, a flight that is 45 late has 15 to
  // go and isn't there yet.
  if (left + late <= 0)
    amend<JourneyRow>(world, KIND, journey, {
      status: "arrived",
      segments: journey.segments.map((segment) => ({
        ...segment,
        status: "arrived",
        actual_arrival_at: segment.estimated_arrival_at ?? segment.scheduled_arrival_at,
      })),
    });
}

export const trackSoon = (world: World, journey: JourneyRow): void =>
  world.clock.after(3 * SECOND, () => track(world, journey));

/** Every hour, for the journeys that are followed and still under way. */
export function followFlights(world: World): void {
  world.clock.after(HOUR, () => {
    // A journey that has arrived drops out of the checks, since its status is no longer one of
    // these.
    const isUnderWay = ({ tracking_enabled, status }: JourneyRow) =>
      tracking_enabled && ["booked", "tracking"].includes(status);
    for (const journey of travelReservations(world).all(isUnderWay)) {
      const landing = journey.segments.at(-1)?.scheduled_arrival_at;
      const now = clockAt(world.events.find(journey.eventId)!, world.now());
      // The last three hours, and any time after the landing until the journey is marked as
      // arrived.
      if (landing && minutesBetween(now, landing) < 3 * 60) track(world, journey);
    }
    // Sets the next hour's check. Each call of `followFlights` starts a chain of its own, so one
    // call per world is enough.
    followFlights(world);
  });
}
