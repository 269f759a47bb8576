/*
 * Saves what kind of day a date is, for a new date as well as for one that already has a record,
 * and can have standard cues added with it. The form's values go to one post, and the number of
 * cues in the answer decides the wording of the notice. Changing the kind also suggests a fitting
 * date, unless the date in the form already has a record.
 */
import { apiClient } from "@/kernel/api/api-client";
import { number, readSaved, record } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { CheckboxField, DateField } from "@/kit/form/fields";
import { Field } from "@/kit/form/Field";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { showDayPath } from "../../cues";
import { useShowDayLabels } from "../useShowDayLabels";
import { DAY_KINDS, defaultDay, type DayKind } from "./production-days";
import { describeShowDayFailure } from "../run-of-show";
import type { ShowDay } from "../show-days";

interface ProductionDayDialogProps {
  days: ShowDay[];
  today: string;
  onSaved: (day: string) => void;
  onClose: () => void;
}

/**
 * What the form holds. addsCues keeps its value while its checkbox is hidden, so it can't be sent
 * as it is.
 */
interface Values {
  kind: DayKind;
  day: string;
  addsCues: boolean;
}

/** Adds a day on which the site is built or taken down, or says anew what a day is. */
export function ProductionDayDialog({ days, today, onSaved, onClose }: ProductionDayDialogProps) {
  const { t } = useShowDayLabels();
  const { id: eventId } = useOpenEvent();
  // The record behind a date, or undefined if the date isn't among the days or has none. It serves
  // both the version check and the date suggestion.
  const recordOf = (day: string) => days.find(({ date }) => date === day)?.record;
  const save = useWrite({
    // For a show day the standard cues are turned off whatever the hidden checkbox last said: kind
    // "show" with addsCues true still sends false. The expected version is that of the existing
    // record and undefined for a date without one.
    write: async ({ kind, day, addsCues }: Values, attempt) =>
      readSaved(
        record({ cuesAdded: number }),
        await apiClient.post(
          `${showDayPath(eventId)}/production-days`,
          {
            day,
            day_kind: kind,
            add_standard_cues: kind !== "show" && addsCues,
            expected_version: recordOf(day)?.version,
          },
          attempt,
        ),
        { cuesAdded: 0 },
      ),
    refreshes: { path: [showDayPath(eventId), `event/${eventId}/event-days`] },
    failure: describeShowDayFailure,
    // Zero added cues counts as a plain save, so the notice never speaks of 0 cues.
    success: ({ cuesAdded }) =>
      cuesAdded ? t("productionDays.toasts.savedWithCues", { cues: cuesAdded }) : t("productionDays.toasts.saved"),
    // Passes on the day from the submitted values, as the answer is read only for its count.
    onSuccess: (_, { day }) => onSaved(day),
  });
  // Nothing is kept as a draft, and saving is barred while the date is empty. When the kind
  // changes, the date follows only if it has no record: going from build to another kind on an
  // unrecorded date moves it to that kind's default, while a recorded date stays, since there the
  // user is changing what that day is.
  return (
    <FormDialog<Values>
      size="sm"
      title={t("productionDays.title")}
      submitLabel={t("productionDays.save")}
      isSubmitDisabled={({ day }) => !day}
      draftName={false}
      initialValues={{ kind: "build", day: defaultDay("build", days, today), addsCues: true }}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values: { kind, day }, set }) => (
        <>
          <Field<DayKind>
            name="kind"
            label={t("productionDays.kindLabel")}
            hint={t(`productionDays.explain.${kind}`)}
            onChange={(next) => !recordOf(day) && set("day", defaultDay(next, days, today))}
          >
            {({ value, set: choose }) => (
              <SegmentedSwitch
                isFullWidth
                ariaLabel={t("productionDays.kindLabel")}
                options={DAY_KINDS.map((each) => ({ value: each, label: t(`productionDays.kinds.${each}`) }))}
                value={value}
                onChange={choose}
              />
            )}
          </Field>
          <DateField name="day" label={t("productionDays.day")} required />
          {kind !== "show" && <CheckboxField name="addsCues" label={t(`productionDays.addCues.${kind}`)} />}
        </>
      )}
    </FormDialog>
  );
}
