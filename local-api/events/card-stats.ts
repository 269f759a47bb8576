/*
 * Works out the sales figures for event cards: tickets in carts, tickets sold and, for those who
 * may see it, revenue. Days are counted by the clocks at the event's venue.
 */
import { userOf, type Api } from "../api.ts";
import { may } from "../rights.ts";
import { sum } from "../rows.ts";
import { mainCurrencyOf, ticketCountOf, totalsOf } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { carts } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";
import { clockAt, momentAt } from "./event-rules.ts";

function statsOf(world: World, event: EventRow, withRevenue: boolean) {
  const { orders } = salesOf(world, event.id);
  const { tickets, revenue } = totalsOf(orders, mainCurrencyOf(event));
  const held = carts(world).all(({ eventId, ticketTypeId }) => eventId === event.id && !!ticketTypeId);
  // Keeps the date part of the venue's local time and turns its midnight back into a moment.
  const startOfDay = (at: number) => momentAt(event, clockAt(event, new Date(at)).slice(0, 10)).getTime();
  const soldSince = (at: number) => sum(orders, (order) => (order.placedAt >= at ? ticketCountOf(order) : 0));
  const midnight = startOfDay(world.now().getTime());
  const today = soldSince(midnight);
  // One millisecond before midnight falls on the previous day, even if that day had 23 or 25
  // hours. If 12 tickets were sold since its start and 5 of them today, yesterday gets 7.
  return {
    ticketsInCarts: {
      ticketsLocked: sum(held, ({ quantity }) => quantity),
      buyers: new Set(held.map(({ customer }) => customer)).size,
    },
    ticketsSold: { today, yesterday: soldSince(startOfDay(midnight - 1)) - today, total: tickets },
    ...(withRevenue && { revenue: { total: revenue } }),
  };
}

export function addCardStatsRoutes({ app, world }: Api): void {
  app.get("/api/event-stats", (c) => {
    const user = userOf(c, world);
    const data: Record<string, ReturnType<typeof statsOf>> = {};
    for (const id of c.req.query("ids")?.split(",") ?? []) {
      const event = world.events.find(id);
      // Unknown ids and events without the right are left out, so the others still get their
      // figures.
      if (event && may(world, user, "event.allSales", id))
        data[id] = statsOf(world, event, may(world, user, "event.revenue", id));
    }
    return c.json({ data });
  });
}
