import type { InfiniteData } from "@tanstack/react-query";
import { queryClient } from "@/kernel/cache/query-client";
import { mediaQuery } from "../sites/site-queries";
import type { SiteMedia } from "../sites/site-records";

/** What the media library, as far as it is loaded, says of the picture at an address. */
export function knownDescription(brandId: string, siteId: string, address: string): string | undefined {
  const { key: queryKey } = mediaQuery(brandId, siteId);
  return queryClient
    .getQueriesData<InfiniteData<{ rows: SiteMedia[] }>>({ queryKey })
    .flatMap(([, data]) => data?.pages.flatMap(({ rows }) => rows) ?? [])
    .find(({ url }) => url === address)?.altText;
}
