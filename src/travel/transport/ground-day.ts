import { textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, oneOf, optional, pageList, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { eveningOf } from "@/kernel/format/wall-clock";

/** The drive from the airport, the hotel or the site to where they are going. */
export const Pickup = record({
  /** That of the journey which it belongs to. */
  id,
  /** "needed", "assigned", "en_route", "completed" or "cancelled". */
  status: text,
  version: optional(number),
  /** These three on the clocks where it happens. */
  pickupAt: optional(text),
  arrivesAt: optional(text),
  scheduledArrivalAt: optional(text),
  flightNumber: optional(text),
  travellerName: text,
  travellerCount: number,
  location: optional(text),
  notes: optional(text),
  driverId: optional(text),
  driverName: optional(text),
  vehicleId: optional(text),
  /** As somebody typed it, where it is none of the event's vehicles. */
  vehicle: optional(text),
  /** `source` is "entered" where somebody typed it. */
  driveTime: optional(record({ minutes: number, source: text })),
  bags: optional(number),
  /** Only for a driver whose link has them. */
  contacts: list(record({ name: text, phone: text })),
});
export type Pickup = Infer<typeof Pickup>;

export const ShuttleRoute = record({
  id,
  version: number,
  name: text,
  fromPlace: text,
  toPlace: text,
  everyMinutes: number,
  capacity: optional(number),
  /** It runs on each day from the first to the last. */
  firstDay: text,
  lastDay: text,
  /** Both on the event's clock, such as "08:00". Where the last is before the first, it is in the night after. */
  firstAt: text,
  lastAt: text,
  driverName: optional(text),
  notes: optional(text),
});
export type ShuttleRoute = Infer<typeof ShuttleRoute>;

const ShuttleRun = record({
  startsAt: text,
  direction: text,
  from: text,
  to: text,
  passengers: optional(number),
  status: oneOf("planned", "departed", "arrived"),
});
/** A run has no id: its route, its start and its direction name it. */
export type ShuttleRun = Infer<typeof ShuttleRun>;

export const Shuttle = record({ route: ShuttleRoute, runs: list(ShuttleRun) });
export type Shuttle = Infer<typeof Shuttle>;

const Driver = record({
  id,
  version: number,
  name: text,
  phone: optional(text),
  hasPhone: flag,
  /** "external" for a hired driver; else somebody of the crew or the volunteers. */
  personKind: textOr("external"),
  /** They stay in the list once they have left the team. */
  onTeam: trueUnlessDenied,
  vehicleId: optional(text),
  notes: optional(text),
});
export type Driver = Infer<typeof Driver>;

const Vehicle = record({
  id,
  version: number,
  name: text,
  seats: number,
  luggageSpace: optional(number),
  plate: optional(text),
});
export type Vehicle = Infer<typeof Vehicle>;

/** What doesn't fit in a day's plan. The first of its trips is the one to change. */
export const PlanWarning = record({ code: text, tripKeys: list(text) });
export type PlanWarning = Infer<typeof PlanWarning>;

/** Whether a trip's key names this pickup, as "601" or "pickup-601". */
export const isTrip =
  (key: string) =>
  ({ id }: { id: string }): boolean =>
    key.replace(/^pickup[-_:]/i, "") === id;

/** Who should drive instead, as Orin sees it. */
const Replan = record({ proposalId: id, version: number, status: text, title: text, summary: optional(text) });
export type Replan = Infer<typeof Replan>;

const GroundDay = record({
  day: text,
  pickups: pageList(Pickup),
  shuttles: pageList(Shuttle),
  warnings: list(PlanWarning),
  planner: record({ drivers: list(Driver), vehicles: list(Vehicle), replans: list(Replan) }),
});
export type GroundDay = Infer<typeof GroundDay>;

export const groundPath = (eventId: string): string => `event/${eventId}/ground-transport`;

/** A day's pickups, shuttles and drivers. Without a day it is today's. */
export const groundDayQuery = (eventId: string, day: string) => ({
  ...recordQuery({ path: groundPath(eventId), params: { day: day || undefined }, of: GroundDay }),
  meta: { follows: ["travel_reservation", "shuttle", "transport_driver", "transport_vehicle", "proposal"] },
});

export type PickupMark = "picked_up" | "dropped_off" | "undone";
export type RunMark = "departed" | "arrived" | "undone";

/** A trip before five is the last of an evening for whoever drives it, not the first of a day. */
export const isInSmallHours = (time: string | null): boolean => !!time && eveningOf(time) < time.slice(0, 10);

/** Shown until the server has answered. */
export function nextPickupStatus(status: string, mark: PickupMark): string {
  if (mark === "picked_up") return "en_route";
  if (mark === "dropped_off") return "completed";
  return status === "completed" ? "en_route" : "assigned";
}

export const withMark = (pickups: Pickup[], pickup: Pickup, mark: PickupMark): Pickup[] =>
  pickups.map((each) => (each.id === pickup.id ? { ...each, status: nextPickupStatus(each.status, mark) } : each));
