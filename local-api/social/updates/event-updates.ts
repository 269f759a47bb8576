import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor, may, userFor } from "../../rights.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import { propose } from "../assistant/suggestions.ts";
import { dmTemplates } from "../campaigns/templates.ts";
import { eventUpdates, type EventUpdateRow } from "../network/event-updates.ts";
import { picture, posts, publishOnTime, type PostRow, type PostStatus } from "../network/posts.ts";
import { settleWork } from "../network/work-items.ts";
import { publishingAccounts } from "../publish/posts.ts";

const MAY = "brand.social.publish";

function show(world: World, user: UserRow, { brandId, paused, created_by, resolved_by, ...row }: EventUpdateRow) {
  const personOf = (id: number | null) => {
    const person = world.users.find(id ?? undefined);
    return person ? { id, display_name: nameOf(person) } : null;
  };
  const isHeld = ({ post_id }: (typeof paused)[number]) => posts(world).find(post_id)?.status === "paused";
  return {
    ...row,
    id: Number(row.id),
    event_name: world.events.find(row.event_id)?.displayName ?? "",
    paused_count: row.status === "active" ? paused.filter(isHeld).length : 0,
    paused_total: paused.length,
    created_by: personOf(created_by),
    resolved_by: personOf(resolved_by),
    available_actions: row.status === "active" && may(world, user, MAY, brandId) ? ["resume"] : [],
  };
}

/** The event's posts that are still to go out. */
export const promotional = (world: World, eventId: string) =>
  posts(world).all(
    (post) => String(post.event_id) === eventId && ["scheduled", "pending_approval"].includes(post.status),
  );

/** Takes a post off the schedule, and off the list of those that wait for somebody's approval. */
export function makeDraft(world: World, post: PostRow): void {
  Object.assign(post, { status: "draft", lock_version: post.lock_version + 1 });
  settleWork(world, "approval", post.id);
}

/** Writes a post for each account; somebody looks at them in any case. */
function draft(world: World, row: EventUpdateRow): void {
  const drafted = publishingAccounts(world, row.brandId).map((account, place) => {
    const caption = [`An update: ${row.reason}`, row.fan_action].filter(Boolean).join("\n\n");
    const account_id = Number(account.id);
    return propose(world, row.brandId, "event_updates", {
      kind: "post",
      title: "Tell fans what has changed",
      reason: "Your team has started an update for this event.",
      confidence: "high",
      account_id,
      event_id: row.event_id,
      payload: {
        caption,
        account_ids: [account_id],
        media: [{ url: picture(world, 70 + place).url, kind: "image" }],
        scheduled_at: null,
        publishing_intent: "general",
        event_id: row.event_id,
        event_update_id: Number(row.id),
      },
    });
  });
  row.drafts = { status: "ready", suggestion_ids: drafted.map(({ id }) => Number(id)) };
}

/** Keeps an answer for fans among the brand's saved messages. */
function saveReply(
  world: World,
  { brandId, reason, fan_action, created_by, created_at }: EventUpdateRow,
  event: string,
) {
  const { id, name } = dmTemplates(world).create({
    brandId,
    platform: "instagram",
    name: `Update: ${event}`,
    body: ["Hi {first_name}, thank you for asking.", reason, fan_action].filter(Boolean).join(" "),
    template_type: "event_update",
    variables: ["first_name"],
    is_active: true,
    usage_count: 0,
    created_by_customer_id: created_by,
    created_at,
    updated_at: created_at,
  });
  return { id: Number(id), name };
}

/** Lets the posts go on as before; one whose time has passed, or whose event is cancelled, waits as a draft. */
function restore(world: World, { paused, event_id }: EventUpdateRow) {
  const event = world.events.find(event_id);
  const isOff = !!event && isCancelled(event);
  const restored = { scheduled: 0, pending_approval: 0, draft: 0, unchanged: 0 };
  for (const { post_id, status } of paused) {
    const post = posts(world).find(post_id);
    if (post?.status !== "paused") {
      restored.unchanged += 1;
      continue;
    }
    const isPast = !!post.scheduled_at && fromApiTime(post.scheduled_at) <= Number(world.now());
    if (isPast || isOff) makeDraft(world, post);
    else {
      Object.assign(post, { status, lock_version: post.lock_version + 1 });
      if (status === "scheduled") publishOnTime(world, post);
    }
    restored[post.status as keyof typeof restored] += 1;
  }
  return restored;
}

export function addEventUpdates({ app, world }: Api): void {
  const path = "/api/brand/:brandId/social/event-updates/:eventId";
  const activeOf = (brandId: string, eventId: string) =>
    eventUpdates(world).all(
      (row) => row.brandId === brandId && row.status === "active" && String(row.event_id) === eventId,
    )[0];

  app.get(`${path}/active`, (c) => {
    const brand = brandFor(c, "brand.social");
    const user = userFor(c, "brand.social", brand.id);
    const update = activeOf(brand.id, c.req.param("eventId"));
    return c.json({ data: { update: update ? show(world, user, update) : null } });
  });

  app.get(`${path}/preview`, (c) => {
    const brand = brandFor(c, MAY);
    const user = userFor(c, MAY, brand.id);
    const event = world.events.find(c.req.param("eventId"));
    if (event?.ownerId !== brand.id) throw new Refusal(404, "This event doesn't exist");
    const found = promotional(world, event.id);
    const countOf = (status: PostStatus) => found.filter((post) => post.status === status).length;
    const update = activeOf(brand.id, event.id);
    return c.json({
      data: {
        event: { id: Number(event.id), name: event.displayName },
        promotional_posts: {
          total: found.length,
          scheduled: countOf("scheduled"),
          pending_approval: countOf("pending_approval"),
          over_limit: false,
        },
        draft_accounts: publishingAccounts(world, brand.id).map(({ id, platform }) => ({ id: Number(id), platform })),
        active_update: update ? show(world, user, update) : null,
      },
    });
  });

  app.post(path, async (c) => {
    const brand = brandFor(c, MAY);
    const user = userFor(c, MAY, brand.id);
    const sent = await readAttributes<Pick<EventUpdateRow, "reason" | "fan_action" | "options">>(c);
    const event = world.events.find(c.req.param("eventId"));
    if (event?.ownerId !== brand.id) throw new Refusal(404, "This event doesn't exist");
    refuseFields({ reason: !sent.reason?.trim() && "Say what has changed" });
    const start = () => {
      const running = activeOf(brand.id, event.id);
      if (running) return { data: { created: false, update: show(world, user, running), effects: null } };
      const held = sent.options.pause_promotional_posts ? promotional(world, event.id) : [];
      const paused = held.map(({ id, status }) => ({ post_id: id, status }));
      for (const post of held) Object.assign(post, { status: "paused", lock_version: post.lock_version + 1 });
      const canDraft = publishingAccounts(world, brand.id).length > 0;
      const update = eventUpdates(world).create({
        reason: sent.reason,
        fan_action: sent.fan_action,
        options: sent.options,
        paused,
        brandId: brand.id,
        event_id: Number(event.id),
        status: "active",
        drafts: { status: canDraft ? "queued" : "no_accounts", suggestion_ids: [] },
        reply_template: null,
        created_by: Number(user.id),
        created_at: toApiTime(world.now()),
        resolved_by: null,
        resolved_at: null,
        lock_version: 1,
      });
      if (sent.options.load_reply) update.reply_template = saveReply(world, update, event.displayName);
      if (!sent.options.draft_update_posts) update.drafts.status = "ready";
      else if (canDraft) world.clock.after(3 * SECOND, () => draft(world, update));
      const effects = {
        paused: paused.length,
        not_paused: 0,
        drafts_status: update.drafts.status,
        reply_template_created: sent.options.load_reply,
      };
      return { data: { created: true, update: show(world, user, update), effects } };
    };
    return c.json(oncePerRequestKey(c, world, start, sent), 201);
  });

  app.post(`${path}/:id/resume`, async (c) => {
    const brand = brandFor(c, MAY, c.req.param("brandId"));
    const user = userFor(c, MAY, brand.id);
    const { lock_version } = await readAttributes<{ lock_version: number }>(c);
    const update = eventUpdates(world).find(c.req.param("id"));
    if (update?.brandId !== brand.id) throw new Refusal(404, "This update doesn't exist");
    const resume = () => {
      if (update.status !== "active" || update.lock_version !== lock_version)
        throw new Refusal(409, "Somebody else has changed this", { data: { update: show(world, user, update) } });
      const restored = restore(world, update);
      const by = { resolved_by: Number(user.id), resolved_at: toApiTime(world.now()) };
      Object.assign(update, { status: "resolved", lock_version: lock_version + 1, ...by });
      return { data: { update: show(world, user, update), restored } };
    };
    return c.json(oncePerRequestKey(c, world, resume, { lock_version }));
  });
}
