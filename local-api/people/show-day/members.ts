/*
 * Adds, changes and removes the members of a department. Each route first finds the department
 * within the event, then the member within the department, writes to the member table, and ends in
 * changed, which amends the department and answers with it.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventFor, userFor } from "../../rights.ts";
import { amend } from "../../workspace/collection.ts";
import { showRecord } from "../../workspace/changes.ts";
import { departmentMembers, departments } from "../departments.ts";
import type { PersonRef } from "../person-ref.ts";

/** The people of a department. It changes with them. */
export function addMemberRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/show-day/departments/:department/members";

  function departmentIn(c: Context) {
    const event = eventFor(c, "event.edit");
    const department = departments(world).find(c.req.param("department"));
    if (department?.eventId !== event.id) throw new Refusal(404, "This department doesn't exist any more");
    return department;
  }
  // Compares only with the department in the path, not with the event, so departmentIn must run
  // first. A missing member turns into the text "undefined" and is refused as well.
  function memberIn(c: Context) {
    const member = departmentMembers(world).find(c.req.param("member"));
    if (String(member?.department_id) !== c.req.param("department"))
      throw new Refusal(404, "They aren't in this department");
    return member!;
  }
  // Members live in a table of their own, so the amend has no new values: it is there to mark the
  // department as changed. Call it after the member has been written.
  function changed(c: Context, department: ReturnType<typeof departmentIn>) {
    const user = userFor(c, "signedIn");
    amend(world, "department", department, {}, user);
    return c.json({ data: showRecord(world, user, department, "department") });
  }

  app.post(path, async (c) => {
    const department = departmentIn(c);
    const { person_kind, person_id, is_lead } = await readAttributes<PersonRef & { is_lead: boolean }>(c);
    const place = { person_kind, person_id, department_id: Number(department.id) };
    const isSame = (member: PersonRef & { department_id: number }) =>
      member.person_kind === person_kind &&
      member.person_id === person_id &&
      member.department_id === place.department_id;
    const now = department.updated_at;
    // Adding somebody twice creates no second row and leaves their is_lead as it was; the answer
    // is the department all the same.
    if (!departmentMembers(world).all(isSame).length)
      departmentMembers(world).create({
        ...place,
        is_lead: !!is_lead,
        eventId: department.eventId,
        version: 1,
        created_at: now,
        updated_at: now,
      });
    return changed(c, department);
  });
  app.patch(`${path}/:member`, async (c) => {
    const department = departmentIn(c);
    const member = memberIn(c);
    const { is_lead } = await readAttributes<{ is_lead: boolean }>(c);
    Object.assign(member, { is_lead, version: member.version + 1 });
    return changed(c, department);
  });
  app.delete(`${path}/:member`, (c) => {
    const department = departmentIn(c);
    departmentMembers(world).remove(memberIn(c).id);
    return changed(c, department);
  });
}
