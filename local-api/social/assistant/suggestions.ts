/*
 * Keeps the assistant's suggestions and carries them through their life. A job's ideas enter
 * through look and propose and wait as pending, or are approved at once where the job is set to
 * auto. Reading goes through suggestions(), which first expires or refreshes pending rows, so a
 * read can change them. The functions approve, dismiss and undo act on the world where needed but
 * only return the changes to the row; the caller has to write them. What approving has made is
 * kept in applied_ref, which undo needs to take it back.
 */
import { takesMediaKind } from "../../../src/social/media-kinds.ts";
import { Refusal } from "../../answers.ts";
import { DAY, HOUR } from "../../clock.ts";
import { hasEnded } from "../../events/event-day.ts";
import { supportThreads } from "../../messaging/support/threads.ts";
import { nameOf } from "../../names.ts";
import { may } from "../../rights.ts";
import { table, type Collection } from "../../table.ts";
import { isCancelled, isDayUnknown } from "../../tickets/inventory.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import { act, campaigns, launch } from "../campaigns/campaigns.ts";
import { accounts } from "../network/accounts.ts";
import { comments } from "../network/comments.ts";
import { accountOf, conversations, fanOf, messageFan } from "../network/conversations.ts";
import { finishSending, newPost, posts, publishOnTime } from "../network/posts.ts";
import { bump } from "../network/revisions.ts";
import { askForWork, settleWork } from "../network/work-items.ts";
import { eventUpdates } from "../network/event-updates.ts";
import { newWorkflow, workflows } from "../workflows/workflows.ts";
import { answerTo, IDEAS, JOBS, type Idea, type Job } from "./ideas.ts";

/**
 * With "suggest" an idea waits for a person, with "auto" it is approved as soon as it is proposed,
 * and with "off" a fan's comment doesn't start the job.
 */
const MODES = ["off", "suggest", "auto"] as const;

const settings = table<{
  id: string;
  jobs: Record<string, { mode: (typeof MODES)[number] }>;
  lock_version: number;
}>();

/** How the assistant's jobs run for a brand. */
export function settingsOf(world: World, brandId: string) {
  // A brand without a row gets one on its first read, with each job on "suggest" and version 1.
  // The brand's id serves as the row's id, so there is one row for each brand.
  const jobs = Object.fromEntries(JOBS.map((job) => [job, { mode: "suggest" as const }]));
  return settings(world).find(brandId) ?? settings(world).add({ id: brandId, jobs, lock_version: 1 });
}

export type SuggestionRow = Idea & {
  id: string;
  brandId: string;
  job: string;
  /**
   * A pending or failed row can be approved or dismissed. Undo leads from applied or dismissed
   * back to pending. Nothing here leads out of expired.
   */
  status: "pending" | "applied" | "dismissed" | "failed" | "expired";
  /**
   * Null while the row is pending, and also when it expired or the assistant decided by itself.
   */
  decided_by_customer_id: number | null;
  decided_at: string | null;
  error_message: string | null;
  /**
   * Ids of what approving has created or answered. Undo finds posts, workflow and campaign through
   * them and then empties the object.
   */
  applied_ref: {
    publishing_item_ids?: number[];
    reply_comment_id?: number;
    workflow_id?: number;
    campaign_id?: number;
  };
  lock_version: number;
  created_at: string;
  transitions: { from: string; to: string; at: string; by: { id: number; display_name: string } | null }[];
};

/**
 * Later spreads win: an idea's fields go over the defaults, and more goes over both. That is how
 * propose replaces the default brand. The id is missing on purpose, hence the Omit.
 */
const newSuggestion = (idea: Idea, job: string, at: Date | number, more: Partial<SuggestionRow> = {}) =>
  ({
    brandId: "10",
    job,
    status: "pending",
    decided_by_customer_id: null,
    decided_at: null,
    error_message: null,
    applied_ref: {},
    lock_version: 1,
    created_at: toApiTime(at),
    transitions: [],
    ...idea,
    ...more,
  }) as Omit<SuggestionRow, "id">;

/**
 * Decisions the table starts with, the latest first. The position sets how long ago each was made.
 */
const HISTORY: [job: Job, status: SuggestionRow["status"], isByPerson: boolean][] = [
  ["comment_safety", "applied", false],
  ["fan_replies", "dismissed", true],
  ["event_posts", "failed", true],
  ["fan_messages", "expired", false],
  ["fan_replies", "applied", true],
  ["auto_replies", "dismissed", true],
];

const allSuggestions = table<SuggestionRow>((world) => {
  const start = Number(world.startedAt);
  const decided = HISTORY.flatMap(([job, status, isByPerson], place) => {
    // Takes the job's first idea only. A job that finds nothing yields an empty list, which
    // flatMap drops, so its entry is left out.
    const [idea] = IDEAS[job](world);
    // Place 0 was decided 3 hours before the start, place 1 33 hours and place 5 153 hours. All
    // were made 8 days, or 192 hours, before it, so no decision comes before its suggestion. A
    // seventh entry would still fit, at 183 hours; an eighth wouldn't.
    const decided_at = toApiTime(start - (place * 30 + 3) * HOUR);
    const by = { decided_at, decided_by_customer_id: isByPerson ? 1 : null };
    const error_message = status === "failed" ? "The account was signed out. Reconnect it, then try again." : null;
    return idea ? newSuggestion(idea, job, start - 8 * DAY, { status, error_message, ...by }) : [];
  });
  const pending = JOBS.toReversed().flatMap((job) =>
    IDEAS[job](world).map((idea) => newSuggestion(idea, job, start - 2 * HOUR)),
  );
  // Turned round so that the oldest decision gets id 1 and the pending rows get the highest ids.
  // With six decided rows, the first pending one has id 7.
  return [...decided.toReversed(), ...pending].map(
    (row, place) => ({ ...row, id: String(place + 1) }) as SuggestionRow,
  );
});

/** Whether there is still cause for it: nobody has answered meanwhile, and the event takes place as it was. */
function stillHolds(world: World, { kind, payload, event_id }: SuggestionRow): boolean {
  // False when the payload has no comment_id at all, and without a value when the comment is gone.
  // Both count as no comment below.
  const comment = "comment_id" in payload && comments(world).find(payload.comment_id);
  if (kind === "hide_comment") return !!comment && !comment.is_hidden;
  // Has to come before the next check: an answer to a message has no comment and would be turned
  // down there.
  if (kind === "reply" && payload.thread_id) return supportThreads(world).find(payload.thread_id)?.status === "open";
  if (kind === "reply" && !(comment && !comment.is_hidden && !comment.replies.length)) return false;
  // A post that an event update asked for stands or falls with that update; the checks on the
  // event below are skipped for it.
  if (kind === "post" && payload.event_update_id)
    return eventUpdates(world).find(payload.event_update_id)?.status === "active";
  if (!event_id) return true;
  const event = world.events.find(event_id);
  // An event that is gone, cancelled, without a known day or over leaves no cause for the
  // suggestion.
  return !!event && !isCancelled(event) && !isDayUnknown(event) && !hasEnded(world, event);
}

/** An answer to a comment follows the event: it may have moved since. */
function followEvent(world: World, row: SuggestionRow): Partial<SuggestionRow> | undefined {
  const comment = row.kind === "reply" && comments(world).find(row.payload.comment_id);
  const text = comment && answerTo(world, comment);
  // Returns a change only if the answer now reads differently. Otherwise each read would raise the
  // row's version and cause conflicts for nothing. If there is no answer any more, the old text
  // stays.
  return text && text !== row.payload.text ? ({ payload: { ...row.payload, text } } as object) : undefined;
}

/** All of them. What has been settled otherwise isn't asked for any more. */
export function suggestions(world: World): Collection<SuggestionRow> {
  const rows = allSuggestions(world);
  // Only pending rows are looked at, so what has been decided keeps its words and status whatever
  // happens to the event.
  for (const row of rows.all(({ status }) => status === "pending")) {
    const news = stillHolds(world, row) ? followEvent(world, row) : decided(world, row, "expired", undefined);
    // The raised version tells a client that its copy is old: approving with version 1 after the
    // text has changed to version 2 is a conflict, so nobody sends words they haven't seen.
    if (news) Object.assign(row, news, { lock_version: row.lock_version + 1 });
  }
  return rows;
}

type Of<Kind extends SuggestionRow["kind"]> = SuggestionRow & { kind: Kind };
/** Nobody, where the assistant acts by itself. */
type Decider = UserRow | undefined;

/** Posts go their way on each account, as those that somebody has written. */
function sendPosts(world: World, { brandId, payload }: Of<"post">, user: Decider): number[] {
  const { caption, account_ids, media, scheduled_at, event_id, publishing_intent } = payload;
  // Two or more items make a carousel, one image a "photo", one video stays "video", and no media
  // at all makes "text".
  const media_kind = media.length > 1 ? "carousel" : (media[0]?.kind.replace("image", "photo") ?? "text");
  // The assertion relies on approve, which has already turned away ids without an active account.
  // An empty list passes that check, which is why it is refused on the next line.
  const chosen = account_ids.map((id) => accounts(world).find(id)!);
  if (!chosen.length) throw new Refusal(422, "Choose at least one account");
  // All accounts are checked before the first post is created, so a refusal here doesn't leave
  // posts on some of them.
  if (!chosen.every(({ platform }) => takesMediaKind(platform, media_kind)))
    throw new Refusal(422, "One of these accounts can't take this kind of post");
  // A time that passed while the suggestion waited no longer counts: the post is then created
  // without one and goes out now, unless it must wait for approval.
  const isAhead = !!scheduled_at && fromApiTime(scheduled_at) > Number(world.now());
  const type = media_kind === "video" ? ("video" as const) : ("image" as const);
  // Posts made together share a group id, and a single post has none. It is worked out before the
  // loop so that all of them get the same one.
  const composer_group_id = chosen.length > 1 ? `group-${posts(world).all().length}` : null;
  return chosen.map(({ id, platform, requires_approval }) => {
    // On an account that requires approval, only a user with the accounts right can skip the wait.
    // When the assistant acts by itself there is no user, so such a post waits.
    const mustWait = requires_approval && !(user && may(world, user, "brand.social.accounts", brandId));
    const about = { brandId, account_id: Number(id), event_id };
    const made = posts(world).create(
      newPost(
        {
          ...about,
          composer_group_id,
          platform,
          publishing_intent,
          media_kind,
          payload: { caption, media: media.map(({ url }) => ({ url, type })) },
          status: mustWait ? "pending_approval" : isAhead ? "scheduled" : "publishing",
          scheduled_at: isAhead ? scheduled_at : null,
          created_by_customer_id: user ? Number(user.id) : null,
        },
        world.now(),
      ),
    );
    // Waiting for approval comes before the schedule: a post that must wait isn't set to publish
    // on time here, even if its time is ahead.
    if (mustWait) askForWork(world, { ...about, kind: "approval", title: caption, subject_id: Number(made.id) });
    else if (isAhead) publishOnTime(world, made);
    else finishSending(world, made);
    return Number(made.id);
  });
}

/**
 * Tries the comment first and the conversation second. Either way the matching piece of work is
 * settled, so that nobody is asked to answer again.
 */
function reply(world: World, { payload }: Of<"reply">, user: Decider): SuggestionRow["applied_ref"] {
  const author = user ? nameOf(user) : "Assistant";
  const comment = comments(world).find(payload.comment_id);
  if (comment) {
    // From now on the comment has a reply, so any other pending answer to it expires at the next
    // read.
    comment.replies.push({ text: payload.text, at: toApiTime(world.now()), author });
    settleWork(world, "comment", comment.id, user?.id);
    return { reply_comment_id: Number(comment.id) };
  }
  const conversation = conversations(world).find(payload.thread_id);
  if (!conversation) throw new Refusal(422, "The fan has deleted this comment");
  messageFan(world, accountOf(world, conversation), fanOf(world, conversation), payload.text, author);
  settleWork(world, "dm", conversation.id, user?.id);
  // A message leaves nothing to refer to, and replies can't be undone, so nothing is lost.
  return {};
}

/**
 * Serves both hiding and its undo. Only hiding settles the work on the comment; showing it again
 * doesn't reopen that work.
 */
function setHidden(world: World, { payload }: Of<"hide_comment">, is_hidden: boolean, user?: Decider): void {
  const comment = comments(world).find(payload.comment_id);
  if (!comment) throw new Refusal(422, "The fan has deleted this comment");
  comment.is_hidden = is_hidden;
  if (is_hidden) settleWork(world, "comment", comment.id, user?.id);
}

function sendCampaign(world: World, { brandId, payload }: Of<"campaign">, user: Decider): number {
  const { name, event_id, account_id, message: message_template } = payload;
  const created_by_customer_id = user ? Number(user.id) : null;
  const own = { brandId, name, event_id, account_id, message_template, created_by_customer_id };
  return Number(launch(world, own).id);
}

/** Does what a suggestion proposes. */
function apply(world: World, row: SuggestionRow, user: Decider): SuggestionRow["applied_ref"] {
  bump(world, row.brandId, "activity");
  if (row.kind === "post") return { publishing_item_ids: sendPosts(world, row, user) };
  if (row.kind === "reply") return reply(world, row, user);
  // Falls through to the empty result at the end: the comment's id is in the payload, so undo
  // needs no reference.
  if (row.kind === "hide_comment") setHidden(world, row, true, user);
  if (row.kind === "campaign") return { campaign_id: sendCampaign(world, row, user) };
  if (row.kind === "flow") {
    const flow = newWorkflow(world, row.brandId, row.payload, user?.id);
    return { workflow_id: Number(workflows(world).create({ ...flow, status: "active" }).id) };
  }
  return {};
}

/**
 * Builds the changes for a new status and writes nothing itself. Going back to pending clears
 * decider and time, while the added transition still tells who did it and when. An earlier error
 * message is cleared as well.
 */
function decided(world: World, row: SuggestionRow, status: SuggestionRow["status"], user: Decider) {
  const at = toApiTime(world.now());
  const by = user ? { id: Number(user.id), display_name: nameOf(user) } : null;
  const transitions = [...row.transitions, { from: row.status, to: status, at, by }];
  const isOpen = status === "pending";
  const decision = { decided_by_customer_id: isOpen ? null : (by?.id ?? null), decided_at: isOpen ? null : at };
  return { status, transitions, error_message: null, ...decision };
}

const refuseMoved = () => {
  throw new Refusal(422, "This suggestion has moved on. Read the list again.");
};

export interface Edits {
  caption?: string;
  text?: string;
  scheduled_at?: string | null;
  account_ids?: number[];
  media?: { url: string; kind: string }[];
}

/**
 * Edits go over the payload first, so the accounts are checked and the work is done with the
 * edited values. A failed row may be tried again, for instance once its account is connected.
 */
export function approve(world: World, row: SuggestionRow, user: Decider, edits: Edits = {}): Partial<SuggestionRow> {
  if (row.status !== "pending" && row.status !== "failed") refuseMoved();
  const next = { ...row, payload: { ...row.payload, ...edits } } as SuggestionRow;
  // A post is checked against the accounts it goes to, which edits may have changed; the other
  // kinds against the account of the suggestion.
  const on = next.kind === "post" ? next.payload.account_ids : [next.account_id];
  const applied = decided(world, row, "applied", user);
  const { payload } = next;
  // One account that isn't active is enough to fail the whole suggestion before anything is sent.
  // The failure is returned and not thrown, so that the row keeps the edits and the message for
  // the next try.
  if (on.some((id) => accounts(world).find(id)?.status !== "active"))
    return { payload, ...applied, status: "failed", error_message: "Reconnect the account, then try again." } as object;
  // If apply refuses, its error leaves this function and no changes are returned, so the row keeps
  // its old status.
  return { payload, ...applied, applied_ref: apply(world, next, user) } as object;
}

export function dismiss(world: World, row: SuggestionRow, user: Decider): Partial<SuggestionRow> {
  if (row.status !== "pending" && row.status !== "failed") refuseMoved();
  return decided(world, row, "dismissed", user);
}

const campaignOf = (world: World, { applied_ref }: SuggestionRow) => campaigns(world).find(applied_ref.campaign_id);

/**
 * One post that is no longer "scheduled", or can't be found, is enough, and so is one campaign
 * recipient who isn't "waiting". Undo then takes back nothing, rather than only a part.
 */
const hasLeft = (world: World, row: SuggestionRow) =>
  !!row.applied_ref.publishing_item_ids?.some((id) => posts(world).find(id)?.status !== "scheduled") ||
  !!campaignOf(world, row)?.recipients.some(({ state }) => state !== "waiting");

/** What has reached fans can't be taken back. */
const canUndo = (world: World, row: SuggestionRow) =>
  row.status === "dismissed" || (row.status === "applied" && row.kind !== "reply" && !hasLeft(world, row));

export function undo(world: World, row: SuggestionRow, user: Decider): Partial<SuggestionRow> {
  // The same check decides whether "undo" is offered. It is made again here because a post may
  // have gone out since the list was read.
  if (!canUndo(world, row)) refuseMoved();
  if (row.status === "applied" && row.kind === "hide_comment") setHidden(world, row, false);
  // The steps from here on follow applied_ref, so for a dismissed row, where it is empty, they do
  // nothing. They have to run before the returned changes empty it.
  for (const id of row.applied_ref.publishing_item_ids ?? []) posts(world).find(id)!.status = "cancelled";
  const campaign = campaignOf(world, row);
  if (campaign) Object.assign(campaign, act(world, campaign, "cancel"));
  if (row.applied_ref.workflow_id) workflows(world).remove(String(row.applied_ref.workflow_id));
  // Pending again, so the next read checks it like any other: it expires at once if its event has
  // ended meanwhile.
  return { ...decided(world, row, "pending", user), applied_ref: {} };
}

/**
 * The last part of the right that each kind needs, put after "brand.social." below. A new kind
 * needs an entry here.
 */
const RIGHTS = {
  post: "publish",
  reply: "comments",
  hide_comment: "comments",
  campaign: "campaigns",
  flow: "workflows",
} as const;

/**
 * Without the right for the kind there are no actions, whatever the status. "edit" has no route of
 * its own: it says that approve takes edits for this row.
 */
export function actionsOn(world: World, row: SuggestionRow, user: UserRow): string[] {
  if (!may(world, user, `brand.social.${RIGHTS[row.kind]}`, row.brandId)) return [];
  if (row.status === "pending" || row.status === "failed")
    return ["approve", "dismiss", ...(row.kind === "post" || row.kind === "reply" ? ["edit"] : [])];
  return canUndo(world, row) ? ["undo"] : [];
}

/** Tells ideas apart, also once somebody has changed their words. */
const subjectOf = ({ title, payload }: Idea) =>
  [title, "comment_id" in payload && payload.comment_id, "thread_id" in payload && payload.thread_id].join();

/** Puts an idea before the brand's people, or carries it out at once where the job may. */
export function propose(world: World, brandId: string, job: string, idea: Idea): SuggestionRow {
  // The row is stored as pending before approve runs, because approve accepts only pending or
  // failed rows.
  const row = suggestions(world).create(newSuggestion(idea, job, world.now(), { brandId }));
  const isFree = settingsOf(world, brandId).jobs[job]?.mode === "auto";
  // No user is passed, so the decision is recorded without a decider, which is how the summary
  // counts what the assistant did by itself.
  return isFree ? Object.assign(row, approve(world, row, undefined)) : row;
}

/** The drafted posts that wait for approval, for the calendar. */
export const waitingPosts = (world: World, brandId: string) =>
  suggestions(world).all(
    (row) => row.brandId === brandId && row.kind === "post" && row.status === "pending",
  ) as (SuggestionRow & { kind: "post" })[];

/** Proposes what a job finds and hasn't proposed yet. */
export function look(world: World, brandId: string, job: Job): void {
  // Decided rows count as known too, so a dismissed idea doesn't come back on the next run. For
  // comment 12 the subject is the title followed by "12,false"; an idea with neither comment nor
  // thread is told apart by its title alone, so changing a title makes it a new idea.
  const known = new Set(
    suggestions(world)
      .all((row) => row.job === job)
      .map(subjectOf),
  );
  for (const idea of IDEAS[job](world)) if (!known.has(subjectOf(idea))) propose(world, brandId, job, idea);
}
