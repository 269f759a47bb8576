/*
 * Copies seeded event 101 under new names and gives it four ticket types of its own. The requested
 * number of purchases then goes straight into the event's opened sales, while a single later sale
 * goes through placeOrder, as one from the checkout would.
 */
import { ticketTypes } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";
import { SEEDED_CUSTOMERS } from "./customers.ts";
import { openSales } from "./ledger.ts";
import { madeUpOrders } from "./seed-sales.ts";
import { placeOrder } from "./writes.ts";

/** For a test or the benchmark: one more event of the demo brand, on sale, with exactly this many paid orders. */
export function addLargeEvent(world: World, orderCount: number): EventRow {
  const names = { displayName: "Harbour Arena Night", shortName: "Harbour Arena", slug: `arena-${orderCount}` };
  const event = world.events.create({ ...structuredClone(world.events.find("101")!), ...names });
  // Places 0 to 3 give face values of 3500, 4500, 5500 and 6500.
  const types = ["Standing", "Lower Tier", "Upper Tier", "Balcony"].map((displayName, place) =>
    ticketTypes(world).create({
      eventId: event.id,
      kind: "ticket",
      displayName,
      active: true,
      faceValue: 3500 + place * 1000,
      maxInventory: orderCount + 100,
      sortOrder: place + 1,
    }),
  );
  // Place 5 takes type 5 % 4 = 1, Lower Tier, with 1 + 5 % 3 = 3 tickets. For 1200 orders that is
  // 600 tickets a type, within its inventory of 1300.
  const purchases = Array.from({ length: orderCount }, (_, place) => ({
    type: types[place % types.length]!,
    quantity: 1 + (place % 3),
  }));
  const { orders } = openSales(world, event.id);
  madeUpOrders(world, event, purchases, { orders, isPlain: true, firstBuyer: SEEDED_CUSTOMERS });
  return event;
}

export function sellOneMore(world: World, event: EventRow) {
  const [type] = ticketTypes(world).all(({ eventId }) => eventId === event.id);
  const buyer = { firstName: "Robin", lastName: "Late", email: "robin@post.example" };
  return placeOrder(world, event, { buyer, tickets: [{ typeId: type!.id, quantity: 1 }] });
}
