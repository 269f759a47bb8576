import { hashKey, keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import type { PagedQuery } from "@/kernel/cache/queries";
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

/** A list inside a record. Its page isn't in the address, which belongs to the list that the record is in. */
export const RowPages = <Row,>(props: RowPagesProps<Row>) => <Pages key={hashKey(props.source.key)} {...props} />;

function Pages<Row>({ source, pageSize, failedTitle, empty, ...table }: RowPagesProps<Row>) {
  const [page, setPage] = useState(1);
  const query = useQuery({
    queryKey: [...source.key, page],
    queryFn: ({ signal }) => source.fetchPage({ page, pageSize }, signal),
    placeholderData: keepPreviousData,
    // Sales and refunds go on while the record is closed.
    staleTime: 0,
  });
  return (
    <LoadState of={query} failedTitle={failedTitle} isEmpty={({ rows }) => !rows.length && page === 1} empty={empty}>
      {({ rows, hasMore, total = null }) => {
        const count = total ?? (page - 1) * pageSize + rows.length + Number(hasMore);
        return (
          <DataTable
            {...table}
            variant="embedded"
            data={rows}
            isLoading={query.isPlaceholderData}
            isPaginationEnabled={count > pageSize}
            pageSizeOptions={[pageSize]}
            serverMode={{ page, pageSize, total: count, onPageChange: setPage }}
          />
        );
      }}
    </LoadState>
  );
}
