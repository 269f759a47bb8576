import { useMemo } from "react";
import { useFormat } from "@/kernel/format/useFormat";
import type { TimeSlotRecord } from "../programming-items";
import { hubFormatOf } from "../useHubFormat";

/** Times of day as the schedule writes them. */
export function useScheduleFormat() {
  const format = useFormat();
  return useMemo(() => {
    const { time, day, longDay } = hubFormatOf(format);
    const timeText = (clock: string) => time(clock && `2000-01-01T${clock}`);
    return {
      timeText,
      /** "21:30 – 23:00" */
      rangeText: ({ startTime, endTime }: Pick<TimeSlotRecord, "startTime" | "endTime">) =>
        [startTime, endTime].filter(Boolean).map(timeText).join(" – "),
      /** "Sat, 12 Jun" */
      dayText: day,
      longDayText: longDay,
      dayOnlyText: (date: string) => format.venueDay(date),
      weekdayText: (date: string) => format.venueDay(date, { weekday: "long" }),
    };
  }, [format]);
}
