/*
 * One form both adds somebody to a travel party and corrects them; whether `person` is given
 * decides the texts, the place of the draft and the callback. The version and the request key
 * travel among the form's values and are taken out again on submit. Adding hands over a list of
 * one with the key, editing the id, the draft and the version that the form began with.
 */
import { useState } from "react";
import { newRequestKey } from "@/kernel/api/request-key";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { DIETARY_NEEDS, type PartyPerson, type PartyAddition } from "./advancing";
import { useAdvancePlanLabels } from "./useAdvancePlanLabels";

/**
 * What the form can change of a person; the id and the version go beside it.
 */
type PersonDraft = Pick<PartyPerson, "name" | "role" | "email" | "dietary" | "room">;

export interface PersonChange {
  personId: string;
  draft: PersonDraft;
  /** Of the time when the editing began. */
  version: number;
}

interface PersonFormModalProps {
  /** Leave it out where the dialog is drawn only while it is open. */
  isOpen?: boolean;
  /** Without one, somebody new is added. */
  person?: PartyPerson;
  onAdd: (addition: PartyAddition) => Promise<unknown>;
  onChange: (change: PersonChange) => Promise<unknown>;
  onClose: () => void;
}

/** Somebody who travels with an act. */
export function PersonFormModal({ person, onAdd, onChange, onClose }: PersonFormModalProps) {
  const { t, needLabel } = useAdvancePlanLabels();
  // A need that `DIETARY_NEEDS` lacks still becomes an option, so that the person's present value
  // can be shown and kept. The set prevents a second option for one that is there already, and the
  // filter drops an empty need.
  const needs = [...new Set([...DIETARY_NEEDS, person?.dietary].filter((need) => !!need))] as string[];
  // Passed as a function, which React calls for the first render only, so the key outlasts later
  // renders.
  const [newKey] = useState(newRequestKey);
  // The version 0 is a filler for somebody new; adding doesn't hand it on.
  const { name = "", role = "", email = "", dietary = "", room = "", version = 0 } = person ?? {};
  return (
    <FormDialog
      title={t(person ? "party.form.editTitle" : "party.form.addTitle")}
      submitLabel={t(person ? "actions.save" : "party.add")}
      draftPlace={`party-person/${person?.id ?? "new"}`}
      // Whoever corrects somebody after a lost answer still adds one person.
      initialValues={{ name, role, email, dietary, room, version, requestKey: newKey }}
      onSubmit={({ version: seen, requestKey, ...draft }) =>
        person ? onChange({ personId: person.id, draft, version: seen }) : onAdd({ people: [draft], requestKey })
      }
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
          hint={t("party.form.dietaryHint")}
          isClearable
          options={needs.map((value) => ({ value, label: needLabel(value) }))}
        />
        <TextField name="room" label={t("party.form.room")} hint={t("party.form.roomHint")} />
      </FieldRow>
    </FormDialog>
  );
}
