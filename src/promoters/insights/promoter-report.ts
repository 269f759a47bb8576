// How the members of a brand's teams have performed. The server computes every figure; revenue is in minor units.
import type { GeographicsScopeFilter } from "@/analytics/geographics-scope";
import { listOrNone, numberOr } from "@/kernel/api/fallback-fields";
import { readRecord } from "@/kernel/api/loose-values";
import { amount, dictionary, field, flag, id, list, moment, number, oneOf } from "@/kernel/api/record";
import { optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Format } from "@/kernel/format/useFormat";

/**
 * "all" sets no limit: promoterReportParams leaves it out of the request.
 */
export const PERIODS = ["all", "30d", "90d", "365d"] as const;
export const TEAM_STATUSES = ["brand", "event", "former"] as const;

/**
 * The counts of one stretch of time. Results builds on these fields, and a member holds two
 * further windows, recent and prior, for the momentum cell.
 */
const Window = record({ visits: number, orders: number, tickets: number });

/**
 * Spread into members, events and totals, which lets one set of columns render a row of either
 * kind. The conversion rate may be missing, which is not the same as a rate of 0.
 */
const Results = record({
  ...Window.fields,
  revenue: amount,
  revenueByCurrency: dictionary(amount),
  conversionRate: optional(number),
  freeTickets: number,
  ownOrderTickets: number,
});
export type PromoterResults = Infer<typeof Results>;

const PromoterReportMember = record({
  ...Results.fields,
  customerId: id,
  firstName: text,
  lastName: text,
  email: text,
  accountDeleted: flag,
  status: oneOf("former", "brand", "event"),
  brandRole: text,
  viaParentBrand: flag,
  eventRoles: list(text),
  activeEventMemberships: number,
  activeTourMemberships: number,
  leftAt: moment,
  eventsWithSales: number,
  recent: Window,
  prior: Window,
});
export type PromoterReportMember = Infer<typeof PromoterReportMember>;

/**
 * The type is free text, so an insight of a type that the client doesn't know can still be parsed
 * and described. memberCount is held apart from memberIds, because the count is still of use when
 * the ids lead to no name.
 */
const InsightFields = record({
  type: text,
  severity: oneOf("info", "opportunity", "warning"),
  memberIds: list(text),
  memberCount: number,
  tickets: number,
  recentTickets: number,
  priorTickets: number,
  activeMembers: number,
  membersWithSales: number,
  visits: number,
  brandTickets: number,
  share: optional(number),
  medianConversionRate: optional(number),
});
/** Its figures come beside its other fields, or in a record of their own. */
export const PromoterInsight = field((value) => {
  // The nested record is taken out first and spread last, so a figure inside it wins over a field
  // of the same name beside it. An insight without a nested record keeps the fields it already
  // has.
  const { figures, ...insight } = readRecord(value);
  return parse(InsightFields, { ...insight, ...readRecord(figures) });
});
export type PromoterInsight = Infer<typeof PromoterInsight>;

/**
 * Sales in the currencies listed in `unconverted` are shown below the converted revenue by
 * useResultColumns, which takes that list from its caller.
 */
const PromoterReport = record({
  momentumWindowDays: numberOr(90),
  homeCurrency: text,
  reportingCurrency: text,
  currencies: list(text),
  rates: dictionary(number),
  unconverted: list(text),
  totals: record({
    ...Results.fields,
    members: number,
    brandTeam: number,
    eventTeam: number,
    former: number,
    attributedShare: optional(number),
  }),
  members: listOrNone(PromoterReportMember),
  truncated: flag,
  insights: listOrNone(PromoterInsight),
});
export type PromoterReport = Infer<typeof PromoterReport>;

const PromoterMembership = record({
  scope: text,
  scopeName: text,
  role: text,
  joinedAt: moment,
  removedAt: moment,
  active: flag,
});
export type PromoterMembership = Infer<typeof PromoterMembership>;

const PromoterReportEvent = record({ ...Results.fields, eventId: id, name: text, onTeam: flag });
export type PromoterReportEvent = Infer<typeof PromoterReportEvent>;

/**
 * Has its own `unconverted` list next to events that carry the same result fields as a member, so
 * the events can go through the same columns as the report's rows.
 */
const PromoterDetail = record({
  unconverted: list(text),
  memberships: listOrNone(PromoterMembership),
  events: listOrNone(PromoterReportEvent),
});

export type PromoterReportFilters = GeographicsScopeFilter & { period?: string; currency?: string };

/**
 * Leaves out filters that don't narrow anything: the period "all", an empty currency and an empty
 * list of events. For example, { period: "30d", currency: "gbp", event_ids: [] } becomes { period:
 * "30d", currency: "GBP" }. Other scope fields pass through unchanged.
 */
const promoterReportParams = ({ period, currency, event_ids, ...scope }: PromoterReportFilters) => ({
  ...scope,
  ...(period && period !== "all" && { period }),
  ...(currency && { currency: currency.toUpperCase() }),
  ...(event_ids?.length && { event_ids }),
});

/**
 * The common base of both requests; the detail request appends the customer's id.
 */
const reportPath = (brandId: string) => `brands/${brandId}/relationships/promoters`;

export const promoterReportQuery = (brandId: string, filters: PromoterReportFilters) =>
  recordQuery({
    path: reportPath(brandId),
    params: promoterReportParams(filters),
    of: record({ promoters: PromoterReport }),
  });

/**
 * Builds its parameters with the same function as the report. Given the same filters, a member's
 * detail is therefore asked for with the same scope, period and currency as the row it was opened
 * from.
 */
export const promoterDetailQuery = (brandId: string, customerId: string, filters: PromoterReportFilters) =>
  recordQuery({
    path: `${reportPath(brandId)}/${customerId}`,
    params: promoterReportParams(filters),
    of: record({ promoter: PromoterDetail }),
  });

/** A rate of 0.125 as "12.5%". */
export const formatRate = (format: Format, rate: number | null | undefined, maximumFractionDigits = 1): string =>
  format.percent(rate == null ? rate : rate * 100, { maximumFractionDigits });
