/** What a spreadsheet takes for the start of a cell, also inside one: nobody knows which separator it will go by. */
const FORMULAS = /(^|[;,\t\r\n])((?:(?![\t\r\n])[\s"])*[=+\-@][^;,\t\r\n]*)/g;
/** Lists and names of accounts, which are common inside a text, hold none of these. */
const CALLS_SOMETHING = /[=(|!]/;
const SIGNED_FIGURE = /^[+-]\p{Sc}?[\d.,\s]*[%\p{Sc}]?$/u;

/** A value as the text of a cell, for files and the clipboard: what a spreadsheet would run is marked as plain text. */
export function toCellText(value: unknown): string {
  const text = String(value ?? "");
  if (typeof value === "number") return text;
  return text.replaceAll(FORMULAS, (start, separator: string, formula: string) =>
    SIGNED_FIGURE.test(formula.trim()) || (separator && !CALLS_SOMETHING.test(formula))
      ? start
      : `${separator}'${formula}`,
  );
}
