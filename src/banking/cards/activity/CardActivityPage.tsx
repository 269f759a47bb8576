/*
 * Shows the brand's card payments and its disputes in two tabs, with one drawer for the details of
 * a payment. Both tabs and the page use the open record named "payment": a row click in either tab
 * stores a transaction id there, and the page mounts the drawer from it. The payments tab is
 * filtered by period and status, while the disputes tab is a plain list that can be extended.
 * Neither tab renders the drawer itself.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList, useShowMore } from "@/kernel/lists/usePagedList";
import { Badge } from "@/kit/badges/Badge";
import { PeriodPicker } from "@/kit/date-picker/PeriodPicker";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { vaultCardActivityWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { formatBankingMoney } from "../../money/amounts";
import { bankingKeys } from "../../banking-keys";
import { RefreshButton } from "../../requests/RefreshButton";
import {
  cardTransactionDisplay,
  disputesQuery,
  mayHaveReceipt,
  merchantOf,
  transactionsQuery,
} from "./card-transaction";
import type { CardDispute, CardTransaction } from "./card-transaction";
import { CardPaymentDrawer } from "./CardPaymentDrawer";
import { DisputeStatus, PaymentAmount, PaymentCard, PaymentStatus } from "./payment-display";

/**
 * These codes are compared with row.status as they stand, so their upper case matters. Only the
 * label key is lowercased: CLEARED is labelled by transactions.statusFilter.cleared.
 */
const STATUSES = ["PENDING", "CLEARED", "DECLINED", "FAILED", "REVERSED", "EXPIRED"];

/**
 * Filter changes go through payments.setFilters, and the controls read their current values back
 * from payments.filters, so no second copy of the filters is kept here.
 */
function PaymentsTab({ brandId }: { brandId: string }) {
  const { t } = useTranslation("banking");
  const format = useFormat();
  const payments = usePagedList(transactionsQuery(brandId), {
    filters: { period: "last30Days", status: "" },
    pageSize: 25,
  });
  // The record name has to stay the same as in CardActivityPage, which renders the drawer. With
  // another name, a row click would open nothing.
  const selected = useOpenRecord("payment");
  // Held back until payments have loaded, and switched off while the drawer is open.
  useWalkthrough(vaultCardActivityWalkthrough, { enabled: !!payments.data && !selected.id });
  // The initialiser runs once per mount, so the date picker gets the same Date object on each
  // render. A plain new Date() here would give it a new maxDate every time.
  const [today] = useState(() => new Date());
  const { period, status } = payments.filters;
  // Select works with whole option objects, so the chosen one is looked up in this list by its
  // value. If the select reports no option, the filter goes back to the value of the first entry,
  // which stands for all statuses.
  const statuses = [
    { value: "", label: t("transactions.filters.allStatuses") },
    ...STATUSES.map((value) => ({ value, label: t(`transactions.statusFilter.${value.toLowerCase()}`) })),
  ];

  const columns: DataTableColumn<CardTransaction>[] = [
    {
      key: "merchant",
      width: "minmax(140px, 1.6fr)",
      title: t("transactions.column.merchant"),
      // Uses the same fallback text as the drawer's title, so a payment without a merchant name
      // reads the same in both places.
      render: (row) => merchantOf(row) || t("transactions.fallbackMerchant"),
      isMobileSummary: true,
      isPrimaryTextColor: true,
    },
    {
      key: "date",
      width: "180px",
      title: t("transactions.column.date"),
      render: (row) => format.moment(row.transactionDate),
      isMobileSummary: true,
    },
    {
      key: "card",
      width: "minmax(150px, 2.2fr)",
      title: t("transactions.column.card"),
      render: (row) => <PaymentCard payment={row} />,
    },
    { key: "type", title: t("transactions.column.type"), render: (row) => t(cardTransactionDisplay(row).typeLabelKey) },
    {
      key: "status",
      title: t("transactions.filters.statusLabel"),
      isMobileSummary: true,
      render: (row) => <PaymentStatus payment={row} />,
    },
    {
      key: "receipt",
      title: t("transactions.team.receipt"),
      // The order of the tests matters. An attached receipt wins even if needsReceipt is still
      // set. The missing badge then takes both needsReceipt and mayHaveReceipt, and everything
      // else gets a dash. With an empty receipts list, needsReceipt true and mayHaveReceipt false,
      // the cell shows the dash.
      render(row) {
        // A missing list and an empty list both fall through to the next test.
        if (row.team.receipts?.length) return t("transactions.team.added");
        return row.team.needsReceipt && mayHaveReceipt(row) ? (
          <Badge variant="pending" text={t("transactions.team.missing")} />
        ) : (
          "—"
        );
      },
    },
    {
      key: "amount",
      title: t("transactions.column.amount"),
      align: "right",
      isMobileSummary: true,
      render: (row) => <PaymentAmount payment={row} />,
    },
  ];

  // Two props rely on coming after a spread: search is set to undefined over whatever filterBar
  // holds, and data replaces the rows from payments.table. The rows are matched against the chosen
  // status once more, so with PENDING chosen a loaded row that reads CLEARED is not shown. This
  // only narrows the rows already loaded and fetches no others. The empty text depends on
  // isNarrowed, which separates no matches from no payments at all.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <FilterBar {...payments.filterBar} search={undefined} walkthroughId="vault-card-activity-filters">
        <PeriodPicker
          label={t("transactions.filters.dateLabel")}
          customLabel={t("transactions.filters.date.custom")}
          presets={["last7Days", "last30Days", "last90Days", "thisYear"]}
          maxDate={today}
          value={period}
          onChange={(next) => payments.setFilters({ period: next })}
        />
        <Select
          ariaLabel={t("transactions.filters.statusLabel")}
          options={statuses}
          value={statuses.find(({ value }) => value === status) ?? null}
          onChange={(option) => payments.setFilters({ status: option?.value ?? "" })}
        />
      </FilterBar>
      <div data-walkthrough="vault-card-activity-ledger">
        <LoadState of={payments} failedTitle={t("errors.loadTransactions")}>
          {(rows) => (
            <DataTable
              {...payments.table}
              aria-label={t("transactions.tableTitle")}
              data={rows.filter((row) => !status || row.status === status)}
              columns={columns}
              getRowId={(row) => row.transactionId}
              emptyViewProps={{
                emptyDataTitle: payments.isNarrowed ? t("transactions.noMatches") : t("transactions.none"),
              }}
              onRowClick={(row) => selected.open(row.transactionId)}
            />
          )}
        </LoadState>
      </div>
    </div>
  );
}

/**
 * Its rows are disputes, but a click opens the disputed payment: the transaction id goes into the
 * open record, not an id of the dispute.
 */
function DisputesTab({ brandId }: { brandId: string }) {
  const { t } = useTranslation("banking");
  const format = useFormat();
  // The table and the ShowMoreButton are both driven by this one object, so they always refer to
  // the same list.
  const disputes = useShowMore(disputesQuery(brandId, null), { prefix: "dispute-" });
  const selected = useOpenRecord("payment");
  const columns: DataTableColumn<CardDispute>[] = [
    { key: "merchantName", title: t("transactions.column.merchant"), isMobileSummary: true, isPrimaryTextColor: true },
    { key: "createdAt", title: t("transactions.column.date"), render: (row) => format.day(row.createdAt) },
    {
      key: "reason",
      title: t("dispute.reason"),
      width: "minmax(160px, 2fr)",
      // Long reasons are cut after two lines, which keeps one wordy dispute from stretching its
      // row.
      render: ({ reason }) => <span className="tw:line-clamp-2">{reason}</span>,
    },
    {
      key: "status",
      title: t("dispute.statusLabel"),
      render: (row) => <DisputeStatus status={row.status} />,
      isMobileSummary: true,
    },
    { key: "amount", title: t("dispute.amount"), align: "right", render: (row) => formatBankingMoney(row.amount) },
  ];
  // The empty state replaces the table and the button together, as both are rendered only through
  // LoadState's children.
  return (
    <LoadState
      of={disputes}
      empty={<EmptyState iconName="basket" title={t("dispute.none")} description={t("dispute.noneBody")} />}
    >
      {() => (
        <>
          <DataTable
            {...disputes.table}
            aria-label={t("dispute.listLabel")}
            columns={columns}
            onRowClick={(row) => selected.open(row.transactionId)}
          />
          <ShowMoreButton of={disputes} />
        </>
      )}
    </LoadState>
  );
}

/**
 * The refresh button gets the brand's root banking key and not the key of one tab's query, so it
 * is not tied to the tab in view.
 */
export function CardActivityPage() {
  const { t } = useTranslation(["banking", "vaultCards"]);
  const brandId = useOpenBrand().id;
  const selected = useOpenRecord("payment");
  // The drawer sits beside the shell, outside the tab contents, so it does not belong to the tab
  // it was opened from. Keying it by the id gives each payment a fresh drawer with none of the
  // previous one's local state.
  return (
    <>
      <DashboardSectionShell
        title={t("transactions.tableTitle")}
        subtitle={t("transactions.pageSubtitle")}
        actions={<RefreshButton label={t("common.buttonRefresh")} queryKey={bankingKeys.root(brandId)} />}
        tabsWalkthroughId="vault-card-activity-tabs"
        tabs={[
          {
            value: "payments",
            label: t("vaultCards:activity.tabs.payments"),
            content: <PaymentsTab brandId={brandId} />,
          },
          {
            value: "disputes",
            label: t("vaultCards:activity.tabs.disputes"),
            content: <DisputesTab brandId={brandId} />,
          },
        ]}
      />
      {selected.id && (
        <CardPaymentDrawer key={selected.id} brandId={brandId} transactionId={selected.id} onClose={selected.close} />
      )}
    </>
  );
}
