import type { Format } from "@/kernel/format/useFormat";
import { shiftClock } from "@/kernel/format/wall-clock";

type Time = string | null | undefined;

const DAY = { weekday: "short", day: "numeric", month: "short", fallback: "" } as const;
const CLOCK = { hour: "2-digit", minute: "2-digit", fallback: "" } as const;

/** The event's own days and times, shown as they are written wherever the viewer is. */
export function shiftTimes(format: Format) {
  const dayLabel = (time: Time) => format.venueDay(time, DAY);
  const timeLabel = (time: Time) => format.venueTime(time, CLOCK);
  /** With its day where the shift is a day long or longer. */
  const endLabel = ({ startsAt, endsAt }: { startsAt: Time; endsAt: Time }) =>
    startsAt && endsAt && endsAt >= shiftClock(startsAt, { days: 1 })
      ? format.venueTime(endsAt, { ...DAY, ...CLOCK })
      : timeLabel(endsAt);
  const timesLabel = (times: { startsAt: Time; endsAt: Time }) => `${timeLabel(times.startsAt)}–${endLabel(times)}`;
  return {
    dayLabel,
    timeLabel,
    timesLabel,
    /** "Sat 12 Jun, 18:00–02:00" */
    when: (times: { startsAt: Time; endsAt: Time }) =>
      `${format.venueTime(times.startsAt, { ...DAY, ...CLOCK })}–${endLabel(times)}`,
  };
}
