import { useQuery } from "@tanstack/react-query";
import { performancePath } from "@/analytics/performance-service";
import { listOrNone, textOr } from "@/kernel/api/fallback-fields";
import { number, optional, record, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { decimalToMinor } from "@/kernel/format/minor-units";

const EVERY_MS = 60_000;

/** Decimals in major units. Which of them a row has depends on what it is about. */
const SoldRow = record({
  currency: textOr("USD"),
  boxOfficePayment: number,
  income: optional(number),
  grossIncome: optional(number),
  netRevenue: optional(number),
  revenue: optional(number),
});
export const SoldRows = record({ sales: listOrNone(SoldRow), addOnBreakdown: listOrNone(SoldRow) });

function minorByCurrency(rows: Infer<typeof SoldRow>[], amountOf: (row: Infer<typeof SoldRow>) => number) {
  const sums: Record<string, number> = {};
  for (const row of rows) sums[row.currency] = (sums[row.currency] ?? 0) + amountOf(row);
  const minor = Object.entries(sums).map(([currency, sum]) => [currency, decimalToMinor(sum, currency) ?? 0] as const);
  return Object.fromEntries(minor.filter(([, amount]) => amount > 0));
}

const ticketIncome = (row: Infer<typeof SoldRow>) =>
  row.income || row.grossIncome || row.netRevenue || row.revenue || 0;

/** What was sold in minor units by currency, without the sales at the door. */
export const liveRevenueOf = ({ sales, addOnBreakdown }: Infer<typeof SoldRows>) => ({
  ticketRevenueByCurrency: minorByCurrency(
    sales.filter(({ boxOfficePayment }) => !boxOfficePayment),
    ticketIncome,
  ),
  addOnRevenueByCurrency: minorByCurrency(addOnBreakdown, (row) => row.netRevenue || row.income || row.revenue || 0),
  /** The server keeps the amounts from some roles. */
  isKeptBack:
    sales.length > 0 && sales.every((row) => (row.income ?? row.grossIncome ?? row.netRevenue ?? row.revenue) === null),
});

/** Whether there are takings that the live revenue leaves out. */
const hasDoorSales = ({ sales }: Infer<typeof SoldRows>) =>
  sales.some((row) => row.boxOfficePayment && ticketIncome(row) > 0);

const figuresOf = (sold: Infer<typeof SoldRows>) => ({ ...liveRevenueOf(sold), hasDoorSales: hasDoorSales(sold) });
const NOTHING_SOLD = figuresOf({ sales: [], addOnBreakdown: [] });

/** What tickets and add-ons bring in, read again every minute. A failed read keeps the figures before it. */
export function useLiveRevenue(eventId: string) {
  const { data = NOTHING_SOLD, ...query } = useQuery({
    ...recordQuery({ path: performancePath(eventId), params: { section: "sales|add_on_breakdown" }, of: SoldRows }),
    select: figuresOf,
    refetchInterval: EVERY_MS,
  });
  return {
    ...data,
    isLoading: query.isFetching,
    hasFailed: query.isError || data.isKeptBack,
    lastFetchedAt: query.dataUpdatedAt || null,
    refresh: query.refetch,
  };
}
export type LiveRevenue = ReturnType<typeof useLiveRevenue>;
