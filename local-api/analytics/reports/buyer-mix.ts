/*
 * Tells how many of an event's buyers had first bought for another of the brand's events. The
 * route checks rights and the analytics switch on each request, then whenPrepared answers 202 at
 * first and later calls buyerMixOf afresh each time.
 */
import type { Api } from "../../api.ts";
import { eventFor } from "../../rights.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Order } from "../../sales/records.ts";
import type { EventRow, World } from "../../world.ts";
import { needSalesAnalytics, whenPrepared } from "../report-answers.ts";
import { eventsOfBrand, firstOrdersByBuyer, hasTickets } from "./event-figures.ts";

function buyerMixOf(world: World, event: EventRow) {
  const history = firstOrdersByBuyer(world, eventsOfBrand(world, event.ownerId));
  // The history holds only buyers of orders with tickets, so the lookup below would fail on any
  // other order.
  const orders = salesOf(world, event.id).orders.filter(hasTickets);
  const returning = orders.filter(({ customerId }) => history.get(customerId)![0]!.eventId !== event.id);
  const buyersOf = (some: Order[]) => new Set(some.map(({ customerId }) => customerId)).size;
  // The share is of buyers, not of orders, and is a fraction from 0 to 1.
  return {
    buyers: buyersOf(orders),
    orders: orders.length,
    new_buyers: buyersOf(orders) - buyersOf(returning),
    returning_buyers: buyersOf(returning),
    returning_orders: returning.length,
    returning_share: orders.length ? buyersOf(returning) / buyersOf(orders) : null,
  };
}

export function addBuyerMixRoutes({ app, world }: Api): void {
  app.get("/api/events/:id/buyer-mix", (c) => {
    const event = eventFor(c, "event.audience");
    needSalesAnalytics(world, event.ownerId);
    return whenPrepared(c, `buyer mix ${event.id}`, () => ({ buyer_mix: buyerMixOf(world, event) }));
  });
}
