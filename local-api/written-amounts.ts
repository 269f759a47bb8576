import { currencyFractionDigits } from "../src/kit/values/currency-digits.ts";
import { readFigure } from "../src/kit/values/typed-figure.ts";

/** A figure within a text, for regular expressions. */
export const FIGURE = String.raw`\d(?:[\d.,]*\d)?`;

/** In major units, as English or German papers write it: "2,400.50" and "2.400,50"; "2.400" pounds are no two. */
export function readWritten(figure: string, currency: string): number | undefined {
  const digits = currencyFractionDigits(currency);
  const read = readFigure(figure, "en", digits) ?? readFigure(figure, "de", digits);
  return read === null ? undefined : Number(read);
}
