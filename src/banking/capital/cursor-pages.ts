/*
 * Keeps a cursor-paged list in one infinite query and hands it out both as raw pages and as one
 * flat array of rows. Each page supplies the cursor for the next, and `showMore` fetches on until
 * the server has no more or the cap is reached.
 */
import { useInfiniteQuery, type InfiniteData, type QueryKey } from "@tanstack/react-query";
import { readRecord } from "@/kernel/api/loose-values";
import type { Page } from "@/kernel/api/page";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { reportApiError } from "@/kernel/store/notices";

const PAGE_CAP = 20;

export type CursorPages<Row> = InfiniteData<Page<Row>, string | undefined>;

interface Options<Row> {
  queryKey: QueryKey;
  read: (signal: AbortSignal, cursor: string | undefined) => Promise<Page<Row>>;
  enabled?: boolean;
  pollEvery?: (pages: Page<Row>[]) => number | false;
}

/** A list inside a dialog, which grows by "load more" up to a cap. It fits `LoadState` and `ShowMoreButton`. */
export function useCursorPages<Row>({ queryKey, read, enabled = true, pollEvery }: Options<Row>) {
  const query = useInfiniteQuery({
    queryKey,
    enabled,
    initialPageParam: undefined as string | undefined,
    queryFn: ({ signal, pageParam }) => read(signal, pageParam),
    // Null tells React Query that there is no next page, so `hasMore` turns false at 20 pages even
    // if the last page reports more rows. `isTruncated` tells that case from a real end.
    getNextPageParam: (last, all) => (last.hasMore && all.length < PAGE_CAP ? last.nextCursor : null),
    refetchOnWindowFocus: true,
    // The first truthy answer wins; `pollEvery` gets an empty array before the first page arrives.
    refetchInterval: (query) => looksAgainAfter(query) || pollEvery?.(query.state.data?.pages ?? []) || false,
  });
  const { isError, error, isFetching, refetch } = query;
  const pages = query.data?.pages ?? [];
  return {
    isError,
    error,
    isFetching,
    refetch,
    pages,
    data: query.data && pages.flatMap(({ rows }) => rows),
    canManage: readRecord(pages[0]?.meta.permissions).can_manage === true,
    isTruncated: pages.length >= PAGE_CAP && !!pages.at(-1)?.hasMore,
    hasMore: query.hasNextPage,
    isLoadingMore: query.isFetchingNextPage,
    // Without `throwOnError`, `fetchNextPage` resolves even on failure and the `catch` would not
    // run.
    showMore: () =>
      void query.fetchNextPage({ throwOnError: true }).catch((failure: unknown) => reportApiError(failure)),
  };
}

export type CursorList<Row> = ReturnType<typeof useCursorPages<Row>>;
