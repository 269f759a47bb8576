/*
 * Brings what fans did on the networks into one timeline, made from comments, mentions and the
 * messages in support threads. Each source is first brought to a common shape with a type, a
 * subject and a time, then all are sorted and numbered together. Mentions have no other source and
 * are seeded here, while the other two come from their own tables.
 */
import { HOUR } from "../../clock.ts";
import { supportThreads } from "../../messaging/support/threads.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { comments } from "./comments.ts";
import { conversations } from "./conversations.ts";
import { FAN_NUMBERS } from "./fans.ts";
import { ACCOUNTS } from "./accounts.ts";
import { sentimentOf, type Sentiment } from "./sentiment.ts";

/** A fan names the account in a post or a story of their own. */
export interface MentionRow {
  id: string;
  brandId: string;
  account_id: number;
  social_user_id: number;
  kind: "mention" | "story_mention";
  text: string;
  sentiment: Sentiment;
  mentioned_at: string;
  reply: { text: string; at: string; author: string } | null;
}

const MENTIONS = [
  "First time at @lanternhall and not the last",
  "@lanternhall your queue is still not moving, nobody answers",
  "Us, every winter, at @lanternhall",
  "Anybody selling two tickets for @lanternhall on Friday?",
];

/**
 * Even places go to Instagram and odd ones to Facebook, with every fourth a story mention, at
 * places 2 and 6. They reach from 2 hours back at place 0 to 65 hours at place 7.
 */
export const mentions = table<MentionRow>((world) =>
  Array.from({ length: 8 }, (_, place) => {
    const text = MENTIONS[place % MENTIONS.length]!;
    // The fan is picked by place from the numbers with remainder 6 or 7 by nine. Place 7 takes the
    // eighth number of its list, so FAN_NUMBERS has to hold at least that many, or the id would be
    // undefined.
    return {
      id: String(place + 1),
      brandId: "10",
      account_id: Number(place % 2 ? ACCOUNTS.facebook : ACCOUNTS.instagram),
      social_user_id: FAN_NUMBERS.filter((number) => number % 9 === (place % 2 ? 7 : 6))[place]!,
      kind: place % 4 === 2 ? ("story_mention" as const) : ("mention" as const),
      text,
      sentiment: sentimentOf(text),
      mentioned_at: toApiTime(Number(world.startedAt) - (place * 9 + 2) * HOUR),
      reply: null,
    };
  }),
);

/**
 * The table below makes rows of the first four types only.
 */
const ACTIVITY_TYPES = ["comment", "message", "mention", "story_mention", "reaction", "postback", "referral"] as const;

/** One thing that a fan did. */
export interface ActivityRow {
  id: string;
  brandId: string;
  type: (typeof ACTIVITY_TYPES)[number];
  account_id: number;
  social_user_id: number;
  /** The comment, the mention or the conversation. */
  subject_id: number | null;
  /**
   * Set for comments only; mentions and messages have null.
   */
  post_id: number | null;
  text: string | null;
  occurred_at: string;
}

/** From the oldest to the latest. */
export const activities = table<ActivityRow>((world: World) => {
  // The id moves to subject, because the activity gets an id of its own at the end.
  const ofComments = comments(world)
    .all()
    .map(({ id, text, commented_at, ...row }) => ({
      ...row,
      type: "comment" as const,
      text,
      subject: id,
      at: commented_at,
    }));
  const ofMentions = mentions(world)
    .all()
    .map(({ id, text, kind, mentioned_at, ...row }) => ({ ...row, type: kind, text, subject: id, at: mentioned_at }));
  // A conversation has the same id as its support thread, which is why the lookup can count on a
  // result. Only the visitor's notes are taken, as the brand's answers aren't something the fan
  // did. All messages of one conversation share its id as their subject.
  const ofMessages = conversations(world)
    .all()
    .flatMap((row) =>
      supportThreads(world)
        .find(row.id)!
        .notes.filter(({ author_role }) => author_role === "visitor")
        .map(({ content, created_at }) => ({
          ...row,
          type: "message" as const,
          text: content,
          subject: row.id,
          at: created_at,
        })),
    );
  // Ids are given after sorting, so id 1 is the oldest activity across all sources.
  return [...ofComments, ...ofMentions, ...ofMessages]
    .toSorted((a, b) => a.at.localeCompare(b.at))
    .map(({ brandId, type, account_id, social_user_id, subject, text, at, ...row }, place) => ({
      id: String(place + 1),
      brandId,
      type,
      account_id,
      social_user_id,
      subject_id: Number(subject),
      post_id: "post_id" in row ? row.post_id : null,
      text,
      occurred_at: at,
    }));
});
