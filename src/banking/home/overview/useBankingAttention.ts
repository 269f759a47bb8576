/*
 * Gathers four reads about a brand into one object: open tasks, a pending payment, and the batches
 * and recurring payments that await approval. Each can fail alone, and what is absent becomes null
 * or 0. A caller must therefore look at `isError` before it takes a zero to mean that nothing
 * waits.
 */
import { useQuery } from "@tanstack/react-query";
import { readRecord } from "@/kernel/api/loose-values";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { useMay } from "@/kernel/roles/useMay";
import { vaultPaymentsKeys } from "../../banking-keys";
import { bankingGet } from "../../requests/banking-reads";
import { usePendingPayment } from "../../paying/pending-payment";
import { recurringPaymentsQuery } from "../../paying/recurring/recurring-payment";
import { tasksQuery } from "../action-centre/task";

async function countBatchesAwaitingApproval(brandId: string, signal: AbortSignal): Promise<number> {
  // One row is enough, as the total is what counts.
  const params = { status: "awaiting_approval", page: 1, limit: 1 };
  const queryKey = vaultPaymentsKeys.batchesRoot(brandId);
  const { pagination, items } = readRecord(
    (await bankingGet(brandId, "payout-batches", { params, signal, queryKey })).data,
  );
  const { total } = readRecord(pagination);
  // Without a numeric total the returned rows are counted. With a limit of 1 that tells whether
  // something waits, not how much.
  return typeof total === "number" ? total : Array.isArray(items) ? items.length : 0;
}

/** What waits for someone in an active account. */
export function useBankingAttention(brandId: string) {
  const { user } = useFrameNavigation().viewer;
  const canSeeActionCentre = useMay("brand.actionCentre");
  const { key, fetchPage } = tasksQuery(brandId);
  // Without the right no request is sent, and `openTasks` below stays null even if the cache holds
  // tasks.
  const tasks = useQuery({
    queryKey: [...key, "open"],
    queryFn: ({ signal }) => fetchPage({ page: 1, pageSize: 20, search: "", filters: { status: "open" } }, signal),
    enabled: canSeeActionCentre,
  });
  const { query: pending, verify } = usePendingPayment(brandId);
  const batches = useQuery({
    queryKey: vaultPaymentsKeys.batchesRoot(brandId, "awaiting-approval"),
    queryFn: ({ signal }) => countBatchesAwaitingApproval(brandId, signal),
  });
  const recurringPayments = recurringPaymentsQuery(brandId);
  // The cache keeps the page of up to 100 rows; `select` derives the count from it for the present
  // viewer.
  const recurring = useQuery({
    queryKey: [...recurringPayments.key, "awaiting-approval"],
    queryFn: ({ signal }) => recurringPayments.fetchPage({ page: 1, pageSize: 100, search: "" }, signal),
    // Whoever set one up can't approve it.
    select: ({ rows }) =>
      rows.filter(({ status, createdBy }) => status === "awaitingApproval" && createdBy.id !== user.id).length,
  });
  const reads = [tasks, pending, batches, recurring];
  return {
    isLoading: reads.some(({ isLoading }) => isLoading),
    isError: reads.some(({ isLoadingError }) => isLoadingError),
    // Wider than the `isLoadingError` above: this also repeats a read whose refresh failed while
    // its older data is still in use.
    retry: () => Promise.all(reads.filter(({ isError }) => isError).map(({ refetch }) => refetch())),
    openTasks: canSeeActionCentre && tasks.data ? { count: tasks.data.rows.length, hasMore: tasks.data.hasMore } : null,
    pendingPayment: pending.data?.action ?? null,
    pendingPaymentNeedsVerification: !!pending.data?.needsVerification,
    verifyPendingPayment: () => verify.start(),
    verifyingPendingPayment: verify.isPending,
    batchesAwaitingApproval: batches.data ?? 0,
    recurringAwaitingApproval: recurring.data ?? 0,
  };
}
