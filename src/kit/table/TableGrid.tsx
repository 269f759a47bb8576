/*
 * Lays out a table on one CSS grid whose tracks reach the header, rows and totals through subgrid,
 * or as a stacked list where width is short. The track list is built from the columns and the row
 * controls, useFrameFit judges how it fits the frame, and that answer picks one of two trees
 * around the same body. Selection, expansion and sorting are held by the caller and only passed
 * through.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { TwCheckbox } from "../inputs/TwCheckbox";
import { gridTracks, tightened, type ColumnFit, type DataTableColumn } from "./column";
import { DataTableHeaderRow, type DataTableHeaderRowProps } from "./DataTableHeaderRow";
import { alignment, cell, gutters, rowFrame } from "./row-frame";
import { isLongList } from "./row-parts";
import { TableBody, type TableBodyProps } from "./TableBody";
import { useFrameFit } from "./useFrameFit";

/**
 * Goes on to the header row as it is. The stacked layout has no such row and uses the select-all
 * props for a checkbox of its own.
 */
type Header<Row> = Pick<
  DataTableHeaderRowProps<Row>,
  "sort" | "onSortChange" | "columnsHeaderClassName" | "isAllSelected" | "isPartiallySelected" | "onToggleSelectAll"
>;

interface TableGridProps<Row> extends Header<Row>, Omit<TableBodyProps<Row>, "isNarrow"> {
  label?: string;
  /**
   * Counts only when the rows have actions; otherwise the track is left out.
   */
  actionsWidth?: string;
  /**
   * A number means pixels and a string is used as a CSS length. 900 gives max(100%, 900px): the
   * table fills a wider frame and outgrows a narrower one.
   */
  minWidth?: number | string;
  columnFit?: ColumnFit;
  /** Told how wide the table is before it is drawn; answers whether rows are stacked. */
  isNarrow: (width: number) => boolean;
  /** Stands above the rows while they are stacked, where there is no header row. */
  narrowHeader?: ReactNode;
  /** The cells of a last row of totals, column by column. */
  footer?: (column: DataTableColumn<Row>, index: number) => ReactNode;
  /** Stands in place of the rows. */
  placeholder?: ReactNode;
}

/** The grid under every table of the kit: a header, rows, and a row of totals on common columns. */
export function TableGrid<Row>({
  label,
  rows,
  ids,
  parts,
  expandedIds,
  selectedIds,
  actionsWidth = "max-content",
  minWidth,
  columnFit = "content",
  isNarrow,
  narrowHeader,
  footer,
  placeholder,
  ...header
}: TableGridProps<Row>) {
  const { t } = useTranslation();
  const { columns, variant } = parts;
  // TableBody makes the same isLongList test on the same ids and parts, so track sizing and the
  // drawing of only some rows switch together.
  const tracks = gridTracks(columns, isLongList(ids, parts), columnFit);
  // Both layouts put the frame ref on their outermost div, so there is an element to measure
  // whichever is drawn. A tight fit changes the tracks through tightened and halves the gap
  // between columns.
  const { frame, isStacked, isTight, isOverflowing, isInPage } = useFrameFit(isNarrow, tracks);
  // Judged by the callback and not row by row, so gutters, header and rows agree even when some
  // rows have nothing to open.
  const hasExpandableRows = parts.onToggleExpand !== undefined;
  // Takes eleven rows or more; a table of ten keeps a plain header.
  const isHeaderSticky = !isOverflowing && rows.length > 10;
  const { start, end } = gutters({ variant, hasExpandableRows });
  // The order has to match the order of the cells in WideRow: checkbox, drag handle, columns,
  // actions, with a gutter at either end. Absent parts come out as undefined and are filtered
  // away. With selection and actions but no dragging, the list reads start, 18px, the column
  // tracks, actionsWidth, end.
  const gridTemplateColumns = [
    start,
    parts.onToggleSelect && "18px",
    parts.drag && "max-content",
    isTight ? tightened(tracks, isOverflowing) : tracks,
    parts.getRowActions && actionsWidth,
    end,
  ]
    .filter(Boolean)
    .join(" ");

  // One element serves both layouts, and the key gives each its own instance, so row heights
  // measured while stacked do not carry over to the wide rows. With a placeholder it is never
  // mounted.
  const body = (
    <TableBody
      key={isStacked ? "stacked" : "grid"}
      rows={rows}
      ids={ids}
      parts={parts}
      expandedIds={expandedIds}
      selectedIds={selectedIds}
      isNarrow={isStacked}
    />
  );

  // The narrow header and the select-all checkbox need at least two rows; with one or none, both
  // are left out.
  if (isStacked) {
    return (
      <div ref={frame} className="tw:min-w-0 tw:first:-mt-px">
        {rows.length > 1 && narrowHeader}
        {rows.length > 1 && parts.onToggleSelect && (
          <TwCheckbox
            label={t("dataTable.selectAllRows")}
            checked={header.isAllSelected}
            indeterminate={header.isPartiallySelected}
            onChange={header.onToggleSelectAll}
            className={cn("tw:flex tw:pb-3 tw:text-sm tw:first:pt-3", variant === "default" && "tw:px-4")}
          />
        )}
        {placeholder || <ul aria-label={label}>{body}</ul>}
        {footer && (
          <dl className="tw:border-t tw:border-line-strong tw:px-4 tw:py-3 tw:text-sm">
            {columns.map((column, index) => {
              // A column whose total is null or undefined gets no line here, whereas the wide
              // footer keeps its cell empty to hold the track. The first column's title is hidden,
              // so its value stands alone.
              const total = footer(column, index);
              return (
                total && (
                  <div key={column.key} className="tw:flex tw:justify-between tw:gap-4 tw:py-0.5">
                    <dt className={index > 0 ? "tw:text-ink-faint" : "tw:hidden"}>{column.title}</dt>
                    <dd className="tw:font-medium">{total}</dd>
                  </div>
                )
              );
            })}
          </dl>
        )}
      </div>
    );
  }
  // The header counts as a row in aria-rowcount, so 20 rows give 21. The number comes from rows
  // and not from the DOM, where a long list has only some of them.
  return (
    // A frame that scrolls sideways would take the header away from the page's own scrolling.
    <div ref={frame} className={cn("tw:min-w-0", isOverflowing && "tw:relative tw:overflow-x-auto")}>
      <table
        aria-label={label}
        aria-rowcount={rows.length + 1}
        className={cn("tw:grid tw:min-w-min", isTight ? "tw:gap-x-2" : "tw:gap-x-4")}
        style={{
          gridTemplateColumns,
          width:
            minWidth === undefined
              ? undefined
              : `max(100%, ${typeof minWidth === "number" ? `${minWidth}px` : minWidth})`,
        }}
      >
        <thead
          className={cn(
            "tw:col-span-full tw:grid tw:grid-cols-subgrid",
            isHeaderSticky &&
              "tw:sticky tw:top-0 tw:z-(--z-sticky) tw:bg-surface tw:shadow-[0_1px_0_var(--tw-color-line)]",
            isHeaderSticky && isInPage && "tw:top-(--sticky-top,0px)",
          )}
        >
          <DataTableHeaderRow
            {...header}
            columns={columns}
            gridTemplateColumns="subgrid"
            variant={variant}
            hasExpandableRows={hasExpandableRows}
            hasActions={parts.getRowActions !== undefined}
            isRowSelectionEnabled={parts.onToggleSelect !== undefined}
            isRowDragEnabled={parts.drag !== undefined}
          />
        </thead>
        {placeholder ? (
          <tbody className="tw:col-span-full tw:grid tw:border-t tw:border-line">
            <tr className="tw:grid">
              <td colSpan={columns.length} className="tw:p-0">
                {placeholder}
              </td>
            </tr>
          </tbody>
        ) : (
          body
        )}
        {footer && (
          <tfoot className="tw:col-span-full tw:grid tw:grid-cols-subgrid tw:border-t tw:border-line-strong">
            <tr className={cn(rowFrame({ variant, hasExpandableRows }), "tw:min-h-12 tw:grid-cols-subgrid")}>
              {parts.drag && <td aria-hidden />}
              {columns.map((column, index) => (
                <td
                  key={column.key}
                  className={cn(cell, "tw:py-2.5 tw:font-medium", alignment[column.align ?? "left"], column.className)}
                >
                  {footer(column, index)}
                </td>
              ))}
            </tr>
          </tfoot>
        )}
      </table>
    </div>
  );
}
