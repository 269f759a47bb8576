/*
 * Lets somebody correct the two clock times of one hours line. The form starts from the recorded
 * times and edits only hours and minutes. On submit, `workedTimes` turns them into full times with
 * the help of the line, and `adjust` gets these with the reason and the version.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonField } from "@/kernel/form/ReasonDialog";
import { TimeField } from "@/kit/form/fields";
import { FieldRow } from "@/kit/form/Field";
import { Callout } from "@/kit/status/Callout";
import type { HoursLine } from "../hours-lines";
import { useHoursLabels } from "../useHoursLabels";
import { useHoursActions } from "./useHoursActions";
import { workedTimes } from "./worked-times";

interface AdjustHoursDialogProps {
  eventId: string;
  line: HoursLine;
  onClose: () => void;
}

/** Corrects when somebody came and went. */
export function AdjustHoursDialog({ eventId, line, onClose }: AdjustHoursDialogProps) {
  const { t, shiftWhen } = useHoursLabels();
  const { adjust } = useHoursActions(eventId);
  // `version` travels through the form's values and comes back as `seen`, so the change names the
  // version the form holds, not whichever one `line` has by then.
  const { assignmentId, personName, checkedInAt, checkedOutAt, version } = line;
  // Cuts by position, with no time zone conversion: a time written as YYYY-MM-DDTHH:mm that ends
  // in T22:30 gives "22:30". Somebody who never checked out gets the planned end to start from.
  const clock = (time: string | null, planned: string) => (time ?? planned).slice(11, 16);
  return (
    <FormDialog
      size="sm"
      title={t("adjust.title")}
      draftName={false}
      initialValues={{
        checkedIn: clock(checkedInAt, line.startsAt),
        checkedOut: clock(checkedOutAt, line.endsAt),
        reason: "",
        version,
      }}
      onSubmit={({ reason, version: seen, ...clocks }) =>
        adjust({ assignmentId, change: { ...workedTimes(clocks, line), reason, version: seen } })
      }
      onClose={onClose}
    >
      <p className="tw:m-0 tw:text-ink-soft">
        {personName} · {shiftWhen(line)}
      </p>
      <FieldRow>
        <TimeField name="checkedIn" label={t("adjust.checkedIn")} required />
        <TimeField name="checkedOut" label={t("adjust.checkedOut")} hint={t("adjust.hint")} required />
      </FieldRow>
      <ReasonField label={t("adjust.reason")} required={t("adjust.reasonRequired")} rows={2} />
      {line.state === "approved" && <Callout>{t("adjust.again")}</Callout>}
    </FormDialog>
  );
}
