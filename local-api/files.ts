import type { Context } from "hono";
import Papa from "papaparse";

/** The first row holds the headings. No spreadsheet takes one of its texts for a formula. */
export const csvFile = (name: string, rows: unknown[][]): File =>
  new File([Papa.unparse(rows, { escapeFormulae: true })], name, { type: "text/csv" });

export const sendFile = (c: Context, file: File): Response =>
  c.body(file.stream(), 200, {
    "Content-Type": file.type || "application/octet-stream",
    "Content-Disposition": `attachment; filename*=UTF-8''${encodeURIComponent(file.name)}`,
  });
