/*
 * Shows the commission entries found at a given path as a table with 50 rows to a page. The caller
 * decides whose entries they are through the path and words the empty state; the columns and their
 * formatting are the same everywhere.
 */
import { useTranslation } from "react-i18next";
import { pagedQuery } from "@/kernel/cache/queries";
import { cn } from "@/kit/cn";
import { EmptyState } from "@/kit/status/EmptyState";
import type { DataTableColumn } from "@/kit/table/column";
import { NotedCell } from "@/kit/table/NotedCell";
import { CommissionEntry } from "./commission-records";
import {
  describeCommissionEntry,
  describeCommissionEntryDetail,
  formatCommissionDate,
  formatCommissionEntryAmount,
} from "./describe-commission";
import { RowPages } from "../RowPages";

interface EarningsLinesTableProps {
  /** Where the entries are read. */
  path: string;
  emptyTitle: string;
  emptyText?: string;
}

/** Commission entries, page by page. */
export function EarningsLinesTable({ path, emptyTitle, emptyText }: EarningsLinesTableProps) {
  const { t } = useTranslation("promoterCommission");
  const columns: DataTableColumn<CommissionEntry>[] = [
    {
      key: "what",
      title: t("entries.what"),
      width: "minmax(200px, 2fr)",
      // The entry's main description fills the cell, and its details go below as notes.
      render: (entry) => (
        <NotedCell notes={describeCommissionEntryDetail(entry)}>{describeCommissionEntry(entry)}</NotedCell>
      ),
    },
    {
      key: "order",
      title: t("entries.order"),
      width: "minmax(156px, 1fr)",
      isHiddenOnMobile: true,
      // An entry that belongs to no order leaves the cell empty instead of showing a number label
      // without a number.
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
      // The sign is read from the amount in minor units, before formatting: -250 turns red, while
      // 0 and 250 keep the normal colour.
      render: (entry) => (
        <span className={cn("tw:tabular-nums", entry.amountMinor < 0 && "tw:text-danger")}>
          {formatCommissionEntryAmount(entry)}
        </span>
      ),
    },
  ];

  // CommissionEntry is handed to the query as the record that rows are read with, which is why the
  // columns can rely on fields such as createdAt and amountMinor.
  return (
    <RowPages
      source={pagedQuery({ path, of: CommissionEntry })}
      pageSize={50}
      aria-label={t("statements.entries.label")}
      columns={columns}
      getRowId={({ id }) => id}
      failedTitle={t("tab.loadFailedTitle")}
      empty={<EmptyState title={emptyTitle} description={emptyText} />}
    />
  );
}
