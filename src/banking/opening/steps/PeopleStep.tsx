/*
 * Edits the list of people behind the business: their details, roles, job, ownership and home
 * address, with buttons to add and remove. The list lives in the form under PEOPLE; single fields
 * write to a path with the person's position, while adding and removing replace the list as a
 * whole. Allowed roles and several required marks depend on the country's requirements, the
 * structure or the person's own roles. At the end comes the statement that there is no large
 * owner.
 */
import { Plus } from "lucide-react";
import { useTranslation } from "react-i18next";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, DateField, PhoneField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { AddressFields } from "../AddressFields";
import { FieldGroup } from "../FieldGroup";
import { BUSINESS, businessOf, nameOf, NO_LARGE_OWNER, PEOPLE, peopleOf } from "../profile";
import { blankIdentifications, newProfilePerson, type ProfileValues } from "../profile-edits";
import { inWords } from "../profile-values";
import { isOwner, needsJobTitle, structureOf } from "../step-rules";
import type { StepProps } from "./step-props";

export function PeopleStep({ requirements }: StepProps) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const { values, set } = useForm<ProfileValues>();
  const countries = useCountryOptions();
  const [people, structure] = [peopleOf(values), structureOf(values)];
  // A structure without an entry offers no roles. A role without its own text is shown through
  // inWords, so a new value from the requirements still gets a label.
  const roles = (requirements.allowedPersonRoles[structure] ?? []).map((value) => ({
    value,
    label: t(`roles.${value}`, { defaultValue: inWords(value) }),
  }));
  // The statement about large owners is hidden for a sole proprietor, unless one is already
  // stored: then it stays visible so that it can be unticked. Unticking stores an empty string,
  // after which the checkbox disappears for that structure. A new person is appended to a copy of
  // the list, and newProfilePerson is given the current length, so 2 when two people are there.
  return (
    <>
      {people.map((person, index) => {
        // The position is part of the path, so it has to be worked out anew on each render. After
        // the first of three people is removed, the former second one is edited under index 0.
        const at = `${PEOPLE}.${index}`;
        const title = t("people.numbered", { number: index + 1 });
        // toSpliced returns a new array and leaves the one held by the form untouched. The button
        // is shown only while there are at least two people, so the last one cannot be removed
        // here. Its accessible name carries the person's name, or the numbered title if there is
        // none, because the visible text is the same for each person.
        const remove = (
          <Button
            variant="tertiary"
            size="xs"
            aria-label={t("people.removeNamed", { name: nameOf(person) || title })}
            onClick={() => set(PEOPLE, people.toSpliced(index, 1))}
          >
            {t("people.remove")}
          </Button>
        );
        // A new nationality replaces the identifications with blank ones, since the kind that
        // DocumentsStep asks for depends on it; picking the same nationality again keeps what was
        // entered. The share is asked only of owners, and a typed decimal comma becomes a point,
        // so "12,5" is stored as "12.5". The key is local_id, so removing somebody does not hand
        // their mounted fields to the next person.
        return (
          <FieldGroup key={person.local_id} title={title} action={people.length > 1 && remove}>
            <FieldRow>
              <TextField name={`${at}.first_name`} label={t("fields.firstName")} required />
              <TextField name={`${at}.last_name`} label={t("fields.lastName")} required />
              <DateField name={`${at}.date_of_birth`} label={t("fields.dateOfBirth")} required />
              <SelectField
                name={`${at}.nationality`}
                label={t("fields.nationality")}
                options={countries}
                isSearchable
                required
                onChange={(next) =>
                  next !== person.nationality && set(`${at}.identifications`, blankIdentifications(next, requirements))
                }
              />
              <TextField name={`${at}.email`} type="email" label={t("primaryContact.email")} required />
              <PhoneField
                name={`${at}.phone_number`}
                label={t("fields.phone")}
                startCountry={requirements.countryCode}
                required={requirements.personPhoneRequired}
              />
            </FieldRow>
            <CheckboxGroupField name={`${at}.roles`} label={t("fields.roles")} options={roles} required />
            <FieldRow>
              <TextField
                name={`${at}.job_title`}
                label={t("fields.jobTitle")}
                required={needsJobTitle(person, structure, requirements)}
              />
              {isOwner(person) && (
                <TextField
                  name={`${at}.ownership_percentage`}
                  label={t("fields.ownership")}
                  inputMode="decimal"
                  clean={(typed) => typed.replace(",", ".")}
                  required
                />
              )}
            </FieldRow>
            <h4 className="tw:text-sm tw:font-semibold">{t("sections.homeAddress")}</h4>
            <AddressFields at={`${at}.residential_address`} required withCountry />
          </FieldGroup>
        );
      })}
      <Field name={PEOPLE}>
        {() => (
          <Button
            variant="tertiary"
            fitContent
            startIcon={<Plus size={16} />}
            onClick={() => set(PEOPLE, [...people, newProfilePerson(people.length, requirements)])}
          >
            {t("people.add")}
          </Button>
        )}
      </Field>
      {(structure !== "SOLE_PROPRIETOR" || businessOf(values).ownership_attestation) && (
        <Field<string> name={`${BUSINESS}.ownership_attestation`}>
          {(field) => (
            <TwCheckbox
              id={field.id}
              label={t("people.noLargeOwner")}
              checked={field.value === NO_LARGE_OWNER}
              className="tw:self-start"
              onChange={({ target }) => field.set(target.checked ? NO_LARGE_OWNER : "")}
            />
          )}
        </Field>
      )}
    </>
  );
}
