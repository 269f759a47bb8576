/*
 * Looks for a payment that waits for the user and keeps looking while there is one. The query and
 * `verify` write to the same cache entry, so a successful `verify` replaces the state that asked
 * for it.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { optional, readAnswer, record, text } from "@/kernel/api/record";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { bankingKeys } from "../banking-keys";
import { bankingGet, bankingPath } from "../requests/banking-reads";
import { scaChallengeFromError } from "../sca";
import { useBrandWrite } from "../requests/useBrandWrite";

const PATH = "pending-payment";
const Answer = record({ action: optional(record({ transferId: text, recipientName: text })) });
const readPending = (answer: { data: unknown }) => ({ ...readAnswer(Answer, answer), needsVerification: false });

/** Whether a payment waits for the user. The read never asks for the security check; `verify` does. */
export function usePendingPayment(brandId: string) {
  const queryClient = useQueryClient();
  const queryKey = bankingKeys.home(brandId, PATH);
  const query = useQuery({
    queryKey,
    async queryFn({ signal }) {
      try {
        return readPending(await apiClient.get(bankingPath(brandId, PATH), { signal }));
      } catch (failure) {
        // A demanded security check becomes data instead of an error, so the caller can offer
        // `verify`. Other failures stay errors.
        if (scaChallengeFromError(failure)) return { action: null, needsVerification: true };
        throw failure;
      }
    },
    // What looksAgainAfter returns goes first. Otherwise it reads every 15 seconds while an action
    // is there, and false stops the polling.
    refetchInterval: (query) => looksAgainAfter(query) || (!!query.state.data?.action && 15_000),
  });
  const verify = useBrandWrite({
    brandId,
    write: async () => readPending(await bankingGet(brandId, PATH)),
    onSuccess: (pending) => queryClient.setQueryData(queryKey, pending),
  });
  return { query, verify };
}
