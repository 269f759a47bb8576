/*
 * Names a moment's day by comparing day texts, not elapsed hours: 23:50 is "Yesterday" twenty
 * minutes later.
 */
import { subDays } from "date-fns";
import { useTranslation } from "react-i18next";
import { readDate, toDayText } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";

/** The viewer's day of a moment, as "Today", "Yesterday" or its date. */
export function useDayLabel() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const format = useFormat();
  return (moment?: string | null): string => {
    const date = readDate(moment, "UTC");
    // Text that can't be read as a date is shown as it came, and an absent one as a dash.
    if (!date) return moment || "—";
    const now = new Date();
    if (toDayText(date) === toDayText(now)) return t("today");
    return toDayText(date) === toDayText(subDays(now, 1)) ? t("yesterday") : format.day(moment);
  };
}
