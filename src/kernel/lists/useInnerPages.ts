import { hashKey, keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import type { PagedQuery } from "../cache/queries";

/**
 * A list in numbered pages inside a record or a dialog. Its page isn't in the address, which belongs to the list around
 * it; another search or order begins at its first. `query` fits `LoadState`.
 */
export function useInnerPages<Row>(source: PagedQuery<Row>, mostAtOnce: number) {
  const list = hashKey(source.key);
  const [lastList, setLastList] = useState(list);
  const [page, setPage] = useState(1);
  const [pageSize, setPageSize] = useState(mostAtOnce);
  if (lastList !== list) {
    setLastList(list);
    setPage(1);
  }
  const query = useQuery({
    queryKey: [...source.key, { page, pageSize }],
    queryFn: ({ signal }) => source.fetchPage({ page, pageSize }, signal),
    meta: source.meta,
    placeholderData: keepPreviousData,
    // The rows go on changing while the record is closed.
    staleTime: 0,
  });
  const { rows = [], total = null, hasMore = false, cutTo } = query.data ?? {};
  if (query.isSuccess && !query.isPlaceholderData) {
    if (cutTo) setPageSize(cutTo);
    // The last rows of the last page have gone.
    else if (page > 1 && !rows.length)
      setPage(Math.max(1, Math.min(page - 1, Math.ceil((total ?? Infinity) / pageSize))));
  }
  const count = total ?? (hasMore ? page * pageSize + 1 : (page - 1) * pageSize + rows.length);
  function changePageSize(size: number) {
    setPageSize(size);
    setPage(1);
  }
  return { query, page, pageSize, setPage, changePageSize, hasMore, count, pageCount: Math.ceil(count / pageSize) };
}
