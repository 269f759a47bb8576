/*
 * Serves the figures of a brand's accounts: totals across accounts, one account's daily series,
 * its followers' make-up and its current stories. The overview and the daily series are built from
 * dailyMetrics and take their span from daysOf. Demographics are fixed shares scaled to the
 * follower count, and stories join real posts with a few seeded ones. The routes for a single
 * account go through accountFor, which refuses an account of another brand.
 */
import type { Api } from "../../api.ts";
import { DAY, HOUR } from "../../clock.ts";
import { brandFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import { accounts, ACCOUNTS } from "../network/accounts.ts";
import { dailyMetrics, postMetrics } from "../network/metrics.ts";
import { picture, posts } from "../network/posts.ts";
import { accountFor, daysOf, permalinkOf } from "./asked.ts";

const METRICS = ["reach", "views", "interactions", "followers_count"] as const;
type Metric = (typeof METRICS)[number];

/**
 * Builds one record with all four metrics from a function that gives the value of each, so totals,
 * deltas and days have the same shape.
 */
const valuesOf = (valueOf: (name: Metric) => number) =>
  Object.fromEntries(METRICS.map((name) => [name, valueOf(name)])) as Record<Metric, number>;

/** The shares of an account's followers. */
const FOLLOWERS = {
  age: { "13-17": 0.03, "18-24": 0.24, "25-34": 0.37, "35-44": 0.21, "45-54": 0.1, "55-64": 0.04, "65+": 0.01 },
  gender: { F: 0.57, M: 0.39, U: 0.04 },
  city: { Bristol: 0.31, Bath: 0.12, London: 0.1, Cardiff: 0.07, Gloucester: 0.05, Exeter: 0.04, Newport: 0.02 },
  country: { GB: 0.86, IE: 0.04, FR: 0.03, DE: 0.02, US: 0.02 },
};

/** What an account has reached, and whom. */
export function addFigures({ app, world }: Api): void {
  app.get("/api/brand/:brandId/social/insights/overview", (c) => {
    const { id } = brandFor(c, "brand.social.event-report");
    const days = daysOf(c);
    const asked = c.req.query("account_id");
    // Disconnected accounts are left out even when asked for by id. Without an account_id all the
    // others are taken together.
    const included = accounts(world).all(
      (account) => account.brandId === id && account.status !== "disconnected" && (!asked || account.id === asked),
    );
    // Twice the span is fetched so that there is an earlier period to compare with: for 28 days,
    // the first 28 of 56 entries are the period before and the last 28 are the one asked for.
    const byAccount = included.map((account) => dailyMetrics(world, account, days * 2));
    // Adds up the accounts day by day. Entries are matched by their place, which needs every
    // series to cover the same days in the same order; the date comes from the first account.
    const all = Array.from({ length: days * 2 }, (_, place) => {
      const onDay = byAccount.map((series) => series[place]!);
      return { date: onDay[0]?.date, ...valuesOf((name) => sum(onDay, (day) => day[name])) };
    });
    const [before, series] = [all.slice(0, days), all.slice(days)];
    // Followers are counted at the end of a period; all else adds up.
    const totalsOf = (part: typeof all) =>
      valuesOf((name) => (name === "followers_count" ? part.at(-1)![name] : sum(part, (day) => day[name])));
    const [totals, previous_totals] = [totalsOf(series), totalsOf(before)];
    // With 1200 followers at the end of this period and 1150 at the end of the one before,
    // followers_count is 50. A decline is negative.
    const deltas = valuesOf((name) => totals[name] - previous_totals[name]);
    const period = { days, since: series[0]?.date, until: series.at(-1)?.date, accounts_included: included.length };
    return c.json({ data: { ...period, totals, previous_totals, deltas, series } });
  });

  const ofAccount = "/api/brand/:brandId/social/accounts/:accountId/insights";

  app.get(`${ofAccount}/daily`, (c) => {
    const account = accountFor(c, world, "brand.social.event-report");
    const days = daysOf(c);
    // Any value other than "views" falls back to reach, and the answer names the metric that was
    // used.
    const metric = c.req.query("metric") === "views" ? "views" : "reach";
    const series = dailyMetrics(world, account, days).map((day) => ({ date: day.date, value: day[metric] }));
    const period = { days, since: series[0]?.date, until: series.at(-1)?.date };
    return c.json({ data: { account_id: Number(account.id), metric, ...period, series } });
  });

  app.get(`${ofAccount}/demographics`, (c) => {
    const { followers_count } = accountFor(c, world, "brand.social.analytics");
    // The networks tell nothing of few people.
    const isTold = followers_count >= 1000;
    // With 2000 followers the share 0.37 gives 740. With 999 each group is an empty object and not
    // a list of zeros. Shares are rounded one by one, so a group needn't add up to the follower
    // count.
    const counted = (shares: Record<string, number>) =>
      Object.fromEntries(
        Object.entries(isTold ? shares : {}).map(([name, share]) => [name, Math.round(followers_count * share)]),
      );
    const { age, gender, city, country } = FOLLOWERS;
    return c.json({
      data: { age: counted(age), gender: counted(gender), city: counted(city), country: counted(country) },
    });
  });

  app.get(`${ofAccount}/stories`, (c) => {
    const account = accountFor(c, world, "brand.social.analytics");
    const now = Number(world.now());
    // A story is out for one day after it was published; one without a published_at isn't out yet.
    const out = posts(world)
      .all(({ account_id, media_kind, published_at }) => {
        const isOut = !!published_at && fromApiTime(published_at) > now - DAY;
        return account_id === Number(account.id) && media_kind === "story" && isOut;
      })
      .map((post) => ({ id: post.external_id, url: post.payload.media[0]?.url, ...postMetrics(world, post) }));
    // The seeded stories belong to a single account and vanish 18 hours after the world started.
    const isFresh = account.id === ACCOUNTS.instagram && now < Number(world.startedAt) + 18 * HOUR;
    // Each is a little weaker than the one before: reach runs 2140, 1830, 1520. The third has no
    // picture, so its media_url becomes null below.
    const seeded = [70, 71, 72].map((number, place) => ({
      id: `story-${number}`,
      url: place < 2 ? picture(world, number).url : undefined,
      reach: 2140 - place * 310,
      views: 2580 - place * 330,
      comments: 14 - place * 5,
    }));
    // Brings both kinds into one shape, in which a story's comments are reported as replies.
    const stories = [...out, ...(isFresh ? seeded : [])].map(({ id, url, reach, views, comments }) => ({
      external_id: id,
      media_type: "IMAGE",
      media_url: url ?? null,
      thumbnail_url: null,
      permalink: permalinkOf(world, { account_id: Number(account.id) }),
      metrics: { reach, views, replies: comments },
    }));
    return c.json({ data: { stories, fetched_at: toApiTime(now) } });
  });
}
