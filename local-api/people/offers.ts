import { noText, workspaceTable } from "../workspace/collection.ts";
import type { PersonRef } from "./person-ref.ts";

const person: PersonRef = { person_kind: "crew", person_id: 0 };

/** A place on a shift that somebody may take. The first to accept gets it. */
export const shiftOffers = workspaceTable(
  {
    ...person,
    shift_id: 0,
    /** "offered", "accepted", "declined", "filled", "withdrawn" or "expired". */
    status: "offered",
    /** "team", or "orin" for those that go out by themselves. */
    source: "team",
  },
  // A place on the build, for a volunteer of the winter night.
  () => [{ id: "1", eventId: "101", shift_id: 2, person_kind: "volunteer" as const, person_id: 2 }],
);

/** The days on which somebody says they can work. */
export const availability = workspaceTable(
  { ...person, days: [] as { day: string; can_work: boolean; from?: string; until?: string }[], note: noText },
  () => [],
);
