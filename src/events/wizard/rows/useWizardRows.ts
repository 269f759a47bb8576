/*
 * Puts the form's rows together with the server's on each render and writes nothing back. Each
 * list is merged first, then rows priced in another currency are marked to be sent again. The
 * result passes through withLivePrerequisites last.
 */
import { useQuery } from "@tanstack/react-query";
import { toAddOnEntries, type AddOn } from "@/tickets/add-on";
import { toAddOnFormValues } from "@/tickets/add-ons/add-on-values";
import type { TicketFormContext } from "@/tickets/form/ticket-form-context";
import { useWizardTableTypes, useWizardTicketTypes } from "@/tickets/form/wizard-rows";
import { addOnsQuery } from "@/tickets/inventory-queries";
import type { WizardForm } from "../wizard-form";
import { withLivePrerequisites } from "./row-checks";
import { mergeRows, startingAtOnce, unsettleOtherCurrencies, type WizardRows } from "./rows";

/**
 * Kept outside the hook so that `select` is the same function on each render and the query need
 * not map unchanged data again.
 */
const toAddOnRows = (addOns: AddOn[]) => toAddOnEntries(addOns).map((entry) => toAddOnFormValues(entry));

/** The form's rows and, once the event exists, those that the server has. */
export function useWizardRows(values: WizardForm, context: TicketFormContext): WizardRows {
  const { eventId } = values;
  const tickets = mergeRows(values.tickets, useWizardTicketTypes(eventId).data);
  const tableTypes = mergeRows(values.tableTypes, useWizardTableTypes(eventId).data);
  const addons = mergeRows(values.addons, useQuery({ ...addOnsQuery(eventId), select: toAddOnRows }).data);
  // A row marked for its currency keeps that `saved` copy when startingAtOnce changes it too,
  // since unsettled adds nothing to a row already unsettled.
  const rows = {
    tickets: startingAtOnce(unsettleOtherCurrencies(tickets, context.currencyCode)),
    tableTypes: unsettleOtherCurrencies(tableTypes, context.currencyCode),
    addons: unsettleOtherCurrencies(addons, context.currencyCode),
  };
  return withLivePrerequisites(rows, context);
}
