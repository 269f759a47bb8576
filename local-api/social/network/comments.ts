/*
 * Seeds the comments under every published post and offers newComment for making one with the
 * usual defaults. Writers, likes and delays are drawn by chance, while the texts go round a fixed
 * list. The finished comments of all posts are sorted by time before they are numbered, so a
 * higher id in the seed never means an earlier comment.
 */
import { HOUR, MINUTE } from "../../clock.ts";
import { chanceOf } from "../../sales/chance.ts";
import { table } from "../../table.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { FAN_NUMBERS, fans, networkOfFan } from "./fans.ts";
import { posts } from "./posts.ts";
import { sentimentOf, type Sentiment } from "./sentiment.ts";

export interface CommentRow {
  id: string;
  brandId: string;
  account_id: number;
  post_id: number;
  social_user_id: number;
  text: string;
  commented_at: string;
  sentiment: Sentiment;
  like_count: number;
  is_hidden: boolean;
  private_reply_sent_at: string | null;
  private_reply_dm_id: number | null;
  /**
   * The brand's public answers; an empty list means that the comment still waits for one.
   */
  replies: { text: string; at: string; author: string }[];
}

const TEXTS = [
  "Can't wait, we have our tickets!",
  "What time do the doors open?",
  "Still no answer to my message. Is anybody there?",
  "Love this place ❤",
  "Too expensive for a family of four, what a shame.",
  "Is there a step-free way in?",
  "Best night of last year 🔥",
  "TICKETS",
  "Earn 500 a day from home, write to me",
  "Great choir, but it was so cold last time.",
  "Are dogs allowed?",
  "Who is the support act?",
];

/**
 * The mood is rated from the text at this point, so code that changes the text later keeps the old
 * rating unless it rates again.
 */
export const newComment = (
  values: Pick<CommentRow, "brandId" | "account_id" | "post_id" | "social_user_id" | "text">,
  at: Date | number,
): Omit<CommentRow, "id"> => ({
  commented_at: toApiTime(at),
  sentiment: sentimentOf(values.text),
  like_count: 0,
  is_hidden: false,
  private_reply_sent_at: null,
  private_reply_dm_id: null,
  replies: [],
  ...values,
});

export const comments = table<CommentRow>((world: World) =>
  posts(world)
    .all(({ status }) => status === "published")
    .flatMap((post, place) => {
      const chance = chanceOf(place * 53 + 7);
      // Only fans on the post's own network can write under it.
      const writers = FAN_NUMBERS.filter((number) => networkOfFan(number) === post.platform);
      // The first twelve published posts get six comments each, later ones three.
      return Array.from({ length: place < 12 ? 6 : 3 }, (_, number): Omit<CommentRow, "id"> => {
        // The delay is drawn anew for each comment, so a later number can come out earlier, which
        // the final sort puts right. The second value keeps comments on recent posts in the past:
        // the third one is at least 21 minutes before the start.
        const at = Math.min(
          fromApiTime(post.published_at!) + (number + 1) * chance.between(20, 500) * MINUTE,
          Number(world.startedAt) - (number + 1) * 7 * MINUTE,
        );
        const { account_id } = post;
        // Each post begins five texts further on than the one before: place 1 and number 2 give
        // index 7, “TICKETS”.
        const text = TEXTS[(place * 5 + number) % TEXTS.length]!;
        const own = {
          brandId: "10",
          account_id,
          post_id: Number(post.id),
          social_user_id: chance.oneOf(writers),
          text,
        };
        // Under the first ten posts only the first comment is answered, so the others there remain
        // open; from the eleventh post on, all are answered.
        const isAnswered = place >= 10 || number === 0;
        const answer = { text: "Thank you, see you there!", at: toApiTime(at + HOUR), author: "Tobias Okafor" };
        return { ...newComment(own, at), like_count: chance.between(0, 14), replies: isAnswered ? [answer] : [] };
      }).map((comment, number, all) => {
        // Now and then a fan calls a friend.
        const friend = number === 2 && fans(world).find(all[0]!.social_user_id);
        // The friend is whoever wrote the post's first comment. The name is added after the
        // rating, so it has no influence on the mood.
        return friend ? { ...comment, text: `${comment.text} @${friend.username}` } : comment;
      });
    })
    .toSorted((a, b) => a.commented_at.localeCompare(b.commented_at))
    .map((comment, place) => ({ id: String(place + 1), ...comment })),
);
