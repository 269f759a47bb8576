/*
 * Reads and switches the hold on a brand's outgoing payments. The query and the change share one
 * cache key, so the answer to a change shows up wherever the state is read, without waiting for
 * the next poll.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { required } from "@/kernel/api/fallback-fields";
import { flag, moment, number, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { bankingKey } from "../banking-keys";
import { bankingPath, bankingQuery } from "../requests/banking-reads";
import type { BankingAttempt } from "../useBankingWrite";

const PATH = "client-transfer-access";
const accessKey = bankingKey(PATH);

const TransferAccess = record({
  revision: required(number),
  paused: flag,
  updatedBy: record({ name: text }),
  updatedAt: moment,
});
type TransferAccess = Infer<typeof TransferAccess>;

/** Whether all of the brand's outgoing payments are held back. An older revision never replaces a newer one. */
export const useClientTransferAccess = (brandId: string) =>
  useQuery({
    ...bankingQuery({ key: accessKey(brandId), path: PATH, of: TransferAccess }),
    // A poll that set out before a change can come back after it. With revision 7 cached, an
    // answer with 6 is dropped, while an equal or higher one is taken; an empty cache counts as 0.
    structuralSharing(cached, incoming) {
      const revisionOf = (answer: unknown) => (answer as TransferAccess | undefined)?.revision ?? 0;
      return revisionOf(cached) > revisionOf(incoming) ? cached : incoming;
    },
    staleTime: 0,
    gcTime: 5 * 60_000,
    refetchOnWindowFocus: true,
    refetchOnReconnect: true,
    refetchInterval: 30_000,
    retry: false,
  });

export interface AccessChange {
  action: "pause" | "resume";
  /** Read first where the page couldn't: holding payments back must not hang on one small read. */
  revision?: number;
}

export async function changeClientTransfers(
  brandId: string,
  { action, revision }: AccessChange,
  attempt: BankingAttempt,
) {
  // Only a missing revision is read first, so 0 is used as given. If that read fails, nothing is
  // posted.
  const expected =
    revision ?? readAnswer(TransferAccess, await apiClient.get(bankingPath(brandId, PATH), attempt)).revision;
  const answer = await apiClient.post(
    bankingPath(brandId, `${PATH}/${action}`),
    { expected_revision: expected },
    attempt,
  );
  queryClient.setQueryData(accessKey(brandId), readAnswer(TransferAccess, answer));
}
