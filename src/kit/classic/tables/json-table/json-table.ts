import type { ReactNode, Ref } from "react";
import { fieldOf } from "../../../table/column";
import type { LoadStatus, RowStream } from "./useLoadedRows";

/** The position of the ordered column, and its direction. */
export interface IndexSort {
  index: number;
  asc: boolean;
}

/** A row as the screen draws it. A detail row is a copy of the expanded row, right after it. */
export type TableRow<Row> = Row & { id: string | number; isExpanded: boolean; isDetailRow: boolean };

export interface HeaderColumn {
  title?: ReactNode;
  sort?: boolean;
  className?: string;
}

/** What the screen draws its table with. */
export interface JSONTable {
  getHeaderRow: (columns: readonly HeaderColumn[]) => ReactNode;
  /** The content of a header cell that copies the text, by default that of `getClipboardText`. */
  getClipboardColumn: (text?: string) => ReactNode;
  /** Expands a row, collapsing any other, or collapses it. */
  processDetail: (id: string | number) => void;
  onSearchChange: (search: readonly string[]) => void;
  /** What `getCSVData` makes of the shown rows; nothing while they are still arriving. */
  readonly csvData: unknown;
  /** Loads the list again. */
  init: () => void;
}

type Source<Row> = { type: "url"; data: RowStream<Row> } | { type: "array"; data: readonly Row[] };

export type JSONDatatableProps<Row> = Source<Row> & {
  /** Draws a plain `table`; the kit gives it its look. */
  getTableData: (table: JSONTable, rows: readonly TableRow<Row>[], sort?: IndexSort) => ReactNode;
  /** The table has a search field when this is given. */
  getFilteredRows?: (rows: TableRow<Row>[], search: readonly string[]) => readonly TableRow<Row>[];
  getSortedRows?: (rows: TableRow<Row>[], sort: IndexSort) => readonly TableRow<Row>[];
  /** Answers the row to keep, or nothing to drop it. */
  validateData?: (row: Row, index: number) => Row | null | undefined;
  getClipboardText?: (rows: readonly TableRow<Row>[]) => string;
  getCSVData?: (rows: readonly TableRow<Row>[]) => unknown;
  /** Told the source at each load. */
  onDataChange?: (data: Source<Row>["data"]) => void;
  sort?: IndexSort;
  search?: string | readonly string[];
  searchPlaceholder?: string;
  /** Remembers the search on this device. */
  saveSearchKey?: string;
  onSearchChange?: (search: readonly string[]) => void;
  /** Offers a filter over the rows' `status`. */
  hasStatusFilter?: boolean;
  fetchCallback?: (rows: readonly TableRow<Row>[], status: LoadStatus, failure?: unknown) => void;
  setTotalCount?: (count: number) => void;
  usePagination?: boolean;
  paginationPageSize?: number;
  paginationPanelSize?: number;
  countInDownloading?: number;
  cacheSize?: number;
  /** Milliseconds between loads; more than 1000. */
  autoRefresh?: number;
  autoUpdate?: boolean;
  keepExpanded?: string | number;
  isInvisible?: boolean;
  /** Loads only while it is in the visible part of the page. */
  stopOnInvisible?: boolean;
  /** The load state of the screen's own rows. */
  parent_http_status?: LoadStatus;
  /** Stands in place of the table when the list has no rows. */
  empty?: ReactNode;
  onRef?: Ref<JSONTable>;
};

/** The rows that the screen keeps, each with its own id or else its place in the whole list. */
export function toTableRows<Row extends object>(
  rows: readonly Row[],
  validateData: JSONDatatableProps<Row>["validateData"] = (row) => row,
): TableRow<Row>[] {
  return rows.flatMap((given, index) => {
    const row = validateData({ ...given }, index);
    if (!row) return [];
    const own = fieldOf(row, "id");
    const id = typeof own === "string" || typeof own === "number" ? own : index;
    return [
      { ...row, ...(Array.isArray(given) && { length: given.length }), id, isExpanded: false, isDetailRow: false },
    ];
  });
}

export const withDetailRow = <Row>(rows: readonly TableRow<Row>[], expandedId?: string | number): TableRow<Row>[] =>
  rows.flatMap((row) =>
    row.id === expandedId
      ? [
          { ...row, isExpanded: true },
          { ...row, id: `${row.id}_detail`, isDetailRow: true },
        ]
      : [row],
  );

/** 1 when the text contains the lower-case term, whatever its own case; else 0. */
export const containsScore = (text: string | null | undefined, term: string): number =>
  text && text.toLowerCase().includes(term) ? 1 : 0;
