import { minutesOf } from "@/artists/set-times";
import { shiftClock } from "@/kernel/format/wall-clock";

interface Set {
  startsAt: string;
  /** "" for one without an end, which counts as an hour long. */
  endsAt: string;
}

interface RoomWindow {
  /** "18:00"; both are empty for who has no set on the day. */
  from: string;
  until: string;
}

/** When an act needs a room: from two hours before its set until an hour after it. */
export function defaultWindow(set: Set | undefined, day: string): RoomWindow {
  if (!set?.startsAt.startsWith(day)) return { from: "", until: "" };
  const end = set.endsAt || shiftClock(set.startsAt, { minutes: 60 });
  return {
    from: shiftClock(set.startsAt, { minutes: -120 }).slice(11, 16),
    until: shiftClock(end, { minutes: 60 }).slice(11, 16),
  };
}

const HALF_A_DAY = 12 * 60;
const NIGHT = "05:00";

/**
 * The dates of a window: those next to the set, so that 23:00 is the evening before for who plays at one in the morning.
 * Without a set, what is before five belongs to the night of the day.
 */
export function datedWindow({ from, until }: RoomWindow, day: string, setStartsAt?: string) {
  let startDate = from < NIGHT ? shiftClock(day, { days: 1 }) : day;
  if (setStartsAt) {
    const ahead = minutesOf(from) - minutesOf(setStartsAt.slice(11, 16));
    const days = ahead > HALF_A_DAY ? -1 : ahead < -HALF_A_DAY ? 1 : 0;
    startDate = shiftClock(setStartsAt.slice(0, 10), { days });
  }
  const endDate = until > from ? startDate : shiftClock(startDate, { days: 1 });
  return { startsAt: `${startDate} ${from}:00`, endsAt: `${endDate} ${until}:00` };
}
