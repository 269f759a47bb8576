/*
 * Shows one bulk invoice of the open event: its customer, details, lines and totals. The route
 * names the invoice, the query loads it, and LoadState draws the body once it is there, while
 * title, badge and buttons cope with its absence. What can be done with it comes from
 * useInvoiceActions, whose dialogs are drawn beside the content. A reason left in the navigation
 * state by the form is shown when a draft was saved but couldn't be sent.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useLocation, useParams } from "react-router";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { orderAddress } from "@/orders/order-service";
import {
  bulkInvoiceQuery,
  invoicesAddress,
  isOverdue,
  linesOf,
  taxOf,
  totalsOf,
  type BulkInvoice,
} from "./bulk-invoice";
import { InvoiceStatusBadge, InvoiceTotals, OverdueBadge } from "./invoice-display";
import { useInvoiceActions } from "./useInvoiceActions";

/**
 * Must be drawn below a route with an `invoice` parameter, because the query takes it as given.
 */
export function BulkInvoiceViewPage() {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const event = useOpenEvent();
  const query = useQuery(bulkInvoiceQuery(event.id, useParams().invoice!));
  // Travels with the history entry rather than with the invoice, so it can outlast its cause. It
  // is therefore shown only while the invoice is still a draft and goes once that has been sent.
  const whyNotSent = readText(readRecord(useLocation().state).whyNotSent);
  // The hook takes a list, as EventBulkInvoices hands it all its rows; here the list holds one
  // invoice, or is undefined until that has loaded.
  const { actionsOf, dialogs } = useInvoiceActions(event, query.data && [query.data]);
  // Before the invoice is there both are undefined, so the header has no buttons yet.
  const { next, others } = query.data ? actionsOf(query.data) : {};

  // `next` becomes the main button and `others` the secondary actions. The title falls back to a
  // general one while loading and for an invoice without a number.
  return (
    <DashboardSectionShell
      width="focused"
      title={query.data?.invoiceNumber ? t("viewTitle", { number: query.data.invoiceNumber }) : t("invoice")}
      badge={query.data && <InvoiceStatusBadge invoice={query.data} />}
      back={{ to: invoicesAddress(event.id), label: t("title") }}
      secondaryActions={others}
      actions={
        next && (
          <Button data-confirms isLoading={next.isLoading} onClick={next.onClick}>
            {next.label}
          </Button>
        )
      }
    >
      <LoadState of={query} failedTitle={t("loadFailed")}>
        {(invoice) => (
          <>
            {whyNotSent && invoice.status === "draft" && (
              <Callout role="alert" iconName="warning">
                {t("savedNotSent", { reason: whyNotSent })}
              </Callout>
            )}
            {isOverdue(invoice, event) && linesOf(invoice).some(({ type }) => type === "ticket") && (
              <Callout iconName="warning">{t("ticketsHeld")}</Callout>
            )}
            <BulkInvoiceDetails eventId={event.id} invoice={invoice} />
            <InvoiceItems invoice={invoice} />
          </>
        )}
      </LoadState>
      {dialogs}
    </DashboardSectionShell>
  );
}

/**
 * Name and email are drawn even when missing, with a text that says so; the company, the notes and
 * the like disappear when empty.
 */
function BulkInvoiceDetails({ eventId, invoice }: { eventId: string; invoice: BulkInvoice }) {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const { shopOrderId: orderId, inventoryDelegationId, paidAt } = invoice;
  /** A row without a value is left out. */
  const row = (label: string, value: ReactNode, className?: string) =>
    value && (
      <DefinitionItem label={t("rowLabel", { label })} className={className}>
        {value}
      </DefinitionItem>
    );
  // An empty id gives "", which `row` takes for no value, so an invoice without an order or a
  // delegation has no such row.
  const link = (to: string, id: string) =>
    id && (
      <Link to={to} className="tw:link">
        #{id}
      </Link>
    );
  // Long texts take the full width of the grid and keep the line breaks they were typed with.
  const prose = "tw:col-span-full tw:whitespace-pre-wrap";
  // The due date's value is a fragment and so always counts as filled: its row stays and reads
  // "not set" when there is no date. The payment date is tested first, as its formatted text could
  // otherwise keep the row of an unpaid invoice.
  return (
    <>
      <Card title={t("customer")}>
        <DefinitionList className="tw:grid-cols-1 tw:sm:grid-cols-3">
          {row(t("name"), invoice.customerName || t("notAvailable"))}
          {row(t("email"), invoice.customerEmail || t("notAvailable"))}
          {row(t("company"), invoice.customerCompany)}
        </DefinitionList>
      </Card>
      <Card title={t("details")}>
        <DefinitionList className="tw:grid-cols-1 tw:sm:grid-cols-3">
          {row(t("created"), format.moment(invoice.createdAt, { fallback: t("notAvailable") }))}
          {row(
            t("dueDate"),
            <>
              {format.venueDay(invoice.dueDate, { fallback: t("notSet") })} <OverdueBadge invoice={invoice} />
            </>,
          )}
          {row(t("paid"), paidAt && format.moment(paidAt))}
          {row(t("createdBy"), invoice.createdBy.name || t("unknown"))}
          {row(t("order"), link(orderAddress({ eventId, orderId }), orderId))}
          {row(t("delegation"), link(`/event/${eventId}/delegations`, inventoryDelegationId))}
          {row(common("description"), invoice.description, prose)}
          {row(common("notes"), invoice.notes, prose)}
          {row(t("voidReason"), invoice.voidReason, prose)}
        </DefinitionList>
      </Card>
    </>
  );
}

/**
 * Takes lines, totals and tax from the helpers in bulk-invoice, so the table and the sums below it
 * rest on the same invoice.
 */
function InvoiceItems({ invoice }: { invoice: BulkInvoice }) {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const lines = linesOf(invoice);
  // Amounts stay in minor units up to this point; formatting is the last step, in the invoice's
  // own currency.
  const money = (minor: number) => format.money(minor, invoice.currency);
  // Keyed by the line's type. A type that isn't listed shows a dash in the table instead of
  // failing.
  const kinds: Record<string, string> = { ticket: t("ticket"), addon: t("addon"), fee: t("traderFee") };
  const columns: DataTableColumn<(typeof lines)[number]>[] = [
    { key: "name", title: t("item"), width: "minmax(180px, 3fr)", render: ({ name }) => name || "—" },
    { key: "type", title: t("type"), render: ({ type }) => kinds[type] ?? "—" },
    {
      key: "quantity",
      title: common("quantity"),
      align: "right",
      isMobileSummary: true,
      render: ({ quantity }) => format.number(quantity),
      // In the narrow layout the unit price joins the quantity, as the price column isn't part of
      // the mobile summary.
      renderMobile: ({ quantity, price }) => `${format.number(quantity)} × ${money(price)}`,
    },
    { key: "price", title: common("price"), align: "right", render: ({ price }) => money(price) },
    {
      key: "total",
      title: t("totalLabel"),
      align: "right",
      isMobileSummary: true,
      // The line's sum before tax, multiplied in minor units: 3 at 1250 gives 3750. The tax
      // appears only in the totals below.
      render: ({ price, quantity }) => money(price * quantity),
    },
  ];
  // Rows are identified by their position, so two lines with the same item remain two rows.
  return (
    <Card title={t("items")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      <DataTable variant="embedded" aria-label={t("items")} columns={columns} data={lines} getRowId={(_, at) => at} />
      <InvoiceTotals totals={totalsOf(invoice)} tax={taxOf(invoice)} currency={invoice.currency} />
    </Card>
  );
}
