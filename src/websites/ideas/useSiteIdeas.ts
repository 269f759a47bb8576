import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { ideasQuery } from "../sites/site-queries";

/** Orin's open ideas for a website, read again for a while as long as she is checking it. */
export function useSiteIdeas(brandId: string, siteId: string, enabled = true) {
  const query = { ...ideasQuery(brandId, siteId), enabled: enabled && !!brandId && !!siteId };
  const { data, ...rest } = usePolledQuery(query, { isBusy: ({ runPending }) => runPending, every: 4000 });
  return { ...rest, data: data?.items, runPending: !!data?.runPending, limit: data?.limit };
}
