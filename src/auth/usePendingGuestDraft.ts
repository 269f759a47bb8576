import { useQuery } from "@tanstack/react-query";
import { fetchPendingGuestDraft } from "./guest-draft-service";

export const guestDraftKeys = { all: ["guest-event-drafts"], pending: ["guest-event-drafts", "pending"] } as const;

/** The event that was started in this browser before signing in, and isn't in a brand yet. */
export const usePendingGuestDraft = (enabled: boolean) =>
  useQuery({ queryKey: guestDraftKeys.pending, queryFn: fetchPendingGuestDraft, enabled, staleTime: 60_000 });
