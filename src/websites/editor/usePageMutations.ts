/*
 * Provides the editor's five writes for a site's pages: create, update, change options, delete and
 * reorder. Each one puts its result into the cached list of the pages query, so readers of that
 * list follow without loading it again; only a changed page_type makes updatePage refresh the
 * whole list. Updates also carry the lock version they build on. The versions that come out of the
 * user's own saves are noted in ownSaves, which updatePage asks again before its next save.
 */
import { useTranslation } from "react-i18next";
import { isObject } from "@/kernel/api/loose-values";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { sentences } from "@/kit/values/sentences";
import { changeCachedList, readRow, withRow } from "../saving/cached-list";
import { useConflictChoice } from "../saving/ConflictChoiceProvider";
import { inLine, type RecordChange } from "../saving/site-writes";
import { useSiteWrite } from "../saving/useSiteWrite";
import { versionedWrite } from "../saving/versioned-write";
import { pagesQuery, siteQuery } from "../sites/site-queries";
import { SitePage } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** Fields of a page under the server's names. */
type PageFields = Record<string, unknown>;

/**
 * Updates and reorders pass this as their scope, and updatePageOptions builds its queue key from
 * it, so the three go by one name.
 */
const SCOPE = "pages";

/** The writes of a site's pages. Each leaves the cached list as the server has it now. */
export function usePageMutations(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const { t: ofSite } = useTranslation("websiteBuilder", { keyPrefix: "settings" });
  const { askChoice, markReloaded, ownSaves } = useConflictChoice();
  const query = pagesQuery(brandId, siteId);
  // Spread first in each useSiteWrite, so that createPage and reorderPages can put their own kind
  // over "pages".
  const shared = { brandId, siteId, kind: "pages" };
  // Reads the cache at the moment of the call, so a write that had to wait sees the row as earlier
  // writes left it. Gives undefined when the list isn't loaded or lacks the page.
  const cached = (id: string) => queryClient.getQueryData(query.queryKey)?.find((page) => page.id === id);
  const keep = (page: SitePage) => changeCachedList(query, (pages: SitePage[]) => withRow(pages, page));

  const createPage = useSiteWrite({
    ...shared,
    kind: "newPage",
    write: (payload: PageFields, attempt) => WebsiteBuilderService.createPage(brandId, siteId, payload, attempt),
    onSuccess: keep,
    success: t("toasts.pageCreated"),
    failure: t("errors.pageCreateFailed"),
  });

  const updatePage = useSiteWrite({
    ...shared,
    scope: SCOPE,
    write: ({ id, changes, version }: RecordChange, attempt) =>
      versionedWrite({
        subject: "page",
        of: SitePage,
        // An edit that names its starting version has it looked up in ownSaves; without one, the
        // cached row's version counts.
        readCachedVersion: () =>
          version === undefined ? cached(id)?.lockVersion : ownSaves.after(`page:${id}`, version),
        async write(expected_version, copy) {
          // The changes may hold only some of the seo keys, so they are laid over those of the
          // copy, or of the cached page without a copy. With { a: 1, b: 2 } cached and { b: 3 }
          // changed, { a: 1, b: 3 } is sent.
          const seo = isObject(changes.seo) && { ...(copy ?? cached(id))?.seo, ...changes.seo };
          // The version comes last, so no field among the changes can replace it.
          const body = { ...changes, ...(seo && { seo }), expected_version };
          const page = await WebsiteBuilderService.updatePage(brandId, siteId, id, body, attempt);
          // The key must be the same `page:` plus id that ownSaves.after and markReloaded use
          // here, or the next save won't find this one.
          ownSaves.note(expected_version, { ...page, id: `page:${id}` });
          await keep(page);
          // There is one home page, so the one before has become another kind of page.
          if ("page_type" in changes) await refresh({ queryKey: query.queryKey });
          return page;
        },
        readNow: () => readRow(query, id),
        applyServerRecord: (page) => void keep(page),
        askChoice,
        onReloaded: () => markReloaded(`page:${id}`),
      }),
    success: t("toasts.pageSaved"),
    failure: t("errors.pageSaveFailed"),
  });

  /** For a switch in the list of pages: the last press counts, whatever others do. */
  const updatePageOptions = useWrite({
    write: ({ id, options }: { id: string; options: PageFields }, attempt) =>
      inLine(`${siteId}:${SCOPE}`, async () => {
        // Read inside the queue and before the request, because keep replaces the cached row
        // afterwards. With 4 before, an answer of 5 is noted as the user's own save, and an answer
        // of 6 is not.
        const before = cached(id)?.lockVersion;
        const page = await WebsiteBuilderService.updatePage(brandId, siteId, id, options, attempt);
        // Of a larger step, somebody else has a part.
        if (typeof before === "number" && page.lockVersion === before + 1)
          ownSaves.note(before, { ...page, id: `page:${id}` });
        await keep(page);
      }),
    failure: t("pageOptions.saveFailed"),
    // What is left to publish follows.
    refreshes: { queryKey: siteQuery(brandId, siteId).queryKey },
  });

  const deletePage = useSiteWrite({
    ...shared,
    write: ({ id }: SitePage, attempt) => WebsiteBuilderService.deletePage(brandId, siteId, id, attempt),
    confirm: ({ title, status }) => ({
      title: t("pages.deleteTitle"),
      message: sentences(t("pages.deleteBody", { title }), status !== "draft" && ofSite("redirects.addressChanged")),
      confirmLabel: t("pages.delete"),
      tone: "danger",
    }),
    // The row is found by the id that was sent; the server's answer isn't used.
    onSuccess: (_, { id }) => changeCachedList(query, (pages: SitePage[]) => pages.filter((page) => page.id !== id)),
    success: t("toasts.pageDeleted"),
    failure: t("errors.pageDeleteFailed"),
  });

  const reorderPages = useSiteWrite({
    ...shared,
    kind: "pageOrder",
    scope: SCOPE,
    write: (ids: string[], attempt) => WebsiteBuilderService.reorderPages(brandId, siteId, ids, attempt),
    // The server's answer replaces the whole list, in the order it came.
    onSuccess: (pages) => changeCachedList(query, () => pages),
    failure: t("errors.reorderFailed"),
  });

  return { createPage, updatePage, updatePageOptions, deletePage, reorderPages };
}
