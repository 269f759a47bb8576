// An event's invoices for tickets and add-ons in quantity. Amounts are decimals in the invoice's currency.
// From its sending on, an invoice holds its stock in a pending order.
import { Refusal } from "../answers.ts";
import { newToken } from "../auth/one-time.ts";
import { DAY } from "../clock.ts";
import { sendMessage } from "../outside/messages.ts";
import { sum } from "../rows.ts";
import { isAwaitingPayment, isByEventPass, isLive, itemsOf, toMinor, toMoneyText } from "../sales/figures.ts";
import { findOrder } from "../sales/ledger.ts";
import type { Order } from "../sales/records.ts";
import { placeOrder } from "../sales/writes.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";

/**
 * The seed shows how the prices relate: unit_price and custom_price hold what is charged,
 * original_price the listed price, and total_price the charged price times the quantity.
 */
export interface BulkInvoiceItem {
  type: "ticket" | "addon" | "fee";
  id: number;
  name: string;
  quantity: number;
  unit_price: number;
  total_price: number;
  custom_price: number;
  original_price: number;
  price_override_reason: string | null;
}

/**
 * The stored status can lag behind the payment and the order. Code that must know where an invoice
 * stands asks trueStatusOf, or calls refreshBulkInvoice to store the answer.
 */
export interface BulkInvoiceRow {
  id: string;
  eventId: string;
  /** The order that holds its tickets. */
  orderId?: string;
  /** The order is a group booking's, and outlives the invoice. */
  isForBooking?: boolean;
  /** Opens the payer's page. */
  token?: string;
  /** What the payment side knows; the status follows it late, or on a refresh. */
  payment?: "paid" | "failed";
  void_reason?: string;
  invoice_number: string;
  status: "draft" | "open" | "paid" | "void" | "failed" | "uncollectible";
  customer_name: string;
  customer_email: string;
  customer_company: string | null;
  description: string | null;
  notes: string | null;
  currency: string;
  due_date: string | null;
  created_at: string;
  paid_at: string | null;
  created_by: { name: string };
  tax_class_id: number | null;
  tax_class: { rates: { tax_name: string; rate: number }[] } | null;
  items: BulkInvoiceItem[];
}

/**
 * The token follows this path in the link that sendBulkInvoice puts in its message.
 */
export const PAYER_PATH = "/_outside/invoice";

const VAT = { tax_class_id: 1, tax_class: { rates: [{ tax_name: "VAT", rate: 20 }] } };

/** A brand without a VAT number isn't registered, and charges none. */
export function taxAt(world: World, eventId: string, currency: string) {
  const brand = world.brands.find(world.events.find(eventId)?.ownerId);
  // Both fields are null together when no tax applies, and amountsOf then counts a rate of 0.
  return currency === "GBP" && brand?.taxId ? VAT : { tax_class_id: null, tax_class: null };
}

function seedInvoices(world: World): BulkInvoiceRow[] {
  // Seeded dates count from the start of the world, so at(-12) is twelve days before it and at(5)
  // five days after.
  const at = (days: number) => toApiTime(new Date(world.startedAt).getTime() + days * DAY);
  const item = (
    type: "ticket" | "addon",
    id: number,
    name: string,
    quantity: number,
    price: number,
    listed: number,
  ) => {
    // For 30 tickets sold at 20 and listed at 24, this gives a unit and custom price of 20, an
    // original price of 24 and a total of 600.
    const prices = { unit_price: price, custom_price: price, original_price: listed, total_price: price * quantity };
    return { type, id, name, quantity, ...prices, price_override_reason: price === listed ? null : "" };
  };
  const shared = {
    eventId: "101",
    currency: "GBP",
    created_by: { name: "Mara Lindqvist" },
    paid_at: null,
    notes: null,
    ...VAT,
  };
  return [
    {
      ...shared,
      id: "1",
      invoice_number: "INV-0001",
      status: "void",
      void_reason: "The school trip was called off",
      customer_name: "Helen Price",
      customer_email: "helen@ashgrove.example",
      customer_company: "Ashgrove College",
      description: null,
      created_at: at(-12),
      due_date: null,
      items: [item("ticket", 204, "Student", 25, 15, 15)],
    },
    {
      ...shared,
      id: "2",
      invoice_number: "INV-0002",
      status: "draft",
      customer_name: "Owen Tully",
      customer_email: "owen@brunel-studios.example",
      customer_company: "Brunel Studios",
      description: "Winter party for the studio",
      created_at: at(-2),
      due_date: `${at(5).slice(0, 10)} 23:59:59`,
      items: [item("ticket", 202, "General Admission", 30, 20, 24), item("addon", 401, "Cloakroom", 30, 2.5, 2.5)],
    },
  ];
}

export const bulkInvoices = table(seedInvoices);

/** What the platform sets on a new invoice. */
export const openingOf = (world: World, count: number) => ({
  invoice_number: `INV-${String(count).padStart(4, "0")}`,
  status: "draft" as const,
  created_at: toApiTime(world.now()),
  paid_at: null,
});

export function createBulkInvoice(
  world: World,
  draft: Omit<BulkInvoiceRow, "id" | keyof ReturnType<typeof openingOf>>,
) {
  // Numbering runs across all events of the world: with only the two seeded rows, the next invoice
  // is INV-0003.
  const opening = openingOf(world, bulkInvoices(world).all().length + 1);
  // The opening fields are spread last, so a draft can't bring its own number or status. An
  // invoice that already has an order when it is created is taken to belong to a booking; an order
  // placed later by sendBulkInvoice doesn't set the flag.
  return bulkInvoices(world).create({ ...draft, ...opening, isForBooking: !!draft.orderId });
}

/** In minor units. */
export function amountsOf({ items, currency, tax_class }: BulkInvoiceRow) {
  // Each line is turned into minor units before adding, which keeps decimal fractions out of the
  // sum. The seeded INV-0002 has 60000 + 7500 = 67500, a tax of 13500 at 20%, and a total of
  // 81000.
  const subtotal = sum(items, (item) => toMinor(item.total_price, currency));
  // Only the first rate of the tax class counts. Without a class or a rate the tax is 0.
  const tax = Math.round((subtotal * (tax_class?.rates[0]?.rate ?? 0)) / 100);
  return { subtotal, tax, total: subtotal + tax };
}

/** The lines and sums, as the payer reads them. */
export function statementOf(invoice: BulkInvoiceRow): string[] {
  const { currency, items, tax_class, due_date, description } = invoice;
  const money = (minor: number) => toMoneyText(minor, currency);
  const { tax, total } = amountsOf(invoice);
  // The due date and the description may be null, and the flatMap at the end drops such lines
  // instead of leaving gaps in the text.
  return [
    ...items.map(
      ({ quantity, name, total_price }) => `${quantity} × ${name}: ${money(toMinor(total_price, currency))}`,
    ),
    ...(tax_class?.rates ?? []).map(({ tax_name, rate }) => `${tax_name} (${rate}%): ${money(tax)}`),
    `Total: ${money(total)}`,
    due_date && `Due on ${due_date.slice(0, 10)}`,
    description,
  ].flatMap((line) => line || []);
}

/** The status that the invoice's payment and order speak for: the order may also be approved or cancelled by hand. */
export function trueStatusOf(world: World, { status, payment, orderId }: BulkInvoiceRow): BulkInvoiceRow["status"] {
  // Paid and void are final once stored: neither a later payment nor a change to the order moves
  // an invoice out of them.
  if (status === "paid" || status === "void") return status;
  // A payment that went through outranks the order, so an invoice paid for is paid even where its
  // order has since been cancelled.
  if (payment === "paid") return payment;
  const order = findOrder(world, orderId);
  // An order with no live item left makes the invoice void, and so does one with no items, as
  // some() is false for an empty list.
  if (order && !itemsOf(order).some(isLive)) return "void";
  // An order that has left Pending counts as paid. Until then a failed payment shows through, and
  // otherwise the stored status stays. So a sent invoice whose payment failed reads "failed", and
  // turns "paid" once its order is approved by hand.
  return order && order.status !== "Pending" ? "paid" : (payment ?? status);
}

export function refreshBulkInvoice(world: World, invoice: BulkInvoiceRow): void {
  invoice.status = trueStatusOf(world, invoice);
  // The first time of payment is kept, so refreshing a paid invoice again doesn't move it.
  if (invoice.status === "paid") invoice.paid_at ??= toApiTime(world.now());
}

/** Sent, and still to be paid. */
export const openInvoicesOf = (world: World, order: Order): BulkInvoiceRow[] =>
  bulkInvoices(world)
    .all(({ orderId }) => orderId === order.id)
    .filter((invoice) => /open|failed/.test(trueStatusOf(world, invoice)));

/** What whoever was sent these invoices reads once they are void. */
export const voidNewsOf = (invoices: BulkInvoiceRow[]): string =>
  invoices.map(({ invoice_number }) => `Invoice ${invoice_number} is void, so there is nothing to pay.`).join("\n");

/** The same for whoever ordered what is called off, also before there was an invoice. */
export function callOffNewsOf(world: World, order: Order): string {
  // This must be asked before the order's items are cancelled. Afterwards trueStatusOf reports its
  // invoices as void, they no longer count as open, and their news is lost.
  const open = openInvoicesOf(world, order);
  // The short wording is for an order that waits for payment, has no open invoice and wasn't made
  // by event pass. In the other cases without an open invoice the result is an empty string.
  return !open.length && isAwaitingPayment(order) && !isByEventPass(order)
    ? "It wasn't confirmed. You have nothing to pay."
    : voidNewsOf(open);
}

/** Unlike a payment at the payment side, what happens to an order here is known at once. */
export const refreshInvoicesOf = (world: World, order: Order): void =>
  bulkInvoices(world)
    .all(({ orderId }) => orderId === order.id)
    .forEach((invoice) => refreshBulkInvoice(world, invoice));

/**
 * Places the pending order that keeps the invoice's tickets and add-ons from being sold to others,
 * and returns its id. It changes nothing on the invoice itself: sendBulkInvoice stores the id.
 */
function holdStock(world: World, invoice: BulkInvoiceRow): string | undefined {
  const { items, currency, customer_name, customer_email: email, tax_class } = invoice;
  const linesOf = (kind: BulkInvoiceItem["type"]) =>
    items
      .filter(({ type }) => type === kind)
      .map(({ id, quantity, unit_price }) => ({
        typeId: String(id),
        quantity,
        price: toMinor(unit_price, currency),
        fee: 0,
      }));
  // An invoice of fees alone has no stock to hold, and neither has one without items, for which
  // every() is true. It stays without an order, so only its payment and its stored status decide
  // where it stands.
  if (items.every(({ type }) => type === "fee")) return undefined;
  // The first word becomes the first name and the rest the last name: "Owen Tully" gives "Owen"
  // and "Tully", while a single word leaves the last name empty.
  const [firstName = "", ...otherNames] = customer_name.trim().split(/\s+/);
  const charge = (name: string, amount: number) => ({ type: "charge" as const, name, amount });
  // Fees and tax go into the order as charges, because its other lines hold only tickets and
  // add-ons. For INV-0002 the order then has 30 × 2000, 30 × 250 and a charge of 13500, which
  // comes to the invoice's total of 81000.
  const charges = [
    ...items.flatMap((item) => (item.type === "fee" ? charge(item.name, toMinor(item.total_price, currency)) : [])),
    ...(tax_class?.rates ?? []).map(({ tax_name: name }) => charge(name, amountsOf(invoice).tax)),
  ];
  const lines = { tickets: linesOf("ticket"), addOns: linesOf("addon"), charges };
  const buyer = { firstName, lastName: otherNames.join(" "), email };
  const draft = { buyer, ...lines, currency, status: "Pending", paymentMethod: "Invoice" } as const;
  // The event must exist, as the assertion takes for granted. Tickets are withheld because nothing
  // has been paid at this point.
  return placeOrder(world, world.events.find(invoice.eventId)!, draft, { withholdsTickets: true }).id;
}

/** Sent again, it keeps its link. */
export function sendBulkInvoice(world: World, invoice: BulkInvoiceRow, to = invoice.customer_email): void {
  const status = trueStatusOf(world, invoice);
  // The check uses the true status, not the stored one, so an invoice whose order was cancelled by
  // hand is refused too. It comes before any stock is held or message sent.
  if (status === "paid" || status === "void") throw new Refusal(422, `This invoice is ${status}`);
  // An order that is already there is reused, whether from an earlier send or from a booking.
  // Placing another would hold the same stock twice.
  invoice.orderId ??= holdStock(world, invoice);
  invoice.token ??= newToken();
  // Only a draft becomes open. An invoice whose payment failed can be sent again and keeps its
  // status.
  if (status === "draft") invoice.status = "open";
  // The message may go to another address than the customer's, but the buyer on the order remains
  // the customer.
  sendMessage(world, {
    to,
    subject: `Invoice ${invoice.invoice_number} for ${world.events.find(invoice.eventId)?.displayName}`,
    text: [
      ...statementOf(invoice),
      ...(invoice.items.some(({ type }) => type === "ticket") ? ["Your tickets are sent once this is paid."] : []),
    ].join("\n"),
    link: { label: "Pay the invoice", path: `${PAYER_PATH}/${invoice.token}` },
  });
}
