/*
 * Turns rows and column descriptions into a table with summary cards, running totals, a totals row
 * and copyable figures. Rows are given their ids, put in order, and then become lines whose cells
 * hold the raw values or running sums. The shown columns, a line's cells and the table's columns
 * share one index, which the writing and copying of cells rely on. DataTable reports a new sort
 * back, and the lines are worked out again.
 */
import { useState, type ReactNode } from "react";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import type { DataTableColumn, TableSort } from "@/kit/table/column";
import { toFigureCell } from "@/kit/table/copied-text";
import { DataTable } from "@/kit/table/DataTable";
import type { PageSize } from "@/kit/table/Pagination";
import { orderRowsBy } from "@/kit/table/rows";
import { labelled } from "@/kit/values/labelled";
import { PerformanceSummaryCards } from "../PerformanceSummaryCards";
import { countOf, writeAmount } from "../figures";

type Kind = "text" | "count" | "money" | "percent" | "day" | "hour" | "moment";

export interface FigureColumn<Row> {
  key: keyof Row & string;
  title: string;
  /**
   * Text when absent, except in totals, where a count is assumed.
   */
  kind?: Kind;
  /** Holds the sum of the field over each row and those above it. */
  isRunning?: boolean;
  /** Summed in the last row and on a summary card, or only in the last row. */
  total?: true | "footer";
  /** What the last row says in place of the sum. */
  footer?: string;
  isSortable?: boolean;
  /** Only for the eye. */
  isLeftOutOfCopies?: boolean;
  width?: string;
  render?: (row: Row) => ReactNode;
}

/**
 * False entries are skipped, so a caller can write a condition in the list.
 */
export type FigureColumns<Row> = readonly (FigureColumn<Row> | false)[];

interface FigureTableProps<Row> {
  title: string;
  rows: readonly Row[];
  columns: FigureColumns<Row>;
  currency?: string;
  sort?: TableSort;
  /** Gives the table a last row of totals. */
  totalLabel?: string;
  hasSummary?: boolean;
  isSearchable?: boolean;
  isSortable?: boolean;
  isNested?: boolean;
  details?: (row: Row) => ReactNode;
  /** What tells the rows apart, so that an opened one stays open while new ones come in. */
  idOf?: (row: Row, place: number) => unknown;
  /** Stands between the summary cards and the table. */
  children?: ReactNode;
}

const PAGE_SIZES: PageSize[] = [10, 50, 100, 250, 500, 1000, 2500, "all"];
/**
 * These kinds are aligned right, and their columns are dropped when every row holds null.
 */
const FIGURES = new Set<Kind | undefined>(["count", "money", "percent"]);

/**
 * For figures, a value that isn't a number is taken as null; a count is then left empty.
 */
function write(format: Format, kind: Kind, value: unknown, currency: string): string {
  const figure = typeof value === "number" ? value : null;
  switch (kind) {
    case "money":
      return writeAmount(format, figure, currency);
    case "count":
      return figure === null ? "" : format.number(figure);
    case "percent":
      return format.percent(figure, { maximumFractionDigits: 0 });
    case "day":
      return format.venueDay(String(value));
    case "hour":
      return format.venueTime(String(value), { timeStyle: "short" });
    case "moment":
      return format.venueTime(String(value));
    case "text":
      return String(value ?? "") || "—";
  }
}

/** A table of figures that sorts, pages, adds up and copies. A figure that no row has gets no column. */
export function FigureTable<Row>(props: FigureTableProps<Row>) {
  const { title, rows, currency = "", totalLabel, isNested = false, isSortable = !isNested, details } = props;
  // By default the place in the rows as given, taken before sorting, so that it stays with its row
  // when the order changes.
  const { idOf = (_, place) => place } = props;
  const format = useFormat();
  // Held here because the running totals depend on the order of the rows; DataTable starts from
  // the same sort and reports changes.
  const [sort, setSort] = useState(props.sort);
  // Only null in every row hides a figure; zeros stay. With no rows at all, the columns stay too.
  const isWithheld = ({ key, kind }: FigureColumn<Row>) =>
    FIGURES.has(kind) && rows.length > 0 && rows.every((row) => row[key] === null);
  const shown = props.columns.filter((column) => column !== false).filter((column) => !isWithheld(column));

  const numberAt = (row: Row, key: keyof Row) => Number(row[key]) || 0;
  // One running sum for each shown column, started anew at each render.
  const sums = shown.map(() => 0);
  const entries = rows.map((row, place) => ({ row, id: JSON.stringify(idOf(row, place)) }));
  // Sorting must come before the map: counts of 2, 3 and 5 in that order give running totals of 2,
  // 5 and 10, and another order gives others.
  const lines = (sort ? orderRowsBy(entries, ({ row }) => row[sort.key as keyof Row], sort.direction) : entries).map(
    (line) => ({
      ...line,
      cells: shown.map(({ key, isRunning }, at) =>
        isRunning ? (sums[at]! += numberAt(line.row, key)) : line.row[key],
      ),
    }),
  );

  // A running column gets a key of its own, as it can stand beside the plain column of the same
  // field.
  const columns = shown.map((column, at): DataTableColumn<(typeof lines)[number]> => {
    const { key, kind = "text", isRunning, render } = column;
    const isFigure = FIGURES.has(kind);
    return {
      key: isRunning ? `running ${key}` : key,
      title: column.title,
      align: isFigure ? "right" : "left",
      width: column.width ?? (isFigure ? "minmax(92px, 1fr)" : "minmax(130px, 1.6fr)"),
      className: isFigure ? "tw:whitespace-nowrap tw:tabular-nums" : undefined,
      headerClassName: isFigure ? "tw:text-right tw:whitespace-normal tw:[&_button]:text-right" : undefined,
      sortable: isSortable && !isRunning && column.isSortable !== false,
      // The lines are in order already, for the running totals.
      sortFn: () => 0,
      isMobileSummary: column.total === true && (kind === "count" || key === "revenue" || key === "income"),
      render: ({ row, cells }) => (render ? render(row) : write(format, kind, cells[at], currency)),
      ...(column.total === true &&
        kind === "count" && {
          renderMobile: ({ cells }) => labelled(column.title, write(format, kind, cells[at], currency)),
        }),
      ...(column.isLeftOutOfCopies && { copyHeader: [] }),
      // Copies get raw values rather than the shown text, except for hours and percentages. Money
      // goes through minor units to get the currency's own number of decimals, and null becomes 0.
      copyValueNormalizer({ cells: { [at]: value } }) {
        if (kind === "money")
          return toFigureCell(minorToDecimal(decimalToMinor(Number(value), currency) ?? 0, currency));
        return kind === "hour" || kind === "percent" ? write(format, kind, value, currency) : String(value ?? "");
      },
    };
  });

  // Adds up the field itself, not the cells, which hold partial sums in a running column.
  const totalOf = ({ key, kind = "count" }: FigureColumn<Row>, of: readonly (typeof lines)[number][] = lines) =>
    write(
      format,
      kind,
      countOf(of, ({ row }) => numberAt(row, key)),
      currency,
    );
  function footerOf(column: (typeof columns)[number], index: number, found: readonly (typeof lines)[number][]) {
    // Finds the description by the identity of the column object, so DataTable must hand back the
    // very columns it was given.
    const own = shown[columns.indexOf(column)]!;
    // A fixed text wins over the sum, and the total label shows only in a first column that has
    // neither.
    return own.footer ?? (own.total ? totalOf(own, found) : index === 0 && totalLabel);
  }

  return (
    <>
      {props.hasSummary && rows.length > 0 && (
        <PerformanceSummaryCards
          items={shown
            .filter(({ total }) => total === true)
            .map((column) => ({
              key: column.key,
              title: column.title,
              value: totalOf(column),
              iconName: column.kind === "money" ? "cash-money" : "stat-ticket",
            }))}
        />
      )}
      {props.children}
      <DataTable
        title={title}
        data={lines}
        columns={columns}
        getRowId={({ id }) => id}
        primaryColumnIndex={Math.max(
          0,
          shown.findIndex(({ kind, render }) => !render && !FIGURES.has(kind)),
        )}
        initialSort={props.sort}
        onSortStateChange={setSort}
        isSortableOnMobile={isSortable}
        isSearchable={props.isSearchable}
        searchColumnKeys={shown.filter(({ kind }) => !kind).map(({ key }) => key)}
        isPaginationEnabled
        initialPageSize={10}
        pageSizeOptions={PAGE_SIZES}
        isNestedTable={isNested}
        columnsHeaderClassName={isNested ? "tw:bg-canvas" : undefined}
        enableCopyTable
        footer={totalLabel ? footerOf : undefined}
        getExpandedContent={details && (({ row }) => <Details of={row} draw={details} />)}
      />
    </>
  );
}

/** Puts off the work on a row's details until the row is opened. */
function Details<Row>({ of, draw }: { of: Row; draw: (row: Row) => ReactNode }) {
  // Drawing happens when React renders this element, not when the table creates it.
  return <div className="tw:border-l tw:border-dashed tw:border-line-strong tw:pl-4">{draw(of)}</div>;
}
