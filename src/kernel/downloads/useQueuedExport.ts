import { skipToken, useMutation, useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useLocale } from "../format/useLocale";
import { useAppSelector } from "../store/store";
import {
  downloadProblemCode,
  exportTaskRefetchInterval,
  exportTaskRetry,
  exportTaskRetryDelay,
  fetchExportTask,
  isTaskCheckRefused,
  isTaskFinished,
  startProblemCode,
  taskDownloadAction,
  useExportTaskDownload,
  type QueuedExportTask,
} from "./export-task";
import { useStoredExportTask } from "./useStoredExportTask";

interface QueuedExportOptions {
  /** The kind of export, then what it is of: `["event-list-export", eventId, "rsvp"]`. Each user follows their own. */
  key: readonly [name: string, ...of: (string | number)[]];
  /** Asks for the file, in the interface's language; gives the task's id. A form that asks by itself calls `follow`. */
  start?: (locale: string) => Promise<string | number>;
  /** A task that fails this test is another export's, and is forgotten. */
  matches?: (task: QueuedExportTask) => boolean;
}

/** A file that the server prepares in the background: started, followed across reloads, and downloaded. */
export function useQueuedExport({ key: [name, ...of], start, matches }: QueuedExportOptions) {
  const locale = useLocale();
  const userId = useAppSelector((state) => state.auth.realUser?.id) ?? "signed-out";
  const key = [name, userId, ...of].join(":");
  const { taskId, startedAt, remember, forgetStored } = useStoredExportTask(key);
  const [trouble, setTrouble] = useState<{ key: string; code: string }>();

  const check = useQuery({
    queryKey: ["queued-export", key, taskId],
    queryFn: taskId ? () => fetchExportTask(taskId, (summary) => summary) : skipToken,
    refetchInterval: exportTaskRefetchInterval,
    retry: exportTaskRetry,
    retryDelay: exportTaskRetryDelay,
  });
  const isForeign = !!check.data && matches?.(check.data) === false;
  const task = isForeign ? undefined : check.data;
  const checkRefused = isTaskCheckRefused(check.error);
  useEffect(() => {
    if (isForeign) remember(null);
    else if (checkRefused) forgetStored();
  }, [isForeign, checkRefused, remember, forgetStored]);

  // All inside the function: its answer belongs to the key that it started under.
  const starting = useMutation({
    mutationFn: async () =>
      start?.(locale).then(
        (id) => remember(String(id)),
        (failure: unknown) => setTrouble({ key, code: startProblemCode(failure) }),
      ),
  });
  const download = useExportTaskDownload();

  return {
    taskId: isForeign ? null : taskId,
    task,
    startedAt,
    checkFailed: check.isError,
    checkRefused,
    /** Why the last start or download failed. */
    problem: trouble?.key === key ? trouble.code : null,
    isStarting: starting.isPending,
    /** The server is at work on it. */
    isRunning: !!taskId && !checkRefused && (task ? !isTaskFinished(task) : !check.isError),
    isDownloading: download.isPending,
    startExport(): void {
      setTrouble(undefined);
      if (!starting.isPending) starting.mutate();
    },
    downloadFile(): void {
      const action = taskDownloadAction(task);
      if (!task || !action) return setTrouble({ key, code: "notDownloadable" });
      setTrouble(undefined);
      download.mutate(
        { taskId: task.id, actionId: action.id },
        {
          onSuccess: (address) => location.assign(address),
          onError: (failure) => setTrouble({ key, code: downloadProblemCode(failure) }),
        },
      );
    },
    checkAgain: () => void check.refetch(),
    /** Follows a task that was started elsewhere; one that a link names has no known start. */
    follow: remember,
    dismiss(): void {
      setTrouble(undefined);
      remember(null);
    },
  };
}

export type QueuedExport = ReturnType<typeof useQueuedExport>;
