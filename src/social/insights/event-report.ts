/*
 * Describes the report on what social media did for an event, and holds the calls around it.
 * Answers are read through the records, which share the sales fields of PostSales so that posts,
 * outreach and totals count sales alike. EventReportService builds queries for reading and sends
 * the changes straight to the API, with addresses that all start from reportPath.
 */
import { apiClient } from "@/kernel/api/api-client";
import { onlyTrue, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { dictionary, field, flag, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { toWebAddress } from "@/kit/values/web-address";
import { PostSales } from "../posts/post-sales";
import { SocialEvent } from "./events-overview";
import { SentimentTotals } from "./sentiment-records";

/**
 * The order of the fields matters: revenue stands after the spread, so it replaces a field of that
 * name from PostSales and may be missing for a post. A spread put last would win instead.
 */
const TopPost = record({
  itemId: number,
  platform: text,
  thumbnailUrl: text,
  caption: text,
  publishedAt: text,
  permalink: field(toWebAddress),
  reach: optional(number),
  impressions: optional(number),
  engagement: optional(number),
  ...PostSales.fields,
  revenue: optional(number),
});
export type TopPost = Infer<typeof TopPost>;

/** What social media has done for an event. */
export const SocialEventReport = record({
  event: SocialEvent,
  posts: record({
    published: number,
    /** There are more than were counted. */
    truncated: onlyTrue,
    postsWithInsights: number,
    reach: number,
    impressions: number,
    engagement: number,
    top: list(TopPost),
  }),
  conversation: record({
    available: trueUnlessDenied,
    comments: number,
    messages: number,
    mentions: number,
    sentiment: SentimentTotals,
  }),
  outreach: record({
    autoReplies: record({ ...PostSales.fields, flows: number, dmsSent: number }),
    presale: record({ ...PostSales.fields, signups: number, invited: number, purchased: number }),
    fanMessages: record({ ...PostSales.fields, campaigns: number, dmsSent: number }),
  }),
  sales: record({
    ...PostSales.fields,
    bySource: dictionary(PostSales),
  }),
});
export type SocialEventReport = Infer<typeof SocialEventReport>;

/** The report compares the event with no other. */
const compare = "none";

/**
 * The root of the other addresses: brand "b1" and event 12 give brand/b1/social/event-report/12,
 * and the subscription and the print record are reached below it.
 */
const reportPath = (brandId: string, eventId: number) => `brand/${brandId}/social/event-report/${eventId}`;
const subscriptionPath = (brandId: string, eventId: number) => `${reportPath(brandId, eventId)}/subscription`;

/**
 * get and subscription return queries for the caller to run, while setSubscribed and recordPrint
 * send their request at once. Whoever tells of a print makes the idempotencyKey, and has to keep
 * it when telling of the same print again; a fresh key would make it another print.
 */
export const EventReportService = {
  get: (brandId: string, eventId: number) =>
    recordQuery({ path: reportPath(brandId, eventId), params: { compare }, of: SocialEventReport }),

  /** Whether the user is sent the report regularly. */
  subscription: (brandId: string, eventId: number) =>
    recordQuery({
      path: subscriptionPath(brandId, eventId),
      of: record({ subscribed: flag }, { otherNames: { subscribed: "isSubscribed" } }),
    }),

  // The method carries the choice, with no body: on sends PUT and off sends DELETE to the same
  // address. The cached subscription isn't refreshed here, so that is left to the caller.
  setSubscribed: (brandId: string, eventId: number, on: boolean) =>
    apiClient[on ? "put" : "delete"](subscriptionPath(brandId, eventId)),

  /** Tells that a report is printed. The same print has the same key, however often it is told. */
  recordPrint: (brandId: string, eventId: number, reportAsOf: string, idempotencyKey: string) =>
    apiClient.post(`${reportPath(brandId, eventId)}/print-record`, {
      compare,
      report_as_of: reportAsOf,
      idempotency_key: idempotencyKey,
    }),
};
