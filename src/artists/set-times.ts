// Sets and event days are on the event's own clock. Minutes count from the midnight at which an event day's date begins,
// so those after the next midnight go on from 1440.
import { shiftClock } from "@/kernel/format/wall-clock";
import { groupBy } from "@/kit/values/group-by";
import { SMALL_HOURS } from "@/kit/values/small-hours";
import type { TimeSlotRecord } from "./programming-items";

const DAY = 24 * 60;
const NOON = DAY / 2;
const MINUTE_MS = 60_000;

interface Hours {
  startTime: string;
  endTime: string;
}
type Dated = Hours & { date: string };

/** NaN for what is no "HH:mm". */
export const minutesOf = (time: string): number =>
  /^([01]\d|2[0-3]):[0-5]\d$/.test(time) ? Number(time.slice(0, 2)) * 60 + Number(time.slice(3)) : NaN;

/** A booking's set time can also be words, such as "late afternoon". */
export const isClock = (time: string): boolean => !Number.isNaN(minutesOf(time));

/** "00:30" for 1470 */
export const clockOf = (minutes: number): string => shiftClock("2000-01-01 00:00", { minutes }).slice(11);

// Minutes may be missing only where "am" or "pm" follows, as in "9–10:30 pm".
const TIMES = /\b([01]?\d|2[0-3])(?:(:[0-5]\d)(?!\d)|(?=(?:\s*[-–]\s*[\d:]+)?\s*[ap]\.?m\b))(?:\s*([ap])\.?m\b)?/gi;

/** The times in a booking's words: "9:30 PM – 10:15 PM" as 21:30 and 22:15. None where one could mean either half of the day. */
export function timesIn(words: string): string[] {
  const found = [...words.matchAll(TIMES)].map(([, hour, minutes = ":00", half]) => ({ clock: hour + minutes, half }));
  const hasHalves = found.some(({ half }) => half);
  const times = found.map(({ clock, half }) => {
    if (!half) return hasHalves ? "" : clock;
    return clockOf((minutesOf(clock.padStart(5, "0")) % NOON) + (/p/i.test(half) ? NOON : 0));
  });
  return times.every(isClock) ? times : [];
}

/** From when until when an event day lasts; one that ends as it starts lasts all day. */
export function hoursOf({ startTime, endTime }: Hours): { start: number; end: number } {
  const [start, end] = [minutesOf(startTime), minutesOf(endTime)];
  return { start, end: end <= start ? end + DAY : end };
}

/** How many minutes after the date's midnight the clocks show this time of that day. */
export const minutesInto = (date: string, clock: { date: string; time: string }): number =>
  (Date.parse(clock.date) - Date.parse(date)) / MINUTE_MS + minutesOf(clock.time);

/** The date of the event day that is on at a time. */
export function dateOnAt(
  days: readonly Dated[],
  { date, startTime }: Pick<Dated, "date" | "startTime">,
): string | undefined {
  const holds = (day: Dated) => {
    const at = minutesInto(day.date, { date, time: startTime });
    const { start, end } = hoursOf(day);
    return at >= start && at < end;
  };
  const holding = days.filter(holds).map((day) => day.date);
  return holding.includes(date) ? date : holding[0];
}

/** The date of the event day that a set belongs to: one after midnight stays in its night, also beyond the day's end. */
export function eventDateOf(days: readonly Dated[], set: Pick<Dated, "date" | "startTime">): string {
  const night = dayWithNightOf(days, `${set.date} ${set.startTime}`);
  return dateOnAt(days, set) ?? (days.some(({ date }) => date === night) ? night : set.date);
}

/**
 * The date that clocks show with this time during an event day: the next one for "00:30" in a night until two. Nothing
 * for a time soon after the day's end, which would fall into another one.
 */
export function dateInDay(day: Dated, time: string): string | undefined {
  const at = minutesOf(time);
  const { start, end } = hoursOf(day);
  if (!(at < start)) return day.date;
  if (at + DAY < end) return shiftClock(day.date, { days: 1 });
  return at + DAY - end < start - at ? undefined : day.date;
}

const AFTER_SHOW = 2 * 60;

/**
 * When the night of a date is over, in minutes from its midnight: at five, or two hours after its show if that is later,
 * but before the next show.
 */
function nightEndOf(shows: readonly Dated[], date: string): number {
  const next = shiftClock(date, { days: 1 });
  const [show, nextShow] = [date, next].map((each) => shows.find((day) => day.date === each && isClock(day.startTime)));
  const end = Math.max(DAY + SMALL_HOURS, (show && hoursOf(show).end + AFTER_SHOW) || 0);
  return nextShow ? Math.min(end, DAY + minutesOf(nextShow.startTime)) : end;
}

/** The day that a time of the event's clock belongs to, such as "2027-06-13 01:30", by the days of its show. */
export function dayWithNightOf(shows: readonly Dated[], time: string): string {
  const date = time.slice(0, 10);
  const before = shiftClock(date, { days: -1 });
  return DAY + minutesOf(time.slice(11, 16)) < nightEndOf(shows, before) ? before : date;
}

/** The date that clocks show with this time on a day of the show or in its night. */
export function dateInNight(shows: readonly Dated[], date: string, time: string): string {
  const show = shows.find((day) => day.date === date);
  const start = show?.startTime || "24";
  // The doors of a night that begins at midnight open on the evening before.
  if (show && minutesOf(start) < SMALL_HOURS && time > "12" && minutesOf(time) >= hoursOf(show).end)
    return shiftClock(date, { days: -1 });
  const isInNight = time < start && DAY + minutesOf(time) < nightEndOf(shows, date);
  return isInNight ? shiftClock(date, { days: 1 }) : date;
}

/** When a set is on, in milliseconds of the event's clock; one that doesn't end after its start ends on the next day. */
export function timeSlotInterval({ date, startTime, endTime }: Dated): { start: number; end: number } | undefined {
  const start = Date.parse(date) + minutesOf(startTime) * MINUTE_MS;
  const end = Date.parse(date) + minutesOf(endTime) * MINUTE_MS;
  if (Number.isNaN(start) || Number.isNaN(end)) return undefined;
  return { start, end: end <= start ? end + DAY * MINUTE_MS : end };
}

interface SlotConflict {
  slotId: string;
  /** The ids of the sets that it overlaps on its stage. */
  conflictsWith: string[];
}

export function findSlotConflicts(slots: readonly TimeSlotRecord[]): SlotConflict[] {
  const timed = slots.flatMap((slot) => {
    const interval = timeSlotInterval(slot);
    return interval && slot.stageId ? { ...interval, id: slot.id, stageId: slot.stageId } : [];
  });
  const found = new Map<string, string[]>();
  const note = (id: string, other: string) => found.set(id, [...(found.get(id) ?? []), other]);
  for (const [, onStage] of groupBy(timed, ({ stageId }) => stageId))
    onStage.forEach((one, place) => {
      for (const other of onStage.slice(place + 1))
        if (one.start < other.end && other.start < one.end) {
          note(one.id, other.id);
          note(other.id, one.id);
        }
    });
  return [...found].map(([slotId, conflictsWith]) => ({ slotId, conflictsWith }));
}
