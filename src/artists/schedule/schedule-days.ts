import { groupBy } from "@/kit/values/group-by";
import type { EventDayRecord } from "../event-days";
import type { TimeSlotRecord } from "../programming-items";
import { eventDateOf, hoursOf, minutesInto, timeSlotInterval } from "../set-times";

/** An event day with its sets. */
export interface ScheduleDay {
  date: string;
  /** None where sets are planned on a date that is no event day. */
  day?: EventDayRecord;
  /** From when until when to show it, in minutes after the date's midnight: the full hours around it and its sets. */
  start: number;
  end: number;
  /** By their start. */
  slots: TimeSlotRecord[];
}

const HOUR = 60;

/** The days of the show, and the other dates on which something is planned, in their order. */
export function scheduleDaysOf(eventDays: readonly EventDayRecord[], slots: readonly TimeSlotRecord[]): ScheduleDay[] {
  const slotsOn = new Map(groupBy(slots, (slot) => eventDateOf(eventDays, slot)));
  const showDates = eventDays.filter(({ dayKind }) => dayKind === "show").map(({ date }) => date);
  return [...new Set([...showDates, ...slotsOn.keys()])].toSorted().map((date) => {
    const day = eventDays.find((each) => each.date === date);
    const timed = (slotsOn.get(date) ?? []).map((slot) => {
      const start = minutesInto(date, { date: slot.date, time: slot.startTime });
      const interval = timeSlotInterval(slot);
      return { slot, start, end: interval ? start + (interval.end - interval.start) / 60_000 : start + HOUR };
    });
    const all = [...(day ? [hoursOf(day)] : []), ...timed];
    return {
      date,
      day,
      start: Math.floor(Math.min(...all.map(({ start }) => start)) / HOUR) * HOUR,
      end: Math.ceil(Math.max(...all.map(({ end }) => end)) / HOUR) * HOUR,
      slots: timed.toSorted((one, other) => one.start - other.start).map(({ slot }) => slot),
    };
  });
}
