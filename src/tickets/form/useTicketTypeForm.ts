import { useQuery } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { timeSlotGroupsQuery, useTableTypeMutations, useTicketTypeMutations, type EventId } from "../inventory-queries";
import type { TicketKind, TicketType } from "../ticket-type";
import { isNameTaken } from "./checks";
import { buildTicketFormContext, draftTicketFormContext, type TicketFormContext } from "./ticket-form-context";
import { copiedAttributes, createsTimeSlots, ticketTypeToPayload } from "./ticket-payload";
import { validateTicketTypeValues } from "./ticket-validation";
import { asUnsavedTicketType, toTicketTypeFormValues, type TicketTypeFormValues } from "./ticket-values";
import { changedAttributes, useRowForm, type RowFormController, type SavedRow } from "./useRowForm";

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

export interface TicketTypeFormController extends RowFormController<TicketTypeFormValues> {
  kind: TicketKind;
  eventContext: TicketFormContext;
}

export function useTicketFormContext(eventId: EventId, draft?: Partial<TicketFormContext>) {
  const event = useEvent(eventId);
  // The groups only suggest names, so the form does without them.
  const groups = useQuery(timeSlotGroupsQuery(event.data?.flagTimeSlotsEnabled ? eventId : null)).data;
  const stored = eventId ? event.data : undefined;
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

export function useTicketTypeForm({
  eventId,
  mode,
  kind = "ticket",
  existingTickets = [],
  ...options
}: TicketTypeFormOptions & { confirm?: (values: TicketTypeFormValues) => Promise<boolean> }): TicketTypeFormController {
  const { t } = useTranslation("events");
  const { context, isLoading, isError, retry } = useTicketFormContext(eventId, options.context);
  const tickets = useTicketTypeMutations(eventId);
  const tables = useTableTypeMutations(eventId);

  const [source] = useState<TicketType | Partial<TicketTypeFormValues>>(options.initialValues ?? {});
  const initialValues = useMemo(() => {
    const values = toTicketTypeFormValues(source, context);
    return mode === "edit" && values.id ? values : asUnsavedTicketType(values, context.currencyCode);
  }, [source, context, mode]);

  function validate(values: TicketTypeFormValues) {
    const errors = validateTicketTypeValues(values, context, kind, t);
    // The slots of a group all bear one name.
    const others = existingTickets.flatMap((row) => (row.slotGroupName ? [] : { id: row.id, name: row.displayName }));
    const ownName = mode === "edit" ? initialValues.displayName : "";
    if (!values.flagTicketHasTimeSlots && isNameTaken({ id: values.id, name: values.displayName }, others, ownName))
      errors.displayName = t(`tickets.validation.${kind === "table" ? "duplicateTableName" : "duplicateTicketName"}`);
    return errors;
  }

  function send(values: TicketTypeFormValues, requestKey: string) {
    const attributesOf = (of: TicketTypeFormValues) =>
      ticketTypeToPayload(of, { kind, inventoryMode: context.inventoryMode });
    const attributes = attributesOf(values);
    if (!values.id) {
      const copied = "$original" in source && copiedAttributes(source);
      const input = { payload: { attributes: { ...copied, ...attributes } }, requestKey };
      return kind === "table"
        ? tables.createTableMutation.mutateAsync(input)
        : tickets.createTicketMutation.mutateAsync({ ...input, isTimeSlot: createsTimeSlots(attributes) });
    }
    const payload = { attributes: changedAttributes(attributesOf(initialValues), attributes) };
    return kind === "table"
      ? tables.updateTableMutation.mutateAsync({ tableTypeId: values.id, payload })
      : tickets.updateTicketMutation.mutateAsync({ ticketTypeId: values.id, payload });
  }

  const canSubmit = !isLoading && !isError;
  const form = useRowForm({
    ...options,
    initialValues,
    isReady: canSubmit,
    validate,
    save: eventId ? async (values, requestKey) => (await send(values, requestKey))?.data?.id : undefined,
  });

  return {
    form,
    mode,
    kind,
    eventContext: context,
    contextError: isError,
    contextErrorMessage: t("tickets.validation.contextLoadFailed"),
    isContextLoading: isLoading,
    isSubmitting: form.isSubmitting,
    canSubmit,
    submit: form.submitForm,
    retryContext: retry,
  };
}
