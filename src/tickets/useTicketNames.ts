import { slotsByGroup } from "@/tickets/slot-groups";
import type { TicketType } from "@/tickets/ticket-type";

/** The chosen types' names. Time slots go by their group, with how many of its slots are chosen. */
export function ticketNamesOf(
  types: Pick<TicketType, "id" | "displayName" | "slotGroupName">[],
  chosenIds: string[],
): string[] {
  const groups = slotsByGroup(types);
  const isChosen = ({ id }: { id: string }) => chosenIds.includes(id);
  const names = types.filter(isChosen).map(({ displayName, slotGroupName }) => {
    const slots = groups.get(slotGroupName ?? "");
    return slots ? `${slotGroupName} (${slots.filter(isChosen).length}/${slots.length})` : displayName;
  });
  return [...new Set(names)];
}
