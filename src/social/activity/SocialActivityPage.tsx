/*
 * Shows what fans did on a brand's accounts, either as a filtered list that grows on demand or as
 * the single item that the address names. The page reads the address and picks one of the two
 * views, and both draw their items through the same `entries` function. The list keeps its own
 * filters and paging, while live updates are followed by the page and so run in either view.
 */
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert, RefreshingSection } from "@/kit/status/RefreshingSection";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { activityFeed, type ActivityItem } from "./activity-feed";
import { FocusedItem, readPositiveIdParam, readTextParam } from "../frame/focused-item";
import { LiveUpdatesBar } from "../frame/LiveUpdatesBar";
import { useSocialAccounts } from "../accounts/social-accounts";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import { SocialLayout } from "../frame/SocialLayout";
import { useSocialLive } from "../frame/SocialLiveProvider";
import { ActivityEntry } from "./ActivityEntry";

/** The address's word for each choice, and its text. */
const TYPES = {
  "": "all",
  comment: "comments",
  message: "messages",
  mention: "mentions",
  story_mention: "storyMentions",
};

export function SocialActivityPage() {
  const { t } = useTranslation("socialActivity");
  const brandId = useOpenBrand().id;
  const live = useSocialLive("activity", `brand/${brandId}/social/activity`);
  // An empty list stands in until the accounts arrive. Entries are drawn meanwhile, but comments
  // offer no answers until their account is known.
  const { data: accounts = [] } = useSocialAccounts(brandId);
  const [address] = useSearchParams();
  // A single item needs both its id and its type, since ids alone could belong to a comment or a
  // mention alike. With only one of them in the address, the page shows the whole list.
  const subject_id = readPositiveIdParam(address, "subject_id");
  const subject_type = readTextParam(address, "subject_type");
  // Optional: without it the spread below adds no filter, and the item is sought across all
  // accounts.
  const account_id = readPositiveIdParam(address, "account_id");
  // Takes a list even for the focused item, which is passed as a list of one, so that it looks and
  // answers just as it does in the feed.
  const entries = (items: ActivityItem[]) => (
    <Card>
      <ul className="tw:divide-y tw:divide-line">
        {items.map((item) => (
          <ActivityEntry key={item.id} brandId={brandId} item={item} accounts={accounts} />
        ))}
      </ul>
    </Card>
  );
  // The filters narrow what is asked for, and `isNamed` then picks the item itself. It accepts the
  // address's type as either the item's `type` or its `subjectType`, so a link may use either
  // word.
  return (
    <SocialLayout
      section="activity"
      title={t("title")}
      subtitle={t("subtitle")}
      actions={<LiveUpdatesBar {...live.bar} />}
    >
      {subject_id && subject_type ? (
        <FocusedItem
          source={activityFeed(brandId)}
          filters={{ subject_id, subject_type, ...(account_id && { account_id }) }}
          isNamed={(item) => item.subjectId === subject_id && [item.type, item.subjectType].includes(subject_type)}
        >
          {(item) => entries([item])}
        </FocusedItem>
      ) : (
        <ActivityFeed brandId={brandId}>{entries}</ActivityFeed>
      )}
    </SocialLayout>
  );
}

interface ActivityFeedProps {
  brandId: string;
  /**
   * Draws the loaded items; the feed adds the filters, the loading and empty states and the button
   * for more around them.
   */
  children: (items: ActivityItem[]) => React.ReactNode;
}

/**
 * A component of its own, so that the list's query and filters exist only while no single item is
 * focused.
 */
function ActivityFeed({ brandId, children }: ActivityFeedProps) {
  const { t } = useTranslation("socialActivity");
  const { data: accounts = [] } = useSocialAccounts(brandId);
  // Filters are kept as text, with the empty one meaning no narrowing. The account selector works
  // with numbers, so account 3 is "3" here and 3 there, and no choice is null for the selector.
  // `TYPES` has tabs for four kinds only; reactions, postbacks and referrals appear under "all".
  const feed = useShowMore(activityFeed(brandId), { filters: { types: "", account_id: "" }, pageSize: 25 });
  // The list stays on screen when a refresh fails: with data at hand the failure shows as an alert
  // above it.
  const { filters, setFilters } = feed;
  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <TabsGroup
          aria-label={t("filters.typeLabel")}
          tabs={Object.entries(TYPES).map(([value, name]) => ({ value, label: t(`filters.${name}`) }))}
          selectedValue={filters.types}
          onChange={(types) => setFilters({ types })}
        />
        {accounts.length > 1 && (
          <SocialAccountSelector
            className="tw:w-full tw:sm:w-64"
            accounts={accounts}
            allowAll
            value={Number(filters.account_id) || null}
            onChange={(id) => setFilters({ account_id: id ? String(id) : "" })}
          />
        )}
      </div>
      {feed.isError && feed.data && <RefreshFailedAlert message={t("errors.refreshFailed")} onRetry={feed.refetch} />}
      <LoadState
        of={feed}
        failedTitle={t("errors.loadFailedTitle")}
        empty={
          <EmptyState
            iconName="messaging"
            title={t("empty.title")}
            description={t(feed.isNarrowed ? "empty.filteredBody" : "empty.body")}
          />
        }
      >
        {(items) => <RefreshingSection isRefreshing={feed.table.isLoading}>{children(items)}</RefreshingSection>}
      </LoadState>
      <ShowMoreButton of={feed} />
    </>
  );
}
