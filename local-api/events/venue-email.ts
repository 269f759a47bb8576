import { ticketHoldersOf } from "../messaging/audiences.ts";
import { expectedAt } from "../orders/order-forms.ts";
import { sendMessage } from "../outside/messages.ts";
import { whenAndWhere } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { announcedStartOf } from "./event-day.ts";

/** Tells everybody with a ticket where the event takes place, and when: both may have changed in one save. */
export function emailVenue(world: World, event: EventRow): void {
  const { displayName, streetNumber, street, postalCode, city, state, country } = event.venue ?? {};
  const lines = [displayName, [streetNumber, street], [postalCode, city], state, country];
  const address = lines
    .map((line) => [line].flat().filter(Boolean).join(" "))
    .filter(Boolean)
    .join("\n");
  const start = announcedStartOf(event);
  // Doors from before the event moved are nobody's news.
  const doors = event.checkInStart?.slice(0, 10) === start?.slice(0, 10) && event.checkInStart?.slice(11, 16);
  const startFor = expectedAt(world, event);
  const whenFor = (own: string | undefined) =>
    own
      ? [whenAndWhere(own), own === start && doors && `doors ${doors}`].filter(Boolean).join(", ")
      : "The new date follows";
  for (const { to, firstName } of ticketHoldersOf(world, event))
    sendMessage(world, {
      to,
      from: world.brands.find(event.ownerId)?.displayName,
      subject: `Where to find ${event.displayName}`,
      text: `Hello ${firstName || "there"},\n\n${event.displayName} takes place here:\n\n${whenFor(startFor(to))}\n${address}\n\nYour tickets stay valid.`,
    });
}
