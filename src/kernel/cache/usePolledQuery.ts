import { hashKey, useQuery, type QueryKey, type UseQueryOptions } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { isPassingFailure } from "../api/failures";

interface Polling<Data> {
  /** Whether the server is still at work. */
  isBusy: (data: Data) => boolean;
  /** Milliseconds between two looks, and until the page gives up. */
  every?: number;
  limit?: number;
  /** Milliseconds between two looks after the limit, where the page never gives up. */
  thenEvery?: number;
}

/**
 * Asks again while the server is at work and the page is in view, but not for ever: after the limit `hasTimedOut` is
 * set, until `keepWaiting` starts the wait afresh. A refusal ends it too.
 */
export function usePolledQuery<Data, Key extends QueryKey>(
  query: UseQueryOptions<Data, Error, Data, Key>,
  { isBusy, every = 2000, limit = 120_000, thenEvery }: Polling<NoInfer<Data>>,
) {
  const key = hashKey(query.queryKey);
  const [givenUp, setGivenUp] = useState<string>();
  const isAtWork = ({ data, error }: { data: Data | undefined; error: Error | null }) =>
    data !== undefined && isBusy(data) && (!error || isPassingFailure(error));
  const result = useQuery({
    ...query,
    refetchInterval: ({ state }) => isAtWork(state) && (givenUp ? (thenEvery ?? false) : every),
  });

  const isWaiting = isAtWork(result);
  if (givenUp && (givenUp !== key || !isWaiting)) setGivenUp(undefined);
  useEffect(() => {
    if (!isWaiting || givenUp) return undefined;
    const timer = setTimeout(() => setGivenUp(key), limit);
    return () => clearTimeout(timer);
  }, [isWaiting, givenUp, key, limit]);

  function keepWaiting(): void {
    setGivenUp(undefined);
    void result.refetch();
  }
  return { ...result, hasTimedOut: !!givenUp, keepWaiting };
}
