import { readAttributes, Refusal } from "../../answers.ts";
import type { Context } from "hono";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { momentAt } from "../../events/event-rules.ts";
import { sendMessage } from "../../outside/messages.ts";
import { pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor, userFor } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import { toApiTime, toIso } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { suggestions } from "../assistant/suggestions.ts";
import { accounts } from "../network/accounts.ts";
import { activities } from "../network/activity.ts";
import { salesThrough, sentThrough, socialSalesOf } from "../network/links.ts";
import { postMetrics } from "../network/metrics.ts";
import { posts, type PostRow } from "../network/posts.ts";
import { workItems } from "../network/work-items.ts";
import { eventUpdates } from "../updates/event-updates.ts";
import { permalinkOf } from "./asked.ts";
import { moodOf } from "./sentiment.ts";

const RIGHT = "brand.social.event-report";

/** When an event is, as real moments. */
function timesOf(world: World, event: EventRow) {
  const start = Number(momentAt(event, event.startDate ?? ""));
  const end = event.endDate ? Number(momentAt(event, event.endDate)) : start;
  const now = Number(world.now());
  const dayOf = (at: number) => new Date(at).toLocaleDateString("sv-SE", { timeZone: event.timezone || "UTC" });
  const state = end < now ? "ended" : dayOf(start) <= dayOf(now) ? "today" : "upcoming";
  return { start, end, state };
}

const show = (world: World, event: EventRow) => {
  const { start, end, state } = timesOf(world, event);
  const { id, displayName: name, timezone } = event;
  return { event_id: Number(id), name, starts_at: toIso(start), ends_at: toIso(end), timezone, state };
};

const postsOf = (world: World, { id }: EventRow) => posts(world).all(({ event_id }) => String(event_id) === id);

function showInOverview(world: World, event: EventRow) {
  const counts = groupBy(postsOf(world, event), ({ status }) => status);
  const countOf = (status: PostRow["status"]) => counts.get(status)?.length ?? 0;
  const isOwn = (row: { event_id?: number | null }) => String(row.event_id) === event.id;
  const { tickets, revenue, currency, currency_exponent } = socialSalesOf(world, event);
  const { start } = timesOf(world, event);
  const lastChance = start - 3 * DAY;
  const [update] = eventUpdates(world).all((row) => isOwn(row) && row.status === "active");
  return {
    ...show(world, event),
    posts: {
      scheduled: countOf("scheduled"),
      published: countOf("published"),
      awaiting_approval: countOf("pending_approval"),
      paused: countOf("paused"),
    },
    assistant_pending: suggestions(world).all((row) => isOwn(row) && row.status === "pending").length,
    open_questions: workItems(world).all((row) => isOwn(row) && row.status === "open" && row.kind !== "approval")
      .length,
    presale_signups: 0,
    social_tickets: tickets,
    social_revenue: revenue,
    currency,
    currency_exponent,
    next_milestone: lastChance > Number(world.now()) ? { key: "last_chance", due_at: toApiTime(lastChance) } : null,
    active_update: update ? { id: Number(update.id) } : null,
  };
}

const MOST_TOP_POSTS = 10;

function reportOn(world: World, event: EventRow) {
  const published = postsOf(world, event).filter(({ status }) => status === "published");
  const measured = published.map((post) => ({ post, metrics: postMetrics(world, post) }));
  const top = measured.toSorted((a, b) => b.metrics.reach - a.metrics.reach).slice(0, MOST_TOP_POSTS);
  const ids = new Set(published.map(({ id }) => Number(id)));
  const said = activities(world).all(
    ({ post_id, account_id }) =>
      (post_id !== null && ids.has(post_id)) || String(accounts(world).find(account_id)?.event_id) === event.id,
  );
  const countOf = (...types: string[]) => said.filter(({ type }) => types.includes(type)).length;
  const [autoReplies, fanMessages] = [
    sentThrough(world, "workflow", event.id),
    sentThrough(world, "campaign", event.id),
  ];
  const salesBy = (kind: string) => socialSalesOf(world, event, (source) => source.startsWith(`${kind}:`));
  return {
    event: show(world, event),
    posts: {
      published: published.length,
      truncated: false,
      posts_with_insights: published.length,
      reach: sum(measured, ({ metrics }) => metrics.reach),
      impressions: sum(measured, ({ metrics }) => metrics.views),
      engagement: sum(measured, ({ metrics }) => metrics.interactions),
      top: top.map(({ post, metrics }) => ({
        item_id: Number(post.id),
        platform: post.platform,
        thumbnail_url: post.payload.media[0]?.url ?? null,
        caption: post.payload.caption,
        published_at: post.published_at,
        permalink: permalinkOf(world, post),
        reach: metrics.reach,
        impressions: metrics.views,
        engagement: metrics.interactions,
        ...salesThrough(world, `post:${post.id}`),
      })),
    },
    conversation: {
      available: true,
      comments: countOf("comment"),
      messages: countOf("message"),
      mentions: countOf("mention", "story_mention"),
      sentiment: moodOf(said.flatMap(({ text }) => text ?? [])),
    },
    outreach: {
      auto_replies: { ...salesBy("workflow"), flows: autoReplies.sources, dms_sent: autoReplies.fans },
      presale: { ...salesBy("presale"), signups: 0, invited: 0, purchased: 0 },
      fan_messages: { ...salesBy("campaign"), campaigns: fanMessages.sources, dms_sent: fanMessages.fans },
    },
    sales: {
      ...socialSalesOf(world, event),
      by_source: {
        posts: salesBy("post"),
        auto_replies: salesBy("workflow"),
        presale: salesBy("presale"),
        fan_messages: salesBy("campaign"),
      },
    },
  };
}

const subscriptions = table();
const prints = table<{ id: string; eventId: string; userId: string; report_as_of: string; at: string }>();

export const printsOf = (world: World, eventId: string) => prints(world).all((print) => print.eventId === eventId);

export function addEventReport({ app, world }: Api): void {
  app.get("/api/brand/:brandId/social/events-overview", (c) => {
    const { id } = brandFor(c, RIGHT);
    const own = world.events.all((event) => event.ownerId === id && !!event.startDate && !isCancelled(event));
    const dated = own.map((event) => ({ event, ...timesOf(world, event) })).toSorted((a, b) => a.start - b.start);
    const [past, ahead] = [true, false].map((isPast) => dated.filter(({ state }) => (state === "ended") === isPast));
    const { rows, nextCursor } = pageOf([...ahead!, ...past!.toReversed()], c.req.query(), 6);
    const events = rows.map(({ event }) => showInOverview(world, event));
    return c.json({ data: { events, next_cursor: nextCursor, features: { event_updates: true } } });
  });

  const path = "/api/brand/:brandId/social/event-report/:eventId";
  const eventOf = (c: Context) => {
    const { id } = brandFor(c, RIGHT);
    const event = world.events.find(c.req.param("eventId"));
    if (event?.ownerId !== id) throw new Refusal(404, "This event doesn't exist any more");
    return event;
  };
  app.get(path, (c) => c.json({ data: reportOn(world, eventOf(c)) }));

  app.on(["GET", "PUT", "DELETE"], `${path}/subscription`, (c) => {
    const event = eventOf(c);
    const user = userFor(c, RIGHT, event.ownerId);
    const id = `${event.id} ${user.id}`;
    if (c.req.method === "DELETE") subscriptions(world).remove(id);
    if (c.req.method === "PUT" && !subscriptions(world).find(id)) {
      const subscription = subscriptions(world).add({ id });
      const address = `/brand/${event.ownerId}/social/event-report?event_id=${event.id}`;
      const send = () => {
        if (subscriptions(world).find(id) !== subscription) return;
        const link = { label: "Open the report", path: address };
        sendMessage(world, { to: user.email, subject: `What social media did for ${event.displayName}`, link });
        if (timesOf(world, event).state !== "ended") world.clock.after(7 * DAY, send);
      };
      world.clock.after(7 * DAY, send);
    }
    return c.json({ data: { subscribed: !!subscriptions(world).find(id) } });
  });

  app.post(`${path}/print-record`, async (c) => {
    const event = eventOf(c);
    const user = userFor(c, RIGHT, event.ownerId);
    const sent = await readAttributes<{ report_as_of: string; idempotency_key: string }>(c);
    const { report_as_of, idempotency_key } = sent;
    if (!report_as_of || !idempotency_key) throw new Refusal(422, "This print can't be recorded");
    const print = { eventId: event.id, userId: user.id, report_as_of, at: toIso(world.now()) };
    oncePerRequestKey(c, world, () => prints(world).create(print), sent);
    return c.body(null, 204);
  });
}
