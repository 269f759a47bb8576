import { elapsedMinutes } from "../events/event-rules.ts";
import { noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import type { PersonRef } from "./person-ref.ts";
import { seedShiftPlaces } from "./seed-rota.ts";

/** One person on one shift. Hours, offers and requests name it as the assignment. */
export const placeFields = {
  shift_id: 0,
  person_kind: "crew" as PersonRef["person_kind"],
  person_id: 0,
  /** "invited", "confirmed", "declined", "checked_in", "checked_out", "no_show" or "removed". */
  status: "invited",
  /** What it was until they had to leave the event. */
  status_before: noText,
  /** Whether they count on it: they have confirmed it, or were sent the day's shifts. */
  is_known: false,
  /** When it was to begin on the day for which they still count on it, after it has moved to another. */
  moved_from: noText,
  /** On the event's own clock, like the shift. */
  checked_in_at: noText,
  checked_out_at: noText,
  /** Whether they still come: "yes" or "no" once they have said. */
  still_coming: { asked_at: noText, answer: noText },
  /** Why they are on the shift although a document is missing. */
  missing_reason: noText,
};

export const shiftPlaces = workspaceTable(placeFields, seedShiftPlaces);

/** The places that somebody holds. */
export const isHeld = ({ status }: Pick<typeof placeFields, "status">): boolean =>
  !["declined", "no_show", "removed"].includes(status);

export const placesOf = (world: World, { person_kind, person_id }: PersonRef) =>
  shiftPlaces(world).all((place) => place.person_kind === person_kind && place.person_id === person_id);

/** The hours from somebody's coming to their going. */
export const hoursWorked = (
  world: World,
  {
    eventId,
    checked_in_at,
    checked_out_at,
  }: Pick<WorkspaceRow & typeof placeFields, "eventId" | "checked_in_at" | "checked_out_at">,
): number => (checked_in_at && checked_out_at ? elapsedMinutes(world, eventId, checked_in_at, checked_out_at) / 60 : 0);
