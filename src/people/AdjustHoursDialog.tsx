/*
 * Shows a small form that corrects one line of worked hours. It opens with the recorded times, or
 * the planned ones where a time is missing. On submitting, `workedTimes` turns the two clock times
 * into the line's times, and `onAdjust` gets them with the reason and the version.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonField } from "@/kernel/form/ReasonDialog";
import { TimeField } from "@/kit/form/fields";
import { FieldRow } from "@/kit/form/Field";
import { Callout } from "@/kit/status/Callout";
import { workedTimes } from "./hours/worked-times";
import type { HoursAdjustment, HoursLine } from "./hours-lines";
import { useHoursLabels } from "./useHoursLabels";

/**
 * What the dialog hands to its caller, who does the saving.
 */
export interface AdjustedHours {
  assignmentId: string;
  change: HoursAdjustment;
}

interface AdjustHoursDialogProps {
  isOpen?: boolean;
  line: HoursLine;
  onAdjust: (adjusted: AdjustedHours) => Promise<unknown>;
  onClose: () => void;
}

/** Corrects when somebody came and went. */
export function AdjustHoursDialog({ isOpen, line, onAdjust, onClose }: AdjustHoursDialogProps) {
  const { t, shiftWhen } = useHoursLabels();
  // `version` travels through the form's values, so what is sent is the form's own value and not
  // that of the latest `line`.
  const { assignmentId, personName, checkedInAt, checkedOutAt, version } = line;
  // Cuts the clock time out by position: in YYYY-MM-DDTHH:MM:SS, characters 11 to 15 are HH:MM. No
  // time zone is converted.
  const clock = (time: string | null, planned: string) => (time ?? planned).slice(11, 16);
  return (
    <FormDialog
      isOpen={isOpen}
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
        onAdjust({ assignmentId, change: { ...workedTimes(clocks, line), reason, version: seen } })
      }
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">
        {personName} · {shiftWhen(line)}
      </p>
      <FieldRow>
        <TimeField name="checkedIn" label={t("adjust.checkedIn")} required />
        <TimeField
          name="checkedOut"
          after="checkedIn"
          label={t("adjust.checkedOut")}
          hint={t("adjust.hint")}
          required
        />
      </FieldRow>
      <ReasonField label={t("adjust.reason")} required={t("adjust.reasonRequired")} rows={2} />
      {line.state === "approved" && <Callout>{t("adjust.again")}</Callout>}
    </FormDialog>
  );
}
