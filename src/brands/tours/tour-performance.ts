import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { numberOrNull } from "@/kernel/api/fallback-fields";
import { readPage } from "@/kernel/api/page";
import { moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { decimalToMinor } from "@/kernel/format/minor-units";
import type { TableSort } from "@/kit/table/column";

/** In major units of the row's currency; null where the server keeps it from the reader. */

const TicketTypeSales = record({
  eventName: text,
  eventDate: moment,
  venue: text,
  ticketName: text,
  currency: text,
  ticketFaceValue: numberOrNull,
  ticketPrice: numberOrNull,
  ticketsSold: number,
  maxInventory: optional(number),
  percentageSold: number,
});
export type TicketTypeSales = Infer<typeof TicketTypeSales>;

const DaySales = record({
  orderDate: text,
  currency: text,
  group_num_sales: number,
  revenue: numberOrNull,
  grossRevenue: numberOrNull,
});
type DaySales = Infer<typeof DaySales>;

const pathOf = (tourId: string) => `tours/${tourId}/tickets/performance/`;

export const ticketTypeSalesQuery = (tourId: string) =>
  pagedQuery({
    path: pathOf(tourId),
    of: TicketTypeSales,
    params: { section: "ticket_types" },
    names: { per_page: "limit", direction: "order", search: "filters[search]" },
  });

/** Running totals need every day, also where the server gives fewer at once than it is asked for. */
async function fetchEveryDay(tourId: string, timeZone: string | undefined, signal: AbortSignal): Promise<DaySales[]> {
  const days: DaySales[] = [];
  let limit = 10_000;
  for (let page = 1; ; page += 1) {
    const params = { section: "daily_sales", page, limit, "filters[timezone]": timeZone };
    const { rows, total } = readPage(DaySales, (await apiClient.get(pathOf(tourId), { params, signal })).data);
    days.push(...rows);
    if (!rows.length || days.length >= (total ?? 0)) return days;
    if (page === 1) limit = rows.length;
  }
}

export const dailySalesQuery = (tourId: string, timeZone: string | undefined) =>
  queryOptions({
    queryKey: [...keyOfPath(pathOf(tourId)), "daily_sales", timeZone],
    queryFn: ({ signal }) => fetchEveryDay(tourId, timeZone, signal),
  });

/** A day in minor units. */
export type Day = Record<"group_num_sales" | "revenue" | "grossRevenue", number> & { orderDate: string };

/** Amounts of different currencies are never added up. A row that names none is in `usualCurrency`. */
export function daysByCurrency(rows: DaySales[], usualCurrency: string): Map<string, Day[]> {
  const days = new Map<string, Day[]>();
  for (const row of rows) {
    const currency = row.currency || usualCurrency;
    const revenue = decimalToMinor(row.revenue, currency) ?? 0;
    const grossRevenue = decimalToMinor(row.grossRevenue, currency) ?? 0;
    if (!days.has(currency)) days.set(currency, []);
    days.get(currency)?.push({ ...row, orderDate: row.orderDate.slice(0, 10), revenue, grossRevenue });
  }
  return days;
}

export const totalOf = (days: Day[], key: Exclude<keyof Day, "orderDate">) =>
  days.reduce((sum, day) => sum + day[key], 0);

const DAY_MS = 86_400_000;

/** A point for each day from the first sale to the last, those without sales included. */
export function pointsByDay(days: Day[], key: Exclude<keyof Day, "orderDate">) {
  const figures = new Map(days.map((day) => [day.orderDate, day[key]]));
  const times = days.map(({ orderDate }) => Date.parse(orderDate));
  const first = Math.min(...times);
  return Array.from({ length: (Math.max(...times) - first) / DAY_MS + 1 }, (_, index) => {
    const date = new Date(first + index * DAY_MS).toISOString().slice(0, 10);
    return { date, value: figures.get(date) ?? 0 };
  });
}

/** The days in the order shown, each with the sums up to itself. */
export function withRunningTotals(days: Day[], { key, direction }: TableSort) {
  const valueOf = (day: Day) => day[key as keyof Day];
  const ascending = (a: Day, b: Day) => Number(valueOf(a) > valueOf(b)) - Number(valueOf(a) < valueOf(b));
  const sums = { num_sales_total: 0, revenue_total: 0, grossRevenueTotal: 0 };
  return days
    .toSorted((a, b) => (direction === "asc" ? ascending(a, b) : ascending(b, a)))
    .map((day) => {
      sums.num_sales_total += day.group_num_sales;
      sums.revenue_total += day.revenue;
      sums.grossRevenueTotal += day.grossRevenue;
      return { ...day, ...sums };
    });
}
