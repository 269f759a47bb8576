import { getI18n } from "react-i18next";
import { toCellText } from "../values/spreadsheet-cell";
import { localeSeparators } from "../values/typed-figure";
import { valueIn, type DataTableColumn } from "./column";

/** Lines of cells as spreadsheets take them from the clipboard: tabs between cells, each line ended. */
export const toTabbedText = (lines: readonly (readonly unknown[])[]): string =>
  lines.map((cells) => `${cells.map(toCell).join("\t")}\n`).join("");

/**
 * A figure, such as "24.50", with its reader's decimal mark: where that is a comma, "24.50" is a text or even a date.
 * Spreadsheets go by the country, too: "24,50" is 2450 to one in Mexico, whose language writes a comma in Spain.
 */
export function toFigureCell(figure: number | string): string {
  const language = getI18n()?.language;
  const locale = globalThis.navigator?.languages?.find((each) => each.startsWith(`${language}-`)) ?? language;
  return String(figure).replace(".", localeSeparators(locale).decimal);
}

/** A value as one cell: tabs and line breaks inside it would start new cells. */
export const toCell = (value: unknown): string =>
  typeof value === "number" ? toFigureCell(value) : toCellText(value).replace(/\s*[\t\r\n]+\s*/g, " ");

const headersOf = <Row>({ copyHeader, copyTitle, title }: DataTableColumn<Row>): readonly string[] =>
  copyHeader ?? [toCell(copyTitle ?? (typeof title === "string" ? title : ""))];

function cellsOf<Row>(column: DataTableColumn<Row>, row: Row): unknown[] {
  const value = column.copyValueNormalizer?.(row) ?? valueIn(column, row);
  if (column.copyHeader) return Array.isArray(value) ? value : String(value ?? "").split("\t");
  return [typeof value === "object" ? "" : value];
}

/** What copying a data table puts on the clipboard; columns without a header (pictures, controls) are left out. */
export function dataTableText<Row>(columns: readonly DataTableColumn<Row>[], rows: readonly Row[]): string {
  const copied = columns.filter((column) => headersOf(column).some(Boolean));
  return toTabbedText([
    copied.flatMap(headersOf),
    ...rows.map((row) => copied.flatMap((column) => cellsOf(column, row))),
  ]);
}
