/*
 * Edits a copy of one contract template in a dialog: the draft passes through the ContractTemplate
 * schema, and update from the shared actions takes the result.
 */
import { ClausesField } from "@/artists/ClausesField";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextField } from "@/kit/form/TextField";
import { useVenueWork } from "../work/venue-work";
import { ContractTemplate } from "./contracts";
import { useContractTemplateActions } from "./useContractTemplateActions";

interface ContractTemplateEditorProps {
  template: ContractTemplate;
  onClose: () => void;
}

/**
 * Saving stays disabled while the name is blank, there is no clause, or one of the clauses has a
 * blank body; spaces alone count as blank. The draft's name holds the template's id, so drafts of
 * two templates don't mix.
 */
export function ContractTemplateEditor({ template, onClose }: ContractTemplateEditorProps) {
  const { t } = useTranslation("eventContracts");
  const { update } = useContractTemplateActions(useVenueWork().brandId);
  return (
    <FormDialog
      size="lg"
      title={t("hub.editTitle")}
      submitLabel={t("drawer.save")}
      draftName={`contract template ${template.id}`}
      initialValues={template}
      isSubmitDisabled={({ name, clauses }) =>
        !name.trim() || !clauses.length || clauses.some(({ body }) => !body.trim())
      }
      valuesOf={(copy) => parse(ContractTemplate, copy)}
      onSubmit={update}
      onClose={onClose}
    >
      <TextField name="name" label={t("hub.templateName")} required />
      <p className="tw:text-sm tw:text-ink-soft">{t("hub.placeholdersHint")}</p>
      <ClausesField />
    </FormDialog>
  );
}
