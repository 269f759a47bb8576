import { useEffect, useEffectEvent, useRef, useState } from "react";
import { saveGuestDraft, type GuestDraft } from "@/auth/guest-draft-service";
import { guestDraftKeys } from "@/auth/usePendingGuestDraft";
import { queryClient } from "@/kernel/cache/query-client";
import { tabStorage } from "@/kit/browser/stored";

const DELAY_MS = 1200;
const UNSENT_KEY = "guest-event-unsent";

/** The values that a reload came in the way of: typed in this tab, and not yet with the platform. */
export const unsentValues = (): string | null => tabStorage.read(UNSENT_KEY);

export type SaveState = "idle" | "saving" | "failed" | "saved";

/** Saves the draft once typing pauses, when the page is left, and when the connection is back after a failure. */
export function useGuestAutosave(draft: GuestDraft) {
  const [outcome, setOutcome] = useState<{ of?: string; state: SaveState }>(() => ({
    of: unsentValues() ? undefined : draft.values,
    state: "idle",
  }));
  const state = outcome.of === draft.values ? outcome.state : "saving";
  const queue = useRef(Promise.resolve(true));

  /** One save at a time: the first one brings the token that makes the others the same draft. */
  function save(): Promise<boolean> {
    setOutcome({ of: draft.values, state: "saving" });
    queue.current = queue.current.then(async () => {
      const isSaved = await saveGuestDraft(draft).then(
        () => true,
        () => false,
      );
      if (isSaved) queryClient.setQueryData(guestDraftKeys.pending, draft);
      if (isSaved && unsentValues() === draft.values) tabStorage.remove(UNSENT_KEY);
      setOutcome((now) => (now.of === draft.values ? { ...now, state: isSaved ? "saved" : "failed" } : now));
      return isSaved;
    });
    return queue.current;
  }

  const catchUp = useEffectEvent(() => void ((outcome.of !== draft.values || state === "failed") && save()));
  useEffect(() => {
    if (state === "saving" || state === "failed") tabStorage.write(UNSENT_KEY, draft.values);
    else tabStorage.remove(UNSENT_KEY);
  }, [draft.values, state]);
  useEffect(() => {
    const timer = setTimeout(catchUp, DELAY_MS);
    return () => clearTimeout(timer);
  }, [draft.values]);
  useEffect(() => {
    const listening = new AbortController();
    addEventListener("online", () => catchUp(), listening);
    document.addEventListener("visibilitychange", () => catchUp(), listening);
    return () => {
      listening.abort();
      catchUp();
    };
  }, []);

  return { state, save };
}
