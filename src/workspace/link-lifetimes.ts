import { shiftClock } from "@/kernel/format/wall-clock";

/** How many days a link can work: also one that is sent months before an event. */
export const LIFETIMES = [1, 3, 7, 14, 30, 60, 90, 180, 270, 365];

/** A week by default, or longer where the link would otherwise end before the day that it is for. */
export const lifetimeThrough = (day: string, today: string, usual = 7): number =>
  LIFETIMES.find((days) => days >= usual && shiftClock(today, { days }) > day) ?? LIFETIMES.at(-1)!;
