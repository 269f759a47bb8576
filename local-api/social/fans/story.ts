/*
 * Builds the story of one fan: what they wrote, received, bought and attended, newest first, with
 * who they are and what needs attention now. A mapper for each source turns its rows into items
 * that share `kind`, an id with the kind in front, and `occurred_at`, so that the route can merge,
 * sort and page them together. Two rights, for messages and for orders, are worked out once in the
 * route. They decide which sources are read, and also what is said of identity, availability and
 * possible actions.
 */
import { Refusal } from "../../answers.ts";
import type { AddRoutes } from "../../api.ts";
import { userOf } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { startOf } from "../../orders/order-forms.ts";
import { pageOf } from "../../paging.ts";
import { brandFor, may } from "../../rights.ts";
import { grossOf, isAwaitingPayment, isLive, itemsOf, revenueOf, ticketCountOf } from "../../sales/figures.ts";
import type { Order } from "../../sales/records.ts";
import { sum } from "../../rows.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { campaigns } from "../campaigns/campaigns.ts";
import { mentions } from "../network/activity.ts";
import { comments } from "../network/comments.ts";
import { accountOf, conversations, threadOf, windowEndOf } from "../network/conversations.ts";
import { customerOfFan, fans, ordersOfFan, seesCustomers, showFan, type FanRow } from "../network/fans.ts";
import { posts } from "../network/posts.ts";

const excerptOf = (text: string) => text.slice(0, 300);

/**
 * Hidden comments are part of the story as well. Being hidden outweighs being answered: a hidden
 * comment with two replies has the state "hidden". Fan ids are text on the fan's row but numbers
 * on the comments, hence the conversion.
 */
export function commentItems(world: World, fan: FanRow) {
  return comments(world)
    .all(({ social_user_id }) => social_user_id === Number(fan.id))
    .map((comment) => {
      const { id, account_id, is_hidden, replies, sentiment, text, post_id } = comment;
      // A comment whose post can't be found stays in the story without a preview.
      const post = posts(world).find(post_id)?.payload;
      return {
        kind: "comment",
        id: `comment:${id}`,
        occurred_at: comment.commented_at,
        direction: "inbound",
        state: is_hidden ? "hidden" : replies.length ? "answered" : "open",
        sentiment,
        excerpt: excerptOf(text),
        post: post && { thumbnail_url: post.media[0]?.url, caption_excerpt: post.caption.slice(0, 120) },
        destination: { section: "comments", filters: { account_id, comment_id: Number(id) } },
      };
    });
}

function eventOf(world: World, order: Order) {
  const event = world.events.find(order.eventId)!;
  const ticket = order.tickets.find(isLive);
  // The first live ticket decides the start, since `startOf` works on a ticket. Without such a
  // ticket or a start for it, the event's own date is used, and an empty text if that is missing
  // too.
  const start = (ticket && startOf(world, event, ticket)) || event.startDate || "";
  return { name: event.displayName, starts_at: start, venue_name: event.venue?.displayName };
}

const stateOf = (order: Order) => {
  // One live item is enough: an order with two of three tickets refunded still counts as paid, or
  // as pending while payment is awaited. Only an order with nothing live left is cancelled or
  // refunded.
  if (itemsOf(order).some(isLive)) return isAwaitingPayment(order) ? "pending" : "paid";
  return order.status === "Cancelled" ? "cancelled" : "refunded";
};

/**
 * `whatMattersNow` picks the next event from these same items, so it depends on `state`,
 * `event.starts_at` and `destination` as they are written here. The amounts are sent as text, the
 * ids in the filters as numbers.
 */
export const orderItems = (world: World, fan: FanRow) =>
  ordersOfFan(world, fan).map((order) => ({
    kind: "order",
    id: `order:${order.id}`,
    occurred_at: toApiTime(order.placedAt),
    identity_basis: "linked_customer",
    state: stateOf(order),
    // The purchase stands here, with what has come of it since.
    state_basis: stateOf(order) === "paid" ? null : "current",
    event: eventOf(world, order),
    ticket_count: ticketCountOf(order),
    money: {
      net_minor: String(revenueOf(order)),
      gross_minor: String(sum(itemsOf(order), grossOf)),
      currency: order.currency,
    },
    destination: { section: "order", filters: { event_id: Number(order.eventId), order_id: Number(order.id) } },
  }));

/**
 * Gives one item for each ticket that was checked in, so an order of four tickets with three
 * scanned gives three. The fan is the "holder" if the ticket's address is the same as the billing
 * address, and otherwise just the "buyer" of somebody else's ticket.
 */
const checkInItems = (world: World, fan: FanRow) =>
  ordersOfFan(world, fan).flatMap((order) =>
    order.tickets.flatMap(({ id, checkIn, holder }) =>
      checkIn
        ? {
            kind: "check_in",
            id: `check_in:${id}`,
            occurred_at: toApiTime(checkIn.at),
            identity_basis: "linked_customer",
            relationship: holder.email === order.billing.email ? "holder" : "buyer",
            event: eventOf(world, order),
          }
        : [],
    ),
  );

const conversationsOf = (world: World, fan: FanRow) =>
  conversations(world).all(({ social_user_id }) => social_user_id === Number(fan.id));

/**
 * Only public notes are told, so what the team writes among itself stays out. A note by the
 * visitor is inbound and any other is outbound.
 */
const messageItems = (world: World, fan: FanRow) =>
  conversationsOf(world, fan).flatMap((conversation) =>
    threadOf(world, conversation)
      .notes.filter(({ visibility }) => visibility === "public")
      .map((note) => {
        // A note belongs to a campaign if one of the campaign's recipients has both this fan and
        // this note. It then changes its kind and its id, and leads to the campaign instead of the
        // inbox.
        const [campaign] = campaigns(world).all(({ recipients }) =>
          recipients.some(({ fanId, noteId }) => fanId === fan.id && noteId === note.id),
        );
        const kind = campaign ? "campaign" : "message";
        return {
          kind,
          id: `${kind}:${note.id}`,
          occurred_at: note.created_at,
          direction: note.author_role === "visitor" ? "inbound" : "outbound",
          excerpt: excerptOf(note.content),
          destination: campaign
            ? { section: "campaigns", filters: { campaign_id: Number(campaign.id) } }
            : { section: "inbox", filters: { thread_id: Number(conversation.id) } },
        };
      }),
  );

const mentionItems = (world: World, fan: FanRow) =>
  mentions(world)
    .all(({ social_user_id }) => social_user_id === Number(fan.id))
    .map(({ id, mentioned_at, text, sentiment }) => ({
      kind: "mention",
      id: `mention:${id}`,
      occurred_at: mentioned_at,
      direction: "inbound",
      sentiment,
      excerpt: excerptOf(text),
    }));

/** A role without the brand's customers learns nothing of who the fan is. */
export function identityOf(world: World, fan: FanRow, seesCustomers: boolean) {
  // Within this function `seesCustomers` is the parameter, a ready yes or no, and not the imported
  // function of that name.
  const customer = customerOfFan(world, fan);
  if (!seesCustomers) return { state: "not_permitted" };
  return customer
    ? { state: "linked", customer_id: Number(customer.id), display_name: nameOf(customer) }
    : { state: "unlinked" };
}

/**
 * Gives one thing at most, in a fixed order: a fan waiting for an answer that can still be sent,
 * then the soonest paid event ahead, then nothing. Of several waiting conversations the first one
 * found is taken, not the one whose time runs out first.
 */
function whatMattersNow(world: World, fan: FanRow, sees: { messages: boolean; orders: boolean }) {
  for (const conversation of sees.messages ? conversationsOf(world, fan) : []) {
    // An internal note after the fan's message is passed over, so the fan still counts as waiting.
    const last = threadOf(world, conversation).notes.findLast(({ visibility }) => visibility === "public");
    // No window becomes 0, which lies in the past and makes the next line skip the conversation.
    const end = windowEndOf(world, accountOf(world, conversation), fan) ?? 0;
    if (last?.author_role !== "visitor" || end <= Number(world.now())) continue;
    const destination = { section: "inbox", filters: { thread_id: Number(conversation.id) } };
    return { kind: "reply_window", occurred_at: last.created_at, reply_until: toApiTime(end), destination };
  }
  // Orders that await payment, are cancelled or are refunded don't count, nor do events that have
  // begun.
  const [next] = (sees.orders ? orderItems(world, fan) : [])
    .filter(({ state, event }) => state === "paid" && fromApiTime(event.starts_at) > Number(world.now()))
    .toSorted((a, b) => a.event.starts_at.localeCompare(b.event.starts_at));
  if (!next) return { kind: "none" };
  return { kind: "upcoming_event", occurred_at: next.occurred_at, event: next.event, destination: next.destination };
}

/**
 * Offered only while the fan has no customer. The story passes in the right to see customers as
 * `mayLink`.
 */
export const canLink = (fan: FanRow, mayLink: boolean) =>
  mayLink && fan.customer_id === null ? ["link_social_fan_to_customer"] : [];

export const addFanStory: AddRoutes = ({ app, world }) => {
  app.get("/api/brand/:brandId/social/users/:id/story", (c) => {
    const { id: brandId } = brandFor(c, "brand.social");
    const user = userOf(c, world);
    const fan = fans(world).find(c.req.param("id"));
    // Covers both an unknown fan and one of another brand.
    if (fan?.brandId !== brandId) throw new Refusal(404, "This fan is gone");
    const orders = seesCustomers(world, user, brandId);
    const messages = may(world, user, "brand.social.inbox", brandId);
    // The times are compared as text, which gives the right order only while every source writes
    // `occurred_at` in the same form. A new source has to convert its dates with `toApiTime` as
    // orders and check-ins do.
    const items = [
      ...commentItems(world, fan),
      ...mentionItems(world, fan),
      ...(messages ? messageItems(world, fan) : []),
      ...(orders ? [...orderItems(world, fan), ...checkInItems(world, fan)] : []),
    ].toSorted((a, b) => b.occurred_at.localeCompare(a.occurred_at));
    const page = pageOf(items, c.req.query(), 20);
    // Lets the reader tell a fan without orders from a role that may not see them, as the story
    // has no order items in either case.
    const readable = (isReadable: boolean) => (isReadable ? "available" : "not_permitted");
    return c.json({
      data: {
        schema_version: 1,
        generated_at: toApiTime(world.now()),
        fan: { ...showFan(world, fan, user), social_user_id: Number(fan.id) },
        identity: identityOf(world, fan, orders),
        availability: {
          comments: "available",
          mentions: "available",
          messages: readable(messages),
          orders: readable(orders),
          check_ins: readable(orders),
        },
        what_matters_now: whatMattersNow(world, fan, { messages, orders }),
        story: { items: page.rows, next_cursor: page.nextCursor, has_more: page.hasMore },
        available_actions: canLink(fan, orders),
      },
    });
  });
};
