import { ticketHoldersOf } from "../messaging/audiences.ts";
import { sendMessage } from "../outside/messages.ts";
import type { EventRow, World } from "../world.ts";

/** Tells everybody with a ticket where the event takes place. */
export function emailVenue(world: World, event: EventRow): void {
  const { displayName, streetNumber, street, postalCode, city, state, country } = event.venue ?? {};
  const lines = [displayName, [streetNumber, street], [postalCode, city], state, country];
  const address = lines
    .map((line) => [line].flat().filter(Boolean).join(" "))
    .filter(Boolean)
    .join("\n");
  for (const { to, firstName } of ticketHoldersOf(world, event))
    sendMessage(world, {
      to,
      from: world.brands.find(event.ownerId)?.displayName,
      subject: `Where to find ${event.displayName}`,
      text: `Hello ${firstName || "there"},\n\n${event.displayName} takes place here:\n\n${address}\n\nYour tickets stay valid.`,
    });
}
