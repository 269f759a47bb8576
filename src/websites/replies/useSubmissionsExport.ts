import { skipToken, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { failureCode } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { saveDownload } from "@/kernel/downloads/save-file";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { submissionsExportQuery, submissionsPath } from "../sites/site-queries";
import { WebsiteBuilderService } from "../sites/website-builder-service";

const TOO_LARGE = "export_too_large";
const CHECK_MS = 2000;

/** Which replies go into the file, under the server's names. */
type ExportedReplies = Partial<Record<"status" | "from" | "to" | "form_type" | "block_id", string>>;

/**
 * A file of form replies, which the server prepares and the browser then saves. The cache follows it, so it goes on
 * where it was when the panel is opened again, and is saved once.
 */
export function useSubmissionsExport(brandId: string, siteId: string) {
  const key = keyOfPath(`${submissionsPath(brandId, siteId)}/exports`);
  const activeKey = [...key, "active"];
  const follow = (exportId: string | null) => queryClient.setQueryData(activeKey, exportId);
  const { data: activeId } = useQuery<string | null>({ queryKey: activeKey, queryFn: skipToken, gcTime: Infinity });

  const [refusal, setRefusal] = useState<string>();
  const start = useWrite({
    write: (replies: ExportedReplies, attempt) =>
      WebsiteBuilderService.startSubmissionsExport(brandId, siteId, replies, attempt),
    onSuccess: (started) => follow(started.id),
  });
  const making = useQuery({
    ...submissionsExportQuery(brandId, siteId, activeId ?? ""),
    enabled: !!activeId,
    staleTime: 0,
    refetchInterval: ({ state }) => state.status !== "error" && state.data?.status === "making" && CHECK_MS,
  });
  const { status, canDownload, expired, errorCode } = making.data ?? {};
  const file = useQuery({
    queryKey: [...key, activeId, "file"],
    enabled: !!activeId && !!canDownload && !expired,
    staleTime: Infinity,
    async queryFn() {
      saveDownload(await WebsiteBuilderService.downloadSubmissionsExport(brandId, siteId, activeId!), "replies.csv");
      if (queryClient.getQueryData(activeKey) === activeId) follow(null);
      return true;
    },
  });

  function download(replies: ExportedReplies): void {
    follow(null);
    setRefusal(undefined);
    start(replies).catch((failure: unknown) => {
      claimFailure(failure);
      setRefusal(failureCode(failure) ?? "failed");
    });
  }
  const problem = refusal ?? (status === "failed" || expired ? errorCode || "failed" : undefined);
  const isCutOff = making.isError || file.isError;
  const isPreparing =
    start.isPending || (!!activeId && !problem && (!isCutOff || making.isFetching || file.isFetching));
  return {
    download,
    /** Goes on from what has failed; only an export that is lost is started anew. */
    tryAgain(replies: ExportedReplies): void {
      if (problem) download(replies);
      else void (making.isError ? making : file).refetch();
    },
    isPreparing,
    failure: isPreparing || !(problem || isCutOff) ? undefined : problem === TOO_LARGE ? "tooMany" : "failed",
  } as const;
}
