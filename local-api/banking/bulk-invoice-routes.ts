/*
 * Lets an event's managers invoice a customer for tickets, add-ons and fees, and lets the customer
 * pay on a page of their own. Drafts are checked against what is on sale and get their line totals
 * here; sending, voiding and delegating are actions on the same resource. A payment marks the
 * invoice and its order at once, while the invoice's stored status catches up on a refresh, either
 * the delayed one or one that is asked for. Code that must know of a payment before then asks
 * trueStatusOf instead of reading `status`.
 */
import { html } from "hono/html";
import { Refusal, refuseFields, toResource, type Problems } from "../answers.ts";
import type { Api } from "../api.ts";
import { MINUTE } from "../clock.ts";
import { nameOf } from "../names.ts";
import { delegateOrder, delegationOfOrder } from "../orders/delegations.ts";
import { followPasses } from "../orders/group-bookings.ts";
import { emailProblem, rowProblems, typeNameOf } from "../orders/guest-lists.ts";
import { outsidePage, readForm } from "../outside/frame.ts";
import { sendMessage } from "../outside/messages.ts";
import { addResource } from "../resource.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { isLive, itemsOf, mainCurrencyOf, priceOf, toDecimal, toMinor } from "../sales/figures.ts";
import { findOrder } from "../sales/ledger.ts";
import { cancelOrder, changeOrder, sendTickets } from "../sales/writes.ts";
import { countProblem } from "../tickets/checks.ts";
import { addOns, addOnStockOf, fullAddOnNameOf, stockOf, ticketTypes } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";
import {
  amountsOf,
  bulkInvoices,
  openingOf,
  PAYER_PATH,
  refreshBulkInvoice,
  sendBulkInvoice,
  voidNewsOf,
} from "./bulk-invoices.ts";
import { statementOf, taxAt, trueStatusOf, type BulkInvoiceItem, type BulkInvoiceRow } from "./bulk-invoices.ts";

const PATH = "event/:eventId/bulk-invoices";
/** How long the payment side takes to tell the platform of a payment by itself. */
const NOTICE_DELAY = 5 * MINUTE;

/**
 * Turns minor units into a number in the currency's main unit, for answers that carry prices as
 * numbers.
 */
const decimal = (minor: number, currency: string) => Number(toDecimal(minor, currency));

function catalogueOf(world: World, event: EventRow) {
  const currency = mainCurrencyOf(event);
  // Ids go out as numbers, and itemProblems compares them in that form. A quantity of null means
  // that the stock has no limit.
  const entry = (row: { id: string; faceValue: number }, name: string, available_quantity: number | null) => {
    return { id: Number(row.id), name, price: decimal(priceOf(row, currency), currency), available_quantity };
  };
  const isOffered = (row: { eventId: string; active: boolean }) => row.eventId === event.id && row.active;
  const ticket = ticketTypes(world)
    .all((row) => isOffered(row) && row.kind === "ticket")
    .map((row) => entry(row, typeNameOf(world, row.id), stockOf(world, row)));
  const addon = addOns(world)
    .all(isOffered)
    .map((row) => entry(row, fullAddOnNameOf(world, row), addOnStockOf(world, row)));
  return { ticket, addon };
}

/** Several lines may name one item: the line with which they pass its stock is the one refused. */
function itemProblems(world: World, { eventId, items }: BulkInvoiceRow): Problems {
  const catalogue = catalogueOf(world, world.events.find(eventId)!);
  return rowProblems("items", items, (item) => {
    // Fees aren't in the catalogue, so they have no entry and are excused from the check below
    // that one exists.
    const entry = item.type === "fee" ? undefined : catalogue[item.type]?.find(({ id }) => id === item.id);
    // Takes the lines for the same item up to and including this one. With 10 left and lines of 6
    // and 5, the first sum is 6 and passes; the second is 11, so the second line is refused.
    const soFar = items
      .slice(0, items.indexOf(item) + 1)
      .filter(({ type, id }) => type === item.type && id === item.id);
    // Fees, unknown items and unlimited stock all get Infinity, so the sum never passes it.
    const left = entry?.available_quantity ?? Infinity;
    return {
      id: !entry && item.type !== "fee" && "This isn't on sale any more",
      quantity:
        countProblem(item.quantity, 1) || (sum(soFar, ({ quantity }) => quantity) > left && `Only ${left} left`),
      custom_price: !(Number.isFinite(item.unit_price) && item.unit_price >= 0) && "Must be 0 or more",
    };
  });
}

/**
 * Holds just what decides the price, so that two lists of items can be compared as text. Totals
 * are left out, but the order of the lines counts.
 */
const termsOf = (items: BulkInvoiceItem[]) =>
  JSON.stringify(items.map(({ type, id, quantity, unit_price }) => [type, id, quantity, unit_price]));

/**
 * The unit price is turned into minor units before multiplying, so the total is a multiple of the
 * amount charged. In a currency with cents, 19.99 times 3 is 1999 × 3 = 5997, or 59.97.
 */
const totalled = (items: BulkInvoiceItem[], currency: string) =>
  items.map((item) => ({
    ...item,
    total_price: decimal(toMinor(item.unit_price, currency) * item.quantity, currency),
  }));

function show(world: World, row: BulkInvoiceRow) {
  // The payer's token and two internal marks are taken out so that `own` doesn't carry them into
  // the answer. A missing order or delegation ends as null, since `||` replaces both 0 and NaN.
  const { eventId, orderId = "", token: _token, payment: _payment, isForBooking: _isForBooking, ...own } = row;
  const { subtotal, tax, total } = amountsOf(row);
  return {
    ...own,
    event_id: Number(eventId),
    shop_order_id: Number(orderId) || null,
    inventory_delegation_id: Number(delegationOfOrder(world, orderId)?.id) || null,
    subtotal_amount: toDecimal(subtotal, row.currency),
    tax_amount: toDecimal(tax, row.currency),
    total_amount: toDecimal(total, row.currency),
  };
}

/**
 * A declined payment may be tried again, so "failed" is payable as well as "open".
 */
const isPayable = (world: World, row: BulkInvoiceRow) => ["open", "failed"].includes(trueStatusOf(world, row));

function takePayment(world: World, invoice: BulkInvoiceRow, payment: "paid" | "failed"): void {
  const order = findOrder(world, invoice.orderId);
  // Only the payment is noted here. `status` stays as it was until refreshBulkInvoice runs, after
  // NOTICE_DELAY or through the refresh route.
  invoice.payment = payment;
  world.clock.after(NOTICE_DELAY, () => refreshBulkInvoice(world, invoice));
  // A declined card, or an invoice without an order, leaves nothing more to do. Otherwise the
  // order becomes paid and its tickets go out at once, without waiting for the invoice's refresh.
  if (!order || payment === "failed") return;
  changeOrder(world, order, { status: "Paid" });
  sendTickets(world, order);
}

function payerPage(world: World, invoice: BulkInvoiceRow) {
  // The true status is used so that the payer sees the result straight after paying, before the
  // stored status has caught up.
  const status = trueStatusOf(world, invoice);
  return outsidePage(
    `Invoice ${invoice.invoice_number}`,
    html`<article>
        <h2>${world.events.find(invoice.eventId)?.displayName}</h2>
        <small>For ${invoice.customer_company || invoice.customer_name}</small>
        ${statementOf(invoice).map((line) => html`<p>${line}</p>`)}
      </article>
      ${status === "paid" && html`<p class="card good">This invoice is paid.</p>`}
      ${status === "void" && html`<p class="card bad">This invoice has been voided. There is nothing to pay.</p>`}
      ${status === "failed" && html`<p role="alert" class="card bad">The card was declined. Try again.</p>`}
      ${
        isPayable(world, invoice) &&
        html`<form method="post">
          <div class="row">
            <button name="payment" value="paid">Pay</button>
            <button name="payment" value="failed" class="quiet">Pay with a card that is declined</button>
          </div>
        </form>`
      }`,
  );
}

export function addBulkInvoiceRoutes(api: Api): void {
  const { app, world } = api;

  app.get(`/api/${PATH}/available-items`, (c) => {
    const event = eventFor(c, "event.manage");
    const { ticket, addon } = catalogueOf(world, event);
    const { tax_class_id, tax_class } = taxAt(world, event.id, mainCurrencyOf(event));
    // Only the first rate of the tax class is offered. Without one, `tax_info` is undefined.
    const [tax] = tax_class?.rates ?? [];
    const tax_info = tax && { tax_name: tax.tax_name, tax_rate: tax.rate, tax_class_id };
    const offer = { id: event.id, ticket_types: ticket, addons: addon, tax_info };
    return c.json({ data: toResource("available_items", offer) });
  });

  const resource = addResource(api, {
    path: PATH,
    table: bulkInvoices,
    may: "event.manage",
    only: ["list", "read", "create", "change"],
    type: "bulk_invoice",
    fields: {
      customer_name: "",
      customer_email: "",
      customer_company: "",
      description: "",
      notes: "",
      due_date: null,
      items: [],
    },
    show: (row) => show(world, row),
    check(row, { before }) {
      // `before` is missing when an invoice is created, so these two checks concern changes only.
      if (before && before.status !== "draft") throw new Refusal(422, "Only a draft can be changed");
      // The booking decides these items, so their terms must stay the same, while the customer's
      // details and the notes of a draft can still change. For the same reason the stock isn't
      // checked for such an invoice below.
      if (before?.isForBooking && termsOf(before.items) !== termsOf(row.items))
        throw new Refusal(
          422,
          "These items belong to a group booking. Void the invoice and change the booking instead",
        );
      return {
        customer_email: emailProblem(row.customer_email),
        customer_name: !row.customer_name.trim() && "Required",
        due_date: row.due_date !== null && !/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(row.due_date) && "Must be a date",
        items: !row.items.length && "Add at least one item",
        ...(!row.isForBooking && itemProblems(world, row)),
      };
    },
    // The currency is settled once, when the invoice is created. Later changes use the one in the
    // row, even if the event's main currency is different by then.
    onCreate({ eventId, items }, { user }) {
      const currency = mainCurrencyOf(world.events.find(eventId)!);
      const opening = openingOf(world, bulkInvoices(world).all().length);
      return {
        ...opening,
        ...taxAt(world, eventId, currency),
        currency,
        created_by: { name: nameOf(user) },
        items: totalled(items, currency),
      };
    },
    // Totals are worked out again on every change, so a `total_price` that was sent along doesn't
    // count.
    onChange: ({ items, currency }) => ({ items: totalled(items, currency) }),
  });

  resource.addAction("send", (row) => sendBulkInvoice(world, row));

  resource.addAction("void", (row, { sent }) => {
    // Uses the true status because a payment may have been made that `status` doesn't show yet.
    if (trueStatusOf(world, row) === "paid")
      throw new Refusal(422, "This invoice has been paid, so it can't be voided");
    if (row.status === "void") throw new Refusal(422, "This invoice has been voided already");
    // A reason that isn't text counts as missing and is refused like a blank one.
    const reason = typeof sent.reason === "string" ? sent.reason.trim() : "";
    refuseFields({ reason: !reason && "Required" });
    const order = findOrder(world, row.orderId);
    const news = voidNewsOf([row]);
    // An order with live items is cancelled, and the news goes along with that. A booking's order
    // is left alone. In the remaining cases the customer is written to directly, but only if the
    // invoice has a token and so a page where it could be paid.
    if (order && !row.isForBooking && itemsOf(order).some(isLive)) cancelOrder(world, order, { news });
    // Another invoice may follow, and only one of them is to be paid.
    else if (row.token)
      sendMessage(world, { to: row.customer_email, subject: `Invoice ${row.invoice_number} is void`, text: news });
    row.status = "void";
    if (order) followPasses(world, order);
    return { void_reason: reason };
  });

  resource.addAction("create-delegation", (row) => {
    const order = findOrder(world, row.orderId);
    // Reads the stored status, unlike the void action, so a fresh payment counts here only after
    // the invoice has been refreshed.
    if (row.status !== "paid") throw new Refusal(422, "Only a paid invoice can be delegated");
    if (!order?.tickets.some(isLive)) throw new Refusal(422, "This invoice has no tickets to delegate");
    delegateOrder(world, order, row.customer_company || row.customer_name);
  });

  app.post(`/api/${PATH}/:id/refresh`, async (c) => {
    const row = await resource.rowFor(c);
    // Has to be read first, because the refresh changes this same row.
    const old_status = row.status;
    refreshBulkInvoice(world, row);
    const refreshed = { ...show(world, row), old_status, status_changed: row.status !== old_status };
    return c.json({ data: toResource("bulk_invoice", refreshed) });
  });

  app.on(["GET", "POST"], `${PAYER_PATH}/:token`, async (c) => {
    const [invoice] = bulkInvoices(world).all(({ token }) => token === c.req.param("token"));
    if (!invoice) return c.html(outsidePage("Invoice", html`<p class="card">This link doesn't work.</p>`), 404);
    if (c.req.method === "GET") return c.html(payerPage(world, invoice));
    const { payment } = await readForm(c);
    // Any value other than "paid" counts as a declined card. If the invoice has been paid or
    // voided since the page was opened, nothing is taken and the redirect shows how it stands now.
    if (isPayable(world, invoice)) takePayment(world, invoice, payment === "paid" ? "paid" : "failed");
    // With 303 the browser fetches the page by GET, so reloading it doesn't send the payment
    // again.
    return c.redirect(c.req.path, 303);
  });
}
