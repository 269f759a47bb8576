// An event that a visitor starts before having an account. The platform keeps it; this browser keeps its token.
import { apiClient } from "@/kernel/api/api-client";
import { toQueryText } from "@/kernel/api/address";
import { failureStatus } from "@/kernel/api/failures";
import { contentOf } from "@/kernel/api/record";
import { browserStorage } from "@/kit/browser/stored";

export interface GuestDraft {
  /** The JSON text of the wizard's values. */
  values: string;
  displayName: string;
  templateId: string | null;
}

interface ClaimedGuestDraft {
  eventId: string;
  templateId: string | null;
}

/** Where signing in and signing up lead back to, for the draft to be taken into a brand. */
export const GUEST_HANDOFF_PATH = "/start";

const TOKEN_KEY = "guest-event-draft";

const hasGuestDraftHandoff = (): boolean => !!browserStorage.read(TOKEN_KEY);

async function post<Data>(step: string, attributes: object = {}): Promise<Data> {
  const body = { data: { attributes: { ...attributes, token: browserStorage.read(TOKEN_KEY) } } };
  try {
    return contentOf((await apiClient.post(`guest-event-drafts/${step}`, body)).data) as Data;
  } catch (failure) {
    if (failureStatus(failure) === 410) browserStorage.remove(TOKEN_KEY);
    throw failure;
  }
}

export async function saveGuestDraft(draft: GuestDraft): Promise<void> {
  browserStorage.write(TOKEN_KEY, (await post<{ token: string }>("save", draft)).token);
}

export async function fetchPendingGuestDraft(): Promise<GuestDraft | null> {
  if (!hasGuestDraftHandoff()) return null;
  return post<GuestDraft>("pending").catch((failure: unknown) =>
    hasGuestDraftHandoff() ? Promise.reject(failure) : null,
  );
}

/** Makes the waiting draft the signed-in user's. Nothing about a draft ever keeps somebody from signing in. */
export const claimPendingGuestDraft = async (): Promise<GuestDraft | null> =>
  hasGuestDraftHandoff() ? post<GuestDraft>("claim").catch(() => null) : null;

export async function claimGuestDraftIntoBrand(brandId: string): Promise<ClaimedGuestDraft> {
  const claimed = await post<ClaimedGuestDraft>("claim-into-brand", { brandId });
  browserStorage.remove(TOKEN_KEY);
  return claimed;
}

export const continueClaimedDraftPath = ({ eventId, templateId }: ClaimedGuestDraft): string =>
  `/events/new?${toQueryText({ eventId, template: templateId })}`;

/** Turns the waiting draft into an event of the brand, and gives the path at which the wizard continues it. */
export async function guestDraftContinuePath(brandId: string | undefined): Promise<string | null> {
  if (!brandId || !hasGuestDraftHandoff()) return null;
  return claimGuestDraftIntoBrand(brandId).then(continueClaimedDraftPath, () => null);
}
