/*
 * Shows the dialog that adds somebody to the crew or edits a member, depending on whether a member
 * is passed in. The crew collection supplies the starting values and the saving, and this form
 * adds the check of the dates, the hint about a changed address and the notice afterwards. The
 * places to stay come from a second collection, and only the id of the chosen one is kept in the
 * form.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { DateField, PhoneField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { crew, type CrewMember } from "@/people/crew";
import { accommodations } from "@/travel/accommodations";
import { RecordPeople } from "../RecordPeople";
import { useCollection } from "../useCollection";

interface CrewFormProps {
  /** None for somebody new. */
  member?: CrewMember;
  onClose: () => void;
}

export function CrewForm({ member: opened, onClose }: CrewFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "crew" });
  // The text about the old page link lies outside the "crew" keys, so it needs a translator
  // without that prefix.
  const { t: ofEvent } = useTranslation("eventManagement");
  const places = useCollection(accommodations).rows;
  const form = useCollection(crew).formOf(opened);
  // These values exist for a new person too, so whether somebody is being added is read from
  // `opened` and not from here.
  const member = form.initialValues;
  // Dates are compared as text, which works for year-month-day; leaving on the day of arrival
  // passes. The email hint appears once a stored address is altered: with the name unchanged it
  // speaks of links to the old address, with another name it asks about somebody else.
  return (
    <FormDialog
      {...form}
      title={t(opened ? "edit" : "add")}
      validate={({ checkInDate, checkOutDate }) => ({
        checkOutDate: checkInDate && checkOutDate && checkOutDate < checkInDate ? t("datesWrong") : undefined,
      })}
      onSubmit={async (values, submission) => {
        // This replaces the onSubmit spread in from `form`, so it has to call that one itself. If
        // saving fails, the await throws and no notice appears.
        await form.onSubmit(values, submission);
        notifySuccess(t(opened ? "updated" : "added"));
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <FieldRow>
            <TextField name="name" label={t("name")} required isFirst={!opened} />
            <TextField name="role" label={t("role")} />
          </FieldRow>
          <FieldRow>
            <TextField
              name="email"
              type="email"
              label={t("email")}
              hint={
                !!opened?.email &&
                values.email !== opened.email &&
                (values.name === opened.name ? ofEvent("oldPageLink", { email: opened.email }) : t("somebodyElse"))
              }
            />
            <PhoneField name="phone" label={t("phone")} />
          </FieldRow>
          <SelectField
            name="accommodationId"
            label={t("place")}
            isClearable
            options={places.map(({ id, name }) => ({ value: id, label: name }))}
          />
          <FieldRow>
            <DateField name="checkInDate" label={t("checkIn")} />
            <DateField name="checkOutDate" label={t("checkOut")} />
          </FieldRow>
          <TextAreaField name="transportNotes" label={t("transportNotes")} />
          <RecordPeople kind="crew" id={member.id} label={member.name || t("thisPerson")} version={member.version} />
        </>
      )}
    </FormDialog>
  );
}
