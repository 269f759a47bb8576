/*
 * Renders the form fields of one identification, either a US tax number or a photo document. Both
 * components work on the `Identification` at the path `at`, and choosing another type there
 * replaces the whole record, so that no detail of the former type is left in it. The field names
 * follow the record names of `photoRecordOf`, which the document checks use as well, so a problem
 * found there has the path of a field shown here.
 */
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";
import { STATE_OPTIONS } from "./AddressFields";
import { ProfileUploadField } from "./document-fields";
import { needsIssuingState, photoRecordOf } from "./document-rules";
import { HeldNumberField } from "./HeldNumberField";
import { Identification } from "./profile";
import type { DocumentSubject } from "./profile-service";
import { inWords } from "./profile-values";

export function TaxIdFields({ at }: { at: string }) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const { set } = useField<Identification>(at);
  // The new record has no number, so a change between SSN and ITIN asks for the number again. Type
  // and country are written along with the choice because the tax number's check demands all
  // three.
  const choose = (type: string) =>
    set(parse(Identification, { identification_type: "TAX_ID", issuing_country_code: "US", tax_id: { type } }));
  return (
    <FieldRow>
      <SelectField
        name={`${at}.tax_id.type`}
        label={t("fields.taxIdType")}
        options={["SSN", "ITIN"].map((type) => ({ value: type, label: t(`taxIdTypes.${type}`) }))}
        required
        onChange={choose}
      />
      <HeldNumberField name={`${at}.tax_id.number`} label={t("fields.taxIdNumber")} inputMode="numeric" required />
    </FieldRow>
  );
}

/**
 * The rest of the subject is passed on to the uploads. `tag` is left out, since it differs for
 * each side of the document.
 */
interface Props extends Omit<DocumentSubject, "tag"> {
  at: string;
  types: string[];
}

export function PhotoIdFields({ at, types, ...subject }: Props) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const countries = useCountryOptions();
  const { value, set } = useField<Identification>(at);
  // Only these two survive a change of type: the issuing country is copied into the new record,
  // while number, dates and scans are dropped. Choosing the same type again changes nothing.
  const { identification_type: type, issuing_country_code } = value;
  // Without a type this points at the personal ID record, but the fields that use it stay hidden
  // until the type is one of `types`.
  const photo = `${at}.${photoRecordOf(type)}`;
  // Agrees with the check, which asks for a back scan of everything but a passport.
  const sides = type === "PASSPORT" ? ["front"] : ["front", "back"];
  // The `key` on the inner block makes React mount its fields afresh for another type, so none
  // keeps local state from the former document. An upload's tag joins type and side, as in
  // `DRIVERS_LICENCE_BACK`.
  return (
    <>
      <FieldRow>
        <SelectField
          name={`${at}.identification_type`}
          label={t("fields.idType")}
          options={types.map((each) => ({ value: each, label: t(`idTypes.${each}`, { defaultValue: inWords(each) }) }))}
          required
          onChange={(next) =>
            next !== type && set(parse(Identification, { identification_type: next, issuing_country_code }))
          }
        />
        <SelectField
          name={`${at}.issuing_country_code`}
          label={t("fields.issuingCountry")}
          options={countries}
          isSearchable
          required
        />
      </FieldRow>
      {types.includes(type) && (
        <div key={type} className="tw:flex tw:flex-col tw:gap-4">
          <FieldRow>
            <HeldNumberField name={`${photo}.number`} label={t("fields.idNumber")} />
            {needsIssuingState(value) && (
              <SelectField
                name={`${photo}.issuing_state`}
                label={t("fields.issuingState")}
                options={STATE_OPTIONS}
                isSearchable
                required
              />
            )}
            <DateField name={`${photo}.effective_at`} label={t("fields.issuedOn")} />
            <DateField name={`${photo}.expire_at`} label={t("fields.expiresOn")} />
          </FieldRow>
          <FieldRow>
            {sides.map((side) => (
              <ProfileUploadField
                key={side}
                {...subject}
                name={`${photo}.${side}_document_id`}
                label={t(type === "PASSPORT" ? "fields.photoPage" : `fields.${side}`)}
                tag={`${type}_${side.toUpperCase()}`}
                required
              />
            ))}
          </FieldRow>
        </div>
      )}
    </>
  );
}
