// Every time here is what the clocks show there, counted in milliseconds as if it were UTC.

export const HOUR = 3_600_000;
export const DAY = 24 * HOUR;

export const CALENDAR_VIEWS = ["month", "week", "day", "list"] as const;
export type CalendarView = (typeof CALENDAR_VIEWS)[number];

export interface CalendarEntry {
  id: string;
  title: string;
  /** What the clocks show there, as "2025-03-01 18:30" or in milliseconds as if it were UTC. */
  start: string | number;
  /** By default an hour later, and after a plain day its end. */
  end?: string | number | null;
  /** Any colour; by default the accent. */
  color?: string;
}

export interface TimedEntry<Entry extends CalendarEntry = CalendarEntry> {
  entry: Entry;
  start: number;
  end: number;
}

const isDay = (time: string | number | null | undefined): boolean => typeof time === "string" && time.length === 10;

function timeOf(time: string | number | null | undefined): number {
  if (typeof time !== "string") return time ?? NaN;
  const iso = time.trim().replace(" ", "T");
  return Date.parse(/T[\d:.]+$/.test(iso) ? `${iso}Z` : iso);
}

/** In the order of their starts; those without one are left out. A last day counts whole. */
export function timed<Entry extends CalendarEntry>(entries: readonly Entry[]): TimedEntry<Entry>[] {
  return entries
    .flatMap((entry) => {
      const start = timeOf(entry.start);
      const end = timeOf(entry.end) + (isDay(entry.end) ? DAY : 0);
      const usual = start + (isDay(entry.start) ? DAY : HOUR);
      return Number.isNaN(start) ? [] : { entry, start, end: end > start ? end : usual };
    })
    .sort((a, b) => a.start - b.start);
}

export const entriesOn = <Entry extends TimedEntry>(entries: readonly Entry[], day: number): Entry[] =>
  entries.filter(({ start, end }) => start < day + DAY && end > day);

/** Where to go from days without an entry: the next one, else the last before them. None while they have any. */
export function nearestEntry(entries: readonly TimedEntry[], days: readonly number[]): TimedEntry | undefined {
  if (days.some((day) => entriesOn(entries, day).length)) return undefined;
  return entries.find(({ start }) => start > Math.max(...days)) ?? entries.at(-1);
}

/** "2025-03-01", as servers take it. */
export const dayText = (day: number): string => new Date(day).toISOString().slice(0, 10);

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

interface Place {
  /** Hours of the day. */
  from: number;
  to: number;
  /** Entries that overlap stand side by side: this one in `lane` of `lanes`. */
  lane: number;
  lanes: number;
}

export function placeInDay<Entry extends TimedEntry>(entries: readonly Entry[], day: number): (Entry & Place)[] {
  const runs: { members: (Entry & Omit<Place, "lanes">)[]; laneEnds: number[] }[] = [];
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
