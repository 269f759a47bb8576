import {
  focusManager,
  MutationCache,
  partialMatchKey,
  QueryCache,
  QueryClient,
  type Query,
  type QueryKey,
} from "@tanstack/react-query";
import { failureStatus, isPassingFailure } from "../api/failures";
import { askForAssistant, isDesktop } from "../desktop";
import { freshFor, isBeforeOwnChange, noteChange, pageReading } from "./freshness";

/** While somebody holds a list back, nothing below its key is read again just because they return to the page. */
export const heldBack = new Set<QueryKey>();
const isFollowed = ({ queryKey }: Pick<Query, "queryKey">) =>
  ![...heldBack].some((key) => partialMatchKey(queryKey, key));

/**
 * A computer that wakes asks before its line is back. What a page shows from before would then pass for today's until
 * somebody leaves the page and returns. A query with a rule of its own asks this one first.
 */
export const looksAgainAfter = (query: Pick<Query, "queryKey"> & { state: { data?: unknown; error: unknown } }) =>
  query.state.data !== undefined &&
  !!query.state.error &&
  isPassingFailure(query.state.error) &&
  isFollowed(query) &&
  15_000;

// Offline, a request fails and says so; left waiting, a change would be sent long after the user gave it up.
export const queryClient = new QueryClient({
  // Whoever is refused what they could read before has another role by now, or none. The frame's record says which.
  queryCache: new QueryCache({
    onError(failure, { state, meta }) {
      if (failureStatus(failure) !== 403 || state.data === undefined || meta?.saysWhoMay) return;
      void queryClient.invalidateQueries({ predicate: (query) => !!query.meta?.saysWhoMay });
    },
  }),
  mutationCache: new MutationCache({ onMutate: askForAssistant, onSettled: noteChange }),
  defaultOptions: {
    queries: {
      staleTime: freshFor(30_000),
      networkMode: "always",
      refetchOnWindowFocus: isFollowed,
      refetchOnReconnect: isFollowed,
      refetchInterval: looksAgainAfter,
      retry: (failures, failure) => failures < (failureStatus(failure) === 429 ? 2 : 1) && isPassingFailure(failure),
    },
    mutations: { networkMode: "always" },
  },
});

// The desktop application's window stays in sight beside the browser, where its users confirm who they are and what they
// allow. So its pages look again when it gets the focus, not only when it comes into sight.
if (isDesktop()) window.addEventListener("focus", () => focusManager.onFocus());

/** The line may be dead. */
const LONGEST_READING_MS = 15_000;

pageReading.underWay = () => {
  const older = queryClient.getQueryCache().findAll({
    type: "active",
    fetchStatus: "fetching",
    predicate: ({ state, meta }) =>
      state.data !== undefined && !meta?.isLongLoad && isBeforeOwnChange(state.dataUpdatedAt),
  });
  if (!older.length) return undefined;
  const tooLong = new Promise((resolve) => setTimeout(resolve, LONGEST_READING_MS));
  return Promise.race([Promise.allSettled(older.map((query) => query.fetch())), tooLong]);
};
