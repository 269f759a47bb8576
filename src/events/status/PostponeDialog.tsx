import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { DateField, RadioField, TextAreaField } from "@/kit/form/fields";
import { postponementOf, validatePostponement, type PostponementValues } from "./postponement";

interface PostponeDialogProps {
  event: Event;
  onSubmit: (values: PostponementValues) => Promise<unknown>;
  onClose: () => void;
}

export function PostponeDialog({ event, onSubmit, onClose }: PostponeDialogProps) {
  const { t } = useTranslation("events");
  const text = (key: string) => t(`statusActions.${key}`);
  return (
    <FormDialog
      title={text(event.flagPostponed ? "updatePostponementTitle" : "postponeTitle")}
      submitLabel={text(event.flagPostponed ? "saveChanges" : "postponeEvent")}
      initialValues={postponementOf(event)}
      validate={(values) => validatePostponement(values, t)}
      onSubmit={onSubmit}
      onClose={onClose}
    >
      <FieldRow>
        <DateField withTime name="postponedStart" label={text("newStartDate")} usualTime={event.startDate} />
        <DateField withTime name="postponedEnd" label={text("newEndDate")} usualTime={event.endDate} />
      </FieldRow>
      <RadioField
        name="dateVisibility"
        label={text("dateVisibility")}
        options={[
          { value: "show", label: text("showNewDate") },
          { value: "hide", label: text("hideNewDate") },
        ]}
      />
      <DateField withTime isEnd name="postponedUntil" label={text("postponementBannerUntil")} required />
      <RadioField
        name="refundPolicy"
        label={text("refundPolicy")}
        options={[
          { value: "all", label: text("refundPolicyAll") },
          { value: "beforePostponed", label: text("refundPolicyBeforePostponed") },
          { value: "disabled", label: text("refundPolicyDisabled") },
        ]}
      />
      <TextAreaField name="refundPolicyText" label={text("refundPolicyText")} rows={2} autoResize />
    </FormDialog>
  );
}
