// The event passes that a brand offers, and what they book.
import { Refusal } from "../../answers.ts";
import { hasEnded } from "../../events/event-day.ts";
import { eventSeries, eventsOfSeries } from "../../events/series.ts";
import { firstStatusOf, isOnSale, typesOnOffer } from "../../outside/shop.ts";
import { convert, mainCurrencyOf } from "../../sales/figures.ts";
import type { Person } from "../../sales/records.ts";
import { placeOrder } from "../../sales/writes.ts";
import { table } from "../../table.ts";
import type { EventRow, World } from "../../world.ts";
import { isCancelled, ticketTypes } from "../inventory.ts";
import { sellableOf } from "../on-offer.ts";
import { monthsAfter } from "./holders.ts";
import { isOver, redemptions, soldPasses, usageOf, type SoldPassRow } from "./sold-passes.ts";

export interface PassTypeRow {
  id: string;
  brandId: string;
  name: string;
  description: string;
  credits_per_pass: number;
  /**
   * Only a number can be sold, 0 included; with an empty text or null the pass isn't for sale.
   */
  price: number | "" | null;
  currency: string;
  /**
   * Anything but a number means no limit; 0 sells none.
   */
  max_inventory: number | "" | null;
  validity_mode: string;
  /**
   * Counts only while validity_mode is "fixed"; a date left over from that mode is ignored in the
   * others.
   */
  valid_until: string | null;
  rolling_months: number | null;
  series_id: string | null;
  /**
   * With "mapped_only" a pass books only tickets that were chosen by hand; any other value falls
   * back to the cheapest one.
   */
  default_ticket_type_strategy: string;
  /**
   * A null ticket leaves the choice to the strategy above.
   */
  eligible_events: { event_id: string; ticket_type_id: string | null }[];
  isArchived?: boolean;
}

export const BLANK_PASS_TYPE = {
  name: "",
  description: "",
  credits_per_pass: 0,
  price: null,
  currency: "GBP",
  max_inventory: null,
  validity_mode: "none",
  valid_until: null,
  rolling_months: null,
  series_id: null,
  default_ticket_type_strategy: "cheapest_public",
};

export const passTypes = table<PassTypeRow>(() => [
  {
    ...BLANK_PASS_TYPE,
    id: "1",
    brandId: "10",
    name: "Three nights at the Lantern",
    credits_per_pass: 3,
    price: 5400,
    series_id: "2",
    eligible_events: [],
  },
]);

/** Without events that were deleted since, or given to another brand. */
export const eligibleEventsOf = (world: World, { brandId, eligible_events }: PassTypeRow) =>
  eligible_events.filter(({ event_id }) => world.events.find(event_id)?.ownerId === brandId);

/** The events that were added by hand, and those that the series holds just now. A deleted ticket isn't chosen any more. */
export function coveredEvents(world: World, type: PassTypeRow) {
  // The id may have been saved as a number, hence the conversion.
  const ofSeries = type.series_id ? eventsOfSeries(world, String(type.series_id)) : [];
  const eligible = eligibleEventsOf(world, type);
  // Looks among the chosen events also for one that the series brings in, so a ticket picked by
  // hand holds for it too.
  const ticketFor = ({ id }: EventRow) => eligible.find(({ event_id }) => event_id === id)?.ticket_type_id;
  const chosen = eligible.map(({ event_id }) => world.events.find(event_id)!);
  // An event that is both in the series and chosen appears once. The Set compares row objects, not
  // ids, so both lists have to hold the same rows. Events without a start date sort first.
  return [...new Set([...ofSeries, ...chosen])]
    .toSorted((one, other) => (one.startDate ?? "").localeCompare(other.startDate ?? ""))
    .map((event) => ({
      event,
      isOfSeries: ofSeries.includes(event),
      ticketTypeId: ticketTypes(world).find(ticketFor(event) ?? undefined)?.id ?? null,
    }));
}

/** Its last day is over, or all events that were chosen for it are. A series may get new ones. */
function booksNothing(world: World, type: PassTypeRow): boolean {
  if (type.validity_mode === "fixed" && isOver(world, type.valid_until)) return true;
  const covered = coveredEvents(world, type);
  const hasSeries = !!eventSeries(world).find(type.series_id ?? undefined);
  // An empty list would pass the check for every event being over, so the length is tested first:
  // a pass without events yet stays on sale. Once a series is deleted, only the chosen events
  // count.
  return !hasSeries && covered.length > 0 && covered.every(({ event }) => isCancelled(event) || hasEnded(world, event));
}

export const isForSale = (world: World, type: PassTypeRow): boolean =>
  typeof type.price === "number" && !type.isArchived && !booksNothing(world, type);

export function sellPass(world: World, type: PassTypeRow, buyer: Person): SoldPassRow {
  // Counts each pass sold of this type, also those used up or expired. With a limit of 2, the
  // third buyer finds 2 sold and is refused.
  const sold = soldPasses(world).all(({ passTypeId }) => passTypeId === type.id).length;
  if (!isForSale(world, type)) throw new Refusal(422, "This pass isn't on sale");
  if (typeof type.max_inventory === "number" && sold >= type.max_inventory)
    throw new Refusal(422, "This pass is sold out");
  // A mode that isn't listed here gives no end date. Rolling months run from the purchase, not
  // from the first booking.
  const ends: Record<string, string | null> = {
    fixed: type.valid_until,
    rolling: monthsAfter(world.now(), type.rolling_months ?? 0),
  };
  // Credits, price, currency and end date are written to the sold pass, so later changes to the
  // type leave what this buyer paid for alone.
  return soldPasses(world).create({
    brandId: type.brandId,
    passTypeId: type.id,
    buyer,
    credits: type.credits_per_pass,
    price: Number(type.price),
    currency: type.currency,
    validUntil: ends[type.validity_mode] ?? null,
    purchasedAt: world.now().toISOString(),
  });
}

function cheapestOnSale(world: World, event: EventRow) {
  // An event for invited people is ruled out only here, where the ticket is picked automatically;
  // one chosen by hand doesn't come this way.
  if (event.flagInvitationsOnly || !isOnSale(world, event)) return undefined;
  return typesOnOffer(world, event)
    .filter((type) => type.kind === "ticket" && sellableOf(world, type) > 0)
    .toSorted((one, other) => one.faceValue - other.faceValue)[0];
}

export const isBookable = (world: World, event: EventRow): boolean =>
  event.status === "published" && !isCancelled(event) && !hasEnded(world, event);

/** Spends a credit, and moves its share of what is left on the pass to the event. */
export function bookWithPass(world: World, pass: SoldPassRow, eventId: string | undefined): void {
  const type = passTypes(world).find(pass.passTypeId)!;
  const { booked, status, unallocated } = usageOf(world, pass);
  const covered = coveredEvents(world, type).find(({ event }) => event.id === eventId);
  // The refusals down to the missing ticket come before anything is written, so a refused booking
  // leaves neither an order nor a spent credit.
  if (status !== "active") throw new Refusal(422, "This pass is used up or has expired");
  if (!covered || !isBookable(world, covered.event)) throw new Refusal(422, "This event can't be booked");
  if (booked.some((row) => row.eventId === eventId)) throw new Refusal(422, "You have booked this event already");
  const { event, ticketTypeId } = covered;
  // A ticket chosen for the event comes first. Without one the cheapest on sale is taken, or none
  // under "mapped_only", which ends in the refusal below.
  const isAutomatic = !ticketTypeId && type.default_ticket_type_strategy !== "mapped_only";
  const ticket = isAutomatic ? cheapestOnSale(world, event) : ticketTypes(world).find(ticketTypeId ?? "");
  if (!ticket) throw new Refusal(422, "This event has no ticket for the pass");
  // Rounds down and leaves the rest on the pass, so the last credit takes all that remains. A pass
  // of 5001 with 2 credits moves 2500 first, then 2501 / 1 = 2501, and no unit is lost.
  const amount = Math.floor(unallocated / (pass.credits - booked.length));
  // The order is in the event's currency, while the redemption below keeps the amount in that of
  // the pass, from which the shares are worked out.
  const line = { typeId: ticket.id, quantity: 1, price: convert(amount, pass.currency, mainCurrencyOf(event)), fee: 0 };
  const order = placeOrder(world, event, {
    buyer: pass.buyer,
    status: firstStatusOf(event, [ticket]),
    paymentMethod: "Event pass",
    tickets: [line],
  });
  const { brandId, passTypeId, id: passId } = pass;
  // Comes after the order because it needs its id. Its event id is what turns down a second
  // booking of the same event.
  redemptions(world).create({
    brandId,
    passTypeId,
    passId,
    eventId: event.id,
    orderId: order.id,
    amount,
    redeemedAt: world.now().toISOString(),
  });
}
