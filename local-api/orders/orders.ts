/*
 * Serves an event's orders to the API: a paged list, one order in detail, the carts that buyers
 * left behind, and saved views. The handlers check the user's right to the event first, then read
 * from the ledger and leave the shape of an order to the order forms. The check for a single order
 * is exported, so that other routes can share it.
 */
import type { Context } from "hono";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { addResource } from "../resource.ts";
import { eventFor, type RightOn } from "../rights.ts";
import { customers } from "../sales/customers.ts";
import { ticketCountOf } from "../sales/figures.ts";
import { findOrder, salesOf, visitsOf } from "../sales/ledger.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import { toDetail, toListItem, visitCountsOf } from "./order-forms.ts";

export const savedViews = table<{ id: string; eventId: string; userId: string; name: string; filters: unknown[] }>();

/** The order of the path, with its event, for a user with this right. */
export function orderFor(c: Context, right: RightOn<"event">, orderId = c.req.param("orderId")) {
  const event = eventFor(c, right);
  const order = findOrder(c.var.world, orderId);
  // A missing order has undefined here, so it gets the same 404 as one that belongs to another
  // event.
  if (order?.eventId !== event.id) throw new Refusal(404, "This order doesn't exist");
  return { event, order };
}

export function addOrderRoutes(api: Api): void {
  const { app, world } = api;

  app.get("/api/events/:eventId/relationships/orders", (c) => {
    const event = eventFor(c, "event.orders");
    // What is missing, zero or no number falls back to 0 and 100, so a limit of 0 means 100 too.
    const [offset, limit] = [Number(c.req.query("offset")) || 0, Number(c.req.query("limit")) || 100];
    // A reversed copy, which leaves the ledger's own list in its order.
    const all = salesOf(world, event.id).orders.toReversed();
    const page = all.slice(offset, offset + limit);
    // Counted once for the whole page, as it goes through the orders of the brand.
    const visits = visitCountsOf(world, event, page);
    const orders = page.map((order) => toListItem(world, event, order, visits(order.customerId)));
    return c.json({
      data: { type: "orders", id: event.id, attributes: { orders } },
      pagination: { offset, limit, total: c.req.query("include_total") === "0" ? undefined : all.length },
    });
  });

  app.get("/api/event/:eventId/order/:orderId", (c) => {
    const { event, order } = orderFor(c, "event.orders");
    return c.json({ data: toDetail(world, event, order) });
  });

  app.get("/api/event/:eventId/abandoned-carts", (c) => {
    const { id: eventId } = eventFor(c, "event.orders");
    // Newest first decides two things: attempts[0] below is a customer's latest visit, and the map
    // lists customers by that visit.
    const visits = visitsOf(world, eventId).toSorted((a, b) => b.at - a.at);
    // An order whose ticket count is 0 doesn't take its buyer off the list of carts.
    const haveTickets = new Set(
      salesOf(world, eventId)
        .orders.filter(ticketCountOf)
        .map((one) => one.customerId),
    );
    const left = new Map<string, typeof visits>();
    for (const visit of visits)
      if (visit.abandoned && !haveTickets.has(visit.abandoned.customerId))
        left.set(visit.abandoned.customerId, [...(left.get(visit.abandoned.customerId) ?? []), visit]);
    // No limit, or 0, becomes undefined, and slice then gives everything. The total below counts
    // the customers before this cut.
    const carts = [...left].slice(0, Number(c.req.query("limit")) || undefined).map(([id, attempts]) => {
      const customer = customers(world).find(id)!;
      return {
        id,
        name: nameOf(customer),
        email: customer.email,
        abandonedAt: toApiTime(attempts[0]!.at),
        hasOrder: attempts.some((visit) => visit.abandoned!.isOrderStarted),
        attempts: attempts.length,
      };
    });
    return c.json({ data: { carts, pagination: { total: left.size, capped: false } } });
  });

  addResource(api, {
    path: "events/:eventId/order-views",
    table: savedViews,
    may: "event.orders",
    personal: true,
    only: ["list", "create", "remove"],
    fields: { name: "", filters: [] },
    // Gives the refusal's text, or false for a name that is neither blank nor taken.
    check: ({ name }, { others }) => ({
      name: name.trim() ? others.some((one) => one.name === name) && "You have a view with this name" : "Required",
    }),
  });
}
