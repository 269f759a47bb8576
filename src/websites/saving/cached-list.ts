import type { FetchQueryOptions, QueryKey } from "@tanstack/react-query";
import { queryClient } from "@/kernel/cache/query-client";

/** Changes a list in the cache. A read under way is given up: it would put the old rows back. */
export async function changeCachedList<Row>(
  { queryKey }: { queryKey: QueryKey },
  change: (rows: Row[]) => Row[],
): Promise<void> {
  await queryClient.cancelQueries({ queryKey, exact: true });
  queryClient.setQueryData<Row[]>(queryKey, (rows) => rows && change(rows));
}

/** Puts the saved record in the place of the old one, or at the end. */
export const withRow = <Row extends { id: string }>(rows: Row[], saved: Row): Row[] =>
  rows.some(({ id }) => id === saved.id) ? rows.map((row) => (row.id === saved.id ? saved : row)) : [...rows, saved];

/** The record as the server has it by now. */
export const readRow = async <Row extends { id: string }, Key extends QueryKey>(
  query: FetchQueryOptions<Row[], Error, Row[], Key>,
  id: string,
): Promise<Row | undefined> => (await queryClient.fetchQuery({ ...query, staleTime: 0 })).find((row) => row.id === id);
