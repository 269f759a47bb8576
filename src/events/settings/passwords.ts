/*
 * Lists, saves and deletes an event's access passwords. A draft with an id updates an existing
 * password and one without creates it, both through the same document shape.
 */
import { apiClient } from "@/kernel/api/api-client";
import { id, moment, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { toApiClock } from "../form/wall-clock";

/** Its expiry is a time at the venue, or "" for none. */
const AccessPassword = record({ id, password: text, expiresAt: moment });
export type AccessPassword = Infer<typeof AccessPassword>;
export type PasswordDraft = Omit<AccessPassword, "id"> & { id?: string };

export const passwordsQuery = (eventId: string) =>
  listQuery({ path: `events/${eventId}/relationships/passwords`, of: AccessPassword });

// All writes address the event's collection, and name the password in their body.
const pathOf = (eventId: string) => `event/${eventId}/passwords`;
/**
 * Wraps the attributes and ties them to the event, so callers pass only what identifies or changes
 * the password.
 */
const documentOf = (eventId: string, attributes: object) => ({
  data: { type: "passwords", attributes, relationships: { event: { data: { type: "event", id: eventId } } } },
});

export function savePassword(eventId: string, draft: PasswordDraft, attempt: Attempt) {
  // A draft without an expiry sends null explicitly, so an update can also remove an earlier
  // expiry. The update carries only id and expiry; the password's text is sent, trimmed, only on
  // creation.
  const expires_at = toApiClock(draft.expiresAt) || null;
  return draft.id
    ? apiClient.patch(pathOf(eventId), documentOf(eventId, { id: draft.id, expires_at }), attempt)
    : apiClient.post(pathOf(eventId), documentOf(eventId, { password: draft.password.trim(), expires_at }), attempt);
}

/**
 * Names the password by its text, unlike the update, which goes by id.
 */
export const deletePassword = (eventId: string, { password }: AccessPassword) =>
  apiClient.delete(pathOf(eventId), { data: documentOf(eventId, { password }) });
