/*
 * Keeps a table of audiences, each a set of rules over one brand's fans on one platform, and
 * counts who fits them. A row stores the rules and a size, not the members: those are worked out
 * afresh from the comments, orders, friend groups and conversations whenever a count is needed.
 * `build` waits on the world's clock and then writes the count, provided that the row reads
 * "building" by then. Seeded rows that are ready use the same count, without the wait.
 */
import { DAY, HOUR, SECOND } from "../../clock.ts";
import { toMinor } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { friendGroups, tierOf } from "../graph/friend-groups.ts";
import type { Platform } from "../network/accounts.ts";
import { comments } from "../network/comments.ts";
import { conversations } from "../network/conversations.ts";
import { currencyOfFans, fans, ordersOfFan, spentBy, type FanRow } from "../network/fans.ts";
import { posts } from "../network/posts.ts";

/** Who belongs to an audience: all that is named has to hold. */
interface Definition {
  engagement?: {
    min_comments?: number;
    commented_media_external_ids?: string[];
    in_friend_group_id?: number;
    influencer_tier?: string;
    dm_engaged?: true;
  };
  purchase?: { no_purchase?: true; has_purchased_event_id?: number; min_total_spend?: number };
}

interface AudienceRow {
  id: string;
  brandId: string;
  platform: Platform;
  name: string;
  definition: Definition;
  status: "draft" | "building" | "ready" | "failed";
  size: number;
  last_built_at: string | null;
  mailing_list_id: number | null;
  created_by_customer_id: number | null;
  created_at: string;
  updated_at: string;
}

/**
 * Tests the fans one by one against the rules. A rule that is left out lets everybody through, so
 * an empty definition gives all fans of the brand on that platform.
 */
function membersOf(world: World, { brandId, platform, definition }: AudienceRow): FanRow[] {
  const { engagement = {}, purchase = {} } = definition;
  // Stays undefined when the named group doesn't exist. The rule then fails for everybody, instead
  // of being passed over.
  const group = friendGroups(world).find(engagement.in_friend_group_id);
  // An empty list is still a rule: no comment can be under one of its posts, so nobody fits. Only
  // a missing list switches the rule off.
  const under = engagement.commented_media_external_ids;
  return fans(world).all((fan) => {
    const id = Number(fan.id);
    // Hidden comments count neither towards the minimum nor as a comment on a wanted post. With a
    // minimum of 3, a fan with three comments, one of them hidden, has 2 and is left out.
    const own = comments(world).all(({ social_user_id, is_hidden }) => social_user_id === id && !is_hidden);
    const orders = ordersOfFan(world, fan);
    return (
      fan.brandId === brandId &&
      fan.platform === platform &&
      own.length >= (engagement.min_comments ?? 0) &&
      (!under || own.some(({ post_id }) => under.includes(posts(world).find(post_id)?.external_id ?? ""))) &&
      (!engagement.in_friend_group_id || !!group?.fanIds.includes(id)) &&
      (!engagement.influencer_tier || tierOf(fan) === engagement.influencer_tier) &&
      (!engagement.dm_engaged || conversations(world).all(({ social_user_id }) => social_user_id === id).length > 0) &&
      (!purchase.no_purchase || !orders.length) &&
      (!purchase.has_purchased_event_id ||
        orders.some(({ eventId }) => eventId === String(purchase.has_purchased_event_id))) &&
      spentBy(world, fan) >= toMinor(purchase.min_total_spend ?? 0, currencyOfFans(world, fan.brandId))
    );
  });
}

export function build(world: World, { id }: AudienceRow): void {
  world.clock.after(8 * SECOND, () => {
    // The row is read again by its id, because it can be edited or deleted during the eight
    // seconds. An edit of the rules sets it back to draft, and the count is then dropped.
    const row = audiences(world).find(id);
    if (row?.status !== "building") return;
    const at = toApiTime(world.now());
    Object.assign(row, { status: "ready", size: membersOf(world, row).length, last_built_at: at, updated_at: at });
  });
}

const SEEDED: [name: string, status: AudienceRow["status"], definition: Definition][] = [
  ["Regulars in the comments", "ready", { engagement: { min_comments: 3 } }],
  ["Opening night, already going", "ready", { purchase: { has_purchased_event_id: 101 } }],
  ["They write, but don't come", "draft", { engagement: { dm_engaged: true }, purchase: { no_purchase: true } }],
  ["Loud voices", "failed", { engagement: { influencer_tier: "mid" } }],
];

export const audiences = table<AudienceRow>((world) =>
  SEEDED.map(([name, status, definition], place) => {
    // The first row dates from one day before the start, the fourth from four days before.
    const at = Number(world.startedAt) - (place + 1) * DAY;
    const row: AudienceRow = {
      id: String(place + 1),
      brandId: "10",
      platform: "instagram",
      name,
      definition,
      status,
      size: 0,
      last_built_at: status === "ready" ? toApiTime(at + HOUR) : null,
      mailing_list_id: place === 1 ? 1 : null,
      created_by_customer_id: 1,
      created_at: toApiTime(at),
      updated_at: toApiTime(at),
    };
    // The count needs a finished row to read the rules from, so the size is filled in afterwards.
    return { ...row, size: status === "ready" ? membersOf(world, row).length : 0 };
  }),
);
