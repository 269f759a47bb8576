import { hasInduction } from "../artists/requests/inductions.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import type { PersonRef } from "./person-ref.ts";

/** Who has had the event's safety induction, by "event/kind/person". */
const done = table<{ id: string; at: Date; by: string }>();

const idOf = (eventId: string, { person_kind, person_id }: PersonRef) => `${eventId}/${person_kind}/${person_id}`;

/** Volunteers need the induction before their first shift, where the event has one. */
export const lacksInduction = (world: World, eventId: string, person: PersonRef): boolean =>
  person.person_kind === "volunteer" && hasInduction(world, eventId) && !done(world).find(idOf(eventId, person));

export const recordInduction = (world: World, eventId: string, person: PersonRef, by: string): void =>
  void done(world).add({ id: idOf(eventId, person), at: world.now(), by });

export const inductionDoneAt = (world: World, eventId: string, person: PersonRef): Date | undefined =>
  done(world).find(idOf(eventId, person))?.at;
