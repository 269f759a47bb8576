import { differenceInCalendarDays } from "date-fns";
import { readDate } from "@/kernel/format/dates";
import { shiftClock } from "@/kernel/format/wall-clock";
import { workDateOf, workDayOf, type ShowDay } from "../show-day/show-days";
import type { RotaShift } from "../shifts";

/** A shift as its form has it: one day and two clock times, the later of which may be on the next morning. */
export interface ShiftDraft {
  department: string;
  role: string;
  zone: string;
  stageId: string;
  skill: string;
  notes: string;
  minAge: number | null;
  organisationId: string;
  hourlyRateCents: number | null;
  hourlyRateCurrency: string;
  headcountNeeded: number | null;
  /** With its night: a shift from 02:00 on is on the day whose show is still on then. */
  day: string;
  from: string;
  until: string;
  isRepeated: boolean;
  /** The further days of a shift that is repeated. */
  otherDays: string[];
  savedDay: string;
  /** When the saved shift begins and ends. It may be longer than a day, which two clock times can't say. */
  startsAt: string;
  endsAt: string;
  version: number;
}

const FRESH = { headcountNeeded: 1, startsAt: "", endsAt: "", version: 0 };

export function draftOf(
  shift: Partial<RotaShift> = FRESH,
  day = "",
  currency = "",
  showDays: readonly ShowDay[] = [],
): ShiftDraft {
  const savedDay = shift.startsAt ? workDayOf(showDays, shift.startsAt) : "";
  return {
    department: shift.department ?? "",
    role: shift.role ?? "",
    zone: shift.zone ?? "",
    stageId: shift.stageId ?? "",
    skill: shift.skill ?? "",
    notes: shift.notes ?? "",
    minAge: shift.minAge ?? null,
    organisationId: shift.organisationId ?? "",
    hourlyRateCents: shift.hourlyRateCents ?? null,
    hourlyRateCurrency: shift.hourlyRateCurrency || currency,
    headcountNeeded: shift.headcountNeeded ?? 1,
    day: savedDay || day,
    from: shift.startsAt?.slice(11, 16) ?? "",
    until: shift.endsAt?.slice(11, 16) ?? "",
    isRepeated: false,
    otherDays: [],
    savedDay,
    startsAt: shift.startsAt ?? "",
    endsAt: shift.endsAt ?? "",
    version: shift.version ?? 0,
  };
}

const DAYS_AHEAD = 14;

/** On which further days a shift can be repeated. */
export const daysAfter = (day: string): string[] =>
  Array.from({ length: day ? DAYS_AHEAD : 0 }, (_, ahead) => shiftClock(day, { days: ahead + 1 }));

/** All days of a repeated shift. One that was chosen before the first day moved may not be after it any more. */
export const daysOf = ({ day, otherDays }: Pick<ShiftDraft, "day" | "otherDays">): string[] => [
  day,
  ...daysAfter(day).filter((other) => otherDays.includes(other)),
];

const FEW_HOURS = 6 * 3_600_000;

/** The date that clocks show when it begins, on its own day or on a further one. */
export function startDateOf(draft: ShiftDraft, showDays: readonly ShowDay[], day = draft.day): string {
  const { from, startsAt, savedDay } = draft;
  const date = workDateOf(showDays, day, from);
  if (!startsAt || day !== savedDay) return date;
  // Half an hour after 23:45 is on the next date.
  const at = (clock: string) => readDate(clock, "UTC")?.getTime() ?? NaN;
  const isNear = (each: string) => Math.abs(at(`${each} ${from}`) - at(startsAt)) < FEW_HOURS;
  return [0, 1, -1].map((days) => shiftClock(date, { days })).find(isNear) ?? date;
}

/** Neither clock time was touched. */
export const hasSavedTimes = ({ from, until, startsAt, endsAt }: ShiftDraft): boolean =>
  !!startsAt && startsAt.slice(11, 16) === from && endsAt.slice(11, 16) === until;

/** How many midnights it runs past. */
export function nightsOf(draft: ShiftDraft): number {
  const { from, until, startsAt, endsAt } = draft;
  if (hasSavedTimes(draft)) return differenceInCalendarDays(endsAt.slice(0, 10), startsAt.slice(0, 10));
  return until && until < from ? 1 : 0;
}

const orNull = (typed: string) => typed.trim() || null;

/** What every shift of the draft has, whatever its day. */
export const sharedFieldsOf = (draft: ShiftDraft) => ({
  department: orNull(draft.department),
  role: orNull(draft.role),
  zone: orNull(draft.zone),
  stageId: orNull(draft.stageId),
  skill: orNull(draft.skill),
  notes: orNull(draft.notes),
  minAge: draft.minAge,
  organisationId: orNull(draft.organisationId),
  hourlyRateCents: draft.hourlyRateCents,
  hourlyRateCurrency: draft.hourlyRateCents === null ? null : draft.hourlyRateCurrency,
  headcountNeeded: draft.headcountNeeded ?? 0,
});

export function shiftOf(draft: ShiftDraft, showDays: readonly ShowDay[] = []) {
  const date = startDateOf(draft, showDays);
  return {
    ...sharedFieldsOf(draft),
    startsAt: `${date} ${draft.from}:00`,
    endsAt: `${shiftClock(date, { days: nightsOf(draft) })} ${draft.until}:00`,
  };
}
