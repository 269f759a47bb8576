import { ShownFailure } from "@/kernel/api/failures";
import { changesOf } from "@/kernel/form/form-values";
import { toAddOnEntries } from "@/tickets/add-on";
import { AddonsApi, fetchEventAddons } from "@/tickets/add-on-service";
import { toAddOnFormValues, toAddOnPayload } from "@/tickets/add-ons/add-on-values";
import type { TicketFormContext } from "@/tickets/form/ticket-form-context";
import { ticketTypeToPayload } from "@/tickets/form/ticket-payload";
import { asUnsavedTicketType, toTicketTypeFormValues, type TicketTypeFormValues } from "@/tickets/form/ticket-values";
import { fetchEventTableTypes, fetchEventTicketTypes, TicketTypesApi } from "@/tickets/ticket-service";
import { ticketKindOf, unfinishedReason } from "../rows/row-checks";
import { comparableName, isSaved, isTicketRow, rowsOf, type WizardRow, type WizardRows } from "../rows/rows";
import { ROW_KINDS, type RowKind } from "../templates/template";

export interface PlacedRow {
  kind: RowKind;
  row: WizardRow;
}

/** The rows that the server doesn't have as they are: those to send, in order, and those that still lack details. */
export function rowsToSeed(rows: WizardRows, context: TicketFormContext) {
  const placed = ROW_KINDS.flatMap((kind) => rowsOf(rows, kind).map((row): PlacedRow => ({ kind, row })));
  const open = placed.filter(({ row }) => !isSaved(row));
  const held = open.filter(({ row, kind }) => unfinishedReason(row, kind, context));
  return { ready: open.filter((one) => !held.includes(one)), held };
}

/** An add-on with the ids that the types it requires got a moment ago. */
export const withTypeIds = (row: WizardRow, idsByKey: ReadonlyMap<string, string>): WizardRow =>
  isTicketRow(row)
    ? row
    : { ...row, prerequisiteTicketTypeIds: row.prerequisiteTicketTypeIds.map((key) => idsByKey.get(key) ?? key) };

const STORED = {
  tickets: async (eventId: string) => (await fetchEventTicketTypes(eventId)).map((one) => toTicketTypeFormValues(one)),
  tables: async (eventId: string) => (await fetchEventTableTypes(eventId)).map((one) => toTicketTypeFormValues(one)),
  addons: async (eventId: string) =>
    toAddOnEntries(await fetchEventAddons(eventId)).map((one) => toAddOnFormValues(one)),
};

/**
 * Brings one row to the server and gives its id. Where an earlier try may have arrived unanswered, the row is looked
 * for first and then brought up to date: it is never there twice, and never with older values. The namesake of a row that
 * was just added by hand is a colleague's, and stays as it is.
 */
export async function seedRow(
  eventId: string,
  { kind, row }: PlacedRow,
  { currency, isNewEvent, nameTaken }: { currency: string; isNewEvent: boolean; nameTaken: string },
) {
  const stored = isNewEvent || row.id ? [] : await STORED[kind](eventId);
  const namesake = stored.find((one) => comparableName(one) === comparableName(row));
  if (namesake && !row.isUnsettled && !row.templateKey) throw new ShownFailure(nameTaken);
  const knownId = row.id ?? namesake?.id;
  const requests = requestsFor(eventId, kind, row, currency);
  const id = knownId ?? String((await requests.create()).data.id);
  if (knownId || row.isUnsettled) await requests.update(id);
  return id;
}

function requestsFor(eventId: string, kind: RowKind, row: WizardRow, currency: string) {
  const options = { requestKey: row.requestKey };
  if (!isTicketRow(row)) {
    const payload = (id?: string) => toAddOnPayload({ ...row, id, selectedCurrency: currency });
    const changes = (id: string) => changesOf(row.saved ? toAddOnPayload(row.saved) : {}, payload(id));
    return {
      create: () => AddonsApi.createAddon(eventId, payload(), options),
      update: (id: string) => (row.hasVariant ? AddonsApi.updateAddonGroup : AddonsApi.updateAddon)(id, changes(id)),
    };
  }
  const attributesOf = (values: TicketTypeFormValues, currency: string) =>
    ticketTypeToPayload(asUnsavedTicketType(values, currency), { kind: ticketKindOf(kind) });
  const payload = { attributes: attributesOf(row, currency) };
  const before = row.saved ? attributesOf(row.saved, row.saved.selectedCurrency) : {};
  const changes = { attributes: changesOf(before, payload.attributes) };
  return kind === "tables"
    ? {
        create: () => TicketTypesApi.createTableType(eventId, payload, options),
        update: (id: string) => TicketTypesApi.updateTableType(id, changes),
      }
    : {
        create: () => TicketTypesApi.createTicketType(eventId, payload, { ...options, isTimeSlot: false }),
        update: (id: string) => TicketTypesApi.updateTicketType(eventId, id, changes),
      };
}
