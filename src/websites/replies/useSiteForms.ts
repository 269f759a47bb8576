/*
 * Gathers the form blocks of a website by reading its page list first and then the blocks of each
 * page, and joins both into one flat list. The block reads are built from the page list, so none
 * exist until it has arrived. Loading, failure and retry are worked out over all these reads
 * together.
 */
import { useQueries, useQuery } from "@tanstack/react-query";
import { FORM_BLOCK_TYPES } from "../page/form-questions";
import { blocksQuery, pagesQuery } from "../sites/site-queries";

interface SiteForm {
  blockId: string;
  formType: (typeof FORM_BLOCK_TYPES)[number];
  pageTitle: string;
  mailingListSlug: string;
}

/** The forms on all pages of a website, in their order. */
export function useSiteForms(brandId: string, siteId: string, enabled = true) {
  const pages = useQuery({ ...pagesQuery(brandId, siteId), enabled: enabled && !!brandId && !!siteId });
  const ofPages = useQueries({
    queries: (pages.data ?? []).map(({ id }) => ({ ...blocksQuery(brandId, siteId, id), enabled })),
  });
  const reads = [pages, ...ofPages];
  // Results come in the order of the pages, so `place` leads back to the page's title. A page
  // whose blocks haven't arrived adds nothing.
  const sections = ofPages.flatMap(({ data = [] }, place) =>
    data.flatMap(({ id, blockType, content, settings }): SiteForm | [] => {
      const formType = FORM_BLOCK_TYPES.find((type) => type === blockType);
      const list = content.mailing_list || settings.mailing_list_slug;
      return formType
        ? {
            blockId: id,
            formType,
            pageTitle: pages.data![place]!.title,
            mailingListSlug: typeof list === "string" ? list : "",
          }
        : [];
    }),
  );
  return {
    sections,
    isLoading: reads.some((read) => read.isLoading),
    /** Some forms may be missing. */
    isPartial: reads.some((read) => read.isError),
    refetch: () => void Promise.all(reads.filter((read) => read.isError).map((read) => read.refetch())),
  };
}
