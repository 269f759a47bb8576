import type { Format } from "@/kernel/format/useFormat";
import { shiftClock } from "@/kernel/format/wall-clock";

type Time = string | null | undefined;

const OR_NOTHING = { fallback: "" };

/** The event's own days and times, shown as they are written wherever the viewer is. */
export function shiftTimes(format: Format) {
  const dayLabel = (time: Time) => format.shortDay(time, OR_NOTHING);
  const timeLabel = (time: Time) => format.clock(time, OR_NOTHING);
  /** With its day where the shift is a day long or longer. */
  const endLabel = ({ startsAt, endsAt }: { startsAt: Time; endsAt: Time }) =>
    startsAt && endsAt && endsAt >= shiftClock(startsAt, { days: 1 })
      ? format.shortVenueTime(endsAt, OR_NOTHING)
      : timeLabel(endsAt);
  const timesLabel = (times: { startsAt: Time; endsAt: Time }) => `${timeLabel(times.startsAt)}–${endLabel(times)}`;
  return {
    dayLabel,
    timeLabel,
    timesLabel,
    /** "Sat 12 Jun, 18:00–02:00" */
    when: (times: { startsAt: Time; endsAt: Time }) =>
      `${format.shortVenueTime(times.startsAt, OR_NOTHING)}–${endLabel(times)}`,
  };
}

/** By which people say whether they come. */
export const timesOf = (shift?: { startsAt: Time; endsAt: Time }) => shift && [shift.startsAt, shift.endsAt];
