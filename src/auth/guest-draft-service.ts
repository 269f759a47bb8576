// An event that a visitor starts before having an account. The platform keeps it; this browser keeps its token.
import { apiClient } from "@/kernel/api/api-client";
import { toQueryText } from "@/kernel/api/address";
import { failureStatus } from "@/kernel/api/failures";
import { textOrNull } from "@/kernel/api/fallback-fields";
import { id, readAnswer, readSaved, record, text, UnreadableAnswer, type Infer } from "@/kernel/api/record";
import { browserStorage } from "@/kit/browser/stored";

const GuestDraft = record({
  /** The JSON text of the wizard's values. */
  values: text,
  displayName: text,
  templateId: textOrNull,
});
export type GuestDraft = Infer<typeof GuestDraft>;

const ClaimedGuestDraft = record({ eventId: id, templateId: textOrNull });
type ClaimedGuestDraft = Infer<typeof ClaimedGuestDraft>;

/** Where signing in and signing up lead back to, for the draft to be taken into a brand. */
export const GUEST_HANDOFF_PATH = "/start";

const TOKEN_KEY = "guest-event-draft";

const hasGuestDraftHandoff = (): boolean => !!browserStorage.read(TOKEN_KEY);

async function post(step: string, attributes: object = {}) {
  const body = { data: { attributes: { ...attributes, token: browserStorage.read(TOKEN_KEY) } } };
  try {
    return await apiClient.post(`guest-event-drafts/${step}`, body);
  } catch (failure) {
    const status = failureStatus(failure);
    // Where it goes into a brand, that may be what is missing.
    if (status === 410 || (status === 404 && step !== "claim-into-brand")) browserStorage.remove(TOKEN_KEY);
    throw failure;
  }
}

export async function saveGuestDraft(draft: GuestDraft): Promise<void> {
  const answer = await post("save", draft);
  const { token } = readSaved(record({ token: id }), answer, { token: browserStorage.read(TOKEN_KEY) });
  if (!token) throw new UnreadableAnswer("The answer lacks the draft's token.");
  browserStorage.write(TOKEN_KEY, token);
}

const askForDraft = async (step: string) => readSaved(GuestDraft, await post(step), null);

export async function fetchPendingGuestDraft(): Promise<GuestDraft | null> {
  if (!hasGuestDraftHandoff()) return null;
  return askForDraft("pending").catch((failure: unknown) => (hasGuestDraftHandoff() ? Promise.reject(failure) : null));
}

/** Makes the waiting draft the signed-in user's. Nothing about a draft ever keeps somebody from signing in. */
export const claimPendingGuestDraft = async (): Promise<GuestDraft | null> =>
  hasGuestDraftHandoff() ? askForDraft("claim").catch(() => null) : null;

export async function claimGuestDraftIntoBrand(brandId: string): Promise<ClaimedGuestDraft> {
  const claimed = readAnswer(ClaimedGuestDraft, await post("claim-into-brand", { brandId }));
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
