/*
 * Builds what the add-on form needs to open, validate and save, for an event that exists or for
 * one still being set up. The event, tickets and tables become the context, the context and the
 * given add-on become the initial values, and these decide how names are checked and which stored
 * add-on is watched. On submit, `save` creates or updates the add-on and passes the id on to
 * `onSaved`. Without an `eventId` the same path runs, but nothing is loaded or sent.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { asListed } from "@/kernel/form/as-listed";
import { useWrite } from "@/kernel/form/useWrite";
import { toAddOnEntries, type AddOn, type AddOnEntry } from "../add-on";
import { AddonsApi, fetchEventAddons } from "../add-on-service";
import { isNameTaken } from "../form/checks";
import { changesFor, onceRead, type Edit, type RowForm, type SavedRow } from "../form/row-form";
import { addOnsQuery, useEventTablesQuery, useEventTicketsQuery, type EventId } from "../inventory-queries";
import { validateAddOnValues } from "./add-on-validation";
import { buildAddOnFormContext, stockBesideSales, toAddOnFormValues, toAddOnPayload } from "./add-on-values";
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

export function useAddonForm(options: AddOnFormOptions) {
  const { eventId, mode, existingAddons = [], onSaved } = options;
  const { t } = useTranslation("events");
  const event = useEvent(eventId);
  const tickets = useEventTicketsQuery(eventId);
  const tables = useEventTablesQuery(eventId);
  // The queries still without data, whether loading or failed. One that has data doesn't count,
  // even if a later refresh fails, so the form isn't taken away from the user.
  const missing = eventId ? [event, tickets, tables].filter((query) => !query.data) : [];
  const contextError = missing.some((query) => query.isError);

  const draft = options.context;
  // Without an event, the draft's fields are laid over an empty context, so those it leaves out
  // keep their defaults.
  const context = useMemo(
    () =>
      eventId
        ? buildAddOnFormContext(event.data ?? {}, tickets.data, tables.data)
        : { ...buildAddOnFormContext({}), ...draft },
    [eventId, event.data, tickets.data, tables.data, draft],
  );

  // State keeps the first value given, so a parent that passes a new object later doesn't restart
  // the form.
  const [source] = useState(options.initialValues ?? {});
  const initialValues = useMemo(() => {
    const values = toAddOnFormValues(source, context);
    // Outside a real edit the id is removed, so an add-on passed in create mode is saved as a new
    // one instead of overwriting its source. It also takes the event's currency.
    return mode === "edit" && values.id ? values : { ...values, id: undefined, selectedCurrency: context.currencyCode };
  }, [source, context, mode]);

  function validate(values: AddOnFormValues) {
    const errors = validateAddOnValues(values, t);
    // When editing, the name the form opened with is passed along, so an unchanged name isn't
    // refused as its own duplicate.
    if (isNameTaken(values, existingAddons, mode === "edit" ? initialValues.name : ""))
      errors.name = t("addons.validation.duplicateName");
    return errors;
  }

  const eventCurrencyCode = context.currencyCode;
  const valuesOf = (copy: unknown) => toAddOnFormValues(copy as AddOnEntry, context);
  const save = useWrite({
    async write({ values, saved }: Edit<AddOnFormValues>, { key: requestKey }) {
      if (!eventId) return undefined;
      // The id decides between creating and updating. A new add-on goes to the end: with 3
      // existing ones its `sortOrder` is 4.
      if (!values.id) {
        const payload = toAddOnPayload(values, { eventCurrencyCode, sortOrder: existingAddons.length + 1 });
        return (await AddonsApi.createAddon(String(eventId), payload, { requestKey }))?.data?.id?.toString();
      }
      const payloadOf = (of: AddOnFormValues) => toAddOnPayload(of, { eventCurrencyCode });
      const before = payloadOf(saved);
      // Read afresh right before the update, so that changes made elsewhere since the form opened
      // can be told apart from the user's own.
      const stored = toAddOnEntries(await fetchEventAddons(eventId));
      // The id alone isn't enough, because a group and a plain add-on can share it.
      const now = stored.find(({ id, isGroup }) => id === values.id && isGroup === values.hasVariant);
      // If the form opened with 10 and 7 are left now, this gives 10, so three sales don't look
      // like someone's edit. If 12 are left, it gives 12, which does count as a change.
      const stock = stockBesideSales(before.stock, now?.stock ?? null);
      // Stays undefined when the add-on is no longer stored. Otherwise the stored copy goes
      // through the same conversions as the form's values, so the payloads compare field by field.
      const current = now && { attributes: { ...payloadOf(valuesOf(now)), stock }, copy: now };
      const update = values.hasVariant ? AddonsApi.updateAddonGroup : AddonsApi.updateAddon;
      await update(values.id, changesFor(before, payloadOf(values), current));
      return values.id;
    },
    refreshes: eventId ? { eventId: String(eventId) } : undefined,
  });

  // A group of variants may have the id of an add-on.
  const sameKind = {
    ...addOnsQuery(eventId),
    select: (all: AddOn[]) => toAddOnEntries(all).filter(({ isGroup }) => isGroup === initialValues.hasVariant),
  };
  const form: RowForm<AddOnFormValues> = {
    mode,
    initialValues,
    validate,
    valuesOf,
    now: onceRead(asListed(sameKind, initialValues, valuesOf)),
    async onSubmit(values, { saved }) {
      // If saving fails, `onSaved` isn't called. The new id is put into the values, so that saving
      // them again updates the add-on.
      const id = await save({ values, saved });
      await onSaved?.({ id, values: { ...values, id } });
    },
    context: {
      isLoading: missing.length > 0 && !contextError,
      isError: contextError,
      message: t("addons.validation.contextLoadFailed"),
      // Repeats only the queries that have no data.
      retry: () => Promise.all(missing.map((query) => query.refetch())),
    },
  };
  return { form, context };
}
