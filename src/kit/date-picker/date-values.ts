import { addDays, differenceInCalendarDays, isSameDay, isValid, lightFormat, set } from "date-fns";
import { SMALL_HOURS } from "../values/small-hours";

export type DatePickerValue = string | Date | number | null | undefined;
export type DateRange = [start: Date | null, end: Date | null];

const DAY = /^\d{4}-\d\d-\d\d$/;
const TIME = /^\d\d:\d\d$/;
const ZONELESS = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d(:\d\d(\.\d+)?)?$/;

export const isDayText = (value: DatePickerValue): boolean => typeof value === "string" && DAY.test(value);
/** A time of any day, "10:00". */
export const isTimeText = (value: DatePickerValue): boolean => typeof value === "string" && TIME.test(value);
export const asDayText = (date: Date): string => lightFormat(date, "yyyy-MM-dd");
export const asMomentText = (date: Date): string => lightFormat(date, "yyyy-MM-dd'T'HH:mm:ss");

const twoDigits = (number: number): string => String(number).padStart(2, "0");

/** Minutes of the day as "18:30". */
export const asClockText = (minutes: number): string =>
  `${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)}`;

/** What a text says in the form "2024-05-01T18:30", whatever zone it names; a text of another kind as it is. */
function asClock(text: string): string {
  if (DAY.test(text)) return `${text}T00:00`;
  if (ZONELESS.test(text)) return text.replace(" ", "T");
  const moment = new Date(text);
  const namesZone = /^\d{4}-/.test(text) && isValid(moment);
  return namesZone ? moment.toISOString().slice(0, -1) : text;
}

/** A picker's value as a date. Text keeps its clock time whatever the computer's zone; a number is in milliseconds. */
export function parseDateValue(value: DatePickerValue): Date | null {
  if (!value) return null;
  const date = new Date(typeof value === "string" ? asClock(value.trim()) : value);
  return isValid(date) ? date : null;
}

export const minutesOfDay = (date: Date): number => date.getHours() * 60 + date.getMinutes();

/** The minutes of the day that a value names. Its date lacks those that the viewer's own clock skips in spring. */
export function minutesNamed(value: DatePickerValue): number | null {
  if (isTimeText(value)) return minutesNamed(`2000-01-01T${String(value)}`);
  const date = parseDateValue(value);
  const [, hours, minutes] = (typeof value === "string" && /T(\d\d):(\d\d)/.exec(asClock(value.trim()))) || [];
  return date && hours ? Number(hours) * 60 + Number(minutes) : date && minutesOfDay(date);
}

export const LAST_MINUTE = 24 * 60 - 1;

/** Until its time is picked, a day has midnight, or the last minute where something ends. */
export const timePicked = (minutes: number | null): number | null => (minutes === LAST_MINUTE ? null : minutes || null);

export const atMinutes = (day: Date, minutes: number): Date =>
  set(day, { hours: Math.floor(minutes / 60), minutes: minutes % 60, seconds: 0, milliseconds: 0 });

const NOON = 12 * 60;
const EVENING = 18 * 60;
const LATE = 22 * 60;

/** On a night, 01:15 is on the day after its start, and 23:30 before its end's. A morning has its early hours before it. */
function onNight(minutes: number, night: Date): Date {
  const nightTime = minutesOfDay(night);
  if (minutes < SMALL_HOURS && nightTime >= NOON) return addDays(night, 1);
  return minutes >= LATE && nightTime > 0 && nightTime < SMALL_HOURS ? addDays(night, -1) : night;
}

/** From evening to the small hours is a day later, and back a day earlier. */
function acrossMidnight(minutes: number, was: Date): Date {
  const wasTime = minutesOfDay(was);
  if (minutes < SMALL_HOURS && wasTime >= EVENING) return addDays(was, 1);
  return minutes >= EVENING && wasTime < SMALL_HOURS ? addDays(was, -1) : was;
}

/** What can't end after the whole does: on a night until four, 19:00 is on the day before. */
const beforeEnd = (minutes: number, wholeEnd: Date): Date =>
  minutesOfDay(wholeEnd) < NOON && minutes > minutesOfDay(wholeEnd) ? addDays(wholeEnd, -1) : wholeEnd;

/** What has happened by now, give or take an hour: at noon, 23:50 was yesterday. */
const beforeNow = (minutes: number, now: Date): Date => (minutes - minutesOfDay(now) > 60 ? addDays(now, -1) : now);

/** What is to come: at ten, 9:00 is tomorrow. */
const afterNow = (minutes: number, now: Date): Date => (minutes > minutesOfDay(now) ? now : addDays(now, 1));

/** An end stays near the one that it replaces, up to ten hours across midnight, and after its start. */
function afterStart(minutes: number, start: Date, was: Date | null): Date {
  const later = was ? minutes - minutesOfDay(was) : 0;
  const day = addDays(was ?? start, later > 14 * 60 ? -1 : later < -14 * 60 ? 1 : 0);
  const startTime = minutesOfDay(start);
  const isNextMorning = minutes < (startTime >= NOON ? NOON : startTime >= SMALL_HOURS ? SMALL_HOURS : 0);
  return isNextMorning && atMinutes(day, minutes) <= start ? addDays(day, 1) : day;
}

const DAY_OF = { wholeEnd: beforeEnd, past: beforeNow, future: afterNow, start: onNight, night: onNight };

export interface DayClues {
  /** What the time replaces. */
  was: Date | null;
  /** Whether its day was chosen just now, and still lacks its time or has one. */
  chosen?: "untimed" | "timed" | false;
  /** Where midnight may only be the beginning of a day: anywhere, or on other days than that night's. */
  vagueMidnight?: "anywhere" | "elsewhere" | false;
  /** What `kind` says, which is now for the past and the future, or else something on the same night. */
  by: Date | null;
  kind?: "start" | "wholeEnd" | "past" | "future" | false;
}

/** The day of a time that comes without one, or null where nothing tells it. Every date field goes by this. */
export function dayOfTime(minutes: number, { was, chosen, vagueMidnight, by, kind }: DayClues): Date | null {
  if (was && chosen === "untimed") return was;
  if (by && kind === "start") return afterStart(minutes, by, was);
  const dayOf = DAY_OF[kind || "night"];
  const wasMidnight = !!was && minutesOfDay(was) === 0;
  // Only what was on that night moves within it.
  const isOnNight = (night: Date) => !was || isSameDay(was, dayOf(minutesOfDay(was), night));
  const isSure = kind === "future" ? !chosen : !wasMidnight || vagueMidnight !== "anywhere" || minutes >= LATE;
  if (by && isSure && isOnNight(by)) return dayOf(minutes, by);
  if (!was || (vagueMidnight && (wasMidnight || !minutes))) return was;
  const day = acrossMidnight(minutes, was);
  return chosen && day < was ? was : day;
}

export interface DateLimits {
  minDate?: Date | null;
  maxDate?: Date | null;
  /** Only the time of day counts. */
  minTime?: Date | null;
  maxTime?: Date | null;
  filterTime?: (moment: Date) => boolean;
}

export const isDayAllowed = (day: Date, { minDate, maxDate }: DateLimits): boolean =>
  !(minDate && differenceInCalendarDays(day, minDate) < 0) && !(maxDate && differenceInCalendarDays(day, maxDate) > 0);

export function nearestAllowedDay(day: Date, limits: DateLimits): Date {
  if (isDayAllowed(day, limits)) return day;
  return (limits.minDate && day < limits.minDate ? limits.minDate : limits.maxDate) ?? day;
}

export function isTimeAllowed(moment: Date, { minTime, maxTime, filterTime }: DateLimits): boolean {
  const minutes = minutesOfDay(moment);
  if ((minTime && minutes < minutesOfDay(minTime)) || (maxTime && minutes > minutesOfDay(maxTime))) return false;
  return filterTime?.(moment) ?? true;
}

/** The times that a list offers, in minutes of the day. */
export const TIME_STEPS: readonly number[] = Array.from({ length: 96 }, (_, index) => index * 15);

/** The wanted time of the day, or the nearest one that the limits leave. */
export function nearestAllowedTime(day: Date, wanted: number, limits: DateLimits): number {
  const earliest = limits.minTime ? minutesOfDay(limits.minTime) : 0;
  const latest = limits.maxTime ? minutesOfDay(limits.maxTime) : Infinity;
  const minutes = Math.max(earliest, Math.min(latest, wanted));
  const later = TIME_STEPS.filter((step) => step > minutes);
  return [minutes, ...later].find((step) => isTimeAllowed(atMinutes(day, step), limits)) ?? minutes;
}

/** The years that the calendar offers, newest first. */
export function offeredYears({ minDate, maxDate }: DateLimits, now = new Date()): number[] {
  const latest = maxDate?.getFullYear() ?? now.getFullYear() + 10;
  const earliest = minDate?.getFullYear() ?? 1900;
  return Array.from({ length: latest - earliest + 1 }, (_, index) => latest - index);
}
