/*
 * Lists an event's top posts in a table nested in the report, with their reach, engagement,
 * tickets and revenue. The posts come whole from the report's answer, so there is no loading state
 * and no paging here, just an empty state or the table.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { EmptyState } from "@/kit/status/EmptyState";
import { DataTable } from "@/kit/table/DataTable";
import { MediaPicture } from "../posts/MediaPicture";
import type { TopPost } from "./event-report";
import { PostLink } from "./MediaCard";

/** The event's posts that reached the most people. */
export function TopPostsTable({ posts }: { posts: TopPost[] }) {
  const { t } = useTranslation("socialEventReport", { keyPrefix: "topPosts" });
  const format = useFormat();
  const column = useColumn<TopPost>();
  // Shared by the figure columns to switch sorting off, so the rows keep the order the report gave
  // them. Columns that need more options spread it and add their own.
  const own = { sortable: false };
  // Has to stay below the hooks above: React needs them called in the same order on each render,
  // also when the list goes from empty to filled.
  if (!posts.length) return <EmptyState iconName="image" description={t("empty")} />;
  return (
    <div className="social-event-report__top-posts">
      <DataTable
        isNestedTable
        minWidth={1000}
        aria-label={t("title")}
        data={posts}
        getRowId={({ itemId }) => itemId}
        columns={[
          {
            key: "post",
            title: t("post"),
            width: "minmax(240px, 1fr)",
            // The platform is free text in the record, but there are texts for two. Whatever isn't
            // "facebook" takes the Instagram one, so no translation key is made from an unknown
            // value.
            render: ({ thumbnailUrl, caption, platform, publishedAt }) => (
              <span className="tw:flex tw:min-w-0 tw:items-center tw:gap-3">
                <MediaPicture from={[thumbnailUrl]} className="tw:size-12 tw:shrink-0" />
                <span className="tw:min-w-0">
                  <span className="tw:line-clamp-2">{caption || t("noCaption")}</span>
                  <span className="tw:text-sm tw:font-normal tw:text-ink-soft">
                    {t(`platform.${platform === "facebook" ? "facebook" : "instagram"}`, {
                      date: format.day(publishedAt),
                    })}
                  </span>
                </span>
              </span>
            ),
          },
          column.count("reach", t("reach"), { ...own, isMobileSummary: true }),
          column.count("impressions", t("views"), own),
          column.count("engagement", t("engagement"), own),
          column.count("tickets", t("tickets"), { ...own, isMobileSummary: true }),
          column.money("revenue", t("revenue"), {
            ...own,
            // Currency and digits are read from the row itself, so posts sold in different
            // currencies can stand in one table. A row with exponent 2 is written with digits 2,
            // one with exponent 0 with digits 0.
            render: ({ revenue, currency, currencyExponent: digits }) => format.money(revenue, currency, { digits }),
          }),
          {
            key: "permalink",
            sortable: false,
            width: "90px",
            // Without a permalink the cell has no link, so PostLink isn't given an empty address.
            render: ({ permalink }) => permalink && <PostLink address={permalink}>{t("open")}</PostLink>,
          },
        ]}
      />
    </div>
  );
}
