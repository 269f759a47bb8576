// Files that the server prepares in the background. Each feature starts its own; all are followed and fetched alike.
import { useMutation } from "@tanstack/react-query";
import { toWebAddress } from "@/kit/values/web-address";
import { apiClient } from "../api/api-client";
import { failureCode, failureStatus, isPassingFailure } from "../api/failures";
import { readList, readRecord, readResource, readText } from "../api/loose-values";
import { contentOf, id, readAnswer, record } from "../api/record";
import { appConfig } from "../config";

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

/** The platform has words of its own for work that goes on, so only an end is known by its word. */
function readStatus(sent: unknown): QueuedExportTask["status"] {
  const status = readText(sent)?.toLowerCase() || "queued";
  if (status === "queued") return status;
  if (/^(complete|finish|succe|done|ready)/.test(status)) return "completed";
  return /fail|error|cancel|abort|expire|reject|stop/.test(status) ? "failed" : "running";
}

export async function fetchExportTask<Summary = undefined>(
  taskId: string,
  readSummary?: (summary: unknown) => Summary,
): Promise<QueuedExportTask<Summary>> {
  const answer = await apiClient.get<unknown>(`export-tasks/${encodeURIComponent(taskId)}`);
  const task = readResource(contentOf(answer.data));
  return {
    id: readText(task.id) ?? taskId,
    type: readText(task.type) ?? "",
    status: readStatus(task.status),
    progress: Math.min(100, Math.max(0, Number(task.progress) || 0)),
    actions: readList(task.actions)
      .map(readRecord)
      .map(({ id, type, summary }) => ({ id: String(id), type: String(type), summary: readSummary?.(summary) })),
  };
}

const StartedExport = record({ taskId: id }, { otherNames: { taskId: "id" } });

/** The id of the task that a request for a file has started. */
export const startedTaskOf = (answer: { data: unknown }): string => readAnswer(StartedExport, answer).taskId;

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

/** The window is sent there, so it must be the platform's own download path and nothing more. */
export function toTrustedDownload(sent: unknown): string {
  const address = toWebAddress(sent);
  if (!address) throw new Error("The download link was missing.");
  const own = `${new URL(appConfig.API_BASE, location.href).origin}/api/exports/download/`;
  if (!address.startsWith(own) || !/^[a-f\d]{64}$/.test(address.slice(own.length)))
    throw new Error("The download link was not a trusted export address.");
  return address;
}

/** Asks for the address of a finished task's file, which works once. */
export const useExportTaskDownload = () =>
  useMutation({
    mutationFn: async ({ taskId, actionId }: { taskId: string; actionId: string }) => {
      const { data } = await apiClient.post(`export-tasks/${taskId}/actions/${actionId}`);
      return toTrustedDownload(readRecord(contentOf(data)).url);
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

const startProblems: Record<number, string> = {
  400: "invalid",
  403: "noAccess",
  409: "starting",
  429: "tooMany",
  503: "notPrepared",
};

export const startProblemCode = (failure: unknown): string => startProblems[failureStatus(failure) ?? 0] ?? "failed";

export function downloadProblemCode(failure: unknown): string {
  const { kind } = downloadErrorKind(failure);
  if (failureStatus(failure) === 410 && kind !== "expired") return "linkUsed";
  return kind === "downloadRefused" ? "noAccess" : kind;
}
