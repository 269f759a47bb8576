/*
 * Shows a dialog for adding or editing one programme item. The record gains two values that exist
 * only while the dialog is open: a list of booking ids for the people picker and a plain text for
 * the place. On submit these are turned back into participants and venue fields, and the result
 * goes to the collection's own form handler. Meanwhile the notices at the foot are fed the values
 * as they stand in the inputs, so they follow the typing.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { asClock, daysMoved, shiftClock } from "@/kernel/format/wall-clock";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, DateField, MultiSelectField, NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { artists as artistList } from "../artists";
import { placeOf, programmingItems, venueNamed, type ProgrammingItemRecord } from "../programming-items";
import { SameTimeNotice } from "../SameTimeNotice";
import { stages as stageList } from "../stages";
import { useNoneYet } from "../useNoneYet";
import { MovedNotice } from "./MovedNotice";
import { kindsOf } from "./programme";

interface ProgrammingItemFormProps {
  /** None for a new one. */
  item?: ProgrammingItemRecord;
  /** The kind of event whose list it is on. */
  vertical: string;
  onClose: () => void;
}

export function ProgrammingItemForm({ item: opened, vertical, onClose }: ProgrammingItemFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { participant } = useWorkspace();
  const { startDate } = usePlannedEvent();
  const artists = useCollection(artistList).rows;
  const stages = useCollection(stageList).rows;
  const noneYet = useNoneYet();
  // Ties the place input to its datalist. The stage names are suggestions there, and any other
  // text can be typed as well.
  const stageNames = useId();
  const kinds = kindsOf(vertical);
  // The first kind of the vertical is the preset for a new item, so the order that kindsOf returns
  // matters here as well as in the select.
  const form = useCollection(programmingItems).formOf(opened, { kind: kinds[0], vertical });
  // Unlike `opened`, this is there for a new item too. Whether the dialog adds or edits must
  // therefore be read from `opened`.
  const item = form.initialValues;
  // Adds the two form-only values. It is applied to the initial values and to those from valuesOf
  // alike, so both have the same shape. Participants with the booking ids a and b give people
  // ["a", "b"].
  const withTexts = (values: ProgrammingItemRecord) => ({
    ...values,
    people: values.participants.map(({ talentBookingId }) => talentBookingId),
    place: placeOf(values, stages),
  });
  // An end equal to the start is refused as well, while a missing end passes. When the start is
  // changed, a filled-in end is shifted by the days that daysMoved reports, so the end isn't left
  // behind on the old day; a result that isn't a number counts as 0. The same-time notice is taken
  // away during submission, and the notices get the id of the opened item as their key, which a
  // new item lacks.
  return (
    <FormDialog
      initialValues={withTexts(item)}
      valuesOf={(copy) => withTexts(form.valuesOf(copy))}
      title={t(opened ? "itemForm.edit" : "itemForm.add")}
      validate={({ startAt, endAt }) => ({
        endAt: startAt && endAt && asClock(endAt) <= asClock(startAt) ? t("itemForm.endsFirst") : undefined,
      })}
      onSubmit={async (
        { people, place, ...values },
        { changes: { people: newPeople, place: newPlace, ...changes } },
      ) => {
        const participants = people.map((talentBookingId) => ({ talentBookingId }));
        // The venue is worked out again only if the place was changed. Otherwise the empty object
        // leaves the venue fields in `values` as they were. The test is for undefined, so a place
        // emptied to "" still counts as a change.
        const venue = newPlace === undefined ? {} : venueNamed(place, stages);
        // The spreads must stay in this order: participants and venue have to replace the older
        // ones in `values`.
        const next = { ...values, participants, ...venue };
        // The changes are converted like the values, since people and place are no fields of the
        // record. An empty array is truthy, so taking everybody off is passed on too. The await
        // keeps the success notice back until the handler is done, and a rejection skips it.
        await form.onSubmit(next, { changes: { ...changes, ...venue, ...(newPeople && { participants }) } });
        notifySuccess(t("itemForm.saved"));
      }}
      onClose={onClose}
    >
      {({ values, patch, isSubmitting }) => (
        <>
          <TextField name="title" label={t("itemForm.title")} required isFirst={!opened} />
          <FieldRow>
            <SelectField
              name="kind"
              label={t("itemForm.kind")}
              options={kinds.map((kind) => ({ value: kind, label: t(`programmingKinds.${kind}`) }))}
            />
            <TextField name="place" label={t("itemForm.venue")} list={stageNames} />
            <datalist id={stageNames}>
              {stages.map(({ id, name }) => (
                <option key={id}>{name}</option>
              ))}
            </datalist>
          </FieldRow>
          <FieldRow>
            <DateField
              name="startAt"
              withTime
              usualDay={startDate}
              label={t("time.start")}
              required
              onChange={(start) =>
                values.endAt &&
                patch({ endAt: shiftClock(values.endAt, { days: daysMoved(values.startAt, start) || 0 }) })
              }
            />
            <DateField name="endAt" withTime isEnd usualDay={values.startAt || startDate} label={t("time.end")} />
          </FieldRow>
          <MultiSelectField
            name="people"
            label={participant.plural}
            placeholder={t("form.choose")}
            isSearchable
            options={artists.map(({ id, name }) => ({ value: id, label: name }))}
            noOptionsMessage={noneYet("artists", artists)}
          />
          {!isSubmitting && <SameTimeNotice plan={{ ...values, key: opened?.id }} />}
          <MovedNotice plan={{ ...values, key: opened?.id }} />
          <NumberField name="capacity" label={t("itemForm.capacity")} min={1} />
          <CheckboxField name="requiresTicket" label={t("detailPanel.ticketRequired")} />
          <TextAreaField name="description" label={t("itemForm.description")} />
          <RecordPeople
            kind="programming_item"
            id={item.id}
            label={item.title || t("detailPanel.thisItem")}
            version={item.version}
          />
        </>
      )}
    </FormDialog>
  );
}
