import type { ComponentType, CSSProperties, ReactNode } from "react";
import type { DragItemProps } from "../drag/DropZone";
import { LONG_LIST } from "../grid/useVirtualRows";
import type { DataTableColumn } from "./column";
import type { RowAction } from "./RowActions";

/** What every row of a table has in common. */
export interface RowParts<Row> {
  columns: readonly DataTableColumn<Row>[];
  /** The column that names the row. */
  primaryColumnIndex: number;
  variant: "default" | "embedded";
  getRowActions?: (row: Row) => readonly RowAction<Row>[];
  /** Null for a row that doesn't open. */
  getExpandedContent?: (row: Row, index: number) => ReactNode;
  onToggleExpand?: (id: string) => void;
  hidesExpandControl?: boolean;
  /** The row whose expanded content is on its way. */
  loadingId?: string | null;
  onRowClick?: (row: Row) => void;
  /** A press on a stacked row, where it differs. */
  onMobileRowClick?: (row: Row) => void;
  isRowClickable?: (row: Row) => boolean;
  onToggleSelect?: (id: string) => void;
  isRowSelectable?: (row: Row) => boolean;
  selectLabelOf?: (row: Row) => string;
  getRowProps?: (row: Row, index: number) => { id?: string; className?: string; style?: CSSProperties };
  /** Makes rows movable: what wraps each, and the handle in it. */
  drag?: { Item: ComponentType<DragItemProps>; renderHandle: (index: number) => ReactNode };
}

/** Whether only the rows near the visible part are drawn; rows that can be dragged must all be there. */
export const isLongList = <Row>(ids: readonly string[], parts: RowParts<Row>) => ids.length > LONG_LIST && !parts.drag;

/** Where a row stands and how it is shown; a row is drawn again only when one of these changes. */
export interface RowState {
  id: string;
  index: number;
  isExpanded: boolean;
  isSelected: boolean;
  /** Measures the row in a long list. */
  measure?: (element: HTMLElement | null) => void;
}

export interface RowProps<Row> extends RowState {
  row: Row;
  parts: RowParts<Row>;
}
