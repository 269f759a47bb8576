import { madeUpCustomer } from "../../sales/customers.ts";
import { addLargeEvent } from "../../sales/large-event.ts";
import { salesOf, visitsOf } from "../../sales/ledger.ts";
import type { World } from "../../world.ts";
import { addPromoter } from "../commission/people.ts";

/** For the benchmark: an event of the demo brand whose orders are all credited to this many new promoters. */
export function addLargeSalesTeam(world: World, memberCount: number, orderCount: number): void {
  const members = Array.from({ length: memberCount }, (_, place) => madeUpCustomer(300_000 + place));
  for (const member of members) addPromoter(world, member, ["10"]);
  const { id } = addLargeEvent(world, orderCount);
  salesOf(world, id).orders.forEach((order, place) => (order.promoterId = members[place % memberCount]!.id));
  // They are made up when first asked for, which is no part of what is measured.
  visitsOf(world, id);
}
