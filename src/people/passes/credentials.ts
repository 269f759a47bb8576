/*
 * Reads, creates, updates and deletes the credentials of an event through the API. Answers are
 * read by the Credential record, and what is sent is wrapped by `toResource`. Creating and listing
 * go by the event's path, while updating and deleting address a credential by its id alone.
 */
import { apiClient } from "@/kernel/api/api-client";
import { textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { id, list, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { layOver } from "@/kernel/form/form-values";
import type { Attempt } from "@/kernel/form/useWrite";
import { currentOf } from "@/kernel/lists/current-of";

/** A wristband or badge, which some tickets and add-ons give their buyers, or a pass type the people at work. */
const Credential = record({
  id,
  code: text,
  type: textOr("badge"),
  ticketTypes: list(text),
  addons: list(text),
  imageURL: text,
  active: trueUnlessDenied,
});
export type Credential = Infer<typeof Credential>;
export type CredentialDraft = Omit<Credential, "id">;

export const CREDENTIAL_TYPES = ["wristband", "badge"] as const;

/**
 * The code is left for the caller to fill in: PassTypeForm makes "CREW" of a type named " Crew ".
 */
export const freshCredential: CredentialDraft = {
  code: "",
  type: "badge",
  ticketTypes: [],
  addons: [],
  imageURL: "",
  active: true,
};

/**
 * PassTypeForm spells out the same path to refresh the list, so the two have to change together.
 */
const pathOf = (eventId: string) => `event/${eventId}/credentials`;

export const credentialsQuery = (eventId: string) => listQuery({ path: pathOf(eventId), of: Credential });

/**
 * The id is taken out to stand beside the attributes. A draft has none, and JSON leaves an
 * undefined one out.
 */
const toResource = (eventId: string, { id: credentialId, ...attributes }: CredentialDraft & { id?: string }) => ({
  data: { type: "credentials", id: credentialId, attributes: { eventId, ...attributes } },
});

export const createCredential = async (eventId: string, draft: CredentialDraft, attempt?: Attempt) =>
  readAnswer(Credential, await apiClient.post(pathOf(eventId), toResource(eventId, draft), attempt));

/** An update carries the whole credential, so the changes go onto the server's copy of this moment. */
export async function updateCredential(
  eventId: string,
  { values, saved }: Record<"values" | "saved", Credential>,
  attempt?: Attempt,
) {
  // `staleTime: 0` makes this ask the server even if the list is already in the cache.
  const all = await queryClient.fetchQuery({ ...credentialsQuery(eventId), staleTime: 0 });
  const credential = layOver(currentOf(all, saved), saved, values);
  return apiClient.put(`event/credentials/${credential.id}/`, toResource(eventId, credential), attempt);
}

export const deleteCredential = ({ id: credentialId }: Pick<Credential, "id">, attempt?: Attempt) =>
  apiClient.delete(`event/credentials/${credentialId}/`, attempt);
