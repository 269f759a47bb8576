/*
 * Keeps the sponsors of an event and decides where each is shown: on tickets, on the pages about
 * the event and in the checkout. The tie between sponsors and ticket types is stored on the
 * sponsor, so views by ticket type are worked out from the sponsors' rows. One sorted list per
 * event feeds everything here, and the public views filter it further. Creating, changing and
 * removing go through the shared resource routes, while order and ties have routes of their own.
 */
import { html } from "hono/html";
import { readAttributes, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { joinCheckout } from "../outside/checkout.ts";
import { addResource } from "../resource.ts";
import { eventFor } from "../rights.ts";
import { sponsorFields, sponsors, type SponsorRow } from "../site/sponsors.ts";
import { ticketTypeOf, ticketTypes } from "../tickets/inventory.ts";
import { announceWrite } from "../workspace/collection.ts";
import type { World } from "../world.ts";

const FIELDS = {
  sponsor_name: "",
  tier: "partner",
  status: "confirmed",
  logo_url: "",
  website_url: "",
  show_on_tickets: false,
  show_on_event_page: true,
};

/**
 * The list is new but the rows in it are the table's own: the two PUT routes below save by writing
 * to them.
 */
const sponsorsOfEvent = (world: World, eventId: string | undefined) =>
  sponsors(world)
    .all((row) => row.eventId === eventId)
    .toSorted((one, other) => one.display_order - other.display_order);

/** Nobody outside sees a sponsor who is hidden, or has declined since. */
const isPublic = ({ status }: SponsorRow) => status !== "hidden" && status !== "declined";

/** The sponsors on the tickets of a type, in their order. */
export const sponsorsOfTicketType = (world: World, ticketTypeId: string): SponsorRow[] =>
  sponsorsOfEvent(world, ticketTypes(world).find(ticketTypeId)?.eventId).filter(
    (row) => isPublic(row) && (row.show_on_tickets || row.ticketTypeIds.includes(ticketTypeId)),
  );

/** The sponsors on the pages about an event, in their order. */
export const sponsorsOnPages = (world: World, eventId: string | undefined): SponsorRow[] =>
  sponsorsOfEvent(world, eventId).filter((row) => isPublic(row) && row.show_on_event_page);

/** What its sponsorship is worth is for the workspace only. */
function show(row: SponsorRow) {
  // Fields are picked by name, so one that is added to the row stays out of the answers until it
  // is listed here.
  const { id, sponsor_name, tier, status, website_url, show_on_tickets, show_on_event_page, version } = row;
  const { logo_url, display_order } = row;
  return {
    id,
    sponsor_name,
    tier,
    status,
    logo_url,
    display_logo_url: logo_url || null,
    website_url,
    show_on_tickets,
    show_on_event_page,
    display_order,
    version,
  };
}

export function addSponsorRoutes(api: Api): void {
  const { app, world } = api;
  const base = "events/:eventId/sponsor-showcase";

  joinCheckout(world, {
    show({ event }) {
      const marks = sponsorsOnPages(world, event.id).map(({ logo_url, sponsor_name: name, website_url }) => {
        // Without a logo the name stands in as text. The html helper escapes the values filled in
        // but keeps a nested html result as markup, which lets the mark go inside the link below.
        const mark = logo_url ? html`<img src="${logo_url}" alt="${name}" height="40" />` : html`<span>${name}</span>`;
        return website_url ? html`<a href="${website_url}" target="_blank">${mark}</a>` : mark;
      });
      // With no sponsors this gives false rather than an empty row.
      return marks.length > 0 && html`<div class="row">${marks}</div>`;
    },
  });

  app.get(`/api/${base}`, (c) => {
    const event = eventFor(c, "event.view");
    const rows = sponsorsOfEvent(world, event.id);
    // Types that belong to a slot group are left out of the list.
    const types = ticketTypes(world).all(({ eventId, slotGroupId }) => eventId === event.id && !slotGroupId);
    const ticket_types = types.map(({ id, displayName }) => ({
      id,
      name: displayName,
      sponsor_ids: rows.filter(({ ticketTypeIds }) => ticketTypeIds.includes(id)).map((row) => row.id),
    }));
    return c.json({ data: { event_id: event.id, sponsors: rows.map(show), ticket_types, limits: { shown: 100 } } });
  });

  app.put(`/api/${base}/order`, async (c) => {
    const rows = sponsorsOfEvent(world, eventFor(c, "event.marketing").id);
    // A row's new place is its index in the list sent, with its own id appended as a fallback. For
    // ["7", "5"], sponsor 7 gets 0, sponsor 5 gets 1, and a sponsor missing from the list gets 2.
    // Several missing ones share that number and keep their earlier order, as the sort is stable.
    const { sponsor_ids = [] } = await readAttributes<{ sponsor_ids?: string[] }>(c);
    // One that a colleague has added since stays at the end.
    for (const row of rows) row.display_order = [...sponsor_ids.map(String), row.id].indexOf(row.id);
    return c.body(null, 204);
  });

  app.put(`/api/${base}/ticket-types/:typeId`, async (c) => {
    const event = eventFor(c, "event.marketing");
    const type = ticketTypeOf(world, event, c.req.param("typeId"));
    const { sponsor_ids = [] } = await readAttributes<{ sponsor_ids?: string[] }>(c);
    // Has to come before the loop, which calls map on the value.
    refuseFields({ sponsor_ids: !Array.isArray(sponsor_ids) && "Must be a list" });
    // The list sent is the full set for this type, so a sponsor left out of it loses the tie.
    for (const row of sponsorsOfEvent(world, event.id)) {
      // Taking the type out first keeps it from being listed twice. With ties ["202", "203"] and
      // type 203, a listed sponsor ends with both again and an unlisted one with ["202"]; other
      // types are never touched.
      const others = row.ticketTypeIds.filter((id) => id !== type.id);
      row.ticketTypeIds = sponsor_ids.map(String).includes(row.id) ? [...others, type.id] : others;
    }
    return c.body(null, 204);
  });

  // Reading isn't among the operations, because the GET route above answers with sponsors and
  // ticket types together.
  addResource(api, {
    path: `${base}/sponsors`,
    table: sponsors,
    may: "event.marketing",
    only: ["create", "change", "remove"],
    fields: FIELDS,
    // An empty address passes, "acme.example" fails for want of http or https, and so does
    // anything with a space. The checkout puts this value in a link.
    check: ({ sponsor_name, website_url }) => ({
      sponsor_name: !sponsor_name.trim() && "Required",
      website_url: !/^(https?:\/\/\S+)?$/i.test(website_url) && "Must be a web address",
    }),
    // A new sponsor goes last: the first gets 0, and after orders 0, 1 and 4 the next gets 5. The
    // defaults are cloned so that rows don't share a nested list.
    onCreate: ({ eventId, ...row }) => ({
      ...structuredClone(sponsorFields),
      ...row,
      display_order: Math.max(-1, ...sponsorsOfEvent(world, eventId).map((row) => row.display_order ?? -1)) + 1,
    }),
    onWritten: (rows, asked) => announceWrite("sponsor", rows, asked),
    version: "version",
    show,
  });
}
