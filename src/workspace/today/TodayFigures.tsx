/*
 * Turns the day's overview into a strip of figures: sales, open decisions, late and upcoming
 * tasks, and hours saved. Sales and hours are left out where there is nothing to tell, while the
 * others stay even at zero.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { StatStrip } from "@/kit/display/StatStrip";
import { useWorkspace } from "../useWorkspace";
import type { TodayOverview } from "./today";

/** How sales go, and how much waits for people. */
export function TodayFigures({ overview }: { overview: TodayOverview }) {
  const { t } = useTranslation("eventOps", { keyPrefix: "metrics" });
  const format = useFormat();
  const { canManage } = useWorkspace();
  const { sales, proposals, tasks } = overview;
  const { total, high } = proposals.open;
  // Rounding comes before the test below, so 0.4 hours become 0 and the figure is left out, while
  // 0.5 become 1 and show. Missing hours count as 0.
  const hours = Math.round(overview.hoursSaved ?? 0);
  // The key is also the name of the label's translation, so choosing "undecided" over "decisions"
  // changes the wording and not the number.
  const count = (key: string, value: number, isPressing = false, footer?: string) => ({
    key,
    label: t(key),
    value: format.number(value),
    highlight: isPressing,
    footer,
  });
  // No sales at all drop the figure, but sales with 0 tickets show a 0, just without the
  // comparison of the two weeks. Open proposals are highlighted only if some are of high impact: 5
  // open with 2 high show 5, with the 2 in the footer.
  return (
    <StatStrip
      items={[
        ...(sales
          ? [
              count(
                "sold",
                sales.ticketsSold,
                false,
                sales.ticketsSold > 0
                  ? t("soldWeek", {
                      number: format.number(sales.sold_last_7_days),
                      previous: format.number(sales.sold_previous_7_days),
                    })
                  : undefined,
              ),
            ]
          : []),
        count(
          canManage ? "decisions" : "undecided",
          total,
          high > 0,
          high > 0 ? t("urgent", { number: format.number(high) }) : undefined,
        ),
        count("late", tasks.overdueCount, tasks.overdueCount > 0),
        count("dueSoon", tasks.dueSoonCount),
        ...(hours > 0
          ? [
              {
                key: "saved",
                label: t("saved"),
                value: <span className="tw:text-positive">{t("hours", { count: hours })}</span>,
              },
            ]
          : []),
      ]}
    />
  );
}
