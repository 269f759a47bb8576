/*
 * Finds, replaces and reuses the link to an organisation's page. newLinkTo makes a fresh link each
 * time, while workingLinkTo does so only if the last one is missing or no longer active.
 */
import { endAfterEvent, links, makeLink, stateOfLink, stopLink, type LinkRow } from "../../portals/links.ts";
import type { World } from "../../world.ts";
import type { OrganisationRow } from "../organisations.ts";

/** The last link to an organisation's own page. */
export const linkTo = (world: World, { id, eventId }: OrganisationRow): LinkRow | undefined =>
  links(world)
    .all((link) => link.kind === "organisation" && link.subjectId === id && link.eventId === eventId)
    .at(-1);

/** The one before stops working. */
export function newLinkTo(world: World, organisation: OrganisationRow): LinkRow {
  const { id: subjectId, eventId, name, contact_name } = organisation;
  // Has to be looked up before makeLink, as linkTo takes the last link and would then find the new
  // one.
  const before = linkTo(world, organisation);
  if (before) stopLink(world, before);
  const endsAt = endAfterEvent(world, eventId, 90);
  return makeLink(world, { kind: "organisation", eventId, subjectId, person: contact_name ?? name, endsAt });
}

/**
 * Reusing an active link keeps addresses that were sent earlier working.
 */
export function workingLinkTo(world: World, organisation: OrganisationRow): LinkRow {
  const known = linkTo(world, organisation);
  return known && stateOfLink(world, known) === "active" ? known : newLinkTo(world, organisation);
}
