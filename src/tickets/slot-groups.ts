import { dayAt } from "@/kernel/events/event-time";
import { getFormat, type Format } from "@/kernel/format/useFormat";
import { labelled } from "@/kit/values/labelled";
import { noted } from "@/kit/values/sentences";
import type { TicketType } from "./ticket-type";

type Slot = Partial<Pick<TicketType, "slotGroupName" | "slotStartDate">>;

/** The list itself when it has no time slots; else each group under its name and each other type under its position. */
type GroupedTickets<Type> = Type[] | Map<string | number, Type | Type[]>;

/** The time slots among ticket types, by the name of their group. */
export function slotsByGroup<Type extends Slot>(types: readonly Type[]): Map<string, Type[]> {
  const groups = new Map<string, Type[]>();
  for (const type of types) {
    if (!type.slotGroupName) continue;
    const slots = groups.get(type.slotGroupName);
    if (slots) slots.push(type);
    else groups.set(type.slotGroupName, [type]);
  }
  return groups;
}

// A map, because a group may be named "2" or "constructor".
export function groupTicketsBySlotGroup<Type extends Slot>(types: Type[]): GroupedTickets<Type> {
  const groups = slotsByGroup(types);
  if (!groups.size) return types;
  const alone = [...types.entries()].filter(([, type]) => !type.slotGroupName);
  return new Map<string | number, Type | Type[]>([...alone, ...groups]);
}

/** A slot's day key, a blank and its time key give back its start. */
export const slotDayKey = (start: string): string => start.slice(0, 10);
export const slotTimeKey = (start: string): string => start.slice(11);

/** The first day for which people can still be given a place. A club's night goes on after midnight. */
export const firstDayToCome = (timeZone: string | undefined): string => dayAt(timeZone, 1 / 4);

export const slotDayLabel = (start: string, locale?: string): string =>
  getFormat(locale).day(slotDayKey(start), { weekday: "short", day: "numeric", month: "short", year: "numeric" });

export const slotTimeLabel = (start: string, locale?: string): string =>
  getFormat(locale).venueTime(start, { timeStyle: "short" });

/** Names the times of one group's slots. Adults and children may come at the same one, with a ticket each. */
export function slotTimeNamer(kinds: string[], locale?: string) {
  const hasSeveral = new Set(kinds).size > 1;
  return (start: string, kind: string): string => {
    const time = slotTimeLabel(start, locale);
    return hasSeveral ? noted(time, kind) : time;
  };
}

type NamedSlot = Pick<TicketType, "id" | "displayName"> & Slot;

/** A type's name, which may be "Adult" in each group of time slots, after that of its group. */
export const fullTypeName = ({ id, displayName, slotGroupName }: NamedSlot): string =>
  labelled(slotGroupName !== displayName && slotGroupName, displayName) || `#${id}`;

/** A type's name in a plain list. A time slot goes by its start, too. */
export function ticketLabel(type: NamedSlot, format: Format = getFormat()): string {
  const { slotStartDate } = type;
  return [fullTypeName(type), slotStartDate && format.venueTime(slotStartDate)].filter(Boolean).join(", ");
}

interface Choice {
  value: string;
  label: string;
}

interface SlotDayOption extends Choice {
  timeOptions: Choice[];
}

/** The days of one group with their times, each list after its placeholder. */
export function buildSlotDayOptions(
  grouped: GroupedTickets<Slot>,
  groupName: string,
  locale?: string,
): SlotDayOption[] {
  const days: SlotDayOption[] = [{ value: "", label: "Day", timeOptions: [] }];
  const slots = Array.isArray(grouped) ? [] : [grouped.get(groupName) ?? []].flat();
  for (const { slotStartDate: start } of slots) {
    if (!start) continue;
    let day = days.find(({ value }) => value === slotDayKey(start));
    if (!day) {
      day = {
        value: slotDayKey(start),
        label: slotDayLabel(start, locale),
        timeOptions: [{ value: "", label: "Time" }],
      };
      days.push(day);
    }
    if (!day.timeOptions.some(({ value }) => value === slotTimeKey(start)))
      day.timeOptions.push({ value: slotTimeKey(start), label: slotTimeLabel(start, locale) });
  }
  return days;
}
