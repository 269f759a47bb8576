/*
 * Keeps the social posts of brands and plays the network's part in taking or refusing them. The
 * table is seeded with thirty published posts from the past two months and twelve more that are
 * drafts, waiting, on their way or stopped. Seeding also sets timers on the world's clock for the
 * posts that are scheduled or on their way. When a timer runs, it looks the post up again and
 * calls publish only if its status, and for a scheduled post its time, still fits. publish changes
 * the row in place, whether the post is taken or refused.
 */
import { DAY, HOUR, MINUTE } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts, ACCOUNTS, type Platform } from "./accounts.ts";

// prettier-ignore
const POST_STATUSES = [
  "draft", "pending_approval", "scheduled", "processing_container", "awaiting_container", "publishing", "published",
  "failed", "cancelled", "paused",
] as const;
export type PostStatus = (typeof POST_STATUSES)[number];

export interface PostMedia {
  url: string;
  type: "image" | "video";
  [detail: string]: unknown;
}

/** A post of one account: planned here, and once published also on the network, where it keeps its id. */
export interface PostRow {
  id: string;
  brandId: string;
  account_id: number;
  platform: Platform;
  event_id: number | null;
  series_id: number | null;
  publishing_intent: string;
  composer_group_id: string | null;
  media_kind: string;
  payload: { caption: string; media: PostMedia[]; [detail: string]: unknown };
  status: PostStatus;
  /**
   * UTC text with a space between day and time, which is how publishOnTime reads it. With null,
   * publishOnTime sets no timer.
   */
  scheduled_at: string | null;
  published_at: string | null;
  error_code: string | null;
  error_message: string | null;
  attempts: number;
  created_by_customer_id: number | null;
  approved_by_customer_id: number | null;
  /**
   * Starts at 1 and goes up by one each time publish tries the post, also when it is refused.
   */
  lock_version: number;
  ai_generated: boolean;
  content_job_id: string | null;
  created_at: string;
  updated_at: string;
  /** What the network says of it. */
  external_id: string | null;
  like_count: number;
}

type NewPost = Pick<PostRow, "brandId" | "account_id" | "platform" | "payload"> & Partial<PostRow>;

/**
 * Fills in everything but the id, as for a fresh draft. The values are spread last, so they win
 * over the defaults: a seeded post brings its own status and times and still gets lock_version 1.
 */
export function newPost(values: NewPost, at: Date | number): Omit<PostRow, "id"> {
  return {
    event_id: null,
    series_id: null,
    publishing_intent: "general",
    composer_group_id: null,
    media_kind: "photo",
    status: "draft",
    scheduled_at: null,
    published_at: null,
    error_code: null,
    error_message: null,
    attempts: 0,
    created_by_customer_id: null,
    approved_by_customer_id: null,
    lock_version: 1,
    ai_generated: false,
    content_job_id: null,
    created_at: toApiTime(at),
    updated_at: toApiTime(at),
    external_id: null,
    like_count: 0,
    ...values,
  };
}

/**
 * The thirty published posts take these ten in turn, so each caption comes back three times: posts
 * 1, 11 and 21 share the first.
 */
const CAPTIONS: [eventId: number | null, caption: string, kind: string][] = [
  [101, "The lights go on in nine days. Who are you bringing?", "photo"],
  [101, "Two hundred lanterns, one choir and the first snow machine in Quay Street. Tickets are out now.", "carousel"],
  [102, "The Velvet Foxes are back, and they bring the new record.", "video"],
  [null, "Sound check at half past four. This is what an empty hall sounds like.", "reel"],
  [101, "A first look at the lantern tunnel.", "photo"],
  [102, "Three weeks to go. Which song do they have to play?", "photo"],
  [null, "Meet Callum, who has hung every light in this house since 2019.", "photo"],
  [101, "Step-free ways in, warm drinks and a quiet room: all about your evening.", "carousel"],
  [107, "Thank you for a long table and a longer evening.", "photo"],
  [null, "We're looking for volunteers for the winter season.", "photo"],
];

/**
 * The hours count from the start of the world, and a negative number lies before it. A draft
 * doesn't use its number, as its scheduled_at stays null.
 */
const WAITING: [status: PostStatus, hoursAhead: number, caption: string][] = [
  ["draft", 0, "Behind the curtain: how the lanterns are made."],
  ["draft", 0, "What to wear when it's cold inside and out."],
  ["pending_approval", 30, "Last call for the early tickets."],
  ["pending_approval", 54, "Doors open at six. The choir starts at half past seven."],
  ["scheduled", 26, "One week to go."],
  ["scheduled", 74, "The running order for the opening night."],
  ["processing_container", 0, "A short film from the rehearsals."],
  ["awaiting_container", 0, "The lantern tunnel, from one end to the other."],
  ["publishing", 0, "It's nearly time."],
  ["failed", -20, "Win two tickets for the opening night."],
  ["cancelled", -40, "The old running order."],
  ["paused", 40, "A few tickets are left for the opening night."],
];

export const PICTURES_PATH = "/_outside/social-pictures";

export const picture = (world: World, number: number): PostMedia => ({
  url: `${world.origin}${PICTURES_PATH}/${number}.svg`,
  type: "image",
});

/**
 * REFUSED and SENDING are declared further down. That works because this callback needs a world,
 * and so runs after the module has loaded.
 */
export const posts = table<PostRow>((world) => {
  const start = Number(world.startedAt);
  // Places 2, 5, 8 and so on go to Facebook, the others to Instagram. Both accounts must be in the
  // accounts table, as nothing here handles a missing one.
  const on = (place: number) => accounts(world).find(place % 3 === 2 ? ACCOUNTS.facebook : ACCOUNTS.instagram)!;
  const out = Array.from({ length: 30 }, (_, place): PostRow => {
    const [event_id, caption, media_kind] = CAPTIONS[place % CAPTIONS.length]!;
    const account = on(place);
    // Going back from the start, posts lie two days apart, with up to four hours more so that they
    // don't share one time of day. Place 0 is one day back, and place 7 is 15 days and 2 hours
    // back.
    const at = start - (place * 2 + 1) * DAY - (place % 5) * HOUR;
    // A carousel gets three pictures with numbers in a row, so place 7 gets 7, 8 and 9. Every
    // other kind gets one.
    const media = Array.from({ length: media_kind === "carousel" ? 3 : 1 }, (_each, more) =>
      picture(world, place + more),
    );
    // The likes look scattered but are the same in each run, between 40 and 659. Place 7 gives
    // 679, which leaves 59 after taking off 620, so 99 likes.
    const post = {
      brandId: "10",
      account_id: Number(account.id),
      platform: account.platform,
      event_id,
      media_kind,
      payload: { caption, media },
      status: "published" as const,
      created_by_customer_id: Number(USERS.owner.id),
      scheduled_at: toApiTime(at),
      published_at: toApiTime(at),
      external_id: `post-${place + 1}`,
      like_count: 40 + ((place * 97) % 620),
    };
    return { id: String(place + 1), ...newPost(post, at - DAY) };
  });
  const waiting = WAITING.map(([status, hours, caption], place): PostRow => {
    const account = status === "failed" ? accounts(world).find(ACCOUNTS.refusing)! : on(place);
    // Spreading false adds nothing, so REFUSED with its error and its one attempt lands on the
    // failed post alone.
    const post = {
      brandId: "10",
      account_id: Number(account.id),
      platform: account.platform,
      event_id: 101,
      publishing_intent: place % 2 ? "last_chance" : "announce",
      payload: { caption, media: [picture(world, place + 40)] },
      status,
      scheduled_at: status === "draft" ? null : toApiTime(start + hours * HOUR),
      created_by_customer_id: Number(status === "pending_approval" ? USERS.socialCurator.id : USERS.owner.id),
      ...(status === "failed" && REFUSED),
    };
    // Ids go on after the published posts, from 31 to 42.
    return { id: String(out.length + place + 1), ...newPost(post, start - DAY - place * MINUTE) };
  });
  // These timers carry only the id and find the row when they run, so they can be set before the
  // rows are handed to the table.
  for (const post of waiting) {
    if (post.status === "scheduled") publishOnTime(world, post);
    if (SENDING.includes(post.status)) finishSending(world, post);
  }
  return [...out, ...waiting];
});

const REFUSED = {
  status: "failed" as const,
  attempts: 1,
  error_code: "network_refused",
  error_message: "Facebook didn't take this post. Check the page's rights, then try again.",
};

/** The network takes a post, or refuses it. */
function publish(world: World, post: PostRow): PostRow {
  const at = toApiTime(world.now());
  const changed = { lock_version: post.lock_version + 1, updated_at: at, attempts: post.attempts + 1 };
  const account = accounts(world).find(post.account_id);
  // REFUSED brings attempts: 1 with it, so the real count has to be assigned after it. A post that
  // had failed once would otherwise stay at 1 instead of going to 2.
  if (!account || account.status !== "active" || account.refusesPosts)
    return Object.assign(post, changed, REFUSED, { attempts: changed.attempts });
  // Wipes the error of an earlier try, which a published post would otherwise still show.
  const none = { error_code: null, error_message: null };
  return Object.assign(post, changed, none, { status: "published", published_at: at, external_id: `post-${post.id}` });
}

/**
 * The stages aren't walked through one by one here: from any of them a post goes straight to
 * published or failed.
 */
export const SENDING: readonly PostStatus[] = ["processing_container", "awaiting_container", "publishing"];

/** Lets the network finish with a post that is on its way. */
export function finishSending(world: World, { id }: PostRow, ms = 10 * MINUTE): void {
  world.clock.after(ms, () => {
    const post = posts(world).find(id);
    // A post that was removed or has left these stages during the wait is left alone.
    if (post && SENDING.includes(post.status)) publish(world, post);
  });
}

/** Lets a scheduled post go out when its time comes, if it is still to go out then. */
export function publishOnTime(world: World, { id, scheduled_at }: PostRow): void {
  if (!scheduled_at) return;
  // The space becomes a T and a Z is added, so that the text is read as UTC and not as local time.
  world.clock.at(new Date(`${scheduled_at.replace(" ", "T")}Z`), () => {
    const post = posts(world).find(id);
    // A post that was moved to another time keeps its old timer, which finds a different
    // scheduled_at here and does nothing. Each new time therefore needs its own call of
    // publishOnTime.
    if (post?.status === "scheduled" && post.scheduled_at === scheduled_at) publish(world, post);
  });
}
