import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode } from "@/kernel/api/failures";
import { id, list, moment, number, record, text, type Infer } from "@/kernel/api/record";
import { patchQuery } from "@/kernel/cache/patch";
import { pagedQuery, wholeQuery } from "@/kernel/cache/queries";
import { refresh, refreshEvent } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";
import type { GuestUpload } from "../guest-upload";

/** One guest's order. */
export const IssuedGuestTicket = record({
  id,
  name: text,
  email: text,
  quantity: number,
  ticketType: text,
  addOns: list(text),
  notes: text,
  tags: list(text),
  issuedAt: moment,
  issuedBy: text,
});
export type IssuedGuestTicket = Infer<typeof IssuedGuestTicket>;

const pathOf = (eventId: string) => `events/${eventId}/guest-tickets`;

export const issuedGuestTicketsQuery = (eventId: string) =>
  pagedQuery({ path: pathOf(eventId), of: IssuedGuestTicket });

export const allIssuedGuestTicketsQuery = (eventId: string) => wholeQuery(issuedGuestTicketsQuery(eventId));

/**
 * The same with what was issued last, for a look before more are: whoever stands at a festival's guest list doesn't wait
 * until thousands are read again.
 */
export const withLastIssuedQuery = (eventId: string, issued: IssuedGuestTicket[]) =>
  queryOptions({
    queryKey: [...issuedGuestTicketsQuery(eventId).key, "last"],
    async queryFn({ signal }) {
      const sort = { key: "issuedAt", direction: "desc" } as const;
      const { rows } = await issuedGuestTicketsQuery(eventId).fetchPage({ page: 1, pageSize: 100, sort }, signal);
      const known = new Set(issued.map(({ id: ticketId }) => ticketId));
      const all = [...rows.filter(({ id: ticketId }) => !known.has(ticketId)), ...issued];
      patchQuery(allIssuedGuestTicketsQuery(eventId).queryKey, () => all);
      return all;
    },
  });

export const guestOf = ({ first_name, last_name, email }: Record<"first_name" | "last_name" | "email", string>) => ({
  name: `${first_name} ${last_name}`,
  email,
});

/** The platform enters the orders a little after it has answered. */
const ENTERED_AFTER_MS = 4000;

async function issue(eventId: string, path: string, body: object, attempt: Attempt): Promise<void> {
  try {
    await apiClient.post(path, body, { ...attempt, deadline: 120_000 });
  } catch (failure) {
    // With the new figures the form can offer the override.
    if (failureCode(failure) === "out_of_stock") void refreshEvent(eventId);
    throw failure;
  }
  setTimeout(() => void refresh({ path: pathOf(eventId) }), ENTERED_AFTER_MS);
}

export const uploadGuestTickets = (eventId: string, upload: GuestUpload, attempt: Attempt) =>
  issue(eventId, pathOf(eventId), upload, attempt);

/** Issues tickets to every customer of the brand who has opted in. */
export function issueToOptIns(eventId: string, tickets: { ticketTypeID: string; quantity: number }, attempt: Attempt) {
  const relationships = { event: { data: { id: eventId, type: "event" } } };
  const body = { ...tickets, flagOverrideStock: false, flagGeneratedList: true, relationships };
  return issue(eventId, "guest_tickets_opt_ins", body, attempt);
}
