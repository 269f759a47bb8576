/*
 * Asks for a template's name, category and scope in a dialog and saves it for the brand. The draft
 * comes from the caller and fills the form, and submitting hands the values to `saveTemplate`. The
 * descriptive fields and the conversion of a saved copy into form values are shared with the full
 * editor page.
 */
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { SmsBodyField } from "../content-fields";
import { MessagingTemplate } from "../messaging-records";
import { CATEGORIES } from "./template-rules";
import { saveTemplate, templateDraftOf, templatePath, type TemplateDraft } from "./template-service";

/** The event that a template can be kept to. */
type OwnEvent = { id: string; name: string } | null;

/**
 * Has no form of its own: the fields are tied by name to the form around them, in the dialog or on
 * the editor page. The scope is offered only when an event is given, and its empty value stands
 * for all events.
 */
export function AboutTemplateFields({ event }: { event: OwnEvent }) {
  const { t } = useTranslation("messaging", { keyPrefix: "templates" });
  return (
    <>
      <FieldRow>
        <TextField name="name" label={t("name")} required maxLength={120} />
        <SelectField
          name="category"
          label={t("category")}
          options={CATEGORIES.map((value) => ({ value, label: t(`categories.${value}`) }))}
        />
      </FieldRow>
      <TextField name="description" label={t("description")} hint={t("descriptionHint")} />
      {event && (
        <SelectField
          name="eventId"
          label={t("scope")}
          hint={t("scopeHint")}
          options={[
            { value: "", label: t("scopeAll") },
            { value: event.id, label: t("scopeEvent", { event: event.name }) },
          ]}
        />
      )}
    </>
  );
}

/**
 * Brings an unparsed record into the same draft shape as the form's initial values, so that the
 * two can be compared field by field.
 */
export const templateDraftOfCopy = (copy: unknown) => templateDraftOf(parse(MessagingTemplate, copy));

interface TemplateDialogProps {
  brandId: string;
  title: string;
  /**
   * Its channel decides whether the SMS text can be edited here. For an email draft the dialog
   * shows only the descriptive fields.
   */
  draft: TemplateDraft;
  event: OwnEvent;
  onClose: () => void;
}

/** Saves a message as a template, and is all that a text template needs for an editor. */
export function TemplateDialog({ brandId, title, draft, event, onClose }: TemplateDialogProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "templates" });
  const save = useWrite({
    write: (values: TemplateDraft, attempt) => saveTemplate(brandId, values, attempt),
    refreshes: { path: templatePath(brandId) },
    success: t("saved"),
    failure: t("saveFailed"),
  });
  return (
    <FormDialog
      title={title}
      submitLabel={t("save")}
      initialValues={draft}
      valuesOf={templateDraftOfCopy}
      onSubmit={save}
      onClose={onClose}
    >
      <AboutTemplateFields event={event} />
      {draft.channel === "sms" && <SmsBodyField hasEvent />}
    </FormDialog>
  );
}
