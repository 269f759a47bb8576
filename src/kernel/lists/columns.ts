import { fieldOf, valueIn, type DataTableColumn } from "@/kit/table/column";
import { toFigureCell } from "@/kit/table/copied-text";
import { labelled } from "@/kit/values/labelled";
import type { DateValue } from "../format/dates";
import { minorToDecimal } from "../format/minor-units";
import { getFormat, useFormat, type Format } from "../format/useFormat";

type Figure = number | null | undefined;
type KeyOf<Row, Value> = { [Key in keyof Row]-?: Row[Key] extends Value ? Key : never }[keyof Row] & string;

interface Maker<Row, Value> {
  (key: KeyOf<Row, Value>, title: string, own?: Partial<DataTableColumn<Row>>): DataTableColumn<Row>;
  /** With `value` the key need be no field of the row. */
  (
    key: string,
    title: string,
    own: Partial<DataTableColumn<Row>> & { value: (row: Row) => Value },
  ): DataTableColumn<Row>;
}

interface Kind<Row, Value> {
  write: (value: Value, row: Row) => string;
  copy?: (value: Value, row: Row) => string;
  look?: Partial<DataTableColumn<Row>>;
  /** On a phone a folded row has no headings, and a bare number says nothing. */
  isNamedOnPhone?: boolean;
}

const FIGURE = {
  align: "right",
  width: "minmax(92px, 1fr)",
  className: "tw:whitespace-nowrap tw:tabular-nums",
  headerClassName: "tw:text-right tw:whitespace-normal tw:[&_button]:text-right",
} as const;

const TIME = { width: "minmax(148px, 1fr)" };

/** Outside components. */
export function columnsOf<Row extends object>(format: Format, currency = "") {
  // Swedish writes dates as every spreadsheet reads them: "2025-03-01 19:30".
  const sheet = getFormat("sv-SE");
  const copied = { dateStyle: "short", fallback: "" } as const;
  const copiedTime = { ...copied, timeStyle: "short" } as const;

  function currencyOf(row: Row): string {
    const own = fieldOf(row, "currency");
    return typeof own === "string" && own ? own : currency;
  }

  function kind<Value>({ write, copy, look, isNamedOnPhone }: Kind<Row, Value>): Maker<Row, Value> {
    return (key: string, title: string, own: Partial<DataTableColumn<Row>> = {}) => {
      const valueOf = (row: Row) => valueIn({ key, value: own.value }, row) as Value;
      const text = (row: Row) => write(valueOf(row), row);
      return {
        key,
        title,
        sortable: true,
        render: text,
        ...(copy && { copyValueNormalizer: (row) => copy(valueOf(row), row) }),
        ...(isNamedOnPhone && own.isMobileSummary && { renderMobile: (row) => labelled(title, text(row)) }),
        ...look,
        ...own,
      };
    };
  }

  return {
    count: kind<Figure>({ write: (value) => format.number(value), look: FIGURE, isNamedOnPhone: true }),
    /** Percent points. */
    percent: kind<Figure>({ write: (value) => format.percent(value), look: FIGURE, isNamedOnPhone: true }),
    /** Minor units, in the row's own `currency` or else the table's. */
    money: kind<Figure>({
      write: (value, row) => format.money(value, currencyOf(row)),
      copy: (value, row) => (value == null ? "" : toFigureCell(minorToDecimal(value, currencyOf(row)))),
      look: FIGURE,
    }),
    // As `useFormat` has them: on the viewer's clock, or an event's own times as written.
    day: kind<DateValue>({ write: (value) => format.day(value), copy: (value) => sheet.day(value, copied) }),
    venueDay: kind<DateValue>({
      write: (value) => format.venueDay(value),
      copy: (value) => sheet.venueDay(value, copied),
    }),
    moment: kind<DateValue>({
      write: (value) => format.moment(value),
      copy: (value) => sheet.moment(value, copiedTime),
      look: TIME,
    }),
    venueTime: kind<DateValue>({
      write: (value) => format.venueTime(value),
      copy: (value) => sheet.venueTime(value, copiedTime),
      look: TIME,
    }),
  };
}

/**
 * A table's columns by the kind of what they hold: `column.money("total", t("total"))`. The kind sets alignment, width,
 * sorting, the phone's layout and the copied value; `own` changes any of them, such as `sortable: false` where the server
 * pages the list and can't sort by this.
 */
export const useColumn = <Row extends object>(currency?: string) => columnsOf<Row>(useFormat(), currency);
