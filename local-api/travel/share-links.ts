/*
 * Makes, lists and stops the links by which an event shares a driver's day or a rooming list. A
 * shared link is held as two records joined by linkId: a row here with what was chosen, and a
 * portal link with its end, its views and its state. Answers are put together from both, so
 * whether a link is active is worked out when it is read. Of the three routes, only the one that
 * makes a link answers with its address.
 */
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { links, makeLink, stateOfLink, stopLink, type LinkRow } from "../portals/links.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";

interface ShareLinkRow {
  id: string;
  eventId: string;
  /** "driver_day", or "rooming_list" of the place to stay that `subject_id` names. */
  kind: "driver_day" | "rooming_list";
  subject_id: number | null;
  driver_name: string | null;
  label: string | null;
  include_contacts: boolean;
  linkId: string;
}

const shareLinks = table<ShareLinkRow>();

/** What a link shows, for the page that it opens. */
export const shareLinkOf = (world: World, link: LinkRow): ShareLinkRow | undefined =>
  shareLinks(world).all(({ linkId }) => linkId === link.id)[0];

const linksOfDriver = (world: World, eventId: string, name: string): LinkRow[] =>
  links(world).all((link) => link.eventId === eventId && link.kind === "driver-day" && link.person === name);

/** Drivers keep their links under a new name. */
export function renameDriverOnLinks(world: World, eventId: string, from: string, to: string): void {
  // The name is held twice and both copies have to change. The row's is what the list shows; the
  // link's person is what linksOfDriver searches by, so a link left under the old name would be
  // missed when the driver's links are stopped later.
  for (const row of shareLinks(world).all((each) => each.eventId === eventId && each.driver_name === from))
    row.driver_name = to;
  for (const link of linksOfDriver(world, eventId, from)) link.person = to;
}

export const stopDriversLinks = (world: World, eventId: string, name: string): void =>
  linksOfDriver(world, eventId, name).forEach((link) => stopLink(world, link));

const PAGES = { driver_day: "driver-day", rooming_list: "rooming-list" } as const;

export function addShareLinkRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/share-links";

  // Takes out linkId as well as eventId, because the link's id is its address.
  function show({ linkId, eventId: _, ...row }: ShareLinkRow) {
    const link = links(world).find(linkId)!;
    return {
      ...row,
      is_active: stateOfLink(world, link) === "active",
      expires_at: link.endsAt && toIso(link.endsAt),
      view_count: link.views,
    };
  }

  app.get(path, (c) => {
    const { id } = eventFor(c, "event.workspace");
    const { kind, subject_id = null } = c.req.query();
    // A missing subject and a null one both become "", so they match each other; the number 1 in a
    // row matches "1" from the query.
    const isAskedFor = (row: ShareLinkRow) =>
      row.eventId === id && row.kind === kind && String(row.subject_id ?? "") === (subject_id ?? "");
    return c.json({ data: shareLinks(world).all(isAskedFor).toReversed().map(show) });
  });

  app.post(path, async (c) => {
    const event = eventFor(c, "event.edit");
    const sent = await readAttributes<ShareLinkRow & { expires_in_days: number }>(c);
    const { kind, subject_id = null, driver_name = null, include_contacts, expires_in_days } = sent;
    // Asked before anything is made, so a refusal leaves no link behind.
    if (include_contacts && !may(world, userFor(c, "signedIn"), "event.manage", event.id))
      throw new Refusal(403, "Your role can't share contacts", { code: "contacts_not_allowed" });
    const data = oncePerRequestKey(
      c,
      world,
      () => {
        // The link and its row are made in the same callback, so neither comes without the other.
        // With 7 days sent, the end is seven times DAY after the world's present time.
        const link = makeLink(world, {
          kind: PAGES[kind],
          eventId: event.id,
          subjectId: String(subject_id ?? ""),
          person: driver_name ?? (kind === "driver_day" ? "Every driver" : "Hotel"),
          endsAt: new Date(world.now().getTime() + expires_in_days * DAY),
        });
        const values = { eventId: event.id, kind, subject_id, driver_name, label: null, include_contacts };
        return { ...show(shareLinks(world).create({ ...values, linkId: link.id })), path: `/${link.id}` };
      },
      sent,
    );
    return c.json({ data }, 201);
  });

  app.post(`${path}/:id/revoke`, (c) => {
    const event = eventFor(c, "event.edit", c.req.param("eventId"));
    const row = shareLinks(world).find(c.req.param("id"));
    // An unknown id leaves row undefined, which differs from the event's id too, so it gets the
    // same 404 as another event's link.
    if (row?.eventId !== event.id) throw new Refusal(404, "This link doesn't exist");
    stopLink(world, links(world).find(row.linkId)!);
    return c.json({ data: show(row) });
  });
}
