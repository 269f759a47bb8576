/*
 * Creates an email template or edits an existing one, depending on whether a template is passed.
 * The form's values and the last saved ones go together to save, which posts a whole new template
 * or patches only what differs. The content field switches between typed HTML and an uploaded
 * archive, and that choice also decides which of the two attributesOf sends.
 */
import { useTranslation } from "react-i18next";
import { asListed } from "@/kernel/form/as-listed";
import { FormDialog } from "@/kernel/form/FormDialog";
import { UploadField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { emailTemplatesPath, emailTemplatesQuery, type EmailTemplate, type Origin } from "../../email-template-service";
import { EmailBodyField } from "../EmailBodyField";
import { announceTemplate, attributesOf, createEmailTemplate, draftOf, isUploaded } from "./template-writes";
import { updateEmailTemplate, type TemplateDraft } from "./template-writes";

interface TemplateDialogProps {
  origin: Origin;
  /** None for a new one. */
  template?: EmailTemplate;
  onClose: () => void;
}

/**
 * Without a template this is the dialog for a new one, which has no draftPlace of its own since
 * there is no id to build it from.
 */
export function TemplateDialog({ origin, template, onClose }: TemplateDialogProps) {
  const { t } = useTranslation("marketing");
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", TemplateDraft>, attempt) {
      // A new template is sent whole, with the content of the open tab, and starts out enabled.
      if (!template) return createEmailTemplate(origin, { ...attributesOf(values), enabled: 1 }, attempt);
      // Compared with what was saved: if only the subject was edited, only the subject is sent. An
      // archive tab without a new upload adds nothing, which leaves the stored archive alone.
      const changes = attributesOf(values, saved);
      // With no differences there is no request, and the write still succeeds.
      return Object.keys(changes).length ? updateEmailTemplate(origin, template.id, changes) : undefined;
    },
    // Runs the announcement only after creating. When editing, the template is there and the right
    // side of ?? is never reached.
    onSuccess: () => template ?? announceTemplate(origin),
    refreshes: { path: emailTemplatesPath(origin) },
    success: template ? t("emailTemplates.updatedSuccess") : t("emailTemplates.createdSuccess"),
  });
  return (
    <FormDialog
      size="lg"
      title={template ? t("emailTemplates.edit") : t("emailTemplates.create")}
      submitLabel={template ? undefined : t("emailTemplates.create")}
      draftPlace={template && `email-template/${template.id}`}
      initialValues={draftOf(template)}
      now={asListed(emailTemplatesQuery(origin), template, draftOf)}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      {template && origin.type === "events" && <p className="tw:text-ink-soft">{t("emailTemplates.changesFollow")}</p>}
      <TextField name="name" label={t("common:name")} required isFirst />
      <TextField name="description" label={t("common:description")} />
      <TextField name="subject" label={t("emailTemplates.subject")} required />
      <TemplateContentField hasArchive={!!template && isUploaded(template)} hasBlocks={!!template?.designDocument} />
    </FormDialog>
  );
}

interface TemplateContentFieldProps {
  /**
   * Makes the upload optional, since the archive already stored is kept when no new one is chosen.
   */
  hasArchive: boolean;
  /** It was built in the hub, where its blocks go once its HTML is changed here. */
  hasBlocks: boolean;
}

function TemplateContentField({ hasArchive, hasBlocks }: TemplateContentFieldProps) {
  const { t } = useTranslation("marketing", { keyPrefix: "emailTemplates" });
  // The mode lives in the form's values and not in local state, because attributesOf needs it on
  // submit. Text typed in one tab stays in the draft after a switch to the other, but isn't sent
  // from there.
  const { values, set } = useForm<TemplateDraft>();
  return (
    <>
      <div>
        <SegmentedSwitch
          ariaLabel={t("contentSource")}
          options={[
            { value: "body", label: t("enterContent") },
            { value: "zip", label: t("uploadContent") },
          ]}
          value={values.content_mode}
          onChange={(mode) => set("content_mode", mode)}
        />
      </div>
      {values.content_mode === "body" ? (
        <EmailBodyField
          name="emailtemplate_body"
          label={t("content")}
          placeholder={t("enterContentPlaceholder")}
          hint={hasBlocks && t("blocksHint")}
          required
        />
      ) : (
        <UploadField
          name="emailtemplate_zip"
          label={t("addZipFile")}
          hint={hasArchive ? t("zipKept") : t("zipHelp")}
          filetype="archive"
          required={!hasArchive}
        />
      )}
    </>
  );
}
