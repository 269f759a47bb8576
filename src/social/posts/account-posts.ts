import { id, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";

/** A post that is out on a network, as campaigns and auto-replies refer to it. */
const AccountPost = record({
  id,
  /** The network's own id. */
  externalId: text,
  mediaType: text,
  caption: text,
  permalink: text,
  mediaUrl: text,
  thumbnailUrl: text,
  postedAt: moment,
  likeCount: optional(number),
  commentsCount: optional(number),
});
export type AccountPost = Infer<typeof AccountPost>;

/** What an account has published, from the latest on. */
export const accountPostsQuery = (brandId: string, accountId: number) =>
  listQuery({ path: `brand/${brandId}/social/campaigns/media`, params: { account_id: accountId }, of: AccountPost });
