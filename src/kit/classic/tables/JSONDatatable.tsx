/*
 * Takes rows from a stream or from an array and carries them through checking, search, sorting,
 * status filter and paging, then lets the screen's `getTableData` draw them. The screen steers it
 * through the `table` object, which it gets both in that callback and through `onRef`. Search
 * text, sort, tags, page and expanded row are state here, and everything drawn is derived from
 * them on each render. Rows still streaming skip search, sorting and filter until the load ends.
 */
import { useEffect, useEffectEvent, useImperativeHandle, useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../../actions/Button";
import { Callout } from "../../status/Callout";
import { cn } from "../../cn";
import { formatLoadError } from "../../values/format-error";
import { Select } from "../../select/Select";
import { fieldOf } from "../../table/column";
import { CopyTableButton } from "../../table/CopyTableButton";
import { SortButton } from "../../table/DataTableHeaderRow";
import { Pagination } from "../../table/Pagination";
import { EmptyRows } from "../../table/TableEmptyView";
import { TableSkeleton } from "../../table/TableSkeleton";
import { toTableRows, withDetailRow, type JSONDatatableProps, type JSONTable } from "./json-table/json-table";
import { useIsInView } from "./json-table/useIsInView";
import { LOAD_DONE, LOAD_FAILED, LOAD_STREAMING, useLoadedRows } from "./json-table/useLoadedRows";
import { LegacySearchBar } from "./LegacySearchBar";
import { browserStorage } from "../../browser/stored";

/** The look of the kit's tables, for a plain one. A class on a cell wins over it. */
const plainTable = cn(
  "tw:relative tw:overflow-x-auto tw:[&_table]:w-full tw:[&_tbody_tr]:border-t tw:[&_tbody_tr]:border-line",
  "tw:[:where(&_th)]:h-10 tw:[:where(&_th)]:px-2 tw:[:where(&_th)]:text-left tw:[:where(&_th)]:text-xs tw:[:where(&_th)]:font-medium tw:[:where(&_th)]:whitespace-nowrap tw:[:where(&_th)]:text-ink-soft",
  "tw:[:where(&_td)]:h-12 tw:[:where(&_td)]:px-2 tw:[:where(&_td)]:py-2.5 tw:[:where(&_td)]:max-md:whitespace-nowrap",
  "tw:[&_tr>:first-child]:pl-4 tw:[&_tr>:last-child]:pr-4 tw:md:[&_tr>:first-child]:pl-5 tw:[&_.column-clipboard]:w-px",
);

const textOf = (search: string | readonly string[] = "") => (typeof search === "string" ? search : search.join(""));
/**
 * Rows without a status give "", which is left out of the filter's options.
 */
const statusOf = (row: unknown) => String(fieldOf(row, "status") ?? "");

/** Loads, filters, orders and pages the rows of a table that the screen draws itself. */
export function JSONDatatable<Row extends object>(props: JSONDatatableProps<Row>) {
  const { validateData, getFilteredRows, getSortedRows, saveSearchKey, paginationPageSize: pageSize = 50 } = props;
  const { t } = useTranslation();
  // Read at mount only; a later change of `props.sort` has no effect.
  const [sort, setSort] = useState(props.sort);
  // A search from the props wins over the stored one. The function form reads storage only at
  // mount.
  const [text, setText] = useState(
    () => textOf(props.search) || (saveSearchKey && browserStorage.read(saveSearchKey)) || "",
  );
  const [givenText, setGivenText] = useState(textOf(props.search));
  // Follows the prop only when the prop itself changes. Typing alters `text` but not `givenText`,
  // so a parent that keeps passing the same search doesn't undo what the user types.
  if (givenText !== textOf(props.search)) {
    setGivenText(textOf(props.search));
    setText(textOf(props.search));
  }
  const [tags, setTags] = useState<readonly string[]>([]);
  const [chosenPage, setPage] = useState(1);
  const [expandedId, setExpandedId] = useState(props.keepExpanded);
  const [watch, isInView] = useIsInView(props.stopOnInvisible ?? false);

  // Called for arrays too, with null, since a hook can't be skipped. `isEnabled` and `onEnd`
  // follow the spread so that they win over props of the same name.
  const streamed = useLoadedRows(props.type === "url" ? props.data : null, {
    ...props,
    isEnabled: !props.isInvisible && (!props.stopOnInvisible || isInView),
    onEnd: (rows, status, failure) => props.fetchCallback?.(toTableRows(rows, validateData), status, failure),
  });
  const status = props.type === "url" ? streamed.status : (props.parent_http_status ?? LOAD_DONE);
  // While the screen's own list loads, its last complete form stays.
  const [backupRows, setBackupRows] = useState<readonly Row[]>([]);
  const complete = props.type === "array" && status === LOAD_DONE ? props.data : backupRows;
  // Settles after one extra pass, as both are then the same array. For a stream `complete` is the
  // backup itself, so nothing is set.
  if (complete !== backupRows) setBackupRows(complete);
  const received = props.type === "url" ? streamed.rows : complete;
  const isStreaming = status === LOAD_STREAMING;

  // Both inputs are compared by identity: a `validateData` created anew in each render makes all
  // rows be checked again.
  const all = useMemo(() => toTableRows(received, validateData), [received, validateData]);
  const shown = useMemo(() => {
    if (isStreaming) return all;
    // Each callback gets a list of its own, which it may order in place.
    const found = getFilteredRows?.([...all], text ? [text] : []) ?? all;
    // `found` may be `all` itself, so sorting it without a copy would disturb the memoized list.
    const ordered = (sort && getSortedRows?.([...found], sort)) ?? found;
    // A row stays if its status is any one of the chosen tags.
    return tags.length > 0 ? ordered.filter((row) => tags.includes(statusOf(row))) : ordered;
  }, [all, isStreaming, getFilteredRows, getSortedRows, text, sort, tags]);

  // An effect event sees the newest callback without being a dependency, so the screen is told
  // when the count changes, not whenever it passes a new function.
  const tellCount = useEffectEvent((count: number) => props.setTotalCount?.(count));
  useEffect(() => void tellCount(shown.length), [shown.length]);

  const tellData = useEffectEvent(() => props.onDataChange?.(props.data));
  // Runs once the list is whole and again when a later load replaces the rows. It hands over
  // `props.data`, which for a stream is the source and not its rows.
  useEffect(() => {
    if (status === LOAD_DONE) tellData();
  }, [status, received]);

  // At least one page, even with no rows; 51 rows at 50 a page make two.
  const pageCount = Math.max(1, Math.ceil(shown.length / pageSize));
  // When a filter leaves fewer pages than the chosen one, page one is shown. The choice itself is
  // kept, so page 3 returns if the list grows back.
  const page = chosenPage > pageCount ? 1 : chosenPage;
  // Limits the rows drawn during a stream without paging: a `countInDownloading` of 3 draws four.
  // Once the stream ends the whole list is drawn.
  const whileArriving = props.countInDownloading === undefined ? pageSize : props.countInDownloading + 1;
  const drawn = props.usePagination
    ? shown.slice((page - 1) * pageSize, page * pageSize)
    : shown.slice(0, isStreaming ? whileArriving : undefined);

  const table: JSONTable = {
    init: streamed.reload,
    // A getter, so the material is built only when read. It covers all filtered rows, not just the
    // current page.
    get csvData() {
      return isStreaming ? undefined : props.getCSVData?.(shown);
    },
    // At most one row is open: the same id closes it, another id moves the detail there.
    processDetail: (id) => setExpandedId((known) => (known === id ? undefined : id)),
    onSearchChange(search) {
      setText(textOf(search));
      setPage(1);
      // Stored without outer spaces, while the field keeps them so that a space can be typed
      // between words.
      if (saveSearchKey) browserStorage.write(saveSearchKey, textOf(search).trim());
      props.onSearchChange?.(search);
    },
    getClipboardColumn: (copied) => <CopyTableButton getText={() => copied ?? props.getClipboardText?.(shown) ?? ""} />,
    getHeaderRow: (columns) => (
      <tr>
        {columns.map(({ title, sort: isSortable, className }, index) => {
          // The sort is tied to the column's position. Pressing a column sorted "asc" turns it to
          // "desc"; any other press starts with "asc".
          const direction = sort?.index === index ? (sort.asc ? "asc" : "desc") : undefined;
          return (
            <th
              key={index}
              scope="col"
              className={className}
              aria-sort={isSortable ? (direction ? `${direction}ending` : "none") : undefined}
            >
              {isSortable ? (
                <SortButton direction={direction} onClick={() => setSort({ index, asc: direction !== "asc" })}>
                  {title}
                </SortButton>
              ) : (
                title
              )}
            </th>
          );
        })}
      </tr>
    ),
  };
  // Without a dependency list the handle is renewed after every render, so `onRef` reaches the
  // current rows and not those of the first render.
  useImperativeHandle(props.onRef, () => table);

  // Taken from all rows, not the filtered ones, so choosing one status doesn't remove the others
  // from the menu.
  const options = [...new Set(all.map(statusOf))].filter(Boolean).map((value) => ({ value, label: value }));
  const isSearched = text.trim() !== "" || tags.length > 0;

  // The order matters. A failed load with no rows leaves only the alert above; any other
  // unfinished state without rows shows the skeleton. Only a finished, empty list reaches
  // `props.empty`, where null counts as given and draws nothing.
  function content() {
    if (all.length === 0 && status === LOAD_FAILED) return null;
    if (all.length === 0 && status !== LOAD_DONE) return <TableSkeleton />;
    if (all.length === 0 && props.empty !== undefined) return props.empty;
    if (shown.length === 0) return <EmptyRows isSearched={isSearched && all.length > 0} />;
    // The detail row is added after paging, so opening it pushes no row to the next page.
    return props.getTableData(table, withDetailRow(drawn, expandedId), sort);
  }

  return (
    <section
      ref={watch}
      aria-busy={status !== LOAD_DONE && status !== LOAD_FAILED}
      className="tw:min-w-0 tw:overflow-clip tw:rounded-card tw:border tw:border-line tw:bg-surface tw:text-base"
    >
      {all.length > 0 && (getFilteredRows || props.hasStatusFilter) && (
        <div className="tw:flex tw:flex-wrap tw:gap-2 tw:px-4 tw:py-3 tw:md:px-5">
          {getFilteredRows && (
            <div id="dt_searchbar" className="tw:w-full tw:md:w-72">
              <LegacySearchBar
                value={[text]}
                placeholder={props.searchPlaceholder}
                onSearchChange={table.onSearchChange}
              />
            </div>
          )}
          {props.hasStatusFilter && (
            <Select
              isMulti
              id="dt_resale_status"
              size="sm"
              ariaLabel={t("status")}
              placeholder={t("status")}
              options={options}
              value={tags.map((value) => ({ value, label: value }))}
              onChange={(chosen) => setTags(chosen.map(({ value }) => value))}
              className="tw:min-w-40"
            />
          )}
        </div>
      )}
      {status === LOAD_FAILED && (
        <Callout role="alert" iconName="warning" className="tw:m-3">
          {formatLoadError(streamed.failure)}
          {props.type === "url" && (
            <Button variant="tertiary" size="xs" onClick={streamed.reload}>
              {t("tryAgain")}
            </Button>
          )}
        </Callout>
      )}
      <div id="dt_table" className={plainTable}>
        {content()}
      </div>
      {props.usePagination && pageCount > 1 && (
        <div id="dt_paginationbar" className="tw:border-t tw:border-line tw:px-4 tw:py-2.5 tw:md:px-5">
          <Pagination current={page} total={pageCount} onChange={setPage} panelSize={props.paginationPanelSize ?? 10} />
        </div>
      )}
    </section>
  );
}
