import type { Format } from "@/kernel/format/useFormat";

type Time = string | null | undefined;

const DAY = { weekday: "short", day: "numeric", month: "short", fallback: "" } as const;
const CLOCK = { hour: "2-digit", minute: "2-digit", fallback: "" } as const;

/** The event's own days and times, shown as they are written wherever the viewer is. */
export function shiftTimes(format: Format) {
  const dayLabel = (time: Time) => format.venueDay(time, DAY);
  const timeLabel = (time: Time) => format.venueTime(time, CLOCK);
  const timesLabel = ({ startsAt, endsAt }: { startsAt: Time; endsAt: Time }) =>
    `${timeLabel(startsAt)}–${timeLabel(endsAt)}`;
  return {
    dayLabel,
    timeLabel,
    timesLabel,
    /** "Sat 12 Jun, 18:00–02:00" */
    when: ({ startsAt, endsAt }: { startsAt: Time; endsAt: Time }) =>
      `${format.venueTime(startsAt, { ...DAY, ...CLOCK })}–${timeLabel(endsAt)}`,
  };
}
