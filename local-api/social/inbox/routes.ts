/*
 * Serves the inbox in which a brand's team reads and answers its fans. Each route first obtains
 * the brand under the "brand.social.inbox" right; the routes with a thread id do so through
 * conversationFor, which also refuses a conversation of another brand. Notes and replies pass
 * their work as a callback to oncePerRequestKey, while a reaction is written straight onto the
 * conversation row. Replying, reacting and asking for the window state all use windowOf, so they
 * agree on whether a fan can still be messaged. Presence is the one table kept here, and it's read
 * and written by a single route.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type AddRoutes } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { addNote } from "../../messaging/support/threads.ts";
import { nameOf } from "../../names.ts";
import { pageOf, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { canLink, commentItems, identityOf, orderItems } from "../fans/story.ts";
import { accounts } from "../network/accounts.ts";
import {
  accountOf,
  conversationOf,
  conversations,
  fanOf,
  messageFan,
  threadOf,
  windowEndOf,
  type ConversationRow,
} from "../network/conversations.ts";
import { fans, seesCustomers, showFan } from "../network/fans.ts";
import { settleWork } from "../network/work-items.ts";

const BASE = "/api/brand/:brandId/social/inbox";
const MAX_MESSAGE = 1000;
const MAX_NOTE = 5000;

/** Who has which conversation open, by user. */
const presence = table<{ id: string; brandId: string; thread_id: number; typing: boolean; at: number }>();

/**
 * Notes and audit are taken out, so neither the list nor a single thread carries them. The ids
 * leave as numbers, and account_id is written after the spread so that the conversation's own
 * value wins.
 */
function show(world: World, conversation: ConversationRow) {
  const { notes: _notes, audit: _audit, brandId, id, ...thread } = threadOf(world, conversation);
  const recipient_external_id = fanOf(world, conversation).external_id;
  return {
    id: Number(id),
    brand_id: Number(brandId),
    ...thread,
    account_id: conversation.account_id,
    recipient_external_id,
  };
}

/**
 * Without an end the window counts as ending at 0, which makes it closed. A window that ends
 * exactly now is closed too, since the end must lie after now.
 */
function windowOf(world: World, conversation: ConversationRow) {
  const end = windowEndOf(world, accountOf(world, conversation), fanOf(world, conversation)) ?? 0;
  return { is_open: end > Number(world.now()), closes_at: toApiTime(end), has_reaction: !!conversation.hasReaction };
}

export const inboxRoutes: AddRoutes[] = [
  ({ app, world }) => {
    // A missing conversation gives undefined, which differs from the brand's id, so an unknown
    // thread and one of another brand get the same 404.
    function conversationFor(c: Context): ConversationRow {
      const brand = brandFor(c, "brand.social.inbox");
      const conversation = conversations(world).find(c.req.param("threadId"));
      if (conversation?.brandId !== brand.id) throw new Refusal(404, "This conversation doesn't exist");
      return conversation;
    }

    app.get(`${BASE}/threads`, (c) => {
      const [brand, query] = [brandFor(c, "brand.social.inbox"), c.req.query()];
      // No status lets everything through, "active" means all but resolved, and any other value
      // must match exactly.
      const fits = (status: string) =>
        !query.status || (query.status === "active" ? status !== "resolved" : status === query.status);
      // Notes are searched only if their audience is "both"; words in other notes don't turn up a
      // thread. The sort compares last_activity_at as text, latest first, and has to come before
      // the paging.
      const found = searchIn(
        conversations(world).all((one) => one.brandId === brand.id && fits(threadOf(world, one).status)),
        query,
        (one) => [
          fanOf(world, one).username,
          threadOf(world, one).contact_name,
          ...threadOf(world, one).notes.flatMap(({ audience, content }) => (audience === "both" ? content : [])),
        ],
      )
        .map((one) => show(world, one))
        .toSorted((a, b) => b.last_activity_at.localeCompare(a.last_activity_at));
      // With 51 threads found and 25 to a page, total_pages is 3; with none it is 0.
      const { rows, total, page, perPage } = pageOf(found, query, 25);
      const paging = { total, current_page: page, per_page: perPage, total_pages: Math.ceil(total / perPage) };
      return c.json({ data: { threads: rows, ...paging } });
    });

    app.get(`${BASE}/threads/:threadId`, (c) => c.json({ data: show(world, conversationFor(c)) }));

    app.post(`${BASE}/threads/:threadId/notes`, async (c) => {
      const conversation = conversationFor(c);
      // A missing content becomes empty text, and trimming comes before the checks, so a note of
      // mere spaces is refused as "Required". The length is measured after trimming too: 5000
      // characters pass, 5001 don't.
      const content = String((await readAttributes<{ content?: string }>(c)).content ?? "").trim();
      refuseFields({ content: !content ? "Required" : content.length > MAX_NOTE && `At most ${MAX_NOTE} characters` });
      const note = { author_role: "brand_staff", visibility: "private", content } as const;
      const author_label = nameOf(userOf(c, world));
      // The note is written inside the callback, so that oncePerRequestKey has control of it.
      // Calling addNote before that would write the note whatever the key says.
      const add = () => ({ data: addNote(threadOf(world, conversation), { ...note, author_label }, world.now()) });
      return c.json(oncePerRequestKey(c, world, add), 201);
    });

    app.post(`${BASE}/threads/:threadId/reply`, async (c) => {
      const conversation = conversationFor(c);
      const text = String((await readAttributes<{ text?: string }>(c)).text ?? "").trim();
      refuseFields({ text: !text ? "Required" : text.length > MAX_MESSAGE && `At most ${MAX_MESSAGE} characters` });
      // The order matters: a closed window is refused first, then an inactive account answers
      // "failed", and only after both is anything sent. Neither early way out reaches messageFan
      // or settleWork, so the work item stays as it was.
      const send = () => {
        const [account, fan, user] = [accountOf(world, conversation), fanOf(world, conversation), userOf(c, world)];
        // Worked out before the message goes out, so the answer shows the window as it stood when
        // the reply was let through.
        const window_state = windowOf(world, conversation);
        if (!window_state.is_open) throw new Refusal(422, "It's too late to message this fan");
        // The request was fine, but the network doesn't take what this account sends.
        if (account.status !== "active") return { data: { dm: { status: "failed" }, window_state } };
        const note = messageFan(world, account, fan, text, nameOf(user));
        settleWork(world, "dm", conversation.id, user.id);
        return { data: { dm: { id: note.id, status: "sent", message_text: text }, window_state } };
      };
      return c.json(oncePerRequestKey(c, world, send));
    });

    app.post(`${BASE}/threads/:threadId/react`, async (c) => {
      const conversation = conversationFor(c);
      // A body without remove sets the reaction, and remove: true clears it. windowOf below reads
      // the flag from this same row, so the answer already shows the change.
      conversation.hasReaction = !(await readAttributes<{ remove?: boolean }>(c)).remove;
      return c.json({ data: { window_state: windowOf(world, conversation) } });
    });

    app.get(`${BASE}/window-state`, (c) => {
      const brand = brandFor(c, "brand.social.inbox");
      const account = accounts(world).find(c.req.query("account_id"));
      const [fan] = fans(world).all(({ external_id }) => external_id === c.req.query("recipient"));
      // An account of another brand, an unknown fan and a pair without a conversation all end in
      // the same 404.
      const conversation = account?.brandId === brand.id && fan && conversationOf(world, account, fan);
      if (!conversation) throw new Refusal(404, "This fan hasn't written to the account");
      return c.json({ data: windowOf(world, conversation) });
    });

    app.get(`${BASE}/threads/:threadId/fan-context`, (c) => {
      const fan = fanOf(world, conversationFor(c));
      const user = userOf(c, world);
      // This one flag governs the identity, the orders and the actions offered. Without it the
      // orders are empty and availability.orders is false, which lets a client tell "may not see"
      // from "has none".
      const mayKnow = seesCustomers(world, user, fan.brandId);
      // Sorts a copy, latest first, and keeps three. Four items give three and has_more true;
      // exactly three give has_more false.
      const newest = <Item extends { occurred_at: string }>(items: Item[]) => ({
        items: items.toSorted((a, b) => b.occurred_at.localeCompare(a.occurred_at)).slice(0, 3),
        has_more: items.length > 3,
      });
      return c.json({
        data: {
          fan: { ...showFan(world, fan, user), social_user_id: Number(fan.id) },
          identity: identityOf(world, fan, mayKnow),
          availability: { orders: mayKnow, comments: true },
          orders: newest(mayKnow ? orderItems(world, fan) : []),
          comments: newest(commentItems(world, fan)),
          available_actions: canLink(fan, mayKnow),
        },
      });
    });

    app.post(`${BASE}/presence`, async (c) => {
      const [brand, user] = [brandFor(c, "brand.social.inbox"), userOf(c, world)];
      const { thread_id, typing = false } = await readAttributes<{ thread_id?: number; typing?: boolean }>(c);
      const now = Number(world.now());
      // The user's id is the row's id. A missing thread_id is stored as 0, so others see such a
      // user under the key 0.
      presence(world).add({ id: user.id, brandId: brand.id, thread_id: thread_id ?? 0, typing, at: now });
      // Users are not signed out here: a row simply stops counting once it is 30 seconds old, so a
      // client has to keep posting to stay visible. The asking user is left out.
      const others = presence(world).all(
        ({ id, brandId, at }) => brandId === brand.id && id !== user.id && now - at < 30 * SECOND,
      );
      const threads = groupBy(others, (one) => one.thread_id);
      const showViewer = (one: (typeof others)[number]) => {
        const viewer = world.users.find(one.id)!;
        return { display_name: nameOf(viewer), is_support_team: !!viewer.ksStaff, typing: one.typing };
      };
      // Thread ids become the keys of an object, and a thread that nobody else has open has no
      // key.
      return c.json({
        data: { threads: Object.fromEntries([...threads].map(([id, viewers]) => [id, viewers.map(showViewer)])) },
      });
    });
  },
];
