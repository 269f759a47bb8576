import { ShownFailure } from "@/kernel/api/failures";
import type { Loadable } from "@/kit/status/LoadState";
import { parsePayoutFailure, payoutErrorText } from "../commission/commission-failures";

/** For `LoadState`: a refusal is told by its code's text, any other failure by `otherwise`. */
export function inPayoutWords<Data>(query: Loadable<Data>, otherwise?: string): Loadable<Data> {
  const { data, isError, error, isFetching, refetch } = query;
  const words = parsePayoutFailure(error).code ? payoutErrorText(error) : otherwise;
  return { data, isError, isFetching, refetch, error: words ? new ShownFailure(words) : error };
}
