import { lightFormat } from "date-fns";
import { shiftClock } from "@/kernel/format/wall-clock";
import { groupBy } from "@/kit/values/group-by";
import type { SlotDetail } from "./check-in-service";

type Scanned = { checkedInAt: string };

export const onceEach = <Row extends { id: string }>(rows: readonly Row[]): Row[] =>
  groupBy(rows, ({ id }) => id).map(([, [first]]) => first!);

export const checkedInOf = <Row extends Scanned>(rows: readonly Row[]): Row[] => rows.filter((row) => row.checkedInAt);

/** "2027-03-01 19:05". A time without a zone stays as written; one with a zone moves to the viewer's clock. */
export function wallTimeOf(text: string): string {
  const hasZone = /\d:\d\d[\d:.]* ?(Z|[+-]\d\d:?\d\d)$/.test(text) && !Number.isNaN(Date.parse(text));
  return hasZone ? lightFormat(new Date(text), "yyyy-MM-dd HH:mm") : text.replace("T", " ").slice(0, 16);
}

function addRunningTotalRows<Row extends { checkedInCount: number }>(rows: readonly Row[]) {
  let totalQuantity = 0;
  return rows.map((row) => ({ ...row, totalQuantity: (totalQuantity += row.checkedInCount) }));
}

function countByTime<Row extends Scanned>(rows: readonly Row[], cut: (wallTime: string) => string, first = "") {
  const groups = groupBy(checkedInOf(rows), (row) => cut(wallTimeOf(row.checkedInAt)));
  const counted = groups.map(([id, members]) => ({ id, checkedInCount: members.length, members }));
  const rankOf = ({ id }: { id: string }) => `${id < first ? 1 : 0} ${id}`;
  return addRunningTotalRows(counted.toSorted((a, b) => rankOf(a).localeCompare(rankOf(b))));
}

/** The check-ins of each day ("2027-03-01"), and of each hour of the day ("09:00"), the earliest first. */
export const getDateRows = (rows: readonly Scanned[]) => countByTime(rows, (time) => time.slice(0, 10));
export function getTimeRows(rows: readonly Scanned[]) {
  const hourOf = (time: string) => `${time.slice(11, 13)}:00`;
  const times = checkedInOf(rows)
    .map(({ checkedInAt }) => wallTimeOf(checkedInAt))
    .toSorted();
  // One night goes on after midnight, instead of beginning there.
  const [first = ""] = times;
  const isOneNight = !!first && times.at(-1)! < shiftClock(first, { days: 1 });
  return countByTime(rows, hourOf, isOneNight ? hourOf(first) : "");
}
export type TimeRow = ReturnType<typeof getDateRows>[number];

/** How many of each kind there are, and how many of them are in. */
export const countByName = <Row extends Scanned>(rows: readonly Row[], nameOf: (row: Row) => string) =>
  groupBy(rows, nameOf).map(([name, members]) => ({
    id: name,
    name,
    total: members.length,
    checkedInCount: checkedInOf(members).length,
    members,
  }));

interface TagFilter {
  value: unknown;
  isNot: boolean;
  isAnd: boolean;
}

/** Read from left to right, starting from "yes". */
export const passesTagFilters = (tags: readonly string[], filters: readonly TagFilter[]): boolean =>
  filters.reduce((passes, { value, isNot, isAnd }) => {
    const isHit = tags.includes(String(value)) !== isNot;
    return isAnd ? passes && isHit : passes || isHit;
  }, true);

function getTimeSortValue(value: string | number | null | undefined): number | string {
  if (!value || typeof value === "number") return value || 0;
  const [, hours, minutes] = /^([01]\d|2[0-3]):([0-5]\d)(?::[0-5]\d)?$/.exec(value) ?? [];
  if (hours) return Number(hours) * 60 + Number(minutes);
  return Date.parse(value) || value.toLowerCase();
}

function compareTimes(first: string, second: string): number {
  const [a, b] = [getTimeSortValue(first), getTimeSortValue(second)];
  return typeof a === "number" && typeof b === "number" ? a - b : String(a).localeCompare(String(b));
}

export const totalsOf = (rows: readonly { checkedInCount: number; total: number }[]) => ({
  checkedInCount: rows.reduce((sum, row) => sum + row.checkedInCount, 0),
  total: rows.reduce((sum, row) => sum + row.total, 0),
});

/** A day's slots by their time, each with its ticket types. */
export function getSlotTimeRows(details: readonly SlotDetail[]) {
  const times = groupBy(details, ({ time }) => time).toSorted(([a], [b]) => compareTimes(a, b));
  return addRunningTotalRows(
    times.map(([id, types]) => ({ id, ...totalsOf(types), types: addRunningTotalRows(types) })),
  );
}

/** "Checked In" and "checked-in" as "checked_in". */
export const statusWordOf = (status: string): string =>
  (status.trim() || "not_yet")
    .toLowerCase()
    .replaceAll(/[^a-z\d]+/g, "_")
    .replaceAll(/^_|_$/g, "");
