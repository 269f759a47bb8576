/*
 * Draws an event's sales funnel as a list of stages with a bar for each. The panel finds the
 * largest stage and passes it to every row, so all bars share one scale. A row whose figure is
 * missing explains why, and it can offer a button that moves the panel's period to the day its
 * data starts. That click goes through `period.showFrom` into the address, which changes the
 * query.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { eventTrafficCampaignsWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { usePreparingReportQuery } from "../../reports/usePreparingReportQuery";
import { shareOf } from "../groups";
import { funnelQuery, type FunnelStage } from "./traffic-service";
import { TrafficPeriodPicker, UpdatedAt, useTrafficPeriod } from "./TrafficPeriodPicker";
import { TrafficReportState } from "./TrafficReportState";

const { anchors } = eventTrafficCampaignsWalkthrough;
/**
 * Stages that have texts of their own. Any other key still gets a row, but with the general
 * `unknownStage` wording, so a new stage in the report doesn't end up as a raw translation key.
 */
const KNOWN_STAGES = ["visit", "cart", "checkout", "purchase"];

export function TrafficFunnelPanel({ eventId }: { eventId: string }) {
  const { t } = useTranslation("trafficCampaigns", { keyPrefix: "funnel" });
  // Has its own name in the address, so moving the funnel's period, also through a stage's button,
  // leaves the period of the other tabs alone.
  const period = useTrafficPeriod("funnelPeriod");
  const funnel = usePreparingReportQuery({ ...funnelQuery(eventId, period.days), tenant: eventId });

  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <TrafficPeriodPicker {...period.picker} walkthroughId={anchors.funnelPeriod} />
        <UpdatedAt moment={funnel.data?.computedAt} />
      </div>
      <TrafficReportState of={funnel} report="funnel">
        {({ stages }) => {
          // Missing figures count as 0, and the leading 0 keeps an empty list from giving
          // `-Infinity`. With sessions of 200, none and 50 the result is 200, so the bars stand at
          // 100% and 25%. A result of 0 brings up the empty notice above the list.
          const largest = Math.max(0, ...stages.map(({ sessions }) => sessions ?? 0));
          return (
            <Card title={t("title")} subtitle={t("intro")} data-walkthrough={anchors.funnelStages}>
              {!largest && <Callout className="tw:mb-5">{t("empty")}</Callout>}
              <ol aria-busy={funnel.isFetching} className="tw:flex tw:flex-col tw:gap-6">
                {stages.map((stage) => (
                  <FunnelStageRow key={stage.key} {...{ stage, largest }} onShowFrom={period.showFrom} />
                ))}
              </ol>
            </Card>
          );
        }}
      </TrafficReportState>
    </>
  );
}

interface FunnelStageRowProps {
  stage: FunnelStage;
  /**
   * The highest session count of all stages, which stands for a full bar.
   */
  largest: number;
  onShowFrom: (day: string) => void;
}

/**
 * A `null` in `sessions` means there is no figure, and the row then gives the reason instead of a
 * bar. A 0 is a real figure and keeps its bar. In the same way `orders` is hidden when `null` but
 * shown when 0.
 */
export function FunnelStageRow({ stage, largest, onShowFrom }: FunnelStageRowProps) {
  const { t } = useTranslation("trafficCampaigns", { keyPrefix: "funnel" });
  const format = useFormat();
  // The rate is worded with the stage named in `comparedWith`, which need not be the row directly
  // above. A rate over 100, such as 120, gets an extra line of explanation.
  const { key, sessions, orders, rateFromPrevious: rate, comparedWith } = stage;
  // Takes the step as an argument because the row names two stages: its own and the one its rate
  // is compared with.
  const textOf = (step: string, part: "title" | "body") =>
    t(KNOWN_STAGES.includes(step) ? `stage.${step}.${part}` : `unknownStage.${part}`);
  // Keeps the day of a timestamp: "2024-05-03T08:00:00Z" becomes "2024-05-03", the form
  // `onShowFrom` needs. An empty `dataSince` stays empty, and `whyMissing` tests for that.
  const since = stage.dataSince.slice(0, 10);
  const date = format.day(since);

  // The order matters. An unknown stage is answered first, whatever its start day. A known stage
  // without a start day has nothing to offer, and the button appears once there is a day to jump
  // to.
  function whyMissing() {
    if (!KNOWN_STAGES.includes(key)) return t("unknownStage.noFigure");
    if (!since) return t("cartNotRecorded");
    return (
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
        {t("cartSince", { date })}
        <Button variant="tertiary" size="sm" onClick={() => onShowFrom(since)}>
          {t("showFrom", { date })}
        </Button>
      </div>
    );
  }

  return (
    <li className="tw:flex tw:flex-col tw:gap-2 tw:text-sm tw:text-ink-soft">
      <div className="tw:flex tw:items-end tw:justify-between tw:gap-4">
        <div>
          <h3 className="tw:text-base tw:font-semibold tw:text-ink">{textOf(key, "title")}</h3>
          {textOf(key, "body")}
        </div>
        <div className="tw:shrink-0 tw:text-right">
          <div className="tw:text-2xl tw:font-semibold tw:text-ink tw:tabular-nums">{format.number(sessions)}</div>
          {orders !== null && t("orders", { count: orders, formatted: format.number(orders) })}
        </div>
      </div>
      {sessions === null ? (
        whyMissing()
      ) : (
        <>
          <ProgressBar
            value={shareOf(sessions, largest)}
            minVisibleValue={2}
            hasDotAtZero={false}
            ariaLabel={textOf(key, "title")}
            className="tw:h-4 tw:*:last:h-full"
          />
          {rate !== null && comparedWith && (
            <div>{t("rate", { rate: format.percent(rate), step: textOf(comparedWith, "title") })}</div>
          )}
          {rate !== null && rate > 100 && <div>{t("overHundred")}</div>}
        </>
      )}
    </li>
  );
}
