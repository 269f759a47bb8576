// What guests book a place at: a photo or a signature with somebody, or a tasting.
import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { asClock } from "@/kernel/format/wall-clock";
import { collection, toServerBody } from "@/workspace/collection";

/**
 * Spread into both record shapes below. A field added here reaches all three collections, and also
 * what they send, because `toBody` passes on whatever it doesn't take out.
 */
const place = {
  id,
  location: optional(text),
  /** On the event's own clock. */
  startAt: optional(text),
  durationMinutes: optional(number),
  capacity: optional(number),
  priceCents: optional(number),
  priceCurrency: optional(text),
  status: textOr("scheduled"),
  notes: optional(text),
  version: number,
};

const toBody = <Row extends { id: string; version: number; startAt: string | null }>(row: Row) => {
  // The underscored names exist only to keep `id` and `version` out of `rest`. A null or empty
  // `startAt` skips `asClock` and is sent as it is.
  const { id: _, version: __, startAt, ...rest } = row;
  return toServerBody({ ...rest, startAt: startAt && asClock(startAt) });
};

const GuestSession = record({ ...place, guestName: text, talentBookingId: optional(text) });
export type GuestSession = Infer<typeof GuestSession>;

/**
 * Photo ops and autographs differ in path, kind and label only. The shape, body and name come from
 * here, so a change applies to both.
 */
const guestSessions = {
  of: GuestSession,
  toBody,
  nameOf: ({ guestName }: GuestSession) => guestName,
};

export const photoOpSessions = collection({
  path: "photo-ops",
  kind: "photo_op",
  label: "eventManagement:records.photoOp",
  ...guestSessions,
});

export const autographSessions = collection({
  path: "autographs",
  kind: "autograph_session",
  label: "eventManagement:records.autographSession",
  ...guestSessions,
});

const TastingFlight = record({ ...place, name: text, description: optional(text) });
type TastingFlight = Infer<typeof TastingFlight>;

export const tastingFlights = collection({
  path: "tasting-flights",
  kind: "tasting_flight",
  of: TastingFlight,
  toBody,
  label: "eventManagement:records.tastingFlight",
  nameOf: ({ name }) => name,
});
