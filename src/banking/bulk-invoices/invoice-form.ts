/*
 * Holds the rules of the bulk invoice form, from its starting values to the body that is sent.
 * Values start from defaults or from an existing invoice, and lines then take their items from the
 * catalogue. Form values keep quantities and typed prices as strings, and sums are made in minor
 * units. The form's totals and the body both price a line through the same function, so what the
 * user sees and what is sent agree. Validation is separate and has to run before the body is
 * built, because pricing replaces unreadable input with a fallback instead of failing.
 */
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { isValidEmail } from "@/kit/values/email-address";
import { DEFAULT_TAX_NAME, linesOf, sumUp, taxOf } from "./bulk-invoice";
import type { BulkInvoice, BulkInvoiceAvailableItems } from "./bulk-invoice";

export interface InvoiceLine {
  /** "ticket", "addon", or "fee" for a trader fee. */
  type: string;
  id: string;
  /** This and the price are "NaN" where they can't be read. */
  quantity: string;
  /** Null takes the catalogue's price. */
  custom_price: string | null;
  name: string;
  original_price: number | null;
}

/**
 * A new form holds this very object, so a change to a line has to copy it, as withItem does.
 */
export const NEW_LINE: InvoiceLine = {
  type: "",
  id: "",
  quantity: "1",
  custom_price: null,
  name: "",
  original_price: null,
};

export const newValues = (currency: string, { taxInfo }: BulkInvoiceAvailableItems) => ({
  customer_email: "",
  customer_name: "",
  customer_company: "",
  description: "",
  notes: "",
  currency,
  /** A day, or "". */
  due_date: "",
  tax_rate: taxInfo.taxRate,
  tax_name: taxInfo.taxName || DEFAULT_TAX_NAME,
  tax_class_id: taxInfo.taxClassId,
  items: [NEW_LINE],
});
/**
 * Derived from newValues, so a field added there is required of valuesOf too, and bodyOf sends it
 * along through its spread.
 */
export type InvoiceValues = ReturnType<typeof newValues>;

export const valuesOf = (invoice: BulkInvoice, eventCurrency: string): InvoiceValues => {
  const currency = invoice.currency || eventCurrency;
  // The invoice's own price goes into custom_price, which pricingOf prefers, so a later change in
  // the catalogue leaves an existing invoice's prices alone.
  return {
    customer_email: invoice.customerEmail,
    customer_name: invoice.customerName,
    customer_company: invoice.customerCompany,
    description: invoice.description,
    notes: invoice.notes,
    currency,
    due_date: invoice.dueDate.slice(0, 10),
    tax_rate: taxOf(invoice).rate,
    tax_name: taxOf(invoice).name,
    tax_class_id: invoice.taxClassId,
    items: linesOf({ ...invoice, currency }).map(({ price, originalPrice, quantity, ...line }) => ({
      ...line,
      quantity: String(quantity),
      custom_price: minorToDecimal(price, currency),
      original_price: originalPrice,
    })),
  };
};

/** Plain decimals only: no sign, no exponent. */
function parseBulkPrice(value: string | number | null): number | null {
  if (typeof value === "number") return Number.isFinite(value) ? value : null;
  // "12", "12." and ".5" pass; "-3", "1e3" and "NaN" give null.
  return /^(\d+\.?\d*|\.\d+)$/.test(value?.trim() ?? "") ? Number(value) : null;
}

/**
 * A fee has no catalogue entries, so entryOf finds nothing for it and its name and price come from
 * the line.
 */
export const entriesOf = (catalogue: BulkInvoiceAvailableItems, type: string) =>
  type === "ticket" ? catalogue.ticketTypes : type === "addon" ? catalogue.addons : [];

export const entryOf = (catalogue: BulkInvoiceAvailableItems, line: Pick<InvoiceLine, "type" | "id">) =>
  entriesOf(catalogue, line.type).find(({ id }) => id === line.id);

/** The line with another item: that one's list price comes with it, while a price that was agreed upon stays. */
export function withItem(
  line: InvoiceLine,
  catalogue: BulkInvoiceAvailableItems,
  type: string,
  id: string,
): InvoiceLine {
  const entry = entryOf(catalogue, { type, id });
  const listed = line.original_price ?? entryOf(catalogue, line)?.price;
  // Compared as numbers: with a list price of 25, "25.00" counts as the list price and is cleared,
  // while "20" is kept for the new item.
  const custom_price = Number(line.custom_price) === listed ? null : line.custom_price;
  return { ...line, type, id, name: entry?.name ?? "", original_price: entry?.price ?? null, custom_price };
}

/** The price of one in minor units, and how many. */
export function pricingOf(line: InvoiceLine, catalogue: BulkInvoiceAvailableItems, currency: string) {
  // The typed price wins, then the catalogue's, then the one stored on the line, which still
  // prices an item that has left the catalogue.
  const price = parseBulkPrice(line.custom_price) ?? entryOf(catalogue, line)?.price ?? line.original_price;
  return { price: decimalToMinor(price, currency) ?? 0, quantity: Number(line.quantity) || 0 };
}

export const formTotalsOf = ({ items, currency, tax_rate }: InvoiceValues, catalogue: BulkInvoiceAvailableItems) =>
  sumUp(
    items.map((line) => pricingOf(line, catalogue, currency)),
    tax_rate,
  );

function priceProblem(typed: string | null, currency: string) {
  if (typed === null || decimalToMinor(parseBulkPrice(typed), currency) !== null) return undefined;
  // "-5" is below zero and gets its own message; "abc" becomes NaN, which compares as false, and
  // is called invalid.
  return Number(typed) < 0 ? "pricePositive" : "priceInvalid";
}

/** The messages by field, in the words that `say` gives for their keys. */
export function checkInvoice(values: InvoiceValues, say: (key: string) => string) {
  const email = values.customer_email.trim();
  const priceMessage = (line: InvoiceLine) => {
    const problem = priceProblem(line.custom_price, values.currency);
    return problem && say(problem);
  };
  // The quantity test is negated so that NaN, which fails the comparison, gets a message as well.
  // "0.5" is refused and "1.5" passes.
  const lines = values.items.map((line) => ({
    type: !line.type && say("required"),
    id: !line.id && line.type !== "fee" && say("required"),
    quantity: line.quantity ? !(Number(line.quantity) >= 1) && say("quantityMin") : say("required"),
    custom_price: priceMessage(line),
  }));
  return {
    customer_email: email ? !isValidEmail(email) && say("invalidEmail") : say("required"),
    customer_name: !values.customer_name.trim() && say("required"),
    items: lines.length ? lines : say("atLeastOneItem"),
  };
}

export function bodyOf(values: InvoiceValues, catalogue: BulkInvoiceAvailableItems) {
  const { currency, due_date } = values;
  const decimal = (minor: number) => Number(minorToDecimal(minor, currency));
  const { subtotal, tax, total } = formTotalsOf(values, catalogue);
  const items = values.items.map((line) => {
    const entry = entryOf(catalogue, line);
    const { price, quantity } = pricingOf(line, catalogue, currency);
    // The line's total is multiplied in minor units before conversion: 1250 times 3 is 3750, sent
    // as 37.5 in a currency with two decimals.
    return {
      type: line.type,
      id: Number(line.id),
      name: entry?.name ?? line.name,
      quantity,
      unit_price: decimal(price),
      total_price: decimal(price * quantity),
      custom_price: decimal(price),
      original_price: line.original_price ?? entry?.price ?? decimal(price),
      price_override_reason: line.custom_price === null ? null : "",
    };
  });
  // The spread comes first so that the trimmed, converted and computed fields below replace the
  // form's raw ones. A due day runs to its last second.
  return {
    ...values,
    customer_email: values.customer_email.trim(),
    due_date: due_date ? `${due_date} 23:59:59` : null,
    items,
    subtotal_amount: decimal(subtotal),
    tax_amount: decimal(tax),
    total_amount: decimal(total),
  };
}
