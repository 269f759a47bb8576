import { placeOrder, type OrderDraft } from "../local-api/sales/writes.ts";
import type { World } from "../local-api/world.ts";

/** Somebody buys while the page is open. */
export const buy = (world: World, eventId: string, wanted: Partial<OrderDraft>) =>
  placeOrder(world, world.events.find(eventId)!, {
    buyer: { firstName: "Robin", lastName: "Ashby", email: "robin@post.example" },
    tickets: [],
    ...wanted,
  });
