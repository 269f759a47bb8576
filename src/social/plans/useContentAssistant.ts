/*
 * Starts a writing job at the content assistant and asks for its state until it has finished,
 * failed or taken too long. One `AbortController` in a ref stands for the current run; a new run
 * or unmounting aborts it, which ends the waiting and has the job cancelled.
 */
import { useEffect, useRef } from "react";
import { ShownFailure } from "@/kernel/api/failures";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import {
  ContentAssistantService,
  type ContentAssistantJob,
  type ContentJobType,
  type ContentRequests,
} from "./content-assistant";

/**
 * Counted from before the job is started and looked at between two rounds, so a run can last a
 * little longer than this.
 */
const TIME_LIMIT_MS = 90_000;

/**
 * Waits, but rejects as soon as the signal aborts, so a stopped run doesn't sit out its pause.
 */
const pause = (ms: number, signal: AbortSignal) =>
  new Promise<void>((resolve, reject) => {
    const timer = setTimeout(resolve, ms);
    signal.addEventListener("abort", () => {
      clearTimeout(timer);
      reject(signal.reason);
    });
  });

interface Options {
  /** Said where the assistant has written nothing. */
  failure: string;
  /** Words by the job's own error code. */
  failures?: Record<string, string>;
}

/**
 * Has the assistant write something: `await write({ text, instruction })` gives the finished job. A new wish stops the
 * one before, and leaving the page stops it too.
 */
export function useContentAssistant<Type extends ContentJobType>(
  brandId: string,
  jobType: Type,
  { failure, failures = {} }: Options,
) {
  const running = useRef<AbortController>(undefined);
  // Reads the ref at unmounting, so it stops whichever run is the latest by then.
  useEffect(() => () => running.current?.abort(), []);

  async function run(request: ContentRequests[Type], attempt: Attempt) {
    running.current?.abort();
    const { signal } = (running.current = new AbortController());
    const started = Date.now();
    let job = await ContentAssistantService.start(brandId, jobType, request, attempt);
    try {
      // The pauses grow by half a second: 500 ms, 1000 ms, 1500 ms and so on, up to 4000 ms from
      // the eighth round.
      for (let round = 1; job.status === "queued" || job.status === "running"; round += 1) {
        if (Date.now() - started > TIME_LIMIT_MS) throw new ShownFailure(failure);
        await pause(Math.min(500 * round, 4000), signal);
        job = (await ContentAssistantService.getJob(brandId, job.id, signal)) as typeof job;
      }
    } catch (reason) {
      // Reached by an abort, the time limit and a failed request alike. A failure to cancel is
      // swallowed, so that the caller gets the first reason.
      void ContentAssistantService.cancelJob(brandId, job.id).catch(() => {});
      throw reason;
    }
    const { result, error } = job;
    // Success without a result counts as failure. A code that has no words of its own falls back
    // to `failure`.
    if (job.status !== "succeeded" || !result) throw new ShownFailure(failures[error?.code ?? ""] ?? failure);
    return { ...job, result } as ContentAssistantJob<Type> & { result: NonNullable<typeof result> };
  }

  return useWrite({ write: run, failure: { ...failures, otherwise: failure } });
}
