import { useCallback, useEffect, useRef, useState } from "react";

/** What is shown of a row's last action; `eventManagement:documents.feedback` has the words. */
type RowFeedback = "downloading" | "downloaded" | "archiving" | "archived" | "updated";

const LASTS_MS: Partial<Record<RowFeedback, number>> = {
  downloading: 8000,
  downloaded: 3000,
  archived: 3000,
  updated: 3000,
};

interface FollowingFeedback {
  kind: RowFeedback;
  after: number;
}

/** Short-lived words for rows, by the row's id. */
export function useRowFeedback() {
  const [feedback, setFeedback] = useState<Partial<Record<string, RowFeedback>>>({});
  const timers = useRef(new Map<string, ReturnType<typeof setTimeout>>());
  useEffect(() => {
    const running = timers.current;
    return () => running.forEach((timer) => clearTimeout(timer));
  }, []);

  /** `next` follows after a while; nothing clears the words. */
  const show = useCallback(function showFor(id: string, kind?: RowFeedback, next?: FollowingFeedback): void {
    clearTimeout(timers.current.get(id));
    setFeedback((all) => ({ ...all, [id]: kind }));
    const after = next?.after ?? (kind && LASTS_MS[kind]);
    if (after)
      timers.current.set(
        id,
        setTimeout(() => showFor(id, next?.kind), after),
      );
  }, []);
  return { feedback, show };
}
