const STARTS_FORMULA = /^[\s"]*[=+\-@]/;
const SIGNED_FIGURE = /^[+-]\p{Sc}?[\d.,\s]*[%\p{Sc}]?$/u;

/** A value as the text of a cell, for files and the clipboard: what a spreadsheet would run is marked as plain text. */
export function toCellText(value: unknown): string {
  const text = String(value ?? "");
  return typeof value !== "number" && STARTS_FORMULA.test(text) && !SIGNED_FIGURE.test(text) ? `'${text}` : text;
}
