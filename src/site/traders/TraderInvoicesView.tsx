/*
 * Lists the event's trader invoices with totals per currency and a filter by purpose. One paged
 * query feeds it all: the rows go to the table, and the totals come from the metadata sent along
 * with them. Changing the filter updates the list's own filter state, which the select reads back,
 * so there is no second copy to keep in step. Clicking an invoice opens its trader, through the
 * callback from the parent.
 */
import { parse } from "@/kernel/api/record";
import { toDayText } from "@/kernel/format/dates";
import { useColumn } from "@/kernel/lists/columns";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { StatStrip } from "@/kit/display/StatStrip";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { useTraderLabels } from "../useTraderLabels";
import { PaymentBadge } from "./PaymentBadge";
import { InvoiceTotals, traderInvoicesQuery, type TraderInvoice } from "./takings";

/**
 * Each entry is both the filter value and the last part of its label's translation key. The select
 * offers them in this order.
 */
const PURPOSES = ["fees", "deposit", "balance", "sales_share"];

interface TraderInvoicesViewProps {
  eventId: string;
  onOpenTrader: (id: string) => void;
}

/** What traders were asked to pay, and what they have paid. */
export function TraderInvoicesView({ eventId, onOpenTrader }: TraderInvoicesViewProps) {
  const { t, money, invoicePurpose, invoiceTiming } = useTraderLabels();
  const column = useColumn<TraderInvoice>();
  // An empty purpose stands for no filter. Clearing the select sets it back to that, and since no
  // option has an empty value, the placeholder for all invoices is shown.
  const invoices = usePagedList(traderInvoicesQuery(eventId), { prefix: "invoices-", filters: { purpose: "" } });
  // Amounts in different currencies are never added together. Each entry gives two figures, paid
  // and unpaid, so totals in two currencies make four, and the currency in each key keeps those
  // apart.
  const totals = parse(InvoiceTotals, invoices.meta?.totals);
  const options = PURPOSES.map((value) => ({ value, label: t(`invoices.purpose.${value}`) }));

  // The totals and the filter sit outside LoadState, so the filter stays within reach when a
  // purpose has no invoices and the empty state takes the place of the table.
  return (
    <div data-walkthrough="em-traders-invoices" className="tw:flex tw:flex-col tw:gap-4">
      {totals.length > 0 && (
        <StatStrip
          items={totals.flatMap(({ currency, paidCents, unpaidCents }) => [
            { key: `paid ${currency}`, label: t("invoices.metrics.paid"), value: money(paidCents, currency) },
            { key: `unpaid ${currency}`, label: t("invoices.metrics.unpaid"), value: money(unpaidCents, currency) },
          ])}
        />
      )}
      <FilterBar>
        <Select
          ariaLabel={t("invoices.filters.label")}
          placeholder={t("invoices.filters.all")}
          isClearable
          options={options}
          value={options.find(({ value }) => value === invoices.filters.purpose) ?? null}
          onChange={(option) => invoices.setFilters({ purpose: option?.value ?? "" })}
        />
      </FilterBar>
      <LoadState
        of={invoices}
        isEmpty={() => invoices.isEmpty}
        empty={<EmptyState iconName="orders" title={t("invoices.empty")} />}
      >
        {() => (
          <DataTable
            {...invoices.table}
            aria-label={t("invoices.listLabel")}
            onRowClick={({ salesVendorId }) => onOpenTrader(salesVendorId)}
            columns={[
              {
                key: "businessName",
                title: t("invoices.columns.trader"),
                width: "minmax(240px, 4fr)",
                // The notes under the name tell apart several invoices to the same trader, by
                // purpose, number and timing.
                render: (invoice) => (
                  <NotedCell notes={[invoicePurpose(invoice), invoice.invoiceNumber, invoiceTiming(invoice)]}>
                    <span className="tw:font-medium tw:text-ink">{invoice.businessName}</span>
                  </NotedCell>
                ),
              },
              column.money("amountCents", t("invoices.columns.amount"), { sortable: false, isMobileSummary: true }),
              {
                key: "status",
                title: t("invoices.columns.status"),
                isMobileSummary: true,
                // Overdue is worked out here and isn't a status of the invoice. It takes an open
                // invoice whose due day is before today, so one due today still shows as open, as
                // does one with no due date. The day comes from the viewer's clock. A status
                // without a text of its own falls back to the text for open.
                render: ({ status, dueDate }) =>
                  status === "open" && dueDate && dueDate < toDayText(new Date()) ? (
                    <PaymentBadge payment="overdue" />
                  ) : (
                    <StatusBadge status={status} text={t([`invoices.status.${status}`, "invoices.status.open"])} />
                  ),
              },
            ]}
          />
        )}
      </LoadState>
    </div>
  );
}
