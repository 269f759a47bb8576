import { differenceInCalendarDays, isValid, lightFormat, set } from "date-fns";

export type DatePickerValue = string | Date | number | null | undefined;
export type DateRange = [start: Date | null, end: Date | null];

const DAY = /^\d{4}-\d\d-\d\d$/;
const ZONELESS = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d(:\d\d(\.\d+)?)?$/;

export const isDayText = (value: DatePickerValue): boolean => typeof value === "string" && DAY.test(value);
export const asDayText = (date: Date): string => lightFormat(date, "yyyy-MM-dd");
export const asMomentText = (date: Date): string => lightFormat(date, "yyyy-MM-dd'T'HH:mm:ss");

function readText(text: string): Date {
  if (DAY.test(text)) return new Date(`${text}T00:00`);
  if (ZONELESS.test(text)) return new Date(text.replace(" ", "T"));
  const moment = new Date(text);
  const namesZone = /^\d{4}-/.test(text) && isValid(moment);
  return namesZone ? new Date(moment.toISOString().slice(0, -1)) : moment;
}

/** A picker's value as a date. Text keeps its clock time whatever the computer's zone; a number is in milliseconds. */
export function parseDateValue(value: DatePickerValue): Date | null {
  if (!value) return null;
  const date = typeof value === "string" ? readText(value.trim()) : new Date(value);
  return isValid(date) ? date : null;
}

export const minutesOfDay = (date: Date): number => date.getHours() * 60 + date.getMinutes();

export const atMinutes = (day: Date, minutes: number): Date =>
  set(day, { hours: Math.floor(minutes / 60), minutes: minutes % 60, seconds: 0, milliseconds: 0 });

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

/** The day at the wanted time, or at the nearest one that the limits leave. */
export function withAllowedTime(day: Date, wanted: number, limits: DateLimits): Date {
  const earliest = limits.minTime ? minutesOfDay(limits.minTime) : 0;
  const latest = limits.maxTime ? minutesOfDay(limits.maxTime) : Infinity;
  const minutes = Math.max(earliest, Math.min(latest, wanted));
  const moments = [minutes, ...TIME_STEPS.filter((step) => step > minutes)].map((step) => atMinutes(day, step));
  return moments.find((moment) => isTimeAllowed(moment, limits)) ?? atMinutes(day, minutes);
}

/** The years that the calendar offers, newest first. */
export function offeredYears({ minDate, maxDate }: DateLimits, now = new Date()): number[] {
  const latest = maxDate?.getFullYear() ?? now.getFullYear() + 10;
  const earliest = minDate?.getFullYear() ?? 1900;
  return Array.from({ length: latest - earliest + 1 }, (_, index) => latest - index);
}
