/*
 * Takes an agreement's export from request to download. Starting one posts the chosen kind and
 * passes the new task to `follow`; `useQueuedExport` then supplies `taskId` and `task`, and the
 * finished task triggers a fresh read of the recent list. A download looks up the task's action,
 * asks for an address and sends the browser there. Failures are folded into `problem` and
 * `refusal` for the dialog.
 */
import { useMutation, useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { downloadErrorKind, fetchExportTask, isTaskFinished } from "@/kernel/downloads/export-task";
import { startedTaskOf, taskDownloadAction, useExportTaskDownload } from "@/kernel/downloads/export-task";
import { useQueuedExport } from "@/kernel/downloads/useQueuedExport";
import { agreementPath, recentExportsQuery, refusalOf } from "./portal-service";

type ExportKind = "repayments" | "advances";

/** An agreement's rows as a file that the server prepares, and the files that were asked for lately. */
export function useCapitalAgreementExport(providerId: string, agreementId: string, enabled: boolean) {
  const path = agreementPath(providerId, agreementId);
  const [kind, setKind] = useState<ExportKind>("repayments");
  const { taskId, task, checkFailed, checkAgain, follow, dismiss } = useQueuedExport({
    key: ["capital-agreement-export", providerId, agreementId],
  });
  const recent = useQuery({ ...recentExportsQuery(path), enabled });
  const address = useExportTaskDownload();

  const start = useMutation({
    mutationFn: async () => startedTaskOf(await apiClient.post(`${path}/exports`, { kind })),
    onSuccess: (started) => follow(started),
  });
  const download = useMutation({
    // The followed task is already at hand; any other id must be fetched first to learn its
    // download action. Throwing when there is none puts the mutation in its error state, which
    // surfaces as `problem`.
    async mutationFn(wanted: string) {
      const action = taskDownloadAction(wanted === taskId ? task : await fetchExportTask(wanted));
      if (!action) throw new Error("This export has no file.");
      location.assign(await address.mutateAsync({ taskId: wanted, actionId: action.id }));
    },
  });

  const taskFinished = isTaskFinished(task);
  const { refetch: retryRecent } = recent;
  // Brings the finished file into the recent list. It also runs when the dialog opens on a task
  // that has already finished.
  useEffect(() => {
    if (enabled && taskFinished) void retryRecent();
  }, [enabled, taskFinished, retryRecent]);

  const [{ reset: resetStart }, { reset: resetDownload }] = [start, download];
  // Each opening starts without old errors, while the kind and the followed task are kept. The
  // reset functions are picked out above because the mutation objects change between renders and
  // would set this effect off again and again.
  useEffect(() => {
    if (!enabled) return;
    resetStart();
    resetDownload();
  }, [enabled, resetStart, resetDownload]);

  // False unless a download failed. The kind `accessChanged` also becomes a refusal below, which
  // takes over the whole dialog.
  const downloadFailure = download.isError && downloadErrorKind(download.error).kind;
  const downloadProblem = downloadFailure && (downloadFailure === "expired" ? "expired" : "downloadFailed");
  return {
    kind,
    setKind,
    taskId,
    task,
    taskFinished,
    hasDownload: !!taskDownloadAction(task),
    checkFailed,
    checkAgain,
    isStarting: start.isPending,
    // Clears the last download error first, since it would hide a start failure in `problem`. A
    // call while a start is pending posts nothing.
    startExport(): void {
      resetDownload();
      if (!start.isPending) start.mutate();
    },
    startAnother(): void {
      resetStart();
      resetDownload();
      dismiss();
      setKind("repayments");
    },
    problem: downloadProblem || (start.isError ? "startFailed" : undefined),
    recent: recent.data ?? [],
    recentLoading: recent.isLoading,
    recentFailed: recent.isError && !recent.data?.length,
    recentStale: recent.isError && !!recent.data?.length,
    retryRecent: () => void retryRecent(),
    refusal: downloadFailure === "accessChanged" ? "notEntitled" : (refusalOf(recent.error) ?? refusalOf(start.error)),
    downloadingTaskId: download.isPending ? download.variables : undefined,
    downloadCurrent: () => void (taskId && download.mutate(taskId)),
    downloadRecent: (wanted: string) => download.mutate(wanted),
  } as const;
}

export type CapitalExport = ReturnType<typeof useCapitalAgreementExport>;
