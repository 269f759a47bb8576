/*
 * Draws the sales curves of several events in one chart. The choice of events lives in the
 * address, and until there is one the best sellers from the given rows are used. The ids drive the
 * query, and its curves are pivoted in the browser by alignment and metric. With fewer than two
 * events nothing is fetched and just the picker and a hint remain.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { brandSalesWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useDistinctNames } from "@/kernel/events/namesakes";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { useChartMetric } from "../useChartMetric";
import { pivotSalesCurves, type Alignment } from "../sales-series";
import { salesCurvesQuery, type SalesEventRow } from "./sales-summary";

/** As many as the chart has colours. */
const MOST_EVENTS = 8;
/** In the address, where nothing stands for the suggested events. */
const NO_EVENTS = "none";

/**
 * Filtering first drops events without tickets and also makes a copy, so the sort doesn't reorder
 * the caller's rows. Gives three ids at most, and possibly fewer than the two a comparison needs.
 */
const bestSellersOf = (rows: readonly SalesEventRow[]) =>
  rows
    .filter(({ tickets }) => tickets)
    .sort((a, b) => b.tickets - a.tickets)
    .slice(0, 3)
    .map(({ eventId }) => eventId);

interface CompareEventsProps {
  brandId: string;
  /** The best sellers among them are compared until others are chosen. */
  events: readonly SalesEventRow[];
  currency: string | null;
  moneyHidden: boolean;
}

export function CompareEvents({ brandId, events, currency, moneyHidden }: CompareEventsProps) {
  const { t } = useTranslation("brandSales", { keyPrefix: "compare" });
  const format = useFormat();
  const distinctName = useDistinctNames();
  const { page, change, controls } = useListAddress({ filters: { compare: "" } });
  // Fixed at the first render. The rows change when the sales table is sorted or paged, and the
  // suggested comparison shouldn't change with them.
  const [suggested] = useState(() => bestSellersOf(events));
  const chosen = controls.filters.compare;
  // Three cases: no choice gives the suggestions, NO_EVENTS gives an empty list, and "12,7" gives
  // the ids 12 and 7.
  const ids = chosen ? chosen.split(",").filter((id) => id !== NO_EVENTS) : suggested;
  const isReady = ids.length > 1;
  // Not part of the query, so switching it rearranges curves that are already loaded.
  const [alignment, setAlignment] = useState<Alignment>("days_before");
  const query = useQuery({
    ...salesCurvesQuery(brandId, { event_ids: ids.map(Number), currency: currency ?? undefined }),
    enabled: isReady,
    placeholderData: keepPreviousData,
  });
  // Prefers the currency the curves came in; the report's currency serves until they have loaded.
  const { metric, control, formats } = useChartMetric(query.data?.salesCurves.currency ?? currency, moneyHidden);
  // Positive numbers lie before the event: 5 is five days before, 0 the event day, and -2 two days
  // after.
  const daysLabel = (days: number) =>
    t(days > 0 ? "daysBefore" : days < 0 ? "daysAfter" : "eventDay", { count: Math.abs(days) });

  // When the picker changes, the last eight ids are kept, so a ninth pushes out the first. An
  // emptied picker is stored as NO_EVENTS, or the suggestions would return at once. The current
  // page goes into the same change, and page 1 is written as undefined.
  return (
    <Card
      title={t("title")}
      subtitle={!isReady && t("empty")}
      rightAction={isReady && control}
      data-walkthrough={brandSalesWalkthrough.anchors.compare}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <div className="tw:flex tw:flex-wrap tw:items-start tw:gap-3">
        <EventPicker
          isMulti
          brandId={brandId}
          className="tw:min-w-0 tw:grow tw:basis-72"
          ariaLabel={t("choose")}
          placeholder={t("choose")}
          value={ids}
          onChange={(next: string[]) =>
            change({ compare: next.slice(-MOST_EVENTS).join() || NO_EVENTS, page: page > 1 ? String(page) : undefined })
          }
        />
        {isReady && (
          <SegmentedSwitch<Alignment>
            isAutoWidth
            ariaLabel={t("alignment")}
            options={[
              { value: "days_before", label: t("byDaysBefore") },
              { value: "calendar", label: t("byDate") },
            ]}
            value={alignment}
            onChange={setAlignment}
          />
        )}
      </div>
      {isReady && (
        <LoadState of={query}>
          {({ salesCurves: { curves } }) => (
            <SeriesChart
              height={300}
              data={pivotSalesCurves(curves, alignment, metric)}
              xKey="x"
              series={curves.map(({ eventId, name }) => ({
                key: eventId,
                name: distinctName({ id: eventId, displayName: name }),
              }))}
              formatLabel={(x) => (alignment === "calendar" ? format.day(x) : daysLabel(Number(x)))}
              ariaLabel={t("title")}
              {...formats}
            />
          )}
        </LoadState>
      )}
    </Card>
  );
}
