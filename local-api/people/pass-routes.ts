/*
 * Sets up the editable lists behind an event's passes: zones, types, groups and the passes
 * themselves. Each goes to addCollection with its table, fields and a check for a blank name;
 * groups and passes also add values worked out from other rows.
 */
import type { Api } from "../api.ts";
import type { World } from "../world.ts";
import { addCollection } from "../workspace/collection.ts";
import { passes, passFields, passGroupFields, passGroups, passTypeFields, passTypes } from "./passes.ts";
import { zoneFields, zones } from "./passes.ts";
import type { PersonRef } from "./person-ref.ts";
import { personOf } from "./person.ts";

/** The passes of a group that have a name and still count. */
export const namedIn = (world: World, groupId: string): number =>
  passes(world).all(({ group_id, status }) => group_id === Number(groupId) && !/^(revoked|declined)$/.test(status))
    .length;

const needsName = ({ name }: { name: string }) => ({ name: !name.trim() && "Required" });

export function addPassRoutes(api: Api): void {
  addCollection(api, { path: "zones", kind: "zone", table: zones, fields: zoneFields, check: needsName });
  addCollection(api, {
    path: "pass-types",
    kind: "pass_type",
    table: passTypes,
    fields: passTypeFields,
    check: needsName,
  });
  addCollection(api, {
    path: "pass-groups",
    kind: "pass_group",
    table: passGroups,
    fields: passGroupFields,
    // Counted from the passes rather than kept on the group, so revoked and declined ones free
    // their place.
    also: (world, { id }) => ({ named: namedIn(world, id) }),
    check: needsName,
  });
  addCollection(api, {
    path: "passes",
    kind: "pass",
    section: "passes",
    table: passes,
    fields: passFields,
    readers: "event.edit",
    also(world, row) {
      const person = row.person_kind && personOf(world, row as PersonRef);
      if (!person) return {};
      const { name, email, phone } = person;
      // A pass for "Ivy Mash" whose own row says "Ivy Marsh" gives "Ivy Marsh" here; null means
      // that both agree.
      return { email, phone, name_on_source: name === row.person_name ? null : name };
    },
    check: ({ person_name }) => ({ person_name: !person_name.trim() && "Required" }),
  });
}
