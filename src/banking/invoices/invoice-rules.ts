/*
 * Decides what state an invoice is in, which days a due filter covers, and what is sent when an
 * invoice, a line or a customer is saved. Records become drafts of plain form values, and the body
 * functions compare an edited draft with the draft of the saved record. In a body, null empties a
 * field, while a value that was empty before and still is gets left out.
 */
import { addDays } from "date-fns";
import { changesOf, isSame, isSameOnceSaved } from "@/kernel/form/form-values";
import { asDayText } from "@/kit/date-picker/date-values";
import { toWireAmount } from "../money/amounts";
import type { BankingInvoice, BillingCustomer } from "./billing";

/**
 * Capitals make the comparisons safe from the sender's casing; an empty status counts as a draft.
 */
export const statusOf = ({ status }: Pick<BankingInvoice, "status">): string => status.toUpperCase() || "DRAFT";
export const isDraft = (invoice: BankingInvoice): boolean => statusOf(invoice) === "DRAFT";
/**
 * Either sign is enough: a paid date counts even where the payment status is empty.
 */
export const isPaid = ({ paidAt, paymentStatus }: BankingInvoice): boolean =>
  !!paidAt || paymentStatus.toUpperCase() === "PAID";
export const awaitsPayment = (invoice: BankingInvoice): boolean =>
  statusOf(invoice) === "FINALIZED" && !isPaid(invoice);
/**
 * Cuts the text and converts no time zone, so "2027-03-10T09:00:00Z" is 2027-03-10 everywhere. An
 * empty date stays empty.
 */
export const dueDayOf = ({ dueAt }: BankingInvoice): string => dueAt.split("T")[0]!;

/**
 * Days written year first compare correctly as text. An invoice that is due today isn't past due
 * yet.
 */
export const isPastDue = (invoice: BankingInvoice, today = asDayText(new Date())): boolean =>
  !!invoice.dueAt && dueDayOf(invoice) < today;
/**
 * Without a payment status nothing is called overdue, though the invoice may still await payment.
 */
export const isOverdue = (invoice: BankingInvoice, today?: string): boolean =>
  !!invoice.paymentStatus && awaitsPayment(invoice) && isPastDue(invoice, today);

/** The first and the last due day of each choice, in days from today. */
export const DUE_WINDOWS: Record<string, (number | undefined)[]> = {
  past: [undefined, -1],
  week: [0, 7],
  month: [0, 30],
};

/**
 * On 10 March 2027 "week" gives 2027-03-10 to 2027-03-17, and "past" gives no start and ends on
 * 2027-03-09. An unknown choice leaves both bounds undefined; hasOwn keeps inherited names such as
 * "constructor" from being looked up.
 */
export function dueBoundsOf(due = "") {
  const [from, to] = (Object.hasOwn(DUE_WINDOWS, due) ? DUE_WINDOWS[due]! : []).map((days) =>
    days === undefined ? days : asDayText(addDays(new Date(), days)),
  );
  return { "due_date[gte]": from, "due_date[lte]": to };
}

/**
 * A due date wins where the invoice holds both a date and a number of days. Zero days still counts
 * as "days".
 */
export const invoiceDraftOf = (invoice?: BankingInvoice) => ({
  billing_customer_id: invoice?.billingCustomerId ?? "",
  memo: invoice?.memo ?? "",
  collection_method: invoice?.collectionMethod || "CHARGE_ON_CHECKOUT",
  days_until_due_type: invoice?.dueAt ? "date" : typeof invoice?.daysUntilDue === "number" ? "days" : "none",
  days_until_due: invoice?.daysUntilDue ?? null,
  due_date_string: invoice ? dueDayOf(invoice) : "",
});
export type InvoiceDraft = ReturnType<typeof invoiceDraftOf>;

type Body = Record<string, unknown>;

/** What is filled in, with null for what was emptied. */
const filledIn = (body: Body, saved: Body = {}): Body =>
  Object.fromEntries(Object.entries(body).filter(([name, value]) => (value ?? saved[name] ?? null) !== null));

/**
 * Brings a draft to the form in which it is sent, keeping only the due value that its rule calls
 * for. "days" without a number therefore equals "none".
 */
const termsOf = ({ days_until_due_type: rule, due_date_string: day, ...draft }: InvoiceDraft) => ({
  billing_customer_id: draft.billing_customer_id,
  memo: draft.memo.trim() || null,
  collection_method: draft.collection_method,
  days_until_due: rule === "days" ? draft.days_until_due : null,
  due_at: rule === "date" && day ? `${day}T00:00:00+0000` : null,
});

/** A saved invoice is sent whole, as what is left out may be emptied; nothing where nothing has changed. */
export function invoiceBodyOf(draft: InvoiceDraft, saved?: InvoiceDraft): Body {
  const terms = termsOf(draft);
  if (!saved) return filledIn(terms);
  const before = termsOf(saved);
  if (isSame(before, terms)) return {};
  const { days_until_due, due_at } = terms;
  // Take an invoice with 7 days and a date, whose date is moved. termsOf has blanked the days on
  // both sides, so filledIn would leave them out and the 7 would not be cleared. Sending the pair
  // explicitly does that.
  const isDueMoved = before.days_until_due !== days_until_due || before.due_at !== due_at;
  // It may hold both, of which one counts.
  return { ...filledIn(terms, before), ...(isDueMoved && { days_until_due, due_at }) };
}

/** A line is priced from the catalogue, or by the amount that is typed. */
export const NEW_LINE = { price_id: "", description: "", quantity: 1 as number | null, unit_amount: "" };
export type LineDraft = typeof NEW_LINE;

/**
 * With a price id the typed amount is left out; without one it is converted for the given
 * currency.
 */
export const lineBodyOf = ({ price_id, description, quantity, unit_amount }: LineDraft, currency: string) => ({
  description: description.trim(),
  quantity,
  ...(price_id ? { price_id } : { price: { unit_amount: toWireAmount(unit_amount, currency) } }),
});

/**
 * Judges the characters alone. Empty text doesn't match.
 */
export const isPhoneNumber = (typed: string): boolean => /^\+?[\d\s()-]+$/.test(typed.trim());

/**
 * Without a customer this is the blank draft, against which customerBodyOf measures a new one.
 */
export const customerDraftOf = (customer?: BillingCustomer) => ({
  type: customer?.type || "INDIVIDUAL",
  name: customer?.name ?? "",
  email: customer?.email ?? "",
  phone_number: customer?.phoneNumber ?? "",
  description: customer?.description ?? "",
  nickname: customer?.nickname ?? "",
  /** Nobody edits it here. */
  metadata: customer?.metadata ?? {},
  address: customer?.address ?? { address_line1: "", suburb: "", state: "", postcode: "", country_code: "" },
});
export type CustomerDraft = ReturnType<typeof customerDraftOf>;

/**
 * Blank text becomes null, which filledIn then drops or keeps depending on the saved value.
 */
const trimmed = (texts: Record<string, string>): Body =>
  Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, text.trim() || null]));

/** Of a saved record only what has changed. */
export const textsBodyOf = (texts: Record<string, string>, saved?: typeof texts) =>
  saved ? changesOf(trimmed(saved), trimmed(texts)) : filledIn(trimmed(texts));

/** A saved customer is sent whole, too, but for an address that is as before. */
export function customerBodyOf(draft: CustomerDraft, saved = customerDraftOf()): Body {
  if (isSameOnceSaved(draft, saved)) return {};
  // Address and metadata are objects, and trimmed takes only texts, so they are handled apart.
  const { address, metadata, ...texts } = draft;
  const { address: known, metadata: _metadata, ...before } = saved;
  return {
    ...filledIn(trimmed(texts), trimmed(before)),
    ...(Object.keys(metadata).length && { metadata }),
    ...(!isSameOnceSaved(address, known) && { address: filledIn(trimmed(address), trimmed(known)) }),
  };
}
