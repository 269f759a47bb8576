/*
 * Turns an invoice or a customer's id into the badge or short text that stands for it on screen.
 * Status, payment and due day are judged by the functions in invoice-rules, so an empty or oddly
 * cased status is settled there and not here. A dash stands where there is nothing to tell.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { useBillingCustomer, type BankingInvoice } from "./billing";
import { dueDayOf, isOverdue, isPaid, statusOf } from "./invoice-rules";

export function InvoiceStatusPill({ status }: { status: string }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.status" });
  const known = statusOf({ status });
  if (known === "FINALIZED") return <Badge text={t("finalised")} variant="success" />;
  if (known === "VOIDED") return <Badge text={t("voided")} variant="silver" />;
  // A status outside the three known ones is shown just as it came.
  return <Badge text={known === "DRAFT" ? t("draft") : status} />;
}

/** Only a finalised invoice is paid or unpaid. */
export function InvoicePayment({ invoice }: { invoice: BankingInvoice }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.status" });
  if (statusOf(invoice) !== "FINALIZED") return "—";
  // Asked before the payment status, as a paid date alone is proof enough and the status may be
  // empty.
  if (isPaid(invoice)) return <Badge text={t("paid")} variant="success" />;
  if (!invoice.paymentStatus) return "—";
  return isOverdue(invoice) ? (
    <Badge text={t("overdue")} variant="danger" />
  ) : (
    <Badge text={t("unpaid")} variant="pending" />
  );
}

export function InvoiceDue({ invoice }: { invoice: BankingInvoice }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices" });
  const format = useFormat();
  if (invoice.dueAt) return format.venueDay(dueDayOf(invoice));
  // Zero days is still a term and is told; only null gives the dash.
  return invoice.daysUntilDue === null ? "—" : t("dueInDays", { count: invoice.daysUntilDue });
}

export function CustomerName({ brandId, customerId }: { brandId: string; customerId: string }) {
  const { t } = useTranslation("banking", { keyPrefix: "billingCustomers" });
  const { data: customer, isLoading } = useBillingCustomer(brandId, customerId);
  if (customer) return customer.name || t("fallbackName");
  // Once loading has ended without a customer, the bare id is better than nothing.
  return isLoading ? "…" : customerId || "—";
}
