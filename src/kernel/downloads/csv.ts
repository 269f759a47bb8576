import { toCellText } from "@/kit/values/spreadsheet-cell";
import { saveCsvFile } from "./save-file";

interface CsvDelimiters {
  columnDelimiter?: string;
  lineDelimiter?: string;
}

/** Records or lists as CSV, with the fields of the first as its columns and no header line; null for no rows. */
export function toCsvText(
  rows: readonly object[],
  { columnDelimiter = ",", lineDelimiter = "\n" }: CsvDelimiters = {},
): string | null {
  if (!rows[0]) return null;
  const fields = Object.keys(rows[0]);
  const marks = [columnDelimiter, lineDelimiter, '"', "\n", "\r"];
  const toCell = (value: unknown) => {
    const text = toCellText(value);
    return marks.some((mark) => text.includes(mark)) ? `"${text.replaceAll('"', '""')}"` : text;
  };
  return rows
    .map((row) => fields.map((field) => toCell(Reflect.get(row, field))).join(columnDelimiter) + lineDelimiter)
    .join("");
}

export function downloadCsv(rows: readonly object[], fileName: string): void {
  const text = toCsvText(rows);
  if (text) saveCsvFile(text, fileName);
}
