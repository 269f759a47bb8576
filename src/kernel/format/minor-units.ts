import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { toMajorUnits } from "./money";

// Between whole minor units and the decimals that the API writes in major units. What people type is `typed-amount.ts`.

/** "24.50" GBP as 2450, without floating-point error; surplus digits are rounded. Null for what is no amount. */
export function decimalToMinor(decimal: string | number | null | undefined, currency: string): number | null {
  // Sums carry noise, which `String` would write with an exponent.
  const text = typeof decimal === "number" ? decimal.toFixed(8) : (decimal ?? "").trim();
  const [, sign, amount] = /^(-?)(\d+\.?\d*|\.\d+)$/.exec(text) ?? [];
  const minor = Math.round(Number(`${amount}e${currencyFractionDigits(currency)}`));
  if (!Number.isSafeInteger(minor)) return null;
  return sign && minor ? -minor : minor;
}

/** 2450 GBP as "24.50", 2450 JPY as "2450". */
export const minorToDecimal = (minor: number, currency: string): string =>
  String(toMajorUnits(Math.round(minor), currencyFractionDigits(currency)));

/** The same figure in another currency, which may have other digits; NaN, for an unreadable text, stays so. */
export const inCurrency = (minor: number | null, from: string, to: string): number | null =>
  minor === null || Number.isNaN(minor) ? minor : decimalToMinor(minorToDecimal(minor, from), to);
