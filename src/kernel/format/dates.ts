import { differenceInYears, lightFormat } from "date-fns";
import { dateFormat } from "@/kit/values/formatters";
import { momentInZone } from "./zoned-time";

/** A moment, its milliseconds, or text as the API writes it: "2025-03-01", "2025-03-01 18:30:00", ISO 8601. */
export type DateValue = Date | number | string | null | undefined;

const isDay = (value: DateValue): boolean => typeof value === "string" && /^\d{4}-\d\d-\d\d$/.test(value.trim());

/** Reads a date; text that names no zone is what clocks show in the given one, else where the viewer is. */
export function readDate(value: DateValue, zone?: string): Date | null {
  const date = typeof value === "string" ? readText(value.trim(), zone) : new Date(value ?? NaN);
  return Number.isNaN(date.getTime()) ? null : date;
}

function readText(text: string, zone?: string): Date {
  // The platform reads almost any text with a number in it as some date.
  if (!/^\d{4}-\d\d-\d\d/.test(text)) return new Date(NaN);
  const iso = isDay(text) ? `${text}T00:00` : text.replace(" ", "T");
  const isZoneless = /T\d\d:\d\d(:\d\d([.,]\d+)?)?$/.test(iso);
  return zone && isZoneless ? momentInZone(iso, zone) : new Date(iso);
}

/** A moment in milliseconds, for comparing and counting; NaN without one. Text without a zone is UTC. */
export const timeOf = (moment: DateValue): number => readDate(moment, "UTC")?.getTime() ?? NaN;

interface LocaleDateOptions extends Intl.DateTimeFormatOptions {
  /** Text without a zone is in UTC. */
  parseAsUtc?: boolean;
  /** What stands in for a missing or unreadable date. */
  fallback?: string;
}

/** A date in the locale's form, by default "1 Mar 2025"; a plain day is that day in every time zone. */
export function formatLocaleDate(
  value: DateValue,
  locale?: string,
  { parseAsUtc = false, fallback = "", timeZone, ...form }: LocaleDateOptions = {},
): string {
  const plainDay = isDay(value);
  const date = readDate(value, parseAsUtc || plainDay ? "UTC" : undefined);
  if (!date) return fallback;
  const fields: Intl.DateTimeFormatOptions = Object.keys(form).length ? form : { dateStyle: "medium" };
  try {
    return dateFormat(locale, { ...fields, timeZone: plainDay ? "UTC" : timeZone || undefined }).format(date);
  } catch {
    return fallback;
  }
}

/** "1 Mar 2025, 18:30"; text that is no date comes back unchanged. */
export function formatDateTimeMedium(text: string | null | undefined, locale?: string): string {
  return formatLocaleDate(text, locale, { dateStyle: "medium", timeStyle: "short", fallback: text ?? "" });
}

const CLOCK = { hour: "2-digit", minute: "2-digit" } as const;

export function formatDateTimeShort(value: DateValue, locale?: string): string {
  return formatLocaleDate(value, locale, { day: "numeric", month: "short", year: "numeric", ...CLOCK, fallback: "—" });
}

export function formatWeekdayDateTime(value: DateValue, locale?: string): string {
  const day = { weekday: "short", day: "numeric", month: "short" } as const;
  return formatLocaleDate(value, locale, { ...day, ...CLOCK, fallback: "—" });
}

/** The viewer's calendar day, as the API takes it: "2025-03-01". */
export const toDayText = (date: Date): string => lightFormat(date, "yyyy-MM-dd");

/** What the viewer's clock shows, as the API takes it: "2025-03-01 18:30:00". */
export const toDateTimeText = (date: Date): string => lightFormat(date, "yyyy-MM-dd HH:mm:ss");

/** For a date field: a moment as the viewer's clock shows it, "2025-03-01T18:30:00"; "" for none. */
export function toFieldTime(moment: DateValue): string {
  const date = readDate(moment, "UTC");
  // A date that was read in a zone would be written in it.
  return date ? toDateTimeText(new Date(date.getTime())).replace(" ", "T") : "";
}

/** What a date field holds, as the API takes a moment: "2025-03-01 17:30:00" in UTC; null for none. */
export const fromFieldTime = (text: string): string | null =>
  readDate(text)?.toISOString().slice(0, 19).replace("T", " ") ?? null;

export function isYoungerThan(dateOfBirth: DateValue, years: number, now = new Date()): boolean {
  const born = readDate(dateOfBirth);
  return born !== null && differenceInYears(now, born) < years;
}

/** The time from the limit to the value, both read in UTC: an absent one is now, an unreadable one has no answer. */
function sinceLimit(limit: DateValue, value: DateValue): number | undefined {
  const [from, to] = [limit, value].map((each) => readDate(each === undefined ? new Date() : each, "UTC"));
  return from && to ? to.getTime() - from.getTime() : undefined;
}

export function isBeforeUtc(limit: DateValue, value: DateValue): boolean | undefined {
  const passed = sinceLimit(limit, value);
  return passed === undefined ? undefined : passed < 0;
}

export function isSameOrBeforeUtc(limit: DateValue, value: DateValue): boolean | undefined {
  const passed = sinceLimit(limit, value);
  return passed === undefined ? undefined : passed <= 0;
}

export const isSameOrBeforeUtcIfSet = (limit: DateValue, value: DateValue): boolean | undefined =>
  limit ? isSameOrBeforeUtc(limit, value) : false;
