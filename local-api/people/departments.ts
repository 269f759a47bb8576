/*
 * Keeps an event's departments and their members in two workspace tables, and registers the
 * collection routes that serve them. A member row points to its department by number, and the
 * routes join it with the person's details when a department is shown. The hooks passed to
 * `addCollection` tie the two tables together: a new department gets a key that is free within its
 * event, and removing one removes its member rows too.
 */
import type { Api } from "../api.ts";
import { freeKey } from "../names.ts";
import { may } from "../rights.ts";
import { addCollection, noText, workspaceTable } from "../workspace/collection.ts";
import type { PersonRef } from "./person-ref.ts";
import { personOf } from "./person.ts";
import { seedDepartmentMembers, seedDepartments } from "./seed-rota.ts";

export const departmentFields = { name: "", colour: "#bbbff4", description: noText };

/** The teams on site. Cues and day sheets name one by its `key`. */
export const departments = workspaceTable({ ...departmentFields, key: "", is_default_name: false }, seedDepartments);

export const departmentMembers = workspaceTable(
  { department_id: 0, person_kind: "crew" as PersonRef["person_kind"], person_id: 0, is_lead: false },
  seedDepartmentMembers,
);

export const addDepartmentRoutes = (api: Api) =>
  addCollection(api, {
    path: "show-day/departments",
    kind: "department",
    table: departments,
    fields: departmentFields,
    readers: "event.callCues",
    arrange: (rows) => rows,
    // Show callers only learn what the departments are called.
    also: (world, { id, eventId }, user) => ({
      members: departmentMembers(world)
        .all(({ department_id }) => department_id === Number(id) && may(world, user, "event.workspace", eventId))
        .map(({ eventId: _, ...member }) => ({ ...personOf(world, member), ...member, id: Number(member.id) })),
    }),
    // A name of nothing but spaces is refused as well; a good name gives `false`, which stands for
    // no message.
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
    onCreate: ({ name, eventId }) => ({
      key: freeKey(
        name,
        departments(api.world).all((each) => each.eventId === eventId),
      ),
    }),
    // A built-in department keeps its translated name until it gets another.
    onChange: ({ name, key, is_default_name }) => ({
      is_default_name: is_default_name && name.toLowerCase() === key,
    }),
    // Row ids are strings while `department_id` is a number, hence the conversion. Without this
    // step, member rows would stay behind and point to a department that is gone.
    onRemove({ id }) {
      for (const member of departmentMembers(api.world).all(({ department_id }) => department_id === Number(id)))
        departmentMembers(api.world).remove(member.id);
    },
  });
