/*
 * Limits, adds up and writes the numbers that charts show; the formatters take their locale from
 * `interfaceLocale()` on each call, so a changed language shows at the next render.
 */
import { interfaceLocale } from "../values/currency-amount";

/**
 * NaN passes through unchanged, so callers that may have one must replace it first.
 */
export const clamp = (value: number, least: number, most: number): number => Math.min(Math.max(value, least), most);

export const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0);

/**
 * `digits` is only an upper limit: 12.5 keeps one decimal and 3 gets none.
 */
export const formatFigure = (value: number, digits = 2): string =>
  value.toLocaleString(interfaceLocale(), { maximumFractionDigits: digits });

/** Percent points, as the language writes them: 12.5 as "12.5%" or "12,5 %". */
export const formatPercent = (points: number, digits = 0, leastDigits = 0): string =>
  (points / 100).toLocaleString(interfaceLocale(), {
    style: "percent",
    minimumFractionDigits: leastDigits,
    maximumFractionDigits: digits,
  });

/** Short enough for an axis: 12,500 as "12.5K". */
export const formatShortFigure = (value: number): string =>
  value.toLocaleString(interfaceLocale(), { notation: "compact", maximumSignificantDigits: 3 });
