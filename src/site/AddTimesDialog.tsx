/*
 * Shows a form for a day, a start, an end and a meeting length, and turns them into a block of
 * meeting times. `countTimes` runs through the whole dialog: it decides whether the block is
 * valid, what the submit button says and whether a preview appears. The block is handed to
 * `addTimes`, and its outcome is passed on to the caller.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TimeField } from "@/kit/form/fields";
import { countTimes, MEETING_LENGTHS, type TimesBlock } from "./meeting-times";
import { useNetworkingLabels, type AddedTimes } from "./useNetworkingLabels";

interface AddTimesDialogProps {
  addTimes: (block: TimesBlock) => Promise<AddedTimes>;
  /** The event's, by whose clocks the times are entered. */
  timezone: string;
  /** The usual length of a meeting. */
  minutes: number;
  /**
   * Left out, the date starts empty and has to be chosen.
   */
  day?: string;
  onClose: () => void;
  onSaved?: (outcome: AddedTimes) => void;
}

/** Adds a row of times at which people can meet: the event's, or an exhibitor's own. */
export function AddTimesDialog({ addTimes, timezone, minutes, day = "", onClose, onSaved }: AddTimesDialogProps) {
  const { t } = useNetworkingLabels(timezone);
  const dayWrong = t("errors.codes.invalid_time");
  return (
    <FormDialog
      size="sm"
      title={t("times.addTitle")}
      initialValues={{ day, from: "10:00", to: "12:00", minutes }}
      validate={(block) => (countTimes(block) ? undefined : { to: t("times.blockError") })}
      submitLabel={(block) => (countTimes(block) > 0 ? t("times.add", { count: countTimes(block) }) : undefined)}
      onSubmit={async (block) => {
        // `onSaved` is called only once this has succeeded. A rejection skips it and goes on to
        // the form, since it isn't caught here.
        const outcome = await addTimes(block);
        onSaved?.(outcome);
      }}
      onClose={onClose}
    >
      {({ values }) => {
        // Counted afresh from the values on each render, so the preview follows the typing. At
        // zero the preview is hidden, and validation puts its error at the end time.
        const count = countTimes(values);
        return (
          <>
            <p className="tw:text-ink-soft">{t("times.help", { zone: timezone })}</p>
            <DateField name="day" label={t("times.day")} required={dayWrong} />
            <FieldRow>
              <TimeField name="from" label={t("times.from")} required />
              <TimeField name="to" after="from" label={t("times.to")} required />
            </FieldRow>
            <SelectField
              name="minutes"
              label={t("setup.length")}
              options={MEETING_LENGTHS.map((value) => ({ value, label: t("setup.minutes", { count: value }) }))}
            />
            {count > 0 && <output>{t("times.preview", { count })}</output>}
          </>
        );
      }}
    </FormDialog>
  );
}
