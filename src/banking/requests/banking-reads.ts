import { queryOptions, type FetchQueryOptions, type Query, type QueryKey } from "@tanstack/react-query";
import type { QueryParams } from "@/kernel/api/address";
import { apiClient, type ClientOptions } from "@/kernel/api/api-client";
import { readAnswer, type Schema } from "@/kernel/api/record";
import { readWhole } from "@/kernel/api/whole-list";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import "../banking-keys";
import { RequestCancelledError } from "../banking-errors";
import { isAwayFrom, withScaRetry } from "../sca";

export const bankingPath = (brandId: string, path: string): string =>
  `brand/${encodeURIComponent(brandId)}/banking/${path}`;

const askedFor = new WeakSet<Query>();

/** The next read of these queries on screen is the user's doing, so it may ask for the security check. */
export function allowPrompt(queryKey: QueryKey): void {
  for (const query of queryClient.getQueryCache().findAll({ queryKey, type: "active" })) askedFor.add(query);
}

/** For a "Refresh" button. A poll or a plain `refetch` of what is already shown never asks for the check. */
export function refreshBanking(queryKey: QueryKey): Promise<void> {
  allowPrompt(queryKey);
  return refresh({ queryKey });
}

/** What the bank has by now, for a save that goes onto it: whoever waits for that may be asked for the check. */
export function fetchForSave<Data, Key extends QueryKey>(query: FetchQueryOptions<Data, Error, Data, Key>) {
  const held = queryClient.getQueryCache().find({ queryKey: query.queryKey });
  if (held) askedFor.add(held);
  return queryClient.fetchQuery({ ...query, staleTime: 0 });
}

/** `checkUnchanged` for the bank's records. The act may need the security check, so its look before never asks for one. */
export function checkUnchangedAtBank<Data, Key extends QueryKey>(
  query: FetchQueryOptions<Data, Error, Data, Key>,
  seen: Data,
  goesBy: (data: Data) => unknown[],
): Promise<void> {
  // A read of what is at hand already is a refresh.
  queryClient.setQueryData<unknown>(query.queryKey, (held: unknown) => held ?? seen, { updatedAt: 0 });
  askedFor.delete(queryClient.getQueryCache().find({ queryKey: query.queryKey })!);
  return checkUnchanged(query, seen, goesBy);
}

function isUserWaiting(queryKey: QueryKey): boolean {
  const loading = queryClient.getQueryCache().findAll({ queryKey, fetchStatus: "fetching" });
  return loading.filter((query) => askedFor.delete(query) || query.state.data === undefined).length > 0;
}

interface BankingGetOptions extends Omit<ClientOptions, "headers"> {
  /** The key of the query that reads, or its start. Left out for a read that a button makes, such as a download. */
  queryKey?: QueryKey;
}

/**
 * A read below `brand/{brandId}/banking/`, through the security check where the bank asks for it. One that a button makes
 * fails in silence once the user has gone on to another brand.
 */
export function bankingGet<Data = unknown>(brandId: string, path: string, options: BankingGetOptions = {}) {
  const { queryKey, ...sent } = options;
  return withScaRetry((headers) => apiClient.get<Data>(bankingPath(brandId, path), { ...sent, headers }), {
    brandId,
    signal: sent.signal,
    allowExistingToken: true,
    mayPrompt: !queryKey || isUserWaiting(queryKey),
  }).catch((failure: unknown) => {
    throw !queryKey && isAwayFrom(brandId) ? new RequestCancelledError() : failure;
  });
}

export interface BankingRead<Value> extends Pick<ClientOptions, "params"> {
  /** One of banking-keys.ts, which names the brand. The parameters are added to it. */
  key: QueryKey;
  /** Below `brand/{brandId}/banking/`. */
  path: string;
  of: Schema<Value>;
}

type Ask = (place?: QueryParams) => Promise<{ data: unknown }>;

function queryOf<Value>({ key, path, params }: BankingRead<unknown>, read: (ask: Ask) => Promise<Value>) {
  const queryKey = params ? [...key, params] : key;
  return queryOptions({
    queryKey,
    queryFn: ({ signal }) =>
      read((place) => bankingGet(String(key[1]), path, { params: { ...params, ...place }, signal, queryKey })),
  });
}

export const bankingQuery = <Value>(read: BankingRead<Value>) =>
  queryOf(read, async (ask) => readAnswer(read.of, await ask()));

/** A whole list; `at` names the field of its rows where that isn't `data` or `items`. */
export const bankingListQuery = <Row>(read: BankingRead<Row> & { at?: string }) =>
  queryOf(read, (ask) => readWhole({ of: read.of, at: read.at, ask }));
