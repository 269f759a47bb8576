import { formatLocaleDate, type DateValue } from "../format/dates";

export const DAY_AND_TIME = {
  year: "numeric",
  month: "short",
  day: "numeric",
  hour: "2-digit",
  minute: "2-digit",
} as const;

/** One of an event's own dates, as the clocks at its venue show it; by default only the day. */
export const formatEventDate = (value: DateValue, locale: string, form: Intl.DateTimeFormatOptions = {}): string =>
  formatLocaleDate(value, locale, { ...form, parseAsUtc: true, timeZone: "UTC" });
