/*
 * Shows an account's current stories as a grid of cards with picture, figures and link. The parent
 * loads them; the answer holds both the list and the time it was fetched, so the card takes its
 * subtitle from one part and LoadState gets the other.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import type { MediaKind } from "../media-kinds";
import { MediaPicture } from "../posts/MediaPicture";
import { MEDIA_GRID, MediaCard, PostLink } from "./MediaCard";
import type { Stories } from "./performance-records";

/**
 * The undefined in the type makes callers reckon with other media types. VIDEO falls back to the
 * name for a video; a type that isn't listed falls back to the plain word for a story.
 */
const KINDS: Record<string, MediaKind | undefined> = { IMAGE: "photo", VIDEO: "video" };

export function StoriesSection({ stories }: { stories: Loadable<Stories> }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "stories" });
  const { t: kindName } = useTranslation("socialPublish", { keyPrefix: "mediaKinds" });
  const format = useFormat();
  // Is undefined until the answer is there, and the general subtitle stands in. LoadState below
  // gets the query's state with the inner list as its data, so what it judges and hands on is the
  // array of stories and not the object around it.
  const fetchedAt = stories.data?.fetchedAt;
  return (
    <Card title={t("title")} subtitle={fetchedAt ? t("asOf", { time: format.moment(fetchedAt) }) : t("subtitle")}>
      <LoadState
        of={{ ...stories, data: stories.data?.stories }}
        empty={<EmptyState iconName="image" description={t("empty")} />}
      >
        {(current) => (
          <ul className={MEDIA_GRID}>
            {current.map(({ externalId, thumbnailUrl, mediaUrl, mediaType, permalink, metrics }) => (
              <MediaCard
                key={externalId}
                picture={
                  <MediaPicture
                    from={[thumbnailUrl, mediaUrl]}
                    fallback={KINDS[mediaType] ? kindName(KINDS[mediaType]) : t("story")}
                    className="tw:aspect-9/16"
                  />
                }
                figures={[
                  [t("reach"), format.compact(metrics.reach)],
                  [t("replies"), format.compact(metrics.replies)],
                  [t("views"), format.compact(metrics.views)],
                ]}
                link={<PostLink address={permalink}>{t("viewStory")}</PostLink>}
              />
            ))}
          </ul>
        )}
      </LoadState>
    </Card>
  );
}
