/** How long a meeting can be, in minutes. */
export const MEETING_LENGTHS = [10, 15, 20, 30, 45, 60];

/** A row of meeting times, as the clocks at the event show them: "2027-06-12", "10:00" and "12:00". */
export interface TimesBlock {
  day: string;
  from: string;
  to: string;
  minutes: number;
}

const minutesOf = (clock: string): number => {
  const [hours = NaN, minutes = NaN] = clock.split(":").map(Number);
  return hours * 60 + minutes;
};

/** How many whole meetings fit into a block. */
export const countTimes = ({ from, to, minutes }: Omit<TimesBlock, "day">): number =>
  Math.max(0, Math.floor((minutesOf(to) - minutesOf(from)) / minutes)) || 0;
