/*
 * Describes a booked journey with its passengers, its flights and the pickup at its end, and how
 * it is read from the server and written back. The records give fallbacks for fields such as the
 * statuses, so the rest of the code can compare them without checking for null.
 * `travelReservations` ties the record to its path, and its `toBody` tidies a journey before it is
 * sent. `isTravelling` and `pickupTimeOf` answer whether a journey still counts and when its
 * pickup is due.
 */
import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, toSnakeCase, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { collection } from "@/workspace/collection";

/**
 * A passenger may have a blank name here, but `toBody` leaves such a one out.
 */
const TravelPassenger = record({
  id: text,
  name: text,
  role: optional(text),
  phone: optional(text),
  email: optional(text),
  nationality: optional(text),
  passportCountry: optional(text),
  passportExpiryDate: optional(text),
  notes: optional(text),
});
export type TravelPassenger = Infer<typeof TravelPassenger>;

/** Somebody who is told of the pickup, beside its driver. */
const PickupRecipient = record({ id: text, name: text, role: optional(text), phone: text, notes: optional(text) });
/**
 * One whose phone is blank isn't sent to the server, even if there is a name.
 */
export type PickupRecipient = Infer<typeof PickupRecipient>;

/** One flight. Its times are on the airports' own clocks. */
export const TravelSegment = record({
  segmentOrder: number,
  operatingCarrier: optional(text),
  marketingCarrier: optional(text),
  airlineName: optional(text),
  flightNumber: text,
  cabinClass: optional(text),
  seatAssignments: optional(text),
  ticketNumber: optional(text),
  originIata: text,
  destinationIata: text,
  originName: optional(text),
  destinationName: optional(text),
  scheduledDepartureAt: optional(text),
  scheduledArrivalAt: optional(text),
  estimatedDepartureAt: optional(text),
  estimatedArrivalAt: optional(text),
  actualDepartureAt: optional(text),
  actualArrivalAt: optional(text),
  departureTerminal: optional(text),
  departureGate: optional(text),
  arrivalTerminal: optional(text),
  arrivalGate: optional(text),
  baggageClaim: optional(text),
  status: textOr("scheduled"),
  providerFlightId: optional(text),
  providerStatus: optional(text),
  lastTrackedAt: optional(text),
  notes: optional(text),
});
export type TravelSegment = Infer<typeof TravelSegment>;

/** Somebody's booked journey, with the pickup at its end. */
const TravelReservation = record({
  id,
  /** "talent_booking", "crew", or an outside traveller. */
  subjectType: textOr("external"),
  talentBookingId: optional(text),
  crewId: optional(text),
  travelerName: text,
  travelerCount: numberOr(1),
  confirmationCode: optional(text),
  bookingReference: optional(text),
  sourceKind: textOr("manual"),
  sourceDocumentId: optional(text),
  status: textOr("booked"),
  travelDirection: textOr("inbound"),
  passengerManifest: list(TravelPassenger),
  passportStatus: textOr("not_required"),
  passportExpiryDate: optional(text),
  visaStatus: textOr("not_required"),
  entryRequirements: optional(text),
  checkInStatus: textOr("not_required"),
  checkInReference: optional(text),
  baggageNotes: optional(text),
  trackingEnabled: flag,
  trackingProvider: textOr("flightaware"),
  pickupStatus: textOr("not_required"),
  pickupDueAt: optional(text),
  pickupLocation: optional(text),
  pickupDriverName: optional(text),
  pickupDriverPhone: optional(text),
  pickupVehicle: optional(text),
  pickupNotes: optional(text),
  pickupNotificationRecipients: list(PickupRecipient),
  driverDispatchStatus: textOr("not_required"),
  driverDispatchedAt: optional(text),
  driverLastNotifiedAt: optional(text),
  driverDispatchError: optional(text),
  notes: optional(text),
  segments: list(TravelSegment),
  version: number,
});
/**
 * Several statuses fall back to "not_required". With that as its `pickupStatus`, a journey has no
 * pickup time, even if `pickupDueAt` is filled.
 */
export type TravelReservation = Infer<typeof TravelReservation>;

/**
 * Only "cancelled" takes a journey out. Any other status counts as travelling, including one that
 * this code has no name for.
 */
export const isTravelling = ({ status }: Pick<TravelReservation, "status">): boolean => status !== "cancelled";

/** When somebody is fetched or brought, unless that is called off. */
export const pickupTimeOf = (journey: TravelReservation): string | null =>
  isTravelling(journey) && !["not_required", "cancelled"].includes(journey.pickupStatus) ? journey.pickupDueAt : null;

/**
 * Turns " ab12 " into "AB12". Spaces inside stay, so "ab 12" becomes "AB 12".
 */
const code = (typed: string) => typed.trim().toUpperCase();

/**
 * `refersTo` names the fields that hold the id of another kind of record. They are the same two
 * that `toBody` sends only for the matching `subjectType`.
 */
export const travelReservations = collection({
  path: "travel-reservations",
  kind: "travel_reservation",
  of: TravelReservation,
  // Leaves out the id and the version, then spreads the rest first, because the lines after it
  // replace some of the same keys. Only the id that fits `subjectType` is kept: a "crew" journey
  // sends null for the talent booking even if `talentBookingId` is still filled, and an "external"
  // one sends null for both. A traveller count of 0 goes out as 1. A flight whose `segmentOrder`
  // is 0 gets its place in the list, so the third becomes 3, while one that has an order keeps it.
  toBody: ({ id: _, version: __, ...reservation }) => ({
    ...toSnakeCase(reservation),
    talent_booking_id: reservation.subjectType === "talent_booking" ? toServerId(reservation.talentBookingId) : null,
    crew_id: reservation.subjectType === "crew" ? toServerId(reservation.crewId) : null,
    source_document_id: toServerId(reservation.sourceDocumentId),
    traveler_count: Math.max(1, reservation.travelerCount),
    passenger_manifest: reservation.passengerManifest.filter(({ name }) => name.trim()).map(toSnakeCase),
    pickup_notification_recipients: reservation.pickupNotificationRecipients
      .filter(({ phone }) => phone.trim())
      .map(toSnakeCase),
    segments: reservation.segments.map((segment, index) => ({
      ...toSnakeCase(segment),
      segment_order: segment.segmentOrder || index + 1,
      flight_number: code(segment.flightNumber),
      origin_iata: code(segment.originIata),
      destination_iata: code(segment.destinationIata),
    })),
  }),
  label: "eventManagement:records.travelReservation",
  nameOf: ({ travelerName }) => travelerName,
  refersTo: { talent_booking: ["talentBookingId"], crew: ["crewId"] },
});
