/*
 * Works out, from the world as it stands, what the assistant could propose: posts, replies,
 * comments to hide, a campaign and an automatic reply flow. IDEAS maps a job's name to a function
 * that returns Idea objects and leaves storing or carrying them out to its caller. An Idea joins a
 * kind to the payload of that kind, so code that has checked the kind also knows the payload's
 * shape. Answers to fans come from a short list of question patterns, and answerTo is exported so
 * that an answer can be worked out again later, when the event may have changed.
 */
import { HOUR } from "../../clock.ts";
import { toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { ACCOUNTS } from "../network/accounts.ts";
import { comments, type CommentRow } from "../network/comments.ts";
import { conversations, threadOf } from "../network/conversations.ts";
import { picture, posts } from "../network/posts.ts";

/**
 * The keys are the kinds of proposal, and each value is what carrying out that kind needs. Kind
 * and Proposal are derived from it, so a new key widens both.
 */
interface Payloads {
  post: {
    caption: string;
    account_ids: number[];
    media: { url: string; kind: string }[];
    /**
     * Null, or a time that has passed by the moment of approval, means that the post isn't held
     * back for later.
     */
    scheduled_at: string | null;
    publishing_intent: string;
    event_id: number;
    /** The event update that asked for it. */
    event_update_id?: number;
  };
  /**
   * The ideas below set either comment_id or thread_id, and that choice decides whether the answer
   * goes under a comment or into a conversation.
   */
  reply: { channel: string; text: string; original_excerpt: string; comment_id?: number; thread_id?: number };
  hide_comment: { comment_id: number; excerpt: string; signals: string[] };
  campaign: { name: string; event_id: number; account_id: number; message: string; audience_summary: string };
  flow: {
    name: string;
    account_id: number;
    trigger_type: string;
    trigger_config: { words: string[] };
    action_type: string;
    action_config: { event_id: number; message_template: string };
  };
}
type Kind = keyof Payloads;
/**
 * Makes one member per kind and joins them into a union. A plain object with kind and payload side
 * by side would allow a "post" with the payload of a "reply".
 */
export type Proposal = { [Of in Kind]: { kind: Of; payload: Payloads[Of] } }[Kind];

export type Idea = Proposal & {
  title: string;
  reason: string;
  confidence: "low" | "medium" | "high";
  account_id: number;
  event_id?: number | null;
  signals?: { needs_media: boolean };
};

/**
 * Payloads and account_id hold numbers, so the ids are converted once here.
 */
const [INSTAGRAM, FACEBOOK] = [Number(ACCOUNTS.instagram), Number(ACCOUNTS.facebook)];

/**
 * The position of a row matters, as event_posts takes confidence, accounts and picture from it.
 * hoursAhead counts from the start of the world, and null leaves the post without a time.
 */
const POSTS: [title: string, caption: string, eventId: number, hoursAhead: number | null, hasPicture: boolean][] = [
  ["Remind fans of the opening night", "The lights go on soon. A few tickets are left.", 101, 28, true],
  ["Show how the lanterns are hung", "How do you hang two hundred lanterns? With a lot of coffee.", 101, 52, false],
  ["Say when the doors open", "Doors open at six, the choir starts at half past seven.", 101, null, true],
  ["Ask who opens for The Velvet Foxes", "The Velvet Foxes don't come alone. Who opens the evening?", 102, 75, true],
];

/**
 * The first pattern that matches wins. An answer may be undefined, as when a comment has no event
 * to take the time from, and then no reply is proposed. From a start that ends in "T19:30:00", the
 * slice takes "19:30".
 */
const ANSWERS: [question: RegExp, answer: (event?: EventRow) => string | undefined][] = [
  [/doors open/i, (event) => event?.startDate && `It starts at ${event.startDate.slice(11, 16)}. See you there!`],
  [/step-free/i, () => "Yes, the entrance on Quay Street is step-free all the way to the stage."],
  [/dogs/i, () => "Assistance dogs are always welcome. Other dogs have to stay at home, sorry."],
];
/**
 * Goes from the comment to its post and on to the post's event. A post without an event has null
 * there, which is turned into undefined before the lookup.
 */
const eventUnder = (world: World, { post_id }: CommentRow) =>
  world.events.find(posts(world).find(post_id)?.event_id ?? undefined);
/** What the event's details answer now. */
export const answerTo = (world: World, comment: CommentRow) =>
  ANSWERS.find(([question]) => question.test(comment.text))?.[1](eventUnder(world, comment));

/** What each of the assistant's jobs would propose, with the world as it is. */
export const IDEAS = {
  // Row 0 gets high confidence, both accounts and picture 60; row 1 gets medium confidence,
  // Instagram alone and no media, so needs_media is true. Moving a row changes all of this for it.
  event_posts: (world: World): Idea[] =>
    POSTS.map(([title, caption, event_id, hours, hasPicture], place) => ({
      kind: "post",
      title,
      reason: "Tickets are left, and nothing is planned for these days.",
      confidence: place % 2 ? "medium" : "high",
      account_id: INSTAGRAM,
      event_id,
      signals: { needs_media: !hasPicture },
      payload: {
        caption,
        account_ids: place % 2 ? [INSTAGRAM] : [INSTAGRAM, FACEBOOK],
        media: hasPicture ? [{ url: picture(world, 60 + place).url, kind: "image" }] : [],
        scheduled_at: hours === null ? null : toApiTime(Number(world.startedAt) + hours * HOUR),
        publishing_intent: "general",
        event_id,
      },
    })),
  // Takes comments without a reply that aren't hidden and that have an answer, then open
  // conversations. The slices keep the last ones in table order: of six such comments, the first
  // two are left out.
  fan_replies: (world: World): Idea[] => [
    ...comments(world)
      .all((comment) => !comment.replies.length && !comment.is_hidden && !!answerTo(world, comment))
      .slice(-4)
      .map((comment): Idea => {
        const { id, text: original_excerpt, account_id } = comment;
        // The filter above has let through only comments with an answer, which is why the
        // assertion holds.
        const text = answerTo(world, comment)!;
        const answer = { channel: "comment", text, original_excerpt, comment_id: Number(id) };
        // Without an event, Number(undefined) gives NaN, and the fallback turns that into null.
        const event_id = Number(eventUnder(world, comment)?.id) || null;
        const why = { title: "Answer a question under a post", reason: "The event's details have the answer." };
        return { kind: "reply", ...why, confidence: "high", account_id, event_id, payload: answer };
      }),
    ...conversations(world)
      .all((conversation) => threadOf(world, conversation).status === "open")
      .slice(-2)
      .map((conversation): Idea => {
        const { account_id, id } = conversation;
        // Quotes the visitor's latest note, even when somebody else has written after it. Without
        // such a note the excerpt stays empty.
        const asked = threadOf(world, conversation).notes.findLast((note) => note.author_role === "visitor");
        const text = "Thank you for your message. We're looking into it and get back to you today.";
        const answer = { channel: "message", text, original_excerpt: asked?.content ?? "", thread_id: Number(id) };
        const why = { title: "Answer a message", reason: "The fan has been waiting for an answer." };
        return { kind: "reply", ...why, confidence: "medium", account_id, payload: answer };
      }),
  ],
  // The pattern needs a number after the word: "Earn 500 a day" matches, "earn money" doesn't.
  // Comments that are hidden or have a reply are passed over.
  comment_safety: (world: World): Idea[] =>
    comments(world)
      .all(({ text, replies, is_hidden }) => /earn \d+/i.test(text) && !is_hidden && !replies.length)
      .slice(-3)
      .map(({ id, text, account_id }) => ({
        kind: "hide_comment",
        title: "Hide a comment that looks like a scam",
        reason: "It promises money and asks fans to write to a stranger.",
        confidence: "high",
        account_id,
        payload: { comment_id: Number(id), excerpt: text, signals: ["Promises money", "Asks for a message"] },
      })),
  // Doesn't look at the world, so it returns the same idea on each call. The words in braces are
  // still unfilled in the message at this point.
  fan_messages: (): Idea[] => [
    {
      kind: "campaign",
      title: "Tell fans who wrote to you about The Velvet Foxes",
      reason: "They can still get your messages, and tickets are left.",
      confidence: "medium",
      account_id: INSTAGRAM,
      event_id: 102,
      payload: {
        name: "The Velvet Foxes are back",
        event_id: 102,
        account_id: INSTAGRAM,
        message: "Hi {first_name}, The Velvet Foxes are back. Here is your ticket link: {link}",
        audience_summary: "Fans who wrote to you in the last 7 days",
      },
    },
  ],
  auto_replies: (): Idea[] => [
    {
      kind: "flow",
      title: "Send the ticket link to fans who ask for it",
      reason: "Fans write TICKETS under your posts, and nobody answers at night.",
      confidence: "high",
      account_id: INSTAGRAM,
      event_id: 101,
      payload: {
        name: "Ticket link for the opening night",
        account_id: INSTAGRAM,
        trigger_type: "comment_keyword",
        trigger_config: { words: ["tickets", "link"] },
        action_type: "send_ticket_link",
        action_config: { event_id: 101, message_template: "Hi {first_name}, your tickets for {event_name}: {link}" },
      },
    },
  ],
};
export type Job = keyof typeof IDEAS;
/**
 * Keeps the order in which the jobs are written above. Settings, the run route and the first
 * suggestions all go through this list, so a new job reaches them without further changes.
 */
export const JOBS = Object.keys(IDEAS) as Job[];
