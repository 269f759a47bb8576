/*
 * Reads how the things that fans wrote were judged, and changes the status of an alert. The
 * overview query brings the totals, the average, its course and the open alerts in one answer.
 * `setAlertStatus` posts the new status and returns the alert from the answer; it leaves the
 * cached overview as it is, so refreshing that is up to the caller. `SentimentTotals` also serves
 * the analytics of a single post.
 */
import { anyRecord } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { unwrapData } from "@/kernel/api/loose-values";
import { field, list, moment, number, oneOf, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

/** How many of the things that fans wrote sound how, and how many were read for it. */
export const SentimentTotals = record({
  positive: number,
  neutral: number,
  negative: number,
  frustrated: number,
  mixed: number,
  scored: number,
});

/** A moment that needs a look. */
const SentimentAlert = record({
  id: number,
  accountId: number,
  platform: field((value) => (typeof value === "string" ? value : "instagram")),
  /** The post that it is about. */
  mediaId: optional(number),
  alertType: oneOf("negative_spike", "positive_surge", "post_negative_thread", "flag_cluster"),
  severity: oneOf("warning", "critical", "info"),
  status: oneOf("open", "acknowledged", "resolved"),
  windowStart: optional(moment),
  windowEnd: optional(moment),
  details: anyRecord,
  acknowledgedByCustomerId: optional(number),
  acknowledgedAt: optional(moment),
  createdAt: optional(moment),
});
export type SentimentAlert = Infer<typeof SentimentAlert>;

/**
 * An average that isn't known is null, for the period as for a day, because 0 is a real score in
 * the middle of the scale.
 */
const SentimentOverview = record({
  days: number,
  since: field((value) => (typeof value === "string" ? value : "")),
  totals: SentimentTotals,
  /** From −100 to 100. */
  averageScore: optional(number),
  series: list(record({ date: text, averageScore: optional(number) })),
  openAlerts: list(SentimentAlert),
});
export type SentimentOverview = Infer<typeof SentimentOverview>;

export const sentimentPath = (brandId: string) => `brand/${brandId}/social/insights/sentiment`;

export const SentimentService = {
  /** Of all accounts together for null. */
  overview: (brandId: string, accountId: number | null, days: number) =>
    recordQuery({
      path: sentimentPath(brandId),
      params: { days, account_id: accountId ?? undefined },
      of: SentimentOverview,
    }),
  async setAlertStatus(
    brandId: string,
    alertId: number,
    status: SentimentAlert["status"],
    attempt?: Attempt,
  ): Promise<SentimentAlert> {
    // Doesn't lie below `sentimentPath`, so a caller that wants the overview read again has to
    // name that path itself.
    const path = `brand/${brandId}/social/sentiment/alerts/${alertId}/status`;
    const { data } = await apiClient.post(path, { status }, attempt);
    // The same record as in the overview, with the same fallback: a status that isn't known would
    // read as "open".
    return parse(SentimentAlert, unwrapData(data));
  },
};
