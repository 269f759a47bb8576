// Every time here is what the clocks at the venue show, counted in milliseconds as if it were UTC.
import type { EventListItem } from "@/kernel/events/event-list-item";
import { readDate } from "@/kernel/format/dates";

export const HOUR = 3_600_000;
export const DAY = 24 * HOUR;

export const CALENDAR_VIEWS = ["month", "week", "day", "list"] as const;
export type CalendarView = (typeof CALENDAR_VIEWS)[number];

export interface CalendarEntry {
  event: EventListItem;
  start: number;
  end: number;
}

const timeOf = (text: string | undefined) => readDate(text, "UTC")?.getTime() ?? NaN;

/** An event stands from its start until its sales end; where they end earlier, until its own end. */
export function toEntries(events: readonly EventListItem[]): CalendarEntry[] {
  return events
    .flatMap((event) => {
      const start = timeOf(event.startDate);
      const end = [event.salesEndDate, event.endDate].map(timeOf).find((time) => time > start) ?? start + HOUR;
      return Number.isNaN(start) ? [] : { event, start, end };
    })
    .sort((a, b) => a.start - b.start);
}

export const entriesOn = (entries: readonly CalendarEntry[], day: number): CalendarEntry[] =>
  entries.filter(({ start, end }) => start < day + DAY && end > day);

/** Where to go from days without an entry: the next one, else the last before them. None while they have any. */
export function nearestEntry(entries: readonly CalendarEntry[], days: readonly number[]): CalendarEntry | undefined {
  if (days.some((day) => entriesOn(entries, day).length)) return undefined;
  return entries.find(({ start }) => start > Math.max(...days)) ?? entries.at(-1);
}

export const dayOf = (time: number): number => Math.floor(time / DAY) * DAY;

export const todayAt = (now: Date): number => Date.UTC(now.getFullYear(), now.getMonth(), now.getDate());

function monthStart(day: number, monthsOn = 0): number {
  const date = new Date(day);
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + monthsOn);
}

export const isSameMonth = (one: number, other: number): boolean => monthStart(one) === monthStart(other);

const mondayOf = (day: number) => day - ((new Date(day).getUTCDay() + 6) % 7) * DAY;
const daysFrom = (first: number, count: number) => Array.from({ length: count }, (_, place) => first + place * DAY);

/** The days that a view shows around this one; a month is filled up to whole weeks. */
export function daysShown(view: CalendarView, day: number): number[] {
  if (view === "day") return [day];
  if (view !== "month") return daysFrom(mondayOf(day), 7);
  const first = mondayOf(monthStart(day));
  return daysFrom(first, Math.ceil((monthStart(day, 1) - first) / (7 * DAY)) * 7);
}

export const stepped = (view: CalendarView, day: number, by: 1 | -1): number =>
  view === "month" ? monthStart(day, by) : day + by * (view === "day" ? DAY : 7 * DAY);

export interface PlacedEntry extends CalendarEntry {
  /** Hours of the day. */
  from: number;
  to: number;
  /** Entries that overlap stand side by side: this one in `lane` of `lanes`. */
  lane: number;
  lanes: number;
}

export function placeInDay(entries: readonly CalendarEntry[], day: number): PlacedEntry[] {
  const runs: { members: Omit<PlacedEntry, "lanes">[]; laneEnds: number[] }[] = [];
  for (const entry of entriesOn(entries, day)) {
    const from = Math.max(0, (entry.start - day) / HOUR);
    const to = Math.min(24, Math.max(from + 0.5, (entry.end - day) / HOUR));
    let run = runs.at(-1);
    if (!run?.laneEnds.some((end) => end > from)) runs.push((run = { members: [], laneEnds: [] }));
    const free = run.laneEnds.findIndex((end) => end <= from);
    const lane = free < 0 ? run.laneEnds.length : free;
    run.laneEnds[lane] = to;
    run.members.push({ ...entry, from, to, lane });
  }
  return runs.flatMap(({ members, laneEnds }) => members.map((member) => ({ ...member, lanes: laneEnds.length })));
}
