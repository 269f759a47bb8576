import type { Context } from "hono";
import type { GuestRecipient } from "../../src/orders/guest-tickets/guest-recipients.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { sendMessage } from "../auth/messages.ts";
import { eventOf } from "../events/events.ts";
import { stockOf, ticketTypeOf } from "../tickets/inventory.ts";

const refuseField = (field: string, message: string) =>
  new Refusal(422, "Validation failed", { fields: { [field]: message } });

export function addGuestTicketRoutes({ app, world }: Api): void {
  function eventFor(c: Context, roles: string[]) {
    const user = userOf(c, world);
    const event = eventOf(world, c.req.param("id"), user.id);
    if (!user.ksStaff && !roles.includes(world.eventRole(event, user.id) ?? ""))
      throw new Refusal(403, "Your role doesn't allow this");
    return event;
  }

  app.post("/api/events/:id/guest-tickets", async (c) => {
    const event = eventFor(c, ["owner", "admin", "curator"]);
    const { ticketTypeId, recipients = [] } = await readAttributes<{
      ticketTypeId?: string;
      recipients?: GuestRecipient[];
    }>(c);
    const type = ticketTypeOf(world, event, ticketTypeId);
    if (!recipients.length || recipients.some(({ quantity }) => !Number.isInteger(quantity) || quantity < 1))
      throw refuseField("quantity", "Every guest needs at least one ticket");
    const count = recipients.reduce((sum, { quantity }) => sum + quantity, 0);
    if (count > stockOf(type)) throw refuseField("ticketTypeId", `Only ${stockOf(type)} of these tickets are left`);
    type.sold += count;
    for (const { email } of recipients)
      sendMessage(world, { to: email, subject: `Your tickets for ${event.displayName}` });
    return c.json({ data: { count } }, 201);
  });
}
