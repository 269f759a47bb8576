/*
 * Reads, creates and changes an event's memberships, reads the members who hold them along with
 * their visits, and starts an export of usage. Each exported type is inferred from the `record`
 * schema of the same name, so the two can't drift apart. The queries pair a schema with a path,
 * while the membership writes send `{ data: { attributes } }` to the same paths and pass the
 * caller's `attempt` on. `fetchVisit` goes through the paged members query, as visits come inside
 * their member.
 */
import { apiClient } from "@/kernel/api/api-client";
import { amount, dictionary, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { startedTaskOf } from "@/kernel/downloads/export-task";
import type { Attempt } from "@/kernel/form/useWrite";

const TicketRow = record({ ticketTypeGroupId: text, count: optional(number) });
export type TicketRow = Infer<typeof TicketRow>;

const AdditionalItem = record({ name: text, type: text, quantity: optional(number), sortOrder: number });
export type AdditionalItem = Infer<typeof AdditionalItem>;

const Membership = record({
  id,
  name: text,
  description: text,
  imageUrl: text,
  faceValue: optional(amount),
  /** With the fees. */
  price: optional(amount),
  /** Months. */
  duration: optional(number),
  base: list(TicketRow),
  /** The free admissions. */
  guests: list(TicketRow),
  additionalItems: list(AdditionalItem),
  version: optional(number),
});
export type Membership = Infer<typeof Membership>;
/**
 * What a caller may send. An update carries the id in its path, and `price`, which has the fees in
 * it, can't be set through this type.
 */
export type MembershipValues = Omit<Membership, "id" | "price">;

const Visit = record({
  id,
  createdAt: moment,
  /** Empty until it is changed. */
  updatedAt: moment,
  ticketIds: list(text),
  /** How many of each item, by its id. */
  collected: dictionary(number),
});
export type Visit = Infer<typeof Visit>;

const Member = record({
  id,
  firstName: text,
  lastName: text,
  email: text,
  membershipName: text,
  expiresAt: moment,
  tickets: list(record({ id, name: text })),
  items: list(record({ id, name: text, quantity: number })),
  visits: list(Visit),
});
export type Member = Infer<typeof Member>;

export const membershipsPath = (eventId: string) => `event/${eventId}/memberships`;
export const membersPath = (eventId: string) => `event/${eventId}/membership-holders`;
export const membershipPage = (eventId: string) => `/event/${eventId}/membership`;

/**
 * The id is encoded so that it stays one path segment: `a/b` becomes `a%2Fb`.
 */
const membershipPath = (eventId: string, membershipId: string) =>
  `${membershipsPath(eventId)}/${encodeURIComponent(membershipId)}`;

export const membershipsQuery = (eventId: string) => listQuery({ path: membershipsPath(eventId), of: Membership });
export const membershipQuery = (eventId: string, membershipId: string) =>
  recordQuery({ path: membershipPath(eventId, membershipId), of: Membership });
export const membersQuery = (eventId: string) => pagedQuery({ path: membersPath(eventId), of: Member });

/** The visit as it is now. */
export async function fetchVisit(eventId: string, member: Member, visit: Visit): Promise<Visit> {
  // The search goes by email, so the member and then the visit are picked by id below. Where
  // either isn't found in this page, the given visit comes back unchanged; a failed request
  // rejects instead.
  const request = { page: 1, pageSize: 100, search: member.email };
  const { rows } = await membersQuery(eventId).fetchPage(request, new AbortController().signal);
  return rows.find(({ id }) => id === member.id)?.visits.find(({ id }) => id === visit.id) ?? visit;
}

export const CREATE_MEMBERSHIP = (eventId: string, attributes: MembershipValues, attempt: Attempt) =>
  apiClient.post(membershipsPath(eventId), { data: { attributes } }, attempt);
export const UPDATE_MEMBERSHIP = (
  eventId: string,
  membershipId: string,
  attributes: Partial<MembershipValues>,
  attempt: Attempt,
) => apiClient.patch(membershipPath(eventId, membershipId), { data: { attributes } }, attempt);

/** Gives the id of the task that prepares the file. */
export const startUsageExport = async (eventId: string, locale: string): Promise<string> =>
  startedTaskOf(await apiClient.post(`event/${eventId}/membership-usage/export`, { locale }));
