// Files that the server prepares in the background. Each feature starts its own; all are followed and fetched alike.
import { useMutation } from "@tanstack/react-query";
import { apiClient } from "../api/api-client";
import { failureCode, failureStatus, isPassingFailure } from "../api/failures";
import { toHttpUrl } from "../api/loose-values";

export interface ExportAction<Summary = unknown> {
  id: string;
  type: string;
  /** What the file holds, in the words of the feature that asked for it. */
  summary?: Summary;
}

export interface QueuedExportTask<Summary = unknown> {
  id: string;
  type: string;
  status: "queued" | "running" | "completed" | "failed";
  /** From 0 to 100. */
  progress: number;
  actions: ExportAction<Summary>[];
}

export async function fetchExportTask<Summary = undefined>(
  taskId: string,
  readSummary?: (summary: unknown) => Summary,
): Promise<QueuedExportTask<Summary>> {
  const { data: task } = (await apiClient.get<{ data: QueuedExportTask }>(`export-tasks/${encodeURIComponent(taskId)}`))
    .data;
  return { ...task, actions: task.actions.map((action) => ({ ...action, summary: readSummary?.(action.summary) })) };
}

export const isTaskFinished = (task: QueuedExportTask | undefined): boolean =>
  task?.status === "completed" || task?.status === "failed";

export const taskDownloadAction = <Summary>(
  task: QueuedExportTask<Summary> | undefined,
): ExportAction<Summary> | undefined =>
  task?.status === "completed" ? task.actions.find(({ type }) => type === "download") : undefined;

/** The task is gone, or somebody else's: asking again won't help. */
export const isTaskCheckRefused = (failure: unknown): boolean => [403, 404, 410].includes(failureStatus(failure) ?? 0);

interface TaskQuery {
  state: { data?: QueuedExportTask; status: string; dataUpdateCount: number };
}

/** Quick at first, for most exports are small; a check that failed for good waits for the user. */
export const exportTaskRefetchInterval = ({ state }: TaskQuery): number | false =>
  state.status === "error" || isTaskFinished(state.data) ? false : Math.min(500 * (state.dataUpdateCount + 1), 5000);

export const exportTaskRetry = (failures: number, failure: unknown): boolean =>
  failures < 3 && isPassingFailure(failure);

export const exportTaskRetryDelay = (failures: number): number => 1000 * 2 ** failures;

/** Asks for the address of a finished task's file, which works once. */
export const useExportTaskDownload = () =>
  useMutation({
    mutationFn: async ({ taskId, actionId }: { taskId: string; actionId: string }) => {
      const { data } = await apiClient.post<{ data: { url: string } }>(`export-tasks/${taskId}/actions/${actionId}`);
      // The window is sent there.
      const address = toHttpUrl(data.data.url);
      if (!address) throw new Error("The download has no web address.");
      return address;
    },
  });

const kindOfCode = {
  export_expired: "expired",
  access_changed: "accessChanged",
  download_unavailable: "downloadUnavailable",
  not_yours: "notYours",
  not_downloadable: "notDownloadable",
} as const;

type DownloadErrorKind = (typeof kindOfCode)[keyof typeof kindOfCode] | "downloadRefused" | "failed";

export function downloadErrorKind(failure: unknown): { kind: DownloadErrorKind } {
  const known = Object.entries(kindOfCode).find(([code]) => code === failureCode(failure));
  return { kind: known?.[1] ?? (failureStatus(failure) === 403 ? "downloadRefused" : "failed") };
}
