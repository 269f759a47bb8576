/*
 * Draws the fields of one address in a form, all held under a common path, with the state as a
 * list for the US and as free text elsewhere.
 */
import { useTranslation } from "react-i18next";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useField } from "@/kit/form/useForm";
import { US_STATES } from "./profile-values";

export const STATE_OPTIONS = Object.entries(US_STATES).map(([value, name]) => ({ value, label: `${name} (${value})` }));

interface Props {
  /**
   * The path of the address in the form's values: "home" gives `home.address_line1`,
   * `home.postcode` and so on.
   */
  at: string;
  /** "street" asks only for the street, the city and the country. */
  required?: boolean | "street";
  /**
   * Without it the country isn't asked for here, but the form's `country_code` at this path still
   * decides how the state is entered.
   */
  withCountry?: boolean;
}

export function AddressFields({ at, required = false, withCountry = false }: Props) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile.fields" });
  const countries = useCountryOptions();
  const country = useField<string>(`${at}.country_code`).value;
  // Shared by both forms of the state field, which therefore write to the same path. "street" is
  // truthy but not `true`, so it leaves the state and the postcode optional.
  const state = { name: `${at}.state`, required: required === true };
  return (
    <FieldRow>
      <TextField name={`${at}.address_line1`} label={t("street")} required={!!required} />
      <TextField name={`${at}.suburb`} label={t("city")} required={!!required} />
      {withCountry && (
        <SelectField name={`${at}.country_code`} label={t("country")} options={countries} isSearchable required />
      )}
      {country === "US" ? (
        <SelectField {...state} label={t("state")} options={STATE_OPTIONS} isSearchable isClearable={!state.required} />
      ) : (
        <TextField {...state} label={t("region")} />
      )}
      <TextField name={`${at}.postcode`} label={t("postcode")} required={required === true} />
    </FieldRow>
  );
}
