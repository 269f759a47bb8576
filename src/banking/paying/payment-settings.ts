/*
 * Reads a brand's payment settings into the query cache and saves changes to them. The hook and
 * the save take their key from the same settingsQuery, so what a save or a version conflict brings
 * back reaches the hook's users without another read. A save needs the version that its caller
 * last saw.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { dictionary, flag, moment, number, parse, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { keepHigherVersion } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { versionConflictItem } from "../banking-errors";
import { vaultPaymentsKeys } from "../banking-keys";
import { bankingGet, bankingPath } from "../requests/banking-reads";

const BankingSettings = record({
  version: number,
  /** Whether a second owner or admin must send payments. */
  approval: record({ required: flag, updatedBy: record({ name: text }), updatedAt: moment }),
  /** "off", "suggest" or "auto", by the kind of the assistant's proposal. */
  automations: dictionary(text),
});
type BankingSettings = Infer<typeof BankingSettings>;

const Answer = record({ item: BankingSettings });

function settingsQuery(brandId: string) {
  const queryKey = vaultPaymentsKeys.settings(brandId);
  return queryOptions({
    queryKey,
    queryFn: async ({ signal }) => readAnswer(Answer, await bankingGet(brandId, "settings", { signal, queryKey })).item,
    // What this returns is what the cache keeps, so a fetched answer has to pass the version
    // comparison before it replaces the cached one.
    structuralSharing: (cached, incoming) =>
      keepHigherVersion(cached as BankingSettings | undefined, incoming as BankingSettings),
    retry: false,
  });
}

export const usePaymentSettings = (brandId: string) => useQuery({ ...settingsQuery(brandId), enabled: !!brandId });

type Change = { approval: { required: boolean } } | { automations: Record<string, string> };

/** Whether it succeeds or not, `usePaymentSettings` then shows what holds. */
export async function savePaymentSettings(brandId: string, change: Change, expectedVersion: number): Promise<void> {
  const { queryKey } = settingsQuery(brandId);
  try {
    // Holds just the part that changes, beside the version it was based on.
    const body = { ...change, expected_version: expectedVersion };
    const { item } = readAnswer(Answer, await apiClient.put(bankingPath(brandId, "settings"), body));
    queryClient.setQueryData(queryKey, item);
    // The batches are read again after a change of the approval rule, but not after one of the
    // automations.
    if ("approval" in change) void refresh({ queryKey: vaultPaymentsKeys.batchesRoot(brandId) });
  } catch (failure) {
    // A version conflict brings the current settings along. They are cached at once, and the
    // caller still gets the failure.
    const current = versionConflictItem(failure);
    if (current) queryClient.setQueryData(queryKey, parse(BankingSettings, current));
    void refresh({ queryKey });
    throw failure;
  }
}
