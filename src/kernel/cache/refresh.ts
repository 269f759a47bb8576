import { partialMatchKey, type InvalidateQueryFilters, type Query, type QueryKey } from "@tanstack/react-query";
import { readRecord } from "../api/loose-values";
import { queryClient } from "./query-client";

/** Whatever matches any of these is read again. */
export interface RefreshTarget {
  eventId?: string;
  brandId?: string;
  /** The queries of a path and of all paths below it. */
  path?: string | string[];
  /** The queries whose keys start like this. */
  queryKey?: QueryKey;
  /** Leaves out what is being read, or has been since then. */
  since?: number;
}

export const keyOfPath = (path: string): string[] => path.split("/").filter(Boolean);

/**
 * Has these queries read again, those on screen at once. What is being read for the first time may still answer with what
 * was before, and a query without data can't be cancelled: it is read once more afterwards.
 */
export async function readAgain(filters: InvalidateQueryFilters): Promise<void> {
  const underWay = queryClient.getQueryCache().findAll({ ...filters, fetchStatus: "fetching" });
  const first = underWay.filter(({ state }) => state.data === undefined);
  const twice = first.map(async (query) => {
    await query.fetch().catch(() => undefined);
    await queryClient.invalidateQueries({ queryKey: query.queryKey, exact: true });
  });
  await Promise.all([queryClient.invalidateQueries(filters), ...twice]);
}

/** Settles once what is on screen is fresh, but for the queries with `meta.isLongLoad`, which nobody waits for. */
export function refresh(target: RefreshTarget): Promise<void> {
  const prefixes = [...[target.path ?? []].flat().map(keyOfPath), ...(target.queryKey ? [target.queryKey] : [])];
  const names = (key: QueryKey, scope: "eventId" | "brandId") =>
    !!target[scope] && key.some((part) => part === target[scope] || readRecord(part)[scope] === target[scope]);
  const matches = (key: QueryKey) =>
    names(key, "eventId") || names(key, "brandId") || prefixes.some((prefix) => partialMatchKey(key, prefix));
  const { since } = target;
  const isRead = ({ fetchStatus, dataUpdatedAt }: Query["state"]) =>
    since !== undefined && (fetchStatus === "fetching" || dataUpdatedAt >= since);
  const reload = (isLongLoad: boolean) =>
    readAgain({
      predicate: ({ queryKey, meta, state }) =>
        !!meta?.isLongLoad === isLongLoad && matches(queryKey) && !isRead(state),
    });
  void reload(true);
  return reload(false);
}

export const refreshEvent = (eventId: string): Promise<void> => refresh({ eventId });
export const refreshBrand = (brandId: string): Promise<void> => refresh({ brandId });
