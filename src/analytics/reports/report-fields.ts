// The fields of reports, which must tell "unknown" from 0. Their money is a decimal in major units.
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { field } from "@/kernel/api/record";
import { decimalToMinor } from "@/kernel/format/minor-units";
import type { Format } from "@/kernel/format/useFormat";

export const numberOrNull = field(toFiniteNumber);
export const textOrNull = field((value) => (typeof value === "string" && value.trim() ? value : null));

/** Writes a report's amounts. */
export const moneyIn =
  (format: Format, currency: string | null, form?: Intl.NumberFormatOptions) =>
  (amount: number | null): string =>
    format.money(decimalToMinor(amount, currency ?? ""), currency, form);

/** For a chart's axis, and for headline figures. */
export const COMPACT = { notation: "compact" } as const;
export const WHOLE = { maximumFractionDigits: 0 } as const;
export const SHORT_DAY = { day: "numeric", month: "short" } as const;

/** For the texts that take a count together with its written form. */
export const counted = (format: Format, count: number) => ({ count, formatted: format.number(count) });
