import type { EventListItem } from "@/kernel/events/event-list-item";
import { readDate } from "@/kernel/format/dates";

const timeOf = (text: string | undefined) => readDate(text, "UTC")?.getTime() ?? NaN;

/** An event stands from its start until its sales end; where they end earlier, until its own end. */
export function toCalendarEntry(event: EventListItem) {
  const { id, displayName, salesEndDate, endDate } = event;
  const start = timeOf(event.startDate);
  return { id, title: displayName, start, end: [salesEndDate, endDate].map(timeOf).find((end) => end > start), event };
}
