/*
 * Shows the brand's payment batches as a paged list that can be filtered by status, below the
 * panels for approvals and help settings. `usePagedList` holds the filter and the rows, and the
 * filter bar, the load state and the table all draw on that one object. An empty list replaces the
 * table with an invitation to create a batch, while a table without rows has its own text for a
 * filter that matches nothing. Rows lead to the page of their batch.
 */
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { vaultPaymentBatchesWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { formatBankingMoney } from "../../money/amounts";
import { FinanceHelpSettingsPanel } from "../FinanceHelpSettingsPanel";
import { batchAddress, BATCH_STATUSES, type PayoutBatch } from "../payout-batch";
import { formatBatchDate } from "../payment-rules";
import { PayoutBatchStatusBadge } from "../status-badges";
import { ApprovalsPanel } from "./ApprovalsPanel";
import { batchesQuery, pollWhileSending } from "./batch-service";

export function BrandBankingPaymentBatches() {
  const { t } = useTranslation("vaultPayments");
  const format = useFormat();
  const navigate = useNavigate();
  const brandId = useOpenBrand().id;
  // Decides just whether the two buttons for a new batch appear; the list and both panels are
  // rendered either way.
  const mayPrepare = useMay("brand.moveMoney");
  // The base for the neighbouring pages. A batch's own address comes from `batchAddress`, so that
  // the link in a row and a click on the row lead to the same place.
  const banking = `/brand/${brandId}/banking`;
  // An empty `status` stands for all statuses. The select gives null when it is cleared, which is
  // turned back into this empty string.
  const batches = usePagedList(batchesQuery(brandId), {
    filters: { status: "" },
    pageSize: 25,
    // The rows now loaded decide the pace: one batch that is being sent keeps the list refreshing
    // every 5000 ms, and once there is none the result is false and polling stops.
    refetchInterval: (_, rows) => pollWhileSending(rows),
  });
  useWalkthrough(vaultPaymentBatchesWalkthrough);

  // The select holds whole options while the filter holds the bare value, so the chosen option is
  // looked up in this list again on render; no match gives null and shows the placeholder.
  const statuses = BATCH_STATUSES.map((value) => ({ value, label: t(`status.${value}`) }));
  const columns: DataTableColumn<PayoutBatch>[] = [
    {
      key: "name",
      title: t("list.column.batch"),
      width: "minmax(200px, 2fr)",
      isMobileSummary: true,
      // `!!` turns a count of 0 into false, so that no bare 0 is passed on as a note. A batch
      // without a name goes by its id: id 42 reads "#42".
      render: ({ batchId, name, itemCount, event }) => (
        <NotedCell notes={[!!itemCount && t("list.paymentCount", { count: itemCount }), event.name]}>
          <RowLink to={batchAddress(brandId, batchId)}>{name || `#${batchId}`}</RowLink>
        </NotedCell>
      ),
    },
    {
      key: "status",
      title: t("list.column.status"),
      width: "minmax(170px, 1fr)",
      isMobileSummary: true,
      // The day to pay stands below the state, and just where the batch has one.
      render: ({ status, payOn }) => (
        <NotedCell notes={[payOn && formatBatchDate(payOn)]}>
          <PayoutBatchStatusBadge status={status} />
        </NotedCell>
      ),
    },
    {
      key: "createdAt",
      title: t("list.column.prepared"),
      render: ({ createdAt, preparedBy }) => <NotedCell notes={[preparedBy.name]}>{format.day(createdAt)}</NotedCell>,
    },
    {
      key: "totals",
      title: t("list.column.total"),
      align: "right",
      isMobileSummary: true,
      // Amounts in different currencies are never added up: a batch paying in EUR and USD gets two
      // lines. The currency is the key, so it must be unique within `totals`.
      render: ({ totals }) => (
        <div>
          {totals.map((total) => (
            <div key={total.currency}>{formatBankingMoney(total)}</div>
          ))}
        </div>
      ),
    },
  ];
  // Shared by the button in the header and the one in the empty state, so both lead to the same
  // address with the same words. `as: Link` makes them router links, not click handlers.
  const create = { as: Link, to: `${banking}/payment-batches/new`, children: t("list.create") };

  return (
    <DashboardSectionShell
      title={t("list.pageTitle")}
      subtitle={t("list.pageSubtitle")}
      secondaryActions={[
        { label: t("list.backToPayments"), onClick: () => void navigate(`${banking}/transfers`) },
        {
          label: t("recurring.entry"),
          startIcon: <Icon name="resend" />,
          onClick: () => void navigate(`${banking}/recurring-payments`),
        },
      ]}
      actions={
        mayPrepare && (
          <Button {...create} startIcon={<Icon name="plus" />} data-walkthrough="vault-payments-batch-create" />
        )
      }
    >
      <ApprovalsPanel />
      <FinanceHelpSettingsPanel brandId={brandId} />
      <div className="tw:flex tw:flex-col tw:gap-4" data-walkthrough="vault-payments-batch-list">
        {!batches.isEmpty && (
          <FilterBar {...batches.filterBar} search={undefined}>
            <Select
              isClearable
              ariaLabel={t("list.column.status")}
              placeholder={t("list.allStatuses")}
              options={statuses}
              value={statuses.find(({ value }) => value === batches.filters.status) ?? null}
              onChange={(option) => batches.setFilters({ status: option?.value ?? "" })}
            />
          </FilterBar>
        )}
        <LoadState
          of={batches}
          failedTitle={t("list.errorTitle")}
          isEmpty={() => batches.isEmpty}
          empty={
            <EmptyState
              iconName="orders"
              title={t("list.emptyTitle")}
              description={t("list.emptyBody")}
              actions={mayPrepare && <Button {...create} variant="tertiary" />}
            />
          }
        >
          {() => (
            <DataTable
              {...batches.table}
              aria-label={t("list.title")}
              columns={columns}
              getRowId={({ batchId }) => batchId}
              emptyViewProps={{ emptyDataTitle: t("list.noMatches") }}
              onRowClick={({ batchId }) => void navigate(batchAddress(brandId, batchId))}
            />
          )}
        </LoadState>
      </div>
    </DashboardSectionShell>
  );
}
