/*
 * Holds the rows that record a change to an event and what was done about it: the reason, the
 * advice to fans, the posts held back, the drafts and the reply template. One active row for event
 * 101 is made when the table is filled for a world. It is built from the posts table, so that the
 * two agree about which posts are paused.
 */
import { HOUR } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import { posts, type PostStatus } from "./posts.ts";

/** Something about an event has changed, and its fans are being told. */
export interface EventUpdateRow {
  id: string;
  brandId: string;
  event_id: number;
  status: "active" | "resolved";
  reason: string;
  fan_action: string | null;
  options: {
    pause_promotional_posts: boolean;
    draft_update_posts: boolean;
    draft_destination: "assistant" | "review_now";
    load_reply: boolean;
  };
  /** The posts that it holds back, with their states before. */
  paused: { post_id: string; status: PostStatus }[];
  drafts: { status: "queued" | "ready" | "no_accounts"; suggestion_ids: number[] };
  reply_template: { id: number; name: string } | null;
  created_by: number;
  created_at: string;
  resolved_by: number | null;
  resolved_at: string | null;
  lock_version: number;
}

/**
 * The paused list is worked out, not written down: a post of event 101 that has the status
 * "paused" gets an entry with "scheduled" as its state before. If no post matches, the list is
 * empty.
 */
export const eventUpdates = table<EventUpdateRow>((world) => [
  {
    id: "1",
    brandId: "10",
    event_id: 101,
    status: "active",
    reason: "The opening night starts an hour later: doors at eight, choir at nine.",
    fan_action: "Come an hour later. All tickets stay valid.",
    options: {
      pause_promotional_posts: true,
      draft_update_posts: false,
      draft_destination: "assistant",
      load_reply: false,
    },
    paused: posts(world)
      .all((post) => post.status === "paused" && post.event_id === 101)
      .map(({ id }) => ({ post_id: id, status: "scheduled" })),
    drafts: { status: "ready", suggestion_ids: [] },
    reply_template: null,
    created_by: Number(USERS.admin.id),
    created_at: toApiTime(Number(world.startedAt) - 3 * HOUR),
    resolved_by: null,
    resolved_at: null,
    lock_version: 1,
  },
]);
