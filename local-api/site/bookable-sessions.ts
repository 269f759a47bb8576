// What guests book a place at: a photo or a signature with somebody, or a tasting.
import type { Api } from "../api.ts";
import { movesWithEvent } from "../artists/programme.ts";
import { addCollection, noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { seedAutographSessions, seedPhotoOpSessions, seedTastingFlights } from "./seed.ts";

/**
 * Spread into the fields of all three tables below, so a change here reaches photo ops, autograph
 * sessions and tasting flights alike. movedStart is typed on these fields too, and needs start_at
 * among them.
 */
const placeFields = {
  location: noText,
  start_at: noText,
  duration_minutes: noNumber,
  capacity: noNumber,
  price_cents: noNumber,
  price_currency: noText,
  status: "scheduled",
  notes: noText,
};

export const guestSessionFields = { guest_name: "", talent_booking_id: noNumber, ...placeFields };
export const tastingFlightFields = { name: "", description: noText, ...placeFields };

const photoOpSessions = workspaceTable(guestSessionFields, seedPhotoOpSessions);
export const autographSessions = workspaceTable(guestSessionFields, seedAutographSessions);
const tastingFlights = workspaceTable(tastingFlightFields, seedTastingFlights);

/**
 * A session without a start has null here, and the && passes that null through, so moved is only
 * called with a time. Only start_at is given back: duration_minutes counts from the start and
 * needs no change when the start moves.
 */
const movedStart = ({ start_at }: typeof placeFields, moved: (time: string) => string) => ({
  start_at: start_at && moved(start_at),
});
movesWithEvent("photo_op", photoOpSessions, movedStart);
movesWithEvent("autograph_session", autographSessions, movedStart);
movesWithEvent("tasting_flight", tastingFlights, movedStart);

/**
 * Photo ops and autograph sessions are spread from one object, so they keep the same fields and
 * the same check.
 */
export function addBookableSessionRoutes(api: Api): void {
  const guestSessions = {
    fields: guestSessionFields,
    // Trimmed first, so a name of spaces alone gives "Required", while "Jo" gives false.
    check: ({ guest_name }: typeof guestSessionFields) => ({ guest_name: !guest_name.trim() && "Required" }),
  };
  addCollection(api, {
    path: "photo-ops",
    kind: "photo_op",
    section: "photo_ops",
    table: photoOpSessions,
    ...guestSessions,
  });
  addCollection(api, {
    path: "autographs",
    kind: "autograph_session",
    section: "autographs",
    table: autographSessions,
    ...guestSessions,
  });
  addCollection(api, {
    path: "tasting-flights",
    kind: "tasting_flight",
    section: "tasting_flights",
    table: tastingFlights,
    fields: tastingFlightFields,
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
  });
}
