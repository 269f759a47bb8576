import { useTranslation } from "react-i18next";
import { Card } from "@/kit/layout/Card";
import { Entry, RecentList } from "./RecentList";
import { todayRelativeTime } from "./relative-time";
import type { TodayOverview } from "./today";

/** The latest that the team and Orin have done. */
export function ActivityCard({ activity }: Pick<TodayOverview, "activity">) {
  const { t, i18n } = useTranslation("eventOps", { keyPrefix: "activity" });
  return (
    <Card icon="notes" title={t("title")} data-walkthrough="em-today-activity">
      {activity.length ? (
        <RecentList items={activity}>
          {({ message, createdAt }) => <Entry note={todayRelativeTime(createdAt, i18n.language)}>{message}</Entry>}
        </RecentList>
      ) : (
        <p className="tw:m-0 tw:text-ink-soft">{t("empty")}</p>
      )}
    </Card>
  );
}
