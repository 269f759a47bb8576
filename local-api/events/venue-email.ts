/*
 * Writes one message to each ticket holder, with the start and venue that apply to that person.
 * The event's own start and doors are worked out once, then compared with each holder's start.
 */
import { ticketHoldersOf } from "../messaging/audiences.ts";
import { expectedAt } from "../orders/order-forms.ts";
import { sendMessage } from "../outside/messages.ts";
import { whenAndWhere } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { announcedStartOf } from "./event-day.ts";

/** Tells everybody with a ticket where the event takes place, and when: both may have changed in one save. */
export function emailVenue(world: World, event: EventRow): void {
  // Makes one line per part, joining street with number and postal code with city. Blank parts and
  // lines drop out, and no venue at all gives an empty text.
  function addressOf(venue: EventRow["venue"]) {
    const { displayName, streetNumber, street, postalCode, city, state, country } = venue ?? {};
    return [displayName, [streetNumber, street], [postalCode, city], state, country]
      .map((line) => [line].flat().filter(Boolean).join(" "))
      .filter(Boolean)
      .join("\n");
  }
  const start = announcedStartOf(event);
  // Doors from before the event moved are nobody's news.
  const doors = event.checkInStart?.slice(0, 10) === start?.slice(0, 10) && event.checkInStart?.slice(11, 16);
  const expected = expectedAt(world, event);
  // The doors are named only to holders whose start is the event's own, since the time doesn't
  // apply to another slot. A holder without a start reads that the date follows.
  const whenFor = (own: string | undefined) =>
    own
      ? [whenAndWhere(own), own === start && doors && `doors ${doors}`].filter(Boolean).join(", ")
      : "The new date follows";
  for (const { to, firstName } of ticketHoldersOf(world, event)) {
    const { start: own, venue = event.venue } = expected(to);
    sendMessage(world, {
      to,
      from: world.brands.find(event.ownerId)?.displayName,
      subject: `Where to find ${event.displayName}`,
      text: `Hello ${firstName || "there"},\n\n${event.displayName} takes place here:\n\n${whenFor(own)}\n${addressOf(venue)}\n\nYour tickets stay valid.`,
    });
  }
}
