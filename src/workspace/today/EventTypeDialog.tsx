/*
 * Loads an event, offers its types as checkboxes and saves the choice with `saveEvent`. Until the
 * event is there, a plain modal shows the loading or the failure, because the form takes its
 * initial ticks from the event. `chosenTypes` turns the ticks into the attributes to save.
 */
import { useTranslation } from "react-i18next";
import { EVENT_TYPES, type EventType } from "@/events/event-types";
import { saveEvent } from "@/kernel/events/event-actions";
import type { Event } from "@/kernel/events/event";
import { useEvent } from "@/kernel/events/event-query";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { CheckboxGroupField } from "@/kit/form/fields";
import { LoadState } from "@/kit/status/LoadState";

interface EventTypeDialogProps {
  eventId: string;
  onClose: () => void;
  onSaved?: () => void;
}

/** What kinds of event it is, which decides on the sections and on Orin's plans. Drawn only while it is open. */
export function EventTypeDialog({ eventId, onClose, onSaved }: EventTypeDialogProps) {
  const { t } = useTranslation("eventOps", { keyPrefix: "eventType" });
  const { t: events } = useTranslation("events", { keyPrefix: "eventTaxonomy" });
  const event = useEvent(eventId);
  const save = useWrite({
    // The form is drawn only when there is data, so the assertion holds. All known types are sent
    // as true or false, so that unticking one is saved too. Say A is the primary type and just B
    // is ticked: A becomes false, B true and the primary type null. The event's `version` goes
    // along with them.
    write: (chosen: EventType[]) => saveEvent(eventId, { attributes: chosenTypes(event.data!, chosen) }),
    refreshes: { eventId },
    success: t("saved"),
    failure: t("saveFailed"),
    onSuccess: onSaved,
  });
  if (!event.data)
    return (
      <BaseModal isOpen title={t("title")} onClose={onClose}>
        <LoadState of={event} failedTitle={t("loadFailed")}>
          {() => null}
        </LoadState>
      </BaseModal>
    );
  // The default covers a missing `eventType`, and the `?.` below covers null, which a default
  // doesn't replace. Either way the form starts with nothing ticked and can't be submitted until
  // something is.
  const { eventType = {} } = event.data;
  return (
    <FormDialog
      title={t("title")}
      data-walkthrough="em-today-event-type"
      draftPlace={`event-type/${eventId}`}
      initialValues={{ types: EVENT_TYPES.filter((type) => eventType?.[type]) }}
      submitLabel={t("save")}
      isSubmitDisabled={({ types }) => !types.length}
      onSubmit={({ types }) => save(types)}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <p className="tw:text-ink-soft">{t("description")}</p>
          <CheckboxGroupField
            name="types"
            className="tw:[&_fieldset]:grid tw:[&_fieldset]:grid-cols-2 tw:sm:[&_fieldset]:grid-cols-3"
            options={EVENT_TYPES.map((value) => ({ value, label: events(`eventType_${value}`) }))}
          />
          {!values.types.length && <output className="tw:text-sm tw:text-danger">{t("needOne")}</output>}
        </>
      )}
    </FormDialog>
  );
}

/** A primary type that isn't among the types any more is none. */
export const chosenTypes = (event: Event, chosen: readonly EventType[]): Record<string, unknown> => ({
  eventType: { ...event.eventType, ...Object.fromEntries(EVENT_TYPES.map((type) => [type, chosen.includes(type)])) },
  primaryEventType: chosen.find((type) => type === event.primaryEventType) ?? null,
  version: event.version,
});
