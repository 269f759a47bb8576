/*
 * Posts a writing job for a brand, then polls it by its id until it succeeds, fails or runs out of
 * time. `jobId` joins the two halves: the write sets it once the answer is in, and polling is
 * enabled only while it isn't empty.
 */
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useWrite } from "@/kernel/form/useWrite";
import { messagingPath, toMessagingBody } from "../messaging-api";
import { AssistantJob, type Channel } from "../messaging-records";

const isAtWork = ({ status }: AssistantJob) => status === "queued" || status === "running";

/** Starts one of Orin's writing jobs and waits for it. A new run takes the last one's place. */
export function useAssistantJob(brandId: string, fallback: string) {
  const [jobId, setJobId] = useState("");
  const [askedFor, setAskedFor] = useState<Channel>();
  const start = useWrite({
    async write(input: { channel: Channel } & Record<string, unknown>, attempt) {
      // Cleared before the request goes out, so that the last run's job is no longer polled while
      // the new one starts.
      setJobId("");
      setAskedFor(input.channel);
      return readAnswer(
        AssistantJob,
        await apiClient.post(messagingPath(brandId, "assistant"), toMessagingBody(input), attempt),
      );
    },
    failure: fallback,
    onSuccess: ({ id }) => setJobId(id),
  });
  const job = usePolledQuery(
    { ...recordQuery({ path: messagingPath(brandId, "assistant", jobId), of: AssistantJob }), enabled: !!jobId },
    { isBusy: isAtWork, every: 1000, limit: 90_000 },
  );
  const { data, isError, hasTimedOut } = job;
  const result = data?.status === "succeeded" ? data.result : null;
  // A job that has ended without success counts as failed too. With no data and no error yet it is
  // still waiting.
  const hasFailed = !result && (isError || hasTimedOut || (!!data && !isAtWork(data)));
  return {
    isWorking: start.isPending || (!!jobId && !result && !hasFailed),
    result,
    askedFor,
    error: hasFailed ? data?.error || fallback : null,
    run: start.start,
  };
}
