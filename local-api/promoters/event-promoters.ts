/*
 * Lists an event's promoters and sends them their shop links again. Both routes ask for
 * event.manage and take the promoters from promotersOf, which starts from the enabled promoters in
 * the event's team.
 */
import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { shopPathOf } from "../outside/checkout.ts";
import { sendMessage } from "../outside/messages.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { linkOwner } from "../sales/customers.ts";
import { refuseIfCancelled } from "../tickets/inventory.ts";
import { teamPromotersOf } from "./commission/people.ts";

export function addEventPromoterRoutes({ app, world }: Api): void {
  // An id for which linkOwner gives nothing drops out, so it is neither listed nor counted.
  const promotersOf = (eventId: string) =>
    [...teamPromotersOf(world, { scope: "event", id: eventId })].flatMap((id) => linkOwner(world, id) ?? []);

  app.get("/api/event/:eventId/promoters", (c) => {
    const promoters = promotersOf(eventFor(c, "event.manage").id);
    return c.json({ data: promoters.map(({ id, email, ...name }) => ({ id, name: nameOf(name), email })) });
  });

  app.post("/api/events/:eventId/promoters/resend-links", (c) => {
    const event = eventFor(c, "event.manage");
    refuseIfCancelled(event);
    const promoters = promotersOf(event.id);
    oncePerRequestKey(c, world, () => {
      for (const { id, email } of promoters) {
        // The shop path is resolved against the request's own URL, which makes the link absolute,
        // and ref carries the promoter's id.
        const link = new URL(shopPathOf(event, { ref: id }), c.req.url);
        sendMessage(world, {
          to: email,
          subject: `Your link for ${event.displayName}`,
          text: `Share this link: ${link}`,
        });
      }
    });
    return c.json({ message: `Links sent to ${promoters.length} promoters` });
  });
}
