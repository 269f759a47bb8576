/*
 * Works out which rows a table shows, and in what order. The data passes through a fixed chain:
 * missing ids are filled in, the search filters, sortTableRows orders and adds running totals,
 * rows with few visitors may be held back, and the page is cut out last unless the server pages.
 * Order, search text, page and page size are state here, and a new order or search text from the
 * user returns to page 1.
 */
import { useEffect, useMemo, useRef, useState } from "react";
import { fieldOf } from "../../../table/column";
import type { PageSize } from "../../../table/Pagination";
import { rowSearch } from "../../../table/rows";
import type { SortableColumn } from "./columns";
import { sortTableRows, type TableSortState } from "./rows";
import type { SortableTableProps } from "./sortable-table-props";

const TYPING_PAUSE_MS = 400;
const NO_ROWS: readonly never[] = [];

/** The order, search and page of an older table, and the rows that follow from them. */
export function useSortableRows<Row extends object>(props: SortableTableProps<Row>) {
  const { data = NO_ROWS, calculatedColumns, searchBy, isAsyncSearch, onPageOrLimitChange, totalRecords } = props;
  const [ownOrder, setOwnOrder] = useState<TableSortState | null>(null);
  const [search, setSearch] = useState(props.searchValue ?? "");
  const [givenSearch, setGivenSearch] = useState(props.searchValue);
  // Typed text stays until the searchValue prop itself changes. Setting state during render makes
  // React start again at once, so rows for the old text aren't shown first.
  if (givenSearch !== props.searchValue) {
    setGivenSearch(props.searchValue);
    setSearch(props.searchValue ?? "");
  }
  const [ownPage, setPage] = useState(1);
  const [pageSize, setPageSize] = useState<PageSize>(props.defaultPageSize ?? props.pageSizeOptions?.[0] ?? 50);
  const [isShownInFull, setShownInFull] = useState(false);
  const typing = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(typing.current), []);

  const keepsOrder = props.disableInnerSort || (props.isDnDEnabled && !props.enableSort);
  const firstKey = props.tableColumns?.[0]?.key;
  const order = ownOrder ?? props.sortBy ?? (keepsOrder || !firstKey ? null : { column: firstKey, asc: false });
  // Split into plain values so that a new order object with the same content doesn't rerun the
  // memo below. With keepsOrder the rows aren't sorted, though order is still returned.
  const [column, asc] = [keepsOrder ? undefined : order?.column, order?.asc ?? false];

  const found = useMemo(() => {
    // Ids come from the place in data before filtering and sorting, so "row-2" names the same row
    // under any search or order.
    const identified = data.map((row, index) => (fieldOf(row, "id") == null ? { ...row, id: `row-${index}` } : row));
    const matching = isAsyncSearch ? identified : rowSearch<Row>([], searchBy)(identified, search);
    return sortTableRows(matching, column === undefined ? null : { column, asc }, calculatedColumns);
  }, [data, isAsyncSearch, search, searchBy, column, asc, calculatedColumns]);

  const holdsBack = props.hideRows && props.onShowMoreCb && !isShownInFull && !props.showMore?.[props.id ?? ""];
  // A row whose totalVisitors isn't a number is held back too, as NaN > 1 is false.
  const listed = holdsBack ? found.filter((row) => Number(fieldOf(row, "totalVisitors")) > 1) : found;

  const isPagedByServer = onPageOrLimitChange !== undefined && totalRecords !== undefined;
  const count = isPagedByServer ? totalRecords : listed.length;
  const limit = props.isPaginationEnabled && !props.disablePageSize && pageSize !== "all" ? pageSize : null;
  const pageCount = limit ? Math.max(1, Math.ceil(count / limit)) : 1;
  // Clamped so that a shrinking list can't leave the page past the end. With 120 rows and a limit
  // of 50 there are 3 pages, and page 3 starts at row 100.
  const page = Math.min((isPagedByServer && props.pageNumber) || ownPage, pageCount);
  const start = limit && !isPagedByServer ? (page - 1) * limit : 0;

  function turnTo(next: number, size = pageSize) {
    setPage(next);
    setPageSize(size);
    onPageOrLimitChange?.(next, size === "all" ? count : size);
  }

  return {
    order,
    orderBy(chosen: SortableColumn<Row>) {
      setPage(1);
      // The first press on another column sorts ascending, and the next press on the same one
      // reverses it.
      if (!chosen.sort) return setOwnOrder({ column: chosen.key, asc: order?.column !== chosen.key || !order.asc });
      setOwnOrder(null);
      chosen.sort(chosen);
    },
    search,
    changeSearch(searchValue: string) {
      setSearch(searchValue);
      setPage(1);
      clearTimeout(typing.current);
      // Each change restarts the wait, so only the last text of a burst is reported.
      typing.current = setTimeout(() => props.getSearchedData?.({ searchValue }), TYPING_PAUSE_MS);
    },
    /** All pages. */
    listed,
    rows: limit && !isPagedByServer ? listed.slice(start, start + limit) : listed,
    start,
    hasHiddenRows: listed.length < found.length,
    onShowMore() {
      setShownInFull(true);
      props.onShowMoreCb?.(props.id ?? "");
    },
    isPagedByServer,
    count,
    page,
    pageCount,
    pageSize,
    turnTo,
  };
}

export const idOf = (row: object): string => String(fieldOf(row, "id"));
