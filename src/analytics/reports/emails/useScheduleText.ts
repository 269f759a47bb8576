import { useTranslation } from "react-i18next";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import type { Schedule } from "./report-settings";

/** The first of January 2024 was a Monday. */
export const weekdayName = (format: Format, weekday: number): string =>
  format.day(`2024-01-0${weekday}`, { weekday: "long" });

/** Writes a schedule as "every Monday". */
export function useScheduleText() {
  const { t } = useTranslation("salesReportEmails");
  const format = useFormat();
  return ({ frequency, weekday }: Schedule): string =>
    t(`schedule.${frequency}`, { weekday: weekdayName(format, weekday) });
}
