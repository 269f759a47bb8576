/*
 * Serves the figures of a brand's accounts over a number of days. The overview adds up the
 * accounts day by day and compares the period with the equally long one before it. The other route
 * gives a single metric of one account. Both check the same right and read the length through
 * `daysOf`.
 */
import { Refusal } from "../../answers.ts";
import type { AddRoutes, Api } from "../../api.ts";
import { brandFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { accounts } from "../network/accounts.ts";
import { dailyMetrics } from "../network/metrics.ts";

const METRICS = ["reach", "views", "interactions", "followers_count"] as const;
type Metric = (typeof METRICS)[number];

/**
 * Runs the same calculation for each metric, so sums, totals and differences all have the same
 * fields.
 */
const valuesOf = (valueOf: (name: Metric) => number) =>
  Object.fromEntries(METRICS.map((name) => [name, valueOf(name)])) as Record<Metric, number>;

function addInsightRoutes({ app, world }: Api): void {
  // A missing, unreadable or zero value becomes 28, -5 becomes 1 and 1000 becomes 365.
  const daysOf = (text: string | undefined) => Math.min(Math.max(Number(text) || 28, 1), 365);

  app.get("/api/brand/:brandId/social/insights/overview", (c) => {
    const { id } = brandFor(c, "brand.social.event-report");
    const days = daysOf(c.req.query("days"));
    const asked = c.req.query("account_id");
    // Disconnected accounts are left out, even if one is asked for by its id.
    const included = accounts(world).all(
      (account) => account.brandId === id && account.status !== "disconnected" && (!asked || account.id === asked),
    );
    // Fetches twice the days, to have the earlier period as well: 7 days need 14, with places 0 to
    // 6 before and 7 to 13 in the period.
    const byAccount = included.map((account) => dailyMetrics(world, account, days * 2));
    const all = Array.from({ length: days * 2 }, (_, place) => {
      // Days are matched by their place and not by date, so every account's series must cover the
      // same days.
      const onDay = byAccount.map((series) => series[place]!);
      return { date: onDay[0]?.date, ...valuesOf((name) => sum(onDay, (day) => day[name])) };
    });
    const [before, series] = [all.slice(0, days), all.slice(days)];
    // Followers are counted at the end of a period; all else adds up.
    const totalsOf = (part: typeof all) =>
      valuesOf((name) => (name === "followers_count" ? part.at(-1)![name] : sum(part, (day) => day[name])));
    const [totals, previous_totals] = [totalsOf(series), totalsOf(before)];
    // Plain differences, not percentages: from 1,000 to 1,050 followers is 50.
    const deltas = valuesOf((name) => totals[name] - previous_totals[name]);
    // The dates describe the later half alone. Without accounts they are undefined.
    const period = { days, since: series[0]?.date, until: series.at(-1)?.date, accounts_included: included.length };
    return c.json({ data: { ...period, totals, previous_totals, deltas, series } });
  });

  app.get("/api/brand/:brandId/social/accounts/:accountId/insights/daily", (c) => {
    const { id } = brandFor(c, "brand.social.event-report");
    const account = accounts(world).find(c.req.param("accountId"));
    if (account?.brandId !== id) throw new Refusal(404, "This account doesn't exist any more");
    const days = daysOf(c.req.query("days"));
    // Anything other than "views" is answered with reach, and the answer names the metric used.
    const metric = c.req.query("metric") === "views" ? "views" : "reach";
    const series = dailyMetrics(world, account, days).map((day) => ({ date: day.date, value: day[metric] }));
    const period = { days, since: series[0]?.date, until: series.at(-1)?.date };
    return c.json({ data: { account_id: Number(account.id), metric, ...period, series } });
  });
}

export const homeRoutes: AddRoutes[] = [addInsightRoutes];
