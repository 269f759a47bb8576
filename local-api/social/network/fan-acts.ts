/*
 * Carries out what a fan does on a network and tells the rest of the program. Comments, messages,
 * mentions and follows first change their own rows, and the first three also ask for work or an
 * answer. Then they go through happened, as an opened link does at once, which stamps the fan,
 * logs the activity, moves the counters and calls the listeners. Because of that order a listener
 * finds the act's rows already in place.
 */
import { addNote } from "../../messaging/support/threads.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import type { AccountRow } from "./accounts.ts";
import { activities, mentions, type ActivityRow, type MentionRow } from "./activity.ts";
import { comments, newComment, type CommentRow } from "./comments.ts";
import { accountOf, openConversation, threadOf, type ConversationRow } from "./conversations.ts";
import type { FanRow } from "./fans.ts";
import type { PostRow } from "./posts.ts";
import { bump } from "./revisions.ts";
import { sentimentOf } from "./sentiment.ts";
import { askForAnswer, askForWork } from "./work-items.ts";

/** Something that a fan has just done on a network, with what came of it. */
export interface FanAct {
  type: "comment" | "message" | "story_reply" | "mention" | "story_mention" | "follow" | "link";
  account: AccountRow;
  fan: FanRow;
  text: string;
  comment?: CommentRow;
  conversation?: ConversationRow;
  mention?: MentionRow;
}

const listeners = table<{ id: string; hear: (act: FanAct) => void }>();

/** Is told of everything that fans do from now on, such as to answer by itself. */
export const listenToFans = (world: World, hear: (act: FanAct) => void): void => void listeners(world).create({ hear });

type Entry = Pick<ActivityRow, "type"> & Partial<Pick<ActivityRow, "subject_id" | "post_id">>;

/**
 * Without an entry, as for a follow, nothing is logged and the "activity" counter stays put;
 * "fans" moves either way, since last_active_at has changed. Listeners run one after another
 * before this returns, so an error thrown by one keeps the rest from hearing, with the rows
 * already written.
 */
function happened(world: World, act: FanAct, entry?: Entry): FanAct {
  const { account, fan, text } = act;
  const { brandId } = account;
  const at = toApiTime(world.now());
  fan.last_active_at = at;
  const parties = { account_id: Number(account.id), social_user_id: Number(fan.id) };
  // The entry is spread after the two nulls, so it replaces them where it names a subject or a
  // post.
  if (entry)
    activities(world).create({ subject_id: null, post_id: null, ...entry, brandId, ...parties, text, occurred_at: at });
  bump(world, brandId, "fans", ...(entry ? (["activity"] as const) : []));
  for (const { hear } of listeners(world).all()) hear(act);
  return act;
}

const partiesOf = (account: AccountRow, fan: FanRow) => ({
  brandId: account.brandId,
  account_id: Number(account.id),
  social_user_id: Number(fan.id),
});

export function commentOn(world: World, post: PostRow, fan: FanRow, text: string): FanAct {
  const account = accountOf(world, post);
  // The lists that are made up when first asked for must not hold what happens now twice.
  activities(world);
  const own = { ...partiesOf(account, fan), post_id: Number(post.id), text };
  const comment = comments(world).create(newComment(own, world.now()));
  const subject_id = Number(comment.id);
  // The work item takes the post's event, which mentions don't have, and points back to the
  // comment by subject_id.
  askForWork(world, { ...partiesOf(account, fan), kind: "comment", title: text, subject_id, event_id: post.event_id });
  const act = { type: "comment" as const, account, fan, text, comment };
  return happened(world, act, { type: "comment", subject_id, post_id: own.post_id });
}

export function writeTo(
  world: World,
  account: AccountRow,
  fan: FanRow,
  text: string,
  toStory = false,
): FanAct | undefined {
  // Such an account's messages stay on the network.
  if (!account.inbox_settings.bridge_enabled) return undefined;
  // Filled before the conversation changes, for the same reason as in commentOn.
  activities(world);
  const conversation = openConversation(world, account, fan, text);
  const thread = threadOf(world, conversation);
  addNote(
    thread,
    { author_role: "visitor", author_label: thread.contact_name ?? fan.username, content: text },
    world.now(),
  );
  // A resolved thread becomes "reopened" and a reopened one stays so, however often the fan
  // writes; from any other status it goes to "open".
  thread.status = thread.status === "resolved" || thread.status === "reopened" ? "reopened" : "open";
  conversation.hasReaction = false;
  askForAnswer(world, conversation, text);
  bump(world, account.brandId, "inbox");
  // The act tells listeners whether it answers a story, while the activity is logged as "message"
  // in both cases.
  const type = toStory ? ("story_reply" as const) : ("message" as const);
  const subject_id = Number(conversation.id);
  return happened(world, { type, account, fan, text, conversation }, { type: "message", subject_id });
}

export function mentionIn(
  world: World,
  kind: MentionRow["kind"],
  account: AccountRow,
  fan: FanRow,
  text: string,
): FanAct {
  activities(world);
  const mentioned_at = toApiTime(world.now());
  const own = { ...partiesOf(account, fan), kind, text, sentiment: sentimentOf(text), mentioned_at, reply: null };
  const mention = mentions(world).create(own);
  const subject_id = Number(mention.id);
  askForWork(world, { ...partiesOf(account, fan), kind: "mention", title: text, subject_id, subject_type: kind });
  return happened(world, { type: kind, account, fan, text, mention }, { type: kind, subject_id });
}

export function follow(world: World, account: AccountRow, fan: FanRow): FanAct {
  // Counts a fan once: a second follow leaves followers_count alone. A null, where it isn't known
  // whether the fan follows, counts as not following.
  if (!fan.follows_account) account.followers_count += 1;
  fan.follows_account = true;
  return happened(world, { type: "follow", account, fan, text: "" });
}

/** The fan opens a link that the account has shown or sent. */
export const openLink = (world: World, account: AccountRow, fan: FanRow, post_id: number | null): FanAct =>
  happened(world, { type: "link", account, fan, text: "" }, { type: "referral", post_id });
