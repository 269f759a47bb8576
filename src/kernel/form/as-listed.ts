import type { FetchQueryOptions, QueryKey, UseQueryOptions } from "@tanstack/react-query";
import { queryClient } from "../cache/query-client";
import type { Look } from "./useFormState";

interface Listed {
  id?: unknown;
}

/** For a form's `now`: the opened record as the list that holds it has it at this moment. Nothing for a new one. */
export function asListed<Data, Row extends Listed, Key extends QueryKey, Values>(
  { select, ...query }: UseQueryOptions<Data, Error, Row[], Key>,
  opened: Listed | null | undefined,
  valuesOf: (row: Row) => Values,
): ((look?: Look) => Promise<Values | undefined>) | undefined {
  if (!opened?.id) return undefined;
  return async ({ isJustRead } = {}) => {
    const fresh = { ...query, staleTime: isJustRead ? Infinity : 0 };
    const data = await queryClient.fetchQuery(fresh as FetchQueryOptions<Data, Error, Data, Key>);
    const rows = select ? select(data) : (data as Row[]);
    const row = rows.find(({ id }) => id === opened.id);
    return row && valuesOf(row);
  };
}
