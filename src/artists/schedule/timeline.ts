// Where things stand on the timeline. Positions are shares of a day's track, so drawing measures nothing.
import type { ScheduleDay } from "./schedule-days";
import type { TimeSlotRecord } from "../programming-items";
import { clockOf, hoursOf, minutesInto, minutesOf } from "../set-times";
import { shiftClock } from "@/kernel/format/wall-clock";
import type { StageRecord } from "../stages";

const DAY = 24 * 60;
const HOUR = 60;

/** No bar is narrower than this share of the day. */
export const MIN_WIDTH_PCT = 2;

/** In pixels. */
export const MEASURES = {
  track: 60,
  dayHeader: 52,
  strip: 52,
  gap: 24,
  top: 0,
  /** The on-air card's lower edge, so that it stands on its bar and hides no other set. */
  cardInset: 10,
  cardWidth: 320,
  /** At least; a phone scrolls in any case. */
  hour: 48,
  hourOnPhone: 64,
};

/** From one bound of a day to the other, which may be past midnight. */
const lengthOf = (start: number, end: number) => (end <= start ? end + DAY - start : end - start);

interface BarGeometry {
  leftPct: number;
  widthPct: number;
  /** All in minutes from the day's start. */
  startOffsetMinutes: number;
  endOffsetMinutes: number;
  totalMinutes: number;
}

export function timelineBarGeometry(
  startTime: string,
  endTime: string,
  dayStartMinutes: number,
  dayEndMinutes: number,
  { minWidthPct = 0 } = {},
): BarGeometry | undefined {
  const total = lengthOf(dayStartMinutes, dayEndMinutes);
  const offsetOf = (time: string) => (((minutesOf(time) - dayStartMinutes) % DAY) + DAY) % DAY;
  const [start, until] = [offsetOf(startTime), offsetOf(endTime)];
  if (!Number.isFinite(total) || Number.isNaN(start) || Number.isNaN(until)) return undefined;
  const end = until <= start ? until + DAY : until;
  return {
    leftPct: Math.max(0, (start / total) * 100),
    widthPct: Math.max(minWidthPct, ((end - start) / total) * 100),
    startOffsetMinutes: start,
    endOffsetMinutes: end,
    totalMinutes: total,
  };
}

/** A set's bar on its day. */
export const barOf = (slot: TimeSlotRecord, { start, end }: Pick<ScheduleDay, "start" | "end">) =>
  timelineBarGeometry(slot.startTime, slot.endTime, start, end, { minWidthPct: MIN_WIDTH_PCT });

interface PlacedBar extends BarGeometry {
  slot: TimeSlotRecord;
  /** It begins before the one above it has ended. */
  isLower: boolean;
  /** How many of its own widths its name may take, until the stage's next set. */
  room: number;
}

/** The bars of a stage's sets, which come by their start. */
export function barsOn(slots: readonly TimeSlotRecord[], day: ScheduleDay): PlacedBar[] {
  const bars = slots.flatMap((slot) => {
    const bar = barOf(slot, day);
    return bar ? { ...bar, slot } : [];
  });
  let upperEnd = 0;
  return bars.map((bar, place) => {
    const isLower = bar.startOffsetMinutes < upperEnd;
    if (!isLower) upperEnd = bar.endOffsetMinutes;
    const until = bars[place + 1]?.leftPct ?? 100;
    return { ...bar, isLower, room: Math.max(1, (until - bar.leftPct) / bar.widthPct) };
  });
}

/** `now` is what the event's clocks show: "2027-06-12 21:30". */
const minuteOf = ({ date }: ScheduleDay, now: string) =>
  minutesInto(date, { date: now.slice(0, 10), time: now.slice(11, 16) });

export const isOver = (day: ScheduleDay, now: string): boolean => minuteOf(day, now) > day.end;

/** How much of the day has passed; nothing before and after it. */
export function nowPctOf(day: ScheduleDay, now: string): number | undefined {
  const { start, end } = day;
  const at = minuteOf(day, now);
  return at >= start && at <= end ? ((at - start) / (end - start)) * 100 : undefined;
}

/** A mark for each full hour of the day. */
export const tickCountOf = ({ start, end }: Pick<ScheduleDay, "start" | "end">): number =>
  Math.max(2, Math.round((end - start) / HOUR) + 1);

export type TimelineStage = Pick<StageRecord, "id" | "name" | "color">;

/** The stages that play on a day, in their usual order; last those that are gone, as `unknown`. */
export function stagesOn({ slots }: ScheduleDay, stages: readonly StageRecord[], unknown: TimelineStage) {
  const playing = new Set(slots.map(({ stageId }) => stageId));
  const known = stages.filter(({ id }) => playing.has(id));
  return known.length < playing.size ? [...known, unknown] : known;
}

export interface OnAir {
  stage: StageRecord;
  slot: TimeSlotRecord;
}

export function findOnAirPerformance(
  days: readonly ScheduleDay[],
  stages: readonly StageRecord[],
  now: string,
): OnAir | undefined {
  for (const day of days) {
    const passed = nowPctOf(day, now);
    if (passed === undefined) continue;
    const minute = Math.round((passed / 100) * (day.end - day.start));
    for (const stage of stages) {
      const slot = day.slots.find((each) => {
        const bar = each.stageId === stage.id ? barOf(each, day) : undefined;
        return bar && bar.startOffsetMinutes <= minute && minute <= bar.endOffsetMinutes;
      });
      if (slot) return { stage, slot };
    }
  }
  return undefined;
}

/** Where the card of the set that is on hangs over the timeline. */
export function onAirCardPlacement(
  { stage, slot }: OnAir,
  days: readonly { day: ScheduleDay; isOpen: boolean; stages: readonly TimelineStage[] }[],
  labelWidth: number,
): { left: string; top: number } | undefined {
  let top = MEASURES.top;
  for (const { day, isOpen, stages } of days) {
    const isPlaying = day.slots.includes(slot);
    const height = isOpen ? MEASURES.dayHeader + Math.max(1, stages.length) * MEASURES.track : MEASURES.strip;
    if (!isPlaying) {
      top += height + MEASURES.gap;
      continue;
    }
    const place = stages.findIndex(({ id }) => id === stage.id);
    const bar = barOf(slot, day);
    if (!bar || (isOpen && place < 0)) return undefined;
    const share = Math.min(1, bar.startOffsetMinutes / bar.totalMinutes);
    const start = `${labelWidth}px + (100% - ${labelWidth}px) * ${share}`;
    return {
      left: `clamp(${labelWidth}px, ${start}, 100% - ${MEASURES.cardWidth}px)`,
      top: isOpen
        ? top + MEASURES.dayHeader + place * MEASURES.track + MEASURES.cardInset
        : top + MEASURES.strip + MEASURES.gap,
    };
  }
  return undefined;
}

/** A press on a bar: on one of its ends, or on its middle, which moves all of it. */
export type BarEdge = "start" | "end" | "both";

export interface BarResize {
  edge: BarEdge;
  slot: TimeSlotRecord;
  originClientX: number;
  trackWidthPx: number;
  totalMinutes: number;
  /** In minutes from the day's start: as the bar was, and as it is shown meanwhile. */
  startNormalized: number;
  endNormalized: number;
  previewStart: number;
  previewEnd: number;
  /** After it, the set would belong to the next day. */
  latestStart: number;
}

/** Times go in steps of five minutes, which is also the shortest set. */
export const STEP = 5;

export const latestStartOn = ({ start, day }: ScheduleDay): number =>
  Math.max(DAY, day ? hoursOf(day).end : 0) - STEP - start;

const between = (least: number, value: number, most: number) => Math.max(least, Math.min(value, most));

/** The bar with its edge moved by some minutes, within the day. */
export function movedBy(minutes: number, resize: BarResize): BarResize {
  const { edge, startNormalized: start, endNormalized: end, totalMinutes, latestStart } = resize;
  const stepOf = (offset: number) => (minutes ? Math.round((offset + minutes) / STEP) * STEP : offset);
  if (edge === "start")
    return { ...resize, previewStart: between(0, stepOf(start), Math.min(end - STEP, latestStart)) };
  if (edge === "end") return { ...resize, previewEnd: between(start + STEP, stepOf(end), Math.max(totalMinutes, end)) };
  const latest = Math.min(Math.max(start, totalMinutes - (end - start)), latestStart);
  const previewStart = between(0, stepOf(start), latest);
  return { ...resize, previewStart, previewEnd: previewStart + end - start };
}

/** The set at the times that the bar shows. After midnight it has the next date, and stays in its night. */
export function resized({ slot, previewStart, previewEnd }: BarResize, day: ScheduleDay): TimeSlotRecord {
  const start = day.start + previewStart;
  return {
    ...slot,
    date: shiftClock(day.date, { days: Math.floor(start / DAY) }),
    startTime: clockOf(start),
    endTime: clockOf(day.start + previewEnd),
  };
}
