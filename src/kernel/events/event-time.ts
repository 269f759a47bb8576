// An event's start, end and sales dates are what the clocks at its venue show, written as if they were UTC:
// screens show and edit them in UTC, and only a comparison with the present needs the event's time zone.
import { tzOffset } from "@date-fns/tz";
import type { Event } from "./event";
import { parseUtc } from "@/kit/values/parse-utc";
import { readDate } from "../format/dates";
import { shiftClock } from "../format/wall-clock";
import { momentInZone } from "../format/zoned-time";

type Postponed = Partial<Pick<Event, "startDate" | "flagPostponed" | "postponedStart">>;
export type Dated = Pick<Event, "startDate" | "endDate" | "timezone"> & Postponed;

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** Whether the clocks at the event's venue have passed one of its dates; never without a date. */
export function hasPassed(date: string | undefined, timezone: string | undefined, now = Date.now()): boolean {
  const clock = date ? parseUtc(date).getTime() : NaN;
  // Zones are slow to ask, and decide nothing about a date that is days away.
  if (!timezone || !(Math.abs(clock - now) < 2 * DAY)) return clock <= now;
  const moment = momentInZone(new Date(clock).toISOString().slice(0, 19), timezone).getTime();
  return (Number.isNaN(moment) ? clock : moment) <= now;
}

/** What day it is where an event takes place, or was so many days ago. */
export function dayAt(timeZone: string | undefined, daysAgo = 0): string {
  const now = new Date();
  const clock = +now + 60_000 * (tzOffset(timeZone || undefined, now) || 0);
  return new Date(clock - daysAgo * DAY).toISOString().slice(0, 10);
}

/** Postponed without a new date, or to one that buyers may not know yet: the event still carries its old dates. */
export const isDayUnknown = ({ flagPostponed, startDate, postponedStart }: Postponed): boolean =>
  !!flagPostponed && (!postponedStart || postponedStart.slice(0, 10) !== startDate?.slice(0, 10));

/** Whether the event begins before a day that is named as "2027-01-30". */
export const beginsBefore = (event: Dated, day: string): boolean =>
  !!event.startDate && event.startDate.slice(0, 10) < day && !isDayUnknown(event);

/** Whether a paper that is good until the end of this day, such as a licence, runs out before the event ends. */
export const runsOutBeforeEnd = (lastDay: string, { startDate, endDate }: Dated): boolean =>
  parseUtc(lastDay.slice(0, 10)).getTime() + DAY < parseUtc(endDate || startDate || "").getTime();

/** Whether something is on a day that isn't the event's, such as after it has moved. */
export const isOutsideEvent = (time: string, { startDate = "", endDate }: Pick<Dated, "startDate" | "endDate">) =>
  time.slice(0, 10) < startDate.slice(0, 10) || (!!endDate && time.slice(0, 10) > endDate.slice(0, 10));

/**
 * The last day of what goes on between two times of a venue's clocks. Until six in the morning it is still the evening
 * before; so is all of a night that is over within a day. Empty without an end.
 */
export const lastDayOf = (start = "", end = ""): string =>
  (end && end < shiftClock(start, { days: 1 }) ? start : shiftClock(end, { minutes: -6 * 60 - 1 })).slice(0, 10);

/** Whether it goes on after its first day. A long night ends on the next one too. */
export function outlastsFirstDay({ startDate, endDate }: { startDate?: string | null; endDate?: string | null }) {
  const [start = NaN, end = NaN] = [startDate, endDate].map((date) => readDate(date, "UTC")?.getTime());
  return startDate?.slice(0, 10) !== endDate?.slice(0, 10) && end - start >= 20 * HOUR;
}

export const isEventPast = (event: Dated): boolean =>
  hasPassed(event.endDate || event.startDate, event.timezone) && !isDayUnknown(event);

export const isEventOver = isEventPast;

/** Still to come, or running now. */
export const isEventUpcoming = (event: Dated): boolean => !isEventPast(event);

export const hasEventEnded = (event: Dated): boolean => !!event.endDate && isEventPast(event);

export const isEventCancelled = (event: { flagCancelled?: boolean; status?: string }): boolean =>
  !!event.flagCancelled || ["cancelled", "canceled"].includes(event.status?.toLowerCase() ?? "");

/** It doesn't take place as its ticket holders think, who need to hear of it. */
export const isCalledOff = (event: Dated & Parameters<typeof isEventCancelled>[0]): boolean =>
  isEventCancelled(event) || (!!event.flagPostponed && !isEventPast(event));
