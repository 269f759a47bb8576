import { useQuery } from "@tanstack/react-query";
import { useMemo } from "react";
import { eventDays, type EventDayRecord } from "@/artists/event-days";
import { dateInNight, dateOnAt, dayWithNightOf } from "@/artists/set-times";
import { useEventNow } from "@/artists/useEventNow";
import type { Event } from "@/kernel/events/event";
import { lastDayOf } from "@/kernel/events/event-time";
import { useOpenEvent, usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { shiftClock } from "@/kernel/format/wall-clock";
import { collectionQuery } from "@/workspace/collection-rows";
import { useWorkspace } from "@/workspace/useWorkspace";
import { runOfShowQuery } from "./run-of-show";

export interface ShowDay {
  date: string;
  /** "show", "build" or "break". For who may not read that: "calls" where there is something to call, else "other". */
  kind: string;
  startTime: string;
  endTime: string;
  /** Nothing for a day of the event's own dates, which nobody has set up yet. */
  record?: EventDayRecord;
}

const MOST_DAYS = 31;
const byDate = (one: ShowDay, other: ShowDay) => one.date.localeCompare(other.date);
const showsOf = (days: readonly ShowDay[]) => days.filter(({ kind }) => kind === "show");

/** The day that a time belongs to, with its night. */
export const dayOf = (days: readonly ShowDay[], time: string): string => dayWithNightOf(showsOf(days), time);

/** The day that a shift belongs to: one that begins while the show of the evening before is on is part of that night. */
export const workDayOf = (days: readonly ShowDay[], startsAt: string): string =>
  dateOnAt(showsOf(days), { date: startsAt.slice(0, 10), startTime: startsAt.slice(11, 16) }) ?? startsAt.slice(0, 10);

/** The date that clocks show when a shift of this day begins. */
export function workDateOf(days: readonly ShowDay[], day: string, time: string): string {
  const next = shiftClock(day, { days: 1 });
  return time && workDayOf(days, `${next} ${time}`) === day ? next : day;
}

/** When an entered time is on a day: what is after midnight belongs to the night of a show. */
export function timeOn(days: readonly ShowDay[], { date, kind }: Pick<ShowDay, "date" | "kind">, time: string): string {
  return `${kind === "show" ? dateInNight(showsOf(days), date, time) : date} ${time}:00`;
}

type Dates = Pick<Event, "startDate" | "endDate">;

/** The dates from an event's start to its end. */
function ownDaysOf({ startDate, endDate }: Dates): ShowDay[] {
  const start = startDate?.slice(0, 16) ?? "";
  const end = endDate?.slice(0, 16) || start;
  const last = lastDayOf(start, end);
  const days: ShowDay[] = [];
  for (
    let date = start.slice(0, 10);
    date && date <= last && days.length < MOST_DAYS;
    date = shiftClock(date, { days: 1 })
  )
    days.push({ date, kind: "show", startTime: start.slice(11), endTime: end.slice(11) });
  return days;
}

/**
 * The event's days with those on which it is built and taken down. Without any show day, the event's own dates are. While
 * it is `planned` for others, which buyers don't know yet, both are: its old plan has yet to move there.
 */
export function showDaysOf(records: readonly EventDayRecord[], event: Dates, planned: Dates = event): ShowDay[] {
  const days = records.map((record): ShowDay => ({ ...record, kind: record.dayKind, record }));
  const isMoving = !!planned.startDate && planned.startDate !== event.startDate;
  const own = isMoving || !showsOf(days).length ? [...ownDaysOf(event), ...ownDaysOf(planned)] : [];
  for (const day of own) if (!days.some(({ date }) => date === day.date)) days.push(day);
  return days.toSorted(byDate);
}

/** The day to open with: the first that isn't over, of the kind that is wanted where there is one. */
export function startDay(days: readonly ShowDay[], today: string, kind?: string): string {
  const known = days.filter((day) => day.kind !== "other");
  const ofKind = kind ? known.filter((day) => day.kind === kind) : known;
  const isLeft = ({ date }: ShowDay) => date >= today;
  return (ofKind.find(isLeft) ?? known.find(isLeft) ?? ofKind.at(-1) ?? days[0])?.date ?? today;
}

/** The days that can be opened, and which of them it is now by the event's clock. */
export function useShowDays() {
  const { id, startDate, endDate } = useOpenEvent();
  const { startDate: plannedStart, endDate: plannedEnd } = usePlannedEvent();
  const now = useEventNow();
  const { isMember } = useWorkspace();
  const records = useQuery({ ...collectionQuery(eventDays, id), enabled: isMember });
  const known = useMemo(
    () => showDaysOf(records.data ?? [], { startDate, endDate }, { startDate: plannedStart, endDate: plannedEnd }),
    [records.data, startDate, endDate, plannedStart, plannedEnd],
  );
  const today = dayOf(known, now);
  // Show callers may not read the event's days. They can always open today.
  const isUnknown = !isMember && !known.some(({ date }) => date === today);
  const run = useQuery({ ...runOfShowQuery(id, today), enabled: isUnknown });
  const kind = run.data?.cues.length ? "calls" : "other";
  const days = useMemo(
    () => (isUnknown ? [{ date: today, kind, startTime: "", endTime: "" }, ...known].toSorted(byDate) : known),
    [known, isUnknown, today, kind],
  );
  return { days, today, isLoading: isMember ? records.isPending : isUnknown && run.isPending };
}
