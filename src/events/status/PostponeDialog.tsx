import { Form, Formik } from "formik";
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { FormField } from "@/kit/form/FormField";
import { Textarea } from "@/kit/inputs/Textarea";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import type { Event } from "@/kernel/events/event";
import { FieldRow } from "@/kit/form/Field";
import { DateField } from "../form/fields";
import { postponementOf, validatePostponement, type PostponementValues } from "./postponement";

interface PostponeDialogProps {
  event: Event;
  onSubmit: (values: PostponementValues) => void;
  onClose: () => void;
}

export function PostponeDialog({ event, onSubmit, onClose }: PostponeDialogProps) {
  const { t } = useTranslation("events");
  const id = useId();
  const text = (key: string) => t(`statusActions.${key}`);
  return (
    <Formik
      initialValues={postponementOf(event)}
      validate={(values) => validatePostponement(values, t)}
      onSubmit={onSubmit}
    >
      {({ values, dirty, setFieldValue }) => (
        <BaseModal
          isOpen
          size="md"
          title={text(event.flagPostponed ? "updatePostponementTitle" : "postponeTitle")}
          shouldCloseOnOverlayClick={!dirty}
          onClose={onClose}
          actions={
            <>
              <Button variant="tertiary" onClick={onClose}>
                {t("common:close")}
              </Button>
              <Button type="submit" form={id}>
                {text(event.flagPostponed ? "saveChanges" : "postponeEvent")}
              </Button>
            </>
          }
        >
          <Form id={id} className="tw:flex tw:flex-col tw:gap-5">
            <FieldRow>
              <DateField name="postponedStart" label={text("newStartDate")} />
              <DateField name="postponedEnd" label={text("newEndDate")} />
            </FieldRow>
            <TwRadioGroupField
              label={text("dateVisibility")}
              value={values.dateVisibility}
              onChange={(choice) => void setFieldValue("dateVisibility", choice)}
              groups={[
                { value: "show", label: text("showNewDate") },
                { value: "hide", label: text("hideNewDate") },
              ]}
            />
            <DateField name="postponedUntil" label={text("postponementBannerUntil")} required />
            <TwRadioGroupField
              label={text("refundPolicy")}
              value={values.refundPolicy}
              onChange={(policy) => void setFieldValue("refundPolicy", policy)}
              groups={[
                { value: "all", label: text("refundPolicyAll") },
                { value: "beforePostponed", label: text("refundPolicyBeforePostponed") },
                { value: "disabled", label: text("refundPolicyDisabled") },
              ]}
            />
            <FormField name="refundPolicyText" label={text("refundPolicyText")}>
              {({ field }) => <Textarea {...field} rows={2} autoResize />}
            </FormField>
          </Form>
        </BaseModal>
      )}
    </Formik>
  );
}
