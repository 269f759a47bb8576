import type { World } from "../world.ts";
import { venueHolds } from "./holds.ts";
import { venueOffers } from "./offers.ts";

/** The dates that were held and offered for an event stay when it is deleted. */
export function unlinkEvent(world: World, eventId: string): void {
  const isOfEvent = ({ event_id }: { event_id: number | null }) => event_id === Number(eventId);
  for (const hold of venueHolds(world).all(isOfEvent)) hold.event_id = null;
  for (const offer of venueOffers(world).all(isOfEvent))
    Object.assign(offer, { event_id: null, talent_booking_id: null });
}
