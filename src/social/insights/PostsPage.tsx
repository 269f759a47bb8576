/*
 * Shows one social account's posts as a paged table, with a drawer for the post that is open.
 * InsightsFrame settles the account and hands its id to PostResults, which loads the list and
 * passes a clicked row back up through onOpen. Which post is open is held by useOpenRecord, so the
 * table sets it and the drawer reads it from the same place. The drawer stands beside the frame
 * and needs just the brand and the media id, so it doesn't depend on the list having loaded.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { MediaPicture } from "../posts/MediaPicture";
import { PostSalesLine } from "../posts/PostSalesLine";
import { SocialLayout } from "../frame/SocialLayout";
import { HotnessBadge } from "./HotnessBadge";
import { InsightsFrame } from "./InsightsFrame";

import { accountPostResults, readHotness, type PostResult } from "./post-insights";
import { PostDetailDrawer } from "./PostDetailDrawer";

/**
 * The account id is the key of PostResults, so choosing another account mounts it afresh, and no
 * component state is carried over from the account before.
 */
export function PostsPage() {
  const { t } = useTranslation("socialPosts");
  const brandId = useOpenBrand().id;
  const opened = useOpenRecord("media_id");
  // Open records are kept as text, while the drawer takes a number or null. "42" gives 42; a
  // missing id, "0" or "abc" comes out as 0 or NaN, and both turn into null here. With ?? in place
  // of || a NaN would reach the drawer.
  const mediaId = Number(opened.id) || null;
  return (
    <SocialLayout section="posts" title={t("title")} subtitle={t("subtitle")}>
      <InsightsFrame
        brandId={brandId}
        hasPeriods={false}
        noAccounts={{ title: t("noAccounts.title"), description: t("noAccounts.body") }}
      >
        {({ id }) => (
          <PostResults key={id} brandId={brandId} accountId={id} onOpen={(post) => opened.open(String(post.mediaId))} />
        )}
      </InsightsFrame>
      <PostDetailDrawer brandId={brandId} mediaId={mediaId} onClose={opened.close} />
    </SocialLayout>
  );
}

interface PostResultsProps {
  brandId: string;
  accountId: number;
  onOpen: (post: PostResult) => void;
}

function PostResults({ brandId, accountId, onOpen }: PostResultsProps) {
  const { t } = useTranslation("socialPosts");
  // When a refresh fails while earlier data is still there, the alert goes above the list and
  // offers a refetch. Without data the alert stays away, and LoadState, which gets the same query,
  // has the failure title to show.
  const posts = usePagedList(accountPostResults(brandId, accountId));
  // Hotness comes in the meta of the list's own answer, not from a request of its own. Meta may be
  // missing, hence the empty object.
  const hotness = readHotness(posts.meta ?? {});
  const columns = usePostColumns();
  return (
    <>
      {hotness && <HotnessBadge hotness={hotness} />}
      {posts.isError && posts.data && <RefreshFailedAlert onRetry={posts.refetch} />}
      <LoadState
        of={posts}
        failedTitle={t("errors.loadFailedTitle")}
        isEmpty={() => posts.isEmpty}
        empty={<EmptyState iconName="image" title={t("empty.title")} description={t("empty.body")} />}
      >
        {() => (
          <DataTable
            {...posts.table}
            getRowId={({ mediaId }) => mediaId}
            aria-label={t("title")}
            columns={columns}
            onRowClick={onOpen}
          />
        )}
      </LoadState>
    </>
  );
}

function usePostColumns(): DataTableColumn<PostResult>[] {
  const { t } = useTranslation("socialPosts");
  const format = useFormat();
  const column = useColumn<PostResult>();
  // The four count columns say where their value is, since those figures lie under metrics and not
  // on the post itself.
  return [
    {
      key: "post",
      title: t("columns.post"),
      width: "minmax(240px, 3fr)",
      render: ({ thumbnailUrl, mediaUrl, caption, sales }) => (
        <span className="tw:flex tw:min-w-0 tw:items-start tw:gap-3">
          <MediaPicture from={[thumbnailUrl, mediaUrl]} className="tw:size-12 tw:shrink-0" />
          <span className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
            <span className="tw:line-clamp-2 tw:font-medium tw:text-ink">{caption || t("noCaption")}</span>
            <PostSalesLine sales={sales} />
          </span>
        </span>
      ),
    },
    {
      key: "posted",
      title: t("columns.posted"),
      width: "minmax(120px, 1fr)",
      render: ({ postedAt }) => <span title={format.moment(postedAt)}>{format.relative(postedAt)}</span>,
    },
    column.count("reach", t("metrics.reach"), { value: ({ metrics }) => metrics.reach, isMobileSummary: true }),
    column.count("views", t("metrics.views"), { value: ({ metrics }) => metrics.views }),
    column.count("likes", t("metrics.likes"), { value: ({ metrics }) => metrics.likes }),
    column.count("comments", t("metrics.comments"), { value: ({ metrics }) => metrics.comments }),
    column.percent("engagementRate", t("metrics.engagementRate"), { sortable: false }),
  ];
}
