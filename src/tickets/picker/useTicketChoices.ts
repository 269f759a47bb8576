import { useQuery } from "@tanstack/react-query";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import { labelWithState } from "../closed-label";
import { tableTypesQuery, useEventTicketsQuery } from "../inventory-queries";
import { slotDayKey, slotDayLabel, slotsByGroup, slotTimeNamer } from "../slot-groups";
import type { TicketType } from "../ticket-type";

export interface TicketScope {
  eventId: string;
  withTables?: boolean;
  /** Tables, and the ticket types that the plain list leaves out. */
  withEveryType?: boolean;
  /** Leaves out the types, tables and slots that can't be chosen here. */
  filter?: (type: TicketType) => boolean;
}

interface Choice {
  value: string;
  label: string;
}

export interface SlotDay extends Choice {
  /** A time's value is its slot's id. */
  times: Choice[];
}

/** A ticket type, a table type, or a group of time slots with its days. */
interface TicketChoice extends Choice {
  ids: string[];
  days?: SlotDay[];
}

function daysOf(slots: TicketType[], format: Format): SlotDay[] {
  const days = new Map<string, SlotDay>();
  const nameTime = slotTimeNamer(
    slots.map(({ displayName }) => displayName),
    format.locale,
  );
  const dated = slots.map(({ slotStartDate, ...slot }) => ({ ...slot, start: slotStartDate ?? "" }));
  for (const { id, displayName, start, active } of dated.toSorted((a, b) => a.start.localeCompare(b.start))) {
    const value = slotDayKey(start);
    const label = slotDayLabel(start, format.locale);
    const day = days.get(value) ?? { value, label, times: [] };
    day.times.push({ value: id, label: labelWithState(nameTime(start, displayName), { active }) });
    days.set(value, day);
  }
  return [...days.values()];
}

/** What can be chosen of an event's tickets, in the organiser's order. */
export function useTicketChoices(scope: TicketScope) {
  const { eventId, withEveryType = false, withTables = withEveryType, filter = () => true } = scope;
  const format = useFormat();
  const tickets = useEventTicketsQuery(eventId, withEveryType ? { filter: "all" } : undefined);
  const tables = useQuery({ ...tableTypesQuery(eventId), enabled: withTables });
  const lists = withTables ? [tickets, tables] : [tickets];
  const tableTypes = (withTables && tables.data) || [];
  // Where every type is asked for, the tables come among the tickets too.
  const ticketTypes = (tickets.data ?? []).filter(({ id }) => !tableTypes.some((table) => table.id === id));
  const types = [...ticketTypes, ...tableTypes].filter(filter);
  const groups = slotsByGroup(types);

  const choices = types.flatMap(({ id, displayName, slotGroupName, active }): TicketChoice[] => {
    const slots = groups.get(slotGroupName ?? "");
    if (!slots) return [{ value: id, label: labelWithState(displayName, { active }), ids: [id] }];
    if (slots[0]?.id !== id) return [];
    const days = daysOf(slots, format);
    return [{ value: id, label: slotGroupName ?? "", ids: slots.map((slot) => slot.id), days }];
  });
  return {
    types,
    choices,
    isLoading: lists.some((list) => list.isLoading),
    hasFailed: lists.some((list) => list.isLoadingError),
    retry: () => void Promise.all(lists.map((list) => list.refetch())),
  };
}
