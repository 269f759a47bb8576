import { nameOf } from "../../names.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { amend } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { organisations } from "../organisations.ts";

const steps = table<{
  id: string;
  organisationId: string;
  kind: string;
  count: number;
  actor_kind: "contact" | "team";
  actor_name: string;
  at: string;
}>();

/** By somebody of the team, or by the organisation's contact, who is known by name only. */
export function remember(world: World, organisationId: string, kind: string, by: UserRow | string, count = 1): void {
  const isContact = typeof by === "string";
  const actor_name = isContact ? by : nameOf(by);
  const actor_kind = isContact ? "contact" : "team";
  steps(world).create({ organisationId, kind, count, actor_kind, actor_name, at: toIso(world.now()) });
  // What is shown of it has changed, and its readers are told so.
  const organisation = organisations(world).find(organisationId);
  if (organisation) amend(world, "organisation", organisation, {}, isContact ? undefined : by);
}

export const historyOf = (world: World, id: string) =>
  steps(world)
    .all(({ organisationId }) => organisationId === id)
    .toReversed()
    .map(({ kind, count, actor_kind, actor_name, at }) => {
      return { kind, changes: { count }, actor_kind, actor_name, created_at: at };
    });
