/*
 * Keeps a table's sort, search, page, hidden columns and expanded rows, and derives the rows on
 * show from them. Data is first searched and sorted, then cut to one page, and the ids are made
 * from that cut. With serverMode, page, size and count come from the caller and the cut is
 * skipped.
 */
import { useDeferredValue, useMemo, useState } from "react";
import type { TableSort } from "./column";
import type { DataTableProps } from "./data-table-props";
import type { PageSize } from "./Pagination";
import { toggled } from "./toggled";
import { usePageSize } from "./usePageSize";
import { useTableRows } from "./useTableRows";

const NONE: ReadonlySet<string> = new Set();

/** What a data table remembers, and the rows that follow from it. */
export function useDataTable<Row>(props: DataTableProps<Row>) {
  const { columns, data, getRowId, serverMode, isPaginationEnabled = false } = props;
  const [ownSort, setSort] = useState(props.initialSort);
  // Undefined leaves the sort to this hook, while null from the caller means unsorted and must not
  // fall back to the hook's own.
  const sort = props.sort === undefined ? ownSort : (props.sort ?? undefined);
  const [search, setSearch] = useState("");
  const [ownPage, setPage] = useState(1);
  const [ownPageSize, setPageSize] = usePageSize(props);
  const [hiddenKeys, setHiddenKeys] = useState(NONE);
  const [expandedIds, setExpandedIds] = useState(NONE);

  // Typing stays quick while a long list is searched.
  const searched = useDeferredValue(serverMode && props.handleSearch ? "" : search);
  const found = useTableRows(data, columns, searched, serverMode ? null : sort, props.searchColumnKeys);

  const pageSize: PageSize = serverMode?.pageSize ?? ownPageSize;
  const count = serverMode?.total ?? found.length;
  const pageCount = isPaginationEnabled && pageSize !== "all" ? Math.max(1, Math.ceil(count / pageSize)) : 1;
  // The stored page can lie past the end once fewer rows are found: page 5 of 12 rows at 10 a page
  // becomes 2.
  const page = serverMode?.page ?? Math.min(ownPage, pageCount);
  const start = serverMode || pageSize === "all" || !isPaginationEnabled ? 0 : (page - 1) * pageSize;
  const end = serverMode || pageSize === "all" || !isPaginationEnabled ? undefined : start + pageSize;
  const rows = useMemo(() => found.slice(start, end), [found, start, end]);
  // The index runs on across local pages: page 3 at 20 a page starts at 40.
  const ids = useMemo(() => rows.map((row, index) => String(getRowId(row, start + index))), [rows, getRowId, start]);

  return {
    sort,
    changeSort(next: TableSort) {
      setSort(next);
      setPage(1);
      props.onSortStateChange?.(next);
    },
    search,
    changeSearch(text: string) {
      setSearch(text);
      setPage(1);
      props.handleSearch?.(text);
    },
    found,
    count,
    rows,
    ids,
    page,
    pageCount,
    changePage: serverMode?.onPageChange ?? setPage,
    pageSize,
    changePageSize: serverMode
      ? serverMode.onPageSizeChange
      : (size: PageSize) => {
          setPageSize(size);
          setPage(1);
        },
    hiddenKeys,
    toggleColumn: (key: string) => setHiddenKeys((known) => toggled(known, key)),
    expandedIds,
    setExpandedIds,
  };
}
