/*
 * Defines the shape of a sales tracking link, the query that loads an event's links and the
 * conversions between stored ids and form options. Ticket types and time slot groups share one
 * list of option values, in which a prefix marks the groups. ticketOptionsOf and ticketValuesOf
 * add that prefix and toLinkInput takes it off, so the three have to agree on it.
 */
import { queryOptions } from "@tanstack/react-query";
import { flag, id, list, mainList, parse, record, text, type Infer } from "@/kernel/api/record";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { fetchTicketTrackingData } from "@/tickets/sales-tracking-service";
import type { TicketType } from "@/tickets/ticket-type";

const TrackingLink = record({
  id,
  name: text,
  token: text,
  items: record({ ticketTypeIds: list(text), ticketGroupIds: list(text), addOnIds: list(text) }),
  hideDateBreakdowns: flag,
});
export type TrackingLink = Infer<typeof TrackingLink>;

export const trackingLinksQuery = (eventId: string) =>
  queryOptions({
    queryKey: ["event", eventId, "sales-tracking"],
    // The answer is parsed before it is cached, so users of the query work with TrackingLink
    // records and not with raw data.
    queryFn: async () => parse(mainList(TrackingLink), await fetchTicketTrackingData(eventId)),
  });

/**
 * Encoding keeps the token a single path segment even if it contains a slash or a question mark.
 */
export const addressOf = ({ token }: TrackingLink) =>
  shareableAddressOf(`/sales-tracking/${encodeURIComponent(token)}`);

// Groups of time slots count their ids apart from the types, so the same number may name one of each.
const GROUP = "group:";

type Type = Pick<TicketType, "id" | "name" | "slotGroupId" | "slotGroupName">;

/** Each type and table, and each group of time slots once. */
export function ticketOptionsOf(types: Type[], slotsLabel: (group: string) => string) {
  // A type in a time slot group is offered as its group, under the group's name or, failing that,
  // its own.
  const options = types.map(({ id: value, name, slotGroupId, slotGroupName }) =>
    slotGroupId ? { value: GROUP + slotGroupId, label: slotsLabel(slotGroupName ?? name) } : { value, label: name },
  );
  // Two types of group 7 both give "group:7", and the map keeps one of them: the place of the
  // first and the label of the last.
  return [...new Map(options.map((option) => [option.value, option])).values()];
}

export interface LinkDraft {
  name: string;
  /** Values of the ticket options. */
  tickets: string[];
  addOnIds: string[];
  hideDateBreakdowns: boolean;
}

/**
 * Splits the mixed values again: ["12", "group:7"] becomes ticketTypeIds ["12"] and ticketGroupIds
 * ["7"]. Empty ticket lists are left out, whereas addOnIds is sent even when empty.
 */
export function toLinkInput({ name, tickets, addOnIds, hideDateBreakdowns }: LinkDraft) {
  const ticketTypeIds = tickets.filter((value) => !value.startsWith(GROUP));
  const ticketGroupIds = tickets.filter((value) => value.startsWith(GROUP)).map((value) => value.slice(GROUP.length));
  const items = {
    ...(ticketTypeIds.length > 0 && { ticketTypeIds }),
    ...(ticketGroupIds.length > 0 && { ticketGroupIds }),
    addOnIds,
  };
  return { name: name.trim(), items, hideDateBreakdowns };
}

/**
 * The reverse of the split in toLinkInput, so a stored link can be matched against the option
 * values.
 */
export const ticketValuesOf = ({ items }: TrackingLink): string[] => [
  ...items.ticketTypeIds,
  ...items.ticketGroupIds.map((groupId) => GROUP + groupId),
];
