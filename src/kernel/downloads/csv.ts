import { toFigureCell } from "@/kit/table/copied-text";
import { toCellText } from "@/kit/values/spreadsheet-cell";
import { saveCsvFile } from "./save-file";

interface CsvOptions {
  columnDelimiter?: string;
  lineDelimiter?: string;
  writeFigure?: (figure: number) => string;
}

/** Records or lists as CSV, with the fields of the first as its columns and no header line; null for no rows. */
export function toCsvText(
  rows: readonly object[],
  { columnDelimiter = ",", lineDelimiter = "\n", writeFigure = String }: CsvOptions = {},
): string | null {
  if (!rows[0]) return null;
  const fields = Object.keys(rows[0]);
  // Some spreadsheets part cells at commas, too, whatever stands between them.
  const marks = [columnDelimiter, lineDelimiter, ",", '"', "\n", "\r"];
  const toCell = (value: unknown) => {
    const text = typeof value === "number" ? writeFigure(value) : toCellText(value);
    return marks.some((mark) => text.includes(mark)) ? `"${text.replaceAll('"', '""')}"` : text;
  };
  return rows
    .map((row) => fields.map((field) => toCell(Reflect.get(row, field))).join(columnDelimiter) + lineDelimiter)
    .join("");
}

interface DownloadOptions {
  /** To be added up in its reader's own spreadsheet: where that writes "728,7", semicolons stand between the cells. */
  isLocalised?: boolean;
}

export function downloadCsv(rows: readonly object[], fileName: string, { isLocalised }: DownloadOptions = {}): void {
  const writesCommas = isLocalised && toFigureCell(0.5).includes(",");
  const text = toCsvText(rows, writesCommas ? { columnDelimiter: ";", writeFigure: toFigureCell } : {});
  if (text) saveCsvFile(text, fileName);
}
