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

/** A booking's times, from when it starts until the clocks next show its end. */
export function datedWindow(startsAt: string, until: string) {
  const date = startsAt.slice(0, 10);
  const endDate = until > startsAt.slice(11, 16) ? date : shiftClock(date, { days: 1 });
  return { startsAt, endsAt: `${endDate} ${until}:00` };
}
