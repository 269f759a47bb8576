import { queryOptions, replaceEqualDeep } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { flag, id, list, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { Site, SiteBlock, SiteCollection, SiteCollectionItem, SiteEvent, SiteMedia, SitePage } from "./site-records";
import { SiteDomain, SiteSubmission, SiteSuggestion, SiteVersion } from "./site-records";
import { ThemeTokens } from "./site-records";

// Everything of a site lies below its path: `refresh({ path: pagesPath(…) })` reaches every read of its pages.
export const sitesPath = (brandId: string) => `brands/${brandId}/sites`;
export const sitePath = (brandId: string, siteId: string) => `${sitesPath(brandId)}/${encodeURIComponent(siteId)}`;
export const pagesPath = (brandId: string, siteId: string) => `${sitePath(brandId, siteId)}/pages`;
export const blocksPath = (brandId: string, siteId: string, pageId: string) =>
  `${pagesPath(brandId, siteId)}/${pageId}/blocks`;
export const collectionsPath = (brandId: string, siteId: string) => `${sitePath(brandId, siteId)}/collections`;
export const itemsPath = (brandId: string, siteId: string, collectionId: string) =>
  `${collectionsPath(brandId, siteId)}/${collectionId}/items`;
export const mediaPath = (brandId: string, siteId: string) => `${sitePath(brandId, siteId)}/media`;
export const siteEventsPath = (brandId: string, siteId: string) => `${sitePath(brandId, siteId)}/events`;

export const sitesQuery = (brandId: string) => listQuery({ path: sitesPath(brandId), of: Site });
export const siteQuery = (brandId: string, siteId: string) => ({
  ...recordQuery({ path: sitePath(brandId, siteId), of: Site }),
  /** What the answer to its start said of Orin's work holds until the site's own settings speak of it. */
  structuralSharing(cached: unknown, incoming: unknown) {
    const site = incoming as Site;
    const aiFill = site.settings.ai_fill ? null : (site.aiFill ?? (cached as Site | undefined)?.aiFill ?? null);
    return replaceEqualDeep(cached, { ...site, aiFill });
  },
});
export const pagesQuery = (brandId: string, siteId: string) =>
  listQuery({ path: pagesPath(brandId, siteId), of: SitePage });
/** The sections of a page, in their order. */
export const blocksQuery = (brandId: string, siteId: string, pageId: string) =>
  listQuery({ path: blocksPath(brandId, siteId, pageId), of: SiteBlock });
export const collectionsQuery = (brandId: string, siteId: string) =>
  listQuery({ path: collectionsPath(brandId, siteId), of: SiteCollection });
export const itemsQuery = (brandId: string, siteId: string, collectionId: string) =>
  listQuery({ path: itemsPath(brandId, siteId, collectionId), of: SiteCollectionItem });
export const mediaQuery = (brandId: string, siteId: string) =>
  pagedQuery({ path: mediaPath(brandId, siteId), of: SiteMedia });

/** A look that the brand has saved by name. */
export const SiteTheme = record({ id, name: text, tokens: ThemeTokens });
export type SiteTheme = Infer<typeof SiteTheme>;

export const SiteDesign = record({ tokens: ThemeTokens, themes: list(SiteTheme) });
/** The site's look, and the looks that the brand has saved by name. */
export const designQuery = (brandId: string, siteId: string) =>
  recordQuery({ path: `${sitePath(brandId, siteId)}/design`, of: SiteDesign });

/** As many of a site's events as one read brings. */
export const MOST_EVENTS = 50;

/** All upcoming public events of the brand. */
export const autoSiteEventsQuery = (brandId: string, siteId: string) =>
  listQuery({ path: `${siteEventsPath(brandId, siteId)}/auto`, of: SiteEvent, params: { limit: MOST_EVENTS } });
/** The first of the chosen events. */
export const firstSiteEventsQuery = (brandId: string, siteId: string) =>
  listQuery({ path: siteEventsPath(brandId, siteId), of: SiteEvent, params: { limit: MOST_EVENTS } });
/** The chosen events, page by page. */
export const siteEventsQuery = (brandId: string, siteId: string) =>
  pagedQuery({ path: siteEventsPath(brandId, siteId), of: SiteEvent, paging: "cursor" });

export const domainsPath = (brandId: string, siteId: string) => `${sitePath(brandId, siteId)}/domains`;
/** The site's addresses, and whether custom ones are secured; a server that doesn't say sends the bare list. */
export const domainsQuery = (brandId: string, siteId: string) =>
  queryOptions({
    queryKey: keyOfPath(domainsPath(brandId, siteId)),
    async queryFn({ signal }) {
      const { data } = await apiClient.get(domainsPath(brandId, siteId), { signal });
      const { rows, meta } = readPage(SiteDomain, data, "domains");
      return { domains: rows, ...parse(record({ httpsEnabled: flag }), meta) };
    },
  });

export const ideasPath = (brandId: string, siteId: string) => `${sitePath(brandId, siteId)}/ideas`;
/** Orin's open ideas, whether she is still looking for more, and how many she shows at most. */
export const ideasQuery = (brandId: string, siteId: string) =>
  queryOptions({
    queryKey: keyOfPath(ideasPath(brandId, siteId)),
    async queryFn({ signal }) {
      const { data } = await apiClient.get(ideasPath(brandId, siteId), { signal });
      const { rows, meta } = readPage(SiteSuggestion, data);
      return { items: rows, ...parse(record({ runPending: flag, limit: optional(number) }), meta) };
    },
  });
/** The ideas that were applied or dismissed, the last one first. */
export const decidedIdeasQuery = (brandId: string, siteId: string) =>
  pagedQuery({ path: `${ideasPath(brandId, siteId)}/decided`, of: SiteSuggestion });

/** The published versions, the newest first. */
export const versionsQuery = (brandId: string, siteId: string) =>
  pagedQuery({ path: `${sitePath(brandId, siteId)}/versions`, of: SiteVersion });

export const submissionsPath = (brandId: string, siteId: string) => `${sitePath(brandId, siteId)}/submissions`;
/** Replies to the site's forms. Its filters are `status`, `from` and `to`; days in the wrong order count as none. */
export const submissionsQuery = (brandId: string, siteId: string) =>
  pagedQuery({
    path: submissionsPath(brandId, siteId),
    of: SiteSubmission,
    paging: "cursor",
    toParams: ({ from, to, ...rest }) => (from && to && from > to ? rest : { ...rest, from, to }),
  });
/** As many of the unread replies as the editor's rail counts. */
export const newSubmissionsQuery = (brandId: string, siteId: string) =>
  listQuery({ path: submissionsPath(brandId, siteId), of: SiteSubmission, params: { status: "new", limit: 100 } });

/** A file of replies. It is "making" while the server prepares it. */
export const SubmissionsExport = record({ id, status: text, canDownload: flag, expired: flag, errorCode: text });
export const submissionsExportQuery = (brandId: string, siteId: string, exportId: string) =>
  recordQuery({ path: `${submissionsPath(brandId, siteId)}/exports/${exportId}`, of: SubmissionsExport });
