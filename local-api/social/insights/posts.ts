/*
 * Serves the analytics of published posts: a sortable list for one account and a detailed view of
 * a single post. Both build on show, which joins a post with its metrics, hotness and sales; the
 * detailed view adds a daily series, top comments and a written summary. Summaries are kept in a
 * table and written on the world's clock, so a first request gets a pending one and a later
 * request the text. Hotness rests on interactions alone and is averaged over recent posts for the
 * account.
 */
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, SECOND } from "../../clock.ts";
import { pageOf } from "../../paging.ts";
import { brandFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { fromApiTime, toApiDay, toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts } from "../network/accounts.ts";
import { comments } from "../network/comments.ts";
import { fans } from "../network/fans.ts";
import { salesThrough } from "../network/links.ts";
import { postMetrics, reachedBy } from "../network/metrics.ts";
import { posts, type PostRow } from "../network/posts.ts";
import { accountFor, daysOf, permalinkOf } from "./asked.ts";
import { moodOf } from "./sentiment.ts";

/** From 0 to 100. */
const hotnessOf = (world: World, post: PostRow) => Math.min(100, Math.round(postMetrics(world, post).interactions / 6));

/**
 * Since hotness is interactions divided by 6, a post with 300 of them scores 50 and is "warm", and
 * from 450 on it is "hot".
 */
const labelOf = (score: number) => (score >= 75 ? "hot" : score >= 50 ? "warm" : score >= 25 ? "mild" : "cool");

/**
 * Expects the posts newest first, because it compares the newer half with the older. Scores of 60,
 * 50, 40, 30, 20 give halves averaging 50 and 25, so the trend is "up" and the score 40. An odd
 * post goes to the newer half, and no posts at all score 0.
 */
function accountHotness(world: World, own: PostRow[], window_days: number) {
  const average = (part: PostRow[]) =>
    part.length ? Math.round(sum(part, (post) => hotnessOf(world, post)) / part.length) : 0;
  const half = Math.ceil(own.length / 2);
  const change = average(own.slice(0, half)) - average(own.slice(half));
  const score = average(own);
  // A single post has nothing to be compared with, and a change of less than 5 points counts as
  // noise.
  const trend = own.length < 2 || Math.abs(change) < 5 ? "steady" : change > 0 ? "up" : "down";
  return { score, label: labelOf(score), trend, sampled_posts: own.length, window_days };
}

/**
 * The engagement rate is a percentage with one decimal: 50 interactions among 2000 followers give
 * 2.5. Sales are null for a post without an event, which differs from an event that sold nothing.
 */
function show(world: World, post: PostRow) {
  const { interactions, ...metrics } = postMetrics(world, post);
  const account = accounts(world).find(post.account_id)!;
  return {
    media_id: Number(post.id),
    external_id: post.external_id,
    media_type: post.media_kind,
    media_product_type: post.media_kind === "reel" ? "REELS" : "FEED",
    caption: post.payload.caption,
    permalink: permalinkOf(world, post),
    thumbnail_url: null,
    media_url: post.payload.media[0]?.url ?? null,
    posted_at: post.published_at,
    like_count: metrics.likes,
    comments_count: metrics.comments,
    metrics: { ...metrics, interactions },
    engagement_rate: Math.round((interactions / account.followers_count) * 1000) / 10,
    hotness_score: hotnessOf(world, post),
    sales: post.event_id === null ? null : salesThrough(world, `post:${post.id}`),
  };
}

/** The written summary of a post and of what fans say under it. */
interface SummaryRow {
  id: string;
  status: "pending" | "ready" | "failed";
  post_summary: string | null;
  /**
   * Stays null in a finished summary too if the post has no comments.
   */
  comment_thread_summary: string | null;
  requested_at: string;
  generated_at: string | null;
}

/** Of one seeded post it fails at first. */
const summaries = table<SummaryRow>((world) => [
  { id: "4", status: "failed", ...NOTHING_YET, requested_at: toApiTime(world.startedAt) },
]);
/**
 * The seed function above reads this when the table is first filled for a world, by which time the
 * module has loaded; that's why it may stand below.
 */
const NOTHING_YET = { post_summary: null, comment_thread_summary: null, generated_at: null };

/**
 * Returns the summary as it stands and, where needed, starts writing one. Calling it therefore
 * changes the table, even from a GET.
 */
function summaryOf(world: World, post: PostRow) {
  const said = comments(world).all(({ post_id }) => post_id === Number(post.id));
  const known = summaries(world).find(post.id);
  const row = known ?? summaries(world).add({ id: post.id, status: "pending", ...NOTHING_YET, requested_at: "" });
  const counts = { source_comments_count: said.length, sampled_comments: said.length };
  // Copied before the row is set back to pending, so a failed summary is shown as failed once
  // while the new attempt begins; the next request sees it pending.
  const shown = { ...row, ...counts, is_refreshing: row.status === "pending" };
  // Only a new or failed row starts the clock. A pending one would otherwise gain a second timer
  // with each request, and a ready one is kept.
  if (!known || row.status === "failed") {
    Object.assign(row, { status: "pending", requested_at: toApiTime(world.now()) });
    world.clock.after(5 * SECOND, () => {
      // Uses the comments gathered at the time of the request, not those written in the five
      // seconds since. A mood that doesn't occur has no entry, hence the fallback to 0 below.
      const mood = moodOf(said.map(({ text }) => text)) as Record<string, number>;
      const asked = said.filter(({ text }) => text.endsWith("?")).length;
      Object.assign(row, {
        status: "ready",
        generated_at: toApiTime(world.now()),
        post_summary: `The post reached ${postMetrics(world, post).reach} people, most of them on its first day.`,
        comment_thread_summary: said.length
          ? `${mood.positive ?? 0} of ${said.length} comments are positive, and ${asked} ask something.`
          : null,
      });
    });
  }
  return shown;
}

const SORTS = ["reach", "views", "likes", "comments"] as const;

export function addPostInsights({ app, world }: Api): void {
  app.get("/api/brand/:brandId/social/accounts/:accountId/insights/posts", (c) => {
    const account = accountFor(c, world, "brand.social.posts");
    // The days are taken out of the query and sort and direction with them, so only the rest
    // reaches pageOf.
    const { sort, direction, days: asked, ...query } = c.req.query();
    const days = daysOf(c);
    // Newest first, which accountHotness depends on and which also serves as the order when no
    // sort is given.
    const published = posts(world)
      .all((post) => post.account_id === Number(account.id) && post.status === "published")
      .toSorted((a, b) => b.published_at!.localeCompare(a.published_at!));
    const within = (span: number) =>
      published.filter((post) => fromApiTime(post.published_at!) > Number(world.now()) - span * DAY);
    // An unknown sort finds nothing here and leaves the order by date, so no arbitrary name is
    // used to read the metrics.
    const by = SORTS.find((name) => name === sort);
    // Without days the list holds all published posts, while the account's hotness still looks at
    // the default 28 days.
    const rows = asked ? within(days) : published;
    const sorted = by ? rows.toSorted((a, b) => postMetrics(world, b)[by] - postMetrics(world, a)[by]) : rows;
    // The whole list is turned round before it is cut into pages; reversing a page would merely
    // shuffle its own rows.
    const page = pageOf(direction === "asc" ? sorted.toReversed() : sorted, query, 12);
    return c.json({
      data: {
        account_id: Number(account.id),
        page: page.page,
        per_page: page.perPage,
        total: page.total,
        days,
        account_hotness: accountHotness(world, within(days), days),
        posts: page.rows.map((post) => show(world, post)),
      },
    });
  });

  const postFor = (c: Context) => {
    const { id } = brandFor(c, "brand.social.posts");
    const post = posts(world).find(c.req.param("mediaId"));
    // A post that exists but isn't published is refused just like a missing one, so published_at
    // may be relied on below.
    if (post?.brandId !== id || post.status !== "published") throw new Refusal(404, "This post doesn't exist any more");
    return post;
  };

  app.get("/api/brand/:brandId/social/media/:mediaId/post-analytics", (c) => {
    const post = postFor(c);
    // Takes the figures out of the shown post, so that they stand beside media in the answer and
    // not inside it.
    const { metrics, engagement_rate, hotness_score, sales, ...media } = show(world, post);
    const said = comments(world).all(({ post_id, is_hidden }) => post_id === Number(post.id) && !is_hidden);
    const posted = fromApiTime(post.published_at!);
    // Counts the day of posting as the first: 30 hours after posting there are 2 entries, and from
    // the seventh day on there are 7.
    const days = Math.min(Math.floor((Number(world.now()) - posted) / DAY) + 1, 7);
    const metrics_series = Array.from({ length: days }, (_, later) => {
      // Each day's share is relative to the last day shown, whose share is 1. The series thus
      // grows to exactly the post's present reach and views.
      const share = reachedBy(later) / reachedBy(days - 1);
      const [reach, views] = [metrics.reach, metrics.views].map((all) => Math.round(all * share));
      return { date: toApiDay(posted + later * DAY), reach, views };
    });
    // The five most liked of the comments that aren't hidden; a writer who can't be found gets a
    // null username.
    const top_comments = said
      .toSorted((a, b) => b.like_count - a.like_count)
      .slice(0, 5)
      .map(({ social_user_id, text, sentiment, like_count, replies, commented_at }) => ({
        username: fans(world).find(social_user_id)?.username ?? null,
        text,
        sentiment,
        like_count,
        reply_count: replies.length,
        commented_at,
      }));
    const sentiment = moodOf(said.map(({ text }) => text));
    const intelligence = summaryOf(world, post);
    const figures = { metrics, metrics_series, engagement_rate, hotness_score, sentiment, top_comments, sales };
    return c.json({ data: { media, ...figures, intelligence } });
  });
}
