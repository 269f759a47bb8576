/*
 * Ties the server calls for a site's media to the cached library, which is loaded page by page.
 * Uploads and deletions change which rows exist, so they name a path to refresh. A changed
 * description leaves the rows where they are, so the saved record is swapped into the loaded pages
 * without fetching them again.
 */
import type { InfiniteData } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import type { RecordChange } from "../saving/site-writes";
import { useSiteWrite } from "../saving/useSiteWrite";
import { mediaPath, mediaQuery } from "../sites/site-queries";
import type { SiteMedia } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** The writes of a site's media library. */
export function useMediaMutations(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  const { t: common } = useTranslation();
  const shared = { brandId, siteId, kind: "media" };
  const refreshes = { path: mediaPath(brandId, siteId) };

  const uploadMedia = useSiteWrite({
    ...shared,
    write: (file: File, attempt) => WebsiteBuilderService.uploadMedia(brandId, siteId, file, {}, attempt),
    refreshes,
    success: t("toasts.uploaded"),
    failure: t("errors.uploadFailed"),
  });
  const updateMedia = useSiteWrite({
    ...shared,
    write: ({ id, changes }: RecordChange, attempt) =>
      WebsiteBuilderService.updateMedia(brandId, siteId, id, changes, attempt),
    // The server's record is used and not the changes that were sent, so values set by the server
    // show too.
    onSuccess: (saved) => replaceInPages(brandId, siteId, saved),
    success: t("toasts.saved"),
    failure: t("errors.saveFailed"),
  });
  const deleteMedia = useSiteWrite({
    ...shared,
    write: ({ id }: SiteMedia, attempt) => WebsiteBuilderService.deleteMedia(brandId, siteId, id, attempt),
    confirm: ({ fileName }) => ({
      title: t("deleteTitle"),
      message: t("deleteBody", { name: fileName }),
      confirmLabel: common("delete"),
      tone: "danger",
    }),
    refreshes,
    success: t("toasts.deleted"),
    failure: t("errors.deleteFailed"),
  });
  return { uploadMedia, updateMedia, deleteMedia };
}

/** In all pages of the library that are loaded. */
function replaceInPages(brandId: string, siteId: string, saved: SiteMedia): void {
  const { key } = mediaQuery(brandId, siteId);
  // The key matches every cached query that begins with it, so variants of the library with a
  // longer key are updated as well.
  queryClient.setQueriesData<InfiniteData<{ rows: SiteMedia[] }>>({ queryKey: key }, (data) => {
    const pages = data?.pages.map((page) => ({
      ...page,
      rows: page.rows.map((each) => (each.id === saved.id ? saved : each)),
    }));
    // For a query without data, pages is undefined, and returning undefined makes TanStack Query
    // leave it alone. Spreading the data keeps its pageParams.
    return pages && { ...data!, pages };
  });
}
