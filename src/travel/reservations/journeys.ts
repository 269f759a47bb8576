import type { Event } from "@/kernel/events/event";
import { leavingTime } from "@/kernel/events/leaving-time";
import { readDate } from "@/kernel/format/dates";
import { shiftClock } from "@/kernel/format/wall-clock";
import { isInSmallHours } from "../transport/ground-day";
import { toTravelFormDateTime } from "./clock-text";
import type { PickupRecipient, TravelPassenger, TravelReservation, TravelSegment } from "../travel-reservations";

/** Texts without the blanks around them. What then says nothing is left out. */
function tidy<Row extends object>(row: Row, required: (keyof Row)[] = []): Row {
  const tidied = Object.entries(row).map(([name, value]: [string, unknown]) => {
    if (typeof value !== "string") return [name, value];
    return [name, value.trim() || (required.includes(name as keyof Row) ? "" : null)];
  });
  return Object.fromEntries(tidied) as Row;
}

const capitals = (typed: string | null) => typed?.toUpperCase() ?? null;
const clock = (typed: string | null) => toTravelFormDateTime(typed) ?? null;

/** A journey as it is kept, from what was typed. Passengers need a name, and whoever is told of the pickup a number. */
export function tidyJourney(typed: TravelReservation, now: number): TravelReservation {
  const known = <Row extends { id: string }>(kind: string, rows: Row[]) =>
    rows.map((row, at) => ({ ...row, id: row.id || `travel-${kind}-${now}-${at + 1}` }));

  const passengers = typed.passengerManifest
    .filter(({ name }) => name.trim())
    .map((passenger) => tidy<TravelPassenger>(passenger, ["id"]))
    .map((passenger) => ({ ...passenger, passportCountry: capitals(passenger.passportCountry) }));
  const recipients = typed.pickupNotificationRecipients
    .filter(({ phone }) => phone.trim())
    .map((recipient) => tidy<PickupRecipient>(recipient, ["id", "name"]));
  const segments = typed.segments
    .map((segment) => tidy<TravelSegment>(segment, ["flightNumber", "originIata", "destinationIata"]))
    .map((segment, at) => ({
      ...segment,
      segmentOrder: at + 1,
      operatingCarrier: capitals(segment.operatingCarrier),
      marketingCarrier: capitals(segment.marketingCarrier),
      flightNumber: segment.flightNumber.toUpperCase(),
      originIata: segment.originIata.toUpperCase(),
      destinationIata: segment.destinationIata.toUpperCase(),
      scheduledDepartureAt: clock(segment.scheduledDepartureAt),
      scheduledArrivalAt: clock(segment.scheduledArrivalAt),
      estimatedDepartureAt: clock(segment.estimatedDepartureAt),
      estimatedArrivalAt: clock(segment.estimatedArrivalAt),
      actualDepartureAt: clock(segment.actualDepartureAt),
      actualArrivalAt: clock(segment.actualArrivalAt),
    }));

  return {
    ...tidy(typed, ["id", "travelerName"]),
    pickupDueAt: clock(typed.pickupDueAt),
    travelerCount: Math.max(1, typed.travelerCount),
    trackingProvider: typed.trackingProvider.trim() || "flightaware",
    passengerManifest: known("passenger", passengers),
    pickupNotificationRecipients: known("recipient", recipients),
    segments,
  };
}

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

export type FlightKind = "scheduled" | "estimated" | "actual";

/** When a flight lands that departs on another day, or undefined where that stays. */
export function arrivalWith(segment: TravelSegment, kind: FlightKind, departureAt: string): string | undefined {
  const { [`${kind}DepartureAt` as const]: departure, [`${kind}ArrivalAt` as const]: arrival } = segment;
  const timeOf = (clock: string | null) => readDate(clock, "UTC")?.getTime() ?? NaN;
  const length = timeOf(arrival) - timeOf(departure);
  const days = Math.round((timeOf(departureAt) - timeOf(departure)) / DAY);
  return days && length > 0 && length < DAY ? shiftClock(arrival!, { days }) : undefined;
}

/** When the pickup is due with other flights: as long after the landing, or before the way home, as it was planned. */
export function pickupWith(segments: readonly TravelSegment[], planned: TravelReservation): string | null {
  const timeOf = (flights: readonly TravelSegment[]) => {
    const [first, last] = [flights[0], flights.at(-1)];
    const arrival = last?.actualArrivalAt ?? last?.estimatedArrivalAt ?? last?.scheduledArrivalAt;
    return readDate(planned.travelDirection === "outbound" ? first?.scheduledDepartureAt : arrival, "UTC")?.getTime();
  };
  const minutes = ((timeOf(segments) ?? NaN) - (timeOf(planned.segments) ?? NaN)) / MINUTE;
  return planned.pickupDueAt && minutes ? shiftClock(planned.pickupDueAt, { minutes }) : planned.pickupDueAt;
}

/**
 * Of which day a time is until one is chosen: the flight's, or else that on which people come to the event or leave it.
 */
export function usualDays(
  { travelDirection, segments }: Pick<TravelReservation, "travelDirection" | "segments">,
  event: Pick<Event, "startDate" | "endDate">,
) {
  const isWayHome = travelDirection === "outbound";
  const eventDay = isWayHome ? leavingTime(event.endDate) : event.startDate;
  const departure = isWayHome && segments[0]?.scheduledDepartureAt;
  return {
    flight: (at: number) => segments[at]?.scheduledDepartureAt || segments[at - 1]?.scheduledArrivalAt || eventDay,
    /** For a flight at 00:30, 21:30 is on the evening before. */
    pickup:
      departure && isInSmallHours(departure)
        ? { wholeEnd: departure }
        : { usualDay: (isWayHome ? departure : segments.at(-1)?.scheduledArrivalAt) || eventDay },
  };
}

/** A driver comes when the flight lands, unless told otherwise; for a train, or on the way home, only at a set time. */
export const needsPickupTime = ({ pickupStatus, travelDirection, segments }: TravelReservation): boolean =>
  pickupStatus === "assigned" && (travelDirection === "outbound" || !segments.at(-1)?.scheduledArrivalAt);

/** A pickup that is planned is wanted, and its driver's once it has one. One that has begun or ended stays so. */
export function pickupStatusWith({ pickupStatus }: TravelReservation, driver: string | null): string {
  const planned = driver?.trim() ? "assigned" : "needed";
  return ["not_required", "needed", "assigned"].includes(pickupStatus) ? planned : pickupStatus;
}

/** "LHR -> JFK (2 legs)", or "BA117 LHR -> JFK". */
export function summariseItinerary(
  segments: readonly Pick<TravelSegment, "flightNumber" | "originIata" | "destinationIata">[],
  translate: (key: string, values?: { count: number }) => string,
): string {
  const [first, last] = [segments[0], segments.at(-1)];
  if (!first || !last) return translate("noFlightSegments");
  const route = `${first.originIata || translate("tbc")} -> ${last.destinationIata || translate("tbc")}`;
  return segments.length === 1
    ? `${first.flightNumber || translate("flightTbc")} ${route}`
    : `${route} (${translate("legCount", { count: segments.length })})`;
}

type OpsAlert = "none" | "watch" | "action_required";

/** Whether somebody must see to a journey, or should keep an eye on it. */
export function opsAlertOf(journey: TravelReservation): OpsAlert {
  const { status, passportStatus, visaStatus, checkInStatus, pickupStatus, driverDispatchStatus, segments } = journey;
  if (["cancelled", "arrived"].includes(status)) return "none";
  const flights = segments.map((segment) => segment.status);
  const isStuck =
    status === "needs_attention" ||
    [passportStatus, visaStatus].includes("issue") ||
    checkInStatus === "blocked" ||
    driverDispatchStatus === "failed" ||
    flights.some((flight) => ["cancelled", "diverted"].includes(flight));
  if (isStuck) return "action_required";
  const isOpen =
    pickupStatus === "needed" ||
    (pickupStatus === "assigned" && driverDispatchStatus === "not_sent") ||
    [passportStatus, visaStatus].some((paper) => ["needed", "requested", "pending"].includes(paper)) ||
    flights.includes("delayed");
  return isOpen ? "watch" : "none";
}

interface KnownDriver {
  name: string;
  phone: string | null;
}

/** Who gets the pickup's details: whoever has a number, on the journey or in the list of drivers. */
export function pickupContacts(journey: TravelReservation, drivers: readonly KnownDriver[]): string[] {
  const { pickupDriverName: name, pickupDriverPhone, pickupNotificationRecipients } = journey;
  const phone = pickupDriverPhone || drivers.find((driver) => !!name && driver.name === name)?.phone;
  return [{ name, phone }, ...pickupNotificationRecipients].flatMap((each) =>
    each.phone?.trim() ? [each.name?.trim() || each.phone.trim()] : [],
  );
}
