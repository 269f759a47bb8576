// The times of check-ins and arrivals come without a zone, as the venue's clocks showed them.
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { field, flag, id, list, moment, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import type { TableSort } from "@/kit/table/column";

/**
 * The queries and the unscan below all build on this path. The event's id goes in as it stands,
 * unlike the slot ids and ticket hashes further down, which are encoded.
 */
export const checkInPath = (eventId: string) => `events/${eventId}/check-in`;

const Series = list(record({ at: moment, count: number }));
type Series = Infer<typeof Series>;

/**
 * Read as sent, before the renaming in CheckInSummary. "15_min" begins with a digit, so it has to
 * be quoted here and can't be destructured under its own name.
 */
const SentSeries = record({ "15_min": Series, hourly: Series, daily: Series });

const CheckInSummary = record({
  computedAt: moment,
  timezone: text,
  sold: number,
  checkedIn: number,
  notArrived: number,
  /** From 0 to 1. */
  noShowRate: optional(number),
  eventStarted: flag,
  eventEnded: flag,
  series: field((sent) => {
    // Only the quarter-hour series changes its name; hourly and daily pass through in the rest, so
    // a further series added to SentSeries would reach the page without a change here.
    const { "15_min": fifteenMinutes, ...others } = parse(SentSeries, sent);
    return { fifteenMinutes, ...others };
  }),
  byScanner: list(record({ username: text, count: number, firstAt: moment, lastAt: moment })),
  byZone: list(record({ zone: text, count: number, hourly: Series })),
  byTicketType: list(record({ name: text, checkedIn: number, paid: number, guest: number })),
  refusedScans: list(record({ reason: text, zone: text, count: number })),
});
export type CheckInSummary = Infer<typeof CheckInSummary>;

/**
 * The summary arrives wrapped under check_in_summary, so it is taken out of there before its
 * fields are read.
 */
export const parseCheckInSummary = (content: unknown): CheckInSummary =>
  parse(CheckInSummary, readRecord(content).check_in_summary);

/**
 * The interval is worked out from the newest answer: 5 seconds while the event goes on, 60 once it
 * has ended. Before the first answer there is no data, which counts as not ended.
 */
export const checkInSummaryQuery = (eventId: string) =>
  queryOptions({
    ...recordQuery({ path: `${checkInPath(eventId)}/summary`, of: field(parseCheckInSummary) }),
    // A line at the door moves by the second.
    refetchInterval: ({ state: { data } }) => (data?.eventEnded ? 60_000 : 5000),
  });

const TicketCheckIn = record({ id, ticketType: text, checkedInAt: moment, checkedInBy: text });
export type TicketCheckIn = Infer<typeof TicketCheckIn>;

const AddOnCheckIn = record({ id, name: text, group: text, checkedInAt: moment });
export type AddOnCheckIn = Infer<typeof AddOnCheckIn>;

const SlotDate = record({ id, date: text, checkedInCount: number, total: number });
export type SlotDate = Infer<typeof SlotDate>;

/**
 * A check-in's ticketType is matched with the displayName of a row in tickets to find its tags, so
 * the two have to be spelled alike.
 */
const CheckInData = record({
  computedAt: moment,
  tickets: list(record({ displayName: text, tags: list(text) })),
  ticketCheckins: list(TicketCheckIn),
  addOnCheckins: list(AddOnCheckIn),
  slotDates: list(SlotDate),
});
export type CheckInData = Infer<typeof CheckInData>;

export const checkInDataQuery = (eventId: string) =>
  recordQuery({ path: `${checkInPath(eventId)}/figures`, of: CheckInData });

const SlotDetail = record({ name: text, time: text, checkedInCount: number, total: number });
export type SlotDetail = Infer<typeof SlotDetail>;

/**
 * The id is that of a SlotDate row. It is encoded because it forms one segment of the path, where
 * a slash would otherwise split it.
 */
export const slotDetailsQuery = (eventId: string, slotDateId: string) =>
  listQuery({ path: `${checkInPath(eventId)}/slots/${encodeURIComponent(slotDateId)}`, of: SlotDetail });

/** The hash and the code come only to those who may let people in. */
const CheckInTicket = record({
  ticketHash: text,
  qrData: text,
  orderId: text,
  ticketHolder: text,
  email: text,
  ticketType: text,
  status: text,
  checkedInAt: moment,
  checkedInBy: text,
  credentialId: text,
});
export type CheckInTicket = Infer<typeof CheckInTicket>;

/**
 * The search and the order go to the server with the page, since the browser holds one page and
 * couldn't sort or search the rest. The column's key is sent as "sort".
 */
export const checkInTicketsQuery = (eventId: string, search: string, { key, direction }: TableSort) =>
  pagedQuery({ path: `${checkInPath(eventId)}/tickets`, of: CheckInTicket, params: { search, sort: key, direction } });

/**
 * The hash names the ticket in the path and the body stays empty. The attempt is handed on to the
 * client with the request.
 */
export const unscanTicket = (eventId: string, ticketHash: string, attempt: Attempt) =>
  apiClient.post(`${checkInPath(eventId)}/tickets/${encodeURIComponent(ticketHash)}/unscan`, {}, attempt);
