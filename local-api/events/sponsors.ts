import { html } from "hono/html";
import { readAttributes, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { joinCheckout } from "../outside/checkout.ts";
import { addResource } from "../resource.ts";
import { eventFor } from "../rights.ts";
import { table } from "../table.ts";
import { ticketTypeOf, ticketTypes } from "../tickets/inventory.ts";
import type { World } from "../world.ts";

export interface SponsorRow {
  id: string;
  eventId: string;
  sponsor_name: string;
  tier: string;
  status: string;
  logo_url: string;
  website_url: string;
  /** On the tickets of every type. */
  show_on_tickets: boolean;
  show_on_event_page: boolean;
  display_order: number;
  /** The types whose tickets it is on in any case. */
  ticketTypeIds: string[];
  version: number;
}

const FIELDS = {
  sponsor_name: "",
  tier: "partner",
  status: "confirmed",
  logo_url: "",
  website_url: "",
  show_on_tickets: false,
  show_on_event_page: true,
};

const monogram = (letters: string, colour: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 90 60"><rect width="90" height="60" rx="8" fill="${colour}"/><text x="45" y="40" text-anchor="middle" font-family="Georgia,serif" font-size="28" fill="#fff">${letters}</text></svg>`,
  )}`;

export const sponsors = table<SponsorRow>(() =>
  [
    { sponsor_name: "Quayside Brewing", tier: "headline", logo_url: monogram("QB", "#8a4b16"), show_on_tickets: true },
    { sponsor_name: "Tidewater Radio", tier: "media", logo_url: monogram("TR", "#17557a"), ticketTypeIds: ["203"] },
  ].map((row, place) => ({
    ...FIELDS,
    ticketTypeIds: [],
    ...row,
    id: String(place + 1),
    eventId: "101",
    website_url: `https://${row.sponsor_name.replace(" ", "").toLowerCase()}.example`,
    display_order: place,
    version: 1,
  })),
);

const sponsorsOfEvent = (world: World, eventId: string | undefined) =>
  sponsors(world)
    .all((row) => row.eventId === eventId)
    .toSorted((one, other) => one.display_order - other.display_order);

/** The sponsors on the tickets of a type, in their order. */
export const sponsorsOfTicketType = (world: World, ticketTypeId: string): SponsorRow[] =>
  sponsorsOfEvent(world, ticketTypes(world).find(ticketTypeId)?.eventId).filter(
    (row) => row.status !== "hidden" && (row.show_on_tickets || row.ticketTypeIds.includes(ticketTypeId)),
  );

const show = ({ ticketTypeIds: _, ...row }: SponsorRow) => ({ ...row, display_logo_url: row.logo_url || null });

export function addSponsorRoutes(api: Api): void {
  const { app, world } = api;
  const base = "events/:eventId/sponsor-showcase";

  joinCheckout(world, {
    show({ event }) {
      const shown = sponsorsOfEvent(world, event.id).filter((row) => row.status !== "hidden" && row.show_on_event_page);
      const marks = shown.map(({ logo_url, sponsor_name: name }) =>
        logo_url ? html`<img src="${logo_url}" alt="${name}" height="40" />` : html`<span>${name}</span>`,
      );
      return marks.length > 0 && html`<div class="row">${marks}</div>`;
    },
  });

  app.get(`/api/${base}`, (c) => {
    const event = eventFor(c, "event.view");
    const rows = sponsorsOfEvent(world, event.id);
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
    const { sponsor_ids = [] } = await readAttributes<{ sponsor_ids?: string[] }>(c);
    // One that a colleague has added since stays at the end.
    for (const row of rows) row.display_order = [...sponsor_ids.map(String), row.id].indexOf(row.id);
    return c.body(null, 204);
  });

  app.put(`/api/${base}/ticket-types/:typeId`, async (c) => {
    const event = eventFor(c, "event.marketing");
    const type = ticketTypeOf(world, event, c.req.param("typeId"));
    const { sponsor_ids = [] } = await readAttributes<{ sponsor_ids?: string[] }>(c);
    refuseFields({ sponsor_ids: !Array.isArray(sponsor_ids) && "Must be a list" });
    for (const row of sponsorsOfEvent(world, event.id)) {
      const others = row.ticketTypeIds.filter((id) => id !== type.id);
      row.ticketTypeIds = sponsor_ids.map(String).includes(row.id) ? [...others, type.id] : others;
    }
    return c.body(null, 204);
  });

  addResource(api, {
    path: `${base}/sponsors`,
    table: sponsors,
    may: "event.marketing",
    only: ["create", "change", "remove"],
    fields: FIELDS,
    check: ({ sponsor_name, website_url }) => ({
      sponsor_name: !sponsor_name.trim() && "Required",
      website_url: !/^(https?:\/\/\S+)?$/i.test(website_url) && "Must be a web address",
    }),
    onCreate: ({ eventId }) => ({
      ticketTypeIds: [],
      display_order: Math.max(-1, ...sponsorsOfEvent(world, eventId).map((row) => row.display_order ?? -1)) + 1,
    }),
    version: "version",
    show,
  });
}
