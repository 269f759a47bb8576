/*
 * Reads the figures of a brand's accounts and builds the queries that fetch them. One query brings
 * totals, the totals before and a series for all accounts or one; the other brings a single metric
 * of one account by day. The reader of posts at the end is no query: a list or page query takes it
 * as its `of`, and it is told which list the rows come from.
 */
import { readRecord, readText } from "@/kernel/api/loose-values";
import { id, list, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { field } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

/**
 * Stands for this period, for the one before and, spread into the series, for each day, so a
 * change here reaches all three.
 */
const totals = record({ reach: number, views: number, interactions: number, followersCount: optional(number) });
const deltas = record({
  reach: optional(number),
  views: optional(number),
  interactions: optional(number),
  followersCount: optional(number),
});

/** What the brand's accounts, or one of them, have reached in a period, beside the period before. */
const InsightsOverview = record({
  days: optional(number),
  since: text,
  until: text,
  accountsIncluded: number,
  totals,
  previousTotals: totals,
  deltas,
  series: list(record({ date: text, ...totals.fields })),
});
export type InsightsOverview = Infer<typeof InsightsOverview>;

export const INSIGHT_DAYS = 28;

/**
 * Null asks for the brand's accounts together.
 */
export const insightsOverviewQuery = (brandId: string, accountId: number | null = null, days = INSIGHT_DAYS) =>
  recordQuery({
    path: `brand/${brandId}/social/insights/overview`,
    params: { days, account_id: accountId ?? undefined },
    of: InsightsOverview,
  });

const DailyMetric = record({
  accountId: optional(number),
  metric: text,
  since: text,
  until: text,
  series: list(record({ date: text, value: optional(number) })),
});

/** One metric of one account, day by day. */
export const dailyMetricQuery = (brandId: string, accountId: number, metric: "reach" | "views", days = INSIGHT_DAYS) =>
  recordQuery({
    path: `brand/${brandId}/social/accounts/${accountId}/insights/daily`,
    params: { metric, days },
    of: DailyMetric,
  });

const SentPost = record({
  caption: optional(text),
  mediaType: optional(text),
  permalink: optional(text),
  mediaUrl: optional(text),
  thumbnailUrl: optional(text),
  firstSeenAt: optional(text),
  likeCount: optional(number),
  commentsCount: optional(number),
});

/** A post in one of an account's two lists. */
export const socialInsightsPost = (from: "recent" | "top") =>
  field((value) => {
    const sent = readRecord(value);
    // Serves two fields. An id that is no number gives a null `id` below, yet still stands in as
    // `externalId` if none was sent.
    const ownId = parse(optional(id), sent.id);
    // A flag that was sent counts, even when it is false; the list decides only where the flag is
    // missing. A row of the "top" list without flags gets `seenTop` true and `seenRecent` false.
    const isSeen = (member: string, usual: boolean) => (member in sent ? !!sent[member] : usual);
    return {
      ...parse(SentPost, value),
      id: Number(ownId) || null,
      externalId: readText(sent.external_id) || ownId || "",
      postedAt: readText(sent.posted_at) ?? readText(sent.timestamp) ?? null,
      seenRecent: isSeen("seen_recent", from === "recent"),
      seenTop: isSeen("seen_top", from === "top"),
    };
  });
