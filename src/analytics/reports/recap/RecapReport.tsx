/*
 * Draws the figures of one recap, for the signed-in screen and the shared page alike. The payload
 * says whether revenue is included, and that decides about the revenue card, the notes on sources
 * and the choice of metric for the curve. It fetches nothing itself, so both pages have to hand it
 * a recap that has been read.
 */
import { useTranslation } from "react-i18next";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { StatCard } from "@/kit/display/StatCard";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { eventRecapWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useFormat } from "@/kernel/format/useFormat";
import { formatRegion } from "@/kernel/places/countries";
import { counted, moneyIn, SHORT_DAY, WHOLE } from "../report-fields";
import { ShareList } from "../ShareList";
import { useChartMetric } from "../useChartMetric";
import type { RecapPayload } from "./recap";

const { anchors } = eventRecapWalkthrough;

export function RecapReport({ recap }: { recap: RecapPayload }) {
  const { t } = useTranslation("events", { keyPrefix: "recap" });
  const format = useFormat();
  const { totals, includeRevenue, currency } = recap;
  // The chosen metric becomes the chart's key with "Cum" added, so its name has to match a field
  // of salesCurve, as in ticketsCum and netRevenueCum. The hooks stay above the early return
  // because React needs them in the same order on every render.
  const { metric, name, control, formats } = useChartMetric(currency, !includeRevenue);
  // Both counts have to be 0. A recap whose tickets were all refunded may still have orders, and
  // is shown.
  if (!totals.tickets && !totals.orders)
    return (
      <Card>
        <EmptyState iconName="statistics" title={t("emptyTitle")} description={t("emptyBody")} />
      </Card>
    );

  const money = moneyIn(format, currency);
  // Whoever came in stays counted once their ticket is refunded, which then isn't among the valid ones.
  const all = Math.max(totals.tickets, totals.checkedIn + totals.notArrived);
  // With 90 valid tickets, 80 checked in and 15 not arrived, the whole is 95 and the share about
  // 84 per cent. If there are orders but no tickets or arrivals, this is 0 / 0, and the card below
  // leaves the share out.
  const share = format.percent((100 * totals.checkedIn) / all, WHOLE);
  const sold = (tickets: number) => ({ value: tickets, figure: t("ticketCount", counted(format, tickets)) });
  // The no-show rate is a fraction, so 0.12 is shown as 12 per cent, while null passes through and
  // the footer says that the figure comes later. Points without a date are dropped before the
  // chart cuts the day out of the text. In the lists, a row marked other is named as the rest
  // before its city or source is looked at.
  return (
    <>
      <div
        data-walkthrough={anchors.totals}
        className="tw:grid tw:grid-cols-2 tw:gap-3 tw:lg:auto-cols-fr tw:lg:grid-flow-col tw:lg:grid-cols-none"
      >
        <StatCard
          title={t("tickets")}
          value={format.number(totals.tickets)}
          footer={t("orderCount", counted(format, totals.orders))}
        />
        {includeRevenue && (
          <StatCard title={t("netRevenue")} value={money(totals.netRevenue)} footer={t("netRevenueNote")} />
        )}
        <StatCard
          title={t("checkedIn")}
          value={format.number(totals.checkedIn)}
          footer={totals.tickets > 0 && t("ofTickets", { share })}
        />
        <StatCard
          title={t("noShows")}
          value={format.percent(totals.noShowRate && 100 * totals.noShowRate, WHOLE)}
          footer={totals.noShowRate === null ? t("noShowsLater") : t("notArrived", counted(format, totals.notArrived))}
        />
      </div>
      <Card title={t("curve")} rightAction={control}>
        <SeriesChart
          kind="area"
          data={recap.salesCurve.filter(({ date }) => date)}
          xKey="date"
          series={[{ key: `${metric}Cum`, name }]}
          formatLabel={(date) => format.day(date.slice(0, 10), SHORT_DAY)}
          ariaLabel={t("curve")}
          {...formats}
        />
      </Card>
      <div className="tw:grid tw:gap-4 tw:lg:grid-cols-2">
        <Card title={t("cities")} data-walkthrough={anchors.places}>
          {recap.topCities.length === 0 && <EmptyState description={t("noCities")} />}
          <ShareList
            shares={recap.topCities.map(({ city, country, other, tickets }) => ({
              name: other ? t("otherCities") : city,
              note: !other && country ? formatRegion({ country }) : null,
              ...sold(tickets),
            }))}
          />
        </Card>
        <Card title={t("sources")} data-walkthrough={anchors.sources}>
          {recap.topSources.length === 0 && <EmptyState description={t("noSources")} />}
          <ShareList
            shares={recap.topSources.map(({ source, untagged, other, tickets, netRevenue }) => ({
              name: other ? t("otherSources") : untagged || !source ? t("untagged") : source,
              note: includeRevenue && netRevenue !== null ? money(netRevenue) : null,
              ...sold(tickets),
            }))}
          />
        </Card>
      </div>
      {recap.computedAt && (
        <p className="tw:text-xs tw:text-ink-faint">{t("computedAt", { date: format.moment(recap.computedAt) })}</p>
      )}
    </>
  );
}
