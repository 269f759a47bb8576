/*
 * Keeps who looks after which record of an event's workspace, at most one person for each record.
 * A change passes through one function, which stores or removes the row and then tells the
 * workspace, so open views hear of what is already stored. The route checks first that the person
 * is on the event's team; the function itself does not, so other callers must see to that. Labels
 * are looked up when a row is shown, while the person's name is stored with it.
 */
import { readAttributes, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { DAY } from "../clock.ts";
import { eventFor } from "../rights.ts";
import { USERS } from "../seed.ts";
import { table } from "../table.ts";
import { teamOf } from "../teams.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { kindViews, nameOfRecord, tellWorkspace } from "./changes.ts";

/** Who looks after a record of an event's workspace. */
interface Assignment {
  entity_kind: string;
  entity_id: number;
  assigned_to_customer_id: number;
  /**
   * Copied when the record is assigned, so a later change of name doesn't show here.
   */
  assigned_to_name: string;
  assigned_at: string;
  note: string | null;
}

type AssignmentRow = Assignment & { id: string; eventId: string };

/**
 * The ids have the same form as those in assign, such as 101/stage/1. With another form, taking
 * the owner off a seeded record would remove nothing.
 */
const seedAssignments = (world: World): AssignmentRow[] =>
  [
    { entity_kind: "talent_booking", entity_id: 1, note: "Nadia Brandt calls on the morning of the show." },
    { entity_kind: "stage", entity_id: 1, note: null },
  ].map((record) => ({
    ...record,
    id: `101/${record.entity_kind}/${record.entity_id}`,
    eventId: "101",
    assigned_to_customer_id: Number(USERS.owner.id),
    assigned_to_name: nameOf(USERS.owner),
    assigned_at: toIso(+world.startedAt - 2 * DAY),
  }));

export const assignments = table<AssignmentRow>(seedAssignments);

/** The people of an event's team, each once. */
export const eventTeam = (world: World, eventId: string): UserRow[] => {
  // Somebody may be in the team by several rows. One enabled row is enough to count, and the set
  // keeps them from being listed twice.
  const ids = new Set(teamOf(world, "event", eventId).flatMap(({ userId, enabled }) => (enabled ? [userId] : [])));
  return [...ids].flatMap((id) => world.users.find(id) ?? []);
};

/**
 * Leaves out the row's own id and event. A kind without a view, or whose view has no find, hands
 * undefined to nameOfRecord.
 */
function showAssignment(world: World, { id: _, eventId: __, ...assignment }: AssignmentRow) {
  const { entity_kind: kind, entity_id: id } = assignment;
  return { ...assignment, label: nameOfRecord(kindViews.get(kind)?.find?.(world, id)) };
}

/** Gives a record to somebody, or to nobody. */
export function assign(
  world: World,
  { eventId, kind, id }: { eventId: string; kind: string; id: string },
  user: UserRow | undefined,
  note: string | null = null,
): Assignment | null {
  const place = { entity_kind: kind, entity_id: Number(id) };
  // With no user this row has NaN for the person and an empty name, but then just its id is used,
  // to remove what is stored.
  const row = {
    id: `${eventId}/${kind}/${id}`,
    eventId,
    ...place,
    assigned_to_customer_id: Number(user?.id),
    assigned_to_name: user ? nameOf(user) : "",
    assigned_at: toIso(world.now()),
    note,
  };
  if (user) assignments(world).add(row);
  else assignments(world).remove(row.id);
  const assignment = user ? showAssignment(world, row) : null;
  // The place goes along beside the assignment, because that is null once the owner is gone and
  // could not say which record is meant.
  tellWorkspace(world, eventId, "em_assignment.changed", () => ({ ...place, assignment }));
  return assignment;
}

export function addAssignmentRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/intelligence/assignments";

  app.get(path, (c) => {
    const { id } = eventFor(c, "event.workspace");
    const ofEvent = assignments(world).all(({ eventId }) => eventId === id);
    return c.json({ data: ofEvent.map((row) => showAssignment(world, row)) });
  });

  app.get(`${path}/team`, (c) => {
    const team = eventTeam(world, eventFor(c, "event.workspace").id);
    const members = team.map((user) => ({ customer_id: Number(user.id), name: nameOf(user), email: user.email }));
    return c.json({ data: { members } });
  });

  // With nobody named, the record has no owner any more.
  app.put(`${path}/:kind/:id`, async (c) => {
    const { id: eventId } = eventFor(c, "event.tasks", c.req.param("eventId"));
    const { assigned_to_customer_id: userId, note } = await readAttributes<Partial<Assignment>>(c);
    // A person whose team rows are all disabled is not found here, so they can't be given a
    // record.
    const user = eventTeam(world, eventId).find((each) => each.id === String(userId));
    // Refuses just an id that was sent and isn't on the team. With null or no id at all, user
    // stays undefined and the record loses its owner.
    refuseFields({ assigned_to_customer_id: !!userId && !user && "Must be on the event's team" });
    return c.json({ data: assign(world, { ...c.req.param(), eventId }, user, note) });
  });
}
