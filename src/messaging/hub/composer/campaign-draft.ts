import type { MessagingCampaign } from "../messaging-records";

export function draftOf(campaign: MessagingCampaign) {
  const { id, version, name, eventId, channel, purpose, audience } = campaign;
  const { subject, preheader, body, smsBody, designDocument, designId } = campaign;
  return {
    id,
    version,
    name,
    eventId,
    channel,
    purpose,
    audience,
    subject,
    preheader,
    body,
    smsBody,
    designDocument,
    designId,
  };
}
export type CampaignDraft = ReturnType<typeof draftOf>;

/** What a save sends of the changes. The body of an e-mail that is built of blocks is the server's; a typed one ends them. */
export function changesToSend(draft: CampaignDraft, { body, ...changes }: Partial<CampaignDraft>) {
  const typed = body !== undefined && !draft.designDocument && { body, designDocument: null };
  return { ...changes, ...typed, version: draft.version };
}
