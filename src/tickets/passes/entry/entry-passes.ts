/*
 * Describes pass types and passes as the API returns them, and supplies the paths, the queries and
 * the one save function that work on them. Reads and writes take their paths from the same two
 * functions, so a write can refresh exactly the path that a list was read from. Passes are read in
 * pages, and the query for the whole set is built on the paged one.
 */
import { apiClient } from "@/kernel/api/api-client";
import { id, moment, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, wholeQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

const PassType = record({
  id,
  name: text,
  description: text,
  type: oneOf("member", "season"),
  maxUsesPerEvent: optional(number),
});
export type PassType = Infer<typeof PassType>;

const Pass = record({
  id,
  entrypassTypeId: text,
  firstName: text,
  lastName: text,
  email: text,
  issuedByNotes: text,
  maxUsesPerEvent: optional(number),
  sentAt: moment,
});
export type Pass = Infer<typeof Pass>;

export const passTypesPath = (eventId: string) => `event/${eventId}/entrypass-types`;
export const passesPath = (eventId: string) => `event/${eventId}/entrypasses`;

export const passTypesQuery = (eventId: string) => listQuery({ path: passTypesPath(eventId), of: PassType });
export const passesQuery = (eventId: string) => pagedQuery({ path: passesPath(eventId), of: Pass });
export const allPassesQuery = (eventId: string) => wholeQuery(passesQuery(eventId));

/** Changes these fields of the record of that id, or without one creates it. */
export async function saveTo(
  path: string,
  { id: recordId, ...attributes }: { id?: string } & Record<string, unknown>,
  attempt: Attempt,
) {
  // The id was split off from the attributes above: it chooses between creating and changing, and
  // is not sent as a field.
  if (!recordId) return apiClient.post(path, { data: { attributes } }, attempt);
  // With nothing but an id there is nothing to change, so this resolves without a request.
  if (!Object.keys(attributes).length) return undefined;
  return apiClient.patch(`${path}/${recordId}`, { data: { attributes } }, attempt);
}
