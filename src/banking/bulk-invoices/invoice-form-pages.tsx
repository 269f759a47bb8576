/*
 * Puts one shared form on two pages: empty for a new invoice, or filled from the invoice that the
 * address names. The `key` on the form decides when typed input is dropped.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { bulkInvoiceQuery, invoicesAddress } from "./bulk-invoice";
import { BulkInvoiceForm } from "./BulkInvoiceForm";

/**
 * Keyed by event, so moving to another event starts an empty form instead of keeping lines that
 * name the former event's items.
 */
export function BulkInvoiceCreatePage() {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const event = useOpenEvent();
  return (
    <DashboardSectionShell
      width="focused"
      title={t("createTitle")}
      back={{ to: invoicesAddress(event.id), label: t("title") }}
    >
      <BulkInvoiceForm key={event.id} />
    </DashboardSectionShell>
  );
}

/**
 * The form is drawn only with a loaded invoice. Its key is the invoice's id, so newer data for the
 * same invoice doesn't mount it anew.
 */
export function BulkInvoiceEditPage() {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const event = useOpenEvent();
  const invoiceId = useParams().invoice!;
  const query = useQuery(bulkInvoiceQuery(event.id, invoiceId));
  // The number is unknown until the invoice has loaded, so the link has a general label until
  // then.
  const back = { to: invoicesAddress(event.id, invoiceId), label: query.data?.invoiceNumber || t("invoice") };
  return (
    <DashboardSectionShell width="focused" title={t("editTitle")} back={back}>
      <LoadState of={query} failedTitle={t("loadFailed")}>
        {(invoice) => <BulkInvoiceForm key={invoice.id} invoice={invoice} />}
      </LoadState>
    </DashboardSectionShell>
  );
}
