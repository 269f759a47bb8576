import { queryClient } from "./query-client";

export interface RefreshTarget {
  eventId?: string;
  brandId?: string;
}

/** Reads again whatever is known of an event or a brand; settles once what is on screen is fresh. */
export const refresh = ({ eventId, brandId }: RefreshTarget): Promise<void> =>
  queryClient.invalidateQueries({
    predicate: ({ queryKey }) => queryKey.some((part) => part && (part === eventId || part === brandId)),
  });
