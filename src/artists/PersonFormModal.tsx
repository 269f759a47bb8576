import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { DIETARY_NEEDS, type PartyPerson } from "./advancing";
import { useAdvancePlanLabels } from "./useAdvancePlanLabels";

export type PersonDraft = Pick<PartyPerson, "name" | "role" | "email" | "dietary" | "room">;

interface PersonFormModalProps {
  /** Leave it out where the dialog is drawn only while it is open. */
  isOpen?: boolean;
  /** Without one, somebody new is added. */
  person?: PartyPerson;
  onSave: (draft: PersonDraft) => Promise<unknown>;
  onClose: () => void;
}

/** Somebody who travels with an act. */
export function PersonFormModal({ person, onSave, onClose }: PersonFormModalProps) {
  const { t, needLabel } = useAdvancePlanLabels();
  const needs = [...new Set([...DIETARY_NEEDS, person?.dietary].filter((need) => !!need))] as string[];
  const { name = "", role = "", email = "", dietary = "", room = "", version = 0 } = person ?? {};
  return (
    <FormDialog
      title={t(person ? "party.form.editTitle" : "party.form.addTitle")}
      submitLabel={t(person ? "actions.save" : "party.add")}
      draftPlace={person && `party-person/${person.id}`}
      initialValues={{ name, role, email, dietary, room, version }}
      onSubmit={onSave}
      onClose={onClose}
    >
      <TextField name="name" label={t("party.form.name")} required={t("errors.codes.name_required")} isFirst />
      <FieldRow>
        <TextField name="role" label={t("party.form.role")} />
        <TextField
          name="email"
          type="email"
          label={t("party.form.email")}
          check={(text) => !isValidEmail(text.trim()) && t("errors.codes.invalid_email")}
        />
        <SelectField
          name="dietary"
          label={t("party.form.dietary")}
          isClearable
          options={needs.map((value) => ({ value, label: needLabel(value) }))}
        />
        <TextField name="room" label={t("party.form.room")} hint={t("party.form.roomHint")} />
      </FieldRow>
    </FormDialog>
  );
}
