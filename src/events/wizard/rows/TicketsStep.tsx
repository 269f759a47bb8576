/*
 * Runs the tickets step: it lists the rows of each kind, opens the dialog for one of them and
 * writes the outcome into the wizard's form. Saving and removing replace the whole list under the
 * field that ROWS_FIELD names for the kind. A change to a row that came from the template is also
 * noted in start.choice.edits. A stored row leaves the form only after the organiser has confirmed
 * and the server has deleted it. The notices on currency and room are worked out from the same
 * rows and hold nothing up.
 */
import { useFormikContext } from "formik";
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { newRequestKey } from "@/kernel/api/request-key";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { FormControl } from "@/kit/form/FormControl";
import { ToggleCard } from "@/kit/inputs/ToggleCard";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { eventWizardTicketsWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { sentenceList } from "@/kit/values/sentence-list";
import { sentences } from "@/kit/values/sentences";
import type { AddOnFormValues } from "@/tickets/add-ons/add-on-values";
import { readCount } from "@/tickets/form/figures";
import type { TicketFormContext } from "@/tickets/form/ticket-form-context";
import type { TicketTypeFormValues } from "@/tickets/form/ticket-values";
import { useAddonMutations, useTicketTypeMutations } from "@/tickets/inventory-queries";
import { useDeletionEffects } from "@/tickets/useDeletionEffects";
import { lastsSeveralDays } from "../../form/wall-clock";
import { isAtHome } from "../templates/places";
import { editTemplateRow, NO_EDITS, type RowOverride } from "../templates/edits";
import { QUESTION, ROW_KINDS, type RowKind } from "../templates/template";
import { withFirstEntry } from "../templates/template-values";
import { useWizardFields, type WizardForm } from "../wizard-form";
import { RowDialog, type EditedRow } from "./RowDialog";
import { RowList } from "./RowList";
import { rowName } from "./row-texts";
import {
  changedFigures,
  figuresOf,
  isPricedOtherwise,
  isTicketRow,
  ROWS_FIELD,
  rowsOf,
  withDailyEntry,
  type WizardRow,
  type WizardRows,
} from "./rows";

interface Props {
  rows: WizardRows;
  context: TicketFormContext;
}

export function TicketsStep({ rows, context }: Props) {
  const { t } = useTranslation("events");
  const { values, setFieldValue } = useFormikContext<WizardForm>();
  /** Other rows may change while one is being deleted. */
  const latest = useRef(values);
  // Without a dependency list this runs after every render, so code that resumes after an await
  // finds the newest values. The void keeps the assigned object from being returned as the
  // effect's cleanup.
  useEffect(() => void (latest.current = values));
  // A kind alone stands for a new row; undefined means that the dialog is closed.
  const [edited, setEdited] = useState<EditedRow>();
  const { deleteTicketMutation } = useTicketTypeMutations(values.eventId);
  const { deleteAddonMutation } = useAddonMutations(values.eventId);
  const effectsOf = useDeletionEffects(values.eventId);
  const { confirm, dialog } = useConfirm();
  const format = useFormat();
  useWalkthrough(eventWizardTicketsWalkthrough);

  /** The template learns of the change, so that going back to its questions doesn't undo it. */
  function tellTemplate({ templateKey }: WizardRow, change: RowOverride) {
    const { createdFrom, start } = latest.current;
    // A row without a template key is the organiser's own. If the rows were built from another
    // template than the one now chosen, the change is not noted, as the edits belong to the chosen
    // one.
    if (!templateKey || createdFrom?.templateId !== start.choice.templateId) return;
    const edits = editTemplateRow(start.choice.edits ?? NO_EDITS, templateKey, change, { keepBlank: true });
    // The false tells Formik not to validate on this write.
    void setFieldValue("start.choice.edits", edits, false);
  }

  function save({ kind, row }: EditedRow, typed: TicketTypeFormValues | AddOnFormValues) {
    const list = rowsOf(values, kind);
    // What was typed goes over the old row, but the id and request key come from the row itself. A
    // changed row so keeps its identity, and a new one gets a fresh key.
    const given = { ...row, ...typed, id: row?.id, requestKey: row?.requestKey ?? newRequestKey() } as WizardRow;
    // Only a new ticket or table without scan rules is given a first entry rule. An existing row
    // is left as it is; otherwise unticking its daily entry could be undone right here.
    const keepsEntry = row || !isTicketRow(given) || given.ticketRules.ticket_scan_rules.length > 0;
    const next = keepsEntry ? given : withFirstEntry(given, rows.tickets, lastsSeveralDays(values));
    // A new key isn't found and its row goes to the end; a known one is replaced in its place.
    // Both ways make a new array and leave the form's own untouched.
    const index = list.findIndex(({ requestKey }) => requestKey === next.requestKey);
    const changed = index < 0 ? [...list, next] : list.with(index, next);
    void setFieldValue(ROWS_FIELD[kind], changed, false);
    if (row) tellTemplate(row, changedFigures(row, next));
  }

  async function remove(kind: RowKind, row: WizardRow) {
    // The server comes first: if the organiser declines or the deletion fails, the row stays in
    // the form. A row without an id goes at once, with no question.
    if (row.id && !(await deleteStored(row.id, row))) return;
    // Read from latest, because values here belongs to the render in which the deletion began.
    // Filtering that list would undo whatever changed during the wait.
    const others = rowsOf(latest.current, kind).filter(({ requestKey }) => requestKey !== row.requestKey);
    void setFieldValue(ROWS_FIELD[kind], others, false);
    tellTemplate(row, { removed: true });
  }

  async function deleteStored(id: string, row: WizardRow): Promise<boolean> {
    const title = t("wizard.tickets.deleteSaved", { name: rowName(row, format) });
    // Only ticket types have effects to tell of; an add-on is confirmed by the title alone.
    const message = isTicketRow(row) && sentenceList(null, ...effectsOf([id]));
    if (!(await confirm({ title, message, confirmLabel: t("common:delete"), tone: "danger" }))) return false;
    // An add-on with variants is deleted as a group. A failure becomes false instead of a
    // rejection, since the click handler doesn't wait for remove and nothing would catch it.
    const deletion = isTicketRow(row)
      ? deleteTicketMutation({ ticketTypeId: id })
      : deleteAddonMutation({ addonId: id, isGroup: row.hasVariant });
    // The write tells of its own failure.
    return deletion.then(
      () => true,
      () => false,
    );
  }

  // The daily entry checkbox goes through save as if the row had been typed anew, without a
  // dialog. The dialog is mounted only while a row is being edited, and save leaves closing it to
  // onClose.
  return (
    <>
      <CurrencyNotice rows={rows} currencyCode={context.currencyCode} />
      <RoomNotice rows={rows} />
      {ROW_KINDS.map((kind) => (
        <RowList
          key={kind}
          kind={kind}
          rows={rowsOf(rows, kind)}
          context={context}
          onEdit={(row) => setEdited({ kind, row })}
          onRemove={(row) => void remove(kind, row)}
          onEntry={(row, isEachDay) => save({ kind, row }, withDailyEntry(row, isEachDay))}
        />
      ))}
      <FundlarkCard canTakeCards={context.fundlarkPaymentsReady} />
      {edited && (
        <RowDialog
          {...edited}
          eventId={values.eventId}
          rows={rows}
          context={context}
          onSaved={(typed) => save(edited, typed)}
          onClose={() => setEdited(undefined)}
        />
      )}
      {dialog}
    </>
  );
}

function CurrencyNotice({ rows, currencyCode }: { rows: WizardRows; currencyCode: string }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // Rows of all kinds are named together, but the former currency in the text is that of the first
  // one.
  const affected = ROW_KINDS.flatMap((kind) => rowsOf(rows, kind)).filter((row) =>
    isPricedOtherwise(row, currencyCode),
  );
  if (!affected[0]) return null;
  const names = format.and(affected.map((row) => figuresOf(row).name));
  return (
    <Callout iconName="warning">
      {t("wizard.tickets.otherCurrency", { before: affected[0].selectedCurrency, currency: currencyCode, names })}
    </Callout>
  );
}

/** Here the organiser adds and counts rows without the question of how many people there is room for. */
function RoomNotice({ rows }: { rows: WizardRows }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { values } = useWizardFields();
  // Comes from the answers that the rows were built from; without a template there is none, and no
  // notice.
  const capacity = readCount(values.createdFrom?.answers[QUESTION.capacity] ?? "");
  // Guests of another day or hour take the same places.
  const places = [...rows.tickets, ...rows.tableTypes]
    .filter((row) => !row.checkInStart && !isAtHome(`${row.templateKey} ${row.displayName}`))
    .reduce((sum, row) => sum + (readCount(row.maxInventory) ?? 0) * (readCount(row.maxGuests) || 1), 0);
  // With a capacity of 100, 60 single tickets and 10 tables for 6 make 60 + 60 = 120 places and
  // bring the notice; 40 tickets and the same tables make exactly 100 and don't. A blank quantity
  // counts as 0, blank guests as 1.
  if (!capacity || places <= capacity || lastsSeveralDays(values)) return null;
  return (
    <Callout iconName="warning">
      {t("wizard.tickets.beyondRoom", { planned: format.number(capacity), places: format.number(places) })}
    </Callout>
  );
}

function FundlarkCard({ canTakeCards }: { canTakeCards: boolean }) {
  const { t } = useTranslation("events");
  const { values, updateField, updateFields, errorOf } = useWizardFields();
  // When cards can't be taken, the switch can still be turned off but not on. Each turn of it
  // clears the confirmation, so an earlier tick doesn't carry over.
  return (
    <ToggleCard
      data-walkthrough="wizard-tickets-fundlark"
      iconName="refund"
      title={t("tickets.fundlarkTitle")}
      footer={
        <p className="tw:text-ink-soft">
          {sentences(t("wizard.tickets.fundlarkText"), !canTakeCards && t("tickets.fundlarkCardUnavailable"))}
        </p>
      }
      checked={values.fundlarkEnabled}
      disabled={!canTakeCards && !values.fundlarkEnabled}
      onChange={(isOn) => updateFields({ fundlarkEnabled: isOn, fundlarkConfirmed: false })}
    >
      <FormControl
        data-field-name="fundlarkConfirmed"
        hint={t("tickets.fundlarkConfirmationHelp")}
        error={errorOf("fundlarkConfirmed")}
      >
        <TwCheckbox
          label={t("tickets.fundlarkConfirmation")}
          checked={values.fundlarkConfirmed}
          onChange={({ target }) => updateField("fundlarkConfirmed", target.checked)}
        />
      </FormControl>
    </ToggleCard>
  );
}
