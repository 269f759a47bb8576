/*
 * Adds a performance or edits one, in a dialog. A programming item is turned into flat form values
 * and back again on submit; in between, the event day and the start time together decide the
 * calendar date that is stored. While someone fills it in, choosing an act or another start time
 * patches the related fields, but leaves alone what was entered by hand. The same values are also
 * turned into a plan, from which the notices about simultaneous and moved sets are drawn.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { DateField, MultiSelectField, SelectField, TextAreaField, TimeField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { itemTimesOf, placeOf, programmingItems, timeSlotsOf, type ProgrammingItemRecord } from "../programming-items";
import { SameTimeNotice } from "../SameTimeNotice";
import { clockOf, dateInDay, eventDateOf, isClock, minutesOf, timesIn } from "../set-times";
import { useNoneYet } from "../useNoneYet";
import { MovedNotice } from "./MovedNotice";
import { useSchedule } from "./useSchedule";
import { useScheduleFormat } from "./useScheduleFormat";

/** What a new performance starts with. */
export interface PerformanceStart {
  /**
   * Both are wishes: a date or stage that the schedule doesn't have is dropped.
   */
  date?: string;
  stageId?: string;
}

interface PerformanceFormProps {
  /** None for a new one. */
  performanceId?: string;
  start?: PerformanceStart;
  onClose: () => void;
}

interface PerformanceValues {
  /**
   * Comes from the record that the values were read from and goes back with the save, so it must
   * stay together with them.
   */
  version: number;
  /** Their bookings' ids. */
  performers: string[];
  /**
   * Can stand in for performers: validation asks for at least one of the two.
   */
  label: string;
  /** The event day's date; after midnight the clocks show the next one. */
  day: string;
  /**
   * Empty for no stage; it is stored as null.
   */
  stageId: string;
  startTime: string;
  endTime: string;
  setType: string;
  notes: string;
}

export function PerformanceForm({ performanceId, start: given, onClose }: PerformanceFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { participant } = useWorkspace();
  const { dayText, longDayText } = useScheduleFormat();
  const { days, stages, artists, performerLabel } = useSchedule();
  const noneYet = useNoneYet();
  const items = useCollection(programmingItems);
  // It stays the same once a colleague has deleted it, or a save would add it anew.
  const [opened] = useState(() => items.rows.find(({ id }) => id === performanceId));
  const form = items.formOf(opened);
  // A day of the schedule may have no event day record behind it. Those are left out here, and
  // `dateOf` then takes their date as it is.
  const eventDays = days.flatMap(({ day }) => day ?? []);
  // Whoever looks at one day or stage adds to it, unless it is gone by now.
  const [address] = useSearchParams();
  // A given start replaces the address as a whole. One with just a date doesn't take its stage
  // from the address.
  const asked = given ?? { date: address.get("day"), stageId: address.get("stage") };
  const start = {
    date: days.find(({ date }) => date === asked.date)?.date,
    stageId: stages.find(({ id }) => id === asked.stageId)?.id,
  };
  const { startDate } = usePlannedEvent();
  // With several days nobody can tell which one is meant, so none is filled in. A single day is
  // taken; without days it is the date part of the event's start, so "2025-07-05T18:00" gives
  // "2025-07-05".
  const onlyDay = days.length > 1 ? undefined : (days[0]?.date ?? startDate?.slice(0, 10));
  const onlyStage = stages.length === 1 ? stages[0]?.id : undefined;

  // Also run by the dialog on other copies of the record, so whatever belongs to the record has to
  // be read from `item`. An item without a time slot starts on the asked or only day. The asked or
  // only stage is filled in for a new performance alone: an existing one without a stage keeps it
  // empty, or opening and saving it would give it one.
  function valuesOf(item: ProgrammingItemRecord): PerformanceValues {
    const [slot] = timeSlotsOf([item]);
    return {
      version: item.version,
      performers: item.participants.map(({ talentBookingId }) => talentBookingId),
      label: item.title,
      day: slot ? eventDateOf(eventDays, slot) : (start.date ?? onlyDay ?? ""),
      stageId: item.venueId ?? (performanceId ? "" : (start.stageId ?? onlyStage ?? "")),
      startTime: slot?.startTime ?? "",
      endTime: slot?.endTime ?? "",
      setType: item.description,
      notes: item.notes,
    };
  }

  const initialValues = valuesOf(form.initialValues);
  // The set as it was when the form's record was read, or undefined if that had no time slot. The
  // functions below use it to tell a set that already has its times from one that is still being
  // planned.
  const [saved] = timeSlotsOf([form.initialValues]);

  // Gives the calendar date for an event day and a start time. As long as both are unchanged the
  // stored date is returned as it is, so a change to the notes can't move the set. Otherwise the
  // event day decides: 01:00 on the day of 5 July can mean 6 July. No result means that the start
  // doesn't fit into the day, which validation reports.
  function dateOf({ day: date, startTime }: PerformanceValues) {
    if (saved && date === initialValues.day && startTime === saved.startTime) return saved.date;
    const day = eventDays.find((each) => each.date === date);
    return day ? dateInDay(day, startTime) : date;
  }
  // The way back from `valuesOf`. The day itself steps in where `dateOf` finds nothing, so that a
  // date is there in any case; validation stops such a start before it is submitted.
  const itemOf = (values: PerformanceValues): Partial<ProgrammingItemRecord> => ({
    participants: values.performers.map((talentBookingId) => ({ talentBookingId })),
    title: values.label.trim(),
    venueId: values.stageId || null,
    ...itemTimesOf({ ...values, date: dateOf(values) ?? values.day }),
    description: values.setType.trim(),
    notes: values.notes.trim(),
  });

  // `startAt` stays empty until there is a start time with a date; the spread comes last so that
  // it can replace it. MovedNotice takes an empty one as not being on a new day.
  function planOf(values: PerformanceValues) {
    const date = values.startTime && dateOf(values);
    return {
      key: form.initialValues.id,
      place: placeOf({ ...form.initialValues, venueId: values.stageId }, stages),
      people: values.performers,
      startAt: "",
      ...(date && itemTimesOf({ ...values, date })),
    };
  }

  // Reads an act's agreed times from its booking. An end that was agreed wins; otherwise it
  // follows from the length: "20:00" with a duration of "90" is 1200 + 90 minutes, so 21:30.
  // Without an act, or with a duration that isn't a number, the fields come out empty. The day is
  // left out if the form was opened for a certain date, or if the schedule has days and this isn't
  // one of them.
  function bookedTimesOf(artistId?: string) {
    const booked = artists.find(({ id }) => id === artistId);
    const [startTime = "", end] = timesIn(booked?.setTime ?? "");
    const length = Number.parseInt(booked?.setDuration ?? "", 10);
    const isOnOffer = !days.length || days.some(({ date }) => date === booked?.date);
    return {
      day: isOnOffer && !start.date ? booked?.date : undefined,
      startTime,
      endTime: end || (startTime && length ? clockOf(minutesOf(startTime) + length) : ""),
    };
  }

  /** What was agreed with an act needn't be entered again. It goes with one that was chosen by mistake. */
  function withBookedTimes(values: PerformanceValues, artistId?: string): Partial<PerformanceValues> {
    const { startTime, endTime } = values;
    // `values` are still those from before the choice, so this is the act that was first until
    // now.
    const [former] = values.performers;
    const [before, next] = [bookedTimesOf(former), bookedTimesOf(artistId)];
    // Nothing is filled in for a set that has its times already, when the first act stays the
    // same, or when the start differs from what the former act brought and so was entered by hand.
    if (saved || former === artistId || (startTime && startTime !== before.startTime)) return {};
    // A day counts as chosen by hand if it is neither the one that the form opened with nor the
    // one that the former act brought.
    const isChosenDay = values.day !== initialValues.day && values.day !== before.day;
    return {
      day: isChosenDay ? values.day : next.day || initialValues.day,
      startTime: next.startTime,
      endTime: endTime === before.endTime ? next.endTime : endTime,
    };
  }

  /** A set that begins at another time keeps its length, unless its end was changed before. */
  function endFor(startTime: string, values: PerformanceValues): string {
    // For a set from 20:00 to 21:30 the length is 90 minutes. Moving the start to 21:00 moves the
    // end to 22:30, because 21:30 is what the old start led to; an end that was set to 22:00
    // stays. With no times at first there is no length, and an end that was entered is kept.
    const length = minutesOf(initialValues.endTime) - minutesOf(initialValues.startTime);
    const endAt = (start: string) => (isClock(start) && length ? clockOf(minutesOf(start) + length) : "");
    return values.endTime === endAt(values.startTime) ? endAt(startTime) : values.endTime;
  }

  const savedLabel = saved && performerLabel(saved);

  return (
    <FormDialog
      initialValues={initialValues}
      valuesOf={(copy) => valuesOf(form.valuesOf(copy))}
      title={savedLabel ? t("editPerformer", { performer: savedLabel }) : t("actions.addPerformance")}
      draftPlace={performanceId && `performance/${performanceId}`}
      submitLabel={performanceId ? undefined : t("actions.addPerformance")}
      validate={(values) => ({
        performers: values.performers.length || values.label.trim() ? undefined : t("form.nobody"),
        startTime:
          values.day && values.startTime && !dateOf(values)
            ? t("form.afterDay", { day: dayText(values.day) })
            : undefined,
      })}
      onSubmit={async (values, submission) => {
        // `before` is `next` with the earlier values laid over it. The version and the fields that
        // the form doesn't show are therefore equal in both, and the changes come down to what was
        // altered in the form.
        const next = { ...form.initialValues, ...itemOf(values), version: values.version };
        const before = { ...next, ...itemOf(submission.saved) };
        // Awaited, so that the message about success is left out when saving throws.
        await form.onSubmit(next, { changes: changesOf(before, next) });
        notifySuccess(t(performanceId ? "toasts.updated" : "toasts.added"));
      }}
      onClose={onClose}
    >
      {({ values, patch, isSubmitting }) => (
        <>
          <MultiSelectField
            name="performers"
            label={participant.plural}
            placeholder={t("form.choose")}
            isSearchable
            options={artists.map(({ id, name }) => ({ value: id, label: name }))}
            noOptionsMessage={noneYet("artists", artists)}
            onChange={([first]) => patch(withBookedTimes(values, first))}
          />
          <TextField name="label" label={t("form.label")} hint={t("form.labelHint")} />
          <FieldRow>
            {days.length ? (
              <SelectField
                name="day"
                label={t("filters.eventDay")}
                placeholder={t("selectDay")}
                required
                options={days.map(({ date }) => ({ value: date, label: longDayText(date) }))}
              />
            ) : (
              <DateField name="day" label={t("filters.eventDay")} placeholder={t("selectDay")} required />
            )}
            <SelectField
              name="stageId"
              label={t("filters.stage")}
              placeholder={t("selectStage")}
              isClearable
              options={stages.map(({ id, name }) => ({ value: id, label: name }))}
              noOptionsMessage={noneYet("stages", stages)}
            />
          </FieldRow>
          <FieldRow>
            <TimeField
              name="startTime"
              label={t("time.start")}
              required
              onChange={(startTime) => patch({ endTime: endFor(startTime, values) })}
            />
            <TimeField
              name="endTime"
              after="startTime"
              label={t("time.end")}
              hint={values.endTime && values.endTime <= values.startTime ? t("dayForm.endHint") : undefined}
            />
          </FieldRow>
          {!isSubmitting && <SameTimeNotice plan={planOf(values)} />}
          <MovedNotice plan={planOf(values)} />
          <TextField name="setType" label={t("form.setType")} placeholder={t("form.setTypePlaceholder")} />
          <TextAreaField name="notes" label={t("columns.notes")} />
          <RecordPeople
            kind="programming_item"
            id={form.initialValues.id}
            label={savedLabel || t("detailPanel.thisItem")}
            version={form.initialValues.version}
          />
        </>
      )}
    </FormDialog>
  );
}
