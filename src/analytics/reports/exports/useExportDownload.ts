/*
 * Turns a finished export's task id into a browser download: it reads the task, picks its download
 * action, asks for an address and sends the browser there. A chain that stops on the way ends in a
 * ShownFailure with one of two texts.
 */
import { useTranslation } from "react-i18next";
import { downloadErrorKind, fetchExportTask, isTaskCheckRefused } from "@/kernel/downloads/export-task";
import { taskDownloadAction, useExportTaskDownload } from "@/kernel/downloads/export-task";
import { ShownFailure } from "@/kernel/api/failures";
import { useWrite } from "@/kernel/form/useWrite";
import { KEPT_DAYS } from "./transaction-exports";

/** Downloads a finished export by its task's id. */
export function useExportDownload() {
  const { t } = useTranslation("brandSales", { keyPrefix: "export.problem" });
  const { mutateAsync: askForAddress } = useExportTaskDownload();
  return useWrite({
    async write(taskId: string) {
      // Stays true when the task was read but offers no download action, so that case gets the
      // text with the days; only a caught failure can turn it into downloadFailed.
      let isRefused = true;
      try {
        const action = taskDownloadAction(await fetchExportTask(taskId));
        if (action) return location.assign(await askForAddress({ taskId, actionId: action.id }));
      } catch (failure) {
        isRefused = isTaskCheckRefused(failure) || downloadErrorKind(failure).kind !== "failed";
      }
      throw new ShownFailure(isRefused ? t("downloadRefused", { days: KEPT_DAYS }) : t("downloadFailed"));
    },
  });
}

export type ExportDownload = ReturnType<typeof useExportDownload>;
