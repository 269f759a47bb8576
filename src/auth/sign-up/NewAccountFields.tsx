import { useTranslation } from "react-i18next";
import { COUNTRIES, countryName } from "@/kernel/places/countries";
import { FieldPair, PasswordField, TextField } from "../form/fields";
import { SelectField } from "../form/SelectField";

/** What a new account is asked, at sign-up and with an invitation alike. */
export function NewAccountFields() {
  const { t, i18n } = useTranslation("auth");
  const countries = COUNTRIES.map((country) => ({
    value: country.name.common,
    label: countryName(country, i18n.language),
  }));
  return (
    <>
      <FieldPair>
        <TextField isFirst name="firstName" label={t("firstName")} autoComplete="given-name" />
        <TextField name="lastName" label={t("lastName")} autoComplete="family-name" />
      </FieldPair>
      <FieldPair>
        <PasswordField
          name="password"
          label={t("passwordLabel")}
          placeholder={t("createAccountPage.passwordHint")}
          autoComplete="new-password"
        />
        <PasswordField name="confirmPassword" label={t("confirmPassword")} autoComplete="new-password" />
      </FieldPair>
      <SelectField isSearchable name="country" label={t("createAccountPage.countryLabel")} options={countries} />
    </>
  );
}
