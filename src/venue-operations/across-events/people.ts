/*
 * Holds the shapes and requests for a brand's people: the paged list, one person's details, and
 * the writes to their profile and page link. All paths grow from the same base, and the ref from a
 * list row is what identifies the person in each request after it.
 */
import { apiClient } from "@/kernel/api/api-client";
import { id, list, number, optional, readSaved, record, text, whereSent, type Infer } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { PersonRecord } from "@/people/usePeopleLabels";

const BrandPerson = record({
  /** Names the person's row at their latest event: "crew:12". */
  ref: id,
  name: text,
  /** How many they have worked. */
  events: number,
  latestEvent: record({ name: text }),
  /** "crew" or "volunteer". */
  kinds: list(text),
  record: PersonRecord,
  skills: list(text),
});
export type BrandPerson = Infer<typeof BrandPerson>;

const PersonProfile = record({
  skills: list(text),
  /** They have shown that they are as old as this. */
  minimumAge: optional(number),
  version: number,
});
export type PersonProfile = Infer<typeof PersonProfile>;

/**
 * What is wrapped in whereSent may be absent from an answer, so readers have to check for the
 * record and worked before they use them.
 */
const PersonDetail = record({
  name: text,
  email: text,
  phone: text,
  role: text,
  profile: PersonProfile,
  ...whereSent({ record: PersonRecord, worked: list(record({ id, name: text, startsOn: text })) }),
});
export type PersonDetail = Infer<typeof PersonDetail>;

export const peoplePath = (brandId: string) => `brand/${brandId}/people`;

export const peopleQuery = (brandId: string) => pagedQuery({ path: peoplePath(brandId), of: BrandPerson });

/**
 * The ref holds a colon, so it is encoded: crew:12 becomes crew%3A12 and stays one segment of the
 * path.
 */
const personPath = (brandId: string, personRef: string) => `${peoplePath(brandId)}/${encodeURIComponent(personRef)}`;

export const personQuery = (brandId: string, personRef: string) =>
  recordQuery({ path: personPath(brandId, personRef), of: PersonDetail });

/**
 * Only the parts of the profile that changed need to be given, but the expected version is
 * required each time. The answer is read as a profile.
 */
export const saveProfile = async (
  brandId: string,
  personRef: string,
  changes: { skills?: string[]; minimum_age?: number; expected_version: number },
  attempt: Attempt,
) =>
  readSaved(
    PersonProfile,
    await apiClient.patch(`${personPath(brandId, personRef)}/profile`, changes, attempt),
    undefined,
  );

export const sendPageLink = (brandId: string, personRef: string, attempt: Attempt) =>
  apiClient.post(`${personPath(brandId, personRef)}/link`, {}, attempt);

/**
 * Uses the same address as sending a link; only the method differs.
 */
export const stopPageLinks = (brandId: string, personRef: string, attempt: Attempt) =>
  apiClient.delete(`${personPath(brandId, personRef)}/link`, attempt);
