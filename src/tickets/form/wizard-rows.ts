/*
 * Reads an event's stored ticket or table types as form rows, converted by select so that the
 * cache keeps the stored shape.
 */
import { useQuery } from "@tanstack/react-query";
import { tableTypesQuery, ticketTypesQuery, type EventId } from "../inventory-queries";
import type { TicketType } from "../ticket-type";
import { toTicketTypeFormValues } from "./ticket-values";

/**
 * The inner arrow keeps map's index from arriving as a second argument. As one constant function,
 * it lets select rerun only for new data.
 */
const toRows = (types: TicketType[]) => types.map((type) => toTicketTypeFormValues(type));

/** An event's stored ticket types as rows of form values. */
export const useWizardTicketTypes = (eventId: EventId) => useQuery({ ...ticketTypesQuery(eventId), select: toRows });

export const useWizardTableTypes = (eventId: EventId) => useQuery({ ...tableTypesQuery(eventId), select: toRows });
