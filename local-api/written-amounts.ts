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

const CURRENCIES: Record<string, string> = { "£": "GBP", "€": "EUR", $: "USD", "¥": "JPY" };
const SIGN = "[£€$¥]|gbp|eur|usd|jpy";
/** Also "1 500,00", as French papers write it. */
const SPACED = String.raw`(?<!\d)\d{1,3}(?:\s\d{3})+(?:,\d\d)?|${FIGURE}`;
const SIGNED = new RegExp(String.raw`(${SIGN})\s?(${SPACED})|(${SPACED})(?:,[-–])?\s?(${SIGN})`, "i");

/** The figure of the only sum in a text of any language, if it is in this currency: "1.500,00" of "1.500,00 €". */
export function onlyFigureIn(text: string, currency: string): string | undefined {
  const [sum, another] = text.matchAll(new RegExp(SIGNED, "gi"));
  const [, before, first, last, after] = (!another && sum) || [];
  const sign = (before ?? after ?? "").toUpperCase();
  return (CURRENCIES[sign] ?? sign) === currency ? (first ?? last) : undefined;
}

/** The sum in a message: the number with a currency, else the only one there is. "The show on 5 May" has none. */
export function sumIn(message: string, currency: string): number | undefined {
  const text = message.replaceAll(/(?<=\d)\s(?=\d{3}\b)/g, "");
  const [, before, first, last, after] = SIGNED.exec(text) ?? [];
  const sign = (before ?? after)?.toUpperCase() ?? currency;
  const [only, another] = text.match(new RegExp(FIGURE, "g")) ?? [];
  const figure = first ?? last ?? (another ? undefined : only);
  return figure && (CURRENCIES[sign] ?? sign) === currency ? readWritten(figure, currency) : undefined;
}
