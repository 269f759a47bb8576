/*
 * Fetches the pages of the brand list and corrects their rows and total before the list sees them.
 */
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { Brand } from "@/kernel/brands/brand";
import { brandKeys } from "@/kernel/brands/brand-service";
import { pagedQuery, type PagedQuery } from "@/kernel/cache/queries";

/** A list may reach fewer brands than there are; the others are found by name. */
const getReachableBrandsTotal = (paging: Record<string, unknown> = {}): number =>
  toFiniteNumber(paging.reachable_total ?? paging.total) ?? 0;

const pages = pagedQuery({ path: "brands/", of: Brand, paging: "either", names: { search: "search_query" } });

export const brandPagesQuery: PagedQuery<Brand> = {
  key: [...brandKeys.list, "pages"],
  async fetchPage(request, signal) {
    const page = await pages.fetchPage(request, signal);
    // Under the sub-brands filter, rows without a parent are dropped from the fetched page.
    const rows = request.filters?.sub_brands ? page.rows.filter(({ parent }) => parent) : page.rows;
    // Zero means that the paging gave no usable total, so page.total steps in.
    return { ...page, rows, total: getReachableBrandsTotal(page.meta) || page.total };
  },
};
