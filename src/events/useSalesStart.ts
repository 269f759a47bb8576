import type { Event } from "@/kernel/events/event";
import { hasPassed } from "@/kernel/events/event-time";
import { useEventTablesQuery, useEventTicketsQuery } from "@/tickets/inventory-queries";
import { toApiClock } from "./form/wall-clock";

/** From when on buyers get anything: where the event is on sale before all types that they see are, the first's start. */
export function useSalesStart({ id, salesStartDate, timezone }: Event): string | undefined {
  const { data: tickets = [] } = useEventTicketsQuery(id);
  const { data: tables = [] } = useEventTablesQuery(id);
  const starts = [tickets, tables].flatMap((types) =>
    types
      // A hidden type may show from a date on.
      .filter(({ active, flagHidden, hidingOptionDate }) => active && (!flagHidden || hidingOptionDate))
      // A release that waits for the one before it begins no earlier.
      .filter(({ flagAlwaysAvailable }, place) => !place || flagAlwaysAvailable)
      .map(({ salesStart, hidingOptionDate }) => [salesStart, hidingOptionDate].map(toApiClock).toSorted()[1] ?? "")
      .map((start) => (hasPassed(start, timezone) ? "" : start)),
  );
  const [first = ""] = starts.toSorted();
  return first > toApiClock(salesStartDate) ? first : salesStartDate;
}
