import type { Api } from "../api.ts";
import { readBookingFiles } from "../workspace/booking-imports.ts";
import { whenChanged } from "../workspace/changes.ts";
import {
  addCollection,
  amend,
  enter,
  noNumber,
  noText,
  workspaceTable,
  type WorkspaceRow,
} from "../workspace/collection.ts";
import { offerRegularly } from "../workspace/regular-lists.ts";
import { seedTravelReservations } from "./seed.ts";

interface SegmentRow {
  segment_order: number;
  flight_number: string;
  airline_name?: string | null;
  origin_iata: string;
  destination_iata: string;
  /** On the airport's own clock, like all times of a flight. */
  scheduled_departure_at?: string | null;
  scheduled_arrival_at?: string | null;
  estimated_arrival_at?: string | null;
  actual_arrival_at?: string | null;
  arrival_terminal?: string | null;
  status?: string;
  provider_status?: string | null;
  last_tracked_at?: string | null;
}

interface RecipientRow {
  name: string;
  phone: string;
}
interface PassengerRow {
  name: string;
  phone?: string | null;
}

/** A booked journey of somebody, with the pickup at its end. */
export const travelReservationFields = {
  /** "talent_booking", "crew" or "external". */
  subject_type: "external",
  talent_booking_id: noNumber,
  crew_id: noNumber,
  traveler_name: "",
  traveler_count: 1,
  confirmation_code: noText,
  booking_reference: noText,
  source_kind: "manual",
  source_document_id: noNumber,
  /** "booked", "tracking", "arrived", "cancelled" or "needs_attention". */
  status: "booked",
  travel_direction: "inbound",
  passenger_manifest: [] as PassengerRow[],
  passport_status: "not_required",
  passport_expiry_date: noText,
  visa_status: "not_required",
  entry_requirements: noText,
  check_in_status: "not_open",
  check_in_reference: noText,
  baggage_notes: noText,
  tracking_enabled: false,
  tracking_provider: "flightaware",
  /** "not_required", "needed", "assigned", "en_route", "completed" or "cancelled". */
  pickup_status: "not_required",
  pickup_due_at: noText,
  pickup_location: noText,
  pickup_driver_name: noText,
  pickup_driver_phone: noText,
  pickup_vehicle: noText,
  pickup_notes: noText,
  /** As somebody has entered it. */
  pickup_drive_minutes: noNumber,
  pickup_bags: noNumber,
  pickup_notification_recipients: [] as RecipientRow[],
  driver_dispatch_status: "not_required",
  driver_dispatched_at: noText,
  driver_last_notified_at: noText,
  driver_dispatch_error: noText,
  notes: noText,
  segments: [] as SegmentRow[],
};

export type JourneyRow = WorkspaceRow & typeof travelReservationFields;

/** Somebody is fetched or brought. A pickup that is called off stays listed, unless the whole journey is. */
export const hasPickup = ({ status, pickup_status }: Pick<JourneyRow, "status" | "pickup_status">): boolean =>
  status !== "cancelled" && pickup_status !== "not_required";

export const arrivalOf = ({ segments }: Pick<JourneyRow, "segments">) => {
  const last = segments.at(-1);
  return last?.actual_arrival_at ?? last?.estimated_arrival_at ?? last?.scheduled_arrival_at ?? null;
};

/** A flight that doesn't go, or lands elsewhere. */
export const isFlightOff = ({ segments }: Pick<JourneyRow, "segments">): boolean =>
  segments.some(({ status }) => status === "cancelled" || status === "diverted");

/** On arrival, unless another time is set; on the way home only then. */
export const pickupTimeOf = (journey: JourneyRow) =>
  journey.pickup_due_at ?? (journey.travel_direction === "outbound" ? null : arrivalOf(journey));

const TOLD = ["pickup_driver_name", "pickup_due_at", "pickup_location"] as const;

/** What goes with a change to a journey: of another driver, time or place, nobody has been told yet. */
export function untold(journey: JourneyRow, changes: Partial<JourneyRow>): Partial<JourneyRow> {
  const isNews = TOLD.some((field) => field in changes && changes[field] !== journey[field]);
  const isSaid = "driver_dispatch_status" in changes || journey.driver_dispatch_status === "not_required";
  const isOthers = "pickup_driver_name" in changes && changes.pickup_driver_name !== journey.pickup_driver_name;
  return isNews && !isSaid
    ? { driver_dispatch_status: "not_sent", ...(isOthers && { driver_dispatched_at: null }) }
    : {};
}

/** Each pickup is its reservation's. */
export const travelReservations = workspaceTable(travelReservationFields, seedTravelReservations);

/** A driver looks out for the name that the traveller has by now. */
for (const [kind, of, name] of [
  ["talent_booking", "talent_booking_id", "display_name"],
  ["crew", "crew_id", "name"],
] as const)
  whenChanged<WorkspaceRow & { display_name?: string; name?: string }>(kind, (world, { before, after }, user) => {
    const [was, is] = [before?.[name], after?.[name]];
    if (!was || !is || was === is) return;
    const isTheirs = (journey: JourneyRow) => journey[of] === Number(after!.id) && journey.traveler_name === was;
    for (const journey of travelReservations(world).all(isTheirs))
      amend(world, "travel_reservation", journey, { traveler_name: is }, user);
  });

offerRegularly("pickups", {
  name: "Pickups and drop-offs",
  slug: "travel",
  hasPeoplesNames: true,
  rowsOf: (world, eventId, withContacts) =>
    travelReservations(world)
      .all((journey) => journey.eventId === eventId && hasPickup(journey))
      .map((journey) => ({
        Name: journey.traveler_name,
        People: journey.traveler_count,
        Pickup: pickupTimeOf(journey),
        Place: journey.pickup_location,
        Status: journey.pickup_status,
        Driver: journey.pickup_driver_name,
        ...(withContacts && { "Driver's phone": journey.pickup_driver_phone }),
      })),
});

/** A ticket names its flight, as in "DJ Marigold LW2203.pdf". */
readBookingFiles((world, artist, { filename }) => {
  const [flight_number] = /(?<![a-z\d])[A-Z]{2}\d{2,4}(?!\d)/.exec(filename) ?? [];
  const isKnown = travelReservations(world)
    .all(({ talent_booking_id }) => talent_booking_id === Number(artist.id))
    .some(({ segments }) => segments.some((segment) => segment.flight_number === flight_number));
  if (!flight_number || isKnown) return;
  enter(world, "travel_reservation", travelReservations, {
    ...structuredClone(travelReservationFields),
    eventId: artist.eventId,
    subject_type: "talent_booking",
    talent_booking_id: Number(artist.id),
    traveler_name: artist.display_name,
    source_kind: "document",
    tracking_enabled: true,
    pickup_status: "needed",
    segments: [{ segment_order: 1, flight_number, origin_iata: "", destination_iata: "" }],
  });
});

export const addTravelReservationRoutes = (api: Api) =>
  addCollection(api, {
    path: "travel-reservations",
    kind: "travel_reservation",
    section: "travel",
    table: travelReservations,
    fields: travelReservationFields,
    refersTo: { talent_booking: ["talent_booking_id"], crew: ["crew_id"] },
    check: ({ traveler_name }) => ({ traveler_name: !traveler_name.trim() && "Required" }),
    onWritten({ before, after }, { sent }) {
      if (before && after) Object.assign(after, untold(before, sent));
    },
  });
