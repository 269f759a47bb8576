/*
 * Shows a brand's invoices as a paged table with filters for status, due date and creation period.
 * usePagedList owns the filters and feeds both the filter bar and the table, so a choice goes
 * through setFilters and comes back as new rows. Opening an invoice is left to the parent through
 * onOpen, while the other row actions and the dialogs they need come from useInvoiceActions.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { PeriodPicker } from "@/kit/date-picker/PeriodPicker";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { vaultInvoicesWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { formatBankingMoney } from "../money/amounts";
import { RefreshButton } from "../requests/RefreshButton";
import { billingKeys, invoicesQuery, type BankingInvoice } from "./billing";
import { CustomerName, InvoiceDue, InvoicePayment, InvoiceStatusPill } from "./invoice-display";
import { DUE_WINDOWS, statusOf } from "./invoice-rules";
import { useInvoiceActions } from "./useInvoiceActions";

/**
 * The keys are the filter's values and the values are the ends of translation keys. They are not
 * the same set as an invoice's status: the status column tests for FINALIZED, which has no entry
 * here.
 */
const STATES = { DRAFT: "draft", UNPAID: "unpaid", PAID: "paid", VOIDED: "voided" } as const;

export function InvoiceList({ brandId, onOpen }: { brandId: string; onOpen: (id: string) => void }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices" });
  const format = useFormat();
  // An empty string means no choice for state and due. The period has no empty value and starts at
  // "allTime", which is one of the picker's presets.
  const invoices = usePagedList(invoicesQuery(brandId), { filters: { state: "", created: "allTime", due: "" } });
  const { filters, setFilters } = invoices;
  // The actions and dialogs belong together: an action that opens a dialog shows nothing unless
  // `dialogs` is rendered too, as it is at the end.
  const { actionsOf, dialogs } = useInvoiceActions(brandId);
  const states = Object.entries(STATES).map(([value, key]) => ({ value, label: t(`status.${key}`) }));
  // Built from the keys of DUE_WINDOWS, so a window added there appears as a choice here and needs
  // a translation under filter.due.
  const dues = Object.keys(DUE_WINDOWS).map((value) => ({ value, label: t(`filter.due.${value}`) }));

  const columns: DataTableColumn<BankingInvoice>[] = [
    {
      key: "customer",
      title: t("column.customer"),
      width: "minmax(180px, 2fr)",
      // The row passes on just the customer's id; CustomerName turns it into a name, for which it
      // also needs the brand.
      render: ({ billingCustomerId }) => (
        <span className="tw:truncate tw:font-medium">
          <CustomerName brandId={brandId} customerId={billingCustomerId} />
        </span>
      ),
    },
    {
      key: "number",
      title: t("column.number"),
      // Two bills of one customer may be for the same sum.
      isMobileSummary: true,
      render: ({ number }) => number || "—",
    },
    { key: "created", title: t("column.created"), render: ({ createdAt }) => format.day(createdAt) },
    { key: "due", title: t("column.due"), render: (invoice) => <InvoiceDue invoice={invoice} /> },
    {
      key: "total",
      title: t("column.total"),
      align: "right",
      isMobileSummary: true,
      render: ({ total }) => formatBankingMoney(total),
    },
    {
      key: "status",
      title: t("column.status"),
      isMobileSummary: true,
      width: "minmax(140px, 1fr)",
      // On a wide screen the status and the payment have a column each. On mobile this cell stands
      // for both: a finalised invoice shows its payment here, any other its status.
      render: ({ status }) => <InvoiceStatusPill status={status} />,
      // Once it is finalised, the news is whether it is paid.
      renderMobile: (invoice) =>
        statusOf(invoice) === "FINALIZED" ? (
          <InvoicePayment invoice={invoice} />
        ) : (
          <InvoiceStatusPill status={invoice.status} />
        ),
    },
    {
      key: "payment",
      title: t("column.payment"),
      isHiddenOnMobile: true,
      // Hidden on mobile because the status cell already shows the payment there once an invoice
      // is finalised.
      render: (invoice) => <InvoicePayment invoice={invoice} />,
    },
  ];

  // `search` is set to undefined after the spread, since an earlier one would be overwritten; the
  // bar then has filters but no search field. Clearing a select gives no option, which is stored
  // as an empty string and shown again as null. The table says "none found" when it has no rows,
  // while the empty state is for isEmpty. The dialogs stand outside LoadState, so they do not
  // depend on what it renders while the list loads.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4" data-walkthrough={vaultInvoicesWalkthrough.anchors.list}>
      {!invoices.isEmpty && (
        <FilterBar
          {...invoices.filterBar}
          search={undefined}
          end={<RefreshButton label={t("ariaRefresh")} queryKey={billingKeys.invoicesRoot(brandId)} />}
        >
          <Select
            isClearable
            ariaLabel={t("column.status")}
            placeholder={t("filter.anyStatus")}
            options={states}
            value={states.find(({ value }) => value === filters.state) ?? null}
            onChange={(option) => setFilters({ state: option?.value ?? "" })}
          />
          <Select
            isClearable
            ariaLabel={t("column.due")}
            placeholder={t("filter.anyDue")}
            options={dues}
            value={dues.find(({ value }) => value === filters.due) ?? null}
            onChange={(option) => setFilters({ due: option?.value ?? "" })}
          />
          <PeriodPicker
            label={t("column.created")}
            presets={["allTime", "last30Days", "last3Months", "thisYear"]}
            value={filters.created}
            onChange={(created) => setFilters({ created })}
          />
        </FilterBar>
      )}
      <LoadState
        of={invoices}
        isEmpty={() => invoices.isEmpty}
        empty={<EmptyState iconName="receipt" title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {() => (
          <DataTable
            {...invoices.table}
            aria-label={t("tabs.invoices")}
            columns={columns}
            emptyViewProps={{ emptyDataTitle: t("noneFound") }}
            onRowClick={({ id }) => onOpen(id)}
            rowMenu={(invoice) => [{ label: t("view"), onClick: () => onOpen(invoice.id) }, ...actionsOf(invoice)]}
          />
        )}
      </LoadState>
      {dialogs}
    </div>
  );
}
