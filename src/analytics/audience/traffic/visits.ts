/*
 * Turns lists of visits into rows for a chart, one for each hour, day, week or month. Visits and
 * confirmations are first split into two lists without repeats, then grouped by the start of their
 * bucket, and the gaps between are filled. Buckets are known by their start, written as text of a
 * fixed width, so they can be compared and sorted as strings. Times are treated as UTC only to
 * calculate with them, which keeps summer time from shifting anything.
 */
import { groupBy } from "@/kit/values/group-by";
// Visits are counted by the clock that the server wrote them in, wherever the viewer is.
import type { Format } from "@/kernel/format/useFormat";

export const BUCKETS = { hour: "hourly", day: "daily", week: "weekly", month: "monthly" } as const;
export type Bucket = keyof typeof BUCKETS;

interface Visit {
  id: string;
  createdAt: string;
  page: string;
}

export interface TrafficRow {
  /** "2027-03-01 14:00:00" */
  start: string;
  visits: number;
  conversions: number;
}

const HOUR = 3_600_000;
/**
 * Minutes are dropped, so the result is the full hour. The text needs its hour at positions 11 and
 * 12, or the result is NaN.
 */
const timeOf = (written: string) => Date.parse(`${written.slice(0, 10)}T${written.slice(11, 13)}:00:00Z`);
const write = (time: number) => new Date(time).toISOString().slice(0, 19).replace("T", " ");

export const dayOf = ({ createdAt }: { createdAt: string }): string => createdAt.slice(0, 10);

/** Weeks start on Monday. */
function startOf(written: string, bucket: Bucket): string {
  if (bucket === "hour") return `${written.slice(0, 10)} ${written.slice(11, 13)}:00:00`;
  if (bucket === "month") return `${written.slice(0, 7)}-01 00:00:00`;
  const day = `${written.slice(0, 10)} 00:00:00`;
  // `getUTCDay` counts from Sunday as 0, and adding 6 modulo 7 turns that into days since Monday.
  // Sunday 2027-03-07 gives 6, so its week starts on 2027-03-01.
  return bucket === "day" ? day : write(timeOf(day) - ((new Date(timeOf(day)).getUTCDay() + 6) % 7) * 24 * HOUR);
}

/**
 * Hours that surely reach the next bucket from a bucket's start without skipping one. From 1
 * February 2027, 31 days lead to 4 March, which `startOf` takes back to 1 March.
 */
const LONGEST = { hour: 1, day: 24, week: 7 * 24, month: 31 * 24 };
const after = (start: string, bucket: Bucket) => startOf(write(timeOf(start) + LONGEST[bucket] * HOUR), bucket);

export function formatTrafficBucketLabel(start: string, bucket: Bucket, format: Format): string {
  const day = (written: string) => format.venueDay(written, { day: "numeric", month: "short", year: "2-digit" });
  if (bucket === "hour")
    return format.venueTime(start, { day: "numeric", month: "short", hour: "numeric", minute: "2-digit" });
  if (bucket === "month") return format.venueDay(start, { month: "short", year: "2-digit" });
  const monday = startOf(start, "week");
  return bucket === "week" ? `${day(monday)} – ${day(write(timeOf(monday) + 6 * 24 * HOUR))}` : day(start);
}

/** A visit that is in both lists counts once, as the event page's. */
export function splitVisits<Row extends Visit>(pageVisits: readonly Row[], confirmations: readonly Row[]) {
  const seen = new Set<string>();
  // Page visits come first, so theirs is the copy that stays. Visits with an empty id can't be
  // compared and are all kept. `seen.add` returns the set, which is truthy, so a new id passes.
  const all = [...pageVisits, ...confirmations].filter(({ id }) => !id || (!seen.has(id) && seen.add(id)));
  const isPageVisit = ({ page }: Row) => page === "EVENT" || page === "PRE_REGISTRATION";
  return { visits: all.filter(isPageVisit), conversions: all.filter((visit) => !isPageVisit(visit)) };
}

/** Every bucket from the first to the last, the quiet ones too. */
export function trafficRowsOf(visits: readonly Visit[], conversions: readonly Visit[], bucket: Bucket): TrafficRow[] {
  const byStart = (some: readonly Visit[]) => new Map(groupBy(some, ({ createdAt }) => startOf(createdAt, bucket)));
  const [visited, converted] = [byStart(visits), byStart(conversions)];
  const starts = [...visited.keys(), ...converted.keys()].sort();
  const rows: TrafficRow[] = [];
  // Only the first and last start matter here, so repeats among them do no harm. With no visits at
  // all `start` is undefined and the result is empty.
  for (let start = starts[0]; start && start <= starts.at(-1)!; start = after(start, bucket))
    rows.push({ start, visits: visited.get(start)?.length ?? 0, conversions: converted.get(start)?.length ?? 0 });
  return rows;
}

export const isWithin = (start: string, bucket: Bucket) => (visit: Visit) => startOf(visit.createdAt, bucket) === start;
