import type { ReactNode, Ref } from "react";
import type { Actions } from "../actions/Actions";
import type { ColumnFit, DataTableColumn, TableSort } from "./column";
import type { PageSize } from "./Pagination";
import type { RowAction } from "./RowActions";
import type { TableEmptyViewProps } from "./TableEmptyView";

/** The state of a list that the server pages and orders; its rows are shown as they come. */
export interface ServerPaging {
  page: number;
  pageSize: number;
  /** The number of rows on all pages. */
  total: number;
  /** The server doesn't count: `total` only leads to the next page. */
  isUncounted?: boolean;
  onPageChange: (page: number) => void;
  onPageSizeChange?: (size: PageSize) => void;
}

export interface DataTableHandle<Row> {
  /** The rows of all pages after search and sorting. */
  getProcessedData: () => readonly Row[];
}

export interface RowSelection<Row> {
  selectedIds: ReadonlySet<string>;
  onChange: (ids: ReadonlySet<string>) => void;
  isSelectable?: (row: Row) => boolean;
  /** Names a row's tick box. */
  labelOf?: (row: Row) => string;
}

export interface DataTableProps<Row> {
  columns: readonly DataTableColumn<Row>[];
  data: readonly Row[];
  getRowId: (row: Row, index: number) => string | number;
  ref?: Ref<DataTableHandle<Row>>;

  initialSort?: TableSort;
  /** For a caller that keeps the sort itself; null for none. */
  sort?: TableSort | null;
  onSortStateChange?: (sort: TableSort) => void;
  isSearchable?: boolean;
  searchPlaceholder?: string;
  searchColumnKeys?: readonly string[];
  handleSearch?: (text: string) => void;

  isPaginationEnabled?: boolean;
  initialPageSize?: PageSize;
  pageSizeOptions?: readonly PageSize[];
  /** Remembers the chosen page size on this device: for all tables, or for those of one `persistKey`. */
  persistPageSize?: boolean;
  persistKey?: string;
  serverMode?: ServerPaging;

  getExpandedContent?: (row: Row) => ReactNode;
  onRowClick?: (row: Row) => void;
  /** A press on a row in the narrow layout, where it differs. */
  onMobileRowClick?: (row: Row) => void;
  isRowClickable?: (row: Row) => boolean;
  /** A row's actions, behind three dots at its end. */
  rowMenu?: (row: Row) => Actions;
  /** Buttons in the row, for what is done to one row after another. */
  getRowActions?: (row: Row) => readonly RowAction<Row>[];
  actionsWidth?: string;
  selection?: RowSelection<Row>;

  /** The cells of a last row of totals, column by column. They sum up what the search has found, on all pages. */
  footer?: (column: DataTableColumn<Row>, index: number, found: readonly Row[]) => ReactNode;

  isLoading?: boolean;
  emptyViewProps?: TableEmptyViewProps;
  title?: ReactNode;
  tableHeader?: { title?: ReactNode; className?: string; isCopyAction?: boolean };
  enableCopyTable?: boolean;
  columnsHeaderClassName?: string;
  primaryColumnIndex?: number;
  minWidth?: number | string;
  columnFit?: ColumnFit;
  /** False keeps the grid at any width. */
  isMobileView?: boolean;
  /** Rows are stacked in a table narrower than this. */
  mobileBreakpoint?: number;
  isSortableOnMobile?: boolean;
  /** An embedded table has no frame of its own. */
  variant?: "default" | "embedded";
  isNestedTable?: boolean;
  className?: string;
  "aria-label"?: string;
  "data-walkthrough"?: string;
}
