/*
 * Lists what has changed since the user's last visit, with who did it and how long ago. One query
 * brings the moment of that visit, the entries and whether there are more of them. The card
 * decides for itself whether to appear, so it can be placed without a condition.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { Entry, RecentList } from "./RecentList";
import { todayRelativeTime } from "./relative-time";
import { visitQuery } from "./today";

/** What others have changed since the user was last here; nothing on a first visit. */
export function SinceLastVisitCard({ eventId }: { eventId: string }) {
  const { t, i18n } = useTranslation("eventOps", { keyPrefix: "since" });
  const visit = useQuery(visitQuery(eventId));
  // A moment that can't be put into words becomes an empty text, which the note below filters out
  // together with its separator.
  const when = (moment: string) => todayRelativeTime(moment, i18n.language) ?? "";
  const since = visit.data?.since;
  // Only a loaded answer without a last visit removes the card. While loading or after a failure
  // there is no data, and the card must stay for LoadState to show that.
  if (visit.data && !since) return null;
  return (
    <Card
      icon="refresh"
      title={t("title")}
      subtitle={since && t("subtitle", { when: when(since) })}
      data-walkthrough="em-today-since"
    >
      <LoadState
        of={visit}
        failedTitle={t("error")}
        isEmpty={({ entries }) => !entries.length}
        empty={<p className="tw:text-ink-soft">{t("empty")}</p>}
      >
        {({ entries, hasMore }) => (
          <>
            <RecentList items={entries}>
              {({ message, actorName, createdAt }) => (
                <Entry note={[actorName, when(createdAt)].filter(Boolean).join(" · ")}>{message}</Entry>
              )}
            </RecentList>
            {hasMore && <p className="tw:mt-3 tw:text-sm tw:text-ink-soft">{t("more")}</p>}
          </>
        )}
      </LoadState>
    </Card>
  );
}
