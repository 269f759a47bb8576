/*
 * Changes existing orders and their tickets: settling or cancelling, refunds, resale, new ticket
 * types, notes, holders and seats, and sending tickets again. Actions on a whole order go through
 * addAction, which finds the order under a right, runs the change under the request key, refreshes
 * the order's invoices and answers with its status. The callbacks hold the checks and leave the
 * writing to the functions of the sales module. Changes to one ticket start from ticketFor
 * instead.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import type { RefundRequest, TicketChange } from "../../src/orders/order-service.ts";
import { isValidEmail } from "../../src/kit/values/email-address.ts";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { callOffNewsOf, openInvoicesOf, refreshInvoicesOf, sendBulkInvoice } from "../banking/bulk-invoices.ts";
import { sendCode, sendMessage, spendCode } from "../outside/messages.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, userFor, type RightOn } from "../rights.ts";
import { isGood, isLive, itemsOf, partsOf, toMinor } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import type { Item, Order, OrderStatus } from "../sales/records.ts";
import { addToOrder, cancelOrder, changeOrder, changeTickets, refundOrder, sendTickets } from "../sales/writes.ts";
import { ticketTypeOf, ticketTypes } from "../tickets/inventory.ts";
import { hasNights, seatingOf } from "../tickets/seating/seats.ts";
import type { EventRow } from "../world.ts";
import { followPasses, lacksSignOff } from "./group-bookings.ts";
import { holdEndOf, needsRefundCode, toTicket } from "./order-forms.ts";
import { orderFor } from "./orders.ts";

const ORDER = "/api/event/:eventId/order/:orderId";
const TICKET = "/api/event/:eventId/ticket/:hash";

/**
 * Catches an order that has moved on since the caller last saw it. The message names the present
 * status, and the code lets a client tell this conflict from others.
 */
function expectStatus(order: Order, ...statuses: OrderStatus[]): void {
  if (!statuses.includes(order.status))
    throw new Refusal(409, `This order's status is "${order.status}" now`, { code: "wrong_status" });
}

/**
 * The part of a ticket's id before the first hyphen is the id of its order: "1001-2" is sought in
 * order "1001", where the whole id must then match. A ticket that is no longer live is refused, so
 * callers needn't test for it.
 */
function ticketFor(c: Context, right: RightOn<"event">) {
  const hash = c.req.param("hash") ?? "";
  const { event, order } = orderFor(c, right, hash.split("-")[0]);
  const ticket = order.tickets.find(({ id }) => id === hash);
  if (!ticket) throw new Refusal(404, "This ticket doesn't exist");
  if (!isLive(ticket)) throw new Refusal(422, "This ticket isn't valid any more");
  return { event, order, ticket };
}

export function addOrderChangeRoutes({ app, world }: Api): void {
  type Change<Sent> = (order: Order, sent: Partial<Sent>, asked: { c: Context; event: EventRow }) => unknown;

  // The right is checked before the body is read. A refusal inside change skips the refresh and
  // the answer. The refresh stands outside the keyed write, and the status is read last, so that
  // the answer reflects the change.
  function addAction<Sent = object>(name: string, right: RightOn<"event">, change: Change<Sent>): void {
    app.post(`${ORDER}/${name}`, async (c) => {
      const { event, order } = orderFor(c, right);
      const sent = await readAttributes<Partial<Sent>>(c);
      oncePerRequestKey(c, world, () => change(order, sent, { c, event }));
      refreshInvoicesOf(world, order);
      return c.json({ data: { id: order.id, status: order.status } });
    });
  }

  // The news is an argument, so it is worked out from the order as it stands before the
  // cancelling.
  const callOff = (order: Order) => cancelOrder(world, order, { news: callOffNewsOf(world, order) });

  // Each waiting status gets a pair of routes, one to accept the order and one to decline it, and
  // either works from that status alone.
  for (const [status, accept, decline] of [
    ["Pending", "mark-as-paid", "reject"],
    ["Need Id Verification", "id-verification/capture", "id-verification/cancel"],
  ] as const) {
    addAction(accept, "event.manage", (order) => {
      expectStatus(order, status);
      if (lacksSignOff(world, order)) throw new Refusal(422, "This group booking hasn't been signed off yet");
      // Only this status depends on a hold. A capture at the very millisecond the hold ends still
      // passes, and an expired order can still be declined.
      if (status === "Need Id Verification" && world.now().getTime() > holdEndOf(order))
        throw new Refusal(422, "The hold on the buyer's card has expired, so no payment can be taken");
      // An order paid by invoice is marked as paid to the organiser; other payment methods set the
      // flag to false. The tickets go out after this change, when the order counts as paid.
      changeOrder(world, order, { status: "Paid", isPaidToOrganiser: order.paymentMethod === "Invoice" });
      sendTickets(world, order);
    });
    addAction(decline, "event.manage", (order) => {
      expectStatus(order, status);
      callOff(order);
    });
  }

  addAction("id-verification/resend", "event.manage", (order) => {
    expectStatus(order, "Need Id Verification");
    const text = `Order ${order.id} is confirmed once you have verified your identity.`;
    sendMessage(world, { to: order.billing.email, subject: "Verify your identity", text });
  });

  addAction<{ email: string }>("resend", "event.orders", (order, { email = "" }) => {
    // The value is sent as "email" but its problem is reported as "resend_email", so a form must
    // look for it under that name.
    refuseFields({ resend_email: !isValidEmail(email) && "Enter a valid email address" });
    if (!itemsOf(order).some(isLive)) throw new Refusal(422, "This order has no ticket to send any more");
    sendTickets(world, order, email);
    // Its bill may have gone to a mistyped address, too.
    for (const invoice of openInvoicesOf(world, order)) sendBulkInvoice(world, invoice, email);
  });

  addAction("cancel", "event.refund", (order) => {
    // This is the one status refused here, unlike the decline routes, which demand a particular
    // one.
    if (order.status === "Sale in progress") throw new Refusal(422, "Somebody is buying these tickets right now");
    callOff(order);
  });

  addAction<RefundRequest>("refund", "event.refund", (order, { itemIds, amount, reason, authCode }, { c, event }) => {
    const user = userOf(c, world);
    // A cancelled order is still accepted, so cancelling first doesn't rule out a refund.
    expectStatus(order, "Paid", "For sale", "Payment plan", "Cancelled");
    const { flagPostponed, postponedRefundPolicy: policy = "disabled" } = event;
    // A cancelled event overrides its own ban on refunds, and so does a postponed one unless its
    // policy is "disabled". A postponed event without a policy counts as "disabled", so its ban
    // stands.
    const isPromised = event.flagCancelled || (flagPostponed && policy !== "disabled");
    if (event.flagRefunds === false && !isPromised) throw new Refusal(422, "This event accepts no refunds");
    // spendCode runs only where a code is needed, and after the checks above, so a request that
    // they refuse doesn't use up the code.
    const isRefused = needsRefundCode(world, event) && !spendCode(world, user.email, authCode);
    refuseFields({ authCode: isRefused && "This code is wrong, or has expired" });
    // Without itemIds, parts stays undefined, which is different from an empty choice.
    const parts = itemIds && partsOf(order).filter(({ id }) => itemIds.includes(id));
    // A missing amount stays undefined and doesn't become 0, so refundOrder can tell the two
    // apart.
    const minor = amount === undefined ? undefined : toMinor(Number(amount), order.currency);
    refundOrder(world, order, { parts, amount: minor, reason, userId: user.id });
  });

  // The hash in this body is used whole as an order id, not split like a ticket's. The code goes
  // to the signed-in user's own address, the same one that the refund action hands to spendCode.
  app.post("/api/event/:eventId/refund-codes", async (c) => {
    const { order } = orderFor(c, "event.refund", (await readAttributes<{ hash?: string }>(c)).hash ?? "");
    sendCode(world, userOf(c, world).email, `Your code to refund order ${order.id}`);
    return c.body(null, 204);
  });

  // What is still for sale is its holder's again.
  addAction<{ disabled: boolean }>("resale", "event.orders", (order, { disabled }) =>
    changeOrder(world, order, {
      isResaleDisabled: !!disabled,
      ...(disabled && order.status === "For sale" && { status: "Paid" }),
    }),
  );

  addAction<{ ticketTypeId: string; flagOverrideStock: boolean }>(
    "ticket-type",
    "event.refund",
    (order, sent, { c, event }) => {
      // Going past the stock takes the "event.manage" right on top of the one this action already
      // asks for.
      if (sent.flagOverrideStock) userFor(c, "event.manage", event.id);
      const isTable = (ticket: Item) => ticketTypes(world).find(ticket.typeId)?.kind === "table";
      // Table tickets and those that aren't good are left as they are. The request fails only if
      // nothing else remains, so a mixed order is changed in part.
      const tickets = order.tickets.filter((ticket) => isGood(ticket) && !isTable(ticket));
      if (!tickets.length) throw new Refusal(422, "No ticket in this order can be changed");
      const typeId = ticketTypeOf(world, event, sent.ticketTypeId).id;
      changeTickets(world, tickets, { typeId }, { overridesStock: sent.flagOverrideStock });
    },
  );

  // Used for new and edited notes alike. A note of nothing but spaces is refused, and others are
  // stored without the space around them.
  function readNote({ note = "" }: { note?: string }): string {
    refuseFields({ note: !note.trim() && "Note is required" });
    return note.trim();
  }
  // Returns the very object held in order.notes, because the callers below pick it out by
  // identity.
  function noteFor(c: Context) {
    const { order } = orderFor(c, "event.orders");
    const note = order.notes.find(({ id }) => id === c.req.param("noteId"));
    if (!note) throw new Refusal(404, "This note doesn't exist");
    return { order, note };
  }

  addAction<{ note: string }>("notes", "event.orders", (order, sent, { c }) => {
    // The time is kept as milliseconds, and the author is whoever is signed in.
    const note = { id: randomUUID(), text: readNote(sent), at: world.now().getTime(), userId: userOf(c, world).id };
    changeOrder(world, order, { notes: [...order.notes, note] });
  });
  app.patch(`${ORDER}/notes/:noteId`, async (c) => {
    const { order, note } = noteFor(c);
    const text = readNote(await readAttributes(c));
    // Builds a new array for changeOrder. The edited note keeps its id, time and author, and its
    // place in the list.
    changeOrder(world, order, { notes: order.notes.map((one) => (one === note ? { ...note, text } : one)) });
    return c.body(null, 204);
  });
  app.delete(`${ORDER}/notes/:noteId`, (c) => {
    const { order, note } = noteFor(c);
    changeOrder(world, order, { notes: order.notes.filter((one) => one !== note) });
    return c.body(null, 204);
  });

  app.patch(TICKET, async (c) => {
    const { event, order, ticket } = ticketFor(c, "event.orders");
    const sent = await readAttributes<TicketChange>(c);
    // Defaults apply to undefined alone: a field left out keeps the ticket's value, while an empty
    // seatName or tag list is passed on as empty.
    const { ticketTypeID: typeId = ticket.typeId, seatName = ticket.seatName, tags = ticket.tags } = sent;
    const { firstName, lastName, email, phone } = { ...ticket.holder, ...sent };
    // Changing the type asks for the same right as the "ticket-type" action, so this route is no
    // way round it.
    if (typeId !== ticket.typeId) userFor(c, "event.refund", event.id);
    const holdsSeat = (other: Item) => other !== ticket && isLive(other) && other.seatName === sent.seatName;
    const seating = seatingOf(world, event, ticket.seatDayId);
    // The ticket's present seat passes without a lookup, so a form may send it back unchanged.
    const isFree = () => seatName === ticket.seatName || seating.freeFor(typeId).some(({ name }) => name === seatName);
    // With a seat map, the seating decides. Without one, a seat is just a name, taken if another
    // live ticket of the event carries it. Both are functions, so the search runs only when a seat
    // was sent.
    const isTaken = () =>
      seating.seats.length ? !isFree() : salesOf(world, event.id).orders.some(({ tickets }) => tickets.some(holdsSeat));
    // A ticket with neither seat nor night can't say which night a seat name is meant for.
    const needsNight = !ticket.seatName && !ticket.seatDayId && hasNights(world, event);
    // The address is validated only when it changes, so an old one that fails the check doesn't
    // block an edit of the name or seat.
    refuseFields({
      email: email !== ticket.holder.email && !isValidEmail(email) && "Enter a valid email address",
      seatName:
        !!sent.seatName &&
        (needsNight
          ? "Assign this seat on the seat map page, where you choose its night"
          : isTaken() && "Somebody else has this seat"),
    });
    const holder = { firstName, lastName, email, phone };
    // Compared before the write, after which the ticket may already carry the new holder.
    const isHandedOn = email !== ticket.holder.email;
    changeTickets(world, [ticket], { typeId, seatName, tags, holder, note: sent.notes ?? ticket.note });
    followPasses(world, order);
    // The copy of the order holds just this ticket and no add-ons, so the new holder isn't sent
    // the rest of the order.
    if (isHandedOn) sendTickets(world, { ...order, tickets: [ticket], addOns: [] }, email);
    return c.json({ tickets: [toTicket(world, order, ticket)] });
  });

  app.post(`${TICKET}/add-ons`, async (c) => {
    const { order, ticket } = ticketFor(c, "event.refund");
    const { addOns = [] } = await readAttributes<{ addOns?: { id: string; quantity: number }[] }>(c);
    if (!addOns.length) throw new Refusal(422, "Choose at least one add-on");
    // Issued at no charge, and tied to this ticket by its id.
    const lines = addOns.map(({ id, quantity }) => ({ typeId: id, quantity, price: 0, ticketId: ticket.id }));
    oncePerRequestKey(c, world, () => addToOrder(world, order, { addOns: lines }));
    return c.json({ message: "Add-ons issued" }, 201);
  });

  // One good ticket is enough for an order to count.
  const confirmedOrders = (c: Context) =>
    salesOf(world, eventFor(c, "event.manage").id).orders.filter(({ tickets }) => tickets.some(isGood));

  app.get("/api/event/:eventId/resend-confirmations", (c) => {
    const tickets = confirmedOrders(c).flatMap((order) => order.tickets.filter(isGood));
    // Counts addresses, not tickets: five tickets held under two addresses give 2.
    return c.json({ data: { count: new Set(tickets.map(({ holder }) => holder.email)).size } });
  });
  app.post("/api/event/:eventId/resend-confirmations", (c) => {
    const orders = confirmedOrders(c);
    oncePerRequestKey(c, world, () => orders.forEach((order) => sendTickets(world, order)));
    return c.body(null, 202);
  });
}
