import type { QueryKey } from "@tanstack/react-query";

export const OFFLINE_MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;

/** Spread into a query whose last answer should still show offline. Its data must be plain JSON. */
export const keepOffline = { meta: { persist: true }, gcTime: OFFLINE_MAX_AGE_MS } as const;

/** For requests that carry a secret: the cache drops them as soon as no screen shows them. */
export const holdsSecret = { gcTime: 0 };

type Id = string | number | null | undefined;

const keepWhile =
  (test: (key: QueryKey) => boolean) =>
  <Data>(previous: Data | undefined, query: { queryKey: QueryKey } | undefined): Data | undefined =>
    query && test(query.queryKey) ? previous : undefined;

/** For `placeholderData`: the earlier data stays on screen while a new key loads, but never that of another brand. */
export const keepWithinBrand = (brandId: Id, accepts: (previousKey: QueryKey) => boolean = () => true) =>
  keepWhile((key) => !!brandId && key[1] === brandId && accepts(key));

/** The same for the queries of one event, whose id stands at this position of the key. */
export const keepSameEventData = (eventId: Id, position = 2) => keepWhile((key) => key[position] === eventId);
