// A brand's event passes. A booking is an order in the ledger, and stands for as long as that order does.
import { Refusal } from "../../answers.ts";
import { hasEnded } from "../../events/event-day.ts";
import { eventsOfSeries } from "../../events/series.ts";
import { firstStatusOf, isOnSale, typesOnOffer } from "../../outside/shop.ts";
import { sum } from "../../rows.ts";
import { convert, isByEventPass, mainCurrencyOf, ticketCountOf } from "../../sales/figures.ts";
import { findOrder, salesOf } from "../../sales/ledger.ts";
import type { Order, Person } from "../../sales/records.ts";
import { placeOrder } from "../../sales/writes.ts";
import { table } from "../../table.ts";
import { toApiDay } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { isCancelled, ticketTypes } from "../inventory.ts";
import { sellableOf } from "../on-offer.ts";
import { monthsAfter } from "./holders.ts";

export interface PassTypeRow {
  id: string;
  brandId: string;
  name: string;
  description: string;
  credits_per_pass: number;
  price: number | "" | null;
  currency: string;
  max_inventory: number | "" | null;
  validity_mode: string;
  valid_until: string | null;
  rolling_months: number | null;
  series_id: string | null;
  default_ticket_type_strategy: string;
  eligible_events: { event_id: string; ticket_type_id: string | null }[];
  isArchived?: boolean;
}

interface SoldPassRow {
  id: string;
  brandId: string;
  passTypeId: string;
  buyer: Person;
  credits: number;
  price: number;
  currency: string;
  validUntil: string | null;
  purchasedAt: string;
}

interface RedemptionRow {
  id: string;
  brandId: string;
  passTypeId: string;
  passId: string;
  eventId: string;
  orderId: string;
  amount: number;
  redeemedAt: string;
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

const SEEDED = { brandId: "10", passTypeId: "1" };

/** Orders of the ledger that the seeded passes have booked. */
const seededOrders = (world: World) =>
  salesOf(world, "101")
    .orders.filter((order) => isByEventPass(order) && order.placedAt < world.startedAt.getTime())
    .map((order, place) => ({ id: String(place + 1), order, at: new Date(order.placedAt).toISOString() }));

export const soldPasses = table<SoldPassRow>((world) =>
  seededOrders(world).map(({ id, order, at }) => ({
    ...SEEDED,
    id,
    buyer: order.billing,
    credits: 3,
    price: 5400,
    currency: "GBP",
    validUntil: null,
    purchasedAt: at,
  })),
);

export const redemptions = table<RedemptionRow>((world) => {
  soldPasses(world);
  return seededOrders(world).map(({ id, order, at }) => ({
    ...SEEDED,
    id,
    passId: id,
    eventId: "101",
    orderId: order.id,
    amount: 1800,
    redeemedAt: at,
  }));
});

export function isStanding(world: World, { orderId }: RedemptionRow): boolean {
  const order = findOrder(world, orderId);
  return !!order && ticketCountOf(order) > 0;
}

const hasExpired = (world: World, { validUntil }: SoldPassRow): boolean =>
  !!validUntil && validUntil.slice(0, 10) < toApiDay(world.now());

/** Whether the credit that an order has cost is lost to its buyer, also once it is back. */
export function isCreditLost(world: World, { id }: Order): boolean {
  const [booking] = redemptions(world).all(({ orderId }) => orderId === id);
  const pass = soldPasses(world).find(booking?.passId);
  return !!pass && hasExpired(world, pass);
}

export function usageOf(world: World, pass: SoldPassRow) {
  const booked = redemptions(world).all((row) => row.passId === pass.id && isStanding(world, row));
  const status = booked.length >= pass.credits ? "exhausted" : hasExpired(world, pass) ? "expired" : "active";
  return { booked, status, unallocated: pass.price - sum(booked, ({ amount }) => amount) };
}

/** The events that were added by hand, and those that the series holds just now. A deleted ticket isn't chosen any more. */
export function coveredEvents(world: World, { series_id, eligible_events }: PassTypeRow) {
  const ofSeries = series_id ? eventsOfSeries(world, String(series_id)) : [];
  const ticketFor = ({ id }: EventRow) => eligible_events.find(({ event_id }) => event_id === id)?.ticket_type_id;
  const chosen = eligible_events.flatMap(({ event_id }) => world.events.find(event_id) ?? []);
  return [...new Set([...ofSeries, ...chosen])]
    .toSorted((one, other) => (one.startDate ?? "").localeCompare(other.startDate ?? ""))
    .map((event) => ({
      event,
      isOfSeries: ofSeries.includes(event),
      ticketTypeId: ticketTypes(world).find(ticketFor(event) ?? undefined)?.id ?? null,
    }));
}

export const isForSale = ({ price, isArchived }: PassTypeRow): boolean => typeof price === "number" && !isArchived;

export function sellPass(world: World, type: PassTypeRow, buyer: Person): SoldPassRow {
  const sold = soldPasses(world).all(({ passTypeId }) => passTypeId === type.id).length;
  if (!isForSale(type)) throw new Refusal(422, "This pass isn't on sale");
  if (typeof type.max_inventory === "number" && sold >= type.max_inventory)
    throw new Refusal(422, "This pass is sold out");
  const ends: Record<string, string | null> = {
    fixed: type.valid_until,
    rolling: monthsAfter(world.now(), type.rolling_months ?? 0),
  };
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
  if (status !== "active") throw new Refusal(422, "This pass is used up or has expired");
  if (!covered || !isBookable(world, covered.event)) throw new Refusal(422, "This event can't be booked");
  if (booked.some((row) => row.eventId === eventId)) throw new Refusal(422, "You have booked this event already");
  const { event, ticketTypeId } = covered;
  const isAutomatic = !ticketTypeId && type.default_ticket_type_strategy !== "mapped_only";
  const ticket = isAutomatic ? cheapestOnSale(world, event) : ticketTypes(world).find(ticketTypeId ?? "");
  if (!ticket) throw new Refusal(422, "This event has no ticket for the pass");
  const amount = Math.floor(unallocated / (pass.credits - booked.length));
  const line = { typeId: ticket.id, quantity: 1, price: convert(amount, pass.currency, mainCurrencyOf(event)), fee: 0 };
  const order = placeOrder(world, event, {
    buyer: pass.buyer,
    status: firstStatusOf(event, [ticket]),
    paymentMethod: "Event pass",
    tickets: [line],
  });
  const { brandId, passTypeId, id: passId } = pass;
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
