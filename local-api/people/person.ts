// Whoever works at an event is one row, in the table of their kind. Shifts, passes, departments and all else name that
// row, and read the name and the contact details there.
import { artists } from "../artists/artists.ts";
import type { Table } from "../table.ts";
import { deletedFrom } from "../workspace/changes.ts";
import type { WorkspaceRow } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { crew } from "./crew.ts";
import { passes } from "./passes.ts";
import type { PersonRef } from "./person-ref.ts";
import { volunteers } from "./volunteers.ts";

interface Details {
  name: string;
  email: string | null;
  phone: string | null;
  role?: string | null;
}

/** `works` leaves out rows that are nobody at work, or somebody who has a row elsewhere. */
function kind<Row extends WorkspaceRow>(table: Table<Row>, read: (row: Row) => Details, works = (_: Row) => true) {
  const detailsOf = (row: Row) => {
    const { name, email, phone, role = null } = read(row);
    return { person_id: Number(row.id), name, email, phone, role };
  };
  return {
    find(world: World, id: number) {
      const row = table(world).find(id);
      return row && detailsOf(row);
    },
    all: (world: World, eventId: string) =>
      table(world)
        .all((row) => row.eventId === eventId && works(row))
        .map(detailsOf),
  };
}

const KINDS = {
  crew: kind(crew, (row) => row),
  volunteer: kind(
    volunteers,
    (row) => ({ ...row, name: row.full_name }),
    ({ status }) => ["confirmed", "completed", "no_show"].includes(status),
  ),
  talent_booking: kind(artists, (row) => ({
    name: row.display_name,
    email: row.primary_contact_email,
    phone: row.primary_contact_phone,
  })),
  pass: kind(
    passes,
    (row) => ({ ...row, name: row.person_name }),
    ({ person_kind }) => !person_kind,
  ),
};

export const personOf = (world: World, { person_kind, person_id }: PersonRef) =>
  KINDS[person_kind].find(world, person_id);

/** Whoever has worked in the crew keeps their name on their hours, also once they are taken off its list. */
export function workerNameOf(world: World, worker: PersonRef & { eventId: string }): string {
  const gone = () =>
    worker.person_kind === "crew" &&
    deletedFrom<WorkspaceRow & { name: string }>(world, "crew", worker.eventId).find(
      ({ id }) => Number(id) === worker.person_id,
    );
  return (personOf(world, worker) || gone() || { name: "" }).name;
}

/** Everybody who works at an event. */
export const peopleAt = (world: World, eventId: string) =>
  (Object.keys(KINDS) as PersonRef["person_kind"][]).flatMap((person_kind) =>
    KINDS[person_kind].all(world, eventId).map((person) => ({ person_kind, ...person })),
  );
