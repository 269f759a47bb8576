import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import type { AddOn } from "../add-on";
import { isNameTaken } from "../form/checks";
import { changedAttributes, useRowForm, type RowFormController, type SavedRow } from "../form/useRowForm";
import { useAddonMutations, useEventTablesQuery, useEventTicketsQuery, type EventId } from "../inventory-queries";
import { validateAddOnValues } from "./add-on-validation";
import { buildAddOnFormContext, toAddOnFormValues, toAddOnPayload } from "./add-on-values";
import type { AddOnFormContext, AddOnFormValues } from "./add-on-values";

export interface AddOnFormOptions {
  /** Without it nothing is sent: saving hands the values to `onSaved`. */
  eventId?: EventId;
  /** What is known of an event that doesn't exist yet. */
  context?: Partial<AddOnFormContext>;
  mode: "create" | "edit";
  /** Read once, when the form opens. An add-on with variants comes as `toAddOnEntries` gives it. */
  initialValues?: AddOn | Partial<AddOnFormValues> | null;
  /** The list's rows, whose names are taken. */
  existingAddons?: readonly { id?: string; name: string }[];
  onSaved?: (row: SavedRow<AddOnFormValues>) => unknown;
  onClose: () => void;
}

export interface AddOnFormController extends RowFormController<AddOnFormValues> {
  context: AddOnFormContext;
}

export function useAddonForm({
  eventId,
  mode,
  existingAddons = [],
  ...options
}: AddOnFormOptions): AddOnFormController {
  const { t } = useTranslation("events");
  const event = useEvent(eventId);
  const tickets = useEventTicketsQuery(eventId);
  const tables = useEventTablesQuery(eventId);
  const { createAddonMutation, updateAddonMutation } = useAddonMutations(eventId);
  const missing = eventId ? [event, tickets, tables].filter((query) => !query.data) : [];
  const contextError = missing.some((query) => query.isError);

  const draft = options.context;
  const context = useMemo(
    () =>
      eventId
        ? buildAddOnFormContext(event.data ?? {}, tickets.data, tables.data)
        : { ...buildAddOnFormContext({}), ...draft },
    [eventId, event.data, tickets.data, tables.data, draft],
  );

  const [source] = useState(options.initialValues ?? {});
  const initialValues = useMemo(() => {
    const values = toAddOnFormValues(source, context);
    return mode === "edit" && values.id ? values : { ...values, id: undefined, selectedCurrency: context.currencyCode };
  }, [source, context, mode]);

  function validate(values: AddOnFormValues) {
    const errors = validateAddOnValues(values, t);
    if (isNameTaken(values, existingAddons, mode === "edit" ? initialValues.name : ""))
      errors.name = t("addons.validation.duplicateName");
    return errors;
  }

  function send(values: AddOnFormValues, requestKey: string) {
    const eventCurrencyCode = context.currencyCode;
    if (!values.id) {
      const payload = toAddOnPayload(values, { eventCurrencyCode, sortOrder: existingAddons.length + 1 });
      return createAddonMutation.mutateAsync({ payload, requestKey });
    }
    const payloadOf = (of: AddOnFormValues) => toAddOnPayload(of, { eventCurrencyCode });
    const payload = changedAttributes(payloadOf(initialValues), payloadOf(values));
    return updateAddonMutation.mutateAsync({ addonId: values.id, isGroup: values.hasVariant, payload });
  }

  const form = useRowForm({
    ...options,
    initialValues,
    isReady: !missing.length,
    validate,
    save: eventId ? async (values, requestKey) => (await send(values, requestKey))?.data?.id : undefined,
  });

  return {
    form,
    context,
    mode,
    contextError,
    contextErrorMessage: t("addons.validation.contextLoadFailed"),
    isContextLoading: missing.length > 0 && !contextError,
    isSubmitting: form.isSubmitting,
    canSubmit: !missing.length,
    submit: form.submitForm,
    retryContext: () => Promise.all(missing.map((query) => query.refetch())),
  };
}
