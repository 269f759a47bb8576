import { hashKey, useInfiniteQuery, useQuery, type QueryKey } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import type { TableSort } from "@/kit/table/column";
import type { PageSize } from "@/kit/table/Pagination";
import { freshFor } from "../cache/freshness";
import { pagesInOrder, type PagedQuery } from "../cache/queries";
import { looksAgainAfter, queryClient } from "../cache/query-client";
import { reportApiError } from "../store/notices";
import { useListAddress, type ListOptions } from "./useListAddress";

const PAGE_SIZES = [20, 50, 100];
const NO_ROWS: never[] = [];
const NO_IDS: ReadonlySet<string> = new Set();

const getRowId = (row: object, index: number) => ("id" in row ? String(row.id) : index);
const sortProps = (sort: TableSort | undefined, change: (values: Record<string, string>) => void) => ({
  sort: sort ?? null,
  onSortStateChange: ({ key, direction }: TableSort) => change({ sort: key, direction }),
});

/** The rows stay while another page, search or filter of the same list loads. */
const keepWithin =
  (list: QueryKey) =>
  <Data>(earlier: Data | undefined, from?: { queryKey: QueryKey }) =>
    from && hashKey(from.queryKey.slice(0, list.length)) === hashKey(list) ? earlier : undefined;

/** Whoever searches for the same again hopes that it is there by now. */
const freshness = (search: string, staleTime = search ? 0 : undefined) =>
  staleTime !== undefined && { staleTime: freshFor(staleTime) };

/** That nobody was found a while ago is no answer once the list couldn't be asked anew. */
const answerOf = <Answer extends { rows: unknown[] }>(
  search: string,
  { data, isError }: { data?: Answer; isError: boolean },
) => (search && isError && !data?.rows.length ? undefined : data);

/** Whoever wasn't found a while ago isn't called missing before the new answer. */
const isInDoubt = (
  search: string,
  query: { data?: { rows: unknown[] }; isFetching: boolean; isFetchedAfterMount: boolean },
) => !!search && !query.data?.rows.length && query.isFetching && !query.isFetchedAfterMount;

/** The chosen rows outlive a change of page, but not of the list, its search or its filters. */
function useSelection(...list: unknown[]) {
  const of = hashKey(list);
  const [chosen, setChosen] = useState({ of, ids: NO_IDS });
  if (chosen.of !== of) setChosen({ of, ids: NO_IDS });
  return { selectedIds: chosen.ids, onChange: (ids: ReadonlySet<string>) => setChosen({ of, ids }) };
}

/** Goes on in pages of the size that the server gives. */
function useServedSize(size: number | undefined, change: (values: Record<string, string>) => void): void {
  const take = useEffectEvent((served: number) => change({ size: String(served) }));
  useEffect(() => {
    if (size) take(size);
  }, [size]);
}

interface PagedListOptions<Row, Filter extends string> extends ListOptions<Filter> {
  staleTime?: number;
  /** What is searched for in place of the typed text; "" for a text that is too short. */
  normalizeSearch?: (text: string) => string;
  /** The milliseconds until a page is read again, by what its answer says. */
  refetchInterval?: (meta: Record<string, unknown>, rows: Row[]) => number | false;
}

/** A list in numbered pages. It fits `LoadState`; `table` goes to `DataTable` and `filterBar` to `FilterBar`. */
export function usePagedList<Row extends object, Filter extends string = never>(
  source: PagedQuery<Row>,
  { staleTime, normalizeSearch, refetchInterval, ...options }: PagedListOptions<Row, Filter> = {},
) {
  const { page, request: addressed, change, controls } = useListAddress(options);
  const request = { ...addressed, search: normalizeSearch?.(addressed.search) ?? addressed.search };
  const { pageSize } = request;
  const keyOf = (number: number) => [...source.key, { ...request, page: number }];
  const query = useQuery({
    queryKey: keyOf(page),
    async queryFn({ signal, client }) {
      let cursor: string | undefined;
      for (let before = 1; source.isByCursor && before < page; before += 1) {
        const asked = { ...request, page: before, cursor };
        const earlier = await client.fetchQuery({
          queryKey: keyOf(before),
          queryFn: (own) => source.fetchPage(asked, own.signal),
        });
        if (!earlier.hasMore) return { ...earlier, rows: [], total: before * pageSize };
        cursor = earlier.nextCursor ?? undefined;
      }
      return source.fetchPage({ ...request, page, cursor }, signal);
    },
    refetchInterval: (query) =>
      looksAgainAfter(query) ||
      (query.state.data && refetchInterval?.(query.state.data.meta, query.state.data.rows)) ||
      false,
    ...freshness(request.search, staleTime),
    placeholderData: keepWithin(source.key),
    meta: source.meta,
    ...(source.retry && { retry: source.retry }),
  });
  const { isError, error, isFetching, refetch, isPlaceholderData } = query;
  const data = answerOf(request.search, query);
  const rows = data?.rows ?? NO_ROWS;
  const isCounted = typeof data?.total === "number" || data?.hasMore === false;
  const total = data?.total ?? (data?.hasMore ? page * pageSize + 1 : (page - 1) * pageSize + rows.length);

  const goTo = (next: number) => change({ page: next > 1 ? String(next) : undefined });
  const isPastEnd = !!data && !isPlaceholderData && page > 1 && rows.length === 0;
  const pulledTo = useRef(0);
  const pullBack = useEffectEvent((from: number) => {
    // Without a total the page before is tried, and then the first.
    const guess = pulledTo.current === from ? 1 : from;
    pulledTo.current = Math.min(from - 1, typeof data?.total === "number" ? Math.ceil(data.total / pageSize) : guess);
    goTo(pulledTo.current);
  });
  useEffect(() => {
    if (isPastEnd) pullBack(page);
  }, [isPastEnd, page]);

  useServedSize(isPlaceholderData ? undefined : data?.cutTo, change);

  const isLoading = !data || isPlaceholderData || isPastEnd || isInDoubt(request.search, query);
  return {
    ...controls,
    data: data?.rows,
    isError,
    error,
    isFetching,
    refetch,
    total,
    /** Whether `total` may be told as a figure: where the server doesn't count, it only leads to the next page. */
    isCounted,
    meta: data?.meta,
    /** There is nothing at all, whatever one searches for. */
    isEmpty: !isLoading && rows.length === 0 && !controls.isNarrowed,
    selection: useSelection(source.key, request.search, request.filters),
    table: {
      data: rows,
      getRowId,
      isLoading,
      isPaginationEnabled: true,
      pageSizeOptions: [...new Set([...PAGE_SIZES, options.pageSize ?? 20, pageSize])].sort((a, b) => a - b),
      ...sortProps(request.sort, change),
      serverMode: {
        page,
        pageSize,
        total,
        isUncounted: !isCounted,
        onPageChange: goTo,
        onPageSizeChange: (size: PageSize) => change({ size: String(size) }),
      },
    },
  };
}

/** For a route's `prefetch`: asks for what the list shows at an address that says nothing else. */
export async function prefetchFirstPage<Row>(source: PagedQuery<Row>, options: ListOptions<string>): Promise<void> {
  if (location.search) return;
  const { pageSize = 20, sort, filters = {} } = options;
  const request = { page: 1, pageSize, search: "", sort, filters };
  await queryClient.prefetchQuery({
    queryKey: [...source.key, request],
    queryFn: ({ signal }) => source.fetchPage(request, signal),
  });
}

interface ShowMoreOptions<Filter extends string> extends ListOptions<Filter> {
  /** Said where more rows can't be loaded, and the server has no words for it. */
  moreFailed?: string;
}

/** A list that grows by "show more": it also fits `ShowMoreButton`. */
export function useShowMore<Row extends object, Filter extends string = never>(
  source: PagedQuery<Row>,
  { moreFailed, ...options }: ShowMoreOptions<Filter> = {},
) {
  const { request, change, controls } = useListAddress(options);
  const query = useInfiniteQuery({
    queryKey: [...source.key, "more", request],
    ...pagesInOrder(source, request),
    ...freshness(request.search),
    placeholderData: keepWithin(source.key),
    ...(source.retry && { retry: source.retry }),
    // A row that was added meanwhile pushes another onto the next page, where it comes again.
    select: ({ pages }) => ({
      ...pages[0],
      rows: [...new Map(pages.flatMap(({ rows }) => rows).map((row, at) => [getRowId(row, at), row])).values()],
    }),
  });
  const { isError, error, isFetching, refetch, isPlaceholderData } = query;
  const data = answerOf(request.search, query);
  useServedSize(isPlaceholderData ? undefined : data?.cutTo, change);
  const isLoading = !data || isPlaceholderData || isInDoubt(request.search, query);
  const rows = data?.rows ?? NO_ROWS;
  return {
    ...controls,
    data: data?.rows,
    isError,
    error,
    isFetching,
    refetch,
    total: data?.total ?? null,
    meta: data?.meta,
    isEmpty: !isLoading && rows.length === 0 && !controls.isNarrowed,
    selection: useSelection(source.key, request.search, request.filters),
    hasMore: query.hasNextPage,
    isLoadingMore: query.isFetchingNextPage,
    showMore: () =>
      void query
        .fetchNextPage({ throwOnError: true, cancelRefetch: false })
        .catch((failure: unknown) => reportApiError(failure, moreFailed)),
    table: {
      data: rows,
      getRowId,
      isLoading,
      ...sortProps(request.sort, change),
      serverMode: { page: 1, pageSize: request.pageSize, total: rows.length, onPageChange: () => {} },
    },
  };
}
