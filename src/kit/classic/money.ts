import { currencyFractionDigits } from "../values/currency-digits";
import { numberFormat } from "../values/formatters";

/** An amount in minor units as money text; "—" when there is none. An unusable code shows the plain amount. */
export function formatMoney(
  amount: number | null | undefined,
  currency: string | null | undefined,
  locale: string,
): string {
  if (amount == null) return "—";
  const code = (currency ?? "").toUpperCase();
  const isCode = /^[A-Z]{3}$/.test(code);
  const digits = currencyFractionDigits(code);
  const major = amount / 10 ** digits;
  const fraction = { minimumFractionDigits: digits, maximumFractionDigits: digits };
  try {
    return numberFormat(locale, isCode ? { style: "currency", currency: code, ...fraction } : fraction).format(major);
  } catch {
    return `${major.toFixed(digits)} ${isCode ? code : ""}`.trim();
  }
}
