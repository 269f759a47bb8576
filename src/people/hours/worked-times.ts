import { shiftClock } from "@/kernel/format/wall-clock";
import type { HoursLine } from "../hours-lines";

interface Clocks {
  /** "22:05" */
  checkedIn: string;
  checkedOut: string;
}

const onDay = (clock: string, time: string) => `${clock.slice(0, 10)} ${time}:00`;
const distance = (one: string, other: string) => Math.abs(Date.parse(`${one}Z`) - Date.parse(`${other}Z`));

/** When somebody came and went, by two clock times: they came on the day that is nearest to the shift, and left after. */
export function workedTimes({ checkedIn, checkedOut }: Clocks, { startsAt }: Pick<HoursLine, "startsAt">) {
  const sameDay = onDay(startsAt, checkedIn);
  const [checkedInAt = sameDay] = [-1, 0, 1]
    .map((days) => shiftClock(sameDay, { days }))
    .toSorted((one, other) => distance(one, startsAt) - distance(other, startsAt));
  const left = onDay(checkedInAt, checkedOut);
  return { checkedInAt, checkedOutAt: left >= checkedInAt ? left : shiftClock(left, { days: 1 }) };
}
