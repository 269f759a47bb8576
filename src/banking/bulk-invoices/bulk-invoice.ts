// A bulk invoice bills one customer for an event's tickets and add-ons in quantity. The API writes amounts as decimals.
import { apiClient } from "@/kernel/api/api-client";
import { id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import type { Event } from "@/kernel/events/event";
import { dayAt } from "@/kernel/events/event-time";
import { readDate } from "@/kernel/format/dates";
import { decimalToMinor } from "@/kernel/format/minor-units";
import type { Attempt } from "@/kernel/form/useWrite";

const price = optional(number);

/** The platform has written a line in several forms over time. */
const StoredItem = record({
  id: text,
  type: text,
  itemType: text,
  itemId: text,
  ticketTypeId: text,
  addonId: text,
  name: text,
  itemName: text,
  quantity: optional(number),
  customPrice: price,
  unitPrice: price,
  price,
  originalPrice: price,
});
type StoredItem = Infer<typeof StoredItem>;

export const BulkInvoice = record({
  id,
  invoiceNumber: text,
  status: text,
  customerName: text,
  customerEmail: text,
  customerCompany: text,
  description: text,
  notes: text,
  currency: text,
  dueDate: moment,
  createdAt: moment,
  paidAt: moment,
  createdBy: record({ name: text }),
  taxClass: record({ rates: list(record({ taxName: text, rate: number })) }),
  taxClassId: optional(number),
  taxName: text,
  taxRate: number,
  items: list(StoredItem),
  subtotalAmount: price,
  taxAmount: price,
  totalAmount: price,
  voidReason: text,
  shopOrderId: text,
  inventoryDelegationId: text,
});
export type BulkInvoice = Infer<typeof BulkInvoice>;

const Entry = record({ id, name: text, price: number, availableQuantity: optional(number) });

export const BulkInvoiceAvailableItems = record({
  ticketTypes: list(Entry),
  addons: list(Entry),
  taxInfo: record({ taxName: text, taxRate: number, taxClassId: optional(number) }),
});
export type BulkInvoiceAvailableItems = Infer<typeof BulkInvoiceAvailableItems>;

export const invoicesPath = (eventId: string, ...more: string[]) =>
  ["event", eventId, "bulk-invoices", ...more.map(encodeURIComponent)].join("/");

/** The pages lie where the records do. */
export const invoicesAddress = (eventId: string, ...more: string[]) => `/${invoicesPath(eventId, ...more)}`;

export const bulkInvoicesQuery = (eventId: string) => listQuery({ path: invoicesPath(eventId), of: BulkInvoice });

export const bulkInvoiceQuery = (eventId: string, invoiceId: string) =>
  recordQuery({ path: invoicesPath(eventId, invoiceId), of: BulkInvoice });

export const availableItemsQuery = (eventId: string) =>
  recordQuery({ path: invoicesPath(eventId, "available-items"), of: BulkInvoiceAvailableItems });

export const sendBulkInvoice = (eventId: string, invoiceId: string, attempt: Attempt) =>
  apiClient.post(invoicesPath(eventId, invoiceId, "send"), {}, attempt);

function referenceOf({ itemType, itemId, ticketTypeId, addonId, type, id: ownId }: StoredItem) {
  const isSet = (reference: string) => reference !== "" && reference !== "null";
  const named = (kind: string) => (kind === "ticket_type" ? "ticket" : kind);
  if (itemType && itemId) return { type: named(itemType), id: itemId };
  if (isSet(ticketTypeId)) return { type: "ticket", id: ticketTypeId };
  if (isSet(addonId)) return { type: "addon", id: addonId };
  return { type: named(type), id: type && (itemId || ownId) };
}

/** An invoice's lines in one form, with the price of one in minor units. */
export const linesOf = ({ items, currency }: BulkInvoice) =>
  items.map((item) => ({
    ...referenceOf(item),
    name: item.itemName || item.name,
    quantity: Math.trunc(item.quantity ?? 1),
    price: decimalToMinor(item.customPrice ?? item.unitPrice ?? item.price, currency) ?? 0,
    originalPrice: item.originalPrice,
  }));

export const DEFAULT_TAX_NAME = "Tax";

/** The rate of the event's tax class, else the one that the invoice was saved with. */
export function taxOf({ taxClass, taxName, taxRate }: BulkInvoice) {
  const first = taxClass.rates[0] ?? { taxName, rate: taxRate };
  return { name: first.taxName || DEFAULT_TAX_NAME, rate: first.rate };
}

/** In minor units. The rate is a percentage, and the tax is rounded once, on the subtotal. */
export function sumUp(lines: { price: number; quantity: number }[], rate: number) {
  const subtotal = lines.reduce((sum, line) => sum + line.price * line.quantity, 0);
  const tax = Math.round(Number(((subtotal * rate) / 100).toFixed(6)));
  return { subtotal, tax, total: subtotal + tax };
}
export type Totals = ReturnType<typeof sumUp>;

/** What the server has billed, where it says so. */
export function totalsOf(invoice: BulkInvoice): Totals {
  const own = sumUp(linesOf(invoice), taxOf(invoice).rate);
  const minor = (amount: number | null) => decimalToMinor(amount, invoice.currency);
  return {
    subtotal: minor(invoice.subtotalAmount) ?? own.subtotal,
    tax: minor(invoice.taxAmount) ?? own.tax,
    total: minor(invoice.totalAmount) ?? own.total,
  };
}

const PROCESSING_MS = 300_000;

/** A payment that failed on a new invoice may still go through. */
export function isProcessingPayment({ status, createdAt }: BulkInvoice, now = Date.now()): boolean {
  const created = readDate(createdAt, "UTC");
  return status === "failed" && !!created && now - created.getTime() < PROCESSING_MS;
}

/** Its due day is over at the event's venue, and nobody has paid. */
export const isOverdue = ({ status, dueDate }: BulkInvoice, { timezone }: Pick<Event, "timezone">): boolean =>
  ["open", "failed"].includes(status) && !!dueDate && dueDate.slice(0, 10) < dayAt(timezone);

/** What can be done with an invoice in its state. */
export function abilitiesOf(invoice: BulkInvoice) {
  const { status, inventoryDelegationId } = invoice;
  const isUnpaid = ["open", "failed", "uncollectible"].includes(status);
  return {
    isDraft: status === "draft",
    /** Customers lose their bill, and can't pay without it. */
    mayResend: isUnpaid,
    mayRefresh: isUnpaid,
    mayVoid: isUnpaid || status === "draft",
    mayDelegate: status === "paid" && !inventoryDelegationId,
  };
}
