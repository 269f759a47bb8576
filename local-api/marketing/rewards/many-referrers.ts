import { addLargeEvent } from "../../sales/large-event.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { World } from "../../world.ts";
import { PRIZE_FIELDS, prizes } from "./records.ts";

/** For measuring: an event whose first buyers have referred all the others, and its prize "Raffle" to draw. */
export function addManyReferrers(world: World, buyerCount: number, referrerCount: number): string {
  const eventId = addLargeEvent(world, buyerCount).id;
  const { orders } = salesOf(world, eventId);
  for (const [place, order] of orders.entries())
    order.referrerId = place < referrerCount ? undefined : orders[place % referrerCount]!.customerId;
  prizes(world).create({ ...PRIZE_FIELDS, eventId, name: "Raffle" });
  return eventId;
}
