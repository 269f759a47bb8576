/*
 * Holds the requests that change an event's sponsor showcase, and the draft a sponsor form works
 * on. All requests share the event's base path, and the query key returned beside them tells
 * callers what to refresh afterwards.
 */
import { apiClient } from "@/kernel/api/api-client";
import { toSnakeCase } from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";
import { readWebAddress } from "@/kit/values/web-address";
import { sponsorShowcasePath, sponsorShowcaseQueryKey, type EventSponsor } from "../event-sponsors";

export const SPONSOR_TIERS = ["headline", "gold", "silver", "bronze", "media", "partner"];

/**
 * The version goes from the loaded sponsor through the draft into the update, so the request
 * states which version was edited. A new sponsor has none.
 */
export const draftOf = (sponsor?: EventSponsor) => ({
  sponsorName: sponsor?.name ?? "",
  tier: sponsor?.tier ?? "partner",
  logoUrl: sponsor?.logoUrl ?? "",
  websiteUrl: sponsor?.websiteUrl ?? "",
  showOnEventPage: sponsor?.showOnEventPage ?? true,
  showOnTickets: sponsor?.showOnTickets ?? false,
  version: sponsor?.version,
});
export type SponsorDraft = ReturnType<typeof draftOf>;

export function sponsorWrites(eventId: string) {
  const base = sponsorShowcasePath(eventId);
  return {
    refreshes: { queryKey: sponsorShowcaseQueryKey(eventId) },
    // An id means an update, no id a new sponsor. The name is trimmed here, and an address that
    // can't be read is sent as "".
    save(draft: SponsorDraft, id: string | undefined, attempt: Attempt) {
      const websiteUrl = readWebAddress(draft.websiteUrl) ?? "";
      const body = toSnakeCase({ ...draft, sponsorName: draft.sponsorName.trim(), websiteUrl });
      return id
        ? apiClient.patch(`${base}/sponsors/${id}`, body, attempt)
        : apiClient.post(`${base}/sponsors`, body, attempt);
    },
    // Toggles from the state passed in: a hidden sponsor is sent as "confirmed", any other as
    // "hidden". Callers must therefore offer hiding only for confirmed sponsors.
    toggleHidden: ({ id, hidden, version }: EventSponsor, attempt: Attempt) =>
      apiClient.patch(`${base}/sponsors/${id}`, { status: hidden ? "confirmed" : "hidden", version }, attempt),
    remove: ({ id }: EventSponsor) => apiClient.delete(`${base}/sponsors/${id}`),
    // Position is given by place in the array alone, so the list must be complete and in its final
    // order.
    reorder: (sponsors: EventSponsor[]) =>
      apiClient.put(`${base}/order`, { sponsor_ids: sponsors.map(({ id }) => id) }),
    tie: (ticketTypeId: string, sponsorIds: string[]) =>
      apiClient.put(`${base}/ticket-types/${ticketTypeId}`, { sponsor_ids: sponsorIds }),
  };
}
