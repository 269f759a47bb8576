/*
 * Edits where a document is filed, its subject and its module, in a small form. The values start
 * from the document, and submitting hands them to fileDocument together with the version of the
 * filing. The draft is kept under the document's id, so drafts of different documents do not mix.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Field } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import type { EmModule } from "@/workspace/modules";
import type { Subject } from "@/workspace/subject";
import { SubjectPicker } from "@/workspace/SubjectPicker";
import type { ManagedDocument } from "../documents";
import { useDocuments } from "../useDocuments";
import { useDocumentWords } from "./useDocumentWords";

interface EditDocumentDialogProps {
  document: ManagedDocument;
  onClose: () => void;
}

export function EditDocumentDialog({ document, onClose }: EditDocumentDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const { moduleOptions } = useDocumentWords();
  const { fileDocument } = useDocuments();
  // No field edits version; it travels with the values so that submitting can pass saved.version
  // as seenVersion, the filing this edit was based on. A missing module is "" inside the form, as
  // a select needs a string, and turns back into null on submit.
  return (
    <FormDialog<{ module: string; subject: Subject; version: number }>
      size="sm"
      title={t("editTitle")}
      draftPlace={`document/${document.id}`}
      initialValues={{
        module: document.module ?? "",
        subject: document.subject,
        version: document.filingVersion,
      }}
      onSubmit={({ module, subject }, { saved }) =>
        fileDocument(document, { module: (module || null) as EmModule | null, subject, seenVersion: saved.version })
      }
      onClose={onClose}
    >
      <Field<Subject> name="subject" label={t("subject")}>
        {({ id, value, set, leave }) => (
          <SubjectPicker id={id} value={value ?? { type: "event" }} onChange={set} onBlur={leave} />
        )}
      </Field>
      <SelectField name="module" label={t("module")} options={moduleOptions} />
    </FormDialog>
  );
}
