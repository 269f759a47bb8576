/*
 * Compares the activity it is given with the entries of the visit query, by id, and lists the
 * remainder with relative times.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Card } from "@/kit/layout/Card";
import { Entry, RecentList } from "./RecentList";
import { todayRelativeTime } from "./relative-time";
import { visitQuery, type TodayOverview } from "./today";

interface ActivityCardProps extends Pick<TodayOverview, "activity"> {
  eventId: string;
}

/** The latest that the team and Orin have done, without what `SinceLastVisitCard` already tells. */
export function ActivityCard({ eventId, activity }: ActivityCardProps) {
  const { t, i18n } = useTranslation("eventOps", { keyPrefix: "activity" });
  const visit = useQuery(visitQuery(eventId));
  const told = new Set(visit.data?.entries.map(({ id }) => id));
  const rest = activity.filter(({ id }) => !told.has(id));
  // Waiting for the visit avoids showing entries that would vanish a moment later. If three
  // entries are all told elsewhere, the card goes; if there were none to begin with, it stays with
  // its empty text. Should the visit query fail, `told` is empty and everything is listed.
  if (visit.isPending || (activity.length && !rest.length)) return null;
  return (
    <Card icon="notes" title={t("title")} data-walkthrough="em-today-activity">
      {rest.length ? (
        <RecentList items={rest}>
          {({ message, createdAt }) => <Entry note={todayRelativeTime(createdAt, i18n.language)}>{message}</Entry>}
        </RecentList>
      ) : (
        <p className="tw:text-ink-soft">{t("empty")}</p>
      )}
    </Card>
  );
}
