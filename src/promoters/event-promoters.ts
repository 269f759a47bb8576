/*
 * Builds the list query for one event's promoters, each read as id, name and email.
 */
import { id, record, text } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";

const EventPromoter = record({ id, name: text, email: text });

export const getEventPromoters = (eventId: string) =>
  listQuery({ path: `event/${eventId}/promoters`, of: EventPromoter });
