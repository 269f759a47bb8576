/*
 * Reads published posts with their results, both as a list for an account and as the full
 * analytics of one post. `PostResult` and `PostAnalytics` each parse what was sent and then pass
 * it through `engagementOf`, which brings the engagement rate to per cent where the figures allow
 * it. How hot the account is comes in the meta of the page of posts, from where `readHotness`
 * takes it. `insightsPath` is the common start of the paths for one account.
 */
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

/**
 * The two figures that a post carries itself and that fill in for missing metrics.
 */
type Counts = Pick<Infer<typeof PublishedPost>, "likeCount" | "commentsCount">;
type Figures = { metrics: Infer<typeof PostMetrics>; engagementRate: number | null };

/** In per cent. A server may send a share, such as 0.034: the post's own figures tell which it is. */
function engagementOf({ metrics, engagementRate: rate }: Figures, media: Counts): number | null {
  const { reach } = metrics;
  // The metrics go first, and the post's own counts fill in where they are null. A 0 in the
  // metrics is kept.
  const likes = metrics.likes ?? media.likeCount;
  const comments = metrics.comments ?? media.commentsCount;
  // With no rate, no reach or neither likes nor comments there is nothing to compare, so the rate
  // stays as sent. A reach of 0 also ends here, which keeps it out of the division.
  if (rate === null || !reach || (likes ?? comments) === null) return rate;
  // The reading that lies nearer to this wins. With a reach of 4200, 120 likes and 14 comments it
  // is about 3.19. A rate of 0.0342 is 0.23 away when read as a share and 3.16 away as it stands,
  // so it becomes 3.42. A rate of 3.4 would turn into 340 and is kept. A tie keeps the rate as
  // sent.
  const expected = (((likes ?? 0) + (comments ?? 0)) / reach) * 100;
  return Math.abs(rate * 100 - expected) < Math.abs(rate - expected) ? rate * 100 : rate;
}

const SentResult = record({
  ...PublishedPost.fields,
  metrics: PostMetrics,
  engagementRate: optional(number),
  sales: optional(PostSales),
});

/** A published post with its results. */
export const PostResult = field((value) => {
  // Given twice below, because in this shape the metrics and the post's own counts lie side by
  // side.
  const post = parse(SentResult, value);
  return { ...post, engagementRate: engagementOf(post, post) };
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

/**
 * A status that isn't among the four reads as "pending", the first of them, and so counts as still
 * being written.
 */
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
  // A missing summary can come as an empty list, which `isObject` alone may let through. It has to
  // read as none, not as one that is pending.
  if (!isObject(value) || Array.isArray(value)) return null;
  const sent = parse(Intelligence, value);
  // Covers a first summary under way as well as a finished one that is being written anew, so this
  // flag alone tells whether to wait.
  return { ...sent, isRefreshing: sent.isRefreshing || isAtWork(sent.status) };
});
export type PostIntelligence = NonNullable<Infer<typeof PostIntelligence>>;

const SentAnalytics = record({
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

export const PostAnalytics = field((value) => {
  // Here the post lies under `media`, apart from the metrics, so its counts are handed over from
  // there.
  const analytics = parse(SentAnalytics, value);
  return { ...analytics, engagementRate: engagementOf(analytics, analytics.media) };
});
export type PostAnalytics = Infer<typeof PostAnalytics>;

export const postAnalyticsQuery = (brandId: string, mediaId: number) =>
  recordQuery({ path: `brand/${brandId}/social/media/${mediaId}/post-analytics`, of: PostAnalytics });
