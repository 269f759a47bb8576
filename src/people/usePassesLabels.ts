import { useSectionLabels } from "@/workspace/useSectionLabels";

/** The texts of the passes for people at work. */
export function usePassesLabels() {
  const labels = useSectionLabels("eventAccreditation");
  const { t, format } = labels;
  return {
    ...labels,
    dateTimeLabel: (moment: string | null | undefined) => format.moment(moment, { fallback: "" }),
    /** Days as they stand on a pass, which without any is good on every day. */
    daysLabel: (days: readonly string[]) =>
      days.length ? days.map((day) => dayLabel(format, day)).join(", ") : t("badges.everyDay"),
    mealsLabel: (perDay: number) => (perDay > 0 ? t("meals.perDay", { count: perDay }) : ""),
  };
}

const dayLabel = ({ venueDay }: ReturnType<typeof useSectionLabels>["format"], day: string) =>
  venueDay(day, { weekday: "short", day: "numeric", month: "short" });
