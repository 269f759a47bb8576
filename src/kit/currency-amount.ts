/** An amount in major units with its currency's code ("EUR") or sign ("€"), in the interface's language. */
export function formatCurrencyAmount(amount: number, currency = "", digits = 2, locale = interfaceLocale()): string {
  const fraction = { minimumFractionDigits: digits, maximumFractionDigits: digits };
  if (/^[A-Z]{3}$/.test(currency)) return amount.toLocaleString(locale, { style: "currency", currency, ...fraction });
  const sign = amount < 0 ? "-" : "";
  return sign + currency + Math.abs(amount).toLocaleString(locale, fraction);
}

/** The language that the page shows, for plain functions that format numbers. */
export const interfaceLocale = (): string | undefined => document.documentElement.lang || undefined;
