/** A spreadsheet runs a cell that starts like this, in Japanese also with the wide signs, and reads all of it. */
const STARTS_WITH_SIGN = /^[\s"]*[=+\-@＝＋－＠]/;
/** An amount is one, or each part of it between the separators, and so is a phone number. */
const FIGURE = /^[+-]?\p{Sc}?[\d.\s]*[%\p{Sc}]?$/u;
/** Nobody knows which separator a spreadsheet will go by, so a cell may also start behind one. */
const LATER_START = /([;,\t\r\n])((?:(?![\t\r\n])[\s"])*[=+\-@＝＋－＠][^;,\t\r\n]*)/g;
/** Lists and names of accounts, which are common inside a text, hold none of these. */
const CALLS_SOMETHING = /[=＝(（|!]/;

/** A value as the text of a cell, for files and the clipboard: what a spreadsheet would run is marked as plain text. */
export function toCellText(value: unknown): string {
  const text = String(value ?? "");
  if (typeof value === "number") return text;
  const isRun = STARTS_WITH_SIGN.test(text) && !text.split(/[;,\t\r\n]/).every((part) => FIGURE.test(part.trim()));
  const marked = text.replaceAll(LATER_START, (start, separator: string, formula: string) =>
    CALLS_SOMETHING.test(formula) ? `${separator}'${formula}` : start,
  );
  return isRun ? `'${marked}` : marked;
}
