/*
 * Drives the form that creates, duplicates or edits a ticket type or table type. The stored event,
 * or a draft context if there is no eventId, turns the source into initial values, and the same
 * conversions later make the payload. An edit reads the stored list again before it writes, so
 * that the values the form started from, the stored ones and the user's can be compared; conflicts
 * and questions come up before the update is sent. Without an eventId nothing is written and
 * onSaved alone receives the values.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { versionConflict } from "@/kernel/api/failures";
import { useEvent } from "@/kernel/events/event-query";
import { asListed } from "@/kernel/form/as-listed";
import { isTaken, soundOr, withEdits } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { tableTypesQuery, ticketTypesQuery, timeSlotGroupsQuery, type EventId } from "../inventory-queries";
import { fetchEventTableTypes, fetchEventTicketTypes, TicketTypesApi } from "../ticket-service";
import type { TicketAttributes, TicketKind, TicketType } from "../ticket-type";
import { isNameTaken } from "./checks";
import { readCount } from "./figures";
import { changesFor, onceRead, type Edit, type RowForm, type SavedRow } from "./row-form";
import { buildTicketFormContext, draftTicketFormContext, type TicketFormContext } from "./ticket-form-context";
import { copiedAttributes, createsTimeSlots, ticketTypeToPayload } from "./ticket-payload";
import { validateTicketTypeValues } from "./ticket-validation";
import { asUnsavedTicketType, toTicketTypeFormValues, type TicketTypeFormValues } from "./ticket-values";
import { wallClockTime } from "./time-slots";

export interface TicketTypeFormOptions {
  /** Without it nothing is sent: saving hands the values to `onSaved`. */
  eventId?: EventId;
  /** What is known of an event that doesn't exist yet. */
  context?: Partial<TicketFormContext>;
  mode: "create" | "edit";
  kind?: TicketKind;
  /** Read once, when the form opens. In create mode a stored type is duplicated. */
  initialValues?: TicketType | Partial<TicketTypeFormValues> | null;
  /** The list's rows, whose names are taken. */
  existingTickets?: readonly { id?: string; displayName: string; slotGroupName?: string | null }[];
  onSaved?: (row: SavedRow<TicketTypeFormValues>) => unknown;
  onClose: () => void;
}

/** When it is on sale. */
const SALE_TIMES: (keyof TicketTypeFormValues)[] = [
  "optionSaleDates",
  "displaySaleDates",
  "flagAlwaysAvailable",
  "salesStart",
  "salesEnd",
];
/** What is switched off goes out empty, so whoever keeps a figure keeps its switch. */
const SWITCHED: (keyof TicketTypeFormValues)[][] = [
  ["displayMaxQuantity", "maxQuantity"],
  ["displayMaxQuantityPerAccount", "maxQuantityPerAccount"],
  ["displayWaitingListMaxQuantity", "waitingListMaxQuantity"],
  ["holdTicketsEnabled", "ticketHolds"],
  ["flagDifferentTime", "checkInStart"],
  ["flagDifferentTime", "checkInEnd"],
];

function useTicketFormContext(eventId: EventId, draft?: Partial<TicketFormContext>) {
  // Hooks can't be called conditionally, so this runs without an eventId too; its answer is then
  // ignored in favour of the draft.
  const event = useEvent(eventId);
  // The groups only suggest names, so the form does without them.
  const groups = useQuery(timeSlotGroupsQuery(event.data?.flagTimeSlotsEnabled ? eventId : null)).data;
  const stored = eventId ? event.data : undefined;
  // Loading and failure count only while there is no event to work with. If a refetch fails but
  // data is still there, the form stays usable.
  const isMissing = !!eventId && !stored;
  return {
    context: useMemo(
      () => (stored ? buildTicketFormContext(stored, groups) : draftTicketFormContext(draft)),
      [stored, groups, draft],
    ),
    isLoading: isMissing && !event.isError,
    isError: isMissing && event.isError,
    retry: event.refetch,
  };
}

export function useTicketTypeForm(options: TicketTypeFormOptions) {
  const { eventId, mode, kind = "ticket", existingTickets = [], onSaved } = options;
  const { t } = useTranslation("events");
  const { context, isLoading, isError, retry } = useTicketFormContext(eventId, options.context);

  // State without a setter keeps the first value, so a list that is refetched while the form is
  // open can't swap the row under the user.
  const [source] = useState<TicketType | Partial<TicketTypeFormValues>>(options.initialValues ?? {});
  // Computed again when the context changes, for example once the event has loaded. Only an edited
  // row with an id keeps its values as they are; a duplicate or a row not yet stored is made an
  // unsaved one in the context's currency, so a GBP row becomes JPY if the event has changed to
  // that.
  const initialValues = useMemo(() => {
    const values = toTicketTypeFormValues(source, context);
    return mode === "edit" && values.id ? values : asUnsavedTicketType(values, context.currencyCode);
  }, [source, context, mode]);

  // Serves both the form and the write, which checks the user's edits once more on top of the
  // stored copy.
  function validate(values: TicketTypeFormValues) {
    const errors = validateTicketTypeValues(values, context, kind, t);
    // The slots of a group all bear one name.
    const others = existingTickets.flatMap((row) => (row.slotGroupName ? [] : { id: row.id, name: row.displayName }));
    // A row without an id can't be recognised in the list by id, so in edit mode its opening name
    // counts as its own. With "Early" and "Late" listed, editing "Early" may keep that name but
    // not take "Late".
    const ownName = mode === "edit" ? initialValues.displayName : "";
    if (!values.flagTicketHasTimeSlots && isNameTaken({ id: values.id, name: values.displayName }, others, ownName))
      errors.displayName = t(`tickets.validation.${kind === "table" ? "duplicateTableName" : "duplicateTicketName"}`);
    return errors;
  }

  const valuesOf = (copy: unknown) => toTicketTypeFormValues(copy as TicketType, context);
  // Saved, stored and edited values all pass through here with the same kind and inventory mode,
  // so a difference between the results comes from the values alone.
  const attributesOf = (values: TicketTypeFormValues) =>
    ticketTypeToPayload(values, { kind, inventoryMode: context.inventoryMode });

  async function create(id: string | number, attributes: TicketAttributes, requestKey: string) {
    // Only a stored type has $original. Its copied attributes go in first, so that whatever the
    // form sets overrides them.
    const payload = { attributes: { ...("$original" in source && copiedAttributes(source)), ...attributes } };
    const answer = await (kind === "table"
      ? TicketTypesApi.createTableType(id, payload, { requestKey })
      : TicketTypesApi.createTicketType(id, payload, { requestKey, isTimeSlot: createsTimeSlots(attributes) }));
    return answer?.data?.id?.toString();
  }

  // Tells whether the row was sold out when the form opened, as source never changes afterwards.
  const isSoldOut = mode === "edit" && "flagSoldOut" in source && source.flagSoldOut;
  const { confirm, dialog: soldOutQuestion } = useConfirm();

  async function ask(message: string) {
    // Declining throws instead of returning false, so the write ends there and its update request
    // is never reached.
    if (!(await confirm({ title: t("common:areYouSure"), message })))
      throw new DOMException("The user declined.", "AbortError");
  }

  /** Another number of tickets puts on sale what a colleague may have taken off it while the form was open. */
  async function askIfSoldOut(changes: TicketAttributes, now?: TicketType) {
    // Someone who opened the form on a sold-out row already knew, and isn't asked.
    if (!now?.flagSoldOut || isSoldOut) return;
    if ("maxInventory" in changes || "stock" in changes) await ask(t("ticket.soldOutMeanwhile"));
  }

  /** A slot that moves to the time of another one doubles the places there. */
  async function askIfTaken(values: TicketTypeFormValues, changes: TicketAttributes, stored: readonly TicketType[]) {
    if (!values.active || !values.flagTicketHasTimeSlots || !("checkInStart" in changes)) return;
    // Another row takes the place if it has the same name, group and start by the wall clock. The
    // row itself is left out by its id, and a row without an active flag counts as active.
    const isThere = ({ id, active, displayName, slotGroupName, slotStartDate }: TicketType) =>
      id !== values.id &&
      active !== false &&
      displayName === values.displayName.trim() &&
      slotGroupName === values.slotGroupName.trim() &&
      wallClockTime(slotStartDate ?? "") === wallClockTime(values.checkInStart);
    if (stored.some(isThere)) await ask(t("ticket.timeSlots.taken", { name: values.displayName }));
  }

  const save = useWrite({
    // The order matters: read the stored row, look for conflicts, check the blend, ask, and only
    // then update. A row without an id, duplicates included, goes to create and skips all of that.
    async write({ values, saved }: Edit<TicketTypeFormValues>, { key }) {
      if (!eventId) return undefined;
      if (!values.id) return create(eventId, attributesOf(values), key);
      const stored = await (kind === "table" ? fetchEventTableTypes : fetchEventTicketTypes)(eventId);
      const now = stored.find(({ id }) => id === values.id);
      const before = attributesOf(saved);
      // What is left falls with every sale, which is nobody's change.
      const own = "stock" in before && { stock: before.stock };
      // Stock is taken from the opening values. If the form opened with 40 left and 3 were sold
      // since, current still says 40, so the sales don't pass for a colleague's edit.
      const current = now && { attributes: { ...attributesOf(valuesOf(now)), ...own }, copy: now };
      const [theirs, known, chosen] = [now && valuesOf(now), saved, values].map((each) => each?.optionSaleDates);
      // Only a sale date option that the user has changed can conflict here. One left alone is
      // never held against the stored choice.
      if (now && chosen !== known && isTaken(theirs, known, chosen)) throw versionConflict(now);
      const payload = { attributes: changesFor(before, attributesOf(values), current) };
      // The result is dropped, so this call matters only if it throws, which stops the save before
      // a question is asked or anything is sent.
      if (now) soundOr(valuesOf(now), withEdits(valuesOf(now), saved, values, [SALE_TIMES]), validate);
      await askIfSoldOut(payload.attributes, now);
      await askIfTaken(values, payload.attributes, stored);
      await (kind === "table"
        ? TicketTypesApi.updateTableType(values.id, payload)
        : TicketTypesApi.updateTicketType(eventId, values.id, payload));
      return values.id;
    },
    refreshes: eventId ? { eventId: String(eventId) } : undefined,
    confirm({ values, saved }) {
      // An empty percentage counts as 100, meaning no deposit, and needs no question. With 30 the
      // message names 30 now and 70 remaining.
      const depositPercent = readCount(values.depositPercent) ?? 100;
      // An edit that leaves the percentage as it was isn't asked about it again.
      const wasConfirmed = mode === "edit" && values.depositPercent === saved.depositPercent;
      if (kind === "ticket" || depositPercent === 100 || wasConfirmed) return undefined;
      const message = t("ticket.depositConfirmMessage", { depositPercent, remainingPercent: 100 - depositPercent });
      return { title: t("common:areYouSure"), message };
    },
  });

  const form: RowForm<TicketTypeFormValues> = {
    mode,
    initialValues,
    validate,
    valuesOf,
    undivided: [SALE_TIMES, ...SWITCHED],
    now: onceRead(
      kind === "table"
        ? asListed(tableTypesQuery(eventId), initialValues, valuesOf)
        : asListed(ticketTypesQuery(eventId), initialValues, valuesOf),
    ),
    // onSaved runs only after the save has succeeded, and gets the id in the values as well. For
    // an event that doesn't exist yet that id is undefined.
    async onSubmit(values, { saved }) {
      const id = await save({ values, saved });
      await onSaved?.({ id, values: { ...values, id } });
    },
    context: { isLoading, isError, retry, message: t("tickets.validation.contextLoadFailed") },
  };
  // Two dialogs that the caller has to render: question belongs to the deposit, soldOutQuestion to
  // everything raised through ask, so to taken time slots too. If one isn't rendered, its question
  // can't be answered.
  return { form, kind, eventContext: context, question: save.dialog, isSoldOut, soldOutQuestion };
}
