/*
 * Loads the user's brands in two queries: one for the first page, and one that fetches the
 * remaining pages together once loadAll asks for them. The second takes its offsets from the
 * pagination that the first returned. Pages that fail don't cost the user the others: their brands
 * travel inside the error, and the hook merges them into its list.
 */
import { useQuery } from "@tanstack/react-query";
import { Brand } from "@/kernel/brands/brand";
import { brandKeys } from "@/kernel/brands/brand-service";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { placeOf, type ListPagination } from "@/kernel/uploads/parallel-pager";

const PAGE_SIZE = 100;
const MOST_AT_ONCE = 4;

async function fetchPage(offset: number) {
  const params = { offset, limit: PAGE_SIZE };
  const page = readPage(Brand, (await apiClient.get("brands/", { params })).data);
  return { data: page.rows, pagination: placeOf(page, params) };
}

/** Some pages failed; it carries the brands of the others. */
class PartialBrands extends Error {
  constructor(readonly brands: Brand[]) {
    super("Not all brands could be loaded");
  }
}

async function fetchRemaining({ offset, limit, total }: ListPagination): Promise<Brand[]> {
  const from = offset + limit;
  // The server may give fewer at a time than it is asked for.
  const size = limit || PAGE_SIZE;
  // One slot for each page still to come. With 202 brands and a first page of 100 these are two
  // slots, for the offsets 100 and 200.
  const pages: (Brand[] | undefined)[] = Array.from({ length: Math.ceil((total - from) / size) });
  // The workers share this one iterator, so each place is handed out once. Answers are stored by
  // place, which keeps the brands in order whichever page arrives first.
  const waiting = pages.keys();
  async function work() {
    for (const place of waiting) pages[place] = (await fetchPage(from + place * size).catch(() => undefined))?.data;
  }
  await Promise.all(Array.from({ length: MOST_AT_ONCE }, work));
  const brands = pages.flatMap((page) => page ?? []);
  // A failed page leaves undefined in its slot, while an empty page leaves an empty array and
  // isn't taken for a failure.
  if (pages.includes(undefined)) throw new PartialBrands(brands);
  return brands;
}

/** The user's brands: the first page at once, the others once somebody needs them all. */
export function useQuickActionBrands(enabled: boolean, key: string, loadAll: boolean) {
  const first = useQuery({ queryKey: [...brandKeys.all, key, "first"], queryFn: () => fetchPage(0), enabled });
  const { data: firstBrands = [], pagination = { offset: 0, limit: 0, total: 0 } } = first.data ?? {};
  const hasMore = pagination.total > firstBrands.length;
  // The total is part of the key, so a changed total loads the rest anew. A retry would ask for
  // all the remaining pages again, not just the failed ones, hence none.
  const rest = useQuery({
    queryKey: [...brandKeys.all, key, pagination.total, "remaining"],
    queryFn: () => fetchRemaining(pagination),
    enabled: enabled && loadAll && hasMore,
    retry: false,
  });
  const partial = rest.error instanceof PartialBrands ? rest.error.brands : undefined;
  return {
    brands: [...firstBrands, ...(partial ?? rest.data ?? [])],
    total: Math.max(pagination.total, firstBrands.length),
    isLoading: first.isLoading,
    error: first.error ?? (partial ? null : rest.error),
    isPartial: !!partial,
    isFetchingMore: rest.isFetching,
    isIncomplete: hasMore && rest.isPending,
  };
}
