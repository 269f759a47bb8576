import { useTranslation } from "react-i18next";
import { readDate, toDayText } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";

const DAY_MS = 24 * 60 * 60 * 1000;

/** The viewer's day of a moment, as "Today", "Yesterday" or its date. */
export function useDayLabel() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const format = useFormat();
  return (moment?: string | null): string => {
    const date = readDate(moment, "UTC");
    if (!date) return moment || "—";
    const now = Date.now();
    if (toDayText(date) === toDayText(new Date(now))) return t("today");
    return toDayText(date) === toDayText(new Date(now - DAY_MS)) ? t("yesterday") : format.day(moment);
  };
}
