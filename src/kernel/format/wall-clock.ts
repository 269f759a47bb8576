import { SMALL_HOURS } from "@/kit/values/small-hours";
import { readDate } from "./dates";

const MINUTE = 60_000;

/** As the server writes it, so that texts compare as times do: an input for a date and time has a "T" in its middle. */
export const asClock = (at: string): string => at.replace("T", " ");

/**
 * What clocks show some days and minutes later, in the form that the text has: "2025-03-01 23:50" as "2025-03-02 00:20",
 * "2025-03-01" as "2025-03-02". Where clocks change, that counts for nothing. Empty for what is no time.
 */
export function shiftClock(clock: string, by: { days?: number; minutes?: number }): string {
  const text = clock.trim();
  const { days = 0, minutes = 0 } = by;
  const moved = new Date((readDate(text, "UTC")?.getTime() ?? NaN) + (days * 24 * 60 + minutes) * MINUTE);
  if (Number.isNaN(moved.getTime())) return "";
  const iso = moved.toISOString();
  // A moment, which names its zone, stays one.
  if (/(Z|[+-]\d\d:?\d\d)$/.test(text.slice(10))) return iso;
  return (text.includes(" ") ? iso.replace("T", " ") : iso).slice(0, text.length);
}

/** The day in whose night clocks show this: until five in the morning it is still the evening before. */
export const eveningOf = (clock: string): string => shiftClock(clock, { minutes: -SMALL_HOURS }).slice(0, 10);

const HOUR = 60 * MINUTE;

/**
 * How many days later something begins than it was to, by the clocks there; NaN without both. At midnight instead of at
 * eleven it is still the same night.
 */
export function daysMoved(from = "", to = ""): number {
  const timeOf = (clock: string) => readDate(clock, "UTC")?.getTime() ?? NaN;
  const nightOf = (clock: string) => Math.floor((timeOf(clock) - SMALL_HOURS * MINUTE) / (24 * HOUR));
  const isSameDay = from.slice(0, 10) === to.slice(0, 10) && Math.abs(timeOf(to) - timeOf(from)) < 12 * HOUR;
  return isSameDay ? 0 : nightOf(to) - nightOf(from);
}
