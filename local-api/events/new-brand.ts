import { defaultMethodOf, paymentFlagsOf } from "../banking/payment-methods/methods.ts";
import { settleCommission } from "../promoters/commission/ledger.ts";
import { customers } from "../sales/customers.ts";
import { salesOf } from "../sales/ledger.ts";
import type { EventRow, World } from "../world.ts";

/** Buyers have let the brand write to them that the event was with then, and no other. */
function keepConsents(world: World, { id, ownerId }: EventRow): void {
  for (const order of salesOf(world, id).orders) {
    if (!(order.optIn || order.smsOptIn) || order.agreedWith) continue;
    order.agreedWith = ownerId;
    const buyer = order.optIn && customers(world).find(order.customerId);
    if (buyer) buyer.subscribedTo = [...new Set([...(buyer.subscribedTo ?? []), ownerId])];
  }
}

/**
 * Before an event goes to another brand: what was earned and agreed to until now stays with the one that it has.
 * Answers what changes about the event itself.
 */
export function handOver(world: World, event: EventRow, brandId: string): Partial<EventRow> {
  settleCommission(world, { scope: "event", id: event.id });
  keepConsents(world, event);
  return { ownerId: brandId, ...paymentFlagsOf(defaultMethodOf(world, brandId)) };
}
