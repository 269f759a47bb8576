/*
 * Adds an organisation or changes one, in the same dialog. The collection supplies the starting
 * values and the saving, and whether an organisation was given decides the title and the button.
 * The email field reads what is typed from the form around it, so it has to stay inside the
 * dialog.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { PhoneField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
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
  // The known kinds come first, then the organiser's own words from the other rows, each once.
  // Known kinds "a" and "b" with rows of "b" and "c" give "a", "b", "c". Without the rows, an
  // organisation of kind "c" would not find its own kind among the options.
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
        <ContactEmailField organisation={organisation} />
        <PhoneField name="contactPhone" label={t("form.contactPhone")} />
      </FieldRow>
    </FormDialog>
  );
}

function ContactEmailField({ organisation }: Pick<OrganisationFormProps, "organisation">) {
  const { t } = useOrganisationLabels();
  const { values } = useForm<Organisation>();
  // The saved address, but only while the link is active; otherwise something falsy, which gives
  // no hint. The hint appears once the typed address differs from this one, and goes when the old
  // one is typed again.
  const email = organisation?.link?.state === "active" && organisation.contactEmail;
  return (
    <TextField
      name="contactEmail"
      type="email"
      label={t("form.contactEmail")}
      hint={!!email && values.contactEmail !== email && t("eventManagement:oldPageLink", { email })}
      check={(typed) => !isValidEmail(typed) && t("form.emailInvalid")}
    />
  );
}
