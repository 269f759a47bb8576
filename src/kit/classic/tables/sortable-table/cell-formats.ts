import { formatCurrencyAmount, interfaceLocale } from "../../../values/currency-amount";
import { currencyFractionDigits } from "../../../values/currency-digits";

const toNumber = (value: unknown) => Number(value) || 0;
const fixed = (digits: number) => (value: unknown) => formatCurrencyAmount(toNumber(value), "", digits);

function date(value: unknown, format?: Intl.DateTimeFormatOptions): string {
  if (!value) return "";
  // A text without a zone is shown as it is written, wherever the reader is.
  const isDay = typeof value === "string" && /^\d{4}-\d\d-\d\d$/.test(value);
  const moment =
    typeof value === "number" || value instanceof Date
      ? new Date(value)
      : new Date(isDay ? `${value}T00:00` : String(value).replace(/^(\d{4}-\d\d-\d\d) /, "$1T"));
  if (Number.isNaN(moment.getTime())) return String(value);
  return moment.toLocaleString(
    interfaceLocale(),
    format ?? { dateStyle: "medium", timeStyle: isDay ? undefined : "short" },
  );
}

/** Formats for a column's `normalizer`: `money("£")`, `fixed(1)`, `percent`, `(value) => date(value)`. */
export const sortableTableUtils = {
  /** For amounts in major units. */
  money: (currency: string) => (value: unknown) =>
    formatCurrencyAmount(toNumber(value), currency, currencyFractionDigits(currency)),
  fixed,
  /** For percentage points. */
  percent: (value: unknown) =>
    (toNumber(value) / 100).toLocaleString(interfaceLocale(), { style: "percent", maximumFractionDigits: 2 }),
  date,
};
