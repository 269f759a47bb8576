// Whoever works at an event is one row, in the table of their kind. Shifts, passes, departments and all else name that
// row, and read the name and the contact details there.
import { artists } from "../artists/artists.ts";
import { groupBy } from "../rows.ts";
import type { Table } from "../table.ts";
import { deletedFrom, whenChanged } from "../workspace/changes.ts";
import type { WorkspaceRow } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { crew } from "./crew.ts";
import { passes } from "./passes.ts";
import { isAnotherOfList, nameRef, type PersonRef } from "./person-ref.ts";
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
    /** Somebody as they were, if this change takes them out of the event. */
    whoLeaves: ({ before, after }: { before?: Row; after?: Row }) =>
      before && (!after || (works(before) && !works(after)))
        ? { ...detailsOf(before), wasAtWork: works(before) }
        : undefined,
    isAtWork(world: World, id: number) {
      const row = table(world).find(id);
      return !!row && works(row);
    },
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
    ({ person_kind, status }) => !person_kind && !/^(revoked|declined)$/.test(status),
  ),
};

export const personOf = (world: World, { person_kind, person_id }: PersonRef) =>
  KINDS[person_kind].find(world, person_id);

/** Whether somebody is still part of their event: a volunteer who was declined is there, but doesn't come. */
export const isAtWork = (world: World, { person_kind, person_id }: PersonRef): boolean =>
  KINDS[person_kind].isAtWork(world, person_id);

/** Whoever has worked in the crew is still known by their hours, also once they are taken off its list. */
export function workerOf(world: World, worker: PersonRef & { eventId: string }) {
  const isTheirs = ({ id }: WorkspaceRow) => Number(id) === worker.person_id;
  const gone = () =>
    worker.person_kind === "crew"
      ? deletedFrom<WorkspaceRow & Details>(world, "crew", worker.eventId).find(isTheirs)
      : undefined;
  return personOf(world, worker) ?? gone();
}

export const workerNameOf = (world: World, worker: PersonRef & { eventId: string }): string =>
  workerOf(world, worker)?.name ?? "";

/** The same for all records of one person, in whatever letters their name and address were typed. */
export const nameAndAddress = ({ name, email }: Pick<Details, "name" | "email">): string =>
  [name, email ?? ""].map((text) => text.trim().toLowerCase()).join("\n");

/** A couple may share an address, and one person may be "Kwame Boateng" in one list and "K. Boateng" in another. */
export const initialAndAddress = ({ name, email }: Pick<Details, "name" | "email">): string =>
  nameAndAddress({ name: name.trim().charAt(0), email });

/** One word for somebody who may be in the crew and a volunteer, too. A name alone doesn't say that they are. */
export function identityOf(world: World, worker: PersonRef & { eventId: string }): string {
  const person = workerOf(world, worker);
  return person?.email ? nameAndAddress(person) : nameRef(worker);
}

/** Whether something belongs to this person, in whichever of their lists. */
export function isOfPerson(world: World, person: PersonRef & { eventId: string }) {
  const identity = identityOf(world, person);
  return (row: PersonRef & { eventId: string }): boolean =>
    row.eventId === person.eventId && !isAnotherOfList(row, person) && identityOf(world, row) === identity;
}

/** What belongs to each person, in whichever lists they stand. */
export function groupByPerson<Row extends PersonRef & { eventId: string }>(world: World, rows: Row[]): Row[][] {
  return [...groupBy(rows, (row) => identityOf(world, row)).values()].flatMap((alike) => {
    const people: Row[][] = [];
    for (const row of alike) {
      const own = people.find((known) => !known.some((each) => isAnotherOfList(each, row)));
      if (own) own.push(row);
      else people.push([row]);
    }
    return people;
  });
}

interface Leaver extends PersonRef {
  eventId: string;
  name: string;
  email: string | null;
  /** Not merely an applicant. */
  wasAtWork: boolean;
  /** Their row is gone, too. */
  isDeleted: boolean;
}

/** For all that ends with somebody's part in an event: they were taken off its lists, or aren't to come after all. */
export function whenLeaving(follow: (world: World, leaver: Leaver, user?: UserRow) => void): void {
  for (const person_kind of Object.keys(KINDS) as PersonRef["person_kind"][])
    whenChanged(person_kind, (world, change, user) => {
      const who = (KINDS[person_kind].whoLeaves as (of: typeof change) => Omit<Leaver, "eventId"> | undefined)(change);
      const { eventId } = change.before ?? {};
      if (who && eventId) follow(world, { ...who, person_kind, eventId, isDeleted: !change.after }, user);
    });
}

/** Everybody who works at an event. */
export const peopleAt = (world: World, eventId: string) =>
  (Object.keys(KINDS) as PersonRef["person_kind"][]).flatMap((person_kind) =>
    KINDS[person_kind].all(world, eventId).map((person) => ({ person_kind, ...person })),
  );
