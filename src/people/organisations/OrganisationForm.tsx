import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { PhoneField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { useCollection } from "@/workspace/useCollection";
import { organisations, type Organisation } from "../organisations";
import { ORGANISATION_KINDS, useOrganisationLabels } from "../useOrganisationLabels";

interface OrganisationFormProps {
  /** None for a new one. */
  organisation?: Organisation;
  onClose: () => void;
}

export function OrganisationForm({ organisation, onClose }: OrganisationFormProps) {
  const { t, kindLabel } = useOrganisationLabels();
  const { rows, formOf } = useCollection(organisations);
  const kinds = [...new Set([...ORGANISATION_KINDS, ...rows.map(({ kind }) => kind)])];
  return (
    <FormDialog
      {...formOf(organisation, { kind: "press" })}
      title={t(organisation ? "form.editTitle" : "form.addTitle")}
      submitLabel={organisation ? undefined : t("actions.add")}
      onClose={onClose}
    >
      <TextField name="name" label={t("form.name")} required={t("form.nameRequired")} isFirst />
      <SelectField
        name="kind"
        label={t("form.kind")}
        options={kinds.map((value) => ({ value, label: kindLabel(value) }))}
        required
      />
      <TextField name="contactName" label={t("form.contactName")} />
      <FieldRow>
        <TextField
          name="contactEmail"
          type="email"
          label={t("form.contactEmail")}
          check={(email) => !isValidEmail(email) && t("form.emailInvalid")}
        />
        <PhoneField name="contactPhone" label={t("form.contactPhone")} />
      </FieldRow>
    </FormDialog>
  );
}
