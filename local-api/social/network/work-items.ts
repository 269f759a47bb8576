/*
 * Keeps the list of things on a brand's social media that need a person, and works out how
 * pressing each one is. The table is seeded from unanswered comments, unresolved conversations,
 * mentions and posts that wait for approval. Later, askForWork opens or refreshes an item and
 * settleWork closes it, both finding it by kind and subject. Seeded and later items are weighed by
 * the same newItem. Each change made by these two also bumps the brand's work_item counter.
 */
import { HOUR } from "../../clock.ts";
import { table } from "../../table.ts";
import { startOf } from "../../events/event-rules.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts } from "./accounts.ts";
import { mentions } from "./activity.ts";
import { comments } from "./comments.ts";
import { conversations, threadOf, type ConversationRow } from "./conversations.ts";
import { currencyOfFans, fans, spentBy } from "./fans.ts";
import { posts } from "./posts.ts";
import { bump } from "./revisions.ts";
import { sentimentOf, type Sentiment } from "./sentiment.ts";

export const WORK_KINDS = ["comment", "dm", "mention", "approval", "campaign_alert"] as const;
export const WORK_PRIORITIES = ["urgent", "high", "normal", "low"] as const;
export type WorkKind = (typeof WORK_KINDS)[number];

/** Something on a brand's social media that a person should deal with. */
export interface WorkItemRow {
  id: string;
  brandId: string;
  kind: WorkKind;
  status: "open" | "snoozed" | "done";
  priority: (typeof WORK_PRIORITIES)[number];
  title: string;
  account_id: number;
  /** The comment, the mention, the post that waits for approval, or the campaign. */
  subject_id: number;
  subject_type: string | null;
  support_thread_id: number | null;
  event_id: number | null;
  social_user_id: number | null;
  /**
   * What the priority was worked out from. The hours are whole numbers from 1 to 336, or null when
   * no event is that near.
   */
  priority_signals: { sentiment: Sentiment | null; high_value: boolean; event_within_hours: number | null };
  value_amount: number | null;
  currency: string | null;
  assignee_customer_id: number | null;
  assigned_at: string | null;
  /** Null when it settled itself. */
  done_by_customer_id: number | null;
  done_at: string | null;
  snoozed_until: string | null;
  due_at: string | null;
  created_at: string;
  lock_version: number;
}

type NewItem = Pick<WorkItemRow, "brandId" | "kind" | "title" | "account_id" | "subject_id"> & Partial<WorkItemRow>;

const HIGH_VALUE = 20_000;

/**
 * Weighs an item as things stood at the given moment, then lets the values win over what was
 * worked out, because they are spread last.
 */
function newItem(world: World, values: NewItem, at: Date | number): Omit<WorkItemRow, "id"> {
  const fan = fans(world).find(values.social_user_id ?? undefined);
  // An item without an event of its own is weighed by the event of its account, if that has one.
  const event = world.events.find(values.event_id ?? accounts(world).find(values.account_id)?.event_id ?? undefined);
  const hours = event ? Math.round((startOf(event) - Number(at)) / HOUR) : null;
  // Events that have begun or are more than 14 days off don't count.
  const event_within_hours = hours !== null && hours > 0 && hours <= 14 * 24 ? hours : null;
  // Only a fan's words are judged. An approval has no fan, so its caption has no sentiment, and a
  // near event can raise it to high but not to urgent.
  const sentiment = fan ? sentimentOf(values.title) : null;
  const spent = fan ? spentBy(world, fan) : 0;
  const high_value = spent >= HIGH_VALUE;
  const isUpset = sentiment === "frustrated" || sentiment === "negative";
  const isPressing = event_within_hours !== null && event_within_hours <= 48;
  // A frustrated fan counts twice and so is urgent alone. A negative text weighs 1, which is high,
  // and becomes urgent with an event 30 hours away. Praise is low only when the weight is 0: from
  // a fan who has spent 20,000 it is high.
  const weight = Number(isUpset) + Number(high_value) + Number(isPressing) + Number(sentiment === "frustrated");
  return {
    status: "open",
    priority: weight > 1 ? "urgent" : weight ? "high" : sentiment === "positive" ? "low" : "normal",
    subject_type: null,
    support_thread_id: null,
    event_id: event ? Number(event.id) : null,
    social_user_id: null,
    priority_signals: { sentiment, high_value, event_within_hours },
    value_amount: spent || null,
    currency: spent ? currencyOfFans(world, values.brandId) : null,
    assignee_customer_id: null,
    assigned_at: null,
    done_by_customer_id: null,
    done_at: null,
    snoozed_until: null,
    // What nothing presses may wait.
    due_at: weight ? toApiTime(Number(at) + 24 * HOUR) : null,
    created_at: toApiTime(at),
    lock_version: 1,
    ...values,
  };
}

/**
 * Reads the comments, conversations, mentions and posts tables, so their rows decide what is here
 * at the start.
 */
export const workItems = table<WorkItemRow>((world) => {
  const items: (NewItem & { at: string })[] = [];
  for (const { id, brandId, account_id, social_user_id, post_id, text, commented_at, ...rest } of comments(
    world,
  ).all()) {
    // An answered or hidden comment needs nobody.
    if (rest.replies.length || rest.is_hidden) continue;
    // A comment carries no event itself, so it takes the one of its post.
    const event_id = posts(world).find(post_id)?.event_id ?? null;
    const about = { kind: "comment", title: text, subject_id: Number(id), event_id } as const;
    items.push({ ...about, brandId, account_id, social_user_id, at: commented_at });
  }
  for (const conversation of conversations(world).all()) {
    const { status, notes, last_activity_at: at } = threadOf(world, conversation);
    if (status === "resolved") continue;
    // The visitor's latest note is what gets judged, even if a later note came from somebody else.
    const title = notes.findLast(({ author_role }) => author_role === "visitor")?.content ?? "";
    items.push({ ...dmOf(conversation), title, at });
  }
  for (const { id, brandId, account_id, social_user_id, text, kind, mentioned_at } of mentions(world).all()) {
    const about = { kind: "mention", title: text, subject_id: Number(id), subject_type: kind } as const;
    items.push({ ...about, brandId, account_id, social_user_id, at: mentioned_at });
  }
  for (const post of posts(world).all(({ status }) => status === "pending_approval")) {
    const { id, brandId, account_id, event_id, payload, created_at } = post;
    const about = { kind: "approval", title: payload.caption, subject_id: Number(id) } as const;
    items.push({ ...about, brandId, account_id, event_id, at: created_at });
  }
  // Times are compared as text, which relies on one format that sorts by time. The oldest item
  // gets id 1, and at is taken off, as it isn't part of a row.
  return items
    .toSorted((a, b) => a.at.localeCompare(b.at))
    .map(({ at, ...item }, place) => ({ ...newItem(world, item, fromApiTime(at)), id: String(place + 1) }));
});

/**
 * The conversation's id serves both as subject, by which waitingFor finds the item, and as support
 * thread.
 */
const dmOf = ({ id, brandId, account_id, social_user_id }: ConversationRow) => ({
  kind: "dm" as const,
  subject_id: Number(id),
  support_thread_id: Number(id),
  brandId,
  account_id,
  social_user_id,
});

/** The item that waits for somebody, about this subject. */
const waitingFor = (world: World, kind: WorkKind, subjectId: string | number) =>
  workItems(world)
    .all((item) => item.kind === kind && item.subject_id === Number(subjectId) && item.status !== "done")
    .at(-1);

/** Asks for somebody's attention, once for each subject. */
export function askForWork(world: World, values: NewItem): WorkItemRow {
  // Snoozed items are found as well, but done ones aren't, so a subject that comes up again after
  // it was settled gets a new item.
  const known = waitingFor(world, values.kind, values.subject_id);
  const item = newItem(world, values, world.now());
  bump(world, values.brandId, "work_item");
  if (!known) return workItems(world).create(item);
  const { title, priority, priority_signals, due_at } = item;
  // A new message wakes a snoozed item. Its id, assignee and created_at stay, while title,
  // priority, signals and due_at follow the latest words.
  const woken = { status: "open" as const, snoozed_until: null, lock_version: known.lock_version + 1 };
  return Object.assign(known, { title, priority, priority_signals, due_at }, woken);
}

/** What has been dealt with elsewhere is done here too, by this person or by itself. */
export function settleWork(world: World, kind: WorkKind, subjectId: string | number, byUserId?: string): void {
  const item = waitingFor(world, kind, subjectId);
  // Callers needn't know whether an item exists. Without one, nothing changes and the counter
  // stays as it is.
  if (!item) return;
  const done_by_customer_id = byUserId ? Number(byUserId) : null;
  const done = { status: "done" as const, done_by_customer_id, done_at: toApiTime(world.now()), snoozed_until: null };
  Object.assign(item, done, { lock_version: item.lock_version + 1 });
  bump(world, item.brandId, "work_item");
}

/** Asks for an answer in a conversation. */
export const askForAnswer = (world: World, conversation: ConversationRow, text: string) =>
  askForWork(world, { ...dmOf(conversation), title: text });
