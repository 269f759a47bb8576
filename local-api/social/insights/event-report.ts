/*
 * Reports what social media did for a brand's events: a paged overview, a full report on one
 * event, a weekly mail to subscribers and a record of prints. The figures are gathered anew for
 * each request from posts, workflows, campaigns, activity and sales; only subscriptions and prints
 * are stored here. timesOf settles whether an event is upcoming, today or ended, which orders the
 * overview and also stops the weekly mail. creditOf and flowsOf both rely on isPresale, so sales
 * and signups are split between presales and automatic replies by the same rule.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Context } from "hono";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { hasEnded } from "../../events/event-day.ts";
import { momentAt } from "../../events/event-rules.ts";
import { sendMessage } from "../../outside/messages.ts";
import { pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor, may, userFor } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { isCancelled, isDayUnknown } from "../../tickets/inventory.ts";
import { toApiTime, toIso } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { suggestions } from "../assistant/suggestions.ts";
import { campaigns } from "../campaigns/campaigns.ts";
import { accounts } from "../network/accounts.ts";
import { activities } from "../network/activity.ts";
import { salesThrough, socialSalesOf, type LinkSource } from "../network/links.ts";
import { postMetrics } from "../network/metrics.ts";
import { posts, type PostRow } from "../network/posts.ts";
import { workItems } from "../network/work-items.ts";
import { eventUpdates } from "../network/event-updates.ts";
import { signupStatusOf } from "../workflows/routes.ts";
import { signups, workflowRuns, workflows, type WorkflowRow } from "../workflows/workflows.ts";
import { permalinkOf } from "./asked.ts";
import { moodOf } from "./sentiment.ts";

const RIGHT = "brand.social.event-report";

/** When an event is, as real moments. */
function timesOf(world: World, event: EventRow) {
  const start = Number(momentAt(event, event.startDate ?? ""));
  // An event without an end date is shown as ending when it starts.
  const end = event.endDate ? Number(momentAt(event, event.endDate)) : start;
  const now = Number(world.now());
  // Swedish dates are written year, month, day, so two of them can be compared as text. The day is
  // taken in the event's own time zone: a start at 23:00 UTC already belongs to the next day in
  // Stockholm.
  const dayOf = (at: number) => new Date(at).toLocaleDateString("sv-SE", { timeZone: event.timezone || "UTC" });
  // The comparison is "on or before", so an event of several days stays "today" on its later days.
  // One whose day is still unknown doesn't count as today.
  const isToday = dayOf(start) <= dayOf(now) && !isDayUnknown(event);
  // The end has to be asked first, because isToday also holds for days after the event.
  const state = hasEnded(world, event) ? "ended" : isToday ? "today" : "upcoming";
  return { start, end, state };
}

const show = (world: World, event: EventRow) => {
  const { start, end, state } = timesOf(world, event);
  const { id, displayName: name, timezone } = event;
  return { event_id: Number(id), name, starts_at: toIso(start), ends_at: toIso(end), timezone, state };
};

/**
 * Posts hold the event's id as a number and events hold theirs as text, hence the conversion. A
 * post without an event becomes "null" and matches no event's number.
 */
const postsOf = (world: World, { id }: EventRow) => posts(world).all(({ event_id }) => String(event_id) === id);

function showInOverview(world: World, event: EventRow) {
  // The posts are grouped once and read four times; a status that no post has is absent from the
  // map and counts as 0.
  const counts = groupBy(postsOf(world, event), ({ status }) => status);
  const countOf = (status: PostRow["status"]) => counts.get(status)?.length ?? 0;
  const isOwn = (row: { event_id?: number | null }) => String(row.event_id) === event.id;
  const { tickets, revenue, currency, currency_exponent } = socialSalesOf(world, event);
  const { start } = timesOf(world, event);
  // The milestone lies three days before the start and turns to null once that moment has come.
  // For an event that starts in two days it is null already.
  const lastChance = start - 3 * DAY;
  // Takes the first active update if there are several; with none, update is undefined and
  // active_update becomes null.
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
    presale_signups: flowsOf(world, event).presale.signups,
    social_tickets: tickets,
    social_revenue: revenue,
    currency,
    currency_exponent,
    next_milestone: lastChance > Number(world.now()) ? { key: "last_chance", due_at: toApiTime(lastChance) } : null,
    active_update: update ? { id: Number(update.id) } : null,
  };
}

/** What an order that came through this source is credited to. */
function creditOf(world: World, source: LinkSource): "posts" | "auto_replies" | "presale" | "fan_messages" {
  // A source is a kind and an id, such as "post:12", which splits into "post" and "12". Anything
  // that is neither a post nor a campaign is looked up as a workflow.
  const [kind, id] = source.split(":");
  if (kind === "post") return "posts";
  if (kind === "campaign") return "fan_messages";
  // A workflow that can't be found isn't a presale, so its orders are credited to automatic
  // replies.
  return isPresale(workflows(world).find(id)) ? "presale" : "auto_replies";
}

const isPresale = (flow: WorkflowRow | undefined) => flow?.action_type === "follower_presale_signup";

/** What fans were sent about an event by itself, and whom its presales have collected. */
function flowsOf(world: World, event: EventRow) {
  // Workflows belong to an event through their action's settings. Each of them falls into exactly
  // one of the two groups below.
  const own = workflows(world).all(({ action_config }) => String(action_config.event_id) === event.id);
  const [presales, answering] = [own.filter(isPresale), own.filter((flow) => !isPresale(flow))];
  const isOf = (flows: WorkflowRow[], id: number) => flows.some((flow) => flow.id === String(id));
  // The status is worked out for each signup here and not read from the row, and the counts below
  // all use this one list.
  const states = signups(world)
    .all(({ workflow_id }) => isOf(presales, workflow_id))
    .map((signup) => signupStatusOf(world, signup));
  // Whoever has purchased also counts as invited: two signups that are "invited" and one that is
  // "purchased" give invited 3 and purchased 1.
  const countOf = (...names: string[]) => states.filter((state) => names.includes(state)).length;
  // Only runs of the other workflows count as automatic messages, and only those that were sent;
  // presale runs are left out.
  const sent = workflowRuns(world).all((run) => run.status === "sent" && isOf(answering, run.workflow_id));
  return {
    autoReplies: { flows: answering.length, dms_sent: sent.length },
    presale: {
      signups: states.length,
      invited: countOf("invited", "purchased"),
      purchased: countOf("purchased"),
    },
  };
}

const MOST_TOP_POSTS = 10;

/**
 * Works from published posts alone; scheduled or paused ones add nothing to the reach or to the
 * conversation. The sums cover every published post, while the list under top stops at ten.
 */
function reportOn(world: World, event: EventRow) {
  const published = postsOf(world, event).filter(({ status }) => status === "published");
  // Metrics are fetched once per post and kept beside it, so the ranking, the sums and the top
  // list use the same numbers.
  const measured = published.map((post) => ({ post, metrics: postMetrics(world, post) }));
  const top = measured.toSorted((a, b) => b.metrics.reach - a.metrics.reach).slice(0, MOST_TOP_POSTS);
  const ids = new Set(published.map(({ id }) => Number(id)));
  // Activity belongs to the event if it hangs on one of the published posts or if its account is
  // tied to the event. Being a single condition, it counts an activity once even when both hold.
  const said = activities(world).all(
    ({ post_id, account_id }) =>
      (post_id !== null && ids.has(post_id)) || String(accounts(world).find(account_id)?.event_id) === event.id,
  );
  const countOf = (...types: string[]) => said.filter(({ type }) => types.includes(type)).length;
  const { autoReplies, presale } = flowsOf(world, event);
  // A campaign that hasn't started is left out, and of those that have, only recipients in the
  // state "sent" are counted below.
  const messages = campaigns(world).all((row) => String(row.event_id) === event.id && !!row.started_at);
  const dms_sent = sum(messages, ({ recipients }) => recipients.filter(({ state }) => state === "sent").length);
  // Passes a filter on the source of each order. creditOf returns one credit per source, so the
  // four parts of by_source don't overlap.
  const salesBy = (credit: ReturnType<typeof creditOf>) =>
    socialSalesOf(world, event, (source) => creditOf(world, source) === credit);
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
      auto_replies: { ...salesBy("auto_replies"), ...autoReplies },
      presale: { ...salesBy("presale"), ...presale },
      fan_messages: { ...salesBy("fan_messages"), campaigns: messages.length, dms_sent },
    },
    sales: {
      ...socialSalesOf(world, event),
      by_source: {
        posts: salesBy("posts"),
        auto_replies: salesBy("auto_replies"),
        presale: salesBy("presale"),
        fan_messages: salesBy("fan_messages"),
      },
    },
  };
}

/**
 * A row's existence is the subscription itself; its id joins the event's id and the user's with a
 * space.
 */
const subscriptions = table();
const prints = table<{ id: string; eventId: string; userId: string; report_as_of: string; at: string }>();

export const printsOf = (world: World, eventId: string) => prints(world).all((print) => print.eventId === eventId);

export function addEventReport({ app, world }: Api): void {
  app.get("/api/brand/:brandId/social/events-overview", (c) => {
    const { id } = brandFor(c, RIGHT);
    const own = world.events.all((event) => event.ownerId === id && !!event.startDate && !isCancelled(event));
    const dated = own.map((event) => ({ event, ...timesOf(world, event) })).toSorted((a, b) => a.start - b.start);
    // Events still to come are listed first, soonest first, followed by ended ones with the latest
    // start first. Starts on days 1 and 3 that have ended and starts on days 8 and 9 ahead give 8,
    // 9, 3, 1.
    const [past, ahead] = [true, false].map((isPast) => dated.filter(({ state }) => (state === "ended") === isPast));
    const { rows, nextCursor } = pageOf([...ahead!, ...past!.toReversed()], c.req.query(), 6);
    // The figures are gathered after paging, because each event searches several whole tables.
    const events = rows.map(({ event }) => showInOverview(world, event));
    return c.json({ data: { events, next_cursor: nextCursor, features: { event_updates: true } } });
  });

  const path = "/api/brand/:brandId/social/event-report/:eventId";
  // An event of another brand gets the same answer as one that doesn't exist.
  const eventOf = (c: Context) => {
    const { id } = brandFor(c, RIGHT);
    const event = world.events.find(c.req.param("eventId"));
    if (event?.ownerId !== id) throw new Refusal(404, "This event doesn't exist any more");
    return event;
  };
  app.get(path, (c) => c.json({ data: reportOn(world, eventOf(c)) }));

  // One handler serves all three methods: GET changes nothing, PUT and DELETE may be repeated
  // without further effect, and each answers with the state that results.
  app.on(["GET", "PUT", "DELETE"], `${path}/subscription`, (c) => {
    const event = eventOf(c);
    const user = userFor(c, RIGHT, event.ownerId);
    const id = `${event.id} ${user.id}`;
    if (c.req.method === "DELETE") subscriptions(world).remove(id);
    // The check for an existing row keeps a repeated PUT from starting a second series of mails.
    if (c.req.method === "PUT" && !subscriptions(world).find(id)) {
      const subscription = subscriptions(world).add({ id });
      const address = `/brand/${event.ownerId}/social/event-report?event_id=${event.id}`;
      // DELETE doesn't cancel the timer, so each run checks whether it is still wanted. It
      // compares the row itself and not just its id: after leaving and subscribing again, the old
      // series finds a different row and stops, and one mail a week remains.
      const send = () => {
        // Whoever has left the team since hears no more of it.
        if (subscriptions(world).find(id) !== subscription || !may(world, user, RIGHT, event.ownerId)) return;
        const link = { label: "Open the report", path: address };
        sendMessage(world, { to: user.email, subject: `What social media did for ${event.displayName}`, link });
        // The state is asked after sending, so one more mail follows the end. For an event that
        // ends on day 10 after subscribing, mails go out on days 7 and 14 and then cease.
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
    // The body is passed along because this request carries its idempotency_key there and it has
    // already been read.
    oncePerRequestKey(c, world, () => prints(world).create(print), sent);
    return c.body(null, 204);
  });
}
