/*
 * Puts the distance between a moment and now into words of a language, in the largest unit that
 * fits.
 */
import { getFormat } from "@/kernel/format/useFormat";
import { parseUtc } from "@/kit/values/parse-utc";

const MINUTE = 60;
const LARGER_UNITS: [unit: Intl.RelativeTimeFormatUnit, seconds: number][] = [
  ["hour", 60 * MINUTE],
  ["day", 24 * 60 * MINUTE],
  ["week", 7 * 24 * 60 * MINUTE],
  ["month", 30 * 24 * 60 * MINUTE],
  ["year", 365 * 24 * 60 * MINUTE],
];

/** "this minute", "3 hours ago", "in 2 days"; null without a readable moment. */
export function todayRelativeTime(moment: string | null, language: string, now = Date.now()): string | null {
  const seconds = moment ? Math.round((parseUtc(moment).getTime() - now) / 1000) : NaN;
  if (Number.isNaN(seconds)) return null;
  if (Math.abs(seconds) < MINUTE) return getFormat(language).distance(0, "minute");
  // The units have to stay in ascending order for findLast to pick the largest. Nine days give
  // "week" with about 1.29; 90 seconds reach none and fall back to minutes.
  const [unit, length] = LARGER_UNITS.findLast((larger) => larger[1] <= Math.abs(seconds)) ?? ["minute", MINUTE];
  return getFormat(language).distance(seconds / length, unit);
}
