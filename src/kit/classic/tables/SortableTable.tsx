/*
 * Puts the older table together from two hooks and the kit's grid. The rows hook supplies the rows
 * to draw, the longer list they are taken from, and the search, order and page; the expansion hook
 * works on that longer list. From these the component builds the columns and row parts for the
 * grid, then sets a toolbar, a drag area, a "show more" button and a page control around it.
 * Drawing and dragging work on the current rows, while the sums and the plain copy button use the
 * whole list. The wrappers at the end only switch on one prop each.
 */
import { type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../../actions/Button";
import { cn } from "../../cn";
import { DragArea } from "../../drag/DragArea";
import { DragItem, DropZone } from "../../drag/DropZone";
import { SearchInput } from "../../inputs/SearchInput";
import type { DataTableColumn, TableSort } from "../../table/column";
import { CopyTableButton } from "../../table/CopyTableButton";
import { NarrowSort } from "../../table/NarrowSort";
import { Pagination } from "../../table/Pagination";
import type { RowParts } from "../../table/row-parts";
import { EmptyRows } from "../../table/TableEmptyView";
import { TableGrid } from "../../table/TableGrid";
import { TableSkeleton } from "../../table/TableSkeleton";
import { useWindowWidth } from "../../browser/useWindowWidth";
import { SearchResultsCount } from "./SearchResultsCount";
import { RowDragHandle } from "./sortable-table/cells";
import { footbarCell, gridColumns } from "./sortable-table/grid-columns";
import type { SortableTableProps } from "./sortable-table/sortable-table-props";
import { TableCopyMenu } from "./sortable-table/TableCopyMenu";
import { useExpandedRow } from "./sortable-table/useExpandedRow";
import { idOf, useSortableRows } from "./sortable-table/useSortableRows";
import { tableCopyText } from "./table-copy-text";

/** The older face of the kit's table: columns from `buildSortableColumns`, running totals, a row of sums. */
export function SortableTable<Row extends object>(props: SortableTableProps<Row>) {
  const { detailsRows = [], rowProps, footbar, onMoveItem, getAllData, dataForCopy } = props;
  const { t } = useTranslation();
  const table = useSortableRows(props);
  const { rows, listed, order, start } = table;
  const { expandedId, loadingId, handleRowExpand, collapse } = useExpandedRow(props, listed);
  const isStacked = useWindowWidth((width) => width < 768) && !props.disableMobileView;
  const tableColumns = props.tableColumns ?? [];
  // Runs parallel to rows: onToggleExpand finds a row by the position of its id here, so both must
  // keep the same order.
  const ids = rows.map(idOf);
  const inset = !props.isNestedTable && "tw:px-4 tw:md:px-5";

  // When dataForCopy is given it replaces the rows in each copy made here, including that of the
  // current page.
  const copyText = (copied: readonly Row[]) => tableCopyText(dataForCopy ?? copied, tableColumns);
  // The result of getAllData comes first, ahead of even dataForCopy. Without getAllData the list
  // already at hand is copied.
  const loadAllText = async () => (getAllData ? tableCopyText(await getAllData(), tableColumns) : copyText(listed));
  // Built once and placed once, either in the toolbar or in the header of an extra column. Without
  // rows there is nothing to copy and this is false.
  const tools = rows.length > 0 && (props.enableCopyTable || props.enableContextMenu) && (
    <span className="tw:-mr-1.5 tw:ml-auto tw:flex tw:gap-1">
      {props.enableCopyTable && <CopyTableButton getText={() => copyText(listed)} />}
      {props.enableContextMenu && (
        <TableCopyMenu
          getPageText={() => copyText(rows)}
          loadAllText={getAllData || !table.isPagedByServer ? loadAllText : undefined}
          disablePageSize={props.disablePageSize}
          onToggleAllData={props.onChangeDisplayAllDataCheckbox}
        />
      )}
    </span>
  );
  const hasToolbar = props.isSearchable || (isStacked && tools);
  const columns: DataTableColumn<Row>[] = gridColumns(props, rows, t);
  // The extra column carries the buttons in its title and draws empty cells. It joins columns and
  // not tableColumns, so it stays out of copied text. The push changes the array in place, so
  // gridColumns has to return a new one at each render.
  if (tools && !hasToolbar) columns.push({ key: "clipboard", title: tools, width: "max-content", render: () => null });

  function detailsOf(row: Row, detailRowIndex: number): ReactNode {
    // Ids are compared as text, so a details row with the number 2 belongs to the expanded id "2".
    const detail = idOf(row) === expandedId && detailsRows.find(({ id }) => String(id) === expandedId);
    if (!detail) return false;
    return typeof detail.component === "function" ? detail.component({ detailRowIndex }) : detail.component;
  }
  // With asynchronous details the rows must be expandable while detailsRows is still empty, since
  // expanding one is what asks for them.
  const canExpand = detailsRows.length > 0 || props.isAsyncDetails || props.enableDetailsRowsReinitialize;
  // The grid counts positions within the current page, the owner within its whole list. With a
  // start of 10, a move from 0 to 2 is reported as 10 to 12.
  const move = (from: number, to: number) => onMoveItem?.(start + from, start + to);

  // The primary column is looked up by key because gridColumns decides where the columns stand.
  // Without tableColumns no key matches and the index is -1.
  const parts: RowParts<Row> = {
    columns,
    primaryColumnIndex: columns.findIndex(({ key }) => key === tableColumns[0]?.key),
    variant: props.isNestedTable ? "embedded" : "default",
    onRowClick: rowProps?.onClick,
    getRowProps: (row) => ({ id: `table-row-${idOf(row)}`, className: rowProps?.className, style: rowProps?.style }),
    ...(canExpand && {
      getExpandedContent: detailsOf,
      hidesExpandControl: rowProps?.hideExpandIcon,
      loadingId,
      onToggleExpand(id) {
        const row = rows[ids.indexOf(id)];
        // An id that isn't among the current rows gives position -1 and so no row, and the press
        // does nothing.
        if (row) void handleRowExpand(row);
      },
    }),
    ...(props.isDnDEnabled && {
      drag: {
        Item: DragItem,
        renderHandle: (index) => <RowDragHandle index={index} totalCount={rows.length} onMoveItem={move} />,
      },
    }),
  };

  const sort: (TableSort & { isLoading?: boolean }) | undefined = order
    ? { key: order.column, direction: order.asc ? "asc" : "desc", isLoading: order.isLoading }
    : undefined;
  function handleColumnClick(key: string) {
    const column = tableColumns.find((each) => each.key === key);
    // Closes the open row before the order changes, also when the key belongs to no given column
    // and the order stays as it is.
    collapse();
    if (column) table.orderBy(column);
  }

  const isLoading = props.isLoadingPageData || props.isLoadingSearchData;
  // Spaces alone don't count as a search, so they bring up neither the result count nor the empty
  // view meant for searches.
  const isSearched = table.search.trim() !== "";
  // Leaving out showEmptyBar shows the empty view; only an explicit false removes it. The
  // emptyViewProps are spread last and can override isSearched.
  const empty = props.showEmptyBar !== false && <EmptyRows isSearched={isSearched} {...props.emptyViewProps} />;
  // The placeholder needs both an empty page and no held-back rows; otherwise the table would look
  // empty above its "show more" button. The skeleton is likewise for an empty table: rows that are
  // already there stay during a load and are only dimmed.
  const grid = (
    <TableGrid
      label={props["aria-label"]}
      rows={rows}
      ids={ids}
      parts={parts}
      expandedIds={new Set(expandedId === null ? [] : [expandedId])}
      sort={sort}
      onSortChange={handleColumnClick}
      isNarrow={() => isStacked}
      narrowHeader={<NarrowSort columns={columns} sort={sort} onChange={({ key }) => handleColumnClick(key)} />}
      footer={footbar && rows.length > 0 ? ({ key }, at) => footbarCell(footbar, listed, key, at) : undefined}
      placeholder={rows.length === 0 && !table.hasHiddenRows && (isLoading ? <TableSkeleton /> : empty)}
    />
  );

  // A drop outside the list has no destination and moves nothing. A new page size returns to page
  // 1, since the current page may not exist at that size.
  return (
    <section
      aria-busy={isLoading}
      className={cn(
        "tw:min-w-0 tw:text-base tw:aria-busy:[&_tbody]:opacity-60",
        !props.isNestedTable && "tw:overflow-clip tw:rounded-card tw:border tw:border-line tw:bg-surface",
        props.className,
      )}
    >
      {hasToolbar && (
        <div className={cn("tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1 tw:py-3", inset)}>
          {props.isSearchable && (
            <SearchInput
              size="sm"
              value={table.search}
              placeholder={props.searchPlaceholder}
              onChange={table.changeSearch}
              className="tw:min-w-40 tw:flex-1 tw:md:max-w-72"
            />
          )}
          {isSearched && !isLoading && (
            <SearchResultsCount
              resultsCount={props.resultsCount ?? table.count}
              className="tw:max-md:order-last tw:max-md:w-full"
            />
          )}
          {tools}
        </div>
      )}
      {props.isDnDEnabled ? (
        <DragArea slides="vertical" onDragEnd={({ source, destination: to }) => to && move(source.index, to.index)}>
          <DropZone id="rows" itemIds={ids}>
            {grid}
          </DropZone>
        </DragArea>
      ) : (
        grid
      )}
      {table.hasHiddenRows && (
        <div className="tw:border-t tw:border-line tw:p-2 tw:text-center">
          <Button variant="ghost" size="sm" onClick={table.onShowMore}>
            {t("showMore")}
          </Button>
        </div>
      )}
      {props.isPaginationEnabled && !props.disablePageSize && (
        <Pagination
          rowCount={table.count}
          current={table.page}
          total={table.pageCount}
          onChange={(page) => table.turnTo(page)}
          pageSize={table.pageSize}
          pageSizeOptions={props.pageSizeOptions}
          onPageSizeChange={(size) => table.turnTo(1, size)}
          className={cn("tw:border-t tw:border-line tw:py-2.5", inset)}
        />
      )}
    </section>
  );
}

/**
 * Generic in its call signature, so a wrapped table still takes its row type from the props it is
 * given.
 */
type Table = <Row extends object>(props: SortableTableProps<Row>) => ReactNode;

/** A table with a page control; the same as passing `isPaginationEnabled`. */
export const SortableTableWithPaginationHOC = (Inner: Table = SortableTable): Table =>
  function PagedTable(props) {
    // Stands after the spread, so it wins over a false from the caller.
    return <Inner {...props} isPaginationEnabled />;
  };

/** A table with a search field; the same as passing `isSearchable`. */
export const SortableTableWithSearchHOC = (Inner: Table = SortableTable): Table =>
  function SearchedTable(props) {
    // Other props pass through, so the two wrappers can be nested to get both features. Wrap
    // outside of rendering: each call makes a new component type, and React would remount the
    // table and lose its state.
    return <Inner {...props} isSearchable />;
  };
