/*
 * Removes time slots by their ids, by group or by day. The three routes differ only in the test
 * they pass to `remove`, which checks every matching slot, answers 202 and leaves the deletion to
 * a timer on the world's clock.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { ordersWithType } from "../sales/ledger.ts";
import { quantityInCarts, removeTicketType, sellingEventFor, ticketTypes, type TicketTypeRow } from "./inventory.ts";

const JOB_MS = 700;

export function addSlotRemovalRoutes({ app, world }: Api): void {
  const hasOrders = (slot: TicketTypeRow) => ordersWithType(world, slot).length > 0;
  const isInCart = (slot: TicketTypeRow) => quantityInCarts(world, slot.id) > 0;

  /** Accepts the removal of all these slots or of none; a background job carries it out. */
  function remove(c: Context, isMeant: (slot: TicketTypeRow) => boolean) {
    const event = sellingEventFor(c);
    // Requiring a group name keeps ordinary ticket types out, even if their ids are sent. An empty
    // or absent `slotIds` matches nothing and ends in the 404 below.
    const slots = ticketTypes(world).all((row) => row.eventId === event.id && !!row.slotGroupName && isMeant(row));
    if (!slots.length) throw new Refusal(404, "These time slots don't exist any more");
    if (slots.some(hasOrders)) throw new Refusal(422, "Some of these time slots have sales");
    if (slots.some(isInCart)) throw new Refusal(422, "A time slot that is in a customer's cart can't be removed");
    // An order or a cart may take a slot between the answer and the job, so each is tested again.
    // Such a slot stays while the others go.
    world.clock.after(JOB_MS, () => {
      for (const slot of slots) if (!hasOrders(slot) && !isInCart(slot)) removeTicketType(world, slot);
    });
    return c.json({ message: "The time slots are being removed" }, 202);
  }

  app.delete("/api/event/:eventId/time-slots", async (c) => {
    const { slotIds = [] } = await readAttributes<{ slotIds?: string[] }>(c);
    return remove(c, (slot) => slotIds.includes(slot.id));
  });
  app.delete("/api/event/:eventId/time-slot-groups/:id", (c) =>
    remove(c, (slot) => slot.slotGroupId === c.req.param("id")),
  );
  app.delete("/api/event/:eventId/time-slot-dates/:day", (c) =>
    remove(c, (slot) => slot.checkInStart?.slice(0, 10) === c.req.param("day")),
  );
}
