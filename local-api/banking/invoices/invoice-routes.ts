/*
 * Adds the bank's invoice routes to the app, from draft to paid or void. A handler looks its
 * invoice up among the brand's own rows, has its status checked by draftOf or unpaidOf before a
 * change, and then changes the found row in place. Terms and lines can change only in a draft;
 * finalising numbers the invoice and sends it to the customer, after which it can be voided or
 * marked as paid. A failed check throws, so a handler must finish its checks before it writes.
 */
import type { Context } from "hono";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { isCurrency } from "../../sales/figures.ts";
import { toIso } from "../../times.ts";
import { BANK, bankFor } from "../account.ts";
import { awaitsPayment, billingCustomers, createInvoice, invoices, lineTotal, prices } from "../invoices.ts";
import { toCharge, toInvoiceAnswer, type InvoiceRow, type Line } from "../invoices.ts";
import { readMoney, toMoney } from "../money.ts";
import { bankPage, bankRefusal, refuseInvalid } from "../wire.ts";
import { emptied, isWithin, ownRow, ownRows, picked } from "./owned.ts";
import { sendInvoice } from "./payer-page.ts";

const INVOICES = `${BANK}/invoices`;
const ONE = `${INVOICES}/:id`;
/**
 * What a PUT replaces as a whole. Currency is left out and is taken only at creation, because the
 * amounts on the lines are bare minor units that would change their worth with it.
 */
const TERMS = ["billing_customer_id", "memo", "collection_method", "days_until_due", "due_at"];

interface SentLine extends Pick<Line, "id" | "description" | "quantity"> {
  price_id?: string;
  price?: { unit_amount?: string };
}

const toLineAnswers = ({ lines, currency }: InvoiceRow) =>
  lines.map((line) => ({
    ...picked({ ...line }, ["id", "description", "quantity"]),
    price: toCharge(line, currency),
    ...toMoney({ amount: lineTotal(line), currency }),
  }));

/**
 * Handlers that read a body call this after the await, so nothing else can finalise the invoice
 * between this check and their change.
 */
function draftOf(c: Context): InvoiceRow {
  const invoice = ownRow(c, invoices);
  if (invoice.status !== "DRAFT") throw bankRefusal(409, "INVOICE_NOT_DRAFT", "Only a draft invoice can be changed");
  return invoice;
}

function unpaidOf(c: Context): InvoiceRow {
  const invoice = ownRow(c, invoices);
  if (!awaitsPayment(invoice)) throw bankRefusal(409, "INVOICE_NOT_OPEN", "This invoice isn't waiting for a payment");
  return invoice;
}

/**
 * A PUT passes the stored invoice with the sent terms over it, so the currency is the stored one,
 * while a customer left out arrives as null and is refused.
 */
function checkTerms(c: Context, { billing_customer_id: customerId, currency }: Partial<InvoiceRow>): void {
  refuseInvalid({
    billing_customer_id: !ownRows(c, billingCustomers).some(({ id }) => id === customerId) && "Choose a customer",
    currency: !isCurrency(currency) && "Choose a currency we can bill in",
  });
}

/**
 * Returns these two fields and no others, since update-line-items spreads the result over a stored
 * line, whose id, amount and isFlat must survive. A quantity of 0, 1.5 or "2" is refused.
 */
function wordingOf({ description, quantity }: SentLine) {
  refuseInvalid({
    description: !description?.trim() && "Say what the line is for",
    quantity: !(Number.isInteger(quantity) && quantity > 0) && "The quantity must be a whole number above zero",
  });
  return { description: description.trim(), quantity };
}

/**
 * A price_id wins over a sent unit_amount. The amount is copied onto the line, in the invoice's
 * currency: "250.5" in GBP becomes 25050.
 */
function lineOf(c: Context, { currency }: InvoiceRow, sent: SentLine): Line {
  const price = sent.price_id ? ownRow(c, prices, sent.price_id) : undefined;
  if (price && (!price.active || price.currency !== currency))
    throw bankRefusal(409, "PRICE_NOT_USABLE", "This price is archived, or in another currency than the invoice");
  const { amount } = price ?? readMoney(sent.price?.unit_amount, currency);
  return { id: crypto.randomUUID(), ...wordingOf(sent), amount, isFlat: price?.isFlat };
}

export function addInvoiceRoutes({ app, world }: Api): void {
  const answer = (invoice: InvoiceRow) => ({ invoice: toInvoiceAnswer(world, invoice) });

  app.get(INVOICES, (c) => {
    const { status, payment_status: payment } = c.req.query();
    // A filter that the query leaves out is compared with the row's own value, so it lets the row
    // through.
    const found = ownRows(c, invoices)
      .map((row) => toInvoiceAnswer(world, row))
      .filter((row) => row.status === (status ?? row.status) && row.payment_status === (payment ?? row.payment_status))
      .filter((row) => isWithin(c, "created", row.created_at) && isWithin(c, "due_date", row.due_at));
    return c.json(bankPage(c, found, (row) => row, "pageFromZero"));
  });
  app.get(ONE, (c) => c.json(toInvoiceAnswer(world, ownRow(c, invoices))));
  app.post(INVOICES, async (c) => {
    const brandId = bankFor(c, "manage").brand.id;
    const sent = picked(await c.req.json(), [...TERMS, "currency"]) as Pick<
      InvoiceRow,
      "billing_customer_id" | "currency"
    >;
    checkTerms(c, sent);
    return c.json(answer(oncePerRequestKey(c, world, () => createInvoice(world, { ...sent, brandId }))), 201);
  });
  app.put(ONE, async (c) => {
    // Terms that the body leaves out become null: a body with only a customer and a memo clears
    // due_at, days_until_due and collection_method.
    const sent = { ...emptied(TERMS), ...picked(await c.req.json(), TERMS) };
    const invoice = draftOf(c);
    checkTerms(c, { ...invoice, ...sent });
    return c.json(answer(Object.assign(invoice, sent)));
  });
  app.delete(ONE, (c) => {
    invoices(world).remove(draftOf(c).id);
    return c.body(null, 204);
  });

  app.post(`${ONE}/finalize`, (c) => {
    const invoice = draftOf(c);
    if (!invoice.lines.length) throw bankRefusal(409, "INVOICE_EMPTY", "Add a line before you finalise this invoice");
    // Counts the brand's numbered invoices, void ones too, so seven give INV-0008. This relies on
    // DELETE taking drafts only: removing a numbered invoice would make a number come up twice.
    const issued = ownRows(c, invoices).filter(({ number }) => number).length;
    Object.assign(invoice, { status: "FINALIZED", number: `INV-${String(issued + 1).padStart(4, "0")}` });
    // A due date that was set by hand stays. The type check passes over the null that a PUT may
    // leave, while 0 days makes it due now.
    if (typeof invoice.days_until_due === "number")
      invoice.due_at ??= toIso(world.now().getTime() + invoice.days_until_due * DAY);
    // Comes after the number is set, as the message's subject quotes it.
    sendInvoice(world, invoice);
    return c.json(answer(invoice));
  });
  app.post(`${ONE}/void`, (c) => c.json(answer(Object.assign(unpaidOf(c), { status: "VOIDED" }))));
  // The money came another way, so nothing is posted.
  app.post(`${ONE}/mark_as_paid`, (c) => c.json(answer(Object.assign(unpaidOf(c), { paid_at: toIso(world.now()) }))));

  app.get(`${ONE}/line-items`, (c) => c.json({ data: { items: toLineAnswers(ownRow(c, invoices)) } }));
  app.post(`${ONE}/add-line-items`, async (c) => {
    const { line_items: sent = [] } = await c.req.json<{ line_items?: SentLine[] }>();
    const invoice = draftOf(c);
    // The lines are all built before push runs, so one refused line means that none is added.
    oncePerRequestKey(c, world, () => invoice.lines.push(...sent.map((line) => lineOf(c, invoice, line))));
    return c.json({ line_items: toLineAnswers(invoice) });
  });
  app.post(`${ONE}/update-line-items`, async (c) => {
    const { line_items: sent = [] } = await c.req.json<{ line_items?: SentLine[] }>();
    const invoice = draftOf(c);
    // Checks every sent line before any is changed. Where an id is sent twice, the last one
    // counts.
    const changes = new Map(sent.map((line) => [line.id, wordingOf(line)]));
    if ([...changes.keys()].some((lineId) => !invoice.lines.some(({ id }) => id === lineId)))
      throw bankRefusal(404, "LINE_ITEM_NOT_FOUND", "This line doesn't exist any more");
    invoice.lines = invoice.lines.map((line) => ({ ...line, ...changes.get(line.id) }));
    return c.json({ line_items: toLineAnswers(invoice) });
  });
  app.post(`${ONE}/delete-line-items`, async (c) => {
    const { line_item_ids: ids = [] } = await c.req.json<{ line_item_ids?: string[] }>();
    const invoice = draftOf(c);
    // Ids that match no line are passed over, so repeating the request gives the same 204.
    invoice.lines = invoice.lines.filter(({ id }) => !ids.includes(id));
    return c.body(null, 204);
  });
}
