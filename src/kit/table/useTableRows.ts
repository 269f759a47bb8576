import { useMemo } from "react";
import type { DataTableColumn, TableSort } from "./column";
import { rowSearch, sortRows } from "./rows";

/** The rows to show: those that match the search text, in the order of the sort. */
export function useTableRows<Row>(
  rows: readonly Row[],
  columns: readonly DataTableColumn<Row>[],
  searchText: string,
  sort?: TableSort | null,
  searchColumnKeys?: readonly string[],
): readonly Row[] {
  // Sorted first, so that a keystroke in the search field sorts nothing again.
  const sorted = useMemo(() => sortRows(rows, columns, sort), [rows, columns, sort]);
  const search = useMemo(() => {
    const find = rowSearch(columns, searchColumnKeys);
    return (text: string) => find(sorted, text);
  }, [sorted, columns, searchColumnKeys]);
  return useMemo(() => search(searchText), [search, searchText]);
}
