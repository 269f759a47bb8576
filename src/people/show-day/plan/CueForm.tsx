/*
 * A dialog for adding a cue or changing one. Fields work on form values, which are a cue with its
 * start as a clock time and its stage as text: valuesOf makes them, and draftOf turns them back
 * into a cue when the form is submitted. Saving is left to onSave. While a changed cue has another
 * time or stage than before, notices tell what doesn't move along with it.
 */
import { artists as artistList } from "@/artists/artists";
import { useNoneYet } from "@/artists/useNoneYet";
import { FormDialog } from "@/kernel/form/FormDialog";
import { parse } from "@/kernel/api/record";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, NumberField, SelectField, TimeField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useCollection } from "@/workspace/useCollection";
import { Cue } from "../../cues";
import type { Department } from "../../departments";
import { DoorsStayNotice } from "../DoorsStayNotice";
import { SessionsStayNotice } from "../SessionsStayNotice";
import { useShowDayLabels } from "../useShowDayLabels";
import type { CueDraft } from "../run-of-show";
import { timeOn, type ShowDay } from "../show-days";

const CUE_KINDS = [
  "doors",
  "set",
  "changeover",
  "announcement",
  "curfew",
  "load_in",
  "rig",
  "sound_check",
  "de_rig",
  "load_out",
  "other",
];

interface CueFormProps {
  /** None for a new one. */
  cue?: Cue;
  day: ShowDay;
  days: ShowDay[];
  stageId: string;
  stages: { value: string; label: string }[];
  departments: Department[];
  /**
   * For a changed cue it also gets the state before, made by the same draftOf, so that the two can
   * be compared field by field. A new cue has none.
   */
  onSave: (draft: CueDraft, before?: Cue) => Promise<unknown>;
  onClose: () => void;
}

/**
 * A select holds text, so no stage becomes an empty string, and draftOf makes it null again. The
 * clock time is cut from the text of the moment: characters 11 to 15, as in 14:30.
 */
const valuesOf = (cue: Cue) => ({ ...cue, stageId: cue.stageId ?? "", time: cue.startsAt.slice(11, 16) });

/**
 * Compares in the terms of the form. A cue without a stage thus counts as unmoved while the field
 * is still empty, which null against an empty string would not.
 */
const isMoved = (cue: Cue, { time, stageId }: { time: string; stageId: string }) =>
  valuesOf(cue).time !== time || valuesOf(cue).stageId !== stageId;

export function CueForm({ cue, day, days, stageId, stages, departments, onSave, onClose }: CueFormProps) {
  const { t, kindLabel, departmentName } = useShowDayLabels();
  const artists = useCollection(artistList);
  const noneYet = useNoneYet();
  // Parsing a record with just an id gives a whole cue, so a new one has the same fields as one
  // being edited. Day, stage, kind and half an hour are then laid over it.
  const fresh = {
    ...valuesOf(parse(Cue, { id: "new" })),
    dayDate: day.date,
    stageId,
    kind: "set",
    durationMinutes: 30,
  };
  type Values = typeof fresh;

  // An unchanged time keeps the stored moment as it is, date included. A cue at 00:30 that only
  // gets a new title therefore stays on its date, while a new time is placed by timeOn on the day
  // that the form was opened for.
  const draftOf = ({ time, ...values }: Values): Cue => ({
    ...values,
    startsAt: values.startsAt.slice(11, 16) === time ? values.startsAt : timeOn(days, day, time),
    stageId: values.stageId || null,
  });

  // A cue may have a kind that isn't on offer. It is added for that cue, so the field can show it
  // and saving doesn't need another one.
  const kinds = cue && !CUE_KINDS.includes(cue.kind) ? [...CUE_KINDS, cue.kind] : CUE_KINDS;
  return (
    <FormDialog<Values>
      title={t(cue ? "cueForm.editTitle" : "cueForm.addTitle")}
      submitLabel={cue ? undefined : t("cueForm.add")}
      initialValues={cue ? valuesOf(cue) : fresh}
      valuesOf={(copy) => valuesOf(parse(Cue, copy))}
      onSubmit={(values, { saved }) => onSave(draftOf(values), cue && draftOf(saved))}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <TextField name="title" label={t("cueForm.title")} required isFirst />
          <FieldRow>
            <SelectField
              name="kind"
              label={t("cueForm.kind")}
              options={kinds.map((value) => ({ value, label: kindLabel(value) }))}
            />
            <SelectField name="stageId" label={t("cueForm.stage")} options={stages} />
          </FieldRow>
          <FieldRow>
            <TimeField name="time" label={t("cueForm.start")} required />
            <NumberField
              name="durationMinutes"
              label={t("cueForm.duration")}
              hint={t("cueForm.durationHint")}
              max={24 * 60}
              required
            />
          </FieldRow>
          {/* The schedule says who plays a set. Any other cue is on the day sheet of the act that it names. */}
          {!cue?.programmingItemId && (
            <SelectField
              isSearchable
              isClearable
              name="talentBookingId"
              label={t("dressingRooms.bookingForm.performer")}
              options={artists.rows.map(({ id, name }) => ({ value: id, label: name }))}
              noOptionsMessage={noneYet("artists", artists.rows)}
            />
          )}
          <CheckboxGroupField
            isInline
            name="departmentKeys"
            label={t("cueForm.departments")}
            options={departments.map((each) => ({ value: each.key, label: departmentName(each) }))}
          />
          {cue && isMoved(cue, values) && <SessionsStayNotice moved={[cue]} />}
          {cue && isMoved(cue, values) && <DoorsStayNotice moved={[cue]} />}
        </>
      )}
    </FormDialog>
  );
}
