/*
 * Shows the posts it is given as a grid of cards, each with a picture, caption, three figures and
 * a link. Loading and choosing the posts is up to the parent; their order is kept as it comes.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import { MediaPicture } from "../posts/MediaPicture";
import { MEDIA_GRID, MediaCard, PostLink } from "./MediaCard";
import type { PostResult } from "./post-insights";

/**
 * The first figure is the reach, or the views where reach is null or missing: a null reach with
 * 120 views shows 120. A reach of 0 stays 0, because ?? passes over null and undefined but not
 * zero.
 */
export function TopPostsSection({ posts }: { posts: Loadable<PostResult[]> }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "topPosts" });
  const format = useFormat();
  return (
    <Card title={t("title")}>
      <LoadState of={posts} empty={<EmptyState iconName="image" description={t("empty")} />}>
        {(best) => (
          <ul className={MEDIA_GRID}>
            {best.map(({ mediaId, thumbnailUrl, mediaUrl, caption, permalink, metrics }) => (
              <MediaCard
                key={mediaId}
                picture={<MediaPicture from={[thumbnailUrl, mediaUrl]} className="tw:aspect-square" />}
                caption={caption}
                figures={[
                  [t("reach"), format.compact(metrics.reach ?? metrics.views)],
                  [t("likes"), format.compact(metrics.likes)],
                  [t("comments"), format.compact(metrics.comments)],
                ]}
                link={<PostLink address={permalink}>{t("viewPost")}</PostLink>}
              />
            ))}
          </ul>
        )}
      </LoadState>
    </Card>
  );
}
