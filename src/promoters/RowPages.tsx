/*
 * Shows a paged query as an embedded table with loading, failed and empty states. The hashed query
 * key serves as React key, so a different source starts over with fresh paging state.
 */
import { hashKey } from "@tanstack/react-query";
import type { ReactNode } from "react";
import type { PagedQuery } from "@/kernel/cache/queries";
import { useInnerPages } from "@/kernel/lists/useInnerPages";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableProps } from "@/kit/table/data-table-props";
import { DataTable } from "@/kit/table/DataTable";

interface RowPagesProps<Row> extends Pick<
  DataTableProps<Row>,
  "aria-label" | "columns" | "getRowId" | "getExpandedContent" | "mobileBreakpoint"
> {
  source: PagedQuery<Row>;
  pageSize: number;
  failedTitle: string;
  empty: ReactNode;
}

/** A list inside a record. */
export const RowPages = <Row,>(props: RowPagesProps<Row>) => <Pages key={hashKey(props.source.key)} {...props} />;

function Pages<Row>({ source, pageSize, failedTitle, empty, ...table }: RowPagesProps<Row>) {
  // The hook holds the page and its size. The size is read back from it below, not from the prop,
  // so that table and request agree.
  const pages = useInnerPages(source, pageSize);
  const { query, page, count } = pages;
  // Only an empty first page counts as an empty list. On a later page without rows the table
  // stays, so the reader can page back.
  return (
    <LoadState of={query} failedTitle={failedTitle} isEmpty={({ rows }) => !rows.length && page === 1} empty={empty}>
      {({ rows }) => (
        <DataTable
          {...table}
          variant="embedded"
          data={rows}
          isLoading={query.isPlaceholderData}
          isPaginationEnabled={count > pages.pageSize}
          pageSizeOptions={[pages.pageSize]}
          serverMode={{ page, pageSize: pages.pageSize, total: count, onPageChange: pages.setPage }}
        />
      )}
    </LoadState>
  );
}
