/*
 * Edits an event's sales rules in one Formik form and saves only what differs from the newest
 * known event. Three sets of values meet here: those the form began with, those the user has
 * typed, and "theirs", taken from the current event prop, which may hold a colleague's newer
 * changes. Edits are measured from the first set and put on the third, and if both people changed
 * the same setting, the user chooses whose stays. The cards inside share the form through
 * FormikProvider, and drafts, unsaved marks and saving marks are reported through hooks.
 */
import { Form, FormikProvider, useFormik, useFormikContext } from "formik";
import { useEffect, useEffectEvent, useState } from "react";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { useSalesEndHint } from "@/events/useSalesEndHint";
import { useSalesStartHint } from "@/events/useSalesStartHint";
import { FigureInput } from "@/kernel/form/FigureInput";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { fieldErrorsOf, isVersionConflict } from "@/kernel/api/failures";
import { ConflictChoice } from "@/kernel/form/ConflictChoice";
import { isContested, isSame, withEdits, withoutContested } from "@/kernel/form/form-values";
import { useKeptDraft } from "@/kernel/session/useKeptDraft";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { useSavingMark } from "@/kit/form/edited-fields";
import { FormField } from "@/kit/form/FormField";
import { Input } from "@/kit/inputs/Input";
import { ScrollToFirstError } from "@/kit/form/ScrollToFirstError";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { TagsInput } from "@/kit/inputs/TagsInput";
import { eventTicketsSettingsWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useEventTicketsQuery } from "../../inventory-queries";
import { fullTypeName } from "../../slot-groups";
import { isAboveOrderLimit } from "../../form/useOrderLimitHint";
import { useSaveEvent } from "../useSaveEvent";
import { useUnsavedMark } from "../useUnsavedMark";
import { AntiScalpingCard } from "./AntiScalpingCard";
import { FundlarkCard } from "./FundlarkCard";
import { RewardsCard } from "./RewardsCard";
import {
  changedOptions,
  toTicketOptions,
  UNDIVIDED,
  validateTicketOptions,
  type TicketOptions,
} from "./ticket-options";

const { anchors } = eventTicketsSettingsWalkthrough;

/** The rules that hold for all ticket sales of an event. */
export function TicketOptionsForm({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const saveEvent = useSaveEvent(event);
  const isVlDomain = useAppSelector((state) => state.shared.isVlDomain);
  // The partner's domain neither shows nor saves an outside address.
  const optionsOf = (source: Event) => toTicketOptions(isVlDomain ? { ...source, externalUrl: undefined } : source);
  // Worked out anew at each render, so it follows the event, whereas form.initialValues stays at
  // what the user's edits started from. The difference between the two is what somebody else has
  // changed.
  const theirs = optionsOf(event);
  // Remembers that a save ran into a colleague's change. The choice is shown only if the values
  // are also still contested, so undoing the contested edit makes it go away.
  const [hasCollided, setCollided] = useState(false);

  // Formik isn't told to reinitialise, so a newer event doesn't overwrite what is being typed.
  // Moving to new starting values is done explicitly through resetForm.
  const form = useFormik<TicketOptions>({
    initialValues: optionsOf(event),
    validate: (values) => validateTicketOptions(values, t, event),
    async onSubmit(values, { resetForm, setErrors }): Promise<void> {
      try {
        // Checked before anything is sent: a clash that is already known needs the user's
        // decision, not a request.
        if (collidesWith(values)) return setCollided(true);
        // Say the form began with a minimum of 2 and a maximum of 10. A colleague raises the
        // minimum to 5 and the user lowers the maximum to 4. Nothing is contested, but the merged
        // 5 and 4 fail validation, so the values are put on theirs and the user sees the error
        // instead of a save.
        const merged = withEdits(theirs, form.initialValues, values, UNDIVIDED);
        // Two people's changes may each be sound, but not together.
        if (Object.keys(validateTicketOptions(merged, t, event)).length) return putOnTheirs(values);
        // Compared with theirs, not with the form's starting values, because merged already
        // contains the colleague's changes and these must not be sent again as the user's own.
        const saved = await saveEvent(changedOptions(merged, theirs), t("eventTickets.ticketSettingsUpdated"));
        // What the server returned becomes the new starting point, so the form is no longer dirty
        // and the save bar disappears.
        resetForm({ values: optionsOf(saved) });
      } catch (failure) {
        // A version conflict means that the event changed on the server in the meantime. Another
        // kind of failure clears the mark, so that the choice isn't offered for it.
        setCollided(isVersionConflict(failure));
        // A failure that names no fields clears the field errors of the form.
        setErrors(fieldErrorsOf(failure) ?? {});
      }
    },
  });
  // Whether putting the edits from before to values on theirs would change nothing, which means
  // that the event already has them.
  const holds = (before: TicketOptions, values: TicketOptions) =>
    isSame(withEdits(theirs, before, values, UNDIVIDED), theirs);
  // After a lost answer, what was typed may be saved already.
  const follow = useEffectEvent(() => holds(form.initialValues, form.values) && form.resetForm({ values: theirs }));
  // Runs when the event changes, not at each keystroke. The effect event reads the latest form
  // without being a dependency. A form without edits moves on to the new event this way, too.
  useEffect(() => void follow(), [event]);
  // The event's id is part of the key, so that a draft can't turn up in another event's form.
  useKeptDraft(`ticket-options:${event.id}`, form, {
    // Back over the values that it was typed over, so that a colleague's are news.
    restore({ saved, values }) {
      // A draft whose edits the event already contains isn't worth bringing back.
      if (holds(saved, values)) return;
      // The reset has to come first, since it replaces the values as well as the starting point;
      // after setValues it would wipe the restored edits.
      form.resetForm({ values: saved });
      void form.setValues(values);
    },
  });
  useUnsavedMark("ticketOptions", form.dirty);
  useSavingMark(form.isSubmitting);

  /** Tags that a colleague has added are no matter: both people's stay. */
  const inQuestion = { ...theirs, attendeeTags: form.initialValues.attendeeTags };

  /** Whether a colleague has changed the same since the form began. */
  function collidesWith(values: TicketOptions): boolean {
    // Three-way: a setting is contested when both sides moved it from the starting value, not when
    // just one did. The deadline's fields count as one, so a colleague's new mode clashes with the
    // user's new minutes.
    return isContested(inQuestion, form.initialValues, values, UNDIVIDED);
  }

  function loadTheirs() {
    // Only the contested edits are given up; the user's other edits are put on theirs and stay
    // unsaved.
    putOnTheirs(withoutContested(inQuestion, form.initialValues, form.values, UNDIVIDED));
  }

  // Moves the form's starting point to theirs and applies the user's edits again on top.
  // Afterwards these values are no longer contested, because the colleague's changes are now part
  // of the start.
  function putOnTheirs(values: TicketOptions) {
    // The edits must be measured from the old starting values; measured from theirs, a colleague's
    // change would look like the user undoing it.
    const { initialValues: before, touched } = form;
    // React renders both updates before this returns, so the submitForm that keepMine calls next
    // sees the new starting point and values.
    flushSync(() => {
      // Touched marks are carried over and the submit count is set to 1, so that the save bar asks
      // to check the fields if the merged values are invalid.
      form.resetForm({ values: theirs, touched, submitCount: 1 });
      void form.setValues(withEdits(theirs, before, values, UNDIVIDED));
    });
  }

  function keepMine() {
    // Must come before submitting: on the old starting point onSubmit would find the same clash
    // again and stop.
    putOnTheirs(form.values);
    void form.submitForm();
  }

  // Discard resets to theirs, not to the values the form began with, so the user ends up with the
  // event as it is now. The save bar exists only while the form is dirty.
  return (
    <FormikProvider value={form}>
      <Form noValidate className="tw:@container tw:flex tw:flex-col tw:gap-4">
        <ScrollToFirstError />
        <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:@5xl:grid-cols-[3fr_2fr]">
          <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
            <SalesCard event={event} offersExternalUrl={!isVlDomain} />
            <RewardsCard event={event} />
          </div>
          <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
            <FundlarkCard event={event} />
            <Card
              title={t("ticketOptions.tagsTitle")}
              subtitle={t("ticketOptions.tagsSubtitle")}
              icon="people"
              data-walkthrough={anchors.tags}
            >
              <FormField<string[]> name="attendeeTags">
                {({ field, helpers }) => (
                  <TagsInput
                    id={field.id}
                    aria-label={t("ticketOptions.tagsTitle")}
                    placeholder={t("common:addATag")}
                    allowSpaces
                    addOnBlur
                    value={field.value}
                    onChange={helpers.setValue}
                  />
                )}
              </FormField>
            </Card>
            <AntiScalpingCard event={event} />
          </div>
        </div>
        {hasCollided && collidesWith(form.values) && <ConflictChoice conflict={{ loadTheirs, keepMine }} />}
        {form.dirty && (
          <div
            data-save-bar
            className="tw:sticky tw:bottom-3 tw:z-(--z-sticky) tw:flex tw:flex-wrap tw:items-center tw:justify-end tw:gap-2 tw:rounded-card tw:bg-surface tw:px-3 tw:py-2.5 tw:shadow-floating"
          >
            <output className="tw:grow tw:pl-1 tw:text-sm tw:text-ink-soft">
              {form.submitCount > 0 && !form.isValid ? (
                <span className="tw:text-danger">{t("common:form.checkFields")}</span>
              ) : (
                t("common:form.unsaved")
              )}
            </output>
            <Button variant="ghost" disabled={form.isSubmitting} onClick={() => form.resetForm({ values: theirs })}>
              {t("common:form.discard")}
            </Button>
            <Button type="submit" isLoading={form.isSubmitting}>
              {t("eventTickets.saveButton")}
            </Button>
          </div>
        )}
      </Form>
    </FormikProvider>
  );
}

/**
 * Reads the form from context and needs the event as well, because the hints and the end picker
 * depend on the event's own dates.
 */
function SalesCard({ event, offersExternalUrl }: { event: Event; offersExternalUrl: boolean }) {
  const { t } = useTranslation("events");
  const { values } = useFormikContext<TicketOptions>();
  const salesStartHint = useSalesStartHint(values.salesStartDate, event.salesStartDate);
  const salesEndHint = useSalesEndHint(values.salesEndDate, event);
  const format = useFormat();
  // Ticket types sold in multiples larger than the typed order limit. It follows the unsaved
  // limit, so the hint changes while typing; before the query has data there is nothing to list.
  const shutOut = useEventTicketsQuery(event.id).data?.filter(({ quantityIncrement }) =>
    isAboveOrderLimit(quantityIncrement, Number(values.maxTicketsPerOrder)),
  );
  // The set names a type once even if several of its tickets are shut out.
  const types = format.and([...new Set(shutOut?.map(fullTypeName))]);
  // A date is clearable exactly when it isn't required. Only the sales end gets the end-of-event
  // settings; for the start, the spread of false adds nothing.
  const date = (name: string, label: string, isRequired: boolean, hint?: string) => (
    <FormField name={name} label={label} required={isRequired} hint={hint}>
      {({ field, helpers }) => (
        <DatePicker
          id={field.id}
          value={field.value}
          isClearable={!isRequired}
          {...(name === "salesEndDate" && { isEnd: true, wholeEnd: event.endDate })}
          onChange={(text) => helpers.setValue(text)}
        />
      )}
    </FormField>
  );
  // For the outside address, null means switched off and an empty text means switched on but not
  // filled in, which validation rejects. Switching off drops the typed address, so switching on
  // again starts empty.
  return (
    <Card
      title={t("ticketOptions.salesTitle")}
      subtitle={t("ticketOptions.salesSubtitle")}
      icon="upcoming"
      data-walkthrough={anchors.settingsCard}
      contentClassName="tw:grid tw:gap-4 tw:md:grid-cols-2"
    >
      {date("salesStartDate", t("tickets.salesStart"), false, salesStartHint)}
      {date("salesEndDate", t("tickets.salesEnd"), true, salesEndHint)}
      <FormField name="minOrder" label={t("ticketOptions.minOrder")}>
        {({ field, helpers }) => <FigureInput {...field} onChange={helpers.setValue} placeholder="1" />}
      </FormField>
      <FormField
        name="maxTicketsPerOrder"
        label={t("ticketOptions.maxOrder")}
        hint={types && t("ticketOptions.belowMultiples", { types })}
      >
        {({ field, helpers }) => (
          <FigureInput {...field} onChange={helpers.setValue} placeholder={t("ticketOptions.noLimit")} />
        )}
      </FormField>
      {offersExternalUrl && (
        <FormField<string | null> name="externalUrl" className="tw:border-t tw:border-line tw:pt-4 tw:md:col-span-2">
          {({ field, helpers }) => (
            <>
              <SwitchField
                label={t("ticketOptions.externalUrlSwitch")}
                description={t("ticketOptions.externalUrlText")}
                checked={field.value !== null}
                onChange={(_, isOn) => helpers.setValue(isOn ? "" : null)}
              />
              {field.value !== null && (
                <Input
                  {...field}
                  value={field.value}
                  type="url"
                  placeholder="https://"
                  aria-label={t("ticketOptions.externalUrl")}
                  className="tw:mt-1.5"
                />
              )}
            </>
          )}
        </FormField>
      )}
    </Card>
  );
}
