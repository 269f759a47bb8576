/*
 * Draws the dialog that asks teams for a file or edits an earlier request; whether a request is
 * passed in decides the titles, the submit label and the toast. Values, saving and the starting
 * state come from the file requests collection's form, which is spread into the dialog. The submit
 * handler is wrapped so that it can add the toast. While editing, the form also warns when a
 * change touches what a team's accepted file was judged on.
 */
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { MultiSelectField, NumberField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { useOutsideTeamOptions } from "@/people/useOutsideTeamOptions";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";
import { useCollection } from "@/workspace/useCollection";
import { MomentField } from "../MomentField";
import { fileRequests, type FileRequest } from "./file-requests";

interface FileRequestFormProps {
  /** None for a new one. */
  request?: FileRequest;
  onClose: () => void;
}

export function FileRequestForm({ request, onClose }: FileRequestFormProps) {
  const { t } = useFileRequestLabels();
  // Written into the values only when the cover amount is edited, so a request whose cover is left
  // alone keeps the currency it had.
  const currency = useOpenEvent().currency?.currency ?? "";
  const teams = useOutsideTeamOptions(request?.organisationIds);
  const form = useCollection(fileRequests).formOf(request, { remindDays: 3 });
  // False for a new request, which has no targets yet, so the callout can't appear there.
  const hasAccepted = !!request?.targets.some(({ status }) => status === "accepted");
  // The pattern must match the whole field name. A new title counts, but moving dueAt from one day
  // to another or adding a team does not, and neither shows the callout by itself.
  const isOther = (values: FileRequest) =>
    Object.keys(changesOf(form.initialValues, values)).some((name) => /^(title|details|minimumCover)$/.test(name));
  return (
    <FormDialog
      {...form}
      title={t(request ? "form.editTitle" : "form.askTitle")}
      submitLabel={request ? undefined : t("form.ask")}
      onSubmit={async (values, submission) => {
        // Waiting here keeps the toast honest: if the save rejects, the next line is never reached
        // and the error goes on to the dialog.
        await form.onSubmit(values, submission);
        notifySuccess(t(request ? "toasts.saved" : "toasts.asked"));
      }}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          <TextField name="title" label={t("form.name")} placeholder={t("form.namePlaceholder")} required isFirst />
          <MultiSelectField
            name="organisationIds"
            label={t("form.teams")}
            placeholder={t("form.teamsPlaceholder")}
            required
            isSearchable
            {...teams}
          />
          <TextAreaField name="details" label={t("form.details")} placeholder={t("form.detailsPlaceholder")} />
          <FieldRow>
            <MomentField onViewersClock isEnd name="dueAt" label={t("form.due")} />
            <NumberField name="remindDays" label={t("form.remind")} hint={t("form.remindHint")} max={60} />
          </FieldRow>
          <NumberField
            name="minimumCover"
            label={t("form.cover", { currency })}
            onChange={() => set("currency", currency)}
          />
          {hasAccepted && isOther(values) && <Callout role="status">{t("form.acceptedStays")}</Callout>}
        </>
      )}
    </FormDialog>
  );
}
