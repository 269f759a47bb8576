/*
 * Shows the charts with made-up data, arranged to reach their less usual cases: negative values,
 * stacking, bars mixed with a line, long labels, ghost columns and a chart without points. The
 * data is computed at module level from indexes, so each render gets the same figures.
 */
import { Card } from "../layout/Card";
import { BarChart } from "./BarChart";
import { BarGraph } from "./BarGraph";
import { BarLineChart } from "./BarLineChart";
import { chartColors, gradientFill } from "./chart-colors";
import { SeriesChart } from "./SeriesChart";
import { SingleSeriesChart } from "./SingleSeriesChart";

/**
 * Thirty days from 2027-03-01, rising by 40 a day with a wave on top. The padding keeps dates in
 * the ISO form: day 0 ends in "01", not "1".
 */
const days = Array.from({ length: 30 }, (_, day) => ({
  date: `2027-03-${String(day + 1).padStart(2, "0")}`,
  value: Math.round(400 + day * 40 + 300 * Math.sin(day / 2)),
}));
/**
 * `refunds` runs through -300, -700 and -1100 twice, so the axis has to reach below zero, and the
 * stacked chart gets parts of both signs.
 */
const months = ["Jan", "Feb", "Mar", "Apr", "May", "Jun"].map((month, index) => ({
  month,
  online: 4200 + index * 900,
  door: 2600 - index * 250,
  refunds: -300 - (index % 3) * 400,
}));
/**
 * Sales fall as 900, 450, 300, 225, 180 and 150, under labels of very different lengths.
 */
const sources = ["Instagram stories", "Newsletter", "Promoters", "Search", "Posters in town", "Word of mouth"].map(
  (source, index) => ({ source, sales: Math.round(900 / (index + 1)) }),
);
/**
 * Used by both the grouped and the stacked chart. `as const` keeps the keys as literal types
 * rather than plain strings.
 */
const channels = [
  { key: "online", name: "Online" },
  { key: "door", name: "At the door" },
] as const;
/**
 * The shares add up to 100, and the bands are ten years wide: 18–27, 28–37, 38–47 and 48–57. Each
 * row takes a palette entry by position, so `chartColors` needs at least four.
 */
const ages = [48, 31, 15, 6].map((percent, index) => ({
  percent,
  value: percent * 26,
  valueLabel: `${percent}%`,
  barLabel: `${18 + index * 10}–${27 + index * 10}`,
  legendLabel: `Aged ${18 + index * 10} to ${27 + index * 10}`,
  gradient: gradientFill(Object.values(chartColors)[index]!),
  barSizeCompact: "small" as const,
}));

export default function ChartsExample() {
  return (
    <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:lg:grid-cols-2">
      <Card title="Page views">
        <SingleSeriesChart points={days} name="Views" />
      </Card>
      <Card title="Sales by channel">
        <SeriesChart
          data={months}
          xKey="month"
          kind="bar"
          series={[...channels, { key: "refunds", name: "Refunds", kind: "line" }]}
        />
      </Card>
      <Card title="Stacked">
        <SeriesChart
          data={months}
          xKey="month"
          kind="bar"
          isStacked
          series={[...channels, { key: "refunds", name: "Refunds" }]}
        />
      </Card>
      <Card title="Sources">
        <BarChart data={sources} xKey="source" yKey="sales" xAxisInterval={0} yAxisLabel="Tickets" reverseMobileAxis />
      </Card>
      <Card>
        <BarGraph title="Age" items={ages} />
      </Card>
      <Card title="Referrals">
        <BarLineChart
          isLineShouldBeVisible
          data={months.map(({ month, online, door }, index) => ({
            xValue: month,
            yValue: online,
            lineValue: door * 3,
            type: index > 3 ? "ghost" : "real",
          }))}
        />
        <SingleSeriesChart points={[]} height={100} />
      </Card>
    </div>
  );
}
