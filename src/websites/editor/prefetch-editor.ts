/*
 * Fills the query cache with the editor's first reads, so that its components find them there or
 * under way.
 */
import { queryClient } from "@/kernel/cache/query-client";
import { blocksQuery, collectionsQuery, designQuery, itemsQuery, pagesQuery, siteQuery } from "../sites/site-queries";

/** Asks for what the editor draws first. Each read waits only for what it needs to know. */
export async function prefetchEditor(brandId: string, siteId: string): Promise<void> {
  void queryClient.prefetchQuery(pagesQuery(brandId, siteId));
  void queryClient.prefetchQuery(designQuery(brandId, siteId));
  void queryClient.prefetchQuery(collectionsQuery(brandId, siteId));
  // Unlike `prefetchQuery`, `fetchQuery` returns the data and rejects on failure, which then
  // reaches the caller.
  const { homePageId } = await queryClient.fetchQuery(siteQuery(brandId, siteId));
  const pageId = new URLSearchParams(location.search).get("shown") ?? homePageId;
  if (!pageId) return;
  const blocks = await queryClient.fetchQuery(blocksQuery(brandId, siteId, pageId));
  // `flatMap` drops blocks without a collection, and the set asks once for a shared one.
  for (const id of new Set(blocks.flatMap(({ collectionId }) => collectionId ?? [])))
    void queryClient.prefetchQuery(itemsQuery(brandId, siteId, id));
}
