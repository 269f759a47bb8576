/*
 * Keeps the state of a brand's transaction export: the queued export that is followed, whether its
 * dialog is open, and what went wrong with an export named in the address. A linked task id is
 * checked first. A task that belongs to the brand is then followed and opens the dialog; anything
 * else becomes a problem that the caller can show and dismiss.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useLocation, useNavigate } from "react-router";
import { exportTaskRetry, exportTaskRetryDelay } from "@/kernel/downloads/export-task";
import { fetchExportTask, isTaskCheckRefused } from "@/kernel/downloads/export-task";
import { queryClient } from "@/kernel/cache/query-client";
import { useQueuedExport } from "@/kernel/downloads/useQueuedExport";
import { belongsTo } from "./transaction-exports";

type LinkProblem = "failed" | "notFound" | "notAllowed";
const LINK_PARAMETER = "export";

async function checkLinkedTask(brandId: string, taskId: string, isAllowed: boolean): Promise<LinkProblem | null> {
  if (!isAllowed) return "notAllowed";
  // A task id is a positive whole number without leading zeros: "42" goes on, while "0", "042" and
  // "4a" count as not found without a request.
  if (!/^[1-9]\d*$/.test(taskId)) return "notFound";
  try {
    const task = await queryClient.fetchQuery({
      queryKey: ["linked-export", brandId, taskId],
      queryFn: () => fetchExportTask(taskId, (summary) => summary),
      retry: exportTaskRetry,
      retryDelay: exportTaskRetryDelay,
      staleTime: 0,
    });
    return belongsTo(brandId, task) ? null : "notFound";
  } catch (failure) {
    return isTaskCheckRefused(failure) ? "notFound" : "failed";
  }
}

/** Opens the export that the address names, as the link in an e-mail does, and takes it out of the address. */
function useExportTaskFromLink(brandId: string, isAllowed: boolean, onFound: (taskId: string) => void) {
  const { search, hash } = useLocation();
  const navigate = useNavigate();
  const [problem, setProblem] = useState<LinkProblem | null>(null);
  const taskId = new URLSearchParams(search).get(LINK_PARAMETER);

  // As an effect event this reads the current search, hash and onFound without making them
  // dependencies, so a change to another query parameter doesn't check the task again. The
  // parameter is removed after a failed check too, and the problem outlives it in state.
  const settle = useEffectEvent((id: string, found: LinkProblem | null) => {
    setProblem(found);
    if (!found) onFound(id);
    const rest = new URLSearchParams(search);
    rest.delete(LINK_PARAMETER);
    void navigate({ search: rest.toString(), hash }, { replace: true });
  });
  useEffect(() => {
    if (taskId === null) return undefined;
    // Cleared on unmount and when a dependency changes, so a late answer for an earlier brand or
    // task can't settle.
    let isWanted = true;
    void checkLinkedTask(brandId, taskId, isAllowed).then((found) => isWanted && settle(taskId, found));
    return () => void (isWanted = false);
  }, [brandId, taskId, isAllowed]);

  return { problem, dismissProblem: () => setProblem(null) };
}

/** The export that the brand's sales page follows, and whether its dialog is open. */
export function useTransactionExport(brandId: string, isAllowed: boolean) {
  const [isOpen, setOpen] = useState(false);
  const file = useQueuedExport({
    key: ["brand-transactions-export", brandId],
    matches: (task) => belongsTo(brandId, task),
  });
  const link = useExportTaskFromLink(brandId, isAllowed, (taskId) => {
    file.follow(taskId, null);
    setOpen(true);
  });
  return { brandId, isAllowed, file, link, isOpen, setOpen };
}

export type TransactionExportState = ReturnType<typeof useTransactionExport>;
