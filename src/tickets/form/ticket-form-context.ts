import type { Event } from "@/kernel/events/event";
import { eventQuery } from "@/kernel/events/event-query";
import { queryClient } from "@/kernel/cache/query-client";
import { currencySymbol } from "@/kernel/format/currencies";
import { timeSlotGroupsQuery } from "../inventory-queries";
import type { TimeSlotGroup } from "../ticket-type";
import { additionalCurrencyOptions, DEFAULT_CURRENCY, type CurrencyOption } from "./figures";

/** What the ticket form needs to know of its event. */
export interface TicketFormContext {
  /** Empty while the event is still to be created. */
  eventId: string;
  inventoryMode: "stock" | "maximum";
  flagTimeSlotsEnabled: boolean;
  allowPriceEditing: boolean;
  salesStartDate: string;
  salesEndDate: string;
  eventStartDate: string;
  eventEndDate: string;
  timezone: string;
  /** The event has these itself, and they hold for each type that has none of its own. */
  hasScanRules: boolean;
  requiresOrderApproval: boolean;
  /** Every ticket of the event is a deposit that its holder gets back on check-in. */
  fundlarkEnabled: boolean;
  fundlarkPaymentsReady: boolean;
  currencyCode: string;
  currencySymbol: string;
  additionalCurrencies: CurrencyOption[];
  timeSlotGroups: TimeSlotGroup[];
}

export function buildTicketFormContext(event: Partial<Event>, timeSlotGroups: TimeSlotGroup[] = []): TicketFormContext {
  const currencyCode = event.currency?.currency || DEFAULT_CURRENCY;
  return {
    eventId: event.id ?? "",
    inventoryMode: event.inventoryMode === "stock" ? "stock" : "maximum",
    flagTimeSlotsEnabled: !!event.flagTimeSlotsEnabled,
    allowPriceEditing: !!(event.allowPriceEditing ?? true),
    salesStartDate: event.salesStartDate ?? "",
    salesEndDate: event.salesEndDate ?? "",
    eventStartDate: event.startDate ?? "",
    eventEndDate: event.endDate ?? "",
    timezone: event.timezone ?? "",
    hasScanRules: !!event.eventRules?.ticket_scan_rules?.length,
    requiresOrderApproval: !!event.flagRequireOrderApproval,
    fundlarkEnabled: !!event.flagFundlarkEnabled,
    fundlarkPaymentsReady: event.flagFundlarkPaymentsReady === true,
    currencyCode,
    currencySymbol: event.currency?.symbol || currencySymbol(currencyCode),
    additionalCurrencies: additionalCurrencyOptions(event),
    timeSlotGroups,
  };
}

/** Whether a type keeps the prices that it was saved with. */
export const arePricesFixed = ({ id }: { id?: string }, { allowPriceEditing }: TicketFormContext): boolean =>
  !!id && !allowPriceEditing;

/** The context for code outside React, from the same cached answers. It does without groups that fail to load. */
export async function loadTicketFormContext(eventId: string | number): Promise<TicketFormContext> {
  const [event, groups] = await Promise.all([
    queryClient.fetchQuery(eventQuery(eventId)),
    queryClient.fetchQuery(timeSlotGroupsQuery(eventId)).catch(() => []),
  ]);
  return buildTicketFormContext(event, groups);
}

/** The context of an event that doesn't exist yet, from what is known of it. */
export function draftTicketFormContext(known: Partial<TicketFormContext> = {}): TicketFormContext {
  const sign = currencySymbol(known.currencyCode ?? DEFAULT_CURRENCY);
  return { ...buildTicketFormContext({}), currencySymbol: sign, ...known };
}
