/*
 * Answers with everything that occupies a brand's days: its events, current holds and offers in
 * play. Each of the three lists is narrowed to the brand first and then to the requested days by
 * the same overlap test. Nothing is stored or changed, and the caller needs the right to manage
 * the brand.
 */
import type { Api } from "../api.ts";
import { asPlanned } from "../events/event-day.ts";
import { lastDayOf } from "../events/event-rules.ts";
import { brandFor } from "../rights.ts";
import { isCancelled } from "../tickets/inventory.ts";
import type { EventRow } from "../world.ts";
import { showHold } from "./hold-routes.ts";
import { isCurrent, venueHolds } from "./holds.ts";
import { venueOffers, type OfferStatus } from "./offers.ts";

const IN_PLAY = new Set<OfferStatus>(["draft", "sent", "countered", "accepted", "contracted"]);

/**
 * An event without a start gets an empty starts_on, which isIn turns away.
 */
const daysOf = (event: EventRow) => ({
  id: Number(event.id),
  name: event.displayName,
  starts_on: event.startDate?.slice(0, 10) ?? "",
  ends_on: lastDayOf(event),
});

export function addCalendarRoutes({ app, world }: Api): void {
  app.get("/api/brand/:brandId/venue-ops/calendar", (c) => {
    const { id } = brandFor(c, "brand.manage");
    const { from = "", to = "9999" } = c.req.query();
    // Days compare correctly as YYYY-MM-DD text. A span counts if it touches the range: 3 to 5
    // March is in when only 4 March is asked for. Without a last day the first one stands for it.
    const isIn = (first: string | null, last = first) => !!first && first <= to && (last || first) >= from;
    return c.json({
      data: {
        events: world.events
          .all((event) => event.ownerId === id && !isCancelled(event))
          .map((event) => daysOf(asPlanned(event)))
          .filter(({ starts_on, ends_on }) => isIn(starts_on, ends_on)),
        holds: venueHolds(world)
          .with("brandId", id)
          .filter((hold) => isCurrent(hold) && isIn(hold.starts_on, hold.ends_on))
          .map((hold) => ({ ...showHold(world, hold), history: undefined })),
        offers: venueOffers(world)
          .with("brandId", id)
          // An event stands for the acts that it has booked, but in no space.
          .filter((offer) => (!offer.talent_booking_id || offer.space_id) && IN_PLAY.has(offer.status))
          .filter((offer) => isIn(offer.show_date, offer.show_end_date))
          .map(({ brandId: _, ...offer }) => ({ ...offer, id: Number(offer.id) })),
      },
    });
  });
}
