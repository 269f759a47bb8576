import { readAttributes, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { eventFor } from "../rights.ts";
import { table } from "../table.ts";
import { teamOf } from "../teams.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { tellWorkspace } from "./changes.ts";

/** Who looks after a record of an event's workspace. */
interface Assignment {
  entity_kind: string;
  entity_id: number;
  assigned_to_customer_id: number;
  assigned_to_name: string;
  assigned_at: string;
  note: string | null;
}

export const assignments = table<Assignment & { id: string; eventId: string }>();

/** The people of an event's team, each once. */
export const eventTeam = (world: World, eventId: string): UserRow[] => {
  const ids = new Set(teamOf(world, "event", eventId).flatMap(({ userId, enabled }) => (enabled ? [userId] : [])));
  return [...ids].flatMap((id) => world.users.find(id) ?? []);
};

const show = ({ id: _, eventId: __, ...assignment }: Assignment & { id: string; eventId: string }) => assignment;

export function addAssignmentRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/intelligence/assignments";

  app.get(`${path}/team`, (c) => {
    const { id } = eventFor(c, "event.workspace");
    const members = eventTeam(world, id).map((user) => ({
      customer_id: Number(user.id),
      name: nameOf(user),
      email: user.email,
    }));
    return c.json({ data: { members } });
  });

  app.get(path, (c) => {
    const { id } = eventFor(c, "event.workspace");
    return c.json({
      data: assignments(world)
        .all(({ eventId }) => eventId === id)
        .map(show),
    });
  });

  // With nobody named, the record has no owner any more.
  app.put(`${path}/:kind/:id`, async (c) => {
    const { id: eventId } = eventFor(c, "event.tasks");
    const { kind, id: entityId } = c.req.param();
    const id = `${eventId}/${kind}/${entityId}`;
    const { assigned_to_customer_id: userId, note = null } = await readAttributes<Partial<Assignment>>(c);
    const place = { entity_kind: kind, entity_id: Number(entityId) };
    const user = eventTeam(world, eventId).find((each) => each.id === String(userId));
    refuseFields({ assigned_to_customer_id: !!userId && !user && "Must be on the event's team" });

    if (!user) assignments(world).remove(id);
    const assignment =
      user &&
      show(
        assignments(world).add({
          id,
          eventId,
          ...place,
          assigned_to_customer_id: Number(user.id),
          assigned_to_name: nameOf(user),
          assigned_at: toIso(world.now()),
          note,
        }),
      );
    tellWorkspace(world, eventId, "em_assignment.changed", () => ({ ...place, assignment: assignment ?? null }));
    return c.json({ data: assignment ?? null });
  });
}
