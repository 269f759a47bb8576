import { numberFormat } from "@/kit/values/formatters";

type Count = number | null | undefined;

const NONE = "—";

const isNumber = (value: Count): value is number => typeof value === "number" && !Number.isNaN(value);

function orPlain(write: () => string, plain: () => string): string {
  try {
    return write();
  } catch {
    return plain();
  }
}

export function formatNumber(value: Count, locale?: string, options?: Intl.NumberFormatOptions): string {
  if (!isNumber(value)) return NONE;
  return orPlain(
    () => numberFormat(locale, options).format(value),
    () => String(value),
  );
}

/** 1234 as "1.2K" in English. */
export function formatCompactNumber(value: Count, locale?: string): string {
  return formatNumber(value, locale, { notation: "compact", maximumFractionDigits: 1 });
}

/** 12.5 as "12.5%": takes percent points, not a share. */
export function formatPercent(points: Count, locale?: string): string {
  if (!isNumber(points)) return NONE;
  const oneDigit = { style: "percent", minimumFractionDigits: 1, maximumFractionDigits: 1 } as const;
  return orPlain(
    () => numberFormat(locale, oneDigit).format(points / 100),
    () => `${points.toFixed(1)}%`,
  );
}

/** A change as "+1.5K" or "−1.5K"; null when there is none. */
export function formatSignedCompactDelta(delta: Count, locale?: string): string | null {
  if (!isNumber(delta) || delta === 0) return null;
  return (delta > 0 ? "+" : "−") + formatCompactNumber(Math.abs(delta), locale);
}

/** A rate in per cent. Servers send it as a share or in per cent, so only whether there is one is read of it. */
export const percentOf = (rate: number | null, part: number | null, whole: number): number | null =>
  rate === null || part === null || !whole ? null : (100 * part) / whole;
