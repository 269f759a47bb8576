/*
 * Shows the prizes that can be nudged, each with a button to write a nudge, above a table of the
 * nudges already sent. Every row asks for its own audience and latest nudge and boils them down to
 * one hold, which picks both the note and the button. What a refused send reports comes back from
 * the dialog into the row's state and feeds the same hold.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useStayingRows } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { prizeAnchors } from "@/kit/walkthrough/definitions/marketing";
import { sentences } from "@/kit/values/sentences";
import type { PrizeScope } from "../prize-scope";
import {
  lastNudgeQuery,
  nudgeAudienceQuery,
  nudgesQuery,
  overviewQuery,
  prizeNameOf,
  type Prize,
} from "../prize-service";
import { isNudgeable, nextAllowedAt, sentAt, stampLabel, type Stamp } from "./nudge-rules";
import { NudgeDialog } from "./NudgeDialog";

export function NudgesPanel({ scope }: { scope: PrizeScope }) {
  const { t } = useTranslation("prizes");
  // A prize gets a row if it has a metric and a target other than zero, and the metric isn't one
  // that supports ranks.
  const prizes = useStayingRows(
    useQuery({
      ...overviewQuery(scope),
      // The filter runs in select because it needs the metrics that arrive in the same overview.
      // The cached overview stays whole for its other readers.
      select: (overview) => overview.prizes.filter((prize) => isNudgeable(prize, overview.metrics)),
    }),
  );
  // Without a timezone this is falsy and the history card has no subtitle.
  const zone = scope.timezone && t("dialog.timeZone", { zone: scope.timezone });
  return (
    <>
      <Card title={t("nudges.title")} subtitle={t("nudges.subtitle")} data-walkthrough={prizeAnchors.nudges}>
        <LoadState
          of={prizes}
          failedTitle={t("error.prizesTitle")}
          empty={
            <EmptyState iconName="target" title={t("nudges.emptyTitle")} description={t("nudges.emptyDescription")} />
          }
        >
          {(rows) => (
            <RecordList>
              {rows.map((prize) => (
                <NudgeRow key={prize.id} scope={scope} prize={prize} />
              ))}
            </RecordList>
          )}
        </LoadState>
      </Card>
      <Card title={t("nudges.history.title")} subtitle={zone}>
        <NudgeHistory scope={scope} />
      </Card>
    </>
  );
}

/**
 * One prize with its hold. The dialog is mounted only while composing, so each opening starts from
 * an empty message.
 */
function NudgeRow({ scope, prize }: { scope: PrizeScope; prize: Prize }) {
  const { t } = useTranslation("prizes");
  const format = useFormat();
  const audience = useQuery(nudgeAudienceQuery(scope, prize.id));
  const latest = useQuery(lastNudgeQuery(scope, prize.id));
  // The time given by a refused send. It lives here and not in the dialog, which is gone once the
  // refusal is shown.
  const [refused, setRefused] = useState<Stamp>();
  // Kept apart from hold, so that a cooldown which begins while the dialog is open doesn't close
  // it. After a lost answer the user can still press send again there.
  const [isComposing, setComposing] = useState(false);
  // The latest nudge counts first: one sent on 1 March at 10:00 UTC holds the row until 8 March at
  // 10:00 UTC. The refused time steps in when that gives no future moment, for instance when the
  // latest nudge couldn't be loaded.
  const next = nextAllowedAt(latest.data?.[0], refused);
  const count = audience.data?.count ?? 0;
  const isLoading = audience.isPending || latest.isPending;
  // The first reason that applies wins. An audience error goes before loading so that the retry
  // button shows even while the latest nudge is pending, and a cooldown goes before an empty
  // audience. A failed request for the latest nudge is no hold: the row notes that it is unknown,
  // and a send that comes too soon is left to the server to refuse.
  const hold = (audience.isError && "error") || (isLoading && "loading") || (next && "cooldown") || (!count && "empty");

  return (
    <RecordRow
      title={prize.name}
      notes={sentences(
        count > 0 && t("nudges.close", { count }),
        hold
          ? t(`nudges.hold.${hold}`, { when: next && stampLabel(scope, next, format) })
          : latest.isError && t("nudges.lastUnknown"),
      )}
    >
      {hold === "error" ? (
        <Button variant="tertiary" isLoading={audience.isFetching} onClick={() => void audience.refetch()}>
          {t("actions.tryAgain")}
        </Button>
      ) : (
        <Button
          variant="tertiary"
          disabled={!!hold}
          aria-label={t("nudges.dialog.title", { name: prize.name })}
          onClick={() => setComposing(true)}
        >
          {t("nudges.compose")}
        </Button>
      )}
      {isComposing && (
        <NudgeDialog
          scope={scope}
          prize={prize}
          audience={audience.data}
          onTooSoon={setRefused}
          onClose={() => setComposing(false)}
        />
      )}
    </RecordRow>
  );
}

function NudgeHistory({ scope }: { scope: PrizeScope }) {
  const { t } = useTranslation("prizes", { keyPrefix: "nudges.history" });
  const format = useFormat();
  const history = usePagedList(nudgesQuery(scope), { prefix: "nudges_" });
  // The unfiltered prizes, since a past nudge may belong to a prize that no longer qualifies for a
  // row above.
  const prizes = useQuery(overviewQuery(scope)).data?.prizes;
  return (
    <LoadState
      of={history}
      isEmpty={() => history.isEmpty}
      empty={<EmptyState iconName="send" title={t("emptyTitle")} description={t("emptyDescription")} />}
    >
      {() => (
        <DataTable
          {...history.table}
          variant="embedded"
          aria-label={t("title")}
          columns={[
            {
              key: "prizeName",
              title: t("prize"),
              width: "minmax(140px, 2fr)",
              // Runs again once the overview has arrived, so a nudge without a prize name of its
              // own can gain one after the table is drawn.
              render: (nudge) => prizeNameOf(nudge, prizes),
            },
            {
              key: "createdAt",
              title: t("sent"),
              width: "minmax(160px, 2fr)",
              isMobileSummary: true,
              // At an event with a local time this is the event's clock; otherwise the UTC moment
              // is formatted.
              render: (nudge) => stampLabel(scope, sentAt(nudge), format),
            },
            { key: "sentBy", title: t("by"), render: ({ sentBy }) => sentBy.name || "—" },
            {
              key: "message",
              title: t("message"),
              width: "minmax(160px, 3fr)",
              render: ({ message }) => message || "—",
            },
            { key: "audienceCount", title: t("audience"), align: "right" },
            { key: "deliveredCount", title: t("delivered"), align: "right" },
          ]}
        />
      )}
    </LoadState>
  );
}
