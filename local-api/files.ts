import type { Context } from "hono";
import Papa from "papaparse";

/** The first row holds the headings. Spreadsheets read its accents by the mark at its start, and no text as a formula. */
export const csvFile = (name: string, rows: unknown[][]): File =>
  new File(["\uFEFF", Papa.unparse(rows, { escapeFormulae: true })], name, { type: "text/csv" });

export const sendFile = (c: Context, file: File): Response =>
  c.body(file.stream(), 200, {
    "Content-Type": file.type || "application/octet-stream",
    "Content-Disposition": `attachment; filename*=UTF-8''${encodeURIComponent(file.name)}`,
  });
