import type { ReactNode } from "react";

/** One column of a data table, as a screen describes it. */
export interface DataTableColumn<Row> {
  /** Also the row's field that search, sorting and a column without `render` read. */
  key: string;
  /** Columns without a title can't be hidden. */
  title?: ReactNode;
  /** What the column holds, where that isn't a field of the row. */
  value?: (row: Row) => unknown;
  render?: (row: Row, index: number) => ReactNode;
  /** The cell in the narrow layout, where it differs. */
  renderMobile?: (row: Row, index: number) => ReactNode;
  /** A grid track such as "minmax(220px, 3fr)", "320px" or "max-content". */
  width?: string;
  align?: "left" | "center" | "right";
  sortable?: boolean;
  /** Orders two rows ascending. */
  sortFn?: (a: Row, b: Row) => number;
  /** The cell as plain text, for search and for copying the table. */
  copyValueNormalizer?: (row: Row) => string | number | readonly string[] | null | undefined;
  /** The copied header where `title` isn't a text. */
  copyTitle?: string;
  /** The copied headers of a column whose copied value is a list of several cells. */
  copyHeader?: readonly string[];
  /** Stays visible in the narrow layout while the row is folded. */
  isMobileSummary?: boolean;
  isHiddenOnMobile?: boolean;
  isPrimaryTextColor?: boolean;
  /** A click in this cell doesn't expand the row. */
  disableRowExpand?: boolean;
  className?: string;
  headerClassName?: string;
}

export interface TableSort {
  key: string;
  direction: "asc" | "desc";
}

/** Holds the tick boxes of selectable rows; never offered in the column menu. */
export const SELECT_COLUMN = "__select";

/** The value at a field of a record; a dotted path reaches into nested records. */
export function fieldOf(record: unknown, path: string): unknown {
  if (typeof record !== "object" || record === null) return undefined;
  if (path in record) return Reflect.get(record, path);
  const dot = path.indexOf(".");
  return dot < 0 ? undefined : fieldOf(fieldOf(record, path.slice(0, dot)), path.slice(dot + 1));
}

export const valueIn = <Row>({ key, value }: Pick<DataTableColumn<Row>, "key" | "value">, row: Row): unknown =>
  value ? value(row) : fieldOf(row, key);

const DEFAULT_TRACK = "minmax(104px, 1fr)";
/** A state is often one word, which is long in some languages and mustn't break. */
const STATE_TRACK = "minmax(140px, 1fr)";
const usualTrack = (key?: string) => (key === "status" || key === "state" ? STATE_TRACK : DEFAULT_TRACK);

/** Tracks that follow their content; such a width needs every row in the page. */
const isIntrinsic = (track: string) => /\b(max-content|min-content|fit-content|auto)\b/.test(track);

/** "container" lets columns shrink below their own minimum rather than scroll sideways. */
export type ColumnFit = "content" | "container";

/**
 * The tracks of a table that doesn't fit otherwise, with smaller least widths. Fixed ones, and what is narrow already,
 * hold figures and references, which mustn't break. The first column tells rows apart, so it keeps its own where the
 * table scrolls in any case.
 */
export const tightened = (tracks: string, scrolls: boolean): string =>
  tracks.replace(/minmax\(([\d.]+)px/g, (track, least, at) =>
    scrolls && at === 0 ? track : `minmax(${Math.max(Math.min(least, 84), least * 0.8)}px`,
  );

/** The grid's columns. In a long list, where only the visible rows are drawn, widths must not follow the content. */
export function gridTracks(
  columns: readonly { key?: string; width?: string }[],
  isLongList: boolean,
  fit: ColumnFit,
): string {
  return columns
    .map(({ key, width }) => (width === undefined || (isLongList && isIntrinsic(width)) ? usualTrack(key) : width))
    .map((track) => (fit === "container" ? track.replace(/^minmax\([^,()]+,/, "minmax(0,") : track))
    .join(" ");
}
