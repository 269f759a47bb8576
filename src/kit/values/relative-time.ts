import { parseUtc } from "./parse-utc";

const DAY = 86_400_000;

/** How many of each unit make the next one. */
const LADDER: [unit: Intl.RelativeTimeFormatUnit, size: number][] = [
  ["second", 60],
  ["minute", 60],
  ["hour", 24],
  ["day", 7],
  ["week", 4.34524],
  ["month", 12],
  ["year", Infinity],
];

/** "3 days ago", "tomorrow". */
export const formatDistance = (distance: number, unit: Intl.RelativeTimeFormatUnit, locale: string): string =>
  new Intl.RelativeTimeFormat(locale, { numeric: "auto" })
    .format(Math.round(distance), unit)
    // Platforms count Norwegian days as "døgn", which people don't say here.
    .replace("døgn", "dager")
    // They also set off Japanese numbers ("5 分前"), which no other text here does.
    .replace(/(?<=\d) (?=[年か週日時分秒])/, "");

function readMoment(text: string | null | undefined): Date | null {
  if (!text) return null;
  const moment = parseUtc(text);
  return Number.isNaN(moment.getTime()) ? null : moment;
}

/** "2 minutes ago", "tomorrow"; empty when there is no readable moment. */
export function formatRelativeTime(text: string | null | undefined, locale: string): string {
  const moment = readMoment(text);
  if (!moment) return "";
  let distance = (moment.getTime() - Date.now()) / 1000;
  for (const [unit, size] of LADDER) {
    if (Math.abs(distance) < size) return formatDistance(distance, unit, locale);
    distance /= size;
  }
  return "";
}

/** A relative label for the last day and the future, else a short date and time. */
export function formatRecentOrDate(text: string | null | undefined, locale: string): string {
  const moment = readMoment(text);
  if (!moment) return "";
  if (Date.now() - moment.getTime() < DAY) return formatRelativeTime(text, locale);
  try {
    return moment.toLocaleString(locale, {
      day: "numeric",
      month: "short",
      year: moment.getFullYear() === new Date().getFullYear() ? undefined : "numeric",
      hour: "2-digit",
      minute: "2-digit",
    });
  } catch {
    return formatRelativeTime(text, locale);
  }
}

export function formatMediumDateTime(text: string | null | undefined, locale: string): string {
  const moment = readMoment(text);
  if (!moment) return "";
  try {
    return moment.toLocaleString(locale, { dateStyle: "medium", timeStyle: "short" });
  } catch {
    return moment.toISOString();
  }
}

export function toIsoText(text: string | null | undefined): string {
  return readMoment(text)?.toISOString() ?? "";
}
