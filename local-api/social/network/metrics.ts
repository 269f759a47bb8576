import { DAY } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { fromApiTime, toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";
import type { AccountRow } from "./accounts.ts";
import { comments } from "./comments.ts";
import { posts, type PostRow } from "./posts.ts";

/** What a post has reached so far. */
export function postMetrics(world: World, post: PostRow) {
  const commented = comments(world).all(({ post_id }) => post_id === Number(post.id)).length;
  const interactions = post.like_count + commented;
  const reach = post.like_count * 14 + commented * 9;
  return { likes: post.like_count, comments: commented, interactions, reach, views: Math.round(reach * 1.4) };
}

/** Most of what a post reaches, it reaches at once. */
const SHARES = [0.5, 0.25, 0.15, 0.1];

/** The share of its reach that a post has had after so many days. */
export const reachedBy = (days: number): number => sum(SHARES.slice(0, days + 1), (share) => share);

/** An account's figures for each of these days up to today, the oldest first. */
export function dailyMetrics(world: World, account: AccountRow, days: number) {
  const now = world.now().getTime();
  const published = posts(world)
    .all((post) => post.account_id === Number(account.id) && post.status === "published")
    .map((post) => ({ ...postMetrics(world, post), day: toApiDay(fromApiTime(post.published_at!)) }));
  return Array.from({ length: days }, (_, place) => {
    const at = now - (days - 1 - place) * DAY;
    const shares = SHARES.flatMap((share, later) =>
      published.filter(({ day }) => day === toApiDay(at - later * DAY)).map((post) => ({ ...post, share })),
    );
    const reachedOnDay = (name: "reach" | "views" | "interactions") =>
      Math.round(sum(shares, (post) => post[name] * post.share));
    const visits = Math.round(account.followers_count * 0.012);
    return {
      date: toApiDay(at),
      reach: visits + reachedOnDay("reach"),
      views: Math.round(visits * 1.6) + reachedOnDay("views"),
      interactions: reachedOnDay("interactions"),
      followers_count: Math.round(account.followers_count * (1 - (days - 1 - place) * 0.0004)),
    };
  });
}
