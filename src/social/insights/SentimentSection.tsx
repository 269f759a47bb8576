/*
 * Shows the sentiment of a brand's fans over a number of days, and below it the open alerts. One
 * query feeds both halves: SentimentSection loads the overview, Feelings draws the split, the
 * average and the score by day, and Alerts lists what is open. Marking an alert writes its new
 * status and refreshes what lies under the brand's sentiment path, so the list follows the server
 * and isn't edited here.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { SingleSeriesChart } from "@/kit/charts/SingleSeriesChart";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { sentimentPath, SentimentService, type SentimentAlert, type SentimentOverview } from "./sentiment-records";
import { SentimentSplit } from "./SentimentSplit";

interface SentimentSectionProps {
  brandId: string;
  /** Null for all accounts together. */
  accountId: number | null;
  /**
   * Goes into the query together with the brand and the account, so the totals and the series are
   * for this span.
   */
  days: number;
}

/** So few say nothing of how fans feel. */
const FEWEST_SCORED = 5;

/** How fans feel, and the moments that need somebody. */
export function SentimentSection({ brandId, accountId, days }: SentimentSectionProps) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "sentiment" });
  const overview = useQuery(SentimentService.overview(brandId, accountId, days));
  // Is 0 until the overview is there, which also keeps the subtitle away while loading. With 4
  // scored the card says that it is still collecting; with 5 it shows the figures and the note.
  // Alerts don't wait for this threshold.
  const scored = overview.data?.totals.scored ?? 0;
  return (
    <Card title={t("title")} subtitle={scored >= FEWEST_SCORED && t("note", { count: scored })}>
      <LoadState of={overview}>
        {(feelings) => (
          <div className="tw:flex tw:flex-col tw:gap-5">
            {scored < FEWEST_SCORED ? (
              <EmptyState iconName="chat-bubble" description={t("collecting")} />
            ) : (
              <Feelings overview={feelings} />
            )}
            {feelings.openAlerts.length > 0 && <Alerts brandId={brandId} alerts={feelings.openAlerts} />}
          </div>
        )}
      </LoadState>
    </Card>
  );
}

/**
 * The average is tested against null and not for truth, because 0 is a real score and has to be
 * shown.
 */
function Feelings({ overview: { totals, averageScore, series } }: { overview: SentimentOverview }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "sentiment" });
  const format = useFormat();
  // Days without a score are left out and not drawn as 0, which would read as a real, neutral
  // result. Scores of 0.4, null and -0.2 give two points and a chart; 0.4 and null give a single
  // point, and then no chart is drawn.
  const points = series.flatMap(({ date, averageScore: value }) => (value === null ? [] : { date, value }));
  return (
    <>
      <SentimentSplit counts={totals} />
      {averageScore !== null && (
        <p>{t("averageScore", { score: format.number(averageScore, { signDisplay: "negative" }) })}</p>
      )}
      {points.length > 1 && (
        <SingleSeriesChart height={160} name={t("scoreByDay")} points={points} formatValue={format.number} />
      )}
    </>
  );
}

/**
 * Keyed by the severity type, so a severity added there fails to compile until it has a variant
 * here.
 */
const SEVERITIES: Record<SentimentAlert["severity"], BadgeVariant> = {
  critical: "danger",
  warning: "pending",
  info: "success",
};

function Alerts({ brandId, alerts }: { brandId: string; alerts: SentimentAlert[] }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "sentiment" });
  const format = useFormat();
  // One write serves the buttons of all the rows. Its pendingInput tells which alert and which
  // status are under way.
  const setStatus = useWrite({
    write: ({ id, status }: Pick<SentimentAlert, "id" | "status">, attempt) =>
      SentimentService.setAlertStatus(brandId, id, status, attempt),
    refreshes: { path: sentimentPath(brandId) },
    failure: t("alertFailed"),
  });
  return (
    <section className="tw:flex tw:flex-col tw:gap-1">
      <SectionTitle level={3} title={t("alertsHeading", { count: alerts.length })} />
      <RecordList>
        {alerts.map(({ id, alertType, severity, status, mediaId, accountId, windowEnd }) => {
          // Also goes into the buttons' accessible names, since "resolve" alone would sound the
          // same in row after row.
          const words = t(`alertTypes.${alertType}`);
          // Makes a button that moves this alert to the next status. Both id and status are
          // compared with the pending input: while alert 7 is being resolved, its resolve button
          // shows loading, but neither its acknowledge button nor the buttons of alert 8 do.
          const mark = (next: SentimentAlert["status"], label: string) => (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              aria-label={labelled(label, words)}
              isLoading={setStatus.pendingInput?.id === id && setStatus.pendingInput.status === next}
              onClick={() => setStatus.start({ id, status: next })}
            >
              {label}
            </Button>
          );
          // The link uses the alert's own account, because the section may be showing all accounts
          // together and then has no id to give. An alert without a post gets no link.
          // Acknowledging is offered while the alert is open, resolving whatever its status.
          return (
            <RecordRow
              key={id}
              title={words}
              notes={[
                format.relative(windowEnd, ""),
                !!mediaId && (
                  <Link
                    to={`/brand/${brandId}/social/posts?account_id=${accountId}&media_id=${mediaId}`}
                    className="tw:link"
                  >
                    {t("viewPost")}
                  </Link>
                ),
              ]}
            >
              <Badge size="small" variant={SEVERITIES[severity]} text={t(`severity.${severity}`)} />
              {status === "open" && mark("acknowledged", t("acknowledge"))}
              {mark("resolved", t("resolve"))}
            </RecordRow>
          );
        })}
      </RecordList>
    </section>
  );
}
