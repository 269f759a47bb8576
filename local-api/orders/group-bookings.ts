// A group booking holds its passes in a pending order from the start; paying the order or the invoice pays the booking.
import { isValidEmail } from "../../src/kit/values/email-address.ts";
import { Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import {
  bulkInvoices,
  callOffNewsOf,
  createBulkInvoice,
  refreshInvoicesOf,
  sendBulkInvoice,
  type BulkInvoiceItem,
} from "../banking/bulk-invoices.ts";
import { DAY } from "../clock.ts";
import { nameOf } from "../names.ts";
import { addResource, type Asked } from "../resource.ts";
import { groupBy, sum } from "../rows.ts";
import { customers, personOf } from "../sales/customers.ts";
import type { PricedLine } from "../sales/entries.ts";
import { isLive, itemsOf, linesOf, mainCurrencyOf, priceOf, toDecimal } from "../sales/figures.ts";
import { findOrder, ordersOfBrand, salesOf } from "../sales/ledger.ts";
import type { Order, OrderStatus, Person } from "../sales/records.ts";
import { cancelOrder, placeOrder, reviseOrder } from "../sales/writes.ts";
import { table } from "../table.ts";
import { isCount } from "../tickets/checks.ts";
import { addOns, ticketTypes } from "../tickets/inventory.ts";
import { toApiTime } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { consentsOf } from "./customers.ts";
import { delegateOrder, delegationOfOrder, delegations } from "./delegations.ts";
import { typeNameOf } from "./guest-lists.ts";

/**
 * Prices are decimal strings such as "12.50", while reference_id is a number that becomes a string
 * wherever a ticket type or add-on is looked up.
 */
interface LineItem {
  item_type: "ticket" | "addon";
  reference_id: number;
  item_name?: string;
  quantity: number;
  unit_price?: string | null;
  price_currency?: string | null;
}

/**
 * The last approval in a booking's list is the one that counts; those before it are past
 * decisions.
 */
interface Approval {
  id: string;
  status: "pending" | "approved" | "rejected";
  decided_by?: string;
  decided_at?: string;
}

/**
 * These are both the values of an empty booking and the source of BookingRow's type, so the casts
 * are needed: a bare null would type its field as null alone.
 */
const FIELDS = {
  company_name: null as string | null,
  line_items: [] as LineItem[],
  total_price: null as string | null,
  po_number: null as string | null,
  payment_terms: "immediate",
  budget_code: null as string | null,
  cost_centre: null as string | null,
  invoice_number: null as string | null,
  requires_approval: false,
  notes: null as string | null,
};

/**
 * The row keeps the terms of the deal, while the passes and the purchaser live in the order behind
 * orderId. No status is stored; statusOf works it out from the order, the invoice and the
 * approvals.
 */
type BookingRow = typeof FIELDS & {
  id: string;
  eventId: string;
  version: number;
  orderId: string;
  invoiceId?: string;
  approvals: Approval[];
  /** What was last put up for sign-off. */
  askedFor?: string;
};

/** Two of the ledger's orders, as bookings. */
function seedBookings(world: World): BookingRow[] {
  const bySize = salesOf(world, "101")
    .orders.filter(
      (order) => order.channel === "online" && !order.promoCode && !order.addOns.length && !order.refunds.length,
    )
    .toSorted((a, b) => b.tickets.length - a.tickets.length);
  const sketches: [OrderStatus, Partial<BookingRow>][] = [
    ["Paid", { company_name: "Avon Print Works", po_number: "4471", payment_terms: "net_14" }],
    [
      "Pending",
      {
        company_name: "Redcliffe Choir",
        payment_terms: "net_30",
        requires_approval: true,
        approvals: [{ id: "1", status: "pending" }],
      },
    ],
  ];
  // A status without a matching order gives no booking, yet the ids follow the place in the
  // sketches, so the second booking is "2" even if the first is left out.
  return sketches.flatMap(([status, more], place) => {
    const order = bySize.find((each) => each.status === status);
    if (!order) return [];
    const line_items = linesOf(order.tickets).map(({ typeId, quantity, price }): LineItem => ({
      item_type: "ticket",
      reference_id: Number(typeId),
      quantity,
      unit_price: toDecimal(price, order.currency),
      price_currency: order.currency,
    }));
    // The sketch is spread last, so its own approvals replace the empty list.
    const row = {
      ...FIELDS,
      id: String(place + 1),
      eventId: "101",
      version: 1,
      orderId: order.id,
      line_items,
      approvals: [],
      ...more,
    };
    // Without these terms the first save of an approved booking would count as a changed cart and
    // ask for sign-off again.
    return { ...row, askedFor: termsOf(row) };
  });
}

const groupBookings = table(seedBookings);

/**
 * The undefined in the type makes callers deal with unknown terms; checkValues refuses them, and
 * the invoice action relies on that.
 */
const TERM_DAYS: Record<string, number | undefined> = { immediate: 0, net_7: 7, net_14: 14, net_30: 30, net_60: 60 };
/**
 * The limit is held against the quantities of all lines together, add-ons included.
 */
const MOST_PASSES = 10_000;

const eventOf = (world: World, row: BookingRow) => world.events.find(row.eventId)!;
const orderOf = (world: World, row: BookingRow) => findOrder(world, row.orderId)!;
const isTicket = (line: LineItem) => line.item_type === "ticket";
const quantityOf = (lines: LineItem[]) => sum(lines, ({ quantity }) => quantity);
/**
 * Dividing by the decimal value of one minor unit fits currencies with any number of decimals:
 * where that is "0.01", "12.50" gives 1250. Binary fractions can land just beside the whole
 * number, hence the rounding. A missing amount counts as 0.
 */
const toMinor = (decimal: string | null | undefined, currency: string) =>
  Math.round(Number(decimal ?? 0) / Number(toDecimal(1, currency)));

/** Once its passes were exchanged for others, a ticket type may be deleted. */
function itemOf(world: World, event: EventRow, line: LineItem) {
  const id = String(line.reference_id);
  // Tickets and add-ons are looked up in separate tables, so only the one that the line's kind
  // names is searched.
  const [type, addOn] = isTicket(line) ? [ticketTypes(world).find(id)] : [undefined, addOns(world).find(id)];
  // A name stored on the line wins over the current one. An item that is gone has a list price of
  // 0.
  const [name, item] = [line.item_name || addOn?.name || typeNameOf(world, id), type ?? addOn];
  return { name, listPrice: item ? priceOf(item, mainCurrencyOf(event)) : 0 };
}

/** The cart with a price on every item. A lump sum is spread over the passes, the odd pennies on the first ones. */
function pricedLinesOf({ line_items, total_price }: BookingRow, currency: string): (PricedLine & { of: LineItem })[] {
  // Works in minor units, so nothing is lost in the split: 10000 over 3 passes is a share of 3333
  // with 1 odd, giving one pass at 3334 and two at 3333. It needs at least one pass, or the
  // division has no usable result; checkValues sees to that.
  const [lumpSum, seats] = [toMinor(total_price, currency), quantityOf(line_items.filter(isTicket))];
  const share = Math.floor(lumpSum / seats);
  let odd = lumpSum % seats;
  return line_items.flatMap((of) => {
    const line = { of, typeId: String(of.reference_id), quantity: of.quantity, fee: 0 };
    // Unit prices count only without a lump sum. A total of "0" is a lump sum too, because the
    // string isn't empty, and makes everything free.
    if (!total_price) return { ...line, price: toMinor(of.unit_price, currency) };
    // The passes carry the whole lump sum, so add-ons go in at 0.
    if (!isTicket(of)) return { ...line, price: 0 };
    // The odd units run on from line to line. With 1003 over lines of 2 and 3 passes, the share is
    // 200 and 3 are odd: the first line gets 2 at 201, the second 1 at 201 and 2 at 200. A part
    // with no passes is dropped.
    const dearer = Math.min(odd, of.quantity);
    odd -= dearer;
    return [
      { ...line, quantity: dearer, price: share + 1 },
      { ...line, quantity: of.quantity - dearer, price: share },
    ].filter(({ quantity }) => quantity);
  });
}

/**
 * Takes the link to the booking's own line off again, as the ledger wants plain priced lines;
 * invoiceItemsOf is what needs that link.
 */
function cartOf(world: World, row: BookingRow) {
  const lines = pricedLinesOf(row, mainCurrencyOf(eventOf(world, row)));
  const ofKind = (kind: LineItem["item_type"]) =>
    lines.flatMap(({ of, ...line }) => (of.item_type === kind ? [line] : []));
  return { tickets: ofKind("ticket"), addOns: ofKind("addon") };
}

/**
 * The order of the checks matters. An order with nothing live left is cancelled even if it was
 * paid, and payment by either road comes before the invoice's own state. A void invoice is passed
 * over, so the booking falls back to its sign-off state and can be changed or billed again.
 */
function statusOf(world: World, row: BookingRow) {
  const [order, invoice] = [orderOf(world, row), bulkInvoices(world).find(row.invoiceId)];
  if (!itemsOf(order).some(isLive)) return "cancelled";
  if (order.status !== "Pending" || invoice?.status === "paid") return "paid";
  if (invoice && invoice.status !== "void") return "invoiced";
  if (!row.requires_approval) return "draft";
  // There is a last approval here because askForApproval leaves one on every saved booking that
  // requires sign-off. A rejection reads as a draft, but the invoice action still insists on
  // "approved".
  return ({ pending: "pending_approval", approved: "approved", rejected: "draft" } as const)[
    row.approvals.at(-1)!.status
  ];
}

const canChange = (world: World, row: BookingRow) =>
  ["draft", "pending_approval", "approved"].includes(statusOf(world, row));

/**
 * An order without a booking, or with one that needs no sign-off, gives false. No approval at all
 * counts as lacking.
 */
export const lacksSignOff = (world: World, { id }: Order): boolean =>
  groupBookings(world)
    .all(({ orderId }) => orderId === id)
    .some((row) => row.requires_approval && row.approvals.at(-1)?.status !== "approved");

/** Passes may have been given other types: their booking follows, at the same prices, unless it is billed. */
export function followPasses(world: World, { id, tickets }: Order): void {
  // Compares the live passes per type with the booked quantities and moves the difference between
  // lines. With 10 booked of type 1 and three exchanged for type 2, type 2 lacks 3 and type 1 has
  // 3 too many, so 3 move to a new line and 7 stay. Passes that were merely cancelled leave the
  // lines alone, as no type gains.
  const [row] = groupBookings(world).all(({ orderId }) => orderId === id);
  if (!row || !canChange(world, row)) return;
  // This must be read before the lines change, or the comparison would always fail after a move.
  const isAskedFor = row.askedFor === termsOf(row);
  const linesOfType = (typeId: string) =>
    row.line_items.filter((line) => isTicket(line) && String(line.reference_id) === typeId);
  const passes = groupBy(tickets.filter(isLive), ({ typeId }) => typeId);
  // Positive where the booking has too few of a type, negative where it has too many. It reads the
  // lines afresh at each call, so moves already made are counted.
  const lacking = (typeId: string) => (passes.get(typeId)?.length ?? 0) - quantityOf(linesOfType(typeId));
  for (const typeId of passes.keys())
    for (const line of row.line_items.filter(isTicket)) {
      // The move is capped by what the new type lacks, what the old type can spare and what this
      // line holds. A type can't move to itself, since it can't lack and spare at once.
      const moved = Math.min(lacking(typeId), -lacking(String(line.reference_id)), line.quantity);
      if (moved <= 0) continue;
      // Passes join an existing line only at the same unit price; otherwise they get a line of
      // their own, so that no price is altered. The old item name is cleared there, to let the new
      // type's name show.
      const known = linesOfType(typeId).find(({ unit_price }) => unit_price === line.unit_price);
      if (known) known.quantity += moved;
      else row.line_items.push({ ...line, item_name: undefined, reference_id: Number(typeId), quantity: moved });
      line.quantity -= moved;
      row.version++;
    }
  // Emptied lines go only now, after the loops; until then their quantity of 0 keeps them from
  // moving anything.
  row.line_items = row.line_items.filter(({ quantity }) => quantity);
  // A sign-off was for the price.
  if (isAskedFor) row.askedFor = termsOf(row);
}

function show(row: BookingRow, { world }: Asked) {
  // The signed-off terms are for comparing only and stay out of the answer.
  const { id, eventId, orderId, invoiceId, askedFor: _askedFor, ...own } = row;
  const [event, order] = [eventOf(world, row), orderOf(world, row)];
  const currency = mainCurrencyOf(event);
  const tickets = row.line_items.filter(isTicket);
  // A price of "0" counts as a price, so a free booking shows a total of zero and an unpriced one
  // shows null.
  const isPriced = !!row.total_price || row.line_items.some((line) => line.unit_price);
  const total = sum(pricedLinesOf(row, currency), ({ price, quantity }) => price * quantity);
  const person = customers(world).find(order.customerId)!;
  const bought = ordersOfBrand(world, event.ownerId).filter(({ customerId }) => customerId === person.id);
  const consents = consentsOf(world, event.ownerId, person, bought);
  return {
    ...own,
    id: Number(id),
    event_id: Number(eventId),
    brand_id: Number(event.ownerId),
    status: statusOf(world, row),
    customer_id: Number(person.id),
    purchaser: { name: nameOf(order.billing), email: order.billing.email, phone: order.billing.phone },
    purchaser_version: person.id,
    shop_order_id: Number(orderId),
    bulk_invoice_id: invoiceId ? Number(invoiceId) : null,
    inventory_delegation_id: Number(delegationOfOrder(world, orderId)?.id) || null,
    seats: quantityOf(tickets),
    line_items: row.line_items.map((line) => ({ ...line, item_name: itemOf(world, event, line).name })),
    items_summary: { addon_quantity: quantityOf(row.line_items) - quantityOf(tickets) },
    unit_price: tickets.every((line) => line.unit_price === tickets[0]!.unit_price) ? tickets[0]!.unit_price : null,
    price_currency: currency,
    total_amount: isPriced ? toDecimal(total, currency) : null,
    total_currency: currency,
    consents: consents.slice(0, 3),
    consents_truncated: consents.length > 3,
  };
}

/** Whom the request names as the purchaser, if anybody. */
function buyerOf(event: EventRow, { world, sent }: Asked): Person | undefined {
  // Gives undefined when the request names nobody, which a change accepts and a new booking
  // doesn't. A customer id takes precedence over typed details.
  if (sent.customer_id) {
    const person = customers(world).find(Number(sent.customer_id));
    // A customer belongs to the brand by subscribing to it, buying from it or promoting one of its
    // orders. Anybody else is refused in the same words as an id that doesn't exist.
    const isKnown =
      person?.subscribedTo?.includes(event.ownerId) ||
      ordersOfBrand(world, event.ownerId).some((order) =>
        [order.customerId, order.promoterId].includes(person?.id ?? ""),
      );
    if (!person || !isKnown) throw new Refusal(422, "This isn't one of the brand's customers");
    return personOf(person);
  }
  // The presence of the field decides, not its value: an empty email is refused further down
  // instead of being taken as no change.
  if (!("purchaser_email" in sent)) return undefined;
  const [firstName = "", lastName = "", email = "", phone] = ["first_name", "last_name", "email", "phone"].map((name) =>
    typeof sent[`purchaser_${name}`] === "string" ? String(sent[`purchaser_${name}`]) : undefined,
  );
  if (!firstName || !isValidEmail(email)) throw new Refusal(422, "The purchaser needs a name and an email");
  return { firstName, lastName, email, phone };
}

function checkValues({ line_items: lines, total_price, payment_terms }: BookingRow): void {
  // Takes null or a string of up to nine digits with optional decimals. Signs, exponents and JSON
  // numbers are refused, so toMinor can't meet text that it can't read.
  const isPrice = (price: unknown) => price == null || (typeof price === "string" && /^\d{1,9}(\.\d+)?$/.test(price));
  const isGood = (line: LineItem) =>
    ["ticket", "addon"].includes(line?.item_type) && isCount(line.quantity, 1) && isPrice(line.unit_price);
  // An empty cart passes the check of its lines, as there are none to fail, and is then refused
  // for having no ticket.
  refuseFields({
    line_items: lines.every(isGood)
      ? (!lines.some(isTicket) && "Add at least one ticket") ||
        (quantityOf(lines) > MOST_PASSES && "That is too many for one booking")
      : "Every line needs an item, a quantity and a readable price",
    total_price: !isPrice(total_price) && "Must be an amount",
    payment_terms: TERM_DAYS[payment_terms] === undefined && "Unknown payment terms",
  });
}

/**
 * Describes what a sign-off covers: items, quantities and prices, in the order of the lines.
 * Prices are compared as numbers, so "10" and "10.00" are the same terms. Names, notes and payment
 * terms can change without a new sign-off.
 */
function termsOf({ line_items, total_price }: BookingRow): string {
  const lines = line_items.map((line) => [line.item_type, line.reference_id, line.quantity, Number(line.unit_price)]);
  return JSON.stringify([lines, Number(total_price)]);
}

/** A sign-off holds for the cart that it was given for; after a rejection the next save asks again. */
function askForApproval(row: BookingRow): Partial<BookingRow> {
  const askedFor = termsOf(row);
  // A request still pending is replaced by the new one, while decisions stay as history.
  const decided = (row.approvals ?? []).filter(({ status }) => status !== "pending");
  if (!row.requires_approval) return { approvals: decided };
  // An approval of 10 passes survives a new note, but raising the booking to 12 changes the terms
  // and asks again.
  if (row.approvals?.at(-1)?.status === "approved" && row.askedFor === askedFor) return {};
  // The id joins the booking's id and version, so booking 1 at version 3 asks under "13".
  return { askedFor, approvals: [...decided, { id: `${row.id}${row.version}`, status: "pending" }] };
}

/**
 * The items come from the same split as the order's cart, so invoice and order agree to the last
 * minor unit. A line with odd pennies becomes two items.
 */
function invoiceItemsOf(world: World, row: BookingRow): BulkInvoiceItem[] {
  const event = eventOf(world, row);
  const currency = mainCurrencyOf(event);
  const decimal = (minor: number) => Number(toDecimal(minor, currency));
  return pricedLinesOf(row, currency).map(({ of, quantity, price }) => {
    const { name, listPrice } = itemOf(world, event, of);
    const prices = { unit_price: decimal(price), custom_price: decimal(price), original_price: decimal(listPrice) };
    // The total is multiplied in minor units and converted afterwards, which avoids adding up
    // binary fractions.
    const total = { total_price: decimal(price * quantity), price_override_reason: price === listPrice ? null : "" };
    return { type: of.item_type, id: of.reference_id, name, quantity, ...prices, ...total };
  });
}

export function addGroupBookingRoutes(api: Api): void {
  const { world } = api;

  function needStatus(row: BookingRow, allowed: string[], refusal: string): void {
    if (!allowed.includes(statusOf(world, row))) throw new Refusal(422, refusal);
  }

  const resource = addResource(api, {
    path: "events/:eventId/group-bookings",
    table: groupBookings,
    may: "event.manage",
    only: ["list", "read", "create", "change"],
    fields: FIELDS,
    version: "version",
    show,
    // Since the status is worked out and not stored, filtering by it means computing it for every
    // row.
    arrange: (rows, { query }) =>
      rows.filter((row) => !query.status || statusOf(world, row) === query.status).toReversed(),
    // The ledger is the last to refuse, so it is written here: a booking whose passes aren't there is never saved.
    check(row, asked) {
      // The values are checked before the ledger is touched, as pricing the cart divides by its
      // number of passes.
      checkValues(row);
      const event = eventOf(world, row);
      const buyer = buyerOf(event, asked);
      if (asked.before) {
        const order = orderOf(world, row);
        // The saved booking decides, not the row with the new values, because requires_approval is
        // itself one of the fields that statusOf reads.
        if (!canChange(world, asked.before)) throw new Refusal(422, "This booking can't be changed any more");
        // A request that doesn't say which purchaser it expects is compared with the current one
        // and passes.
        const { expected_customer_id: expected = order.customerId } = asked.sent;
        if (Number(expected) !== Number(order.customerId))
          throw new Refusal(409, "Somebody else has changed the purchaser");
        reviseOrder(world, order, cartOf(world, row), buyer);
      } else {
        if (!buyer) throw new Refusal(422, "Say who is buying");
        const draft = { buyer, ...cartOf(world, row), status: "Pending", paymentMethod: "Invoice" } as const;
        row.orderId = placeOrder(world, event, draft, { withholdsTickets: true }).id;
      }
      // The order is looked up here for both branches, since a new booking only got its orderId a
      // moment ago.
      const order = orderOf(world, row);
      delegateOrder(world, order, row.company_name ?? nameOf(order.billing));
      return {};
    },
    onCreate: askForApproval,
    onChange: askForApproval,
  });

  resource.addAction("decide", (row, { sent, user }) => {
    const approval = row.approvals.find(({ id }) => id === String(sent.approval_id));
    // An unknown or already decided approval allows no status at all, so needStatus refuses it,
    // and the approval is certain to exist further down.
    needStatus(
      row,
      approval?.status === "pending" ? ["pending_approval"] : [],
      "This isn't waiting for sign-off any more",
    );
    refuseFields({ decision: sent.decision !== "approved" && sent.decision !== "rejected" && "Unknown decision" });
    Object.assign(approval!, { status: sent.decision, decided_by: nameOf(user), decided_at: toApiTime(world.now()) });
  });

  resource.addAction("invoice", (row, { sent, user }) => {
    needStatus(row, [row.requires_approval ? "approved" : "draft"], "This booking can't be invoiced now");
    const [order, items] = [orderOf(world, row), invoiceItemsOf(world, row)];
    // One item with a price is enough; free items may stand beside it.
    if (!items.some((item) => item.total_price)) throw new Refusal(422, "This booking has no price yet");
    const dayIn = (days: number) => toApiTime(world.now().getTime() + days * DAY).slice(0, 10);
    const due = typeof sent.due_date === "string" ? sent.due_date : dayIn(TERM_DAYS[row.payment_terms]!);
    refuseFields({ due_date: (!/^\d{4}-\d\d-\d\d$/.test(due) || due < dayIn(-1)) && "Choose today or a later day" });
    const invoice = createBulkInvoice(world, {
      eventId: row.eventId,
      orderId: order.id,
      customer_name: nameOf(order.billing),
      customer_email: order.billing.email,
      customer_company: row.company_name,
      description: row.po_number && `Purchase order ${row.po_number}`,
      notes: row.notes,
      currency: order.currency,
      due_date: `${due} 23:59:59`,
      created_by: { name: nameOf(user) },
      tax_class_id: null,
      tax_class: null,
      items,
    });
    if (sent.send) sendBulkInvoice(world, invoice);
    // The row still points at its former invoice here. If its number is that invoice's, the new
    // invoice's number replaces it; a number entered by hand is kept. On a first invoice without a
    // number, the new one is filled in.
    const isOfLast = row.invoice_number === bulkInvoices(world).find(row.invoiceId)?.invoice_number;
    const invoice_number = isOfLast ? null : row.invoice_number;
    return { invoiceId: invoice.id, invoice_number: invoice_number ?? invoice.invoice_number };
  });

  resource.addAction("cancel", (row) => {
    const order = orderOf(world, row);
    // The news is worked out before the order is cancelled, as arguments are evaluated first, and
    // the invoices are refreshed once it has been. The booking itself stays and reads as cancelled
    // when nothing in its order is live.
    cancelOrder(world, order, { news: callOffNewsOf(world, order) });
    refreshInvoicesOf(world, order);
    delegations(world).remove(delegationOfOrder(world, row.orderId)?.id ?? "");
  });
}
