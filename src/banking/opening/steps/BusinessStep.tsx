/*
 * Collects the legal facts of the business: country, structure, names, identifier, start date,
 * addresses and contact. Plain fields write straight into the form, but country and structure go
 * through chooseCountry and chooseStructure, since a change there is applied as a patch computed
 * from the whole profile. When entered work is at stake, both ask for consent first through one
 * shared dialog, which has to be rendered with the step for the question to appear. The
 * requirements of the current country decide which further fields are shown or required.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, PhoneField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { AddressFields } from "../AddressFields";
import { FieldGroup } from "../FieldGroup";
import { HeldNumberField } from "../HeldNumberField";
import { BUSINESS, businessOf, OTHER_STRUCTURE, peopleOf, STRUCTURES } from "../profile";
import { changeBusinessCountry, changeBusinessStructure, type ProfileValues } from "../profile-edits";
import { timeZonesOf } from "../profile-values";
import { needsMobile, needsRegistrationAddress } from "../step-rules";
import type { StepProps } from "./step-props";

export function BusinessStep({ requirements, offered }: StepProps) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const { values, set, patch } = useForm<ProfileValues>();
  const { confirm, dialog } = useConfirm();
  // The form stores an empty structure for OTHER_STRUCTURE, which looks the same as no choice yet.
  // This flag tells the two apart, so that the select keeps showing the choice and the callout
  // appears. It lives only as long as the step is mounted.
  const [isOtherChosen, setIsOtherChosen] = useState(false);
  const business = businessOf(values);
  const structure = business.business_structure;
  const hasDocuments = business.attachments.business_documents.length > 0;
  // Only the first identifier is edited here. The list may be empty, which is why its type is read
  // with a question mark further down.
  const [identifier] = business.business_identifiers;
  // A structure without an entry, such as the empty one, has no types. The type selector appears
  // only from two types on; with fewer, just the number is asked for.
  const identifierTypes = requirements.businessIdentifierTypes[structure] ?? [];
  // No type at all, or a type without its own text, is labelled like BRN.
  const identifierLabel = (type = "BRN") => t(`identifierTypes.${type}`, { defaultValue: t("identifierTypes.BRN") });
  const zones = timeZonesOf(requirements);
  const isRegistered = needsRegistrationAddress(values, requirements);
  // Only countries with a set of requirements can be picked, because chooseCountry needs that set
  // to rebuild the profile.
  const countries = useCountryOptions().filter(({ value }) => offered.some((each) => each.countryCode === value));
  const structures = [...STRUCTURES, OTHER_STRUCTURE].map((value) => ({
    value,
    label: t(`businessStructures.${value}`),
  }));

  const mayReplace = (title: string, message: string) =>
    confirm({ title, message, confirmLabel: t("actions.continueAndReplaceDocuments"), tone: "danger" });

  // Clearing the select passes undefined, which the default turns into the current structure, so
  // it ends at the first line as no change.
  async function chooseStructure(next = structure) {
    if (next === structure) return;
    const isOther = next === OTHER_STRUCTURE;
    // Choosing OTHER_STRUCTURE only empties the structure and leaves the documents alone, so
    // nothing has to be asked. Any other change with documents present does need consent.
    const mustAsk = hasDocuments && !isOther;
    if (mustAsk && !(await mayReplace(t("errors.documentReplacementTitle"), t("errors.documentReplacementMessage"))))
      return;
    // This comes after the question on purpose: if the person declines, neither the flag nor the
    // form has changed and the select still shows the former choice.
    setIsOtherChosen(isOther);
    if (isOther) set(`${BUSINESS}.business_structure`, "");
    else patch(changeBusinessStructure(values, next, requirements));
  }

  // An undefined or unoffered code finds no requirements and ends here, as does picking the
  // country that is already set.
  async function chooseCountry(code?: string) {
    const next = offered.find(({ countryCode }) => countryCode === code);
    if (!next || code === business.business_address.country_code) return;
    // People count as entered work once one of them has a first name. With no documents and a
    // single person whose first name is empty, the country changes without a question.
    const mustAsk = hasDocuments || peopleOf(values).some(({ first_name }) => first_name);
    if (!mustAsk || (await mayReplace(t("errors.countryChangeTitle"), t("errors.countryChangeMessage"))))
      patch(changeBusinessCountry(values, next));
  }

  // Changing the identifier type empties the number, as a number of the former type would
  // otherwise stay under the new one. The time zone is asked only if a start date is set and there
  // is more than one zone to choose from. The phone field has the country as its key, so a change
  // of country mounts it anew with the new start country.
  return (
    <>
      <FieldRow>
        <Field<string> name={`${BUSINESS}.business_address.country_code`} label={t("fields.businessCountry")} required>
          {({ id, value }) => (
            <Select
              id={id}
              options={countries}
              value={countries.find((each) => each.value === value) ?? null}
              onChange={(option) => void chooseCountry(option?.value)}
            />
          )}
        </Field>
        <Field name={`${BUSINESS}.business_structure`} label={t("review.structure")} required>
          {({ id }) => (
            <Select
              id={id}
              options={structures}
              value={structures.find(({ value }) => value === (isOtherChosen ? OTHER_STRUCTURE : structure)) ?? null}
              onChange={(option) => void chooseStructure(option?.value)}
            />
          )}
        </Field>
      </FieldRow>
      {isOtherChosen && <Callout iconName="warning">{t("notAvailableForBusinessType.title")}</Callout>}
      <FieldRow>
        <TextField name={`${BUSINESS}.business_name`} label={t("review.legalName")} required />
        <TextField name={`${BUSINESS}.business_name_trading`} label={t("fields.tradingName")} />
        {identifierTypes.length > 1 && (
          <SelectField
            name={`${BUSINESS}.business_identifiers.0.type`}
            label={t("fields.identifierType")}
            options={identifierTypes.map((type) => ({ value: type, label: identifierLabel(type) }))}
            onChange={() => set(`${BUSINESS}.business_identifiers.0.number`, "")}
          />
        )}
        <HeldNumberField
          name={`${BUSINESS}.business_identifiers.0.number`}
          label={identifierLabel(identifier?.type)}
          required={structure !== "SOLE_PROPRIETOR"}
        />
        <DateField name={`${BUSINESS}.business_start_date`} label={t("fields.startDate")} />
        {zones.length > 1 && business.business_start_date && (
          <SelectField
            name={`${BUSINESS}.business_start_date_time_zone`}
            label={t("fields.timeZone")}
            options={zones.map((zone) => ({ value: zone, label: zone.replaceAll("_", " ") }))}
            isSearchable
            required
          />
        )}
      </FieldRow>
      <FieldGroup title={t("sections.businessAddress")}>
        <AddressFields at={`${BUSINESS}.business_address`} required />
      </FieldGroup>
      <FieldGroup
        title={t("sections.registrationAddress")}
        hint={t(isRegistered ? "sections.registrationAddressHint" : "sections.registrationAddressOptional")}
      >
        <AddressFields at={`${BUSINESS}.registration_address`} required={isRegistered} />
      </FieldGroup>
      <FieldGroup title={t("review.contact")} hint={t("primaryContact.description")}>
        <FieldRow>
          <TextField name="primary_contact.email" type="email" label={t("primaryContact.email")} required />
          <PhoneField
            key={requirements.countryCode}
            name="primary_contact.mobile"
            startCountry={requirements.countryCode}
            label={t("fields.mobile")}
            required={needsMobile(requirements)}
          />
        </FieldRow>
      </FieldGroup>
      {dialog}
    </>
  );
}
