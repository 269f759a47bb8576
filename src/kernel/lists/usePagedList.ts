import { hashKey, partialMatchKey, useInfiniteQuery, useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useState } from "react";
import type { TableSort } from "@/kit/table/column";
import type { PageSize } from "@/kit/table/Pagination";
import type { PagedQuery } from "../cache/queries";
import { reportApiError } from "../store/notices";
import { useListAddress, type ListOptions } from "./useListAddress";

const PAGE_SIZES = [20, 50, 100];
const NO_ROWS: never[] = [];
const NO_IDS: ReadonlySet<string> = new Set();

const getRowId = (row: object, index: number) => ("id" in row ? String(row.id) : index);
const sortProps = (sort: TableSort | undefined, change: (values: Record<string, string>) => void) => ({
  initialSort: sort,
  onSortStateChange: ({ key, direction }: TableSort) => change({ sort: key, direction }),
});

/** The chosen rows outlive a change of page, but not of the list, its search or its filters. */
function useSelection(...list: unknown[]) {
  const of = hashKey(list);
  const [chosen, setChosen] = useState({ of, ids: NO_IDS });
  if (chosen.of !== of) setChosen({ of, ids: NO_IDS });
  return { selectedIds: chosen.ids, onChange: (ids: ReadonlySet<string>) => setChosen({ of, ids }) };
}

/** A list in numbered pages. It fits `LoadState`; `table` goes to `DataTable` and `filterBar` to `FilterBar`. */
export function usePagedList<Row extends object, Filter extends string = never>(
  source: PagedQuery<Row>,
  options: ListOptions<Filter> = {},
) {
  const { page, request, change, controls } = useListAddress(options);
  const { pageSize } = request;
  const query = useQuery({
    queryKey: [...source.key, { ...request, page }],
    queryFn: ({ signal }) => source.fetchPage({ ...request, page }, signal),
    placeholderData: (earlier, from) => (from && partialMatchKey(from.queryKey, source.key) ? earlier : undefined),
  });
  const { data, isError, error, isFetching, refetch, isPlaceholderData } = query;
  const rows = data?.rows ?? NO_ROWS;
  const total = data?.total ?? (page - 1) * pageSize + rows.length + (data?.hasMore ? 1 : 0);

  const goTo = (next: number) => change({ page: next > 1 ? String(next) : undefined });
  const isPastEnd = !!data && !isPlaceholderData && page > 1 && rows.length === 0;
  const pullBack = useEffectEvent((from: number) => goTo(Math.min(from - 1, Math.ceil((data?.total ?? 0) / pageSize))));
  useEffect(() => {
    if (isPastEnd) pullBack(page);
  }, [isPastEnd, page]);

  const isLoading = !data || isPlaceholderData || isPastEnd;
  return {
    ...controls,
    data: data?.rows,
    isError,
    error,
    isFetching,
    refetch,
    total,
    meta: data?.meta,
    /** There is nothing at all, whatever one searches for. */
    isEmpty: !isLoading && rows.length === 0 && !controls.isNarrowed,
    selection: useSelection(source.key, request.search, request.filters),
    table: {
      data: rows,
      getRowId,
      isLoading,
      isPaginationEnabled: true,
      pageSizeOptions: PAGE_SIZES,
      ...sortProps(request.sort, change),
      serverMode: {
        page,
        pageSize,
        total,
        onPageChange: goTo,
        onPageSizeChange: (size: PageSize) => change({ size: String(size) }),
      },
    },
  };
}

/** A list that grows by "show more": the only way through one that is paged by cursor. */
export function useShowMore<Row extends object, Filter extends string = never>(
  source: PagedQuery<Row>,
  options: ListOptions<Filter> = {},
) {
  const { request, change, controls } = useListAddress(options);
  const query = useInfiniteQuery({
    queryKey: [...source.key, "more", request],
    initialPageParam: { page: 1, cursor: undefined as string | undefined },
    queryFn: ({ pageParam, signal }) => source.fetchPage({ ...request, ...pageParam }, signal),
    getNextPageParam: (last, all) =>
      last.hasMore ? { page: all.length + 1, cursor: last.nextCursor ?? undefined } : undefined,
    // A row that was added meanwhile pushes another onto the next page, where it comes again.
    select: ({ pages }) => ({
      ...pages[0],
      rows: [...new Map(pages.flatMap(({ rows }) => rows).map((row, at) => [getRowId(row, at), row])).values()],
    }),
  });
  const { data, isError, error, isFetching, refetch } = query;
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
    isEmpty: data?.rows.length === 0 && !controls.isNarrowed,
    selection: useSelection(source.key, request.search, request.filters),
    hasMore: query.hasNextPage,
    isLoadingMore: query.isFetchingNextPage,
    showMore: () =>
      void query
        .fetchNextPage({ throwOnError: true, cancelRefetch: false })
        .catch((failure: unknown) => reportApiError(failure)),
    table: {
      data: rows,
      getRowId,
      isLoading: !data,
      ...sortProps(request.sort, change),
      serverMode: { page: 1, pageSize: request.pageSize, total: rows.length, onPageChange: () => {} },
    },
  };
}
