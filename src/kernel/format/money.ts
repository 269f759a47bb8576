import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { numberFormat } from "@/kit/values/formatters";
import { minorUnitFactor } from "./currencies";

// Amounts in minor units with all their digits are the kit's `formatMoney`.

/** A number written as text: the number formatter keeps all of its digits. */
type DecimalText = `${number}`;

const isDecimalText = (text: string): text is DecimalText => /^-?(\d+|\d*\.\d+)$/.test(text);

function readAmount(amount: number | string | null | undefined): number | DecimalText | null {
  if (typeof amount === "number") return Number.isFinite(amount) ? amount : null;
  const text = amount?.trim() ?? "";
  return isDecimalText(text) ? text : null;
}

/** Whole minor units as the exact amount in major units: 1050 with 2 digits is "10.50". */
export function toMajorUnits(minor: number, fractionDigits: number): number | DecimalText {
  const digits = String(Math.abs(minor)).padStart(fractionDigits + 1, "0");
  const point = digits.length - fractionDigits;
  const text = (minor < 0 ? "-" : "") + digits.slice(0, point) + (fractionDigits ? `.${digits.slice(point)}` : "");
  return Number.isSafeInteger(minor) && isDecimalText(text) ? text : minor / 10 ** fractionDigits;
}

const BEYOND_DOUBLES = "9007199254740993";
let keepsDigits: boolean | undefined;

/** Older page engines turn a text into a floating number first, and lose digits of large amounts. */
function keepsEveryDigit(): boolean {
  keepsDigits ??= numberFormat("en-US", { useGrouping: false }).format(BEYOND_DOUBLES) === BEYOND_DOUBLES;
  return keepsDigits;
}

/** The currency's own digits, unless the options settle how many are written. */
function currencyDigits(code: string, options: Intl.NumberFormatOptions): Intl.NumberFormatOptions {
  if (Object.keys(options).some((name) => name.endsWith("Digits") || name === "notation")) return {};
  const digits = currencyFractionDigits(code);
  return { minimumFractionDigits: digits, maximumFractionDigits: digits };
}

/** An amount in major units, as a number or as decimal text; "-" when it is neither. */
export function formatCurrency(
  amount: number | string | null | undefined,
  currency?: string | null,
  options: Intl.NumberFormatOptions = {},
  locale?: string,
): string {
  const value = readAmount(amount);
  if (value === null) return "-";
  const code = (options.currency || currency || "USD").toUpperCase();
  const plain = `${value} ${code}`;
  if (typeof value === "string" && !keepsEveryDigit()) return plain;
  try {
    const form = { style: "currency", ...currencyDigits(code, options), ...options, currency: code } as const;
    return numberFormat(locale, form).format(value);
  } catch {
    return plain;
  }
}

/** An amount in minor units in whole major units, for figures and charts: 123456 cents as "$1,235". */
export function formatMinorCurrency(
  minor: number | null | undefined,
  currency?: string | null,
  locale?: string,
  fractionDigits?: number | null,
): string | null {
  if (minor === null || minor === undefined || Number.isNaN(minor)) return null;
  const code = (currency || "USD").toUpperCase();
  const major = minor / minorUnitFactor(code, fractionDigits ?? undefined);
  try {
    return numberFormat(locale, { style: "currency", currency: code, maximumFractionDigits: 0 }).format(major);
  } catch {
    return `${Math.round(major)} ${code}`;
  }
}
