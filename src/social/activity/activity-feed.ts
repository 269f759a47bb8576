import { flag, id, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";

const ACTIVITY_TYPES = ["comment", "message", "mention", "story_mention", "reaction", "postback", "referral"] as const;

/** One thing that a fan did on one of the brand's accounts. */
export const ActivityItem = record({
  id,
  type: oneOf(...ACTIVITY_TYPES),
  accountId: number,
  /** The comment, mention or conversation that an answer answers; null where there is nothing to answer. */
  subjectId: optional(number),
  subjectType: text,
  text,
  occurredAt: text,
  fan: optional(
    record({
      socialUserId: number,
      username: text,
      name: text,
      profilePictureUrl: text,
      followerCount: optional(number),
      isVerified: flag,
      isNew: flag,
      isCustomer: flag,
    }),
  ),
  post: optional(record({ type: text, captionExcerpt: text, thumbnailUrl: text, permalink: text })),
});
export type ActivityItem = Infer<typeof ActivityItem>;

/** From the latest to the oldest. Its filters are `account_id`, `types` (several between commas), `subject_id` and `subject_type`. */
export const activityFeed = (brandId: string) =>
  pagedQuery({ path: `brand/${brandId}/social/activity`, of: ActivityItem, paging: "cursor" });
