import { apiClient } from "@/kernel/api/api-client";
import { saveDownload } from "@/kernel/downloads/save-file";
import { useWrite } from "@/kernel/form/useWrite";
import { describeLogisticsFailure } from "@/workspace/describe-failure";
import { regularListsPath } from "./regular-lists";

/** Saves a made file on the user's device. The server notes who took it. */
export function useExportDownload(eventId: string, onSuccess?: () => void) {
  const path = regularListsPath(eventId);
  return useWrite({
    async write(runId: string) {
      saveDownload(await apiClient.get<Blob>(`${path}/runs/${runId}/file`, { responseType: "blob" }), "export.csv");
    },
    refreshes: { path },
    failure: describeLogisticsFailure,
    onSuccess,
  });
}
