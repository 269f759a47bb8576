import type { PerformanceStats } from "../../src/events/cards/card-stats.ts";
import { userOf, type Api } from "../api.ts";
import { clockAt } from "./event-rules.ts";
import { carts, ticketTypes } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";

const SEE_REVENUE = ["owner", "admin", "stats"];
const SEE_COUNTS = [...SEE_REVENUE, "producer", "limited_stats"];

const total = (counts: number[]) => counts.reduce((sum, count) => sum + count, 0);

function statsOf(world: World, event: EventRow, withRevenue: boolean): PerformanceStats {
  const types = ticketTypes(world).all(({ eventId }) => eventId === event.id);
  const held = carts(world).all(({ eventId, ticketTypeId }) => eventId === event.id && !!ticketTypeId);
  const sold = total(types.map((type) => type.sold));
  // No orders stand behind the counts, so each day of an event on sale gets its share of them.
  const lately = (event.salesEndDate ?? "") > clockAt(event, world.now()) ? sold : 0;
  return {
    ticketsInCarts: {
      ticketsLocked: total(held.map(({ quantity }) => quantity)),
      buyers: new Set(held.map(({ customer }) => customer)).size,
    },
    ticketsSold: { today: Math.floor(lately / 40), yesterday: Math.floor(lately / 25), total: sold },
    ...(withRevenue && { revenue: { total: total(types.map((type) => type.sold * type.faceValue)) } }),
  };
}

export function addCardStatsRoutes({ app, world }: Api): void {
  app.get("/api/event-stats", (c) => {
    const user = userOf(c, world);
    const data: Record<string, PerformanceStats> = {};
    for (const id of c.req.query("ids")?.split(",") ?? []) {
      const event = world.events.find(id);
      const role = user.ksStaff ? "stats" : ((event && world.eventRole(event, user.id)) ?? "");
      if (event && SEE_COUNTS.includes(role)) data[id] = statsOf(world, event, SEE_REVENUE.includes(role));
    }
    return c.json({ data });
  });
}
