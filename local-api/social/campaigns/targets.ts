// Whom a campaign messages, and whom the network still lets it message.
import { groupBy } from "../../rows.ts";
import type { World } from "../../world.ts";
import { friendGroups, tierOf } from "../graph/friend-groups.ts";
import type { AccountRow } from "../network/accounts.ts";
import { comments, type CommentRow } from "../network/comments.ts";
import { accountOf, conversations, isDmWindowOpen, windowEndOf } from "../network/conversations.ts";
import { fans, ordersOfFan, type FanRow } from "../network/fans.ts";
import type { CampaignRow } from "./campaigns.ts";

/**
 * Each type of campaign reads only its own fields and ignores the rest. `media_id` and `filters`,
 * for example, matter to "bulk_post" alone.
 */
export interface TargetCriteria {
  media_id?: number;
  filters?: { keyword?: string };
  comment_ids?: number[];
  group_ids?: number[];
  tiers?: string[];
  min_comments?: number;
  /**
   * Has three cases: true wants fans with an order, false wants fans without one, and a missing
   * value wants both.
   */
  purchased?: boolean;
  exclude_customers?: boolean;
}

/** The comment that a fan can be answered by direct message. */
export const openCommentOf = (world: World, account: AccountRow, fan: FanRow): CommentRow | undefined =>
  comments(world)
    .all(({ account_id, social_user_id }) => account_id === Number(account.id) && social_user_id === Number(fan.id))
    .findLast((comment) => !comment.private_reply_sent_at && isDmWindowOpen(world, comment));

/**
 * Either the conversation's window is still open, or there's a comment that can be answered
 * privately. A fan without a window counts as one whose window has closed.
 */
export const canWriteTo = (world: World, account: AccountRow, fan: FanRow): boolean =>
  (windowEndOf(world, account, fan) ?? 0) > Number(world.now()) || !!openCommentOf(world, account, fan);

/** Everybody once. */
export function targetsOf(world: World, row: CampaignRow): FanRow[] {
  const { campaign_type, account_id, event_id, target_criteria: wanted } = row;
  // Leaving out hidden comments here means that hiding one can take its author out of a campaign
  // that hasn't started.
  const own = comments(world).all((comment) => comment.account_id === account_id && !comment.is_hidden);
  const written = groupBy(own, ({ social_user_id }) => social_user_id);
  const keyword = wanted.filters?.keyword?.toLowerCase() ?? "";
  const authorsOf = (isWanted: (comment: CommentRow) => boolean) =>
    own.filter(isWanted).map(({ social_user_id }) => social_user_id);
  // Without a second argument it asks about the campaign's own event, or about any event if there
  // is none. To ask about any event regardless, pass null: undefined would bring the default back.
  const hasBought = (fan: FanRow, eventId = event_id) =>
    ordersOfFan(world, fan).some((order) => !eventId || order.eventId === String(eventId));
  // Everybody who has commented or has a conversation with this account. Somebody who did both is
  // in here twice until the end of `targetsOf`.
  const known = [
    ...written.keys(),
    ...conversations(world)
      .all((conversation) => conversation.account_id === account_id)
      .map(({ social_user_id }) => social_user_id),
  ];
  const isGoing = (id: number) => hasBought(fans(world).find(id)!);

  // These are functions so that only the chosen type does its search.
  const found: Record<string, () => number[]> = {
    bulk_post: () =>
      authorsOf(({ post_id, text }) => post_id === wanted.media_id && text.toLowerCase().includes(keyword)),
    bulk_comments: () => authorsOf(({ id }) => !!wanted.comment_ids?.includes(Number(id))),
    friend_group: () => (wanted.group_ids ?? []).flatMap((id) => friendGroups(world).find(id)?.fanIds ?? []),
    influencer_outreach: () => known.filter((id) => wanted.tiers?.includes(tierOf(fans(world).find(id)!) ?? "")),
    // Takes the groups in which at least one fan has bought. With `exclude_customers`, a group of
    // 4, 7 and 9 in which 7 has bought gives 4 and 9.
    fomo: () =>
      friendGroups(world)
        .all(({ fanIds }) => fanIds.some(isGoing))
        .flatMap(({ fanIds }) => fanIds.filter((id) => !wanted.exclude_customers || !isGoing(id))),
    // The one type that checks already here whether a fan can be written to. For the others that
    // shows only at sending, where the fan is marked as skipped.
    smart_segment: () =>
      known.filter((id) => {
        const fan = fans(world).find(id)!;
        return (
          (written.get(id)?.length ?? 0) >= (wanted.min_comments ?? 0) &&
          (wanted.purchased === undefined || hasBought(fan, null) === wanted.purchased) &&
          canWriteTo(world, accountOf(world, row), fan)
        );
      }),
  };
  // The set drops repeats and keeps the first place of each: 4, 7, 4 becomes 4, 7. An unknown type
  // finds nobody, and a launch is then refused.
  return [...new Set(found[campaign_type]?.() ?? [])].map((id) => fans(world).find(id)!);
}
