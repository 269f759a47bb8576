/*
 * Searches posts by hashtag and shows them as a grid of pictures or videos with their figures. The
 * hook holds the draft being typed and the search that is applied; the form changes the one, and
 * the results hang on the other. What the last search found is merged with the saved posts, which
 * are read page by page, so that a post in both appears once. The grid stands outside the loading
 * state, so fresh finds are visible while saved posts are still loading or have failed.
 */
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { toSafeAddress } from "@/kit/values/web-address";
import { MediaPicture } from "../posts/MediaPicture";
import { MEDIA_GRID, MediaCard, PostLink } from "./MediaCard";
import { hashtagHistory, type HashtagSearch } from "./performance-records";
import { useEventBuzz, type HashtagMedia } from "./useEventBuzz";

interface EventBuzzProps {
  brandId: string;
  accountId: number;
}

/** What others post about an event, found by its hashtag. */
export function EventBuzz({ brandId, accountId }: EventBuzzProps) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "eventBuzz" });
  const buzz = useEventBuzz(brandId, accountId);
  // Unset until there is a search to show. The results below are keyed by its hashtag and mode, so
  // another search mounts them anew and carries over no state of the former one.
  const { applied } = buzz;
  return (
    <Card title={t("title")} subtitle={t("subtitle")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      <form
        className="tw:flex tw:flex-wrap tw:items-start tw:gap-2"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          buzz.refreshFromInstagram();
        }}
      >
        <FormControl error={buzz.validationError} className="tw:grow tw:basis-56">
          <Input
            aria-label={t("hashtag")}
            placeholder={t("placeholder")}
            value={buzz.draftHashtag}
            onChange={({ target }) => buzz.setDraftHashtag(target.value)}
          />
        </FormControl>
        <SegmentedSwitch
          ariaLabel={t("modeLabel")}
          options={(["recent", "top"] as const).map((value) => ({ value, label: t(`modes.${value}`) }))}
          value={buzz.mode}
          onChange={buzz.setMode}
        />
        <Button type="submit" variant="tertiary" isLoading={buzz.isRefreshing}>
          {t("search")}
        </Button>
        <Button variant="transparent" onClick={buzz.showSaved}>
          {t("showSaved")}
        </Button>
      </form>
      {applied && (
        <FoundPosts
          key={`${applied.hashtag} ${applied.mode}`}
          brandId={brandId}
          accountId={accountId}
          search={applied}
          latest={buzz.latestItems}
        />
      )}
    </Card>
  );
}

interface FoundPostsProps extends EventBuzzProps {
  search: HashtagSearch;
  /** What the last search has found. The saved posts hold it too, once they are read. */
  latest: HashtagMedia[];
}

function FoundPosts({ brandId, accountId, search, latest }: FoundPostsProps) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "eventBuzz" });
  // Reads the saved posts twelve at a time; the button at the end of the list asks for more.
  const saved = useShowMore(hashtagHistory(brandId, accountId, search), {
    prefix: "buzz-",
    pageSize: 12,
    moreFailed: t("historyError"),
  });
  // A Map keeps the place of a key's first entry but the value of its last. Latest [A, B] and
  // saved [B, C] give A, B, C, with B in its saved form: new finds stay in front and a post read
  // twice is one card.
  const all = new Map([...latest, ...(saved.data ?? [])].map((item) => [item.externalId, item]));
  // Emptiness is judged by the merged posts, not by the saved ones, so the empty notice does not
  // appear beneath fresh finds.
  return (
    <>
      <HashtagMediaGrid items={[...all.values()]} />
      <LoadState
        of={saved}
        failedTitle={t("historyError")}
        isEmpty={() => !all.size}
        empty={<EmptyState iconName="image" description={t("empty", { hashtag: search.hashtag })} />}
      >
        {() => <ShowMoreButton of={saved} />}
      </LoadState>
    </>
  );
}

function HashtagMediaGrid({ items }: { items: HashtagMedia[] }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "eventBuzz" });
  const format = useFormat();
  // The note prefers the time of posting. Lacking that it tells when the post was first seen,
  // worded differently so that the two are not confused, and without either it stays out.
  return (
    <ul className={`${MEDIA_GRID} tw:empty:hidden`}>
      {items.map((item) => (
        <MediaCard
          key={item.externalId}
          picture={<HashtagPicture item={item} />}
          caption={item.caption || t("noCaption")}
          note={
            item.postedAt
              ? t("postedAt", { date: format.moment(item.postedAt) })
              : item.firstSeenAt && t("savedAt", { date: format.moment(item.firstSeenAt) })
          }
          figures={[
            [t("likes"), format.compact(item.likeCount)],
            [t("comments"), format.compact(item.commentsCount)],
          ]}
          link={<PostLink address={item.permalink}>{t("viewPost")}</PostLink>}
        />
      ))}
    </ul>
  );
}

function HashtagPicture({ item: { mediaType, mediaUrl, thumbnailUrl } }: { item: HashtagMedia }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "eventBuzz" });
  // Ignores case and matches part of the type, so "VIDEO" and "REELS" both count. A missing type
  // counts as a picture.
  const isVideo = /video|reel/i.test(mediaType ?? "");
  // Stays falsy for a picture, and also for a video whose address does not pass toSafeAddress;
  // both go on to the still picture below.
  const video = isVideo && toSafeAddress(asset(mediaUrl));
  // preload="none" asks the browser not to fetch the videos of a whole grid ahead of time; until
  // one is played, its thumbnail stands in as the poster.
  if (video)
    return (
      // oxlint-disable-next-line jsx-a11y/media-has-caption -- the network serves none
      <video
        controls
        preload="none"
        aria-label={t("videoLabel")}
        src={video}
        poster={toSafeAddress(asset(thumbnailUrl)) ?? undefined}
        className="tw:aspect-square tw:w-full tw:rounded-control tw:bg-sunken"
      />
    );
  // The thumbnail comes first. The media address of a video is left out, since a video file cannot
  // serve as a picture. The false or "" this may give is turned into null.
  return (
    <MediaPicture
      from={[thumbnailUrl, !isVideo && mediaUrl].map((address) => address || null)}
      fallback={t("mediaUnavailable")}
      className="tw:aspect-square"
    />
  );
}
