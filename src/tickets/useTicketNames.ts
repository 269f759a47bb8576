import { labelled } from "@/kit/values/labelled";
import { useTicketChoices } from "./picker/useTicketChoices";

type Choices = ReturnType<typeof useTicketChoices>["choices"];

/** What was chosen, by name; of a group of time slots its days, or times, unless it was chosen whole. */
export function ticketNamesOf(choices: Choices, chosenIds: readonly string[]): string[] {
  const isChosen = (id: string) => chosenIds.includes(id);
  return choices.flatMap(({ label, ids, days = [] }) => {
    if (!ids.some(isChosen)) return [];
    if (ids.every(isChosen)) return [label];
    const when = days.flatMap((day) => {
      const times = day.times.filter(({ value }) => isChosen(value));
      return times.length === day.times.length ? [day.label] : times.map((time) => `${day.label}, ${time.label}`);
    });
    return [labelled(label, when.join(" · "))];
  });
}

/** Names those of an event's tickets that were chosen, as they could be chosen. */
export function useTicketNames(eventId: string, chosenIds: readonly string[]): string[] {
  const { choices } = useTicketChoices({ eventId: chosenIds.length ? eventId : "", withTables: true });
  return ticketNamesOf(choices, chosenIds);
}
