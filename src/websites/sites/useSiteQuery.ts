import { useQueryClient } from "@tanstack/react-query";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { siteQuery, sitesQuery } from "./site-queries";
import { readAiFill } from "./site-settings";

/**
 * Twenty minutes, 1,200,000 ms, after which polling ends even if the fill still says it is
 * running.
 */
const FILL_LIMIT_MS = 20 * 60_000;

/** One website. Until its own answer arrives, it is shown as the brand's list has it. */
export function useSiteQuery(brandId: string | undefined, siteId: string | undefined, pollWhileFilling = false) {
  // Hooks can't be skipped, so missing ids become empty strings and `enabled` holds the request
  // back until both are there.
  const client = useQueryClient();
  const { queryKey: listKey } = sitesQuery(brandId ?? "");
  return usePolledQuery(
    {
      ...siteQuery(brandId ?? "", siteId ?? ""),
      enabled: !!brandId && !!siteId,
      // Gives undefined if the list isn't cached or lacks this website; the query then starts
      // without data.
      initialData: () => client.getQueryData(listKey)?.find(({ id }) => id === siteId),
      // Passes on the age of the list. Without it, the copied record would count as fetched just
      // now, and a stale one could hold back the real request.
      initialDataUpdatedAt: () => client.getQueryState(listKey)?.dataUpdatedAt,
    },
    { isBusy: (site) => pollWhileFilling && !!readAiFill(site)?.isRunning, every: 3000, limit: FILL_LIMIT_MS },
  );
}
