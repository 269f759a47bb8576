import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useVenueWork } from "../venue-work";
import { ContractTemplate } from "./contracts";
import { useContractTemplateActions } from "./useContractTemplateActions";

interface ContractTemplateEditorProps {
  template: ContractTemplate;
  onClose: () => void;
}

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
      <p className="tw:m-0 tw:text-sm tw:text-ink-soft">{t("hub.placeholdersHint")}</p>
      <RowsField<ContractTemplate["clauses"][number]>
        name="clauses"
        min={1}
        newRow={() => ({ key: `clause_${Date.now().toString(36)}`, title: "", body: "" })}
        addLabel={t("drawer.addClause")}
        removeLabel={() => t("drawer.removeClause")}
      >
        {(at) => (
          <div className="tw:flex tw:flex-col tw:gap-2">
            <TextField name={`${at}.title`} label={t("drawer.clauseTitle")} />
            <TextAreaField name={`${at}.body`} label={t("drawer.clauseBody")} rows={3} />
          </div>
        )}
      </RowsField>
    </FormDialog>
  );
}
