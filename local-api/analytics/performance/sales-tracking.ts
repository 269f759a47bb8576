// Links that show the sales of chosen ticket types and add-ons to whoever holds the token.
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import { mainCurrencyOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import { stockOf, ticketTypes } from "../../tickets/inventory.ts";
import { addOnBreakdown, releaseBreakdown, type Report } from "./sales-sections.ts";

interface LinkRow {
  id: string;
  eventId: string;
  token: string;
  name: string;
  /**
   * Ids may come as numbers or as text, and each list may be missing; the reading route allows for
   * both. Ticket types can be chosen one by one or through their group.
   */
  items: Partial<Record<"ticketTypeIds" | "ticketGroupIds" | "addOnIds", (string | number)[]>>;
  hideDateBreakdowns: boolean;
}

export const salesTrackingLinks = table<LinkRow>(() => [
  {
    id: "701",
    eventId: "101",
    token: "winter-lights-agent",
    name: "The band's agent",
    items: { ticketTypeIds: ["201", "202", "203"], addOnIds: ["403", "404", "405"] },
    hideDateBreakdowns: false,
  },
]);

export function addSalesTrackingRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/sales-tracking";
  // Checks the right to manage the event and returns that event's links alone. Listing, deleting
  // and renewing all pass through here, so none of them needs a check of its own.
  const linksOf = (c: Context) => {
    const event = eventFor(c, "event.manage");
    return salesTrackingLinks(world).all(({ eventId }) => eventId === event.id);
  };
  function linkOf(c: Context): LinkRow {
    // Searches the event's own links, so the id of another event's link gives the same 404 as an
    // unknown one.
    const link = linksOf(c).find(({ id }) => id === c.req.param("linkId"));
    if (!link) throw new Refusal(404, "This tracking link doesn't exist");
    return link;
  }

  app.get(path, (c) => c.json({ data: linksOf(c) }));

  app.post(path, async (c) => {
    const { id: eventId } = eventFor(c, "event.manage");
    // The defaults turn missing members into empty ones, so that they reach the checks below as
    // fields to refuse and don't break trim or Object.values.
    const { name = "", items = {}, hideDateBreakdowns = false } = (await c.req.json<{ data?: LinkRow }>()).data ?? {};
    // A field that is in order yields false in place of a message. Empty lists in items count as
    // no choice, because they are flattened before counting.
    refuseFields({
      name: !name.trim() && "Required",
      items: !Object.values(items).flat().length && "Choose a ticket type or an add-on",
    });
    const data = oncePerRequestKey(c, world, () =>
      salesTrackingLinks(world).create({ eventId, name, items, hideDateBreakdowns, token: randomUUID() }),
    );
    return c.json({ data, message: "Tracking link created" }, 201);
  });

  app.delete(`${path}/:linkId`, (c) => {
    salesTrackingLinks(world).remove(linkOf(c).id);
    return c.json({ message: "Tracking link deleted" });
  });

  app.patch(`${path}/:linkId/regenerate-token`, (c) => {
    // Writes the new token into the row itself, so the former token finds no link from then on.
    // The id and the selection stay as they were.
    const data = Object.assign(linkOf(c), { token: randomUUID() });
    return c.json({ data, message: "The tracking link has a new address" });
  });

  app.get("/api/get-sales-tracking-breakdown", (c) => {
    // No user is asked for: the token alone picks the link. A request without one matches no row,
    // as each link has a text there.
    const [link] = salesTrackingLinks(world).all(({ token }) => token === c.req.query("token"));
    const event = world.events.find(link?.eventId);
    if (!link || !event) throw new Refusal(404, "This tracking link doesn't exist");

    const { items, hideDateBreakdowns } = link;
    // Compares as text, so the number 320 in a link finds the group "320". A missing list holds
    // nothing, and a missing group id is taken as empty text.
    const has = (ids: (string | number)[] = [], id = "") => ids.map(String).includes(id);
    // Resolved at each reading, so a type that joins a chosen group later shows up without a
    // change to the link.
    const types = ticketTypes(world).all(
      ({ id, eventId, slotGroupId }) =>
        eventId === event.id && (has(items.ticketTypeIds, id) || has(items.ticketGroupIds, slotGroupId)),
    );
    // Makes copies that hold just the chosen items and leaves the ledger's orders as they are. An
    // order with none of them stays in the list but gives no lines, so it adds nothing to the
    // breakdowns.
    const orders = salesOf(world, event.id).orders.map((order) => ({
      ...order,
      tickets: order.tickets.filter(({ typeId }) => types.some(({ id }) => id === typeId)),
      addOns: order.addOns.filter(({ typeId }) => has(items.addOnIds, typeId)),
    }));
    const currency = mainCurrencyOf(event);
    // With "none" the two breakdowns lose their amounts and keep their counts. withoutDays also
    // merges the rows of different days, so numbers per day can't be read from them.
    const report: Report = { world, event, orders, currency, money: "none", withoutDays: hideDateBreakdowns };
    return c.json({
      data: {
        event: { id: event.id, displayName: event.displayName, currency: event.currency },
        ticket_types: types.map((type) => ({
          id: type.id,
          slotGroupId: type.slotGroupId,
          stock: stockOf(world, type),
        })),
        release_breakdown: releaseBreakdown(report),
        add_on_breakdown: addOnBreakdown(report),
        hideDateBreakdowns,
      },
    });
  });
}
