import type { Event } from "@/kernel/events/event";
import { hasPassed } from "@/kernel/events/event-time";
import { useEventTablesQuery, useEventTicketsQuery } from "@/tickets/inventory-queries";
import { toApiClock } from "../form/wall-clock";

/** From when on buyers get anything: where the event is on sale before all of its types are, the first type's start. */
export function useSalesStart({ id, salesStartDate, timezone }: Event): string | undefined {
  const { data: tickets = [] } = useEventTicketsQuery(id);
  const { data: tables = [] } = useEventTablesQuery(id);
  const starts = [tickets, tables].flatMap((types) =>
    types
      .filter(({ active }) => active)
      // A release that waits for the one before it begins no earlier.
      .filter(({ flagAlwaysAvailable }, place) => !place || flagAlwaysAvailable)
      .map(({ salesStart }) => (hasPassed(salesStart ?? "", timezone) ? "" : toApiClock(salesStart))),
  );
  const [first = ""] = starts.toSorted();
  return first > toApiClock(salesStartDate) ? first : salesStartDate;
}
