/*
 * Lists the bulk invoices of the open event, with search, sorting and a menu of actions on each
 * row. The query loads the whole list, and the search text from the list's address filters it here
 * in the browser. useInvoiceActions gets the same list and supplies both the menu entries and the
 * dialogs they open. A row leads to the invoice's own page, the button in the header to a new one.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { RowLink } from "@/kit/table/RowLink";
import { searchFor } from "@/kit/values/typed-search";
import { bulkInvoicesQuery, invoicesAddress, totalsOf, type BulkInvoice } from "./bulk-invoice";
import { InvoiceStatusBadge, OverdueBadge } from "./invoice-display";
import { useInvoiceActions } from "./useInvoiceActions";

/**
 * What the search looks through. The status is the stored value, which may differ from the words
 * on its badge; dates and amounts aren't searched.
 */
const textsOf = ({ invoiceNumber, customerName, customerCompany, customerEmail, status }: BulkInvoice) => [
  invoiceNumber,
  customerName,
  customerCompany,
  customerEmail,
  status,
];

export function EventBulkInvoices() {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const navigate = useNavigate();
  const event = useOpenEvent();
  const invoices = useQuery(bulkInvoicesQuery(event.id));
  const { request, controls } = useListAddress({});
  // The test is built once per render and then applied to the texts of each invoice.
  const isFound = searchFor(request.search);
  const { actionsOf, dialogs } = useInvoiceActions(event, invoices.data);

  const columns: DataTableColumn<BulkInvoice>[] = [
    {
      key: "invoiceNumber",
      title: t("invoice"),
      sortable: true,
      // An invoice without a number still needs something to click, so its id stands in: "#42".
      render: ({ id, invoiceNumber }) => (
        <RowLink to={invoicesAddress(event.id, id)}>{invoiceNumber || `#${id}`}</RowLink>
      ),
    },
    {
      key: "customerName",
      title: t("customer"),
      width: "minmax(200px, 2.5fr)",
      sortable: true,
      isMobileSummary: true,
      // The second line shows the company and falls back to the email, so an email isn't seen here
      // when there is a company, though the search still finds it.
      render: ({ customerName, customerCompany, customerEmail }) => (
        <div className="tw:min-w-0 tw:*:truncate">
          <div>{customerName || "—"}</div>
          <div className="tw:text-xs tw:text-ink-soft">{customerCompany || customerEmail}</div>
        </div>
      ),
    },
    { key: "createdAt", title: t("created"), sortable: true, render: ({ createdAt }) => format.day(createdAt) },
    {
      key: "dueDate",
      title: t("dueDate"),
      sortable: true,
      render: (invoice) => (
        <div>
          {format.venueDay(invoice.dueDate)} <OverdueBadge invoice={invoice} />
        </div>
      ),
    },
    {
      key: "total",
      title: t("totalLabel"),
      align: "right",
      isMobileSummary: true,
      sortable: true,
      // Compares the amounts as numbers. Sorted as formatted text, "1,000" would come before
      // "900".
      sortFn: (a, b) => totalsOf(a).total - totalsOf(b).total,
      render: (invoice) => format.money(totalsOf(invoice).total, invoice.currency),
    },
    {
      key: "status",
      title: common("status"),
      width: "170px",
      sortable: true,
      isMobileSummary: true,
      render: (invoice) => <InvoiceStatusBadge invoice={invoice} />,
      // The due date isn't part of the mobile summary, so the overdue badge moves next to the
      // status there.
      renderMobile: (invoice) => (
        <>
          <InvoiceStatusBadge invoice={invoice} /> <OverdueBadge invoice={invoice} />
        </>
      ),
    },
  ];

  // The filter bar is hidden only when the list is known to be empty. While it loads the length is
  // undefined, which isn't 0, so the bar is already there. A search that finds nothing keeps the
  // bar and shows the table's own empty text, while the larger empty state is for an event without
  // invoices.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      actions={
        <Button
          as={Link}
          to={invoicesAddress(event.id, "new")}
          startIcon={<Icon name="plus" />}
          disabled={isEventCancelled(event)}
        >
          {t("create")}
        </Button>
      }
    >
      {invoices.data?.length !== 0 && <FilterBar {...controls.filterBar} />}
      <LoadState
        of={invoices}
        empty={<EmptyState iconName="receipt" title={t("emptyTitle")} description={t("emptyDescription")} />}
      >
        {(all) => (
          <DataTable
            aria-label={t("title")}
            columns={columns}
            data={all.filter((invoice) => isFound(...textsOf(invoice)))}
            getRowId={({ id }) => id}
            isPaginationEnabled
            emptyViewProps={{ emptyDataTitle: t("noneFound") }}
            onRowClick={({ id }) => void navigate(invoicesAddress(event.id, id))}
            rowMenu={(invoice) => {
              // Asked for each row, so the menu follows that invoice's own state.
              const { next, others } = actionsOf(invoice);
              // Viewing comes first, then the step that the invoice's page shows as its main
              // button, then the rest.
              return [{ label: common("view"), to: invoicesAddress(event.id, invoice.id) }, next, ...others];
            }}
          />
        )}
      </LoadState>
      {dialogs}
    </DashboardSectionShell>
  );
}
