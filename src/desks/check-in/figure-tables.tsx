// What the views of the check-in page share: one kind of table, its columns, and the tables by date and hour.
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { StatStrip } from "@/kit/display/StatStrip";
import type { DataTableColumn } from "@/kit/table/column";
import type { DataTableProps } from "@/kit/table/data-table-props";
import { DataTable } from "@/kit/table/DataTable";
import { getTimeRows, type TimeRow } from "./check-in-figures";

/**
 * The first size is also the limit for paging: ten rows show without it, eleven bring it up.
 */
const PAGE_SIZES = [10, 20, 50, "all"] as const;

/**
 * The caller's props are spread last, so each default here can be replaced, including the row's
 * id. Rows without an id of their own, such as those counted by name, are told apart by their
 * index.
 */
export function FigureTable<Row>(props: Omit<DataTableProps<Row>, "getRowId"> & Partial<DataTableProps<Row>>) {
  return (
    <DataTable<Row>
      getRowId={(row, index) => (row as { id?: string }).id ?? index}
      enableCopyTable
      isSortableOnMobile
      isPaginationEnabled={props.data.length > PAGE_SIZES[0]}
      initialPageSize={PAGE_SIZES[0]}
      pageSizeOptions={PAGE_SIZES}
      {...props}
    />
  );
}

export type Counted = "tickets" | "addOns";
/**
 * The part that is in and the whole. What remains is worked out from the two wherever it is shown
 * and is never kept.
 */
type Share = { checkedInCount: number; total: number };

/**
 * Builds the columns that the views share, worded for tickets or for add-ons. A table picks what
 * its rows can fill: share needs a total, runningTotal needs a totalQuantity.
 */
export function useFigureColumns(counted: Counted = "tickets") {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  const count: DataTableColumn<{ checkedInCount: number }> = {
    key: "checkedInCount",
    title: t(counted === "tickets" ? "numberOfTickets" : "numberOfAddOns"),
    align: "right",
    sortable: true,
    isMobileSummary: true,
    render: (row) => format.number(row.checkedInCount),
  };
  // Used both on the screen and in the copy, so the two can't differ. With 1 of 9 in, it gives "(8
  // remaining)".
  const remaining = (row: Share) => `(${format.number(row.total - row.checkedInCount)} ${t("remaining")})`;
  // Takes over the key, title and sorting of count and changes only what the cell shows. The key
  // still names checkedInCount, not the proportion.
  const share: DataTableColumn<Share> = {
    ...count,
    render: (row) => (
      <span className="tw:tabular-nums">
        {format.number(row.checkedInCount)} / <b className="tw:font-semibold">{format.number(row.total)}</b>{" "}
        <span className="tw:text-ink-soft">{remaining(row)}</span>
      </span>
    ),
    // The cell is made of elements, so the copy needs a plain text of its own, such as "1 / 9 (8
    // remaining)". The first two numbers go in without the grouping that the screen gives them.
    copyValueNormalizer: (row) => `${row.checkedInCount} / ${row.total} ${remaining(row)}`,
  };
  const runningTotal: DataTableColumn<{ totalQuantity: number }> = {
    key: "totalQuantity",
    title: t(counted === "tickets" ? "runningTotalTickets" : "runningTotalAddOns"),
    align: "right",
    render: (row) => format.number(row.totalQuantity),
  };
  return { count, share, runningTotal };
}

interface TimeTableProps {
  rows: TimeRow[];
  counted?: Counted;
  isNestedTable?: boolean;
}

/** Each date opens into its hours. */
export function DateTable({ rows, counted, isNestedTable }: TimeTableProps) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { count, runningTotal } = useFigureColumns(counted);
  return (
    <FigureTable<TimeRow>
      title={t("checkin.checkInsByDay")}
      aria-label={t("checkin.checkInsByDay")}
      data={rows}
      isNestedTable={isNestedTable}
      columns={[
        { key: "id", title: t("common:date"), sortable: true, render: (row) => format.venueDay(row.id) },
        count,
        runningTotal,
      ]}
      getExpandedContent={(row) => <HourTable rows={getTimeRows(row.members)} counted={counted} isNestedTable />}
    />
  );
}

/**
 * Stands alone as a view or nested under a date. The row's id is the time itself, shown as a clock
 * time here and as a day in DateTable.
 */
export function HourTable({ rows, counted, isNestedTable }: TimeTableProps) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { count, runningTotal } = useFigureColumns(counted);
  return (
    <FigureTable<TimeRow>
      title={t("checkin.checkInsByHour")}
      aria-label={t("checkin.checkInsByHour")}
      data={rows}
      isNestedTable={isNestedTable}
      columns={[
        { key: "id", title: t("common:time"), sortable: true, render: ({ id }) => format.clock(id) },
        count,
        runningTotal,
      ]}
    />
  );
}

export function ShareStrip({ checkedInCount, total, counted = "tickets" }: Share & { counted?: Counted }) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  const isTickets = counted === "tickets";
  // The same word stands in brackets after a number in the tables, in small letters. As a label
  // its first letter is raised by the rules of the user's language, since in Turkish, for one, a
  // small i becomes a dotted capital.
  const remaining = t("remaining");
  return (
    <StatStrip
      items={[
        {
          key: "in",
          label: t(isTickets ? "checkedInTickets" : "checkedInAddOns"),
          value: format.number(checkedInCount),
        },
        { key: "all", label: t(isTickets ? "totalTickets" : "totalSold"), value: format.number(total) },
        {
          key: "left",
          label: remaining.charAt(0).toLocaleUpperCase(format.locale) + remaining.slice(1),
          value: format.number(total - checkedInCount),
        },
      ]}
    />
  );
}
