import { asDayText } from "@/kit/date-picker/date-values";
import { countPosts, type PublishingCalendar } from "./publishing-calendar";

const startOf = (day: string) => new Date(`${day}T00:00`);

function dayAfter(day: string, days = 1): Date {
  const date = startOf(day);
  date.setDate(date.getDate() + days);
  return date;
}

/** From the start of the first day here to the end of the last. */
export const dayWindow = (first: string, last = first) => ({
  window_start: startOf(first).toISOString(),
  window_end: dayAfter(last).toISOString(),
});

/** An open posting time of an account. */
export interface OpenTime {
  at: string;
  accountId: number;
}

export const openTimesOn = (times: readonly OpenTime[], day: string): OpenTime[] =>
  times.filter(({ at }) => asDayText(new Date(at)) === day);

/** Nothing is to go out in the coming week, as far as the calendar shows it. `today` is its own day. */
export function gapAhead({ days, windowStart, windowEnd }: PublishingCalendar, today: number): boolean {
  const first = new Date(today).toISOString().slice(0, 10);
  const end = dayAfter(first, 7);
  if (new Date(windowStart) > startOf(first) || new Date(windowEnd) < end) return false;
  return !days.some((day) => day.date >= first && day.date < asDayText(end) && countPosts(day).planned > 0);
}
