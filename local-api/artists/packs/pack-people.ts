/*
 * Gathers the people at one event who can be given a document pack, by the kind of contact the
 * pack is meant for. packPeople picks the reader for that audience, which looks the event's people
 * up afresh on each call, and an audience without a reader gives an empty list.
 */
import { organisations } from "../../people/organisations.ts";
import { crew } from "../../people/crew.ts";
import { volunteers } from "../../people/volunteers.ts";
import type { WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { partiesAt } from "../contract-parties.ts";

interface Contact {
  id: string | number;
  name: string;
  email: string | null;
}

const contactsBy: Record<string, (world: World, eventId: string) => Contact[]> = {
  performers: (world, eventId) => partiesAt(world, eventId).performer,
  traders: (world, eventId) => partiesAt(world, eventId).trader,
  suppliers: (world, eventId) => partiesAt(world, eventId).supplier,
  crew: (world, eventId) => crew(world).all(isAt(eventId)),
  // A volunteer who isn't confirmed yet can't be given a pack.
  volunteers: (world, eventId) =>
    volunteers(world)
      .all((row) => isAt(eventId)(row) && row.status === "confirmed")
      .map((row) => ({ ...row, name: row.full_name })),
  outside_teams: (world, eventId) =>
    organisations(world)
      .all((row) => isAt(eventId)(row) && !row.archived)
      .map((row) => ({ ...row, email: row.contact_email })),
};

/**
 * Stands below the readers that use it, which works because they run only after the module has
 * loaded.
 */
const isAt = (eventId: string) => (row: WorkspaceRow) => row.eventId === eventId;

/** Whom a pack for this kind of contact can go to. A `ref` such as "crew-7" names them everywhere. */
export const packPeople = (world: World, eventId: string, audience: string) =>
  (contactsBy[audience]?.(world, eventId) ?? []).map(({ id, name, email }) => ({
    ref: `${audience}-${id}`,
    name,
    email,
  }));

export type PackPerson = ReturnType<typeof packPeople>[number];
