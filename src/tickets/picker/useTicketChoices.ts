import { useQuery } from "@tanstack/react-query";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import { groupBy } from "@/kit/values/group-by";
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

/** Names a choice, such as "Early Bird · Inactive". */
export type ChoiceLabel = (name: string, type: TicketType) => string;

/** What all of these slots are, such as sold out, is said of their group or day itself. */
function sharedLabel(name: string, slots: readonly TicketType[], labelOf: ChoiceLabel): string {
  const [label = name, ...others] = new Set(slots.map((slot) => labelOf(name, slot)));
  return others.length ? name : label;
}

function daysOf(slots: TicketType[], format: Format, labelOf: ChoiceLabel): SlotDay[] {
  const nameTime = slotTimeNamer(
    slots.map(({ displayName }) => displayName),
    format.locale,
  );
  const startOf = ({ slotStartDate }: TicketType) => slotStartDate ?? "";
  const inOrder = slots.toSorted((a, b) => startOf(a).localeCompare(startOf(b)));
  return groupBy(inOrder, (slot) => slotDayKey(startOf(slot))).map(([day, ofDay]) => ({
    value: day,
    label: sharedLabel(slotDayLabel(day, format.locale), ofDay, labelOf),
    times: ofDay.map((slot) => ({ value: slot.id, label: labelOf(nameTime(startOf(slot), slot.displayName), slot) })),
  }));
}

/** What can be chosen of an event's tickets, in the organiser's order. */
export function useTicketChoices(scope: TicketScope, labelOf: ChoiceLabel = labelWithState) {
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

  const choices = types.flatMap((type): TicketChoice[] => {
    const { id, displayName, slotGroupName } = type;
    const slots = groups.get(slotGroupName ?? "");
    if (!slots) return [{ value: id, label: labelOf(displayName, type), ids: [id] }];
    if (slots[0]?.id !== id) return [];
    const label = sharedLabel(slotGroupName ?? "", slots, labelOf);
    return [{ value: id, label, ids: slots.map((slot) => slot.id), days: daysOf(slots, format, labelOf) }];
  });
  return {
    types,
    choices,
    isLoading: lists.some((list) => list.isLoading),
    hasFailed: lists.some((list) => list.isLoadingError),
    retry: () => void Promise.all(lists.map((list) => list.refetch())),
  };
}
