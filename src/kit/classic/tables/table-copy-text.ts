import { Children, isValidElement, type ReactNode } from "react";
import { currencyFractionDigits } from "../../values/currency-digits";
import { textOf } from "../../table/cell-content";
import { fieldOf } from "../../table/column";
import { toCell, toTabbedText } from "../../table/copied-text";
import { Currency, type CurrencyProps } from "../Currency";

export interface CopiedColumn<Row> {
  key: string;
  label?: ReactNode;
  normalizer?(value: unknown, row: Row, index: number): ReactNode;
  disableNormalizerOnCopy?: boolean;
}

const NEVER_COPIED = new Set(["status", "actions", "expand", "byAdmin", "dragHandle"]);
const LINK = "promoter_link";

function isCopied<Row>({ key, label }: CopiedColumn<Row>, rows: readonly Row[]): boolean {
  if (key === LINK) return true;
  if (isValidElement(label) || NEVER_COPIED.has(key)) return false;
  // The first row that has a value tells the column's kind: a gap in the top row mustn't cost the others theirs.
  const values = rows.map((row) => fieldOf(row, key));
  const sample = values.find((value) => value != null) ?? values[0];
  return typeof sample !== "object" || key.toLowerCase().includes("date");
}

function getValue<Row>(column: CopiedColumn<Row>, row: Row, index: number): string {
  const raw = fieldOf(row, column.key);
  if (column.key === LINK && isValidElement<{ children?: ReactNode }>(raw)) {
    return textOf(Children.toArray(raw.props.children)[1]);
  }
  if (!column.normalizer || column.disableNormalizerOnCopy) return String(raw ?? "");
  const shown = column.normalizer(raw, row, index);
  if (isValidElement<CurrencyProps>(shown) && shown.type === Currency) {
    const digits = currencyFractionDigits(shown.props.code ?? "");
    return (shown.props.value / 10 ** digits).toFixed(digits);
  }
  // What a component draws can't be read from here; the value behind it is the nearest thing.
  return textOf(shown) || (isValidElement(shown) ? String(raw ?? "") : "");
}

/** An older table as a spreadsheet takes it: a line of labels, then a line for each row. */
export function tableCopyText<Row>(rows: readonly Row[], columns: readonly CopiedColumn<Row>[]): string {
  const copied = columns.filter((column) => isCopied(column, rows));
  return toTabbedText([
    copied.map(({ label }) => toCell(label)),
    ...rows.map((row, index) => copied.map((column) => toCell(getValue(column, row, index)))),
  ]);
}
