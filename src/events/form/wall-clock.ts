// An event's dates are what the clocks at its venue show. Forms hold them as the date picker writes them.
import { outlastsFirstDay } from "@/kernel/events/event-time";
import { readDate } from "@/kernel/format/dates";

type ClockText = string | null | undefined;

export const HOUR = 3_600_000;

/** For comparing and counting. NaN without a date, so that every comparison with it is false. */
export const clockTime = (text: ClockText): number => readDate(text, "UTC")?.getTime() ?? NaN;

/** "2025-03-05T18:30:00", or the empty text for no date. */
export const toFormClock = (value: ClockText | number): string =>
  readDate(value, "UTC")?.toISOString().slice(0, 19) ?? "";

/** "2025-03-05 18:30:00", or the empty text for no date. */
export const toApiClock = (text: ClockText): string => toFormClock(text).replace("T", " ");

/** The day of one date at the hour and minute of another. */
export const atTimeOf = (day: string, time: string): string =>
  `${toFormClock(day).slice(0, 10)}${toFormClock(time).slice(10, 16)}:00`;

interface Stretch {
  startDate?: string | null;
  endDate?: string | null;
  /** Counts while the dates are still to be chosen. */
  days?: number;
}

/** Whether people come on more than one day: an exhibition is visited once. */
export function lastsSeveralDays({ startDate, endDate, days = 1 }: Stretch): boolean {
  if (!startDate || !endDate) return days > 1;
  return outlastsFirstDay({ startDate, endDate }) && clockTime(endDate) - clockTime(startDate) <= 7 * 24 * HOUR;
}
