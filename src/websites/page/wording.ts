// How pages write times, days and prices. They are drawn on the server too, so the dashboard's own words aren't at hand.
import { currencyFractionDigits } from "@/kit/values/currency-digits";

const namesZone = (text: string) => /(z|[+-]\d\d:?\d\d)$/i.test(text.trim());

/** A time without a zone is what clocks show where it applies. It is read, and so must be shown, in UTC. */
export function toDate(text: string): Date | undefined {
  const iso = text.trim().replace(" ", "T");
  const date = new Date(/T\d\d:\d\d/.test(iso) && !namesZone(iso) ? `${iso}Z` : iso);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

/** The zone in which an event's own time has to be shown once `toDate` has read it. */
export const zoneToShow = (text: string, eventZone: string): string => (namesZone(text) ? eventZone : "UTC");

const dateFormats = new Map<string, Intl.DateTimeFormat>();

/** Making a format takes longer than drawing the card that it is for, so each is made once. */
function dateFormat(locale: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const name = JSON.stringify([locale, options]);
  const format = dateFormats.get(name) ?? new Intl.DateTimeFormat(locale, options);
  dateFormats.set(name, format);
  return format;
}

/** Days of one programme need no year; an event or a post by itself does, as it may be years away. */
export const formatDay = (date: Date, locale: string, timeZone = "UTC", year?: "numeric"): string =>
  dateFormat(locale, { weekday: "short", day: "numeric", month: "long", year, timeZone: timeZone || "UTC" }).format(
    date,
  );

/** The hour at which something starts; none where its text has only a day. */
export function formatHour(text: string, locale: string, timeZone = "UTC"): string {
  const date = timeIn(text) && toDate(text);
  return date ? dateFormat(locale, { timeStyle: "short", timeZone: timeZone || "UTC" }).format(date) : "";
}

/** The date, such as "2027-01-05", that calendars in the zone show at a moment. */
export const dayAt = (date: Date, timeZone: string): string =>
  dateFormat("sv-SE", { dateStyle: "short", timeZone: timeZone || "UTC" }).format(date);

/** An amount in minor units; a whole one without its zeros. */
export function formatPrice(amount: number, currency: string, locale: string): string {
  const digits = currencyFractionDigits(currency);
  return new Intl.NumberFormat(locale, {
    style: "currency",
    currency: currency || "GBP",
    minimumFractionDigits: amount % 10 ** digits === 0 ? 0 : digits,
    maximumFractionDigits: digits,
  }).format(amount / 10 ** digits);
}

/** The clock time in a text such as "2027-01-05T19:30" or "19:30", as it was entered. */
export const timeIn = (text: string): string => /(?:^|[T\s])(\d{1,2}:\d\d)/.exec(text)?.[1] ?? "";
export const dayIn = (text: string): string => /^\d{4}-\d\d-\d\d/.exec(text.trim())?.[0] ?? "";

/** The day that a text holds, in words; any other text as it is. */
export function nameDay(day: string, locale: string): string {
  const date = dayIn(day) && toDate(dayIn(day));
  return date ? formatDay(date, locale) : day;
}
