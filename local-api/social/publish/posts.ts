/*
 * Lists a brand's posts and takes them from draft to published, failed or cancelled. Creating and
 * changing follow one path: planned chooses status and time, problemsOf finds what forbids
 * sending, and setOff, once the post is stored, asks for approval, waits for the time or starts
 * sending. Approving, publishing and retrying go through release instead, which checks the current
 * state first. Nearly all of it turns on the post's status and scheduled_at, so these two must be
 * set together.
 */
import { takesMediaKind } from "../../../src/social/media-kinds.ts";
import { readAttributes, Refusal, refuseFields, type Problems } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { eventSeries } from "../../events/series.ts";
import { pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { brandFor, may, userFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import { accounts, type AccountRow } from "../network/accounts.ts";
import { salesThrough } from "../network/links.ts";
import { finishSending, newPost, posts, publishOnTime, SENDING, type PostRow } from "../network/posts.ts";
import { askForWork, settleWork } from "../network/work-items.ts";
import { nextOpenTime } from "./posting-times.ts";

export const PUBLISHING = "brand/:brandId/social/publishing";
const PATH = `${PUBLISHING}/posts`;

/**
 * The fields of a post plus three that steer the request and aren't part of the row. One request
 * can name several accounts, and each of them gets its own post.
 */
interface Sent extends Partial<PostRow> {
  account_ids?: number[];
  action?: "draft" | "schedule" | "publish";
  schedule?: "next_slot";
}

/** The accounts that can take posts now. */
export const publishingAccounts = (world: World, brandId: string): AccountRow[] =>
  accounts(world).all(
    ({ platform, status, ...row }) =>
      row.brandId === brandId && status === "active" && takesMediaKind(platform, "photo"),
  );

/** Who looks after the accounts needs nobody's approval. */
const mustWait = (world: World, { brandId, account_id }: Pick<PostRow, "brandId" | "account_id">, user: UserRow) =>
  !!accounts(world).find(account_id)?.requires_approval && !may(world, user, "brand.social.accounts", brandId);

/**
 * Each field gets a message or false. A text post needs words and no media, a carousel 2 to 10
 * items, and other kinds exactly one. No scheduled time is fine, because such a post goes out at
 * once.
 */
function problemsOf({ platform, media_kind, payload, scheduled_at }: PostRow, world: World): Problems {
  const { caption, media } = payload;
  const isText = media_kind === "text";
  return {
    media_kind: !takesMediaKind(platform, media_kind) && "This account can't take this kind of post",
    caption: caption.length > 2200 ? "Captions can be up to 2,200 characters" : isText && !caption.trim() && "Empty",
    media: isText
      ? media.length > 0 && "A text post has none"
      : media_kind === "carousel"
        ? (media.length < 2 || media.length > 10) && "A carousel has 2 to 10"
        : media.length !== 1 && "Add one photo or video",
    scheduled_at: !!scheduled_at && fromApiTime(scheduled_at) < Number(world.now()) && "Pick a time in the future",
  };
}

/** When a post is to go out, and whether somebody approves it first. */
function planned(world: World, post: PostRow, { action, schedule }: Sent, user: UserRow): Partial<PostRow> {
  // The next slot overrides a time that was sent along, and nextOpenTime refuses the request if
  // the account has none free.
  const at = schedule === "next_slot" ? nextOpenTime(world, post.account_id) : fromApiTime(post.scheduled_at ?? "");
  // Publishing now drops the time, and a missing one reads as NaN; both become null.
  const scheduled_at = action === "publish" || Number.isNaN(at) ? null : toApiTime(at);
  // A draft keeps its time but skips the question of approval until it is to go out.
  if (action === "draft") return { status: "draft", scheduled_at };
  // Another day alone approves nothing.
  const isWaiting = mustWait(world, post, user) || (!action && post.status === "pending_approval");
  // Waiting for approval comes before everything else. After that a time means "scheduled" and no
  // time means "publishing", so a request with neither action nor time sends the post straight
  // away.
  const status = isWaiting ? "pending_approval" : scheduled_at ? "scheduled" : "publishing";
  return { status, scheduled_at };
}

/** Lets a post go its way from where it stands now. */
function setOff(world: World, post: PostRow, user: UserRow): void {
  // Call this after the post is stored: the approval request refers to its id, and sending writes
  // to the row that is passed in.
  const { id, brandId, account_id, event_id, status, payload } = post;
  if (status === "pending_approval")
    askForWork(world, {
      brandId,
      kind: "approval",
      title: payload.caption,
      account_id,
      subject_id: Number(id),
      event_id,
    });
  else settleWork(world, "approval", id, user.id);
  if (status === "scheduled") publishOnTime(world, post);
  if (status !== "publishing") return;
  // A post sent at once has no time yet and gets the current one. A retried post keeps the time it
  // had.
  post.scheduled_at ??= toApiTime(world.now());
  finishSending(world, post, 4 * SECOND);
}

function show(world: World, { id, brandId, external_id: _external, like_count: _likes, ...row }: PostRow) {
  // Sales are looked up just for published posts that belong to an event; otherwise the answer
  // holds null, which differs from zero sales.
  const isSelling = row.status === "published" && row.event_id !== null;
  return {
    ...row,
    id: Number(id),
    brand_id: Number(brandId),
    event_name: world.events.find(row.event_id ?? undefined)?.displayName ?? null,
    series_name: eventSeries(world).find(row.series_id ?? undefined)?.name ?? null,
    sales: isSelling ? salesThrough(world, `post:${id}`) : null,
  };
}

/** The moment by which a post is found in the calendar. */
export const momentOf = ({ published_at, scheduled_at }: PostRow): string | null => published_at ?? scheduled_at;

/** The brand's posts on the account, for the event or of the series that the query names. */
export const askedPosts = (world: World, brandId: string, query: Record<string, string | undefined>): PostRow[] =>
  posts(world).all(
    (post) =>
      post.brandId === brandId &&
      (["account_id", "event_id", "series_id"] as const).every(
        (name) => !query[name] || query[name] === String(post[name]),
      ),
  );

/**
 * Without window_start every post passes, even one without a moment. With it, a post needs a
 * moment, and a missing window_end lets none through, because NaN makes the comparison false.
 */
export const isWithin = (at: string | null, { window_start, window_end }: Record<string, string | undefined>) =>
  !window_start ||
  (!!at && fromApiTime(at) >= Date.parse(window_start) && fromApiTime(at) < Date.parse(window_end ?? ""));

export function addPosts(api: Api): void {
  const { app, world } = api;

  app.get(`/api/${PUBLISHING}/accounts`, (c) => {
    const brand = brandFor(c, "brand.social.publish");
    const able = { publishing_context_supported: true, publishing_exact_day_supported: true };
    const shown = publishingAccounts(world, brand.id).map(
      ({ id, brandId: _brand, refusesPosts: _refuses, ...row }) => ({
        ...row,
        id: Number(id),
        ...able,
        posting_schedule_supported: true,
      }),
    );
    return c.json({ data: shown });
  });

  app.get(`/api/${PATH}`, (c) => {
    const brand = brandFor(c, "brand.social.publish");
    const query = c.req.query();
    // The counts below are taken from this list, before the status filter, so they stay the same
    // whichever status is being viewed.
    const all = askedPosts(world, brand.id, query).filter((post) => isWithin(momentOf(post), query));
    // Posts that are being sent are still listed under "scheduled", so they don't vanish between
    // waiting and published.
    const states = query.status === "scheduled" ? ["scheduled", ...SENDING] : [query.status];
    // Newest first, by the moment of the post or, if it has none, by its creation.
    const found = all
      .filter(
        ({ id, status }) => (!query.status || states.includes(status)) && (!query.item_id || id === query.item_id),
      )
      .toSorted((a, b) => (momentOf(b) ?? b.created_at).localeCompare(momentOf(a) ?? a.created_at));
    // What is still to come is read from its start.
    const isAhead = query.status === "scheduled" || query.status === "pending_approval" || !!query.window_start;
    const { rows, page, perPage, total } = pageOf(isAhead ? found.toReversed() : found, query, 20);
    const counts = Object.fromEntries(
      [...groupBy(all, ({ status }) => status)].map(([name, own]) => [name, own.length]),
    );
    // The total is counted after the status filter: 41 posts at 20 per page make 3 pages, and none
    // make 0.
    const pagination = { page, per_page: perPage, total, total_pages: Math.ceil(total / perPage) };
    return c.json({
      data: {
        items: rows.map((post) => show(world, post)),
        counts,
        exact_window_supported: true,
        window_start: query.window_start ?? null,
        window_end: query.window_end ?? null,
        pagination,
      },
    });
  });

  app.post(`/api/${PATH}`, async (c) => {
    const brand = brandFor(c, "brand.social.publish");
    const user = userFor(c, "brand.social.publish", brand.id);
    const { account_ids = [], action, schedule, ...sent } = await readAttributes<Sent>(c);
    const able = publishingAccounts(world, brand.id);
    const create = () => {
      // An id that isn't among the able accounts becomes undefined, and a single one of these
      // refuses the whole request.
      const chosen = account_ids.map((id) => able.find((account) => account.id === String(id)));
      if (!chosen.length || chosen.includes(undefined)) throw new Refusal(422, "Choose accounts that can take posts");
      // Posts made together for several accounts share this id; a post for one account has none.
      const composer_group_id = chosen.length > 1 ? `group-${posts(world).all().length}` : null;
      // All drafts are built and checked before the first is stored, so a problem on one account
      // leaves no posts behind for the others.
      const drafts = chosen.map((account) => {
        const { id, platform } = account!;
        const own = { brandId: brand.id, account_id: Number(id), platform, composer_group_id };
        const { event_id = null, series_id = null, publishing_intent, media_kind, payload } = sent;
        const { ai_generated = false, content_job_id = null, scheduled_at = null } = sent;
        const said = { event_id, series_id, publishing_intent, media_kind, payload: payload!, scheduled_at };
        const by = { ai_generated, content_job_id, created_by_customer_id: Number(user.id) };
        const draft = { id: "", ...newPost({ ...own, ...said, ...by }, world.now()) };
        // The plan has to come before the check. Publishing now clears a time that has passed, for
        // example, which would otherwise be refused.
        Object.assign(draft, planned(world, draft, { action, schedule }, user));
        // A draft may be unfinished, so its problems don't matter yet.
        if (action !== "draft") refuseFields(problemsOf(draft, world));
        return draft;
      });
      const created = drafts.map((draft) => posts(world).create(draft));
      // Sending can fill in scheduled_at on the stored rows, so this runs before they are shown.
      for (const post of created) setOff(world, post, user);
      return { data: { items: created.map((post) => show(world, post)) } };
    };
    return c.json(oncePerRequestKey(c, world, create, { account_ids, action, schedule, ...sent }), 201);
  });

  // Creating is handled above, so only changes are taken from here.
  const { addAction } = addResource(api, {
    path: PATH,
    table: posts,
    may: "brand.social.publish",
    only: ["change"],
    version: "lock_version",
    fields: {
      event_id: null,
      series_id: null,
      publishing_intent: "general",
      media_kind: "photo",
      payload: { caption: "", media: [] },
      scheduled_at: null,
      ai_generated: false,
      content_job_id: null,
    },
    // Drafts and posts that are scheduled, waiting for approval or failed can still be changed.
    check: (_post, { before }) => ({
      status: ["published", "cancelled", ...SENDING].includes(before!.status) && "This post can't be changed any more",
    }),
    // The plan is made anew from the changed post, so a new time or action also changes the
    // status. An earlier error is cleared, since it described the former attempt.
    onChange(post, { sent, user }) {
      const at = toApiTime(world.now());
      const next = { ...post, ...planned(world, post, sent as Sent, user), updated_at: at };
      if (next.status !== "draft") refuseFields(problemsOf(next, world));
      return { ...next, error_code: null, error_message: null };
    },
    // A changed post is set off again, because its time or its need for approval may be different
    // now.
    onWritten: ({ after }, { user }) => after && setOff(world, after, user),
    show: (post) => show(world, post),
  });

  /** A post in one of these states goes out at its time, or else at once. */
  const release = (post: PostRow, from: PostRow["status"][], scheduled_at: string | null): Partial<PostRow> => {
    if (!from.includes(post.status)) throw new Refusal(422, "This post is in another state by now");
    // The time is left out of the check on purpose: approval may come late. A post for 18:00 that
    // is approved at 17:00 is scheduled; at 19:00 it goes out at once instead of being refused.
    refuseFields(problemsOf({ ...post, scheduled_at: null }, world));
    const isAhead = !!scheduled_at && fromApiTime(scheduled_at) > Number(world.now());
    return { status: isAhead ? "scheduled" : "publishing", scheduled_at, updated_at: toApiTime(world.now()) };
  };
  // Keeps publish and retry from being a way round approval. Someone with the right to approve
  // passes.
  const refuseUnapproved = (post: PostRow, user: UserRow) => {
    if (mustWait(world, post, user)) throw new Refusal(403, "An owner or admin needs to approve this post");
  };
  const approve = (post: PostRow, { user }: { user: UserRow }) => ({
    ...release(post, ["pending_approval"], post.scheduled_at),
    approved_by_customer_id: Number(user.id),
  });
  addAction("approve", approve, "brand.social.accounts");
  // Passing null as the time makes release choose "publishing", even for a post scheduled for next
  // week.
  addAction("publish", (post, { user }) => {
    refuseUnapproved(post, user);
    return release(post, ["draft", "scheduled"], null);
  });
  // The old time is kept. It has usually passed, which sends the post at once; one still ahead
  // schedules it again.
  addAction("retry", (post, { user }) => {
    refuseUnapproved(post, user);
    return release(post, ["failed"], post.scheduled_at);
  });
  // A failed post can be cancelled too, but not one that is already being sent.
  addAction("cancel", ({ status }) => {
    if (["published", "cancelled", ...SENDING].includes(status)) throw new Refusal(422, "This post has left already");
    return { status: "cancelled" };
  });
}
