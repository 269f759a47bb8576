// The rota, what it asks people for and planned messages call a team as people say it: a new name goes there too.
import { staffRequirements } from "../artists/requests/staff-documents.ts";
import { whenChanged } from "../workspace/changes.ts";
import { amend, type WorkspaceRow } from "../workspace/collection.ts";
import { isOfTeam } from "./hours/team-lead.ts";
import { messages } from "./messages/messages.ts";
import { shifts } from "./shifts.ts";

// Created and removed departments, and edits that keep the name, stop at this first check.
whenChanged<WorkspaceRow & { name: string }>("department", (world, { before, after }, user) => {
  if (!before || !after || before.name === after.name) return;
  const { eventId } = after;
  // Swaps the leading name and keeps the rest: with "Bar" renamed to "Drinks", a "Bar north" that
  // isOfTeam counts as Bar's becomes "Drinks north".
  const renamed = (said: string) => (isOfTeam(said, before.name) ? after.name + said.slice(before.name.length) : said);
  for (const shift of shifts(world).all((row) => row.eventId === eventId && isOfTeam(row.department, before.name)))
    amend(world, "shift", shift, { department: renamed(shift.department!) }, user);
  for (const row of staffRequirements(world).all((each) => each.eventId === eventId && each.scope === "department"))
    row.scope_value = renamed(row.scope_value ?? "");
  // Messages in another status keep the old name in their audience, and a group without
  // departments stays without.
  for (const message of messages(world).all((each) => each.eventId === eventId && each.status === "scheduled"))
    for (const group of message.audience.groups ?? []) group.departments = group.departments?.map(renamed);
});
