/*
 * Describes the answers of the three sales reports and builds the queries that fetch them. A view
 * is reduced to its parameters, joined with the path of the brand's report, and passed to
 * recordQuery with the record that its answer has to fit. The types are inferred from those
 * records, so a field is changed in one place.
 */
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { list, number, oneOf, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { GeographicsScopeFilter } from "../../geographics-scope";
import { numberOrNull, textOrNull } from "../report-fields";

/**
 * "all" is also the default of both lists, so choosing it sends no parameter.
 */
export const PERIODS = ["all", "30d", "90d", "365d"] as const;
export const STATUSES = ["all", "upcoming", "past", "cancelled"] as const;

/**
 * Counts are required, while dates, places, money and capacity may be null, and whoever shows a
 * row has to handle that.
 */
const SalesEventRow = record({
  eventId: text,
  name: text,
  startDate: textOrNull,
  endDate: textOrNull,
  venue: textOrNull,
  city: textOrNull,
  status: oneOf("upcoming", "past", "cancelled"),
  tickets: number,
  orders: number,
  tickets_7d: number,
  /** Of the gross and the net revenue; the converted one is in the report's. */
  currency: textOrNull,
  grossRevenue: numberOrNull,
  netRevenue: numberOrNull,
  netRevenueConverted: numberOrNull,
  capacity: numberOrNull,
  soldPct: numberOrNull,
  lastSaleAt: textOrNull,
});
export type SalesEventRow = Infer<typeof SalesEventRow>;

/**
 * The record and the type share a name: the record reads the answer, the type describes the
 * result. The revenue totals have to stay nullable, since isMoneyHidden goes by both being null.
 */
export const SalesSummary = record({
  period: record({ from: textOrNull, to: textOrNull }),
  currency: textOrNull,
  currencies: list(text),
  ratesAsOf: textOrNull,
  unconverted: list(text),
  truncated: onlyTrue,
  eventLimit: numberOrNull,
  totals: record({
    events: number,
    eventsWithSales: number,
    eventsOnSale: numberOrNull,
    tickets: number,
    ticketsAllTime: numberOrNull,
    orders: number,
    grossRevenue: numberOrNull,
    netRevenue: numberOrNull,
    refunds: numberOrNull,
    avgTicketPrice: numberOrNull,
    /** Null where there is no limit. */
    capacity: numberOrNull,
    soldPct: numberOrNull,
  }),
  series: record({
    bucket: oneOf("day", "week", "month"),
    points: list(record({ date: text, tickets: number, orders: number, netRevenue: numberOrNull })),
  }),
  seriesScope: text,
  events: record({ rows: list(SalesEventRow), pagination: record({ total: numberOrNull }), truncated: onlyTrue }),
});
export type SalesSummary = Infer<typeof SalesSummary>;

/**
 * In frequency, events is text and not a number, so it can't be added up or compared as one.
 */
const RepeatBuyersReport = record({
  currency: textOrNull,
  buyers: number,
  newBuyers: number,
  returningBuyers: number,
  eventsCounted: number,
  repeatRate: numberOrNull,
  avgEventsPerBuyer: numberOrNull,
  frequency: list(record({ events: text, buyers: number, netRevenue: numberOrNull })),
  topReturningEvents: list(record({ name: text, buyers: number, returningBuyers: number })),
  truncated: onlyTrue,
});
export type RepeatBuyersReport = Infer<typeof RepeatBuyersReport>;

const SalesCurves = record({
  currency: textOrNull,
  curves: list(
    record({
      eventId: text,
      name: text,
      points: list(record({ date: text, daysBefore: numberOrNull, ticketsCum: number, netRevenueCum: numberOrNull })),
    }),
  ),
});
export type SalesCurves = Infer<typeof SalesCurves>;

export type SalesView = GeographicsScopeFilter &
  Partial<Record<"period" | "currency" | "status" | "search" | "sort" | "order", string>> &
  Partial<Record<"page" | "per_page", number>>;

export const PAGE_SIZE = 25;
/**
 * Values equal to these are dropped from the request, so they must agree with what the server
 * assumes when a parameter is absent.
 */
const DEFAULTS: SalesView = {
  period: "all",
  status: "all",
  sort: "start_date",
  order: "desc",
  page: 1,
  per_page: PAGE_SIZE,
};

/** Views that differ only in defaults, or in the order of their events, give the same parameters, and so one query. */
export function salesSummaryParams({ currency, search, event_ids: ids, ...view }: SalesView): SalesView {
  // For example, period "all", page 2, currency "gbp" and event_ids [102, 101] become page 2,
  // currency "GBP" and event_ids [101, 102]. The ids are compared as numbers, as the default sort
  // would put 10 before 9, and toSorted leaves the caller's array alone.
  const tidy = {
    ...view,
    currency: currency?.toUpperCase(),
    search: search?.trim(),
    event_ids: ids?.length ? ids.toSorted((a, b) => a - b) : undefined,
  };
  // Falsy values go too, so a search of nothing but spaces, trimmed to an empty text, is the same
  // as no search.
  return Object.fromEntries(
    Object.entries(tidy).filter(([name, value]) => value && value !== DEFAULTS[name as keyof SalesView]),
  );
}

/**
 * Shared by the three queries, so that each gets the same tidied parameters.
 */
const readOf = (brandId: string, report: string, view: SalesView) => ({
  path: `brands/${brandId}/relationships/${report}`,
  params: salesSummaryParams(view),
});

/**
 * Each report arrives under a key of its own, so readers take salesSummary, repeatBuyers or
 * salesCurves from the result.
 */
const SummaryAnswer = record({ salesSummary: SalesSummary });
const RepeatBuyersAnswer = record({ repeatBuyers: RepeatBuyersReport });
const CurvesAnswer = record({ salesCurves: SalesCurves });

/**
 * The three queries differ only in the report's name in the path and in the record of the answer.
 */
export const salesSummaryQuery = (brandId: string, view: SalesView) =>
  recordQuery({ ...readOf(brandId, "sales-summary", view), of: SummaryAnswer });
export const repeatBuyersQuery = (brandId: string, view: SalesView) =>
  recordQuery({ ...readOf(brandId, "repeat-buyers", view), of: RepeatBuyersAnswer });
export const salesCurvesQuery = (brandId: string, view: SalesView) =>
  recordQuery({ ...readOf(brandId, "sales-curves", view), of: CurvesAnswer });

/** The server leaves the money out for those who may not see it. */
export const isMoneyHidden = ({ totals }: SalesSummary): boolean =>
  totals.netRevenue === null && totals.grossRevenue === null;
