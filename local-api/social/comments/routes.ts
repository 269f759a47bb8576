/*
 * Serves the comments that fans left on a brand's posts, and the answers to comments and mentions.
 * Both replies to a comment and the one to a mention go through `answerTo`, which gives the
 * cleaned text, the time and the author. Each action checks that the account is still connected
 * before it settles a work item, so a refused request leaves that item open. Actions return just
 * the fields that change. The bulk route works outside the resource and writes those fields to the
 * rows itself.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { AddRoutes } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { paged } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource, type Asked } from "../../resource.ts";
import { userFor } from "../../rights.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { activities, mentions } from "../network/activity.ts";
import { comments, type CommentRow } from "../network/comments.ts";
import { accountOf, fanOf, isDmWindowOpen, messageFan } from "../network/conversations.ts";
import { showFan } from "../network/fans.ts";
import { posts } from "../network/posts.ts";
import { bump } from "../network/revisions.ts";
import { settleWork } from "../network/work-items.ts";

const PATH = "brand/:brandId/social/comments";

/** Nothing changes on a network that the account isn't connected to any more. */
function refuseDisconnected(world: World, row: { account_id: number }): void {
  if (accountOf(world, row).status !== "active") throw new Refusal(422, "Reconnect this account first");
}

/** What is about to be sent to a network, on an account that still can. */
function answerTo(row: { account_id: number }, { world, user, sent }: Asked) {
  // A text that isn't a string counts as empty, and so does one of spaces alone. This is checked
  // before the connection, so an empty answer on a disconnected account is refused for its text.
  const text = typeof sent.text === "string" ? sent.text.trim() : "";
  if (!text) throw new Refusal(422, "Write an answer first");
  refuseDisconnected(world, row);
  return { text, at: toApiTime(world.now()), author: nameOf(user) };
}

const addComments: AddRoutes = (api) => {
  const { app, world } = api;

  const { addAction } = addResource(api, {
    path: PATH,
    table: comments,
    may: "brand.social.comments",
    only: ["list", "remove"],
    filters: ["account_id", "sentiment"],
    search: (row) => [row.text, fanOf(world, row).username, fanOf(world, row).name],
    // Hidden comments stay out unless include_hidden is exactly "1". The ids are compared as text,
    // as both the row and the query hold them that way. Reversing puts the rows stored last at the
    // top.
    arrange: (rows, { query }) =>
      rows
        .filter(({ is_hidden }) => query.include_hidden === "1" || !is_hidden)
        .filter(({ id }) => !query.comment_id || id === query.comment_id)
        .toReversed(),
    perPage: 25,
    list: paged.cursor,
    show(row, { user }) {
      // The list gets the number of replies instead of their text, and the post's preview instead
      // of its id.
      const { brandId: _brandId, post_id, replies, ...shown } = row;
      const fan = fanOf(world, row);
      // The post may be gone while its comment remains, in which case no preview is sent.
      const post = posts(world).find(post_id);
      return {
        ...shown,
        username: fan.username,
        user: showFan(world, fan, user),
        reply_count: replies.length,
        is_dm_window_open: isDmWindowOpen(world, row),
        media: post && {
          caption_excerpt: post.payload.caption.slice(0, 120),
          thumbnail_url: post.payload.media[0]?.url,
          permalink: `${world.origin}/_outside/social/${post.account_id}`,
        },
      };
    },
    onRemove({ id, account_id }, { user }) {
      // Stands first because it throws: a refused removal must leave the work item and the
      // activity entries untouched.
      refuseDisconnected(world, { account_id });
      settleWork(world, "comment", id, user.id);
      for (const entry of activities(world).all(
        ({ type, subject_id }) => type === "comment" && subject_id === Number(id),
      ))
        activities(world).remove(entry.id);
    },
    // A write that leaves no row behind has only `before` to tell the brand.
    onWritten: ({ before, after }) => bump(world, (after ?? before)!.brandId, "activity"),
  });

  addAction("reply", (row, asked) => {
    const answer = answerTo(row, asked);
    settleWork(world, "comment", row.id, asked.user.id);
    // Builds a new list, so the replies already on the row aren't changed in place.
    return { replies: [...row.replies, answer] };
  });
  addAction("private-reply", (row, asked) => {
    const { text, at, author } = answerTo(row, asked);
    // All refusals come before `messageFan`, since a message that has gone out can't be taken back
    // by a later check. The field tested here is the one this action returns at its end, which
    // limits a comment to one direct message.
    if (row.private_reply_sent_at) throw new Refusal(422, "This comment already has its one direct message");
    if (!isDmWindowOpen(world, row)) throw new Refusal(422, "It's too late to message this fan about the comment");
    // Counts the trimmed text: 1,000 characters pass and 1,001 don't.
    if (text.length > 1000) throw new Refusal(422, "A direct message has up to 1,000 characters");
    const note = messageFan(world, accountOf(world, row), fanOf(world, row), text, author);
    settleWork(world, "comment", row.id, asked.user.id);
    return { private_reply_sent_at: at, private_reply_dm_id: note.id };
  });
  // Asks for no more than the user, so that the bulk route can call it without a whole `Asked`.
  const hide = (row: CommentRow, { user }: Pick<Asked, "user">) => {
    refuseDisconnected(world, row);
    settleWork(world, "comment", row.id, user.id);
    return { is_hidden: true };
  };
  addAction("hide", hide);
  addAction("unhide", (row) => {
    // Showing a comment again needs a connected account too, but work items are left as they are.
    refuseDisconnected(world, row);
    return { is_hidden: false };
  });

  app.post(`/api/${PATH}/bulk-hide`, async (c) => {
    const brandId = c.req.param("brandId");
    const user = userFor(c, "brand.social.comments", brandId);
    const sent = await readAttributes<{ comment_ids?: number[] }>(c);
    const carryOut = () => {
      // Each comment gets its own result, so one that fails doesn't stop the others.
      const results = (sent.comment_ids ?? []).map((comment_id) => {
        const row = comments(world).find(comment_id);
        // An unknown id and a comment of another brand get the same message, so the answer doesn't
        // reveal that the other one exists.
        if (row?.brandId !== brandId)
          return { comment_id, status: "failed", message: "The fan has deleted this comment" };
        // `hide` would throw here and break off the batch after earlier rows had already changed.
        if (accountOf(world, row).status !== "active")
          return { comment_id, status: "failed", message: "Reconnect this account first" };
        Object.assign(row, hide(row, { user }));
        return { comment_id, status: "hidden" };
      });
      // One bump covers the whole batch, and it happens even if nothing was hidden.
      bump(world, brandId, "activity");
      // With three ids, one of them unknown, `hidden_count` is 2 and `results` still has three
      // entries.
      return { data: { hidden_count: results.filter(({ status }) => status === "hidden").length, results } };
    };
    return c.json(oncePerRequestKey(c, world, carryOut, sent));
  });
};

const addMentionReplies: AddRoutes = (api) => {
  const path = "brand/:brandId/social/mentions";
  const { addAction } = addResource(api, { path, table: mentions, may: "brand.social.activity", only: [] });
  addAction("reply", (row, asked) => {
    const reply = answerTo(row, asked);
    settleWork(api.world, "mention", row.id, asked.user.id);
    // A mention holds a single reply, whereas the replies to a comment are a growing list.
    return { reply };
  });
};

export const commentsRoutes: AddRoutes[] = [addComments, addMentionReplies];
