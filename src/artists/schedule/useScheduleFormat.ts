/*
 * Builds the text for clock times, days and time ranges from the shared hub formatter and the
 * venue's own formatter. The functions are made together in one memo, so they keep their identity
 * until the formatter or the translation changes.
 */
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { ProgrammingItemRecord, TimeSlotRecord } from "../programming-items";
import { hubFormatOf } from "../hubs/useHubFormat";

const DATE = { month: "short", day: "numeric" } as const;
const TIME = { hour: "numeric", minute: "2-digit" } as const;

/** Times of day as the schedule writes them. */
export function useScheduleFormat() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const format = useFormat();
  return useMemo(() => {
    const { time, day, longDay } = hubFormatOf(format);
    // A bare clock time has no date to parse, so a fixed one is put in front: "21:30" becomes
    // "2000-01-01T21:30". An empty clock is handed on as it is, without the date.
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
      /** "Sat, 12 Jun, 21:30 – 23:00" */
      formatItemTimeRange({ startAt, endAt }: Pick<ProgrammingItemRecord, "startAt" | "endAt">) {
        const start = format.venueTime(startAt, { weekday: "short", ...DATE, ...TIME });
        if (!endAt) return t("openEnded", { start });
        // Compares the dates as written in the first ten characters. From 2030-06-12 to 2030-06-13
        // the end gets its date too; within one date it gets its time alone.
        const isSameDay = startAt.slice(0, 10) === endAt.slice(0, 10);
        return `${start} – ${format.venueTime(endAt, isSameDay ? TIME : { ...DATE, ...TIME })}`;
      },
      weekdayText: (date: string) => format.venueDay(date, { weekday: "long" }),
    };
  }, [format, t]);
}
