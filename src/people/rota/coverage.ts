// How well each hour of a day is staffed, and what shifts a forecast of the hours makes.
import { shiftClock } from "@/kernel/format/wall-clock";
import { compareNames } from "@/kit/values/compare-names";
import { groupBy } from "@/kit/values/group-by";
import type { RotaShift } from "../shifts";

interface HourCover {
  needed: number;
  filled: number;
}

export interface CoverageDay {
  /** By the hour of the day: the first is 00:00 to 01:00. Those of its night go on from 24. */
  departments: { department: string | null; hours: HourCover[] }[];
}

/** Until noon of the next day. */
const HOURS = Array.from({ length: 36 }, (_, hour) => hour);

const startDayOf = ({ startsAt }: RotaShift) => startsAt.slice(0, 10);

/** Those that staff a day: its own, and one of the evening before that goes on into it. */
export function shiftsStaffing(shifts: readonly RotaShift[], day: string, dayOf = startDayOf): RotaShift[] {
  const tomorrow = shiftClock(day, { days: 1 });
  return shifts.filter(
    (shift) =>
      shift.status !== "cancelled" &&
      (dayOf(shift) === day || (shift.startsAt < tomorrow && shift.endsAt > `${day} 00:00:00`)),
  );
}

/** On a day's own hours, where a shift of the evening before counts too, and in its night, where only its own shifts do. */
export function coverageOf(shifts: readonly RotaShift[], day: string, dayOf = startDayOf): CoverageDay {
  const ofDay = shiftsStaffing(shifts, day, dayOf);
  const own = new Set(ofDay.filter((shift) => dayOf(shift) === day));
  const teams = groupBy(ofDay, ({ department }) => department ?? "");
  return {
    departments: teams
      .toSorted(([one], [other]) => compareNames(one, other))
      .map(([department, ofTeam]) => ({
        department: department || null,
        hours: HOURS.map((hour) => {
          const [from, until] = [hour, hour + 1].map((each) => shiftClock(`${day} 00:00:00`, { minutes: each * 60 }));
          const on = ofTeam.filter(
            (shift) => shift.startsAt < until! && shift.endsAt > from! && (hour < 24 || own.has(shift)),
          );
          return {
            needed: on.reduce((sum, { headcountNeeded }) => sum + headcountNeeded, 0),
            // Whoever is too many on one shift fills no other.
            filled: on.reduce((sum, { filled, headcountNeeded }) => sum + Math.min(filled, headcountNeeded), 0),
          };
        }),
      })),
  };
}

/** From the first hour in which anybody is needed to the last. */
export function hoursShown({ departments }: CoverageDay): number[] {
  const needed = HOURS.flatMap((hour) => (departments.some(({ hours }) => hours[hour]?.needed) ? [hour] : []));
  const [first = 0] = needed;
  return needed.length ? HOURS.slice(first, needed.at(-1)! + 1) : [];
}

/** Where the day itself begins among the hours shown: before it, only the night before still goes on. */
export function morningOf(coverage: CoverageDay): number {
  const isNeeded = (hour: number) => coverage.departments.some(({ hours }) => hours[hour]?.needed);
  const quiet = HOURS.findIndex((hour) => !isNeeded(hour));
  return quiet > 0
    ? Math.max(
        0,
        HOURS.findIndex((hour) => hour > quiet && isNeeded(hour)),
      )
    : 0;
}

export type CoverState = "none" | "empty" | "short" | "covered";

export function coverStateOf({ needed, filled }: HourCover): CoverState {
  if (!needed) return "none";
  if (filled >= needed) return "covered";
  return filled ? "short" : "empty";
}

interface StaffingForecast {
  /** On the event's own clock: "2026-06-15 18:00:00". */
  hours: { hour: string }[];
  /** How many people each team needs, hour by hour. */
  departments: { key: string; hours: number[] }[];
}

/** Each stretch of one number becomes a shift, and a long one several, back to back. */
export function forecastToShifts(
  { hours, departments }: StaffingForecast,
  departmentLabel: (key: string) => string,
  longest = 6,
): Pick<RotaShift, "department" | "startsAt" | "endsAt" | "headcountNeeded">[] {
  return departments.flatMap(({ key, hours: counts }) => {
    const starts = counts.flatMap((_, at) => (at === 0 || counts[at] !== counts[at - 1] ? [at] : []));
    return starts.flatMap((start, run) => {
      const end = starts[run + 1] ?? counts.length;
      const headcountNeeded = counts[start]!;
      const pieces = Array.from({ length: Math.ceil((end - start) / longest) }, (_, piece) => start + piece * longest);
      return pieces.flatMap((from) => {
        const startsAt = hours[from]?.hour;
        const last = hours[Math.min(from + longest, end) - 1]?.hour;
        if (!headcountNeeded || !startsAt || !last) return [];
        return {
          department: departmentLabel(key),
          startsAt,
          endsAt: shiftClock(last, { minutes: 60 }),
          headcountNeeded,
        };
      });
    });
  });
}

type SuggestedShift = ReturnType<typeof forecastToShifts>[number];

/** What the rota lacks of the suggested shifts: they may be on it already, from an earlier look or a colleague's. */
export const stillLacking = (suggested: SuggestedShift[], rota: readonly RotaShift[]): SuggestedShift[] =>
  suggested.flatMap((shift) => {
    const same = rota.filter(
      ({ status, department, startsAt, endsAt }) =>
        status !== "cancelled" &&
        department === shift.department &&
        startsAt === shift.startsAt &&
        endsAt === shift.endsAt,
    );
    const headcountNeeded = same.reduce((left, planned) => left - planned.headcountNeeded, shift.headcountNeeded);
    return headcountNeeded > 0 ? { ...shift, headcountNeeded } : [];
  });
