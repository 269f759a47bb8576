/*
 * Shows a website's visitor figures for a chosen stretch of days: totals, a chart by day, and
 * rankings of pages and events. The chosen period becomes a pair of days, the days go into the
 * query, and a new answer is copied into the panel's own state. The figures are drawn from that
 * copy, so a change of period doesn't blank the panel while the next answer is on its way. A 404
 * hides the figures, while other failures keep the old ones under a notice that names their days.
 */
import { useQuery } from "@tanstack/react-query";
import { differenceInCalendarDays } from "date-fns";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { periodDays, type PeriodPreset } from "@/kit/date-picker/period";
import { PeriodPicker } from "@/kit/date-picker/PeriodPicker";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { sentences } from "@/kit/values/sentences";
import type { PanelProps } from "../editor/panels";
import { visitorsQuery, type SiteVisitorStats } from "./site-visitor-stats";

const PRESETS: PeriodPreset[] = ["last7Days", "last30Days", "last90Days"];
const MOST_DAYS = 365;

/** How many people a website reaches, and what they do there. */
export function VisitorsPanel({ brandId, site }: PanelProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "visitors" });
  const format = useFormat();
  // The initialiser runs on the first render alone, so the picker is given the same latest day on
  // later renders.
  const [today] = useState(() => new Date());
  const [period, setPeriod] = useState("last30Days");
  const days = periodDays(period);
  // Both end days belong to the period, so the difference is one less than its length. From 1
  // January to 31 December of a common year it is 364, which makes 365 days and passes; one day
  // more gives 365 and is refused.
  const isTooLong = differenceInCalendarDays(days.to!, days.from!) >= MOST_DAYS;
  // A period that is too long sends no request of its own accord; the notice about its length then
  // stands where the figures would.
  const visitors = useQuery({ ...visitorsQuery(brandId, site.id, days), enabled: !isTooLong });
  // The figures of the days before stay until others have come.
  const [stats, setStats] = useState(visitors.data);
  // React allows a component to set its own state while rendering, and renders it again before
  // going on to its children. The comparison ends this after one more pass, when both are the same
  // object; without it the panel would render for ever.
  if (visitors.data && visitors.data !== stats) setStats(visitors.data);

  const retry = (
    <Button variant="tertiary" size="sm" isLoading={visitors.isFetching} onClick={() => void visitors.refetch()}>
      {t("tryAgain")}
    </Button>
  );
  // The order of the cases matters. A 404 is looked at before the kept figures, so they don't hide
  // it, and the panels for loading and failure take the whole place only as long as there are no
  // figures to keep.
  function content() {
    if (failureStatus(visitors.error) === 404)
      return <EmptyState iconName="statistics" title={t("notAvailable.title")} description={t("notAvailable.body")} />;
    if (!stats)
      return visitors.isError ? (
        <RetryPanel title={t("loadError")} isRetrying={visitors.isFetching} onRetry={visitors.refetch} />
      ) : (
        <LoadingPanel rows={4} label={t("loading")} />
      );
    // The notice takes its days from the kept answer and not from the picker, because after a
    // failed change of period the two differ.
    return (
      <>
        {visitors.isError && (
          <Callout iconName="warning">
            {t("otherDays", { from: format.day(stats.from), to: format.day(stats.to) })}
            {retry}
          </Callout>
        )}
        <Figures stats={stats} />
      </>
    );
  }
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      <PeriodPicker
        value={period}
        onChange={setPeriod}
        presets={PRESETS}
        label={t("rangeLabel")}
        customLabel={t("ranges.custom")}
        maxDate={today}
        className="tw:flex-wrap"
      />
      {isTooLong ? <Callout iconName="warning">{t("tooLong", { days: MOST_DAYS })}</Callout> : content()}
    </div>
  );
}

function Figures({ stats }: { stats: SiteVisitorStats }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "visitors" });
  const format = useFormat();
  const { totals, daily, topPages, topEvents, updatedEveryMinutes } = stats;
  // One count above zero is enough for the full view: 0 page views with 1 opened checkout still
  // gets totals and a chart.
  if (!totals.pageViews && !totals.ticketClicks && !totals.checkoutsOpened)
    return <EmptyState iconName="people" title={t("empty.title")} description={t("empty.body")} />;

  // Rates arrive as fractions, so 0.25 is handed to the formatter as 25. Null is passed on as it
  // is, since null * 100 is 0 in JavaScript and would read as a real rate.
  const rate = (share: number | null) => format.percent(share === null ? null : share * 100);
  // The notes are tested against null and not for truth, so a rate of 0 is still told.
  return (
    <>
      <dl className="tw:grid tw:grid-cols-3 tw:gap-3">
        <Total name={t("totals.pageViews")} count={totals.pageViews} />
        <Total
          name={t("totals.ticketClicks")}
          count={totals.ticketClicks}
          note={totals.ticketClickRate !== null && t("totals.clickRate", { rate: rate(totals.ticketClickRate) })}
        />
        <Total
          name={t("totals.checkoutsOpened")}
          count={totals.checkoutsOpened}
          note={totals.checkoutRate !== null && t("totals.checkoutRate", { rate: rate(totals.checkoutRate) })}
        />
      </dl>
      <Part title={t("chartLabel")}>
        <SeriesChart
          data={daily}
          xKey="day"
          height={200}
          ariaLabel={t("chartLabel")}
          formatLabel={(day) => format.day(day, { day: "numeric", month: "short" })}
          series={[
            { key: "pageViews", name: t("totals.pageViews") },
            { key: "ticketClicks", name: t("totals.ticketClicks") },
            { key: "checkoutsOpened", name: t("totals.checkoutsOpened") },
          ]}
        />
      </Part>
      <Part title={t("topPages")}>
        <Ranking
          none={t("noPages")}
          rows={topPages.map(({ pageId, slug, title, pageViews }) => ({
            key: pageId || slug,
            name: title || t("untitledPage"),
            figures: t("views", { views: format.number(pageViews) }),
          }))}
        />
      </Part>
      <Part title={t("topEvents")}>
        <Ranking
          none={t("noEvents")}
          rows={topEvents.map(({ shopProductId, name, ticketClicks, checkoutsOpened }) => ({
            key: shopProductId,
            name: name || `#${shopProductId}`,
            figures: t("eventFigures", {
              clicks: format.number(ticketClicks),
              checkouts: format.number(checkoutsOpened),
            }),
          }))}
        />
      </Part>
      <p className="tw:text-xs tw:text-ink-soft">
        {sentences(t("privacy"), t("updatedEvery", { minutes: updatedEveryMinutes ?? 5 }))}
      </p>
    </>
  );
}

/**
 * The note can arrive as false from the callers' conditions, and then nothing is drawn below the
 * count.
 */
function Total({ name, count, note }: { name: string; count: number; note?: ReactNode }) {
  const format = useFormat();
  return (
    <div>
      <dt className="tw:text-sm tw:text-ink-soft">{name}</dt>
      <dd>
        <span className="tw:text-xl tw:font-semibold tw:tabular-nums">{format.number(count)}</span>
        {note && <span className="tw:block tw:text-xs tw:text-ink-soft">{note}</span>}
      </dd>
    </div>
  );
}

/**
 * Rows keep the order they are given in, so the ranking is the one in the answer. Their keys have
 * to differ within one list.
 */
function Ranking({ rows, none }: { rows: { key: string; name: string; figures: string }[]; none: string }) {
  if (!rows.length) return <p className="tw:text-sm tw:text-ink-soft">{none}</p>;
  return (
    <ol className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
      {rows.map(({ key, name, figures }) => (
        <li key={key} className="tw:flex tw:flex-col tw:py-2 tw:first:pt-0">
          <span className="tw:wrap-anywhere">{name}</span>
          <span className="tw:text-sm tw:text-ink-soft">{figures}</span>
        </li>
      ))}
    </ol>
  );
}
