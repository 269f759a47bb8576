/*
 * Shows how ads did over a chosen period, for one campaign or for the whole brand. The period and
 * the currency are kept as list filters; they shape the query, and its answer in turn supplies the
 * currencies that can be chosen. Once LoadState has results, Results writes them three ways: a
 * strip of totals, a bar chart by day and a table by network. The strip and the table share one
 * list of figures, so a label or a format is set in one place for both.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { periodDays } from "@/kit/date-picker/period";
import { PeriodPicker } from "@/kit/date-picker/PeriodPicker";
import { StatStrip } from "@/kit/display/StatStrip";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { sentences } from "@/kit/values/sentences";
import type { AdsPerformance, PerformanceRow } from "../ads-records";
import { useAdsPerformance, useNetworkLabel } from "../ads-service";
import { withEveryDay } from "./every-day";

/** The results of one campaign, or of all the brand's. */
export function PerformancePanel({ campaignId }: { campaignId?: string }) {
  const { t } = useTranslation("ads");
  // With no period chosen, a single campaign opens on all of its time and the brand's view on the
  // last 30 days.
  const { filters, setFilters } = useListAddress({
    filters: { period: campaignId ? "allTime" : "last30Days", currency: "" },
  }).controls;
  // A blank currency is sent as undefined, so the request leaves the choice open and the answer
  // says which currency its amounts are in.
  const performance = useAdsPerformance(useOpenBrand().id, {
    ...periodDays(filters.period),
    currency: filters.currency || undefined,
    campaign_id: campaignId,
  });
  // The switch marks the currency of the results on screen, not the one in the filter, so it has a
  // value before anyone has chosen. Until there is data the list is empty, and the switch needs at
  // least two currencies to appear.
  const { currency = "", currencies = [] } = performance.data ?? {};
  return (
    <div className="tw:flex tw:flex-col tw:gap-4" aria-busy={performance.isPlaceholderData}>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
        <PeriodPicker value={filters.period} onChange={(period) => setFilters({ period })} />
        {currencies.length > 1 && (
          <SegmentedSwitch
            ariaLabel={t("performance.currency")}
            options={currencies.map((value) => ({ value, label: value }))}
            value={currency}
            onChange={(chosen) => setFilters({ currency: chosen })}
          />
        )}
      </div>
      <LoadState
        of={performance}
        failedTitle={t("errors.loadFailedTitle")}
        isEmpty={({ spendCents, impressions, sources }) => !spendCents && !impressions && !sources.verified?.orders}
        empty={
          <EmptyState iconName="performance" title={t("performance.none")} description={t("performance.noneHint")} />
        }
      >
        {(results) => <Results {...results} />}
      </LoadState>
    </div>
  );
}

/**
 * Without the key, the same writers can serve a network's row and the totals, which belong to no
 * row.
 */
type Figures = Omit<PerformanceRow, "key">;

/**
 * Gives null when either number is missing or the whole is not above zero, so nothing is divided
 * by zero. A part of zero is a real answer: ratio(0, 500) is 0, while ratio(500, 0) is null.
 */
const ratio = (part: number | null, whole: number | null) =>
  part !== null && whole && whole > 0 ? part / whole : null;

/**
 * After the named fields are taken out, `reported` holds the top-level figures, which serve as the
 * base of the totals.
 */
function Results({ currency, breakdowns, breakdownMeta, sources, ...reported }: AdsPerformance) {
  const { t } = useTranslation("ads", { keyPrefix: "performance" });
  const { t: coverage } = useTranslation("ads", { keyPrefix: "trackingCoverage" });
  const { t: sourceText } = useTranslation("adsPerformance", { keyPrefix: "overview" });
  const format = useFormat();
  const networkLabel = useNetworkLabel(useOpenBrand().id);
  const money = (minor: number | null) => format.money(minor, currency);

  // Both amounts are in the same minor unit, so it cancels out: revenue of 12500 on a spend of
  // 5000 reads 2.5×. No spend, or unknown revenue, gives a dash rather than 0×.
  function multiple({ revenueCents, spendCents }: Figures) {
    const times = ratio(revenueCents, spendCents);
    return times === null ? "—" : `${format.number(times, { maximumFractionDigits: 1 })}×`;
  }
  // The order here is the order of the strip and of the table's columns. The rate multiplies
  // before dividing, so 30 clicks in 1200 impressions reach format.percent as 2.5; the `&&` in
  // front keeps unknown clicks null instead of turning them into 0.
  const figures: [key: string, label: string, write: (row: Figures) => string][] = [
    ["spend", t("spend"), (row) => money(row.spendCents)],
    ["impressions", t("impressions"), (row) => format.compact(row.impressions)],
    ["clicks", t("clicks"), (row) => format.compact(row.clicks)],
    ["rate", t("clickRate"), (row) => format.percent(ratio(row.clicks && row.clicks * 100, row.impressions))],
    ["orders", sourceText("verifiedSalesConfirmed"), (row) => format.number(row.orders)],
    ["revenue", sourceText("verifiedRevenue"), (row) => money(row.revenueCents)],
    ["return", t("return"), multiple],
  ];
  // Later entries win, so the order matters: orders and revenue are first blanked, then filled
  // from the verified source if there is one. Without it both stay null, and the return in the
  // strip becomes a dash.
  const totals = { ...reported, orders: null, revenueCents: null, ...sources.verified };
  const { pixel } = sources;
  // The pixel's conversions and revenue appear just in the chart's subtitle and are not added to
  // the totals, which would count sales twice.
  const fromPixel = pixel
    ? coverage("pixel", { conversions: format.number(pixel.conversions), revenue: money(pixel.revenueCents) })
    : coverage("noPixel");
  // Conditions that don't hold leave false or undefined behind, and the filter keeps the texts.
  // Spend of null counts as pending, spend of 0 does not. The text is also the React key below, so
  // the notices must differ from one another.
  const notices = [
    reported.spendCents === null && sourceText("networkMetricsPending"),
    Object.values(breakdownMeta).some(({ truncated }) => truncated) && sourceText("breakdownTruncated"),
    sources.verified?.truncated && sourceText("verifiedBreakdownTruncated"),
  ].filter((notice) => typeof notice === "string");

  // The strip leaves out the click rate, which the table still shows. The chart's days pass
  // through withEveryDay, which needs them in ascending order and fills gaps between reported
  // days, not before the first or after the last.
  return (
    <>
      <div data-walkthrough="ads-overview-headline">
        <StatStrip
          items={figures
            .filter(([key]) => key !== "rate")
            .map(([key, label, write]) => ({ key, label, value: write(totals) }))}
        />
      </div>
      {notices.map((notice) => (
        <Callout key={notice} iconName="info">
          {notice}
        </Callout>
      ))}
      <Card
        title={t("trend")}
        subtitle={sentences(coverage("verified"), fromPixel)}
        data-walkthrough="ads-overview-trend"
      >
        <SeriesChart
          kind="bar"
          ariaLabel={t("trend")}
          data={withEveryDay(breakdowns.date)}
          xKey="key"
          series={[
            { key: "spendCents", name: t("spend") },
            { key: "revenueCents", name: sourceText("verifiedRevenue") },
          ]}
          formatLabel={(day) => format.day(day, { day: "numeric", month: "short" })}
          formatValue={money}
          formatTick={(minor) => format.money(minor, currency, { notation: "compact" })}
        />
      </Card>
      <Card title={t("byNetwork")} data-walkthrough="ads-overview-networks">
        <DataTable<PerformanceRow>
          aria-label={t("byNetwork")}
          data={breakdowns.network}
          getRowId={({ key }) => key}
          columns={[
            { key: "key", title: t("network"), isMobileSummary: true, render: ({ key }) => networkLabel(key) },
            ...figures.map(([key, title, render]) => ({
              key,
              title,
              render,
              align: "right" as const,
              isMobileSummary: key === "spend",
            })),
          ]}
        />
      </Card>
    </>
  );
}
