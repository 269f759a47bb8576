/*
 * Adds a day to the event or edits one. The collection's `formOf` supplies the form and its
 * saving, to which this dialog adds suggested values, a check for a date already taken and what
 * follows a save. Whether `day` is given decides the wording, the note about a changed date and
 * the list of people, which needs the id of a saved day.
 */
import { useTranslation } from "react-i18next";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { shiftClock } from "@/kernel/format/wall-clock";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { DateField, TimeField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { eventDayWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { eventDays as eventDayList, type EventDayRecord } from "./event-days";

interface EventDayFormModalProps {
  /** None for a new one. */
  day?: EventDayRecord;
  /** Hears of its date. */
  onSaved?: (date: string) => void;
  onClose: () => void;
}

export function EventDayFormModal({ day, onSaved, onClose }: EventDayFormModalProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { t: ofDates } = useTranslation("events", { keyPrefix: "dates" });
  const format = useFormat();
  const { startDate } = usePlannedEvent();
  useWalkthrough(eventDayWalkthrough);
  const days = useCollection(eventDayList);
  // The latest day by date, whatever the order of the rows, or undefined where there are none.
  // Comparing as text works because the dates are written year first, and `toSorted` leaves the
  // collection's own rows as they are.
  const last = days.rows.toSorted((one, other) => one.date.localeCompare(other.date)).at(-1);
  // A new day follows the last: after 2030-06-14 from 18:00 to 23:30, it suggests 2030-06-15 with
  // the same times. For the first day it takes the date part of the event's start, or an empty
  // date where the event has none.
  const form = days.formOf(day, {
    date: last ? shiftClock(last.date, { days: 1 }) : (startDate ?? "").slice(0, 10),
    startTime: last?.startTime ?? "16:00",
    endTime: last?.endTime ?? "23:00",
  });
  // The check for a taken date skips the row with the form's own `id`; otherwise an existing day
  // could not be saved with its date unchanged.
  return (
    <FormDialog
      {...form}
      size="sm"
      title={t(day ? "actions.editEventDay" : "actions.addEventDay")}
      submitLabel={day ? undefined : t("actions.addEventDay")}
      data-walkthrough={eventDayWalkthrough.anchors.form}
      validate={({ id, date }) => ({
        date: days.rows.some((other) => other.date === date && other.id !== id) ? t("errors.dateExists") : undefined,
      })}
      onSubmit={async (values, submission) => {
        // Awaited first: if saving rejects, neither the notice nor `onSaved` follows. `onSaved`
        // then gets the date just submitted, which may differ from `day.date`.
        await form.onSubmit(values, submission);
        notifySuccess(t(day ? "toasts.dayUpdated" : "toasts.dayAdded"));
        onSaved?.(values.date);
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <DateField
            name="date"
            id="event-day-date"
            label={t("dayForm.date")}
            placeholder={t("dayForm.pickDate")}
            required={t("errors.pickDate")}
          />
          {day && values.date !== day.date && (
            <Callout role="status">{sentences(t("form.toTell"), ofDates("otherDatesStay"))}</Callout>
          )}
          <FieldRow>
            <TimeField
              name="startTime"
              id="event-day-start"
              label={t("dayForm.start")}
              placeholder={t("dayForm.start")}
              required
            />
            <TimeField
              name="endTime"
              after="startTime"
              id="event-day-end"
              label={t("dayForm.end")}
              placeholder={t("dayForm.end")}
              hint={t("dayForm.endHint")}
              required
            />
          </FieldRow>
          {day && <RecordPeople kind="event_day" id={day.id} label={format.venueDay(day.date)} version={day.version} />}
        </>
      )}
    </FormDialog>
  );
}
