/*
 * Shows where an event's ticket sales are heading, by themselves or against another event. The
 * chosen event is kept as the against filter, goes into the query and brings back one forecast,
 * from which Outlook writes the headline, ForecastChart draws the curves and ForecastFigures fills
 * the stat cards. While a new choice loads, the earlier forecast stays on screen, marked as
 * refreshing.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { seriesColor } from "@/kit/charts/chart-colors";
import { SeriesChart, type ChartSeries } from "@/kit/charts/SeriesChart";
import { StatCard } from "@/kit/display/StatCard";
import { Card } from "@/kit/layout/Card";
import { RefreshingSection } from "@/kit/status/RefreshingSection";
import { isEventPast } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { sentences } from "@/kit/values/sentences";
import { reportProblemOf } from "../../report-problem";
import { counted, moneyIn, SHORT_DAY, WHOLE } from "../report-fields";
import { ReportState } from "../ReportState";
import { Headline } from "./Headline";
import { forecastQuery, type SalesForecast } from "./sales-forecast";

/**
 * The badge's look for each confidence level. A level added to the forecast needs an entry here
 * too, or the lookup gives undefined.
 */
const CONFIDENCE_LOOKS = { high: "success", medium: "orin", low: "pending" } as const;
const useTexts = () => useTranslation("events", { keyPrefix: "salesForecast" }).t;

export function SalesForecastCard({ eventId, brandId }: { eventId: string; brandId?: string }) {
  const t = useTexts();
  // With no choice made, the picker shows the event that the answer was compared with, if there is
  // one. It can be cleared only when the filter itself is set, since there is otherwise nothing to
  // take back.
  const { filters, setFilters } = useListAddress({ filters: { against: "" } }).controls;
  const query = useQuery({
    ...forecastQuery(eventId, filters.against),
    select: ({ salesForecast }) => salesForecast,
    placeholderData: keepPreviousData,
  });
  // A refused comparison gets words of its own in the notAvailable slot; the other problem kinds
  // share the general text.
  const texts = {
    loading: t("loading"),
    loadError: t("loadError"),
    notAvailable: t(reportProblemOf(query.error)?.kind === "comparison" ? "comparisonRefused" : "notAvailable"),
    notForRole: t("notForYourRole"),
  };
  // The chart waits for the first sold ticket, while the headline and the figures are drawn for
  // zero sales too.
  return (
    <Card
      title={t("title")}
      subtitle={t("subtitle")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      rightAction={
        <div className="tw:flex tw:max-w-full tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1">
          <span className="tw:text-sm tw:text-ink-soft">{t("compareWith")}</span>
          <EventPicker
            brandId={brandId}
            className="tw:w-72 tw:max-w-full"
            ariaLabel={t("compareWith")}
            placeholder={t("chooseEvent")}
            isClearable={!!filters.against}
            filter={({ value, event }) => value !== eventId && isEventPast(event)}
            value={filters.against || (query.data?.comparison?.eventId ?? "")}
            onChange={(against: string) => setFilters({ against })}
          />
        </div>
      }
    >
      <ReportState of={query} texts={texts}>
        {(forecast) => (
          <RefreshingSection isRefreshing={query.isPlaceholderData} className="tw:flex tw:flex-col tw:gap-5">
            <Outlook forecast={forecast} />
            {forecast.ticketsSold > 0 && <ForecastChart forecast={forecast} />}
            <ForecastFigures forecast={forecast} />
          </RefreshingSection>
        )}
      </ReportState>
    </Card>
  );
}

/**
 * Sums the forecast up by the first case that fits: sold out, no projection, a sell-out date, a
 * projected total. The order matters: a sold-out event keeps its headline even when the projection
 * is null, and below the null check final can be counted as a number.
 */
function Outlook({ forecast }: { forecast: SalesForecast }) {
  const t = useTexts();
  const format = useFormat();
  const { projectedFinalTickets: final, projectedSellOutDate: sellOut, confidence, unavailableReason } = forecast;
  const soldSoFar = t("headline.soldSoFar", counted(format, forecast.ticketsSold));
  if (forecast.soldOut) return <Headline note={soldSoFar}>{t("headline.soldOut")}</Headline>;
  // Without a projection the sales so far move up into the headline and the reason becomes the
  // note. A reason that has no text falls back to unavailable.other.
  if (final === null)
    return <Headline note={t([`unavailable.${unavailableReason}`, "unavailable.other"])}>{soldSoFar}</Headline>;

  // The empty default keeps a reason without a text from showing up as its bare key.
  const doubts = forecast.confidenceReasons.map((reason) => t(`reasons.${reason}`, { defaultValue: "" }));
  const note = (
    <>
      <Badge text={t(`confidence.${confidence}`)} variant={CONFIDENCE_LOOKS[confidence]} className="tw:mr-1" />{" "}
      {sentences(...doubts)}
    </>
  );
  // The date wins over the total: with a sell-out date and 500 projected tickets, only the date is
  // written.
  return (
    <Headline note={note}>
      {sellOut ? t("headline.sellOut", { date: format.day(sellOut) }) : t("headline.projected", counted(format, final))}
    </Headline>
  );
}

/**
 * Draws up to three curves over the same days. Sales are there in every case, the forecast needs a
 * projected total and the comparison needs an event; a curve that is left out is false in the list
 * and filtered away before the chart gets it.
 */
function ForecastChart({ forecast: { projection, comparison, projectedFinalTickets } }: { forecast: SalesForecast }) {
  const t = useTexts();
  const format = useFormat();
  const series: (ChartSeries<(typeof projection)[number]> | false)[] = [
    { key: "ticketsCum", name: t("sold"), kind: "area" },
    projectedFinalTickets !== null && {
      key: "projectedTicketsCum",
      name: t("forecast"),
      color: seriesColor(4),
      isDashed: true,
    },
    !!comparison && { key: "comparisonTicketsCum", name: comparison.name, color: seriesColor(7) },
  ];
  return (
    <SeriesChart
      height={300}
      data={projection}
      xKey="date"
      series={series.filter((one) => !!one)}
      formatLabel={(date) => format.day(date, SHORT_DAY)}
      formatValue={format.number}
      ariaLabel={t("title")}
    />
  );
}

/**
 * Fills one to four cards. Tickets sold come first; pace and projected tickets need a comparison.
 * Revenue needs a netRevenue that isn't null, and shows the projection with the amount so far
 * below it when there is a comparison, otherwise the amount so far alone.
 */
function ForecastFigures({ forecast }: { forecast: SalesForecast }) {
  const t = useTexts();
  const format = useFormat();
  // Here then and final are the compared event's figures, unlike final in Outlook, which is this
  // event's own projection.
  const { capacity, netRevenue, comparisonTicketsAtSamePoint: then, comparisonFinalTickets: final } = forecast;
  // Null counts as 0, and only a number above 0 is written. With 12 days to go and a capacity of
  // 200 the footer has two parts joined by a dot; a capacity of null or 0 drops out in the same
  // way.
  const daysToGo = forecast.daysBeforeStart ?? 0;
  const money = moneyIn(format, forecast.currency, WHOLE);
  // The pace is passed as null while nothing is sold, so sales that haven't begun don't show as a
  // drop such as -100%. After that it carries its sign, +12% for 12, and 0 has none. A projection
  // capped at capacity says so in the footer, in place of the compared event's final count.
  return (
    <div className="tw:grid tw:grid-cols-2 tw:gap-3 tw:lg:auto-cols-fr tw:lg:grid-flow-col tw:lg:grid-cols-none">
      <StatCard
        title={t("sold")}
        value={format.number(forecast.ticketsSold)}
        footer={[
          capacity && t("ofCapacity", { capacity: format.number(capacity) }),
          daysToGo > 0 && t("daysToGo", counted(format, daysToGo)),
        ]
          .filter(Boolean)
          .join(" · ")}
      />
      {forecast.comparison ? (
        <>
          <StatCard
            title={t("pace")}
            value={format.percent(forecast.ticketsSold ? forecast.paceVsComparisonPct : null, {
              ...WHOLE,
              signDisplay: "exceptZero",
            })}
            footer={then !== null && t("soldThen", { sold: format.number(then), name: forecast.comparison.name })}
          />
          <StatCard
            title={t("projectedTickets")}
            value={format.number(forecast.projectedFinalTickets)}
            footer={
              forecast.cappedAtCapacity ? t("capped") : final !== null && t("finalThen", { sold: format.number(final) })
            }
          />
          {netRevenue !== null && (
            <StatCard
              title={t("projectedRevenue")}
              value={money(forecast.projectedNetRevenue)}
              footer={t("revenueSoFar", { amount: money(netRevenue) })}
            />
          )}
        </>
      ) : (
        netRevenue !== null && <StatCard title={t("revenue")} value={money(netRevenue)} />
      )}
    </div>
  );
}
