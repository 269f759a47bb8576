/*
 * Groups sales rows by ticket type or by day and shows them as a table with charts, where a row
 * can open into a nested table. The switch state sits in the outer component and picks one of two
 * tables, and both take their column definitions from one hook, so headings and amounts agree
 * between them. Grouping goes through releasesBy, whose groups carry their source rows along; the
 * nested tables group those rows again along the other dimension. Numbers and colours in the type
 * table come from the chart slices, so the slices have to be worked out before the rows.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DonutPieChart } from "@/kit/charts/DonutPieChart";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { Card } from "@/kit/layout/Card";
import type { ReleaseBreakdownRow } from "../../performance-service";
import { hasDepositSales, releasesBy, type ReleaseTotal, type StockedType } from "../breakdowns";
import { moneyAxis } from "../figures";
import { BreakdownSwitch } from "./BreakdownSwitch";
import { CountsByDay, TopSellers } from "./charts";
import { ColorIndicator, getChartColors } from "./ColorIndicator";
import { FigureTable, type FigureColumn } from "./FigureTable";

export interface BreakdownProps<Row> {
  data: readonly Row[];
  currency: string;
  /**
   * Matters only without deposit sales, since useColumns drops the gross column anyway once there
   * are deposits.
   */
  hideGross: boolean;
  /**
   * Takes away the day switch and the daily table, and also the nested per-day tables under the
   * ticket types.
   */
  hideDateBreakdowns?: boolean;
}

interface ReleaseBreakdownProps extends BreakdownProps<ReleaseBreakdownRow> {
  /** For the stock; without them its column is left out. */
  tickets: readonly StockedType[];
  /**
   * On unless set to false. Without it the type table has no colour column, shows the best sellers
   * in place of the charts, and numbers its rows by their place.
   */
  showPieChart?: boolean;
}

type Column = FigureColumn<ReleaseTotal>;

/** Ticket sales by type and price, or by day. */
export function ReleaseBreakdownComponent(props: ReleaseBreakdownProps) {
  const { t } = useTranslation("events", { keyPrefix: "performance" });
  // Kept here because the two tables are different components: switching unmounts one and mounts
  // the other, so state held inside them is lost.
  const [isDaily, setDaily] = useState(false);
  return (
    <>
      {!props.hideDateBreakdowns && (
        <BreakdownSwitch label={t("salesByTicketType")} isDaily={isDaily} onChange={setDaily} />
      )}
      {isDaily && !props.hideDateBreakdowns ? <DailySalesTable {...props} /> : <TicketTypeBreakdownTable {...props} />}
    </>
  );
}

/**
 * Defines the columns once for both tables and their nested ones. A false entry stands for a
 * column that is left out. With deposits, amounts yields five columns (price, paid, percent,
 * pending, final revenue); without them three (price, revenue, gross), or two when hideGross is
 * set.
 */
function useColumns({ data, hideGross }: ReleaseBreakdownProps) {
  // No keyPrefix here or in the tables, because i18next doesn't combine a prefix with keys that
  // name their namespace, such as common:revenue.
  const { t } = useTranslation("events");
  // Judged over the whole data, so a nested table keeps the deposit columns even if its own rows
  // have no deposits.
  const hasDeposits = hasDepositSales(data);
  const money = (key: Column["key"], title: string): Column => ({ key, title, kind: "money", total: true });
  // Checked with satisfies rather than annotated, so that sales and revenue keep their exact
  // types; as plain Column | false they couldn't be passed to running or read for a title without
  // a guard.
  const columns = {
    name: { key: "name", title: t("performance.ticketType") },
    day: { key: "orderDate", title: t("performance.orderDate"), kind: "day" },
    sales: { key: "numSales", title: t("performance.noOfSales"), kind: "count", total: true },
    stock: { key: "stock", title: t("performance.stock"), kind: "count", width: "minmax(64px, 0.7fr)" },
    cost: { key: "cost", title: t("performance.priceExclFees"), kind: "money" },
    paid: hasDeposits && money("currentDeposit", t("performance.currentlyPaid")),
    percent: hasDeposits && { key: "depositPercent", title: t("performance.depositPercent"), kind: "percent" },
    pending: hasDeposits && money("pendingToPay", t("performance.pendingToPay")),
    revenue: money("revenue", hasDeposits ? t("performance.finalRevenue") : t("common:revenue")),
    gross: !hasDeposits && !hideGross && money("grossRevenue", t("performance.grossRevenue")),
  } satisfies Record<string, Column | false>;
  const { cost, paid, percent, pending, revenue, gross } = columns;
  return { ...columns, amounts: [cost, paid, percent, pending, revenue, gross] };
}

function TicketTypeBreakdownTable(props: ReleaseBreakdownProps) {
  const { data, tickets, currency, showPieChart = true } = props;
  const { t } = useTranslation("events");
  const { name, day, sales, stock, amounts } = useColumns(props);
  // Best seller first, so that it gets the first colour and number 1. Left empty without the pie
  // chart, which also leaves slices empty.
  const types = showPieChart ? releasesBy("name", data).sort((a, b) => b.numSales - a.numSales) : [];
  // The assertion holds as long as getChartColors returns no more colours than it was asked for.
  const slices = getChartColors(types.length).map((color, place) => ({ ...types[place]!, color }));
  // These groups are finer than the slices, as a type can have several prices; rows of the same
  // type share the slice's number and colour. A row whose type is the third slice gets 3 wherever
  // it stands. Without a matching slice findIndex gives -1, so the row takes its own place plus
  // one and has no colour.
  const rows = releasesBy("ticketType", data, tickets).map((row, place) => {
    const slice = slices.findIndex((each) => each.type === row.type);
    return { ...row, index: (slice < 0 ? place : slice) + 1, color: slices[slice]?.color };
  });

  return (
    <FigureTable
      title={t("performance.salesByTicketType")}
      rows={rows}
      idOf={(row) => [row.name, row.cost]}
      currency={currency}
      sort={{ key: "name", direction: "asc" }}
      totalLabel={t("common:total")}
      hasSummary
      columns={[
        { key: "index", title: "#", kind: "count", width: "40px" },
        showPieChart && {
          key: "color",
          title: t("performance.colorIndicator"),
          width: "48px",
          isSortable: false,
          isLeftOutOfCopies: true,
          // The colour is undefined for a row without a slice, and its cell then stays empty.
          render: ({ color }) => color && <ColorIndicator color={color} />,
        },
        name,
        sales,
        stock,
        ...amounts,
      ]}
      details={
        props.hideDateBreakdowns
          ? undefined
          : (row) => (
              <FigureTable
                isNested
                title={row.name}
                rows={releasesBy("day", row.rows)}
                currency={currency}
                sort={{ key: "orderDate", direction: "asc" }}
                columns={[day, sales, ...amounts]}
              />
            )
      }
    >
      {showPieChart && slices.length > 1 ? (
        <TicketTypeCharts slices={slices} currency={currency} />
      ) : (
        <TopSellers
          title={t("performance.bestSellers")}
          sellers={releasesBy("name", data).map((type) => ({ ...type, quantity: type.numSales }))}
          currency={currency}
        />
      )}
    </FigureTable>
  );
}

/**
 * Expects at least two slices, which the caller checks. The ring is measured in tickets and the
 * bars in revenue, both in the slices' colours, so they match the indicators in the table. If no
 * slice has revenue, as with free tickets alone, the bar chart is left out.
 */
function TicketTypeCharts({ slices, currency }: { slices: (ReleaseTotal & { color: string })[]; currency: string }) {
  const { t } = useTranslation("events", { keyPrefix: "performance" });
  const format = useFormat();
  return (
    <div className="tw:grid tw:gap-4 tw:lg:auto-cols-fr tw:lg:grid-flow-col">
      <Card title={t("shareOfTickets")}>
        <DonutPieChart
          showPercentage
          hintLabel={(count) => t("ticketsWord", { count })}
          data={slices.map(({ name, numSales, color }) => ({
            label: name,
            value: numSales,
            gradient: { from: color, to: color },
          }))}
        />
      </Card>
      {slices.some(({ revenue }) => revenue) && (
        <Card title={t("revenue")}>
          <SeriesChart
            kind="bar"
            height={320}
            barSize={56}
            data={slices}
            xKey="name"
            xAxisInterval={slices.length <= 10 ? 0 : undefined}
            series={[{ key: "revenue", name: t("revenue"), colorOf: ({ color }) => color }]}
            {...moneyAxis(format, currency)}
          />
        </Card>
      )}
    </div>
  );
}

function DailySalesTable(props: ReleaseBreakdownProps) {
  const { data, tickets, currency } = props;
  const { t } = useTranslation("events");
  const format = useFormat();
  // A day can mix prices and types, so price, deposit percentage and stock appear only in the
  // nested table, through amounts and stock.
  const { name, day, sales, stock, paid, pending, revenue, gross, amounts } = useColumns(props);
  // Copies just the key and kind. Leaving out total matters: a column that already accumulates
  // shouldn't be added up again.
  const running = ({ key, kind }: Column, title: string): Column => ({ key, kind, title, isRunning: true });
  // Compared as text, which is chronological only while orderDate is written year first.
  const days = releasesBy("day", data).sort((a, b) => a.orderDate.localeCompare(b.orderDate));

  return (
    <FigureTable
      title={t("performance.totalDailySales")}
      rows={days}
      idOf={({ orderDate }) => orderDate}
      currency={currency}
      sort={{ key: "orderDate", direction: "asc" }}
      totalLabel={t("common:total")}
      hasSummary
      columns={[
        day,
        sales,
        running(sales, t("performance.runningTotalNoOfSales")),
        paid,
        pending,
        revenue,
        running(revenue, t("performance.runningTotalRevenue")),
        gross,
        gross && running(gross, t("performance.runningTotalGrossRevenue")),
      ]}
      details={(row) => (
        <FigureTable
          isNested
          title={format.venueDay(row.orderDate)}
          rows={releasesBy("plan", row.rows, tickets)}
          currency={currency}
          sort={{ key: "name", direction: "asc" }}
          columns={[name, sales, stock, ...amounts]}
        />
      )}
    >
      <CountsByDay
        title={t("performance.chart.title")}
        name={sales.title}
        days={days.map(({ orderDate, numSales }) => ({ date: orderDate, count: numSales }))}
      />
    </FigureTable>
  );
}
