import { Clapperboard, Film, Image, Images, RectangleVertical, Type, type LucideIcon } from "lucide-react";
import type { TFunction } from "i18next";
import { useTranslation } from "react-i18next";
import { readDate } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { labelBefore } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { shortAccountName } from "../accounts/social-accounts";
import { MediaPicture } from "../posts/MediaPicture";
import { PostSalesLine } from "../posts/PostSalesLine";
import type { SocialPublishingAccount } from "./publishing-accounts";
import { contextOf, isLeaving, type SocialPost } from "./social-post";

const KIND_ICONS: Record<string, LucideIcon> = {
  text: Type,
  photo: Image,
  video: Film,
  carousel: Images,
  reel: Clapperboard,
  story: RectangleVertical,
};

function PostThumbnail({ post: { payload, mediaKind } }: { post: SocialPost }) {
  const Icon = KIND_ICONS[mediaKind] ?? Image;
  return (
    <MediaPicture
      from={[payload.coverUrl, payload.media.find(({ type }) => type === "image")?.url]}
      fallback={<Icon aria-hidden size={20} />}
      className="tw:size-12 tw:shrink-0"
    />
  );
}

/** The other accounts of a post that was written for several, among the posts that are shown. */
function groupOf({ post, shown, accounts }: PostCellProps, t: TFunction<"social">) {
  const members = shown.filter(({ composerGroupId }) => composerGroupId === post.composerGroupId);
  const names = members.flatMap(({ id, accountId }) => {
    const account = id !== post.id && accounts.find((each) => each.id === accountId);
    return account ? shortAccountName(account, t) : [];
  });
  return { posted: members.every(({ status }) => status === "published") ? members.length : 0, names };
}

interface PostCellProps {
  post: SocialPost;
  /** The list that the post stands in. */
  shown: readonly SocialPost[];
  accounts: readonly SocialPublishingAccount[];
}

export function PostCell(props: PostCellProps) {
  const { post } = props;
  const { t } = useTranslation("socialPublish");
  const { t: social } = useTranslation("social");
  const { payload, mediaKind, errorMessage } = post;
  const context = contextOf(post, t);
  const group = post.composerGroupId && groupOf(props, social);
  return (
    <span className="tw:flex tw:min-w-0 tw:items-start tw:gap-3">
      <PostThumbnail post={post} />
      <span className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
        <span className="tw:line-clamp-2 tw:font-medium tw:text-ink">{payload.caption || t("queue.noCaption")}</span>
        <span className="tw:flex tw:flex-wrap tw:gap-1">
          <Badge size="small" text={t(`mediaKinds.${mediaKind}`, { defaultValue: mediaKind })} />
          {payload.media.length > 1 && (
            <Badge size="small" text={t("queue.itemsCount", { count: payload.media.length })} />
          )}
          {group && (
            <span
              title={group.names.length ? t("queue.groupTooltip", { accounts: group.names.join(comma()) }) : undefined}
            >
              <Badge
                size="small"
                text={
                  group.posted > 1 ? t("queue.postedToCount", { count: group.posted }) : t("queue.multiAccountPost")
                }
              />
            </span>
          )}
        </span>
        {context && <span className="tw:text-sm tw:text-ink-soft">{context}</span>}
        <PostSalesLine sales={post.sales} />
        {post.status === "failed" && errorMessage && (
          <span className="tw:text-sm tw:text-danger">
            <strong className="tw:font-medium">{labelBefore(t("queue.errorTitle"))}</strong>
            {errorMessage}
          </span>
        )}
      </span>
    </span>
  );
}

export const PostStatus = ({ post }: { post: SocialPost }) => (
  <StatusBadge
    size="small"
    status={post.status}
    texts="socialPublish:statuses"
    exceptions={{ publishing: "pending" }}
  />
);

/** When a post goes out or went out, or why it doesn't. */
export function usePostTime() {
  const { t } = useTranslation("socialPublish", { keyPrefix: "queue" });
  const format = useFormat();
  return (post: SocialPost, canRetry: boolean): string => {
    const { status, eventName, scheduledAt, publishedAt } = post;
    if (status === "paused")
      return eventName ? t("pausedForUpdate", { event: eventName }) : t("pausedForUpdateNoEvent");
    if (publishedAt) return t("publishedAt", { date: format.moment(publishedAt) });
    // A draft keeps the time that was chosen, but doesn't go out then.
    if (!scheduledAt || status === "draft") return isLeaving(post) ? "—" : t("notScheduled");
    const isOverdue = status === "pending_approval" && readDate(scheduledAt, "UTC")! < new Date();
    const isOff = status === "failed" || status === "cancelled" || isOverdue;
    const key = !isOff ? "scheduledFor" : canRetry ? "failedAt" : "failedAtNoAction";
    return t(key, { date: format.moment(scheduledAt) });
  };
}
