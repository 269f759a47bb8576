import type { CSSProperties, ReactNode } from "react";
import type { PageSize } from "../../../table/Pagination";
import type { TableEmptyViewProps } from "../../../table/TableEmptyView";
import type { SortableColumn } from "./columns";
import type { CalculatedColumn, TableRowActions, TableSortState, TableStatusSpec } from "./rows";

export type RowId = string | number;

export interface DetailRow {
  /** The id of the row that it belongs to. */
  id: RowId;
  type?: "detailRow";
  component: ReactNode | ((place: { detailRowIndex: number }) => ReactNode);
}

export interface FootbarColumn {
  key: string;
  /** The field that is summed, where it isn't the key. */
  sourceKey?: string;
  normalizer?: (sum: number, of: { currency?: string }) => ReactNode;
  /** Shown in place of a sum. */
  component?: ReactNode;
}

export interface TableFootbar {
  label: string;
  value?: ReactNode;
  columns: readonly (string | FootbarColumn)[];
}

type RowHandler<Row> = (row: Row, isTimeSlotTickets?: boolean) => void;

export interface SortableTableProps<Row> {
  tableColumns: readonly SortableColumn<Row>[] | null;
  /** Rows are told apart by their `id`, else by their place in this list. */
  data?: readonly Row[];
  /** The first column, descending, by default. */
  sortBy?: TableSortState | null;
  /** Lets the user order the rows. */
  enableSort?: boolean;
  /** Rows stay in the order given. */
  disableInnerSort?: boolean;
  calculatedColumns?: readonly CalculatedColumn[];
  footbar?: TableFootbar;

  detailsRows?: readonly DetailRow[];
  isAsyncDetails?: boolean;
  /** Makes the row's entry appear in `detailsRows` before it finishes. */
  getDetailRowData?: (row: Row) => Promise<unknown>;
  enableDetailsRowsReinitialize?: boolean;
  onRowExpandClick?: (row: Row) => void;
  scrollToRowEnabled?: boolean;
  /** The row that is expanded at first. */
  expandedRowId?: RowId | null;

  actions?: TableRowActions<Row>;
  /** Edit, and activate or deactivate, before the other actions. */
  enableDefaultActions?: boolean;
  handleEdit?: RowHandler<Row>;
  handleActivate?: RowHandler<Row>;
  handleDeactivate?: RowHandler<Row>;
  isTimeSlotTickets?: boolean;
  actionsLabel?: string;
  actionsClassName?: string;
  statuses?: readonly TableStatusSpec[];

  enableCopyTable?: boolean;
  dataForCopy?: readonly Row[];
  enableContextMenu?: boolean;
  /** Loads the rows of all pages for "Copy all data", where the server pages them. */
  getAllData?: () => Promise<readonly Row[]>;

  isDnDEnabled?: boolean;
  onMoveItem?: (from: number, to: number) => void;

  /** Holds back rows with at most one visitor until the user asks for more. */
  hideRows?: boolean;
  onShowMoreCb?: (id: string) => void;
  showMore?: Record<string, boolean>;
  id?: string;

  isPaginationEnabled?: boolean;
  pageSizeOptions?: readonly PageSize[];
  defaultPageSize?: number;
  /** With `totalRecords` the server pages: `data` is the page `pageNumber`. */
  onPageOrLimitChange?: (page: number, limit: number) => void;
  pageNumber?: number;
  totalRecords?: number;
  isLoadingPageData?: boolean;
  /** All rows are shown at once. */
  disablePageSize?: boolean;
  onChangeDisplayAllDataCheckbox?: () => void;

  isSearchable?: boolean;
  searchValue?: string;
  searchPlaceholder?: string;
  /** The fields that are searched; all by default. */
  searchBy?: readonly string[];
  /** The server searches: `getSearchedData` is told the text once the typing pauses. */
  isAsyncSearch?: boolean;
  getSearchedData?: (search: { searchValue: string }) => void;
  isLoadingSearchData?: boolean;
  resultsCount?: number;

  /** False shows nothing in place of missing rows. */
  showEmptyBar?: boolean;
  emptyViewProps?: TableEmptyViewProps;
  disableMobileView?: boolean;
  rowProps?: { className?: string; style?: CSSProperties; onClick?: (row: Row) => void; hideExpandIcon?: boolean };
  /** Inside a card that has a frame already. */
  isNestedTable?: boolean;
  className?: string;
  e2e_test_id?: string;
  "aria-label"?: string;
}
