/*
 * Shows where an invoice stands and what it comes to. The badges are worked out from the invoice
 * and the present time at each draw, and no timer here draws them again when a limit passes. The
 * totals are only formatted, not added up.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { isOverdue, isProcessingPayment, type BulkInvoice, type Totals } from "./bulk-invoice";

/**
 * The processing check comes first, as it covers a status that is stored as "failed". Such an
 * invoice reads as processing until it is five minutes old, and as failed from the next draw on.
 */
export function InvoiceStatusBadge({ invoice }: { invoice: BulkInvoice }) {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  if (isProcessingPayment(invoice)) return <Badge text={t("processingPayment")} variant="pending" />;
  return <StatusBadge status={invoice.status} texts="events:bulkInvoices.statuses" />;
}

/** Stands beside the due day. */
export function OverdueBadge({ invoice }: { invoice: BulkInvoice }) {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  // Draws nothing when the invoice isn't overdue. The hook is called as an argument, before the
  // `&&`, so it runs at every draw.
  return isOverdue(invoice, useOpenEvent()) && <Badge size="small" variant="danger" text={t("overdue")} />;
}

/**
 * Amounts are in minor units, and the rate is a percentage.
 */
interface InvoiceTotalsProps {
  totals: Totals;
  tax: { name: string; rate: number };
  currency: string;
}

export function InvoiceTotals({ totals, tax, currency }: InvoiceTotalsProps) {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const format = useFormat();
  // A rate of 20 on "VAT" reads "VAT (20%)", while a rate of 0 gets the label without a rate.
  const taxLabel = t(tax.rate > 0 ? "taxLabelFormWithRate" : "taxLabelNoRate", {
    taxName: tax.name,
    rate: format.number(tax.rate),
  });
  return (
    <DefinitionList layout="rows" className="tw:ml-auto tw:w-full tw:tabular-nums tw:sm:w-72">
      <DefinitionItem label={t("subtotalLabel")}>{format.money(totals.subtotal, currency)}</DefinitionItem>
      <DefinitionItem label={taxLabel}>{format.money(totals.tax, currency)}</DefinitionItem>
      <DefinitionItem label={t("totalLabel")}>
        <strong className="tw:font-semibold">{format.money(totals.total, currency)}</strong>
      </DefinitionItem>
    </DefinitionList>
  );
}
