// Ordering types, taking them off sale, and what the dashboard asks before it does so.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { eventFor } from "../rights.ts";
import { ordersWithType } from "../sales/ledger.ts";
import { isCount } from "./checks.ts";
import { addOns, carts, quantityInCarts, sellingEventFor, ticketTypeOf, ticketTypes } from "./inventory.ts";

/**
 * The two routes that write find their event through sellingEventFor; the two that read ask for
 * the event.salesCounts right instead.
 */
export function addSalesControlRoutes({ app, world }: Api): void {
  const readable = (c: Context) => eventFor(c, "event.salesCounts");
  const cartsWith = (typeId: string) => carts(world).all((cart) => cart.ticketTypeId === typeId);

  app.patch("/api/event/:eventId/ticket-type/sorting", async (c) => {
    const event = sellingEventFor(c);
    const { ticketTypes: sent } = await readAttributes<{ ticketTypes?: { id: string; sortOrder: number }[] }>(c);
    // All places are checked before the first is written, so one bad value leaves the whole order
    // as it was.
    if (!Array.isArray(sent) || !sent.every(({ sortOrder }) => isCount(sortOrder, 1)))
      throw new Refusal(422, "Every type needs its place in the order");
    for (const { id, sortOrder } of sent) {
      // A type that somebody has deleted meanwhile doesn't spoil the order of the others.
      const row = ticketTypes(world).find(id);
      // An id that belongs to another event's type is passed over silently, just like a deleted
      // one.
      if (row?.eventId === event.id) row.sortOrder = sortOrder;
    }
    return c.json({ message: "Sort order saved" });
  });

  app.post("/api/event/:eventId/ticket-type/:id/sold-out", async (c) => {
    const row = ticketTypeOf(world, sellingEventFor(c), c.req.param("id"));
    const { allow_carts } = await readAttributes<{ allow_carts?: boolean }>(c);
    // Leaving allow_carts out counts as no: the carts that hold this type are removed before it is
    // marked.
    if (!allow_carts) for (const cart of cartsWith(row.id)) carts(world).remove(cart.id);
    row.flagSoldOut = true;
    return c.json({ message: `${row.displayName} is marked as sold out` });
  });

  app.get("/api/event/:eventId/carts", (c) => {
    const { id: eventId } = readable(c);
    // Types that nobody has in a cart are left out. A customer with two carts of the same type
    // counts once in customers, because the Set drops repeats.
    const held = ticketTypes(world)
      .all((row) => row.eventId === eventId && cartsWith(row.id).length > 0)
      .map(({ id }) => ({
        id: Number(id),
        customers: new Set(cartsWith(id).map((cart) => cart.customer)).size,
        quantity: quantityInCarts(world, id),
      }));
    return c.json({ data: { ticketTypes: held } });
  });

  app.get("/api/event/:eventId/orders", async (c, next) => {
    const id = c.req.query("ticket_types");
    // Without ticket_types the request isn't meant for this handler and goes on to the next one
    // that matches the path.
    if (!id) return next();
    const row = ticketTypeOf(world, readable(c), id);
    // The add-ons that list this type as a prerequisite, which the dashboard can name beside the
    // number of orders.
    const requiring = addOns(world).all((addOn) => !!addOn.prerequisiteTicketTypeIds?.includes(id));
    return c.json({
      count: ordersWithType(world, row).length,
      data: { addOns: requiring.map((addOn) => ({ id: addOn.id, name: addOn.name })) },
    });
  });
}
