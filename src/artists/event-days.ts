import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

const EventDayRecord = record({
  id,
  date: text,
  startTime: text,
  /** One before the start is past midnight. */
  endTime: text,
  /** "show", or else "build" or "break", which have no audience. */
  dayKind: textOr("show"),
  version: number,
});
export type EventDayRecord = Infer<typeof EventDayRecord>;

export const eventDays = collection({
  path: "event-days",
  kind: "event_day",
  of: EventDayRecord,
  label: "eventManagement:records.eventDay",
  nameOf: ({ date }) => date,
  keeps: ["dayKind"],
});
