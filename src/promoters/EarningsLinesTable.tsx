/*
 * Shows the commission entries at a path as a table, 50 to a page. The page number is the one
 * piece of state: the pager sets it, and it is part of both the query's key and the request, so
 * each page is cached by itself. The caller supplies the path and the texts for an empty list.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { CommissionEntry } from "./commission-records";
import {
  describeCommissionEntry,
  describeCommissionEntryDetail,
  formatCommissionDate,
  formatCommissionEntryAmount,
} from "./describe-commission";
import { payoutsListQuery } from "./statement-records";

const PAGE_SIZE = 50;

interface EarningsLinesTableProps {
  /** Where the entries are read. */
  path: string;
  emptyTitle: string;
  emptyText?: string;
}

/** Commission entries, page by page. */
export const EarningsLinesTable = (props: EarningsLinesTableProps) => <EntryPages key={props.path} {...props} />;

function EntryPages({ path, emptyTitle, emptyText }: EarningsLinesTableProps) {
  const { t } = useTranslation("promoterCommission");
  // The path is this component's key, so a new path mounts it afresh on page 1. Otherwise the
  // reader could land on a page that the new list doesn't have.
  const [page, setPage] = useState(1);
  const source = payoutsListQuery(path, CommissionEntry);
  // While the next page loads, the previous rows stay as placeholder data, and the table shows
  // itself as loading instead of vanishing.
  const entries = useQuery({
    queryKey: [...source.key, page],
    queryFn: ({ signal }) => source.fetchPage({ page, pageSize: PAGE_SIZE }, signal),
    placeholderData: keepPreviousData,
  });

  const columns: DataTableColumn<CommissionEntry>[] = [
    {
      key: "what",
      title: t("entries.what"),
      width: "minmax(200px, 2fr)",
      render: (entry) => (
        <NotedCell notes={describeCommissionEntryDetail(entry)}>{describeCommissionEntry(entry)}</NotedCell>
      ),
    },
    {
      key: "order",
      title: t("entries.order"),
      width: "minmax(156px, 1fr)",
      isHiddenOnMobile: true,
      // An entry that belongs to no order gets no text here.
      render: ({ orderId }) => orderId && t("entries.orderNumber", { id: orderId }),
    },
    {
      key: "date",
      title: t("entries.date"),
      isHiddenOnMobile: true,
      render: ({ createdAt }) => formatCommissionDate(createdAt),
    },
    {
      key: "amount",
      title: t("entries.amount"),
      align: "right",
      isMobileSummary: true,
      // The sign decides the colour: -250 is shown as danger, while 0 and above keep the normal
      // one.
      render: (entry) => (
        <span className={cn("tw:tabular-nums", entry.amountMinor < 0 && "tw:text-danger")}>
          {formatCommissionEntryAmount(entry)}
        </span>
      ),
    },
  ];

  // The empty text is for page 1 alone. A later page without rows keeps the table, and with it the
  // way back. With a total of 50 there is no pager, with 51 there is; a missing total counts as 0
  // there and as the number of loaded rows in the table.
  return (
    <LoadState
      of={entries}
      failedTitle={t("tab.loadFailedTitle")}
      isEmpty={({ rows }) => !rows.length && page === 1}
      empty={<EmptyState title={emptyTitle} description={emptyText} />}
    >
      {({ rows, total }) => (
        <DataTable
          aria-label={t("statements.entries.label")}
          variant="embedded"
          columns={columns}
          data={rows}
          getRowId={({ id }) => id}
          isLoading={entries.isPlaceholderData}
          isPaginationEnabled={(total ?? 0) > PAGE_SIZE}
          pageSizeOptions={[PAGE_SIZE]}
          serverMode={{ page, pageSize: PAGE_SIZE, total: total ?? rows.length, onPageChange: setPage }}
        />
      )}
    </LoadState>
  );
}
