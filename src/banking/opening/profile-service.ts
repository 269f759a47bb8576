/*
 * Reads and writes one brand's financial profile through `apiClient`. The profile and request
 * queries run what comes back through a schema before React Query caches it, and they build their
 * keys with `profileKey`. Saving, submitting and uploading all carry a revision: `saveApplication`
 * returns the new one, and the caller passes it on to the writes that follow. Calls that concern
 * the bank itself go under `providerPath`, the rest directly under `profilePath`.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { id, readAnswer, record, text, UnreadableAnswer, type Version } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { holdsSecret } from "@/kernel/cache/query-options";
import type { Attempt } from "@/kernel/form/useWrite";
import { bankingKey } from "../banking-keys";
import type { ConsentDraft } from "./consent";
import { FinancialProfileResponse, ProviderRequest, type Application } from "./profile";
import { PROVIDER } from "./profile-status";

const profilePath = (brandId: string) => `brand/${brandId}/financial-profile`;
const providerPath = (brandId: string, path: string) => `${profilePath(brandId)}/providers/${PROVIDER}/${path}`;

export const profileKey = bankingKey("financial-profile");

export const profileQuery = (brandId: string) =>
  queryOptions({
    queryKey: profileKey(brandId, "application"),
    // Handing on `signal` lets React Query abort the request when the query is cancelled.
    queryFn: async ({ signal }) =>
      readAnswer(FinancialProfileResponse, await apiClient.get(profilePath(brandId), { signal })),
    ...holdsSecret,
  });

export const requestsQuery = (brandId: string) =>
  queryOptions({
    queryKey: profileKey(brandId, "requests"),
    async queryFn({ signal }) {
      // The default `items` stands before the spread, so a list that is sent replaces it, and an
      // answer without one still gives `readPage` an empty list.
      const { data } = await apiClient.get<object>(`${profilePath(brandId)}/requests`, { signal });
      return readPage(ProviderRequest, { items: [], ...data }).rows;
    },
    ...holdsSecret,
  });

export const industriesQuery = (brandId: string) =>
  listQuery({ path: providerPath(brandId, "industry-categories"), of: record({ code: text, name: text }) });

/** Answers the new revision. */
export async function saveApplication(
  brandId: string,
  revision: Version | null,
  application: unknown,
  attempt: Attempt,
): Promise<Version> {
  const answer = await apiClient.post(profilePath(brandId), { revision, application }, attempt);
  const saved = readAnswer(FinancialProfileResponse, answer).application?.revision;
  // The next write needs the revision, so an answer without one is a failure for the caller,
  // although the post itself has been answered.
  if (saved === undefined || saved === null) throw new UnreadableAnswer("Financial profile revision was not returned.");
  return saved;
}

export const submitApplication = (brandId: string, revision: Version, consent: ConsentDraft | null) =>
  apiClient.post(providerPath(brandId, "submit"), { revision, consent });

export interface DocumentSubject {
  tag: string;
  /** Whose it is: a person's `local_id`. */
  subjectReference?: string;
  subjectLevel?: "primary" | "secondary";
  /** The bank's request that it answers. */
  requestId?: string;
}

const Uploaded = record({ document: record({ publicId: id, filename: text }) });

/**
 * The id of the stored document comes back as `publicId`. The file goes as multipart form data,
 * with the profile's id and revision beside it.
 */
export async function uploadDocument(brandId: string, profile: Application, file: File, subject: DocumentSubject) {
  const body = new FormData();
  const parts = {
    file,
    profile_id: profile.id,
    revision: String(profile.revision),
    tag: subject.tag,
    subject_reference: subject.subjectReference,
    subject_level: subject.subjectLevel,
    request_id: subject.requestId,
  };
  // `append` would send an undefined value as the word "undefined", so the subject's optional
  // parts are left out when they are missing or empty.
  for (const [name, value] of Object.entries(parts)) if (value) body.append(name, value);
  return readAnswer(Uploaded, await apiClient.post(`${profilePath(brandId)}/documents`, body)).document;
}

/**
 * The id is encoded so that a slash in it can't split the path into further segments.
 */
export const answerRequest = (brandId: string, requestId: string, answer: object) =>
  apiClient.post(`${profilePath(brandId)}/requests/${encodeURIComponent(requestId)}/answer`, answer);

export const requestPrimaryContactChange = (brandId: string, change: object) =>
  apiClient.post(providerPath(brandId, "primary-contact"), change);
