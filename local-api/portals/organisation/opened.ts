import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import { DAY } from "../../clock.ts";
import { momentAt } from "../../events/event-rules.ts";
import { organisations, type OrganisationRow } from "../../people/organisations.ts";
import { isCancelled, isDayUnknown } from "../../tickets/inventory.ts";
import type { World } from "../../world.ts";
import { openLink, type LinkRow } from "../links.ts";

/** What an organisation's page does stands below this path. */
export const ORGANISATION_PAGE = "/api/links/organisation/:token";

/** A part of the page. */
export interface OrganisationSection {
  key: string;
  /** Nothing where it doesn't concern the organisation. */
  dataOf: (world: World, organisation: OrganisationRow) => object | undefined;
}

/** Two weeks after the event, all is settled. */
export function closingTimeOf(world: World, { eventId }: OrganisationRow): Date | null {
  const event = world.events.find(eventId);
  const end = event?.endDate ?? event?.startDate;
  return event && end && !isDayUnknown(event) ? new Date(+momentAt(event, end) + 14 * DAY) : null;
}

export function isClosed(world: World, organisation: OrganisationRow): boolean {
  const closesAt = closingTimeOf(world, organisation);
  const isOff = isCancelled(world.events.find(organisation.eventId)!);
  return organisation.archived || isOff || (!!closesAt && closesAt <= world.now());
}

/** The organisation whose page a request comes from. */
export function openOrganisation(c: Context): { link: LinkRow; organisation: OrganisationRow } {
  const link = openLink(c, "organisation");
  const organisation = organisations(c.var.world).find(link.subjectId);
  if (!organisation) throw new Refusal(404, "This organisation doesn't exist any more");
  return { link, organisation };
}

/** The same for a change, which a closed page takes no more. */
export function changeOrganisation(c: Context): ReturnType<typeof openOrganisation> {
  const opened = openOrganisation(c);
  if (isClosed(c.var.world, opened.organisation))
    throw new Refusal(403, "Changes are closed", { code: "portal_closed" });
  return opened;
}

/** Refuses a change to what somebody else has changed since the page was read. */
export function refuseStale(seen: unknown, version: number): void {
  if (Number(seen) !== version) throw new Refusal(409, "This has changed meanwhile", { code: "version_conflict" });
}
