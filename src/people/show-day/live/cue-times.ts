import { shiftClock } from "@/kernel/format/wall-clock";
import { clockNumber } from "../../stage-now-next";

export const minutesBetween = (from: string, to: string): number =>
  Math.round((clockNumber(to) - clockNumber(from)) / 60_000);

const HALF_A_DAY = 12 * 60;

/** The moment next to `near` at which clocks show this time: "00:10" near 23:50 is on the next day. */
export function nearestTime(time: string, near: string): string {
  const sameDay = `${near.slice(0, 10)} ${time}:00`;
  const ahead = minutesBetween(near, sameDay);
  const days = ahead > HALF_A_DAY ? -1 : ahead < -HALF_A_DAY ? 1 : 0;
  return shiftClock(sameDay, { days });
}
