import { numberFormat } from "./formatters";

/** An amount in major units with its currency's code ("EUR") or sign ("€"), in the interface's language. */
export function formatCurrencyAmount(amount: number, currency = "", digits = 2, locale = interfaceLocale()): string {
  const fraction = { minimumFractionDigits: digits, maximumFractionDigits: digits };
  if (/^[A-Z]{3}$/.test(currency))
    return numberFormat(locale, { style: "currency", currency, ...fraction }).format(amount);
  const sign = amount < 0 ? "-" : "";
  return sign + currency + numberFormat(locale, fraction).format(Math.abs(amount));
}

/** The language that the page shows, for plain functions that format numbers. */
export const interfaceLocale = (): string | undefined => document.documentElement.lang || undefined;
