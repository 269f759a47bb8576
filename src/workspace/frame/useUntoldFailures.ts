import type { Query } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { isPassingFailure } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { shownFailures } from "@/kit/status/LoadState";

/** The time in which a section says by itself that it didn't load. */
const OWN_WORDS_MS = 300;

/** A list that a section only draws on: without it, an act has no date and a person no tasks. */
const isUntold = ({ meta, state: { data, status, error } }: Query): boolean =>
  !!(meta?.collection ?? meta?.isDrawnOn) &&
  status === "error" &&
  !data &&
  isPassingFailure(error) &&
  !shownFailures.has(error!);

const untold = { type: "active", predicate: isUntold } as const;

/** Whether the open section lacks a list and doesn't say so, and how to read it again. */
export function useUntoldFailures() {
  const [isLacking, setLacking] = useState(false);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    function look() {
      timer = undefined;
      setLacking(queryClient.getQueryCache().findAll(untold).length > 0);
    }
    const stop = queryClient.getQueryCache().subscribe(() => void (timer ??= setTimeout(look, OWN_WORDS_MS)));
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, []);
  return { isLacking, refetch: () => queryClient.refetchQueries(untold) };
}
