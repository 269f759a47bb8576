import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { localeSeparators } from "./currencies";
import { toMajorUnits } from "./money";
import { numberFormat } from "@/kit/values/formatters";

/** Whether the mark splits the digits into thousands; "0,500" is a fraction, for no group starts with a zero. */
function groupsThousands(text: string, mark: string): boolean {
  const [first = "", ...rest] = text.split(mark);
  return rest.length > 0 && /^[1-9]\d{0,2}$/.test(first) && rest.every((part) => /^\d{3}$/.test(part));
}

/** What was typed without blanks, apostrophes, the currency and full-width forms: "kr. 1 234,50" is "1234,50". */
function clean(typed: string): string {
  return typed
    .normalize("NFKC")
    .replace(/[\s'’]/g, "")
    .replaceAll("−", "-")
    .replace(/^[^\d.,-]*\p{L}\.|^[^\d.,-]+/u, "")
    .replace(/\p{L}\.$/u, "")
    .replace(/[^\d.,]+$/, "");
}

/** The mark before the fraction: "" when every mark only groups thousands, null when the text is no amount. */
function findDecimalMark(text: string, localeDecimal: string): string | null {
  const marks = text.match(/[.,]/g) ?? [];
  const last = marks.at(-1);
  if (!last || new Set(marks).size === 2) return last ?? "";
  if (last !== localeDecimal && groupsThousands(text, last)) return "";
  return marks.length === 1 ? last : null;
}

/**
 * A typed amount in minor units, with a comma or a point as decimal mark as the locale and the digits suggest;
 * null when it is no amount of this currency.
 */
export function parseAmountToMinor(
  typed: string,
  currency: string,
  locale?: string,
  { allowNegative = false } = {},
): number | null {
  const cleaned = clean(typed);
  const isNegative = cleaned.startsWith("-");
  const text = isNegative ? cleaned.slice(1) : cleaned;
  if ((isNegative && !allowNegative) || !/^[\d.,]+$/.test(text)) return null;

  const mark = findDecimalMark(text, localeSeparators(locale).decimal);
  if (mark === null) return null;
  const at = mark ? text.lastIndexOf(mark) : text.length;
  const fraction = text.slice(at + 1);
  let whole = text.slice(0, at);
  const group = whole.match(/[.,]/)?.[0];
  if (group) {
    if (group === mark || !groupsThousands(whole, group)) return null;
    whole = whole.replaceAll(group, "");
  }

  const digits = currencyFractionDigits(currency);
  if (fraction.length > digits) return null;
  const minor = Number(whole + fraction.padEnd(digits, "0"));
  if (!Number.isSafeInteger(minor)) return null;
  return isNegative && minor ? -minor : minor;
}

/** An amount as an input field holds it: the locale's decimal mark, no grouping, no needless zeros. */
export function formatMinorForInput(
  minor: number | null | undefined,
  currency: string,
  locale?: string,
  { allDecimals = false } = {},
): string {
  if (minor === null || minor === undefined) return "";
  const digits = currencyFractionDigits(currency);
  const major = toMajorUnits(minor, digits);
  const fraction = { minimumFractionDigits: allDecimals ? digits : 0, maximumFractionDigits: digits };
  try {
    return numberFormat(locale, { useGrouping: false, ...fraction }).format(major);
  } catch {
    return allDecimals ? Number(major).toFixed(digits) : String(Number(major));
  }
}
