/*
 * Answers one GET route with a fee range for a performer, judged by a brand's past shows. Offers
 * and acts booked without one are brought into one row shape, cut to days gone by and sorted
 * newest first. The performer's rows, and the whole list as a fallback, go to a pure calculation
 * that returns amounts together with coded reasons. That calculation relies on the newest-first
 * order it is handed.
 */
import type { Api } from "../../api.ts";
import { artists } from "../../artists/artists.ts";
import { brandFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { convert, ticketCountOf, toMoneyText } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";
import { isAgreed, offerTo, venueOffers, type OfferRow } from "../offers.ts";
import { isOfferSettled, settledFeeOf } from "../settlements/settlements.ts";
import { venueSpaces } from "../spaces.ts";

/**
 * One shape for both sources. The id prefixes keep an offer and an act with the same number apart,
 * and show_date is an empty string where no day is known.
 */
interface Booking {
  id: string;
  performer: string;
  show_date: string;
  venue_name: string | null;
  tickets_sold: number | null;
  fee_cents: number | null;
  currency: string;
  capacity: number | null;
  is_agreed: boolean;
}

/** What a settled show paid counts, then what the act's booking says, and else what was agreed. */
function bookingOf(world: World, offer: OfferRow): Booking {
  // A settled fee of 0 still counts, because only null or undefined passes on to the next source.
  const settled = settledFeeOf(world, offer);
  const act = isAgreed(offer) ? artists(world).find(offer.talent_booking_id ?? undefined) : undefined;
  // The row is labelled with the offer's currency, so an act's fee in another one can't be used.
  // It becomes 0, which falls through to the guarantee.
  const booked = act?.fee_currency === offer.currency ? act.fee_amount_cents : 0;
  return {
    id: `offer-${offer.id}`,
    performer: offer.performer_name,
    show_date: offer.show_date ?? "",
    venue_name:
      venueSpaces(world).find(offer.space_id ?? undefined)?.name ??
      world.events.find(offer.event_id ?? undefined)?.venue?.displayName ??
      null,
    tickets_sold: isOfferSettled(world, offer)
      ? sum(salesOf(world, String(offer.event_id)).orders, ticketCountOf)
      : null,
    fee_cents: settled ?? (booked || offer.guarantee_cents),
    currency: offer.currency,
    capacity: offer.capacity,
    is_agreed: isAgreed(offer),
  };
}

/** The acts that an event has booked without an offer. */
const bookedAt = (world: World, brandId: string): Booking[] =>
  world.events
    .all((event) => event.ownerId === brandId)
    .flatMap((event) =>
      artists(world)
        .all((act) => act.eventId === event.id && act.fee_amount_cents > 0 && !offerTo(world, act.id))
        .map((act) => ({
          id: `booking-${act.id}`,
          performer: act.display_name,
          show_date: event.startDate?.slice(0, 10) ?? "",
          venue_name: event.venue?.displayName ?? null,
          tickets_sold: null,
          fee_cents: act.fee_amount_cents,
          currency: act.fee_currency ?? "GBP",
          capacity: null,
          is_agreed: true,
        })),
    );

/**
 * The median. Four amounts give half = 1.5 and average the second and third; three give half = 1
 * and read the second twice. It needs at least one amount. Sorting a copy keeps the caller's
 * newest-first order.
 */
function middleOf(amounts: number[]): number {
  const sorted = amounts.toSorted((a, b) => a - b);
  const half = (sorted.length - 1) / 2;
  return Math.round((sorted[Math.floor(half)]! + sorted[Math.ceil(half)]!) / 2);
}
const isSame = (one: string, other: string) => one.trim().toLowerCase() === other.trim().toLowerCase();

/**
 * Amounts are in cents of this currency, and 0 means that a value wasn't given.
 */
interface Asked {
  currency: string;
  capacity: number;
  guarantee: number;
  ticketPrice: number;
}

/** From the performer's own shows, or else from shows of a similar size. */
function suggest(own: Booking[], all: Booking[], { currency, capacity, guarantee, ticketPrice }: Asked) {
  const agreed = own.filter(({ is_agreed }) => is_agreed);
  // With 200 asked, rooms of 150 and 250 are similar (0.25 off) and one of 270 isn't (0.35).
  // Without a capacity on both sides nothing is similar.
  const isSimilar = (booking: Booking) =>
    booking.is_agreed && !!capacity && !!booking.capacity && Math.abs(booking.capacity / capacity - 1) <= 0.3;
  const fees = (agreed.length ? agreed : all.filter(isSimilar)).map((booking) =>
    convert(booking.fee_cents ?? 0, booking.currency, currency),
  );
  const reasons: { code: string; params: object }[] = [];
  const because = (code: string, params = {}) => reasons.push({ code, params });

  // The list is newest first, so this is the latest agreed show with a known capacity.
  const past_capacity = agreed.find((booking) => booking.capacity)?.capacity;
  // A room of twice the size pays half as much again.
  const change = capacity && past_capacity ? Math.round(50 * (capacity / past_capacity - 1)) : 0;
  // From 200 to 400 places gives 50, from 200 to 100 gives -25, and from 200 to 600 gives 100,
  // which is cut to 50.
  const percent_change = Math.max(-50, Math.min(50, change));
  const median_cents = fees.length ? middleOf(fees) : 0;
  if (fees.length)
    because(agreed.length ? "performer_history" : "similar_shows", {
      count: fees.length,
      median_cents,
      latest_cents: fees[0],
    });
  else because("too_little_history");
  if (percent_change) because("capacity_adjusted", { past_capacity, capacity, percent_change });

  const gross_cents = capacity * ticketPrice;
  // Without a gross this is no finite number, so it is read only behind the check below.
  const percent = Math.round((100 * guarantee) / gross_cents);
  if (guarantee && gross_cents) {
    because("break_even_tickets", { tickets: Math.ceil(guarantee / ticketPrice), capacity });
    if (percent > 50) because("high_share_of_gross", { percent, gross_cents });
  }
  // Two percentages and the rounding to 1,000 cents make up the 1e7. A median of 62,000 without
  // adjustment gives 56,000 at 90 and 68,000 at 110.
  const near = (share: number) => Math.round((median_cents * (100 + percent_change) * share) / 1e7) * 1000;
  // Only the performer's own agreed shows raise this: none or one is low, two are medium, and from
  // three on the lookup misses and gives high.
  const confidence = ["low", "low", "medium"][agreed.length] ?? "high";
  return {
    reasons,
    suggestion: fees.length ? { low_cents: near(90), high_cents: near(110), currency, confidence } : null,
  };
}

export function addFeeRoute({ app, world }: Api): void {
  app.get("/api/brand/:brandId/venue-ops/offers/fees", (c) => {
    const { id: brandId } = brandFor(c, "brand.manage");
    const { performer = "", currency = "GBP", explain, except_offer_id: except, ...query } = c.req.query();
    const offers = venueOffers(world)
      .all((offer) => offer.brandId === brandId && offer.id !== except && offer.status !== "draft")
      .toSorted((one, other) => (other.show_date ?? "").localeCompare(one.show_date ?? ""));
    // Each source has its own order, so the merged list is sorted again. Days compare correctly as
    // text.
    const all = [...offers.map((offer) => bookingOf(world, offer)), ...bookedAt(world, brandId)]
      .filter(({ show_date }) => show_date < toApiDay(world.now()))
      .toSorted((one, other) => other.show_date.localeCompare(one.show_date));
    const bookings = all.filter((booking) => isSame(booking.performer, performer));
    // A missing number becomes 0, which the calculation takes as not given.
    const { reasons, suggestion } = suggest(bookings, all, {
      currency,
      capacity: Number(query.capacity ?? 0),
      guarantee: Number(query.guarantee_cents ?? 0),
      ticketPrice: Number(query.ticket_price_cents ?? 0),
    });
    const explanation = suggestion
      ? `I'd open at ${toMoneyText(suggestion.low_cents, currency)} and go up to ${toMoneyText(suggestion.high_cents, currency)}, as your past shows point there.`
      : "I can't compare this with anything yet. Ask the agent what the last few shows paid.";
    // The last offer is searched among the offers, not the past rows, so it can belong to a show
    // still to come.
    return c.json({
      data: {
        bookings,
        suggestion,
        reasons,
        last_offer: offers.find((offer) => isAgreed(offer) && isSame(offer.performer_name, performer)) ?? null,
        explanation: explain === "true" ? explanation : null,
      },
    });
  });
}
