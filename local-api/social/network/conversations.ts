import {
  addNote,
  openThread,
  supportThreads,
  type SupportNote,
  type ThreadRow,
} from "../../messaging/support/threads.ts";
import { SUGGESTED_REPLY_MARKER } from "../../../src/social/suggested-reply.ts";
import { DAY } from "../../clock.ts";
import { table } from "../../table.ts";
import { fromApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts, ACCOUNTS, type AccountRow } from "./accounts.ts";
import { fans, nameOfFan, type FanRow } from "./fans.ts";
import type { CommentRow } from "./comments.ts";
import { bump } from "./revisions.ts";

const CHANNELS = { instagram: "instagram_dm", facebook: "facebook_messenger", tiktok: "other" } as const;

/** What one account and one fan write to each other: the thread with the same id in the support inbox. */
export interface ConversationRow {
  id: string;
  brandId: string;
  account_id: number;
  social_user_id: number;
  /** The brand's heart on the fan's last message. */
  hasReaction?: boolean;
}

export const conversations = table<ConversationRow>((world) =>
  supportThreads(world)
    .all(({ channel }) => channel === "instagram_dm" || channel === "facebook_messenger")
    .map(({ id, brandId, channel }) => {
      const account_id = Number(channel === "instagram_dm" ? ACCOUNTS.instagram : ACCOUNTS.facebook);
      return { id, brandId, account_id, social_user_id: Number(id) };
    }),
);

export const threadOf = (world: World, { id }: ConversationRow): ThreadRow => supportThreads(world).find(id)!;

export const conversationOf = (world: World, account: AccountRow, fan: FanRow): ConversationRow | undefined =>
  conversations(world)
    .all((row) => row.account_id === Number(account.id) && row.social_user_id === Number(fan.id))
    .at(-1);

export function openConversation(world: World, account: AccountRow, fan: FanRow, subject: string): ConversationRow {
  const known = conversationOf(world, account, fan);
  if (known) return known;
  const { brandId, platform } = account;
  const channel = CHANNELS[platform];
  const thread = openThread(world, { brandId, channel, subject: subject.slice(0, 60), contact_name: nameOfFan(fan) });
  const parties = { account_id: Number(account.id), social_user_id: Number(fan.id) };
  return conversations(world).add({ id: thread.id, brandId, ...parties });
}

/** The network passes a brand's messages on for a week after the fan's last one. */
const WINDOW_DAYS = 7;

/** Until when the account may write to the fan; undefined for a fan who never wrote. */
export function windowEndOf(world: World, account: AccountRow, fan: FanRow): number | undefined {
  const conversation = conversationOf(world, account, fan);
  const last = conversation && threadOf(world, conversation).notes.findLast((note) => note.author_role === "visitor");
  return last && fromApiTime(last.created_at) + WINDOW_DAYS * DAY;
}

/** Whether a comment can still be answered by direct message. */
export const isDmWindowOpen = (world: World, { commented_at }: CommentRow): boolean =>
  fromApiTime(commented_at) + WINDOW_DAYS * DAY > Number(world.now());

/** Sends a fan a direct message. The caller checks the window, where the network wants one. */
export function messageFan(world: World, account: AccountRow, fan: FanRow, text: string, author: string): SupportNote {
  const conversation = openConversation(world, account, fan, text);
  const thread = threadOf(world, conversation);
  if (thread.status !== "resolved") thread.status = "pending";
  bump(world, account.brandId, "inbox");
  return addNote(thread, { author_role: "brand_staff", author_label: author, content: text }, world.now());
}

/** Leaves an answer for the brand's people to check and send. */
export function suggestReply(world: World, conversation: ConversationRow, text: string): SupportNote {
  const note = { author_role: "brand_staff", author_label: "Concierge", visibility: "private" } as const;
  bump(world, conversation.brandId, "inbox");
  return addNote(threadOf(world, conversation), { ...note, content: `${SUGGESTED_REPLY_MARKER} ${text}` }, world.now());
}

export const accountOf = (world: World, { account_id }: { account_id: number }) => accounts(world).find(account_id)!;
export const fanOf = (world: World, { social_user_id }: { social_user_id: number }) =>
  fans(world).find(social_user_id)!;
