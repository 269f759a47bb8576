/*
 * Gathers the complete list of experiences by fetching pages of 50 one after another. Each
 * answer's pagination decides whether there is a next page, and an effect asks for it as soon as
 * the last fetch has ended. Callers can show the pages so far and watch fullReady for the end.
 */
import { useInfiniteQuery } from "@tanstack/react-query";
import { useEffect, useMemo } from "react";
import { EventService } from "@/kernel/events/event-service";

const PAGE_SIZE = 50;

const experiencesKeys = { all: ["experiences"], list: ["experiences", "list"] } as const;

/** Experiences are the events that the platform lists as activities. */
const fetchPage = (offset: number, total?: number) =>
  EventService.listEvents(
    { offset, limit: PAGE_SIZE, compact: "event-list", total: offset ? total : undefined },
    "activities/",
  );

/** Loads all experiences, page after page. */
export function useExperiencesList({ enabled = true } = {}) {
  const first: { offset: number; total?: number } = { offset: 0 };
  const { data, isLoading, isFetching, isFetchingNextPage, hasNextPage, fetchNextPage, error, refetch } =
    useInfiniteQuery({
      queryKey: experiencesKeys.list,
      enabled,
      staleTime: 5 * 60_000,
      initialPageParam: first,
      // With a total of 120 the offsets are 0, 50 and 100; the next would be 150, which isn't
      // below 120, so loading ends.
      queryFn: ({ pageParam }) => fetchPage(pageParam.offset, pageParam.total),
      getNextPageParam: ({ pagination: { offset, limit, total, isUncounted } }) =>
        offset + limit < total ? { offset: offset + limit, total: isUncounted ? undefined : total } : undefined,
    });
  const experiences = useMemo(() => data?.pages.flatMap((page) => page.events) ?? [], [data]);
  const pageCount = data?.pages.length;
  // A page that failed is not asked for again and again.
  const goesOn = enabled && hasNextPage && !isFetching && !error;
  // The page count is a dependency so that each new page runs the effect again, even if goesOn
  // looks the same in both renders.
  useEffect(() => {
    if (goesOn) void fetchNextPage();
  }, [goesOn, pageCount, fetchNextPage]);

  // The total is the one that the first page gave. If a later page fails, hasNextPage stays true
  // and so fullReady stays false.
  return {
    experiences,
    total: data?.pages[0]?.pagination.total ?? 0,
    fullReady: enabled && !hasNextPage && !isLoading && !isFetchingNextPage,
    isLoading,
    isFetching,
    isFetchingNextPage,
    hasNextPage,
    error,
    refetch,
  };
}
