/*
 * Draws a list as a section: an optional bar with title, search, copy and column choice, then the
 * grid, then an optional pager. The search, sort, page, hidden columns and expanded ids come from
 * `useDataTable`, whose change functions go to the controls, so a press there leads to a new
 * render with other rows. Selection stays with the caller, who gets a new set through
 * `selection.onChange`. The grid draws `rows`, while `found` serves the copy, select-all, the
 * footer and the ref.
 */
import { use, useEffect, useImperativeHandle, useMemo, useRef } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { SearchInput } from "../inputs/SearchInput";
import { OnCardContext } from "../layout/on-card";
import { fieldOf } from "./column";
import { readOut } from "../status/read-out";
import { ColumnVisibilityToggle } from "./ColumnVisibilityToggle";
import { dataTableText } from "./copied-text";
import { CopyTableButton } from "./CopyTableButton";
import type { DataTableProps } from "./data-table-props";
import { NarrowSort } from "./NarrowSort";
import { Pagination } from "./Pagination";
import type { RowParts } from "./row-parts";
import { useRowActions } from "./RowActions";
import { selectAll } from "./select-all";
import { EmptyRows } from "./TableEmptyView";
import { TableGrid } from "./TableGrid";
import { TableSkeleton } from "./TableSkeleton";
import { toggled } from "./toggled";
import { useDataTable } from "./useDataTable";

/** The class that a row may carry for itself. */
function rowClassName(row: unknown): { className?: string } {
  // A row can be of any shape, so a `className` that is no string is dropped, and the empty object
  // adds nothing to the row's props.
  const className = fieldOf(row, "className");
  return typeof className === "string" ? { className } : {};
}

/** Where a column stands once others are hidden; the first takes the place of one that is hidden itself. */
function shownPlace(columns: readonly { key: string }[], hiddenKeys: ReadonlySet<string>, index: number): number {
  // With columns a, b, c and a hidden, index 2 becomes 1, as c is now second. A hidden column is
  // not found, and the -1 is raised to 0.
  const shown = columns.filter(({ key }) => !hiddenKeys.has(key));
  return Math.max(
    0,
    shown.findIndex((column) => column === columns[index]),
  );
}

/**
 * Each change of the result within this time starts the wait afresh, so a quick typist hears one
 * message and not one for each letter.
 */
const TYPING_MS = 500;

/** Whoever types a search hears how much it finds. */
function useFoundReadOut(ids: readonly string[], count: number, isLoading: boolean): void {
  const { t } = useTranslation();
  // A string compares by content: a new array with the same ids does not restart the timer. The
  // count is a dependency of its own, since it can change while the ids stay the same.
  const found = ids.join();
  useEffect(() => {
    // Rows also change through sorting, paging or new data; unless a search field has the focus,
    // that stays silent.
    if (isLoading || !document.activeElement?.matches("[type=search]")) return;
    const timer = setTimeout(() => readOut(count ? t("rows", { count }) : t("noSearchResults")), TYPING_MS);
    return () => clearTimeout(timer);
  }, [found, count, isLoading, t]);
}

const FRAME = "tw:overflow-clip tw:rounded-card tw:border tw:border-line tw:bg-surface";

/** Rows on common columns, searched, sorted and paged in the page. */
export function DataTable<Row>(props: DataTableProps<Row>) {
  const { columns, ref, selection, tableHeader, footer, isPaginationEnabled, isLoading = false } = props;
  const { getExpandedContent, onRowClick, onMobileRowClick, isRowClickable } = props;
  const { primaryColumnIndex = 0, mobileBreakpoint = 640 } = props;
  // Inside a card or another table the list drops its own frame, unless `variant` says otherwise.
  const isOnCard = use(OnCardContext) || props.isNestedTable;
  const variant = props.variant ?? (isOnCard ? "embedded" : "default");
  const root = useRef<HTMLElement>(null);
  const getRowActions = useRowActions(props);
  const table = useDataTable(props);
  const { found, rows, sort, setExpandedIds, hiddenKeys } = table;
  // For an uncounted server list the rows at hand are counted instead of the total.
  useFoundReadOut(table.ids, props.serverMode?.isUncounted ? rows.length : table.count, isLoading);
  // Callers get the rows of `found`, not just those that the grid draws. The handle is renewed
  // with `found`, so it never returns an earlier result.
  useImperativeHandle(ref, () => ({ getProcessedData: () => found }), [found]);

  // Everything that a row needs besides its own data, kept as one object while its sources stay
  // the same. A caller who writes `selection` or a callback inline passes a new one each time and
  // so gets new parts at every render. Without `selection` or `getExpandedContent` the matching
  // toggle is undefined, which tells a row to leave out the checkbox or the expanding.
  const parts: RowParts<Row> = useMemo(
    () => ({
      columns: columns.filter(({ key }) => !hiddenKeys.has(key)),
      primaryColumnIndex: shownPlace(columns, hiddenKeys, primaryColumnIndex),
      variant,
      getRowActions,
      getExpandedContent,
      onToggleExpand: getExpandedContent && ((id) => setExpandedIds((known) => toggled(known, id))),
      onRowClick,
      onMobileRowClick,
      isRowClickable,
      onToggleSelect: selection && ((id) => selection.onChange(toggled(selection.selectedIds, id))),
      // Rows of an earlier filter stand until the new ones are there, and are no longer what the user asked for.
      isRowSelectable: isLoading ? () => false : selection?.isSelectable,
      selectLabelOf: selection?.labelOf,
      getRowProps: rowClassName,
    }),
    [
      columns,
      hiddenKeys,
      primaryColumnIndex,
      variant,
      getRowActions,
      getExpandedContent,
      setExpandedIds,
      onRowClick,
      onMobileRowClick,
      isRowClickable,
      selection,
      isLoading,
    ],
  );

  // Scrolls only if the top of the section lies above the window: at -300 it moves up, at 40 the
  // page stays still.
  function showFirstRow() {
    if (root.current && root.current.getBoundingClientRect().top < 0) root.current.scrollIntoView({ block: "start" });
  }
  function changePage(page: number) {
    // The change comes first, then the scroll. A new page size goes straight to the table and does
    // not scroll.
    table.changePage(page);
    showFirstRow();
  }
  function sortBy(key: string) {
    // A first press on a column sorts upwards, the next downwards, then upwards again; no press
    // leads back to unsorted. Another column starts at "asc" whatever the last direction was.
    table.changeSort({ key, direction: sort?.key === key && sort.direction === "asc" ? "desc" : "asc" });
    showFirstRow();
  }

  const title = tableHeader?.title ?? props.title;
  // Only a title in plain text can name the grid. With an element as title, the caller has to pass
  // `aria-label` for it to have a name.
  const label = props["aria-label"] ?? (typeof title === "string" ? title : undefined);
  const canCopy = tableHeader?.isCopyAction || props.enableCopyTable;
  const isFramed = variant === "default";
  // Without a title the search stands above the list, as a FilterBar does.
  const isBarInside = isFramed && !!title;

  // Built apart because it has two possible places: in a frame of its own below the bar, or
  // straight in the section. While loading, select-all gets an empty list, rows already there
  // stay, and the skeleton shows only if there are none. A width of 0 counts as wide, so
  // `isNarrow` turns true from 1 up to just below the breakpoint.
  const content = (
    <>
      <TableGrid
        label={label}
        rows={rows}
        ids={table.ids}
        parts={parts}
        expandedIds={table.expandedIds}
        selectedIds={selection?.selectedIds}
        sort={sort}
        onSortChange={sortBy}
        {...selectAll(props, isLoading ? [] : found)}
        columnsHeaderClassName={props.columnsHeaderClassName}
        actionsWidth={props.actionsWidth ?? (props.getRowActions ? undefined : "56px")}
        footer={footer && rows.length > 0 ? (column, index) => footer(column, index, found) : undefined}
        minWidth={props.minWidth}
        columnFit={props.columnFit}
        isNarrow={(width) => props.isMobileView !== false && width > 0 && width < mobileBreakpoint}
        narrowHeader={
          props.isSortableOnMobile && <NarrowSort columns={parts.columns} sort={sort} onChange={table.changeSort} />
        }
        placeholder={
          rows.length === 0 &&
          (isLoading ? (
            <TableSkeleton />
          ) : (
            <EmptyRows isSearched={table.search.trim() !== ""} {...props.emptyViewProps} />
          ))
        }
      />
      {isPaginationEnabled && (
        <Pagination
          rowCount={table.count}
          current={table.page}
          total={table.pageCount}
          onChange={changePage}
          pageSize={table.pageSize}
          pageSizeOptions={props.pageSizeOptions}
          onPageSizeChange={table.changePageSize}
          className={cn("tw:border-t tw:border-line tw:py-2.5", isFramed && "tw:px-4 tw:md:px-5")}
        />
      )}
    </>
  );

  // The frame goes around the whole section if there is a title, around the content alone if there
  // is none, and is left out when embedded. `aria-busy` also drives the styling that fades the
  // body.
  return (
    <section
      ref={root}
      data-walkthrough={props["data-walkthrough"]}
      aria-busy={isLoading}
      className={cn("tw:min-w-0 tw:text-base tw:aria-busy:[&_tbody]:opacity-60", isBarInside && FRAME, props.className)}
    >
      {Boolean(title || canCopy || props.isSearchable) && (
        <div
          className={cn(
            "tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-2",
            isFramed && !title ? "tw:pb-4" : "tw:py-3",
            isBarInside && "tw:px-4 tw:md:px-5",
            tableHeader?.className,
          )}
        >
          {title && <div className="tw:min-w-0 tw:flex-1 tw:font-semibold">{title}</div>}
          {props.isSearchable && (
            <SearchInput
              size={title ? "sm" : undefined}
              value={table.search}
              placeholder={props.searchPlaceholder}
              onChange={table.changeSearch}
              // In a form, Enter would submit it.
              onKeyDown={(event) => event.key === "Enter" && event.preventDefault()}
              className={title ? "tw:max-md:order-last tw:md:w-64" : "tw:w-64 tw:max-md:w-0 tw:max-md:grow"}
            />
          )}
          <div className={cn("tw:-mr-1.5 tw:flex tw:items-center tw:gap-1", !title && "tw:ml-auto")}>
            {canCopy && (
              <CopyTableButton
                disabled={found.length === 0}
                partCount={table.count > found.length ? found.length : undefined}
                getText={() => dataTableText(parts.columns, found)}
              />
            )}
            <ColumnVisibilityToggle columns={columns} hiddenKeys={hiddenKeys} onToggle={table.toggleColumn} />
          </div>
        </div>
      )}
      {isFramed && !title ? <div className={FRAME}>{content}</div> : content}
    </section>
  );
}
