/*
 * Builds the queries for an event's traffic: its single visits, a report on campaigns and a
 * funnel. Each query pairs a path and its params with a reader that turns the untyped answer into
 * typed records. Visits are picked out by hand, while campaign rows and funnel stages go through
 * declared schemas. The bucket or group that is asked for goes to the server and also steers how
 * the answer is read, so both sides have to get the same one.
 */
import { readList, readRecord, readText } from "@/kernel/api/loose-values";
import {
  dictionary,
  field,
  flag,
  list,
  moment,
  number,
  optional,
  parse,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { reportQuery } from "../../reports/usePreparingReportQuery";
import { readLocated } from "../geographics/geographics-service";
import type { Bucket } from "./visits";

/** Days in the event's time zone; neither for all time. */
type TrafficDays = { date_from?: string; date_to?: string };

/**
 * The keys are also the member names that `readVisit` gives a visit, so a category can index a
 * visit directly. Rename them in both places together.
 */
export const DEVICE_CATEGORIES = {
  browser: "browser",
  device_type: "deviceType",
  platform_description: "platform",
  device_brand_name: "deviceBrand",
  device_name: "deviceName",
} as const;
export type DeviceCategory = keyof typeof DEVICE_CATEGORIES;

/** Read by hand, since a large event has a hundred thousand. */
const readVisit = (sent: Record<string, unknown>) => ({
  id: readText(sent.id) ?? "",
  createdAt: readText(sent.created_at) ?? "",
  page: readText(sent.page) ?? "",
  browser: readText(sent.browser) ?? "",
  device_type: readText(sent.device_type) ?? "",
  platform_description: readText(sent.platform_description) ?? "",
  device_brand_name: readText(sent.device_brand_name) ?? "",
  device_name: readText(sent.device_name) ?? "",
});
export type TrafficVisit = ReturnType<typeof readVisit>;

function readTraffic(answer: unknown, bucket: Bucket) {
  // Keeps only entries whose time starts with a full date, one character and a two-digit hour,
  // since visits are later cut at those positions. "2027-03-01 14:05:00" passes; "2027-03-01"
  // alone is dropped, as is an entry with no time.
  const dated = (member: string) =>
    readList(readRecord(answer)[member])
      .map(readRecord)
      .filter((sent) => /^\d{4}-\d\d-\d\d.\d\d/.test(String(sent.created_at)));
  return {
    bucket,
    pageVisits: dated("event_hour_unique").map(readVisit),
    hourlyConfirmations: dated("confirmation_hour_unique").map(readVisit),
    confirmations: dated(`confirmation_${bucket}_unique`).map(readVisit),
    located: dated("location_unique").map((sent) => ({ ...readLocated(sent), createdAt: String(sent.created_at) })),
  };
}
export type TrafficData = ReturnType<typeof readTraffic>;

/**
 * For the bucket "day" this sends the groups "day" and "unique", and the reader takes
 * `confirmation_day_unique`. Structural sharing is off because the query library would otherwise
 * compare each new answer with the old one, member by member, which is slow for so many visits.
 */
export const trafficQuery = (eventId: string, bucket: Bucket, days: TrafficDays) => ({
  ...recordQuery({
    path: `events/${eventId}/relationships/traffic/`,
    params: { "group_by[]": [bucket, "unique"], ...days },
    of: field((answer) => readTraffic(answer, bucket)),
  }),
  structuralSharing: false,
});

export const CAMPAIGN_GROUPS = ["source", "medium", "campaign"] as const;
type CampaignGroup = (typeof CAMPAIGN_GROUPS)[number];

const NONE_MARKER = "(none)";

/** The server leaves the revenue out for roles that may not see money. */
const sales = { orders: number, tickets: number, netRevenue: optional(number) };
/**
 * Shared by the rows and the totals, so a figure added here is read in both.
 */
const figures = {
  ...sales,
  clicks: number,
  visits: number,
  conversionRate: optional(number),
  revenueByCurrency: dictionary(number),
};

const TrafficSourceSplit = record({ trafficSource: text, ...sales });
export type TrafficSourceSplit = Infer<typeof TrafficSourceSplit>;

const SentRow = record({
  source: text,
  medium: text,
  campaign: text,
  untagged: optional(flag),
  byTrafficSource: list(TrafficSourceSplit),
  ...figures,
});

const SentCampaigns = record({
  computedAt: moment,
  currency: text,
  rows: list(SentRow),
  totals: optional(record(figures)),
  pagination: record({ total: optional(number) }),
  truncated: flag,
});

/**
 * Without a total from the server, the count of the rows in this answer stands in. `moneyHidden`
 * needs totals whose net revenue is null; when the totals themselves are absent it is false.
 */
export function normalizeCampaignsReport(sent: unknown, groupBy: CampaignGroup) {
  const { rows, currency, pagination, ...report } = parse(SentCampaigns, sent);
  return {
    ...report,
    groupBy,
    currency: currency.toUpperCase(),
    total: pagination.total ?? rows.length,
    moneyHidden: report.totals?.netRevenue === null,
    rows: rows.map((row) => {
      // An empty name becomes the marker as well, hence `||`. The server's `untagged` wins
      // whenever it is sent: false with an empty source gives the value "(none)" but `isNone`
      // false. Only without it does the marker decide.
      const value = row[groupBy] || NONE_MARKER;
      return { ...row, value, isNone: row.untagged ?? value === NONE_MARKER };
    }),
  };
}
export type CampaignsReport = ReturnType<typeof normalizeCampaignsReport>;
export type CampaignRow = CampaignsReport["rows"][number];

type CampaignsRequest = TrafficDays & { group_by: CampaignGroup; page: number; per_page: number; search?: string };

/**
 * The same `group_by` is sent and then used to choose each row's `value`, so the two can't drift
 * apart.
 */
export const campaignsQuery = (eventId: string, params: CampaignsRequest) =>
  recordQuery({
    path: `events/${eventId}/relationships/traffic-campaigns/`,
    params,
    of: field((answer) => normalizeCampaignsReport(readRecord(answer).campaigns, params.group_by)),
  });

const FunnelStage = record({
  key: text,
  sessions: optional(number),
  orders: optional(number),
  rateFromPrevious: optional(number),
  comparedWith: text,
  dataSince: moment,
});
export type FunnelStage = Infer<typeof FunnelStage>;

export const funnelQuery = (eventId: string, days: TrafficDays) =>
  reportQuery({
    path: `events/${eventId}/relationships/traffic-funnel/`,
    params: days,
    at: "funnel",
    of: record({ computedAt: moment, stages: list(FunnelStage) }),
  });
