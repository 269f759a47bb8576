/*
 * Keeps the list of who calls the show on an event, as workspace role rows with the role
 * "show_caller". Reading, adding and removing all go through callersOf, which leaves out people
 * who have no role on the event any more, so a row that stays behind counts for nothing. A row
 * without a stageId is for every stage.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { eventFor } from "../../rights.ts";
import { roleOn, workspaceRoles, type WorkspaceRoleRow } from "../../teams.ts";
import { eventTeam } from "../../workspace/assignments.ts";

export function addShowCallerRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/show-day/show-callers";
  const show = ({ id, userId, stageId }: WorkspaceRoleRow) => {
    const user = world.users.find(userId);
    const stage_id = stageId ? Number(stageId) : null;
    return { id: Number(id), customer_id: Number(userId), name: user ? nameOf(user) : "", stage_id };
  };
  /** Whoever has left the event's team calls nothing. */
  const callersOf = (id: string) =>
    workspaceRoles(world).all(
      ({ eventId, role, userId }) => eventId === id && role === "show_caller" && !!roleOn(world, userId, "event", id),
    );

  app.get(path, (c) => c.json({ data: callersOf(eventFor(c, "event.callCues").id).map(show) }));

  app.post(path, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const { customer_id, stage_id } = await readAttributes<{ customer_id: number; stage_id: number | null }>(c);
    // The code below reads user!.id, so it counts on refuseFields throwing when nobody on the team
    // has this id.
    const user = eventTeam(world, eventId).find(({ id }) => id === String(customer_id));
    refuseFields({ customer_id: !user && "Must be on the event's team" });
    const stageId = stage_id === null ? null : String(stage_id);
    // A caller who is named again gets the new stage in the row they have: from stage 2 to stage 5
    // is one row changed, not a second one.
    const known = callersOf(eventId).find(({ userId }) => userId === user!.id);
    const row = known
      ? Object.assign(known, { stageId })
      : workspaceRoles(world).create({ eventId, userId: user!.id, role: "show_caller", stageId });
    return c.json({ data: show(row) }, 201);
  });

  app.delete(`${path}/:id`, (c) => {
    const event = eventFor(c, "event.edit", c.req.param("eventId"));
    const row = callersOf(event.id).find(({ id }) => id === c.req.param("id"));
    if (!row) throw new Refusal(404, "This show caller doesn't exist any more");
    workspaceRoles(world).remove(row.id);
    return c.body(null, 204);
  });
}
