/*
 * Writes an amount given in minor units behind a small currency tag, with the separators that
 * `currencySeparators` picks for that currency.
 */
import { currencyFractionDigits } from "../values/currency-digits";
import { currencySeparators, formatNumberWithSeparators } from "./number-separators";

export interface CurrencyProps {
  /** Minor units. */
  value: number;
  code?: string | null;
  symbol?: string | null;
}

export function Currency({ value, code, symbol }: CurrencyProps) {
  // An empty code falls back to the symbol; without either, only the number is shown.
  const tag = code || symbol;
  // With 2 digits, 123456 is written from 1234.56.
  const digits = currencyFractionDigits(code ?? "");
  const separators = currencySeparators(code, symbol);
  return (
    <span className="tw:whitespace-nowrap tw:tabular-nums">
      {tag && <small className="tw:text-[0.85em] tw:text-ink-faint">{tag} </small>}
      {formatNumberWithSeparators({ value: value / 10 ** digits, floatPrecision: digits, separators })}
    </span>
  );
}
