/*
 * Ties the links that open somebody's shifts to the person they belong to, and stops them when
 * that person's row passes to somebody else. Two kinds of link open shifts, so opening and
 * stopping both deal with "my-shifts" and "volunteer". The listeners at the end are registered as
 * the module loads.
 */
import type { Context } from "hono";
import { links, openLink, stopLink, type LinkRow } from "../../portals/links.ts";
import { whenChanged } from "../../workspace/changes.ts";
import type { WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { isGivenAway } from "../passes/issuing.ts";
import { nameRef, refIn, type PersonRef } from "../person-ref.ts";

export const personOfLink = ({ kind, subjectId }: LinkRow): PersonRef =>
  kind === "volunteer" ? { person_kind: "volunteer", person_id: Number(subjectId) } : refIn(subjectId);

/** The link to somebody's shifts. A volunteer's own link opens them too. */
export function openShiftsLink(c: Context): LinkRow {
  const isVolunteer = !!links(c.var.world).find(`volunteer/${c.req.param("token")}`);
  return openLink(c, isVolunteer ? "volunteer" : "my-shifts");
}

export function stopShiftsLinks(world: World, person: PersonRef): void {
  const isTheirs = (link: LinkRow) =>
    /^(my-shifts|volunteer)$/.test(link.kind) && nameRef(personOfLink(link)) === nameRef(person);
  for (const link of links(world).all(isTheirs)) stopLink(world, link);
}

type Person = WorkspaceRow & { name?: string; full_name?: string; person_name?: string; email: string | null };
/**
 * Defaults apply from left to right: person_name falls back to full_name and that to name, so rows
 * of all three kinds compare alike.
 */
const holderOf = ({ name = "", full_name = name, person_name = full_name, email }: Person) => ({ person_name, email });

/** Whoever had the place before reads nothing of the one who has it now. */
for (const person_kind of ["crew", "volunteer", "pass"] as const)
  whenChanged<Person>(person_kind, (world, { before, after }) => {
    if (before && after && isGivenAway(holderOf(before), holderOf(after)))
      stopShiftsLinks(world, { person_kind, person_id: Number(after.id) });
  });
