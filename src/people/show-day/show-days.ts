import { useQuery } from "@tanstack/react-query";
import { useMemo } from "react";
import { eventDays, type EventDayRecord } from "@/artists/event-days";
import { useEventNow } from "@/artists/useEventNow";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { shiftClock } from "@/kernel/format/wall-clock";
import { useMay } from "@/kernel/roles/useMay";
import { collectionQuery } from "@/workspace/collection-rows";

/** A night lasts until five in the morning. */
const NIGHT_ENDS = 5 * 60;

/** The day that a time belongs to, with its night. */
export const dayOf = (time: string): string => shiftClock(time, { minutes: -NIGHT_ENDS }).slice(0, 10);

export interface ShowDay {
  date: string;
  /** "show", "build" or "break"; "other" where nobody may tell. */
  kind: string;
  /** Nothing for a day of the event's own dates, which nobody has set up yet. */
  record?: EventDayRecord;
}

const MOST_DAYS = 31;
const byDate = (one: ShowDay, other: ShowDay) => one.date.localeCompare(other.date);

/** The event's days with those on which it is built and taken down. Without any show day, the event's own dates are. */
export function showDaysOf(records: readonly EventDayRecord[], first = "", last = first): ShowDay[] {
  const known = records.map((record) => ({ date: record.date, kind: record.dayKind, record }));
  const hasShow = known.some(({ kind }) => kind === "show");
  const own: ShowDay[] = [];
  for (
    let date = first;
    !hasShow && date && date <= last && own.length < MOST_DAYS;
    date = shiftClock(date, { days: 1 })
  )
    if (!known.some((day) => day.date === date)) own.push({ date, kind: "show" });
  return [...known, ...own].toSorted(byDate);
}

/** The day to open with: the first that isn't over, of the kind that is wanted where there is one. */
export function startDay(days: readonly ShowDay[], today: string, kind?: string): string {
  const ofKind = days.filter((day) => (kind ? day.kind === kind : day.kind !== "other"));
  return (ofKind.find(({ date }) => date >= today) ?? ofKind.at(-1) ?? days[0])?.date ?? today;
}

/** When an entered time is on a day: what is after midnight belongs to the night of a show. */
export function timeOn({ date, kind }: Pick<ShowDay, "date" | "kind">, time: string): string {
  const isAfterMidnight = kind === "show" && time < "05:00";
  return `${isAfterMidnight ? shiftClock(date, { days: 1 }) : date} ${time}:00`;
}

/** The days that can be opened, and which of them it is now by the event's clock. */
export function useShowDays() {
  const { id, startDate, endDate } = useOpenEvent();
  const now = useEventNow();
  // Show callers may not read the event's days. They can always open today.
  const isMember = useMay("event.workspace");
  const records = useQuery({ ...collectionQuery(eventDays, id), enabled: isMember });
  // A show that ends at two in the morning has no other day for it.
  const last = dayOf((endDate || startDate || "").slice(0, 16));
  const today = dayOf(now);
  const days = useMemo(() => {
    const known = showDaysOf(records.data ?? [], startDate?.slice(0, 10), last || undefined);
    const isKnown = isMember || known.some(({ date }) => date === today);
    return isKnown ? known : [{ date: today, kind: "other" }, ...known].toSorted(byDate);
  }, [records.data, startDate, last, today, isMember]);
  return { days, today, isLoading: isMember && records.isPending };
}
