/*
 * Shows a collective's membership events as a timeline inside a card. The entries come from
 * `historyQuery`, and `historySentence` turns each one into a line of text with the same
 * translator that labels the card.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { historyQuery, historySentence } from "./collective";

export function CollectiveMemberHistory({ collectiveId, enabled = true }: { collectiveId: string; enabled?: boolean }) {
  const { t } = useTranslation("collectives");
  const format = useFormat();
  // While `enabled` is false nothing is fetched. A `staleTime` of 0 makes cached entries stale at
  // once, so opening the history again asks the server for events such as a role change made a
  // moment ago.
  const history = useQuery({ ...historyQuery(collectiveId), enabled, staleTime: 0 });
  return (
    <Card title={t("history.title")} subtitle={t("history.subtitle")}>
      <LoadState of={history} empty={<EmptyState title={t("history.title")} description={t("history.empty")} />}>
        {(entries) => (
          <Timeline ariaLabel={t("history.title")}>
            {entries.map((entry) => (
              <TimelineItem
                key={entry.id}
                spacing="compact"
                title={historySentence(entry, t)}
                timestamp={format.moment(entry.createdAt, { fallback: entry.createdAt })}
              />
            ))}
          </Timeline>
        )}
      </LoadState>
    </Card>
  );
}
