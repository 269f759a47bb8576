/*
 * Fetches the first few entries of the brand's activity feed and lists them in a card that links
 * to the full activity page. The feed supplies both the cache key and the page fetcher, so this
 * card and the feed it is taken from ask for their rows in the same way. `LoadState` decides
 * between the loading, failed, empty and filled views, and each row then resolves its own name,
 * type and time. A live hook is registered for the same activity.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { camelCase } from "@/kit/values/camel-case";
import { activityFeed, type ActivityItem } from "../activity/activity-feed";
import { fanName } from "../fans/fan-name";
import { useSocialLive } from "../frame/SocialLiveProvider";

/**
 * Used as the page size of the request, so no more rows than these are asked for and nothing is
 * cut off afterwards.
 */
const SHOWN = 6;

export function RecentActivity({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialOverview", { keyPrefix: "recent" });
  const { key, fetchPage } = activityFeed(brandId);
  // The key extends the feed's own key, so invalidating the feed by its prefix reaches this short
  // list too. The added "latest" keeps it apart from other entries under that prefix.
  const latest = useQuery({
    queryKey: [...key, "latest"],
    // Just the rows are cached, a plain array without the page's other fields. The signal lets the
    // request be cancelled when the query is.
    queryFn: async ({ signal }) => (await fetchPage({ page: 1, pageSize: SHOWN }, signal)).rows,
  });
  useSocialLive("activity", `brand/${brandId}/social/activity`);
  return (
    <Card
      title={t("title")}
      rightAction={
        <Button as={Link} to={`/brand/${brandId}/social/activity`} variant="tertiary" size="sm">
          {t("all")}
        </Button>
      }
    >
      <LoadState of={latest} empty={<EmptyState description={t("empty")} />}>
        {(items) => (
          <ul className="tw:divide-y tw:divide-line">
            {items.map((item) => (
              <RecentItem key={item.id} item={item} />
            ))}
          </ul>
        )}
      </LoadState>
    </Card>
  );
}

/**
 * The fan can be missing, in which case the translated unknown name stands in and the avatar gets
 * no picture. The avatar is hidden from screen readers because the name follows as text.
 */
function RecentItem({ item }: { item: ActivityItem }) {
  const { t } = useTranslation("socialActivity");
  const format = useFormat();
  // `type` is turned into camel case to form the translation key under `types`, so a new type
  // needs a text there. Without `text` the row is just its heading line.
  const { fan, type, text, occurredAt } = item;
  const name = fanName(fan, t("unknownFan"));
  return (
    <li className="tw:flex tw:items-start tw:gap-3 tw:py-3">
      <InlineAvatar name={name} imageUrl={fan?.profilePictureUrl} size={32} ariaHidden />
      <div className="tw:min-w-0 tw:grow">
        <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
          <span className="tw:font-medium">{name}</span>
          <Badge size="small" text={t(`types.${camelCase(type)}`)} />
          <span className="tw:text-sm tw:text-ink-soft">{format.relative(occurredAt)}</span>
        </p>
        {text && <p className="tw:line-clamp-2 tw:text-ink-soft tw:wrap-anywhere">{text}</p>}
      </div>
    </li>
  );
}
