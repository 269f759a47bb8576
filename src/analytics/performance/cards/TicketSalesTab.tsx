/*
 * Turns the sales section into a chart and a table by day, where a day opens into its hours. The
 * rows are grouped by day once, and chart and table share the result, whose days run from earliest
 * to latest. Each day keeps its raw rows, from which the hours are grouped when its details are
 * drawn. The chart needs at least one day, so it has to stay behind the section's empty state.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { dayAt, isEventPast } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { useNow } from "@/kit/status/useNow";
import type { SalesRow } from "../../performance-service";
import { chartSeriesOf } from "../../reports/sales-series";
import { SalesOverTime } from "../../reports/SalesOverTime";
import { groupSalesByDay, groupSalesByHour, type SalesTotal } from "../breakdowns";
import { moneyAxis } from "../figures";
import { FigureTable, type FigureColumns } from "../tables/FigureTable";
import { activeCurrencyOf, SectionState, usePerformanceSection, type CardProps } from "./card";

export function TicketSalesTab(card: CardProps) {
  return (
    <SectionState of={usePerformanceSection(card, "sales")} card={card} empty="sales">
      {(rows) => <SalesByDay {...card} rows={rows} />}
    </SectionState>
  );
}

function SalesByDay({ event, rows, hideGross }: CardProps & { rows: SalesRow[] }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const currency = activeCurrencyOf(event);
  const days = useMemo(() => groupSalesByDay(rows), [rows]);
  // Both the day table and the nested hour table use these columns. The running total has no
  // footer sum, as adding up cumulative counts means nothing. Among the hours it starts again at
  // each day, because only that day's rows are grouped: hours with 4 and 2 tickets show 4 and 6,
  // whatever was sold before.
  const figures: FigureColumns<SalesTotal> = [
    { key: "quantity", title: t("performance.noOfTicketsSold"), kind: "count", total: true },
    { key: "soldSoFar", title: t("performance.runningTotalTicketsSold"), kind: "count", isSortable: false },
    { key: "income", title: t("common:revenue"), kind: "money", total: true },
    !hideGross && { key: "grossIncome", title: t("performance.grossRevenue"), kind: "money", total: true },
  ];
  return (
    <>
      <SalesChart event={event} days={days} />
      <FigureTable
        title={t("performance.totalDailySales")}
        rows={days}
        idOf={({ time }) => time}
        currency={currency}
        sort={{ key: "time", direction: "desc" }}
        totalLabel={t("common:total")}
        columns={[{ key: "time", title: t("performance.orderDate"), kind: "day" }, ...figures]}
        details={(day) => (
          <FigureTable
            isNested
            title={format.venueDay(day.time)}
            rows={groupSalesByHour(day.rows)}
            currency={currency}
            columns={[{ key: "time", title: t("performance.hour"), kind: "hour" }, ...figures]}
          />
        )}
      />
    </>
  );
}

function SalesChart({ event, days }: { event: Event; days: SalesTotal[] }) {
  const { t } = useTranslation("events", { keyPrefix: "performance.chart" });
  const format = useFormat();
  const [shown, setShown] = useState<"quantity" | "soldSoFar" | "income">("quantity");
  // The earliest of equally good days wins, since a later one must sell strictly more. Without a
  // starting value `reduce` throws on an empty list, so `days` must have an entry.
  const best = days.reduce((most, day) => (day.quantity > most.quantity ? day : most));
  // Today's sales become yesterday's on a page that stays open past midnight.
  useNow(60_000);
  const isOver = isEventPast(event);
  // A past event's chart ends at its last day with sales. For others it runs to today in the
  // event's time zone, even if nothing has sold lately.
  const lastDay = isOver ? days.at(-1)!.time : dayAt(event.timezone);
  const points = days.map(({ time, quantity, income }) => ({ date: time, tickets: quantity, netRevenue: income }));
  // Counts are never null, so in practice this drops only the income view, when the best day's
  // income is unknown.
  const views = (["quantity", "soldSoFar", "income"] as const).filter((key) => best[key] !== null);

  // The index doubles as the number of days back: 0 for today, 1 for yesterday. A day without
  // sales has no entry in `days` and reads as 0.
  const lately = ["today", "yesterday"].map((name, daysAgo) => {
    const day = dayAt(event.timezone, daysAgo);
    return t(name, { sold: format.number(days.find(({ time }) => time === day)?.quantity ?? 0) });
  });
  // `count` is the plain number that i18next picks the plural form by; `sold` is the same number
  // formatted for display.
  const bestDay = t("bestDay", {
    day: format.venueDay(best.time),
    count: best.quantity,
    sold: format.number(best.quantity),
  });

  // The running view plots the daily tickets and leaves the adding up to `isRunning`, so `points`
  // carries no `soldSoFar`.
  return (
    <Card
      title={t("title")}
      subtitle={[...(isOver ? [] : lately), bestDay].join(" · ")}
      rightAction={
        <SegmentedSwitch
          ariaLabel={t("shows")}
          size="small"
          isAutoWidth
          value={shown}
          onChange={setShown}
          options={views.map((value) => ({ value, label: t(value) }))}
        />
      }
    >
      <SalesOverTime
        series={chartSeriesOf({ bucket: "day", points }, { from: days[0]!.time, to: lastDay })}
        metric={shown === "income" ? "netRevenue" : "tickets"}
        isRunning={shown === "soldSoFar"}
        name={t(shown)}
        {...(shown === "income" ? moneyAxis(format, activeCurrencyOf(event)) : { formatValue: format.number })}
      />
    </Card>
  );
}
