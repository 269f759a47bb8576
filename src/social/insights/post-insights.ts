import { isAtWork } from "@/kernel/api/at-work";
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { isObject } from "@/kernel/api/loose-values";
import { field, list, moment, number, oneOf, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { toWebAddress } from "@/kit/values/web-address";
import { PostSales } from "../posts/post-sales";
import { SentimentTotals } from "./sentiment-records";

export const insightsPath = (brandId: string, accountId: number) =>
  `brand/${brandId}/social/accounts/${accountId}/insights`;

const PostMetrics = record({
  reach: optional(number),
  views: optional(number),
  likes: optional(number),
  comments: optional(number),
});

const PublishedPost = record({
  mediaId: number,
  externalId: text,
  mediaType: text,
  mediaProductType: text,
  caption: text,
  permalink: field(toWebAddress),
  thumbnailUrl: text,
  mediaUrl: text,
  postedAt: moment,
  likeCount: optional(number),
  commentsCount: optional(number),
});

/** A published post with its results. */
export const PostResult = record({
  ...PublishedPost.fields,
  metrics: PostMetrics,
  /** Per cent. */
  engagementRate: optional(number),
  sales: optional(PostSales),
});
export type PostResult = Infer<typeof PostResult>;

/** What an account has published, with the `accountHotness` beside it. */
export const accountPostResults = (brandId: string, accountId: number) =>
  pagedQuery({ path: `${insightsPath(brandId, accountId)}/posts`, of: PostResult, at: "posts" });

const AccountHotness = record({
  /** From 0 to 100. */
  score: number,
  label: text,
  trend: text,
  sampledPosts: number,
  windowDays: number,
});
export type AccountHotness = Infer<typeof AccountHotness>;

/** How hot an account is right now, from what a page of its posts says beside them. */
export const readHotness = (meta: Record<string, unknown>): AccountHotness | null =>
  isObject(meta.account_hotness) ? parse(AccountHotness, meta.account_hotness) : null;

const Intelligence = record({
  status: oneOf("pending", "running", "ready", "failed"),
  postSummary: optional(text),
  commentThreadSummary: optional(text),
  isRefreshing: onlyTrue,
  requestedAt: optional(moment),
  generatedAt: optional(moment),
  sourceCommentsCount: number,
  sampledComments: number,
});

/** The summary that the server writes of a post and of what fans say under it. */
const PostIntelligence = field((value) => {
  if (!isObject(value) || Array.isArray(value)) return null;
  const sent = parse(Intelligence, value);
  return { ...sent, isRefreshing: sent.isRefreshing || isAtWork(sent.status) };
});
export type PostIntelligence = NonNullable<Infer<typeof PostIntelligence>>;

export const PostAnalytics = record({
  media: PublishedPost,
  metrics: PostMetrics,
  metricsSeries: list(record({ date: text, reach: optional(number), views: optional(number) })),
  engagementRate: optional(number),
  hotnessScore: optional(number),
  sentiment: SentimentTotals,
  topComments: list(
    record({
      username: text,
      text,
      sentiment: text,
      likeCount: number,
      replyCount: number,
      commentedAt: moment,
    }),
  ),
  intelligence: PostIntelligence,
  sales: optional(PostSales),
});
export type PostAnalytics = Infer<typeof PostAnalytics>;

export const postAnalyticsQuery = (brandId: string, mediaId: number) =>
  recordQuery({ path: `brand/${brandId}/social/media/${mediaId}/post-analytics`, of: PostAnalytics });
