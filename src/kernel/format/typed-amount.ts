import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { numberFormat } from "@/kit/values/formatters";
import { readFigure } from "@/kit/values/typed-figure";
import { decimalToMinor } from "./minor-units";
import { toMajorUnits } from "./money";

const wordsOf = (text: string) =>
  text
    .normalize("NFKC")
    .toLowerCase()
    .match(/[^\s.]+/g) ?? [];

/** What the language writes for a currency, word by word and without points: "dkk", "kr", "danske", "kroner". */
function currencyWords(currency: string, locale?: string): string[] {
  const written = [currency];
  try {
    for (const currencyDisplay of ["symbol", "narrowSymbol", "name"] as const) {
      const format = numberFormat(locale, { style: "currency", currency, currencyDisplay, maximumFractionDigits: 0 });
      // Some languages have one word for one, another for two and a third for five.
      for (const count of [1, 2, 5])
        written.push(...format.formatToParts(count).flatMap(({ type, value }) => (type === "currency" ? value : [])));
    }
  } catch {
    // The currency or the language is none.
  }
  return written.flatMap(wordsOf);
}

/** A typed amount without its currency: "kr. 50", "50 danske kroner" and "50,-" leave 50. */
function withoutCurrency(typed: string, currency: string, locale?: string): string {
  const words = currencyWords(currency, locale);
  return typed
    .normalize("NFKC")
    .replace(/(?<=\d[.,])[-–—]+(?=\D*$)/, "")
    .replace(/^[^\d.,−-]*\p{L}\.|^[^\d.,−-]+|[^\d.,]+\.?$/gu, (around) =>
      wordsOf(around).every((word) => words.includes(word)) ? "" : around,
    );
}

/** A typed amount in major units, as plain decimal text: "kr. 1.250,50" is "1250.5"; null when it is none. */
export const readMajorAmount = (
  typed: string,
  currency: string,
  locale?: string,
  decimals = currencyFractionDigits(currency),
): string | null => readFigure(withoutCurrency(typed, currency, locale), locale, decimals);

interface AmountOptions {
  allowNegative?: boolean;
  /** Rounds an amount with more digits than the currency has, which is refused otherwise. */
  rounds?: boolean;
}

/**
 * A typed amount in minor units, with a comma or a point as decimal mark as the locale and the digits suggest;
 * null when it is no amount of this currency.
 */
export function parseAmountToMinor(
  typed: string,
  currency: string,
  locale?: string,
  { allowNegative = false, rounds = false }: AmountOptions = {},
): number | null {
  if (/^[.,]$/.test(typed.trim())) return 0;
  // Nobody writes ten as "10.000", so this isn't rounded.
  const decimals = rounds && !/0\D*$/.test(typed) ? Infinity : undefined;
  const minor = decimalToMinor(readMajorAmount(typed, currency, locale, decimals), currency);
  return minor !== null && minor < 0 && !allowNegative ? null : minor;
}

/** An amount as an input field holds it: the locale's decimal mark, no grouping, no needless zeros. */
export function formatMinorForInput(
  minor: number | null | undefined,
  currency: string,
  locale?: string,
  { allDecimals = false } = {},
): string {
  if (minor === null || minor === undefined) return "";
  const digits = currencyFractionDigits(currency);
  const major = toMajorUnits(minor, digits);
  const fraction = { minimumFractionDigits: allDecimals ? digits : 0, maximumFractionDigits: digits };
  try {
    return numberFormat(locale, { useGrouping: false, ...fraction }).format(major);
  } catch {
    return allDecimals ? Number(major).toFixed(digits) : String(Number(major));
  }
}
