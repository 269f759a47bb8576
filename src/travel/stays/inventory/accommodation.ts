// What ticket buyers can book to stay at the event: properties, their rooms, taxes and fees, and the bookings.
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { numberOr, textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import type { Event } from "@/kernel/events/event";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { formatZonedDateTime } from "@/kernel/format/zoned-time";

/**
 * The property form offers these in this order, and looks up each one's label under propertyTypes,
 * so a new entry needs a text there.
 */
export const PROPERTY_TYPES = [
  "hotel",
  "hostel",
  "campground",
  "glamping",
  "apartment",
  "villa",
  "resort",
  "cruise_ship",
  "other",
] as const;

export const BOOKING_STATUSES = ["confirmed", "checked_in", "checked_out", "cancelled", "refunded"] as const;

/**
 * Each number may be missing on its own: the form asks for the days of a partial refund only once
 * there is a share to refund.
 */
const CancellationPolicy = record({
  freeCancelDays: optional(number),
  partialRefundPct: optional(number),
  partialRefundDays: optional(number),
});

/**
 * The version is handed back with an edit, beside the id, so a form has to keep it along with the
 * fields it shows.
 */
const Property = record({
  id,
  version: number,
  name: text,
  propertyType: textOr("hotel"),
  address: optional(text),
  description: optional(text),
  checkInTime: optional(text),
  checkOutTime: optional(text),
  houseRules: optional(text),
  /** Null for one that always pays everything back. */
  cancellationPolicy: optional(CancellationPolicy),
  isSoldOut: flag,
});
export type Property = Infer<typeof Property>;

/**
 * Occupancy falls back to 1 on reading. A new room type in the form starts at 2 instead, so the
 * two defaults are separate.
 */
const RoomType = record({
  id,
  version: number,
  propertyId: id,
  name: text,
  bedType: optional(text),
  maxOccupancy: numberOr(1),
  totalUnits: number,
  /** A decimal, as all prices here. */
  basePrice: optional(text),
  description: optional(text),
});
export type RoomType = Infer<typeof RoomType>;

/**
 * Those other than "percent" have their wording in the APPLIED table of the charges tab. One added
 * here without an entry there would be displayed as a percentage.
 */
export const CALCS = ["percent", "per_stay", "per_night", "per_person", "per_person_per_night"] as const;

/**
 * Which number counts depends on calc: the charges tab reads rate for a percentage and amount for
 * the fixed kinds, so each may be missing.
 */
const Charge = record({
  id,
  version: number,
  propertyId: id,
  /** Null for the whole property. */
  roomTypeId: optional(id),
  name: text,
  kind: textOr("tax"),
  calc: textOr("percent"),
  rate: optional(text),
  amount: optional(text),
  includedInPrice: flag,
  appliesToFees: flag,
  active: trueUnlessDenied,
});
export type Charge = Infer<typeof Charge>;

/**
 * One shape serves the paged bookings, a single booking and the guest list. Guests come without an
 * id, so whoever lists them singly has to build a key from the booking's id and their place. The
 * name of the property and of the room type are texts on the booking itself, so showing them takes
 * no further query.
 */
export const Booking = record({
  id,
  status: textOr("confirmed"),
  propertyName: optional(text),
  roomTypeName: optional(text),
  checkIn: text,
  checkOut: text,
  nights: number,
  guestCount: number,
  guests: list(record({ name: text, dietaryRequirements: optional(text) })),
  total: optional(text),
  currency: text,
  bookedBy: optional(text),
  email: optional(text),
  orderId: optional(id),
  bookedAt: text,
  roomAssignment: optional(text),
  specialRequests: optional(text),
  checkedInAt: optional(text),
  checkedOutAt: optional(text),
});
export type Booking = Infer<typeof Booking>;

const Night = record({
  date: text,
  totalUnits: number,
  pricePerNight: optional(text),
  bookedUnits: optional(number),
  availableUnits: optional(number),
  isDefaultUnits: flag,
  isDefaultPrice: flag,
});
export type Night = Infer<typeof Night>;

/**
 * The outer nights are plain texts, while those inside a room type are full records with units and
 * price.
 */
const AvailabilityGrid = record({
  nights: list(text),
  roomTypes: list(record({ roomTypeId: id, name: text, currency: text, nights: list(Night) })),
});

/**
 * Serves as the API's path and as the page's address alike. It has no leading slash, so links and
 * the tabs' path put one in front.
 */
export const basePath = (eventId: string): string => `event/${eventId}/accommodation`;

// Whatever colleagues change in a block changes what is free.
const meta = { follows: ["hotel_block"] };

export const propertiesQuery = (eventId: string) =>
  listQuery({ path: `${basePath(eventId)}/properties`, of: Property });

/** All of the event's, or those of one property. */
export const roomTypesQuery = (eventId: string, propertyId?: string) =>
  listQuery({ path: `${basePath(eventId)}/room-types`, params: { property_id: propertyId }, of: RoomType });

/**
 * The property is required here, unlike for room types, which can also be asked for across the
 * whole event.
 */
export const chargesQuery = (eventId: string, propertyId: string) =>
  listQuery({ path: `${basePath(eventId)}/charges`, params: { property_id: propertyId }, of: Charge });

/**
 * Bookings come page by page, whereas the other lists here are fetched through listQuery.
 */
export const bookingsQuery = (eventId: string) => pagedQuery({ path: `${basePath(eventId)}/bookings`, of: Booking });

/**
 * The id is encoded so that a slash or question mark in it stays within its own path segment.
 */
export const bookingQuery = (eventId: string, bookingId: string) =>
  recordQuery({ path: `${basePath(eventId)}/bookings/${encodeURIComponent(bookingId)}`, of: Booking });

/**
 * Gives one entry for each booking, not for each guest; the guest list tab spreads them out
 * itself.
 */
export const guestListQuery = (eventId: string, date: string) =>
  listQuery({ path: `${basePath(eventId)}/manifest`, params: { date }, of: Booking });

/**
 * The meta comes after the spread, so it would replace one set by recordQuery rather than merge
 * with it.
 */
export const availabilityQuery = (eventId: string, propertyId: string, from: string, to: string) => ({
  ...recordQuery({
    path: `${basePath(eventId)}/availability-grid`,
    params: { property_id: propertyId, date_from: from, date_to: to },
    of: AvailabilityGrid,
  }),
  meta,
});

/** The event's first and last day, and its own today where that is one of them; without dates it is taken for today's. */
export function eventDays({ startDate, endDate, timezone }: Pick<Event, "startDate" | "endDate" | "timezone">) {
  // Today is taken in the event's time zone, since the date there can differ from the user's. An
  // empty zone is passed as undefined, and the first ten characters are the day.
  const today = formatZonedDateTime(timezone || undefined).slice(0, 10);
  // The day is cut from the text as it stands, without conversion between time zones.
  const first = startDate?.slice(0, 10) || today;
  // An event without an end is taken to last one day, so the range has a last day even then.
  const last = endDate?.slice(0, 10) || first;
  // Days written year first sort as texts in the order of time, so plain comparison will do. With
  // the 10th as first and the 12th as last, the 12th itself still counts as current, while the 9th
  // and the 13th both lead back to the 10th.
  return { first, last, current: first <= today && today <= last ? today : first };
}
