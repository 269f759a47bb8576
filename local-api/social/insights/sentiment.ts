/*
 * Serves how a brand's fans sound over the last days, and lets its people acknowledge or resolve
 * the alerts raised about it. The read route narrows the recorded activities by brand, account and
 * time, then rates the same texts twice, once as a whole and once for each day. Alerts live in a
 * seeded table that both routes use: one lists what isn't resolved, the other changes a status.
 */
import { SENTIMENT_WEIGHTS, sentimentOf } from "../network/sentiment.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, HOUR } from "../../clock.ts";
import { brandFor, userFor } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { fromApiTime, toApiDay, toApiTime } from "../../times.ts";
import { accounts, ACCOUNTS } from "../network/accounts.ts";
import { activities } from "../network/activity.ts";
import { daysOf } from "./asked.ts";

interface AlertRow {
  id: string;
  brandId: string;
  account_id: number;
  platform: string;
  media_id: number | null;
  alert_type: string;
  severity: string;
  status: "open" | "acknowledged" | "resolved";
  window_start: string;
  window_end: string;
  details: object;
  acknowledged_by_customer_id: number | null;
  acknowledged_at: string | null;
  created_at: string;
}

const alerts = table<AlertRow>((world) => {
  const start = Number(world.startedAt);
  const seeded: [type: string, severity: string, mediaId: number | null, hoursAgo: number][] = [
    ["flag_cluster", "critical", null, 5],
    ["post_negative_thread", "warning", 1, 20],
    ["positive_surge", "info", null, 40],
  ];
  // Each window lasts six hours and the alert is created as it closes: with 5 hours ago, it runs
  // from 11 to 5 hours before the world's start.
  return seeded.map(([alert_type, severity, media_id, hours], place) => ({
    id: String(place + 1),
    brandId: "10",
    account_id: Number(ACCOUNTS.instagram),
    platform: "instagram",
    media_id,
    alert_type,
    severity,
    status: "open",
    window_start: toApiTime(start - (hours + 6) * HOUR),
    window_end: toApiTime(start - hours * HOUR),
    details: {},
    acknowledged_by_customer_id: null,
    acknowledged_at: null,
    created_at: toApiTime(start - hours * HOUR),
  }));
});

/** How many of these texts sound how. */
export function moodOf(texts: readonly string[]) {
  // Only moods that occur get a key, so a reader has to take a missing mood as zero.
  const byMood = groupBy(texts, sentimentOf);
  const counts = Object.fromEntries([...byMood].map(([mood, own]) => [mood, own.length]));
  return { ...counts, scored: texts.length };
}

/**
 * The mean weight as a whole number. Without texts it is null, since dividing by zero would give
 * NaN.
 */
const scoreOf = (texts: readonly string[]) =>
  texts.length ? Math.round(sum(texts, (text) => SENTIMENT_WEIGHTS[sentimentOf(text)]) / texts.length) : null;

export function addSentiment({ app, world }: Api): void {
  app.get("/api/brand/:brandId/social/insights/sentiment", (c) => {
    const { id } = brandFor(c, "brand.social.analytics");
    // A missing, zero or unreadable account_id becomes null here, and null means all of the
    // brand's accounts.
    const [days, account] = [daysOf(c), Number(c.req.query("account_id")) || null];
    const since = Number(world.now()) - days * DAY;
    const isAsked = (row: { brandId: string; account_id: number }) =>
      row.brandId === id && (!account || row.account_id === account);
    // Mentions are left out. A row without text stays in as an empty string and so still counts as
    // scored.
    const read = activities(world)
      .all((row) => isAsked(row) && ["comment", "message"].includes(row.type) && fromApiTime(row.occurred_at) >= since)
      .map(({ text, occurred_at }) => ({ text: text ?? "", date: occurred_at.slice(0, 10) }));
    const texts = read.map(({ text }) => text);
    // A day on which nothing was said has no entry, so the series can have gaps.
    const series = [...groupBy(read, ({ date }) => date)].map(([date, own]) => {
      const said = own.map(({ text }) => text);
      return { date, average_score: scoreOf(said), ...moodOf(said) };
    });
    return c.json({
      data: {
        days,
        since: toApiDay(since),
        totals: moodOf(texts),
        average_score: scoreOf(texts),
        series,
        open_alerts: alerts(world).all((alert) => isAsked(alert) && alert.status !== "resolved"),
      },
    });
  });

  app.post("/api/brand/:brandId/social/sentiment/alerts/:alertId/status", async (c) => {
    const { id } = brandFor(c, "brand.social.analytics");
    const user = userFor(c, "brand.social.analytics", id);
    const alert = alerts(world).find(c.req.param("alertId"));
    // An unknown alert has no brandId and fails the same comparison as another brand's alert, so
    // both get the same 404.
    if (alert?.brandId !== id || !accounts(world).find(alert.account_id))
      throw new Refusal(404, "This moment doesn't exist any more");
    const { status } = await readAttributes<Partial<AlertRow>>(c);
    // An alert can't be set back to open.
    if (status !== "acknowledged" && status !== "resolved") throw new Refusal(422, "There is no such status");
    const by = { acknowledged_by_customer_id: Number(user.id), acknowledged_at: toApiTime(world.now()) };
    // The first acknowledgement stays: once acknowledged_at is set, the last argument is false and
    // Object.assign ignores it. Resolving an open alert directly fills in both fields too.
    return c.json({ data: Object.assign(alert, { status }, !alert.acknowledged_at && by) });
  });
}
