import { id, list, record, text } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

/** What an event's workspace knows of the event. */
const Overview = record({ event: record({ id, verticals: list(text) }) });

export const overviewQuery = (eventId: string) => recordQuery({ path: `event/${eventId}/workspace`, of: Overview });
