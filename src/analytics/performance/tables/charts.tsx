// The charts that stand between a tab's figures and its table.
import type { ReactNode } from "react";
import { useFormat } from "@/kernel/format/useFormat";
import { Card } from "@/kit/layout/Card";
import { chartSeriesOf } from "../../reports/sales-series";
import { SalesOverTime } from "../../reports/SalesOverTime";
import { ShareList } from "../../reports/ShareList";
import { writeAmount, type Amount } from "../figures";

/**
 * Sellers beyond this are dropped, not gathered into a remainder: of ten, the two with the lowest
 * quantity don't appear.
 */
const MOST_BARS = 8;

/**
 * The charts below spread these props onto their Card unchanged.
 */
interface ChartCardProps {
  title: string;
  subtitle?: ReactNode;
  rightAction?: ReactNode;
}

interface TopSellersProps extends ChartCardProps {
  sellers: readonly { name: string; quantity: number; revenue?: Amount }[];
  currency?: string;
}

/** What sold the most. One alone is no comparison, and gets no chart. */
export function TopSellers({ sellers, currency = "", ...card }: TopSellersProps) {
  // Has to stay above the early return, because React needs the same hooks to run on each render.
  const format = useFormat();
  // With a rightAction the card stays even for one seller or none, so the control in it remains
  // within reach.
  if (sellers.length < 2 && !card.rightAction) return null;
  // Copies before sorting, as sellers is read-only and belongs to the caller.
  const best = sellers.toSorted((a, b) => b.quantity - a.quantity).slice(0, MOST_BARS);
  return (
    <Card {...card}>
      <ShareList
        shares={best.map(({ name, quantity, revenue = null }) => ({
          name,
          value: quantity,
          figure: format.number(quantity),
          note: revenue === null ? null : writeAmount(format, revenue, currency),
        }))}
      />
    </Card>
  );
}

interface CountsByDayProps extends ChartCardProps {
  days: readonly { date: string; count: number }[];
  /** What is counted. */
  name: string;
}

/**
 * Passes the counts as tickets, the metric SalesOverTime draws by default; revenue is therefore
 * null.
 */
export function CountsByDay({ days, name, ...card }: CountsByDayProps) {
  const format = useFormat();
  // The map makes a new array, so sorting in place leaves the caller's days as they were.
  const points = days
    .map(({ date, count }) => ({ date, tickets: count, netRevenue: null }))
    .sort((a, b) => a.date.localeCompare(b.date));
  return (
    <Card {...card}>
      <SalesOverTime
        series={chartSeriesOf({ bucket: "day", points })}
        name={name}
        height={200}
        formatValue={format.number}
      />
    </Card>
  );
}
