/*
 * Edits a shift as a draft of a rota day and clock times, from which the dates are worked out with
 * the show days. `shownDraft` fills the fields, from a saved row or a kept copy, and `save` picks
 * one of three writes: a change, the same shift on several days, or a single new one. While
 * somebody types, the hints and the notice about whom to tell are worked out again from the draft.
 * They are held against `current`, the shift as loaded now, rather than as it was when the form
 * opened.
 */
import { useId } from "react";
import { minutesOf } from "@/artists/set-times";
import { stages as stageList } from "@/artists/stages";
import { useNoneYet } from "@/artists/useNoneYet";
import { apiClient } from "@/kernel/api/api-client";
import { toSnakeCase } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useWrite } from "@/kernel/form/useWrite";
import { shiftClock } from "@/kernel/format/wall-clock";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, DateField, NumberField, SelectField, TextAreaField, TimeField } from "@/kit/form/fields";
import { ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { compareNames } from "@/kit/values/compare-names";
import { sentences } from "@/kit/values/sentences";
import { SMALL_HOURS } from "@/kit/values/small-hours";
import { useCollection } from "@/workspace/useCollection";
import { organisations as organisationList } from "../organisations";
import { shifts as shiftList, type RotaShift } from "../shifts";
import { useShowDays } from "../show-day/show-days";
import { useTeamNames } from "../useTeamNames";
import { useStaffingLabels } from "./useStaffingLabels";
import { rotaPath } from "./rota";
import {
  daysAfter,
  daysOf,
  draftOf,
  hasSavedTimes,
  nightsOf,
  sharedFieldsOf,
  shiftOf,
  startDateOf,
  type ShiftDraft,
} from "./shift-draft";

interface ShiftFormProps {
  /** None for a new one. */
  shift?: RotaShift;
  /** The day that a new one starts with. */
  day: string;
  /** Hears of the day that the shift is on. */
  onSaved?: (day: string) => void;
  onClose: () => void;
}

/** Adds one shift or the same on several days, or edits one. */
export function ShiftForm({ shift, day, onSaved, onClose }: ShiftFormProps) {
  const { t, dayLabel, errorMessage } = useStaffingLabels();
  const event = useOpenEvent();
  // Ids that differ for each form on the page, as a field finds its `datalist` by id and two forms
  // may be mounted at once.
  const teamListId = useId();
  const roleListId = useId();
  const shifts = useCollection(shiftList);
  const stages = useCollection(stageList).rows;
  const noneYet = useNoneYet();
  const organisations = useCollection(organisationList).rows;
  const { days: showDays } = useShowDays();
  const { teamLabel, storedTeam, departmentNames } = useTeamNames();
  // Gives the rate a currency also when the event has none set.
  const currency = event.currency?.currency ?? "GBP";
  // Values that other shifts already use, as suggestions. Null ones vanish through `?? []`;
  // duplicates are still in and are taken out where the lists are built.
  const known = (field: "department" | "role") => shifts.rows.flatMap((row) => row[field] ?? []);
  // Labels are made before the Set, so a stored team and a listed one that read the same become
  // one suggestion.
  const teams = [...new Set([...known("department").map(teamLabel), ...departmentNames])].toSorted(compareNames);
  // As others have left it meanwhile.
  const current = shifts.rows.find(({ id }) => id === shift?.id) ?? shift;

  // Used for the hint at the rate: changing it after somebody has checked in concerns work already
  // begun.
  const isWorked = current?.assignments.some(({ checkedInAt }) => checkedInAt);

  // The date shown under the start time, or nothing when it is plainly the chosen day.
  function startsOn(draft: ShiftDraft): string | undefined {
    // The calendar date can differ from the rota day: a start at 00:30 on Friday's rota may fall
    // on Saturday.
    const date = draft.day && startDateOf(draft, showDays);
    // "00:30" could be in the night before or after, and "06:00" on the day of a long night either morning.
    const isLongNight = showDays.some((day) => day.date === draft.day && day.endTime < day.startTime);
    // On a long night the limit is 12 * 60 = 720 minutes: 06:00 is 360, so the date is spelled
    // out, while 12:00 is 720 and no longer unclear. On other days `SMALL_HOURS` is the limit.
    const isUnclear = minutesOf(draft.from) < (isLongNight ? 12 * 60 : SMALL_HOURS);
    // Also names the date when it equals the chosen day but the hour is unclear, so that nobody
    // has to guess which morning is meant.
    return date === draft.day && !isUnclear ? undefined : dayLabel(date);
  }
  function endsOn(draft: ShiftDraft): string | undefined {
    // How many midnights lie between start and end. 0 gives no hint, 1 says that it ends the next
    // day, and 2 names the date: a shift starting on a Friday would show the Sunday.
    const nights = nightsOf(draft);
    return nights > 1
      ? dayLabel(shiftClock(startDateOf(draft, showDays), { days: nights }))
      : nights
        ? t("rota.form.nextDay")
        : undefined;
  }

  // Several days go out as one request, so there is a single outcome to report rather than one for
  // each day.
  const repeat = useWrite({
    write: (draft: ShiftDraft, attempt) => {
      // The two ids are taken out because they need `toServerId`; the rest only needs its names in
      // snake case. `startDateOf` is asked for each day separately, as one day's show times may
      // put the same clock time on another date than the next day's do.
      const { stageId, organisationId, ...shared } = sharedFieldsOf(draft);
      return apiClient.post(
        `${rotaPath(event.id)}/repeat`,
        {
          ...toSnakeCase(shared),
          stage_id: toServerId(stageId),
          organisation_id: toServerId(organisationId),
          dates: daysOf(draft).map((each) => startDateOf(draft, showDays, each)),
          start_time: draft.from,
          end_time: draft.until,
        },
        attempt,
      );
    },
    refreshes: { path: rotaPath(event.id) },
    failure: errorMessage,
  });

  // The field shows the team's label, and `save` turns it back with `storedTeam`. Both directions
  // have to stay paired, or labels would end up stored as teams.
  function shownDraft(saved: Partial<RotaShift> | undefined): ShiftDraft {
    const draft = draftOf(saved, day, currency, showDays);
    return { ...draft, department: teamLabel(draft.department) };
  }
  async function save(values: ShiftDraft) {
    // From here on the draft carries the stored team, so the three writes below must use `draft`
    // and not `values`.
    const draft = { ...values, department: storedTeam(values.department) };
    // Sends the version that the draft began with, not that of `current`, which may be newer. With
    // the newer one, a colleague's change in the meantime would pass as already seen.
    if (current) await shifts.change({ ...current, version: draft.version }, shiftOf(draft, showDays));
    else if (draft.isRepeated) await repeat(draft);
    else await shifts.add(shiftOf(draft, showDays));
    // Reached only once the write has succeeded: a rejection leaves `save` before the notice and
    // before `onSaved`.
    notifySuccess(current ? t("rota.toasts.saved") : t("rota.toasts.added", { count: countOf(draft) }));
    // Just the chosen day is reported, also when the shift was repeated on others.
    onSaved?.(draft.day);
  }

  // The first option has an empty value, which stands for no choice. `toTell` relies on this when
  // it compares a missing stage with "".
  const optionsOf = (rows: { id: string; name: string }[]) => [
    { value: "", label: t("rota.form.none") },
    ...rows.map(({ id, name }) => ({ value: id, label: name })),
  ];
  // The supplier as saved, not the one now chosen in the form: they are the one who counts on the
  // old agreement. Undefined for a new shift.
  const supplier = organisations.find(({ id }) => id === current?.organisationId);
  /** Who counts on the shift as it was. */
  function toTell(draft: ShiftDraft): string {
    // Moving the shift gets a sentence of its own, beside the general one.
    const isOtherDay = draft.day !== draft.savedDay;
    // What matters to the people on the shift: when, where and the notes. Texts are trimmed, so an
    // added space at the end isn't a change.
    const isOther =
      isOtherDay ||
      !hasSavedTimes(draft) ||
      draft.zone.trim() !== (current?.zone ?? "") ||
      draft.stageId !== (current?.stageId ?? "") ||
      draft.notes.trim() !== (current?.notes ?? "").trim();
    // Matters to the supplier alone: being replaced, or a different number of people.
    const isOtherOrder = draft.organisationId !== supplier?.id || draft.headcountNeeded !== current?.headcountNeeded;
    // With 3 places filled, another day brings both sentences for the people, and the supplier's
    // if there is one. Raising the headcount from 4 to 6 brings the supplier's alone, and with
    // nobody on the shift the people's are left out.
    return sentences(
      !!current?.filled && isOther && t("rota.form.toTell"),
      !!current?.filled && isOtherDay && t("rota.form.newDay"),
      supplier && (isOther || isOtherOrder) && t("rota.tellSupplier", { name: supplier.name }),
    );
  }
  // Serves both the button and the notice after saving, so the two agree. Other days that are
  // still ticked don't count once the repeat is switched off.
  const countOf = (draft: ShiftDraft) => (draft.isRepeated ? daysOf(draft).length : 1);

  return (
    <FormDialog
      size="lg"
      title={t(current ? "rota.form.editTitle" : "rota.form.addTitle")}
      draftPlace={shift && `shift/${shift.id}`}
      initialValues={shownDraft(current)}
      valuesOf={(copy) => shownDraft(shifts.readCopy(copy))}
      submitLabel={current ? undefined : (draft) => t("rota.form.add", { count: countOf(draft) })}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <FieldRow>
            <TextField name="department" label={t("rota.form.department")} list={teamListId} isFirst />
            <TextField name="role" label={t("rota.form.role")} list={roleListId} />
          </FieldRow>
          <FieldRow>
            <DateField name="day" label={t("rota.form.day")} required />
            <NumberField name="headcountNeeded" label={t("rota.form.headcount")} min={1} max={999} required />
          </FieldRow>
          <FieldRow>
            <TimeField name="from" label={t("rota.form.from")} hint={startsOn(values)} required />
            <TimeField
              name="until"
              after="from"
              label={t("rota.form.until")}
              hint={endsOn(values)}
              required
              check={(until) => until === values.from && !hasSavedTimes(values) && t("rota.form.noLength")}
            />
          </FieldRow>
          {!current && (
            <ToggleField name="isRepeated" label={t("rota.form.repeat")}>
              <CheckboxGroupField
                isInline
                name="otherDays"
                label={t("rota.form.otherDays")}
                options={daysAfter(values.day).map((value) => ({ value, label: dayLabel(value) }))}
                required={t("rota.form.noOtherDay")}
              />
            </ToggleField>
          )}
          <FieldRow>
            <TextField name="zone" label={t("rota.form.zone")} />
            <SelectField
              name="stageId"
              label={t("rota.form.stage")}
              options={optionsOf(stages)}
              noOptionsMessage={noneYet("stages", stages)}
            />
          </FieldRow>
          {toTell(values) && <Callout role="status">{toTell(values)}</Callout>}
          <FieldRow>
            <SelectField
              name="organisationId"
              label={t("rota.form.organisation")}
              options={optionsOf(organisations.filter(({ archived, id }) => !archived || id === values.organisationId))}
            />
            <MoneyField
              name="hourlyRateCents"
              label={t("rota.form.rate")}
              currency={values.hourlyRateCurrency}
              hint={isWorked && values.hourlyRateCents !== current?.hourlyRateCents && t("rota.form.rateWorked")}
            />
          </FieldRow>
          <FieldRow>
            <TextField name="skill" label={t("rota.form.skill")} hint={t("rota.form.skillHint")} />
            <NumberField name="minAge" label={t("rota.form.minAge")} max={99} />
          </FieldRow>
          <TextAreaField name="notes" label={t("rota.form.notes")} hint={t("rota.form.notesHint")} />
          <datalist id={teamListId}>
            {teams.map((name) => (
              <option key={name}>{name}</option>
            ))}
          </datalist>
          <datalist id={roleListId}>
            {[...new Set(known("role"))].toSorted(compareNames).map((name) => (
              <option key={name}>{name}</option>
            ))}
          </datalist>
        </>
      )}
    </FormDialog>
  );
}
