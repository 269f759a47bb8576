// A delegation lets somebody outside the team issue a limited number of an event's tickets.
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord, readText } from "@/kernel/api/loose-values";
import { flag, id, list, number, optional, parse, readAnswer, record, text } from "@/kernel/api/record";
import type { Infer, Schema } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

/** So many of one type, as guest tickets or as invitations. */
const Allocation = record({
  id,
  ticketTypeId: text,
  ticketTypeName: text,
  isGuestTicket: flag,
  maxQuantity: number,
  issuedQuantity: optional(number),
});
export type Allocation = Infer<typeof Allocation>;

/** Somebody who acts for the delegate. The id and the link are "" until the entry is saved. */
const AccessEntry = record({ id: text, firstName: text, lastName: text, email: text, link: text });
export type AccessEntry = Infer<typeof AccessEntry>;

export const InventoryDelegation = record({ id, name: text, types: list(Allocation), access: list(AccessEntry) });
export type InventoryDelegation = Infer<typeof InventoryDelegation>;

export interface AllocationDraft {
  ticketTypeId: string;
  /** 1 for guest tickets, 0 for invitations. */
  isGuestTicket: number;
  invitationTemplateId: string | null;
  maxQuantity: number | null;
}

export const delegationsPath = (eventId: string) => `event/${eventId}/inventory-delegation`;

export const delegationsQuery = (eventId: string) =>
  listQuery({ path: delegationsPath(eventId), of: InventoryDelegation, mayBeLeftOut: true });

export async function createDelegation(
  eventId: string,
  attributes: { name: string; types: AllocationDraft[] },
  attempt: Attempt,
) {
  const relationships = { event: { data: { type: "event", id: eventId } } };
  const body = { data: { attributes, type: "inventory_delegation", relationships } };
  return readAnswer(InventoryDelegation, await apiClient.post(delegationsPath(eventId), body, attempt));
}

/** Takes the whole list: whoever isn't in it loses their link. */
export function updateDelegationAccess(delegationId: string, entries: AccessEntry[], attempt: Attempt) {
  const access = entries.map(({ id, link: _, ...person }) => ({ ...person, ...(id && { id }) }));
  return apiClient.post(
    `event/inventory-delegation/${delegationId}/access`,
    { data: { attributes: { access } } },
    attempt,
  );
}

export const updateDelegationType = (id: string, maxQuantity: number, attempt: Attempt) =>
  apiClient.post(
    `event/inventory-delegation-type/${id}/update`,
    { data: { attributes: { id, maxQuantity } } },
    attempt,
  );

export const deleteDelegation = (delegationId: string) =>
  apiClient.delete(`event/inventory-delegation/${delegationId}`);

/** Reads the rows of a document that have an id; anything else counts as nothing. */
const readerOf =
  <Row>(of: Schema<Row>) =>
  (document: unknown): Row[] =>
    parse(list(optional(of)), readList(readRecord(document).data)).filter((row) => row !== null);

const named = { id, name: text, displayName: text };

export const readDelegationTicketTypes = readerOf(
  record({ ...named, slotGroupName: optional(text), slotStartDate: optional(text) }),
);

export const readDelegationOptions = readerOf(record({ ...named, active: flag }));

export function parsePositiveId(value: unknown): number | null {
  const digits = readText(value)?.trim() ?? "";
  return /^\d+$/.test(digits) && Number(digits) > 0 ? Number(digits) : null;
}
