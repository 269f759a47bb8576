// Invitations to buy tickets: personal ones, links that anybody may use, and sendings that wait for their time.
import { apiClient } from "@/kernel/api/api-client";
import { readText } from "@/kernel/api/loose-values";
import { readPage } from "@/kernel/api/page";
import { field, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { readDate } from "@/kernel/format/dates";
import { listQuery, sizeOf, wholeQuery, type PagedQuery, type PageRequest } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";

declare global {
  // Optional, because a page may come without it. Times are then read as UTC.
  interface Window {
    /** Names the zone of the server's database, in the page that the server writes. */
    databaseTimezone?: string;
  }
}

/** Written as the database's clock showed it. */
const madeAt = field((sent) => readDate(readText(sent), window.databaseTimezone || "UTC")?.toISOString() ?? "");

const unlocked = { ticketType: text, ticketTypes: list(record({ name: text, displayName: text })) };

/**
 * `orderIds` accepts both forms: "12, 15" and ["12", "15"] each give two ids, and a value without
 * text gives none. An unreadable `createdAt` becomes an empty text, so sort or format it with that
 * in mind.
 */
export const Invitation = record({
  id,
  firstName: text,
  lastName: text,
  email: text,
  invitedByFirstName: text,
  invitedByLastName: text,
  status: text,
  ...unlocked,
  maxQuantity: optional(number),
  createdAt: madeAt,
  /** Sent as a list, or as one text with commas. */
  orderIds: field((sent) => [sent].flat().flatMap((each) => readText(each)?.match(/[^\s,]+/g) ?? [])),
});
export type Invitation = Infer<typeof Invitation>;

/**
 * Unlike an invitation, a link has no id here, and its `createdAt` is read without the database's
 * zone.
 */
export const LinkInvitation = record({
  description: text,
  ...unlocked,
  maxUses: optional(number),
  maxQuantity: optional(number),
  link: text,
  createdAt: moment,
});
export type LinkInvitation = Infer<typeof LinkInvitation>;

export const ScheduledInvitation = record({
  id,
  subject: text,
  ...unlocked,
  recipients: list(record({ firstName: text, lastName: text, email: text })),
  /** The venue's wall clock. */
  scheduleDate: moment,
});
export type ScheduledInvitation = Infer<typeof ScheduledInvitation>;

/**
 * These names go to the server as they stand, in snake case, whereas the recipients of a scheduled
 * invitation are read in camel case.
 */
export interface InvitationRecipient {
  first_name: string;
  last_name: string;
  email: string;
  /** Tickets in all. */
  maxQuantity: number;
  /** Purchases; never more than tickets. */
  maxUses: number;
}

export interface TicketChoices {
  /** What may be bought; with none, whatever is on sale. */
  ticketTypeIds: string[];
  hiddenTicketTypeIds: string[];
  /** The held tickets that are sold, as the type's id, a colon and the hold's id. */
  ticketHold: string;
}

/**
 * This object is the request's own set of fields, so renaming a member changes what the server
 * receives.
 */
export interface InvitationSending extends TicketChoices {
  subject: string;
  body: string;
  recipients: InvitationRecipient[];
  schedule_date?: string;
}

/**
 * A link addresses nobody in particular, so it borrows only the two limits from a recipient.
 */
export interface LinkDraft extends TicketChoices, Pick<InvitationRecipient, "maxQuantity" | "maxUses"> {
  description: string;
}

export interface Reminder {
  /** "old" repeats each invitation's own message. */
  option: "old" | "new";
  custom_subject: string;
  custom_template: string;
}

export type InvitationFilter = Record<string, string | string[]>;

/**
 * Also the base of the cache key below, so reading and refreshing have to use the same path.
 */
export const invitationsPath = (eventId: string) => `events/${eventId}/relationships/invitations/`;
export const linksPath = (eventId: string) => `${eventId}/get-invitations`;
export const scheduledPath = (eventId: string) => `events/${eventId}/scheduled-invitations`;

/** The server wants the brackets of the keys as they stand. */
export function invitationsQueryText({ search, page, pageSize, sort }: PageRequest, filter: InvitationFilter): string {
  // A single value and a list are treated alike: { status: ["a", "b"] } gives the key
  // `options[filter_by][status][]` twice, and an empty list adds nothing.
  const filters = Object.entries(filter).flatMap(([key, values]) =>
    [values].flat().map((value) => [`options[filter_by][${key}][]`, value] as const),
  );
  const pairs = [
    ["search_query", search],
    ["page", page],
    ["limit", pageSize],
    ["options[sort_by]", sort?.key],
    ["options[sort_order]", sort?.direction],
    ...filters,
  ] as const;
  // Only values are encoded, so a filter's key must need no encoding itself. Whatever is undefined
  // is still sent, as an empty value.
  return pairs.map(([key, value]) => `${key}=${encodeURIComponent(value ?? "")}`).join("&");
}

/**
 * The filter is part of the key, so each filtered list is cached apart from the others.
 */
export const invitationsQuery = (eventId: string, filter: InvitationFilter = {}): PagedQuery<Invitation> => ({
  key: [...keyOfPath(invitationsPath(eventId)), filter],
  async fetchPage(request, signal) {
    const answer = await apiClient.get(`${invitationsPath(eventId)}?${invitationsQueryText(request, filter)}`, {
      signal,
    });
    const page = readPage(Invitation, answer.data, undefined, { mayBeLeftOut: true });
    const { cutTo, mayGoOn } = sizeOf(page, request);
    // `hasMore` comes after the spread, so the size check decides whether reading goes on,
    // whatever the page itself said.
    return { ...page, cutTo, hasMore: mayGoOn };
  },
});

/**
 * Passes no filter, so it covers the event's invitations of every status.
 */
export const allInvitationsQuery = (eventId: string) => wholeQuery(invitationsQuery(eventId));

export const linkInvitationsQuery = (eventId: string) => listQuery({ path: linksPath(eventId), of: LinkInvitation });

export const scheduledInvitationsQuery = (eventId: string) =>
  listQuery({ path: scheduledPath(eventId), of: ScheduledInvitation });

/**
 * The relationships are written after the fields, so a field of that name could not replace the
 * event.
 */
const forEvent = (eventId: string, fields: object) => ({
  data: { ...fields, relationships: { event: { data: { type: "event", id: eventId } } } },
});

/**
 * All recipients travel in one request, so it sets a deadline of its own.
 */
export const sendInvitations = (eventId: string, sending: InvitationSending, attempt: Attempt) =>
  apiClient.post("invitations", forEvent(eventId, sending), { ...attempt, deadline: 120_000 });

/**
 * The endpoint takes a list, so the one link is wrapped in an array.
 */
export const createInvitation = (eventId: string, link: LinkDraft, attempt: Attempt) =>
  apiClient.post("create-invitations", forEvent(eventId, { invitations: [link] }), attempt);

export const resendInvitation = (invitationId: string, attempt: Attempt) =>
  apiClient.post(`invitation/${invitationId}/resend`, undefined, attempt);

/**
 * The answer may have no body, so callers have to allow for undefined before they look for a
 * message.
 */
export const cancelInvitation = (invitationId: string) =>
  apiClient.delete<{ message?: string } | undefined>(`invitation/${invitationId}/cancel`);

/**
 * The path already names the event, so the reminder goes out without the wrapping of `forEvent`.
 */
export const sendInvitationReminder = (eventId: string, reminder: Reminder, attempt: Attempt) =>
  apiClient.post(`events/${eventId}/invitations/reminder`, reminder, attempt);

export const deleteScheduledInvitation = (eventId: string, scheduledId: string) =>
  apiClient.delete(`${scheduledPath(eventId)}/${scheduledId}`);
