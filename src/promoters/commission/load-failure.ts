import { ShownFailure } from "@/kernel/api/failures";
import type { Loadable } from "@/kit/status/LoadState";
import { parsePayoutFailure, payoutErrorText } from "./commission-failures";

/** For `LoadState`: a failure is told in these words, or in the general ones where there are none. */
export function inWords<Data>(query: Loadable<Data>, words: string | undefined): Loadable<Data> {
  const { data, isError, error, isFetching, refetch } = query;
  return { data, isError, isFetching, refetch, error: words ? new ShownFailure(words) : error };
}

/** A refusal is told by its code's text, any other failure by `otherwise`. */
export const inPayoutWords = <Data>(query: Loadable<Data>, otherwise?: string): Loadable<Data> =>
  inWords(query, parsePayoutFailure(query.error).code ? payoutErrorText(query.error) : otherwise);
