/*
 * Holds the forms for logging a found item and for taking a lost report, each of which edits
 * instead when it is given a record. Both get their values and their saving from `formOf` of their
 * collection, with defaults from an incident if they were opened from one. The callbacks for a new
 * record run after it is saved. The found form also converts its time on the way in and out, and
 * collects a photo for the caller to send.
 */
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { fromFieldTime, toFieldTime } from "@/kernel/format/dates";
import { FieldRow } from "@/kit/form/Field";
import { DateField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { useCollection } from "@/workspace/useCollection";
import { useLostPropertyLabels } from "./useLostPropertyLabels";
import { ItemPhotoPicker } from "./ItemPhotoPicker";
import { foundItems, lostReports, type FoundItem, type LostReport } from "./lost-property";
import { LostPropertyCategoryField } from "./LostPropertyCategoryField";

/** What the incident says from which somebody came to log something. */
export interface FromIncident {
  incidentId: string;
  description: string;
  where: string;
}

interface FoundItemFormProps {
  /** None to log one. */
  item?: FoundItem;
  /**
   * Supplies defaults for the description, place and incident, and makes the callout about the
   * link appear.
   */
  from?: FromIncident;
  /**
   * Called for a new item only, after saving. The photo is passed on unsent, so sending it is up
   * to the caller.
   */
  onLogged: (item: FoundItem, photo?: File) => void;
  onClose: () => void;
}

export function FoundItemForm({ item, from, onLogged, onClose }: FoundItemFormProps) {
  const { t } = useLostPropertyLabels();
  const [photo, setPhoto] = useState<File>();
  // The initialiser runs once, so the default time stays at the moment the form was opened. Worked
  // out on each render, it would keep moving.
  const [openedAt] = useState(() => new Date().toISOString());
  const form = useCollection(foundItems).formOf(item, {
    foundAt: openedAt,
    description: from?.description ?? "",
    foundWhere: from?.where ?? "",
    incidentId: from?.incidentId ?? null,
  });
  // The time field works with what `toFieldTime` gives, so the initial values and those from
  // `valuesOf` both have to pass through here.
  const onClock = (row: FoundItem) => ({ ...row, foundAt: toFieldTime(row.foundAt) });
  // The way back to a moment. `changes` may lack `foundAt`, and the `in` check keeps it that way:
  // `{ keptAt: "Desk" }` passes through as it is, where otherwise an empty time would be added as
  // a change. A time that gives no moment becomes an empty text.
  const asMoment = <Row extends Partial<FoundItem>>(row: Row): Row =>
    "foundAt" in row ? { ...row, foundAt: fromFieldTime(row.foundAt ?? "") ?? "" } : row;

  return (
    <FormDialog
      title={item ? t("lostProperty.form.editFound", { reference: item.reference }) : t("lostProperty.form.foundTitle")}
      submitLabel={item ? undefined : t("lostProperty.form.log")}
      initialValues={onClock(form.initialValues)}
      valuesOf={(copy) => onClock(form.valuesOf(copy))}
      onSubmit={async (values, { changes }) => {
        // Both arguments are converted, since otherwise the values and the changes would hold the
        // time in different forms.
        const saved = await form.onSubmit(asMoment(values), { changes: asMoment(changes) });
        if (!item) onLogged(saved, photo);
      }}
      onClose={onClose}
    >
      <LinkedIncident isLinked={!!from} />
      <TextField
        name="description"
        label={t("lostProperty.form.description")}
        required={t("errors.codes.description_required")}
        isFirst={!item}
      />
      <LostPropertyCategoryField />
      <FieldRow>
        <TextField name="foundWhere" label={t("lostProperty.form.foundWhere")} />
        <DateField
          isPast
          name="foundAt"
          withTime
          label={t("lostProperty.form.foundAt")}
          required={t("errors.codes.invalid_found_at")}
        />
      </FieldRow>
      <TextField name="keptAt" label={t("lostProperty.form.keptAt")} />
      {!item && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
          <ItemPhotoPicker hasPhoto={!!photo} onPick={setPhoto} />
          <span className="tw:min-w-0 tw:wrap-anywhere tw:text-ink-soft">{photo?.name}</span>
        </div>
      )}
    </FormDialog>
  );
}

interface LostReportFormProps {
  /** None to take one. */
  report?: LostReport;
  from?: FromIncident;
  /**
   * Called with the saved report when a new one was taken, not after an edit.
   */
  onTaken: (report: LostReport) => void;
  onClose: () => void;
}

/**
 * No value needs converting here, as `lostWhen` is plain text, so `form` is spread whole. The
 * `onSubmit` below has to come after that spread; before it, the collection's own would win and
 * `onTaken` would never run.
 */
export function LostReportForm({ report, from, onTaken, onClose }: LostReportFormProps) {
  const { t } = useLostPropertyLabels();
  const form = useCollection(lostReports).formOf(report, {
    description: from?.description ?? "",
    lostWhere: from?.where ?? "",
    incidentId: from?.incidentId ?? null,
  });
  return (
    <FormDialog
      {...form}
      title={
        report ? t("lostProperty.form.editLost", { reference: report.reference }) : t("lostProperty.form.lostTitle")
      }
      submitLabel={report ? undefined : t("lostProperty.form.take")}
      onSubmit={async (values, submission) => {
        // If saving fails, the error goes on to `FormDialog` and `onTaken` is not reached.
        const saved = await form.onSubmit(values, submission);
        if (!report) onTaken(saved);
      }}
      onClose={onClose}
    >
      <LinkedIncident isLinked={!!from} />
      <TextAreaField
        name="description"
        label={t("lostProperty.form.description")}
        rows={2}
        required={t("errors.codes.description_required")}
        isFirst={!report}
      />
      <LostPropertyCategoryField />
      <FieldRow>
        <TextField name="lostWhere" label={t("lostProperty.form.lostWhere")} />
        <TextField name="lostWhen" label={t("lostProperty.form.lostWhen")} />
      </FieldRow>
      <TextField name="contactName" label={t("lostProperty.form.contactName")} />
      <FieldRow>
        <TextField
          name="contactEmail"
          type="email"
          label={t("lostProperty.form.contactEmail")}
          check={(email) => !isValidEmail(email) && t("errors.codes.invalid_email")}
        />
        <TextField name="contactPhone" type="tel" label={t("lostProperty.form.contactPhone")} />
      </FieldRow>
    </FormDialog>
  );
}

/**
 * Depends on where the form was opened from, not on the record: editing one that has an
 * `incidentId` shows nothing unless `from` is given.
 */
function LinkedIncident({ isLinked }: { isLinked: boolean }) {
  const { t } = useLostPropertyLabels();
  return isLinked ? <Callout iconName="link">{t("incidentLink.linked")}</Callout> : null;
}
