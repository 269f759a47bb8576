// The only ways in which the ledger changes. Each is carried out whole or refused whole; rights are the route's to check.
import { shiftClock } from "../../src/kernel/format/wall-clock.ts";
import { groupBy } from "../../src/kit/values/group-by.ts";
import { Refusal } from "../answers.ts";
import { eventDayAt, eventDayOf } from "../artists/programme.ts";
import { notifyWebhooks } from "../brands/webhook-deliveries.ts";
import { nameOf } from "../names.ts";
import { sendMessage } from "../outside/messages.ts";
import { clockAt, readApiTime } from "../events/event-rules.ts";
import { isCount } from "../tickets/checks.ts";
import {
  addOnOf,
  addOnStockOf,
  buyableOf,
  isCancelled,
  isDayUnknown,
  soldNameOf,
  ticketTypeOf,
  ticketTypes,
  type TicketTypeRow,
} from "../tickets/inventory.ts";
import { creditNewsOf } from "../tickets/passes/sold-passes.ts";
import { ownStartOf, seasonEvents } from "../tickets/seating/charts.ts";
import { firstSeats, hasNights, seatingOf } from "../tickets/seating/seats.ts";
import { whenAndWhere } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { customerFor } from "./customers.ts";
import { enterEnd, enterItems, enterOrder, enterRefund, enterStatus, type Line, type PricedLine } from "./entries.ts";
import {
  isByEventPass,
  isGood,
  isHeldByOrganiser,
  isItem,
  isLive,
  itemsOf,
  partsOf,
  priceOf,
  returnableOf,
  ticketCountOf,
  toMoneyText,
  venueTimeOf,
  type Part,
} from "./figures.ts";
import { findItem, findOrder, openSales, salesOf } from "./ledger.ts";
import type { Item, Order, OrderDetails, Person, Refund, Scan, ScanRefusal } from "./records.ts";

export interface OrderDraft extends Partial<OrderDetails> {
  buyer: Person;
  /** A line without a price costs what its type does. */
  tickets: Line[];
  addOns?: Line[];
}

interface Options {
  /** Sells what isn't there. */
  overridesStock?: boolean;
  /** Mails no tickets, for an order that is still to be paid. */
  withholdsTickets?: boolean;
}

type Wanted = Pick<OrderDraft, "tickets" | "addOns">;

function checkStock(world: World, event: EventRow, wanted: Wanted[], { overridesStock }: Options): void {
  const taken = new Map<string, number>();
  function take(key: string, name: string, quantity: number, left: number): void {
    if (!isCount(quantity, 1)) throw new Refusal(422, "A quantity must be a whole number of 1 or more");
    taken.set(key, (taken.get(key) ?? 0) + quantity);
    if (!overridesStock && taken.get(key)! > left)
      throw new Refusal(422, `Only ${left} of ${name} left`, { code: "out_of_stock" });
  }
  for (const { typeId, quantity, holdId } of wanted.flatMap(({ tickets }) => tickets)) {
    const type = ticketTypeOf(world, event, typeId);
    take(`type ${typeId} ${holdId}`, type.displayName, quantity, buyableOf(world, type, holdId));
  }
  for (const { typeId, quantity } of wanted.flatMap(({ addOns = [] }) => addOns)) {
    const addOn = addOnOf(world, event, typeId);
    take(`add-on ${typeId}`, addOn.name, quantity, addOnStockOf(world, addOn) ?? Infinity);
  }
}

/** Tickets of a seated type that come without a seat get the first free ones, unless they wait for their night. */
function withSeats<Each extends Wanted>(world: World, event: EventRow, wanted: Each[], options: Options): Each[] {
  if (options.overridesStock) return wanted;
  const seat = firstSeats(world, event);
  return wanted.map((each) => ({ ...each, tickets: seat(each.tickets) }));
}

function enterLines(world: World, event: EventRow, order: Order, { tickets, addOns = [] }: Wanted): void {
  const enter = (kind: "tickets" | "addOns", line: Line, listPrice: number) =>
    enterItems(event, order, kind, { ...line, price: line.price ?? (order.channel === "guest" ? 0 : listPrice) });
  for (const line of tickets) enter("tickets", line, priceOf(ticketTypeOf(world, event, line.typeId), order.currency));
  for (const line of addOns) enter("addOns", line, priceOf(addOnOf(world, event, line.typeId), order.currency));
}

function placeOrders(world: World, event: EventRow, drafts: OrderDraft[], options: Options): Order[] {
  if (!drafts.length || drafts.some(({ tickets, addOns }) => !tickets.length && !addOns?.length))
    throw new Refusal(422, "Choose at least one ticket");
  if (isCancelled(event))
    throw new Refusal(422, "This event is cancelled, so it has no more tickets", { code: "event_cancelled" });
  checkStock(world, event, drafts, options);
  const seated = withSeats(world, event, drafts, options);
  const { orders } = openSales(world, event.id);
  event.hasSales = true;
  return seated.map(({ buyer, tickets, addOns, ...details }) => {
    const placedAt = world.now().getTime();
    const order = enterOrder(orders, event, customerFor(world, buyer), { ...details, billing: buyer, placedAt });
    enterLines(world, event, order, { tickets, addOns });
    if (!options.withholdsTickets) sendTickets(world, order);
    tellWebhooks(world, order);
    return order;
  });
}

function tellWebhooks(world: World, order: Order): void {
  const { id, status, billing } = order;
  notifyWebhooks(world, eventOfOrder(world, order), "orders", { order: { id, status, billing } });
}

/** Also mails the tickets, and makes the buyer a customer. */
export const placeOrder = (world: World, event: EventRow, draft: OrderDraft, options: Options = {}): Order =>
  placeOrders(world, event, [draft], options)[0]!;

/** One free order for each guest. */
export function issueGuestTickets(world: World, event: EventRow, guests: OrderDraft[], options: Options = {}): Order[] {
  const drafts = guests.map((guest): OrderDraft => ({ ...guest, channel: "guest", paymentMethod: "Guest ticket" }));
  return placeOrders(world, event, drafts, options);
}

/** An order's tickets as their buyer reads them. */
export const ticketLinesOf = (world: World, order: Order): string[] =>
  order.tickets.filter(isLive).map((ticket) => {
    const { id, typeId, seatName } = ticket;
    const when = !isDayUnknown(eventOfOrder(world, order)) && whenAndWhere(ownStartOf(world, ticket));
    const name = [soldNameOf(ticketTypes(world).find(typeId)), when].filter(Boolean).join(", ");
    return seatName ? `${name} (${seatName}): ${id}` : `${name}: ${id}`;
  });

/**
 * Everybody gets the tickets that are theirs by now. An address that is named gets those of its holders, also where only
 * one of them was corrected, and all of them where it holds none.
 */
export function sendTickets(world: World, order: Order, to?: string): void {
  const buyer = (order.giftTo ?? order.billing).email;
  const byHolder = groupBy(order.tickets.filter(isLive), ({ holder }) => holder.email || buyer);
  if (to) {
    const names = byHolder.flatMap(([email, own]) => (email === to ? own.map(({ holder }) => nameOf(holder)) : []));
    const tickets = order.tickets.filter(({ holder }) => !names.length || names.includes(nameOf(holder)));
    return mailTickets(world, { ...order, tickets }, to);
  }
  if (!byHolder.length) return mailTickets(world, order, buyer);
  for (const [email, tickets] of byHolder) mailTickets(world, { ...order, tickets }, email);
}

/** Of an order that is still to be paid or approved, only word that it has come: its tickets let nobody in yet. */
function mailTickets(world: World, order: Order, to: string): void {
  const { confirmationEmailText: html, confirmationEmailReplyTo: replyTo } = eventOfOrder(world, order);
  const name = distinctNameOf(world, order);
  if (itemsOf(order).some(({ status }) => status === "pending")) {
    const text = `We have your order ${order.id}. Your tickets follow once it is confirmed.`;
    return void sendMessage(world, { to, replyTo, subject: `Your order for ${name}`, text });
  }
  const text = [`Order ${order.id}`, ...ticketLinesOf(world, order)].join("\n");
  sendMessage(world, { to, replyTo, subject: `Your tickets for ${name}`, text, html });
}

const eventOfOrder = (world: World, order: Order): EventRow => world.events.find(order.eventId)!;

/** An order's event, with its day where others have its name too, such as a play's evenings. Time slots have many days. */
function distinctNameOf(world: World, order: Order): string {
  const event = eventOfOrder(world, order);
  const namesakes = world.events.all(({ displayName }) => displayName === event.displayName);
  const isDated = namesakes.length > 1 && !isDayUnknown(event) && !event.flagTimeSlotsEnabled;
  return isDated ? `${event.displayName}, ${whenAndWhere(event.startDate)}` : event.displayName;
}

/** Adds tickets or add-ons to an order. */
export function addToOrder(world: World, order: Order, wanted: Partial<Wanted>, options: Options = {}): void {
  const [event, lines] = [eventOfOrder(world, order), { tickets: [], ...wanted }];
  liveItemsOf(order);
  checkStock(world, event, [lines], options);
  const [seated] = withSeats(world, event, [lines], options);
  openSales(world, event.id);
  enterLines(world, event, order, seated!);
}

/** Makes an unpaid order hold just these lines, for this buyer. Its items stay as far as they go, at the new prices. */
export function reviseOrder(
  world: World,
  order: Order,
  wanted: Record<"tickets" | "addOns", PricedLine[]>,
  buyer?: Person,
): void {
  const spare = new Set(liveItemsOf(order));
  const prices = new Map<Item, number>();
  const missing = (kind: keyof typeof wanted) =>
    wanted[kind].flatMap((line) => {
      const kept = order[kind].filter((item) => spare.has(item) && item.typeId === line.typeId).slice(0, line.quantity);
      for (const item of kept) if (spare.delete(item)) prices.set(item, line.price);
      return kept.length < line.quantity ? [{ ...line, quantity: line.quantity - kept.length }] : [];
    });
  addToOrder(world, order, { tickets: missing("tickets"), addOns: missing("addOns") });
  for (const [item, price] of prices) item.price = price;
  enterEnd(order, [...spare], "Cancelled");
  if (!buyer) return;
  for (const item of itemsOf(order)) {
    const [{ holder }, { billing }] = [item, order];
    // A ticket that was made out to somebody else stays theirs.
    if (holder.email !== billing.email) continue;
    item.holder = nameOf(holder) === nameOf(billing) ? buyer : { ...holder, email: buyer.email };
  }
  Object.assign(order, { customerId: customerFor(world, buyer).id, billing: buyer });
}

/** Its items follow a new status: "Paid" approves an order. */
export function changeOrder(world: World, order: Order, values: Partial<OrderDetails & Pick<Order, "billing">>): void {
  if (values.status) {
    liveItemsOf(order);
    enterStatus(order, values.status);
  }
  Object.assign(order, values);
  openSales(world, order.eventId);
  tellWebhooks(world, order);
}

/** A question in other words keeps its answers: those of the orders, or of their tickets. It never takes another's place. */
export function renameQuestion(
  world: World,
  { eventId, parentType, label: from }: { eventId: string; parentType: string; label: string },
  to: string,
): void {
  const { orders } = salesOf(world, eventId);
  for (const answered of parentType === "order" ? orders : orders.flatMap(({ tickets }) => tickets)) {
    const { [from]: answer, ...others } = answered.answers ?? {};
    if (answer && !others[to]) answered.answers = { ...others, [to]: answer };
  }
}

type TicketChange = Partial<Pick<Item, "typeId" | "holder" | "seatName" | "seatDayId" | "tags" | "note" | "attendees">>;

/** The seats of tickets that move to another type. One on the map is kept only if it is sold as that type too. */
function seatsAsOf(world: World, event: EventRow, typeId: string, tickets: Item[], options: Options) {
  const seatings = new Map(tickets.map(({ seatDayId }) => [seatDayId, seatingOf(world, event, seatDayId)]));
  const mayWait = hasNights(world, event);
  return tickets.map(({ seatName, seatDayId }) => {
    if (!seatName && mayWait) return undefined;
    const { seats, fits, seat } = seatings.get(seatDayId)!;
    const place = seats.find(({ name }) => name === seatName);
    const line = { typeId, quantity: 1, seatName: !place || fits(place, typeId) ? seatName : undefined };
    return (options.overridesStock ? line : seat([line])[0]!).seatName;
  });
}

/** Changes tickets of one order. In another type they take its stock and seats, and keep their price. */
export function changeTickets(world: World, tickets: Item[], values: TicketChange, options: Options = {}): void {
  const order = findOrder(world, tickets[0]?.orderId);
  if (!order) return;
  const { typeId } = values;
  const moved = tickets.filter((ticket) => typeId && ticket.typeId !== typeId);
  const [event, live] = [eventOfOrder(world, order), moved.filter(isLive)];
  checkStock(world, event, [{ tickets: live.map(() => ({ typeId: typeId!, quantity: 1 })) }], options);
  const wished = live.map((ticket) => ({ ...ticket, ...values }));
  const seatNames = live.length ? seatsAsOf(world, event, typeId!, wished, options) : [];
  openSales(world, order.eventId);
  for (const ticket of moved) ticket.holdId = undefined;
  for (const ticket of tickets) Object.assign(ticket, values);
  for (const [place, ticket] of live.entries()) ticket.seatName = seatNames[place];
}

function openAmong<Each extends Part>(parts: Each[], isOpen: (part: Each) => boolean): Each[] {
  const open = parts.filter(isOpen);
  if (!open.length) throw new Refusal(422, "This has been cancelled, refunded or sold on already");
  return open;
}

const liveItemsOf = (order: Order, items = itemsOf(order)): Item[] => openAmong(items, isLive);

/** What somebody who has lost a ticket can still come with, also of another order, or else stays at home for nothing. */
function stillGoodFor(world: World, order: Order, email: string): string[] {
  if (isCancelled(eventOfOrder(world, order))) return [];
  const all = salesOf(world, order.eventId).orders.flatMap((each) => each.tickets);
  const tickets = all.filter((ticket) => isGood(ticket) && ticket.holder.email === email);
  const lines = ticketLinesOf(world, { ...order, tickets });
  return lines.length ? ["Still valid:", ...lines] : [];
}

interface EndNews {
  news?: string;
  /** None of their other tickets is good for anything either. */
  isEventOff?: boolean;
}

/** Whoever holds these by now would else come to a closed door. */
function tellOfEnd(world: World, order: Order, people: Person[], { news, isEventOff }: EndNews = {}): void {
  const name = distinctNameOf(world, order);
  const hasCreditBack = !news && isByEventPass(order) && !ticketCountOf(order);
  for (const to of new Set(people.map(({ email }) => email))) {
    const rest = isEventOff ? [] : stillGoodFor(world, order, to);
    const subject = `${rest.length ? "Some of your" : "Your"} tickets for ${name} are cancelled`;
    const credit = hasCreditBack && to === order.billing.email ? ` ${creditNewsOf(world, order)}` : "";
    const text = [`Order ${order.id}: ${news || `They let nobody in any more.${credit}`}`, ...rest].join("\n");
    if (to) sendMessage(world, { to, subject, text });
  }
}

/** Voids an order, or some of its items, with no refund on record: they return to stock and earn nothing. */
export function cancelOrder(world: World, order: Order, { items, ...news }: { items?: Item[] } & EndNews = {}): void {
  const ended = liveItemsOf(order, items);
  enterEnd(order, ended, "Cancelled");
  tellOfEnd(world, order, [order.billing, ...ended.map(({ holder }) => holder)], news);
  openSales(world, order.eventId);
  tellWebhooks(world, order);
}

/**
 * Pays back an order or some parts of it, and tells the buyer. Its items return to stock; with a smaller `amount` they
 * stay good. What was cancelled without a refund can still be paid back.
 */
export function refundOrder(
  world: World,
  order: Order,
  {
    parts = partsOf(order),
    isDeposit,
    ...details
  }: { parts?: Part[]; isDeposit?: boolean } & Partial<Pick<Refund, "amount" | "userId" | "reason">> = {},
): Refund {
  if (isByEventPass(order))
    throw new Refusal(422, "This was booked with an event pass. Cancel it to return the credit");
  const open = openAmong(parts, (part) => (isItem(part) && isLive(part)) || returnableOf(order, [part]) > 0);
  if (details.amount !== undefined && (!isCount(details.amount, 1) || details.amount > returnableOf(order, open)))
    throw new Refusal(422, "A refund must be more than nothing, and no more than was paid");
  openSales(world, order.eventId);
  const live = open.filter(isItem).filter(isLive);
  const refund = enterRefund(order, open, { ...details, at: world.now().getTime() }, isDeposit);
  const { email } = order.billing;
  const ended = live.filter((item) => !isLive(item));
  const money = `${toMoneyText(refund.amount, order.currency)} of order ${order.id}`;
  const text = isHeldByOrganiser(order) ? `The organiser pays back ${money}.` : `We have paid back ${money}.`;
  // What was free goes back without a word about money.
  if (refund.amount)
    sendMessage(world, {
      to: email,
      subject: `Your refund for ${distinctNameOf(world, order)}`,
      text: [text, ...(ended.length ? stillGoodFor(world, order, email) : [])].join("\n"),
    });
  const untold = ended.map(({ holder }) => holder).filter((holder) => !refund.amount || holder.email !== email);
  tellOfEnd(world, order, untold);
  tellWebhooks(world, order);
  return refund;
}

/** What tells one such period from the next, by the venue's clock. A day goes on until its night is over. */
function scanPeriodOf(world: World, event: EventRow, period: string, at: number): string {
  if (period === "day") return eventDayAt(world, event, at);
  return period === "hour" ? venueTimeOf(event, at).slice(0, "YYYY-MM-DD HH".length) : "";
}

type DoorTimes = Partial<Pick<TicketTypeRow, "checkInStart" | "checkInEnd">>;

/** Times that were set for dates that the event has since left count no more. */
const timesOf = ({ startDate = "", endDate }: EventRow, times: DoorTimes = {}): DoorTimes =>
  (times.checkInEnd || "9999") < startDate || (times.checkInStart || "") > (endDate || "9999") ? {} : times;

/** The night that its seat is for, or its type's own door times. */
function ownTimesOf(world: World, event: EventRow, { typeId, seatDayId }: Item): DoorTimes {
  const night = seasonEvents(world).find(seatDayId)?.eventStartsAt;
  return timesOf(event, night ? { checkInStart: night, checkInEnd: night } : ticketTypes(world).find(typeId));
}

/** Its seat is for another night, or its type has door times of its own on other days than this one. */
export function isForAnotherDay(world: World, event: EventRow, item: Item): boolean {
  const { checkInStart, checkInEnd } = ownTimesOf(world, event, item);
  const today = eventDayAt(world, event);
  const dayOf = (time?: string | null) => (time ? eventDayOf(world, event.id, time) : today);
  return today < dayOf(checkInStart) || dayOf(checkInEnd) < today;
}

export const isAfterLastEntry = (world: World, event: EventRow, type?: TicketTypeRow): boolean =>
  clockAt(event, world.now()) > (timesOf(event, type).checkInEnd || timesOf(event, event).checkInEnd || "9999");

function refusalOf(world: World, event: EventRow, item: Item | undefined): ScanRefusal | undefined {
  if (!item) return "unknown_ticket";
  if (findOrder(world, item.orderId)?.eventId !== event.id) return "wrong_event";
  const type = ticketTypes(world).find(item.typeId);
  if (!isGood(item) || isForAnotherDay(world, event, item) || isAfterLastEntry(world, event, type)) return "not_valid";
  if (item.status === "valid") return undefined;
  const ofEvent = event.eventRules?.ticket_scan_rules ?? [];
  // Those at a table come one by one.
  const usual = (ofEvent.length ? ofEvent : [{ period: "", quantity: 1 }]).map(({ period, quantity }) => ({
    period,
    quantity: quantity * (type?.maxGuests ?? 1),
  }));
  const rules = type?.ticketScanRules?.length ? type.ticketScanRules : usual;
  const entries = salesOf(world, event.id).scans.filter((one) => one.code === item.id && !one.refusal);
  const isUsedUp = rules.some(({ period, quantity }) => {
    const periodOf = (at: number) => scanPeriodOf(world, event, period, at);
    return entries.filter(({ at }) => periodOf(at) === periodOf(+world.now())).length >= quantity;
  });
  return isUsedUp ? "already_checked_in" : undefined;
}

export const mayEnter = (world: World, ticket: Item): boolean =>
  !refusalOf(world, eventOfOrder(world, findOrder(world, ticket.orderId)!), ticket);

/** Whether the ticket's price is a deposit, and its holder has come in time to get it back. */
function isDepositDue(world: World, event: EventRow, item: Item): boolean {
  const type = ticketTypes(world).find(item.typeId);
  const [mode, minutes, time] = event.flagFundlarkEnabled
    ? [event.fundlarkDeadlineMode, event.fundlarkDeadlineOffsetMinutes, event.fundlarkDeadline]
    : [
        type?.flagRefundedUponCheckInDeadlineMode,
        type?.flagRefundedUponCheckInDeadlineOffsetMinutes,
        type?.flagRefundedUponCheckInDeadline,
      ];
  // A time slot, or a later day of the event, begins after the event.
  const start = [event.startDate ?? "", ownTimesOf(world, event, item).checkInStart ?? ""].toSorted()[1]!;
  const deadline = readApiTime(time);
  const deadlines: Record<string, string | null | undefined> = {
    after_start: shiftClock(start, { minutes: Number(minutes) }),
    before_end: shiftClock(event.endDate ?? "", { minutes: -Number(minutes) }),
    specific_time: timesOf(event, { checkInStart: deadline, checkInEnd: deadline }).checkInEnd,
  };
  const isDeposit = event.flagFundlarkEnabled || type?.flagRefundedUponCheckIn;
  return !!isDeposit && clockAt(event, world.now()) <= (deadlines[mode ?? ""] || "9999");
}

/** Keeps the scan, whether it lets the holder in or is refused. */
export function scanTicket(world: World, event: EventRow, read: Pick<Scan, "code" | "staff" | "zone">): Scan {
  const item = findItem(world, read.code);
  const scan = { ...read, at: world.now().getTime(), refusal: refusalOf(world, event, item) };
  salesOf(world, event.id).scans.push(scan);
  if (item && !scan.refusal) {
    Object.assign(item, { status: "checked in", checkIn: item.checkIn ?? scan });
    const order = findOrder(world, item.orderId)!;
    if (returnableOf(order, [item]) > 0 && isDepositDue(world, event, item))
      refundOrder(world, order, { parts: [item], isDeposit: true, reason: "Deposit returned on check-in" });
  }
  return scan;
}

/** As if it hadn't been let in the last time. Earlier days, and others at its table, stay checked in. */
export function unscanTicket(world: World, ticket: Item): void {
  if (ticket.status !== "checked in") throw new Refusal(422, "This ticket isn't checked in");
  const sales = salesOf(world, findOrder(world, ticket.orderId)!.eventId);
  const entries = sales.scans.filter(({ code, refusal }) => code === ticket.id && !refusal);
  const last = entries.pop();
  sales.scans = sales.scans.filter((scan) => scan !== last);
  if (!entries.length) Object.assign(ticket, { status: "valid", checkIn: undefined });
}
