import { addDays } from "date-fns";
import { isSame } from "@/kernel/form/form-values";
import { asDayText } from "@/kit/date-picker/date-values";
import { periodDays } from "@/kit/date-picker/period";
import { toWireAmount } from "../amounts";
import type { BankingInvoice, BillingCustomer } from "./billing";

export const statusOf = ({ status }: Pick<BankingInvoice, "status">): string => status.toUpperCase() || "DRAFT";
export const isDraft = (invoice: BankingInvoice): boolean => statusOf(invoice) === "DRAFT";
export const isPaid = ({ paymentStatus }: BankingInvoice): boolean => paymentStatus.toUpperCase() === "PAID";
export const awaitsPayment = (invoice: BankingInvoice): boolean =>
  statusOf(invoice) === "FINALIZED" && !isPaid(invoice);
export const dueDayOf = ({ dueAt }: BankingInvoice): string => dueAt.split("T")[0]!;

export const isOverdue = (invoice: BankingInvoice, today = asDayText(new Date())): boolean =>
  awaitsPayment(invoice) && !!invoice.dueAt && dueDayOf(invoice) < today;

/** A period as the bracketed bounds of a list's filter. */
export function boundsOf(name: string, period = "") {
  const { from, to } = periodDays(period);
  return { [`${name}[gte]`]: from, [`${name}[lte]`]: to };
}

/** The first and the last due day of each choice, in days from today. */
export const DUE_WINDOWS: Record<string, (number | undefined)[]> = {
  past: [undefined, -1],
  week: [0, 7],
  month: [0, 30],
};

export function dueBoundsOf(due = "") {
  const [from, to] = (Object.hasOwn(DUE_WINDOWS, due) ? DUE_WINDOWS[due]! : []).map((days) =>
    days === undefined ? days : asDayText(addDays(new Date(), days)),
  );
  return { "due_date[gte]": from, "due_date[lte]": to };
}

export const invoiceDraftOf = (invoice?: BankingInvoice) => ({
  billing_customer_id: invoice?.billingCustomerId ?? "",
  memo: invoice?.memo ?? "",
  collection_method: invoice?.collectionMethod || "CHARGE_ON_CHECKOUT",
  days_until_due_type: invoice?.dueAt ? "date" : typeof invoice?.daysUntilDue === "number" ? "days" : "none",
  days_until_due: invoice?.daysUntilDue ?? null,
  due_date_string: invoice ? dueDayOf(invoice) : "",
});
export type InvoiceDraft = ReturnType<typeof invoiceDraftOf>;

/** What is empty is left out, unless it held something before: then null clears it. */
const withCleared = (body: Record<string, unknown>, before: Record<string, unknown> = {}) =>
  Object.fromEntries(Object.entries(body).filter(([key, value]) => value !== null || (before[key] ?? "") !== ""));

export function invoiceBodyOf(draft: InvoiceDraft, before?: BankingInvoice) {
  const { days_until_due_type: rule, due_date_string: day } = draft;
  return withCleared(
    {
      billing_customer_id: draft.billing_customer_id,
      memo: draft.memo.trim() || null,
      collection_method: draft.collection_method,
      days_until_due: rule === "days" ? draft.days_until_due : null,
      due_at: rule === "date" && day ? `${day}T00:00:00+0000` : null,
    },
    { memo: before?.memo, days_until_due: before?.daysUntilDue, due_at: before?.dueAt },
  );
}

/** A line is priced from the catalogue, or by the amount that is typed. */
export const NEW_LINE = { price_id: "", description: "", quantity: 1 as number | null, unit_amount: "" };
export type LineDraft = typeof NEW_LINE;

export const lineBodyOf = ({ price_id, description, quantity, unit_amount }: LineDraft, currency: string) => ({
  description: description.trim(),
  quantity,
  ...(price_id ? { price_id } : { price: { unit_amount: toWireAmount(unit_amount, currency) } }),
});

export const isPhoneNumber = (typed: string): boolean => /^\+?[\d\s()-]+$/.test(typed.trim());

export const customerDraftOf = (customer?: BillingCustomer) => ({
  type: customer?.type || "INDIVIDUAL",
  name: customer?.name ?? "",
  email: customer?.email ?? "",
  phone_number: customer?.phoneNumber ?? "",
  description: customer?.description ?? "",
  nickname: customer?.nickname ?? "",
  address: customer?.address ?? { address_line1: "", suburb: "", state: "", postcode: "", country_code: "" },
});
export type CustomerDraft = ReturnType<typeof customerDraftOf>;

/** The texts of a form, trimmed, as `withCleared` sends them. */
export const textsBodyOf = (texts: Record<string, string>, before?: Record<string, unknown>) =>
  withCleared(Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, text.trim() || null])), before);

export function customerBodyOf({ address, ...texts }: CustomerDraft, before?: BillingCustomer) {
  const isMoved = !isSame(address, before?.address);
  const parts = Object.entries({
    address: isMoved ? textsBodyOf(address, before?.address) : {},
    metadata: before?.metadata ?? {},
  });
  return {
    ...textsBodyOf(texts, before && customerDraftOf(before)),
    ...Object.fromEntries(parts.filter(([, part]) => Object.keys(part).length)),
  };
}
