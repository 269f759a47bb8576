import type { QueryKey } from "@tanstack/react-query";
import { queryClient } from "./query-client";

/** Changes what a query holds without calling it fresh: its age stays, and so does the failure of its last read. */
export function patchQuery<Data>(queryKey: QueryKey, change: (data: Data | undefined) => Data | undefined): void {
  const query = queryClient.getQueryCache().find<Data>({ queryKey, exact: true });
  const data = query && change(query.state.data);
  if (data !== undefined) query?.setState({ data });
}

/** Takes a write's answer as the record, in place of any read that set out before it. */
export async function keepAnswer<Data>(queryKey: QueryKey, answer: Data): Promise<Data> {
  await queryClient.cancelQueries({ queryKey, exact: true });
  queryClient.setQueryData(queryKey, answer);
  return answer;
}

/** For `setQueryData`: a late answer never takes the place of a newer copy. */
export const keepHigherVersion = <Item extends { version: number }>(held: Item | undefined, incoming: Item): Item =>
  held && held.version > incoming.version ? held : { ...held, ...incoming };
