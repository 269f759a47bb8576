// The ledger's orders as the API writes them.
import { announcedStartOf, announcedVenueOf, hasEnded } from "../events/event-day.ts";
import { clockAt } from "../events/event-rules.ts";
import { DAY } from "../clock.ts";
import { nameOf } from "../names.ts";
import { customers } from "../sales/customers.ts";
import {
  depositOf,
  depositPercentOf,
  isLive,
  isTable,
  itemsOf,
  owedOf,
  paidForOf,
  paidOf,
  revenueOf,
  ticketCountOf,
  toDecimal,
  toldAbout,
} from "../sales/figures.ts";
import { findOrder, ordersOfBrand, salesOf } from "../sales/ledger.ts";
import { promotions } from "../marketing/promotions.ts";
import { groupBy } from "../rows.ts";
import type { Answers, Item, Order, Person } from "../sales/records.ts";
import { addOnGroups, addOns, isCancelled, soldNameOf, ticketTypes } from "../tickets/inventory.ts";
import { ownStartOf, seasonEvents } from "../tickets/seating/charts.ts";
import { toApiTime } from "../times.ts";
import type { EventRow, World } from "../world.ts";

/** Until when the hold on the buyer's card lasts, of an order that awaits proof of identity. */
export const holdEndOf = ({ placedAt }: Order): number => placedAt + 7 * DAY;

export const typeNameOf = (world: World, ticket: Item): string => soldNameOf(ticketTypes(world).find(ticket.typeId));

/** With its night or hour: somebody may have several, each for another one. */
export const ticketNameOf = (world: World, ticket: Item): string =>
  [typeNameOf(world, ticket), ownStartOf(world, ticket)?.slice(0, 16)].filter(Boolean).join(", ");

/**
 * When its holder is expected, by the venue's clock; undefined while no day is known, as for a time slot that the event
 * has moved away from. A type whose doors open only after the event's start is for a later night or performance.
 */
export function startOf(world: World, event: EventRow, ticket: Pick<Item, "typeId" | "seatDayId">): string | undefined {
  const start = announcedStartOf(event);
  const own = ownStartOf(world, ticket);
  if (!start || (own && own.slice(0, 10) < start.slice(0, 10))) return undefined;
  const doors = ticketTypes(world).find(ticket.typeId)?.checkInStart ?? "";
  return own || (doors > start ? doors : start);
}

/** What a ticket has on it of its start. Some types leave it out. */
export const printedStartOf = (world: World, event: EventRow, ticket: Item): string =>
  (!ticketTypes(world).find(ticket.typeId)?.flagHideDate && startOf(world, event, ticket)?.slice(0, 16)) || "";

/** A ticket type's own place, such as the pub next door. While the event's is secret, so is this. */
function ownVenueOf(world: World, event: EventRow, { typeId }: Item): EventRow["venue"] {
  const { venueName, city } = ticketTypes(world).find(typeId) ?? {};
  if (!venueName || !announcedVenueOf(world, event).displayName) return undefined;
  return { displayName: venueName, city: city ?? undefined };
}

/** Where its holder is expected, as far as buyers may know. */
export const venueOf = (world: World, event: EventRow, ticket: Item) =>
  ownVenueOf(world, event, ticket) ?? announcedVenueOf(world, event);

/**
 * Says when somebody with tickets is expected next, or was last, and where, if not at the event's venue. Without any
 * tickets, that is when the event begins. What concerns only some types leaves out when their holders come with others.
 */
export function expectedAt(world: World, event: EventRow, typeIds?: string[]) {
  const now = clockAt(event, world.now());
  const visits = salesOf(world, event.id).orders.flatMap((order) =>
    order.tickets.flatMap((ticket) => {
      if (!isLive(ticket) || (typeIds && !typeIds.includes(ticket.typeId))) return [];
      const visit = { start: startOf(world, event, ticket) ?? "", venue: ownVenueOf(world, event, ticket) };
      return toldAbout(ticket, order).map(({ email }) => ({ ...visit, address: email.toLowerCase() }));
    }),
  );
  const byAddress = groupBy(visits, ({ address }) => address);
  return (email: string): { start?: string; venue?: EventRow["venue"] } => {
    const own = byAddress
      .get(email.toLowerCase())
      ?.toSorted((one, other) => one.start.localeCompare(other.start) || Number(!!one.venue) - Number(!!other.venue));
    const next = own?.find(({ start }) => start >= now) ?? own?.at(-1);
    return { start: next ? next.start || undefined : announcedStartOf(event), venue: next?.venue };
  };
}

export const addOnNameOf = (world: World, item: Item): string => addOns(world).find(item.typeId)?.name ?? "";

export const promotionNameOf = (world: World, order: Order) => promotions(world).find(order.promotionId)?.name;

/** Once an event is over its money has gone to the organiser, and a refund takes a code. */
export const needsRefundCode = (world: World, event: EventRow): boolean =>
  !!event.flagFundsRemitted || hasEnded(world, event);

/** At how many of the brand's events each buyer of these orders has tickets, this one included. */
export function visitCountsOf(world: World, event: EventRow, orders: Order[]): (customerId: string) => number {
  const events = new Map(orders.map(({ customerId }) => [customerId, new Set<string>()]));
  for (const order of ordersOfBrand(world, event.ownerId))
    if (order.eventId === event.id || ticketCountOf(order)) events.get(order.customerId)?.add(order.eventId);
  return (customerId) => events.get(customerId)?.size ?? 0;
}

/** An item that left the order before the rest was paid has cost its buyer nothing. */
const costOf = (order: Order, { price, discount, isUnpaid }: Item): string =>
  toDecimal(isUnpaid && paidOf(order) ? 0 : price - discount, order.currency);

export function toTicket(world: World, order: Order, ticket: Item) {
  const type = ticketTypes(world).find(ticket.typeId);
  return {
    ...ticket.holder,
    id: ticket.id,
    ticketHash: ticket.id,
    ticketType: type?.displayName,
    ticketTypeID: ticket.typeId,
    cost: costOf(order, ticket),
    paid: toDecimal(paidForOf(order, ticket), order.currency),
    refunded: toDecimal(ticket.refunded, order.currency),
    status: ticket.status,
    seatName: ticket.seatName,
    seatMapName: seasonEvents(world).find(ticket.seatDayId)?.name,
    tags: ticket.tags,
    notes: ticket.note,
  };
}

function toAddOn(world: World, order: Order, item: Item) {
  const seller = findOrder(world, order.resoldFromOrderId);
  return {
    id: item.id,
    name: addOnNameOf(world, item),
    groupName: addOnGroups(world).find(addOns(world).find(item.typeId)?.addOnGroupId)?.name,
    status: item.status,
    price: costOf(order, item),
    paid: toDecimal(paidForOf(order, item), order.currency),
    refunded: toDecimal(item.refunded, order.currency),
    resoldFromOrderId: seller?.id,
    resellerName: seller?.billing.firstName,
    resellerSurname: seller?.billing.lastName,
  };
}

/** Guests go with their tables. */
function guestCountOf({ guestCount, tickets }: Order): number | undefined {
  const tables = tickets.filter(isTable);
  return guestCount && (guestCount * tables.filter(isLive).length) / tables.length;
}

export function toListItem(world: World, event: EventRow, order: Order, eventsAttended: number) {
  const { id, status, billing, currency } = order;
  const [buyer, referrer, promoter] = [order.customerId, order.referrerId, order.promoterId].map((customerId) =>
    customers(world).find(customerId),
  );
  const gift = order.giftTo && { ticketQuantity: order.tickets.length };
  return {
    order: {
      id,
      status,
      orderDateTime: toApiTime(order.placedAt),
      billingFirstName: billing.firstName,
      billingLastName: billing.lastName,
      billingEmail: billing.email,
      accountEmail: buyer?.email,
      customerId: order.customerId,
      isReturningCustomer: eventsAttended > 1,
      eventsAttended,
      totalCost: toDecimal(revenueOf(order), currency),
      amountPaid: toDecimal(paidOf(order), currency),
      currency,
      paymentMethodDisplayType: order.paymentMethod,
      compOrder: order.channel === "guest",
      isOxxoPayment: status === "Pending For Oxxo" ? "1" : "0",
      disputeStatus: order.dispute,
      searchOrderNotes: order.notes.map(({ text }) => text),
      discountCode: order.promoCode,
      promotion: promotionNameOf(world, order),
      referrerId: referrer?.id,
      referrerFirstName: referrer?.firstName,
      referrerLastName: referrer?.lastName,
      referrerEmail: referrer?.email,
      promoterFirstName: promoter?.firstName,
      promoterLastName: promoter?.lastName,
      promoterEmail: promoter?.email,
      ...(itemsOf(order).some((item) => depositPercentOf(order, item) !== undefined) && {
        currentDeposit: toDecimal(depositOf(order), currency),
        pendingToPay: toDecimal(isCancelled(event) ? 0 : owedOf(order), currency),
      }),
      guestCount: guestCountOf(order),
      gift,
      disableResale: !!order.isResaleDisabled,
      refundOrderHash: needsRefundCode(world, event) ? id : undefined,
      holdExpiresAt: status === "Need Id Verification" ? toApiTime(holdEndOf(order)) : undefined,
    },
    tickets: order.tickets.map((ticket) => toTicket(world, order, ticket)),
    addOns: order.addOns.map((item) => toAddOn(world, order, item)),
    charges: order.charges.map(({ type, name, ...charge }) => ({
      id: type === "charge" ? charge.id : undefined,
      name,
      amount: toDecimal(charge.amount, currency),
      refunded: toDecimal(charge.refunded, currency),
    })),
    gift,
  };
}

const toDataCapture = (answers: Answers = {}) => Object.entries(answers).map(([name, value]) => ({ name, value }));

export function toDetail(world: World, event: EventRow, order: Order) {
  const { traffic, currency } = order;
  const buyer = customers(world).find(order.customerId);
  const authorOf = (userId?: string) => {
    const author = world.users.find(userId);
    return author && nameOf(author);
  };
  const partyOf = (person?: Person) => person && { name: nameOf(person), email: person.email };
  const otherSide = (other?: Order) =>
    other && { ...partyOf(other.billing), orderId: other.id, customerId: other.customerId };
  return {
    ...toListItem(world, event, order, visitCountsOf(world, event, [order])(order.customerId)),
    notes: order.notes.map(({ id, text, at, userId }) => ({
      id,
      note: text,
      createdAt: toApiTime(at),
      createdBy: authorOf(userId),
    })),
    tableAttendees: order.tickets
      .filter((table) => table.attendees && isLive(table))
      .map((table) => ({ tableName: typeNameOf(world, table), tableTypeID: table.typeId, attendees: table.attendees })),
    refunds: order.refunds.map(({ id, amount, at, reason, userId }) => ({
      id,
      reason,
      createdBy: authorOf(userId),
      amount: toDecimal(amount, currency),
      createdAt: toApiTime(at),
    })),
    dataCapture: toDataCapture(order.answers),
    ticketDataCapture: Object.fromEntries(order.tickets.map(({ id, answers }) => [id, toDataCapture(answers)])),
    phone: order.billing.phone,
    location: buyer?.place && `${buyer.place.city}, ${buyer.place.country}`,
    boughtFrom: otherSide(findOrder(world, order.resoldFromOrderId)),
    soldTo: otherSide(findOrder(world, order.resoldToOrderId)),
    giftedTo: partyOf(order.giftTo),
    traffic: { trafficSource: traffic?.source, utmMedium: traffic?.medium, utmCampaign: traffic?.campaign },
    device: { deviceType: traffic?.device, browser: traffic?.browser, operatingSystem: traffic?.system },
  };
}
