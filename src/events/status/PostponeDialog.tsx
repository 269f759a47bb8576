import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { Field, FieldRow, type FieldProps } from "@/kit/form/Field";
import { DateField, RadioField, TextAreaField } from "@/kit/form/fields";
import { atTimeOf } from "../form/wall-clock";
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
        <NewDateField name="postponedStart" label={text("newStartDate")} earlier={event.startDate} />
        <NewDateField name="postponedEnd" label={text("newEndDate")} earlier={event.endDate} />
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

/** Another day keeps the time of the earlier one until a time is picked. */
function NewDateField({ earlier, ...frame }: FieldProps<string> & { earlier?: string }) {
  return (
    <Field<string> {...frame}>
      {({ id, value, set, leave }) => (
        <DatePicker
          id={id}
          value={value}
          isClearable
          onChange={(text, isDayOnly) => set(isDayOnly && !value && earlier ? atTimeOf(text, earlier) : text)}
          onBlur={leave}
        />
      )}
    </Field>
  );
}
