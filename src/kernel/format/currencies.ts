import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { numberFormat } from "@/kit/values/formatters";
import { toFiniteNumber } from "../api/loose-values";

/** How many minor units make one major unit: 100 cents, 1 yen, 1000 fils. */
export function minorUnitFactor(currency: string, fractionDigits = currencyFractionDigits(currency)): number {
  return 10 ** fractionDigits;
}

/** A number of fraction digits as the server sends it; null for anything but a whole number from 0 to 4. */
export function toFractionDigits(value: unknown): number | null {
  const isText = typeof value === "string" && value.trim() !== "";
  const digits = isText || typeof value === "number" ? Number(value) : NaN;
  return Number.isInteger(digits) && digits >= 0 && digits <= 4 ? digits : null;
}

/** "€" for EUR: what the locale writes beside amounts; the code itself when it has no sign for it. */
export function currencySymbol(currency: string, locale?: string): string {
  try {
    const options = { style: "currency", currency, currencyDisplay: "narrowSymbol" } as const;
    const parts = numberFormat(locale, options).formatToParts(0);
    return parts.find((part) => part.type === "currency")?.value ?? currency;
  } catch {
    return currency;
  }
}

interface PricedEvent {
  currency?: { currency: string; symbol?: string } | null;
  selectedCurrency?: string | null;
}

/** The symbol of the event's own currency. */
const getCurrencySymbol = (event: PricedEvent | null | undefined): string =>
  event?.currency ? event.currency.symbol || currencySymbol(event.currency.currency) : "$";

/** The symbol of the given currency, else of the one that the user chose to see the event's figures in. */
export const getActiveCurrencySymbol = (
  event: PricedEvent | null | undefined,
  code = event?.selectedCurrency,
): string => (code && code !== event?.currency?.currency ? currencySymbol(code) : getCurrencySymbol(event));

/** A currency's number of decimals as the API sends it: a whole number from 0 to 4, or its text. */
export function parseCurrencyExponent(value: unknown): number | null {
  const exponent = toFiniteNumber(value);
  return exponent !== null && Number.isInteger(exponent) && exponent >= 0 && exponent <= 4 ? exponent : null;
}
