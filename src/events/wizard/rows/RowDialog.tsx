/*
 * Opens the form that fits one row of the wizard: the add-on form for add-ons, the ticket type
 * form for tickets and tables. It turns the wizard's rows into the options, starting values and
 * siblings that those forms take, and passes the values they report on to onSaved.
 */
import { useMemo } from "react";
import type { AddOnFormValues } from "@/tickets/add-ons/add-on-values";
import { AddOnFormDialog } from "@/tickets/add-ons/AddOnFormDialog";
import type { TicketFormContext } from "@/tickets/form/ticket-form-context";
import type { TicketTypeFormValues } from "@/tickets/form/ticket-values";
import { TicketTypeFormDialog } from "@/tickets/form/TicketTypeFormDialog";
import { ticketKindOf } from "./row-checks";
import type { RowKind } from "../templates/template";
import { isSaved, isTicketRow, type TicketRow, type WizardRow, type WizardRows } from "./rows";

/** Without a row, a new one of the kind. */
export interface EditedRow {
  kind: RowKind;
  row?: WizardRow;
}

interface Props extends EditedRow {
  eventId: string;
  rows: WizardRows;
  context: TicketFormContext;
  onSaved: (values: TicketTypeFormValues | AddOnFormValues) => void;
  onClose: () => void;
}

/**
 * A row without an id goes by its request key, so an add-on can require a type that isn't stored
 * yet. withLivePrerequisites trades the key for the id once there is one.
 */
const toOptions = (rows: TicketRow[]) =>
  rows.map((row) => ({ value: row.id ?? row.requestKey, label: row.displayName }));

/** A saved row is changed on the server at once; any other waits in the form until the event is saved. */
export function RowDialog({ kind, row, eventId, rows, context, onSaved, onClose }: Props) {
  const { currencyCode } = context;
  const addOnContext = useMemo(
    () => ({ currencyCode, ticketOptions: toOptions(rows.tickets), tableOptions: toOptions(rows.tableTypes) }),
    [currencyCode, rows],
  );
  // The form opens in the event's present currency, whatever currency the row was priced in.
  const shown = useMemo(
    () => row && { ...row, selectedCurrency: currencyCode, selectedGuestPriceCurrency: currencyCode },
    [row, currencyCode],
  );
  // A row that has an id but was changed since then doesn't count as saved, so its form gets no
  // event id either.
  const shared = {
    isOpen: true,
    mode: row ? "edit" : "create",
    eventId: row && isSaved(row) ? eventId : undefined,
    onSaved: ({ values }: { values: TicketTypeFormValues | AddOnFormValues }) => onSaved(values),
    onClose,
  } as const;

  return kind === "addons" ? (
    <AddOnFormDialog
      {...shared}
      context={addOnContext}
      initialValues={shown && !isTicketRow(shown) ? shown : null}
      existingAddons={rows.addons}
    />
  ) : (
    <TicketTypeFormDialog
      {...shared}
      kind={ticketKindOf(kind)}
      context={context}
      initialValues={shown && isTicketRow(shown) ? shown : null}
      existingTickets={kind === "tables" ? rows.tableTypes : rows.tickets}
    />
  );
}
