import type { QueryKey } from "@tanstack/react-query";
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
