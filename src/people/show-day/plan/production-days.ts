import { shiftClock } from "@/kernel/format/wall-clock";
import type { ShowDay } from "../show-days";

export const DAY_KINDS = ["build", "break", "show"] as const;
export type DayKind = (typeof DAY_KINDS)[number];

/** The day that is offered for a new one: after the last known day to take the site down, else before the first. */
export function defaultDay(kind: DayKind, days: readonly Pick<ShowDay, "date">[], today: string): string {
  const dates = days.map(({ date }) => date).toSorted();
  if (!dates.length) return today;
  return kind === "break" ? shiftClock(dates.at(-1)!, { days: 1 }) : shiftClock(dates[0]!, { days: -1 });
}
