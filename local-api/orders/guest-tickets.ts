import type { GuestRecipient } from "../../src/orders/guest-tickets/guest-recipients.ts";
import { readAttributes, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../sales/figures.ts";
import { issueGuestTickets } from "../sales/writes.ts";
import { isCount } from "../tickets/checks.ts";
import { stockOf, ticketTypeOf } from "../tickets/inventory.ts";

export function addGuestTicketRoutes({ app, world }: Api): void {
  app.post("/api/events/:id/guest-tickets", async (c) => {
    const event = eventFor(c, "event.guests");
    const { ticketTypeId, recipients = [] } = await readAttributes<{
      ticketTypeId?: string;
      recipients?: GuestRecipient[];
    }>(c);
    const type = ticketTypeOf(world, event, ticketTypeId);
    const count = sum(recipients, ({ quantity }) => quantity);
    oncePerRequestKey(c, world, () => {
      const left = stockOf(world, type);
      refuseFields({
        quantity:
          (!count || recipients.some(({ quantity }) => !isCount(quantity, 1))) &&
          "Every guest needs at least one ticket",
        ticketTypeId: count > left && `Only ${left} of these tickets are left`,
      });
      const userId = userOf(c, world).id;
      const guests = recipients.map(({ quantity, firstName, lastName, email }) => ({
        buyer: { firstName, lastName, email },
        tickets: [{ typeId: type.id, quantity }],
        userId,
      }));
      issueGuestTickets(world, event, guests);
    });
    return c.json({ data: { count } }, 201);
  });
}
