/*
 * Edits a cue's recorded start and finish as bare clock times. The dates are cut off for the
 * fields and put back on saving by nearestTime, which gets the planned time as its reference.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { TimeField } from "@/kit/form/fields";
import type { Cue, CueTiming } from "../../cues";
import { useRunningOrderLabels } from "../useRunningOrderLabels";
import { nearestTime } from "./cue-times";

interface FixTimesDialogProps {
  cue: Cue;
  timing?: CueTiming;
  /**
   * finish is null unless the cue is done and a time was entered.
   */
  onSave: (times: { start: string | null; finish: string | null }) => Promise<unknown>;
  onClose: () => void;
}

/** Corrects when a cue began and ended, for one that was called too early or too late. */
export function FixTimesDialog({ cue, timing, onSave, onClose }: FixTimesDialogProps) {
  const { t } = useRunningOrderLabels();
  // A cue that isn't done has no finish field, and a finish left in the form's values isn't sent
  // either.
  const isDone = cue.status === "done";
  // Characters 11 to 15 are the clock part, so 2030-06-14T21:05:00 fills in 21:05. The finish is
  // placed by the planned end, or by the planned start where the cue has no end.
  return (
    <FormDialog
      size="sm"
      title={t("live.fixTitle", { title: cue.title })}
      draftName={false}
      initialValues={{
        start: timing?.actualStart?.slice(11, 16) ?? "",
        finish: timing?.actualFinish?.slice(11, 16) ?? "",
      }}
      onSubmit={({ start, finish }) =>
        onSave({
          start: start ? nearestTime(start, cue.startsAt) : null,
          finish: isDone && finish ? nearestTime(finish, cue.endsAt || cue.startsAt) : null,
        })
      }
      onClose={onClose}
    >
      <FieldRow>
        <TimeField name="start" label={t("live.start")} required />
        {isDone && <TimeField name="finish" after="start" label={t("live.finish")} required />}
      </FieldRow>
    </FormDialog>
  );
}
