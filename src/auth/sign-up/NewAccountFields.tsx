/*
 * Draws the name, password and country fields for the form around it and holds no values itself.
 * The field names have to match the keys of that form's values. The isSignUp flag changes only the
 * hint inside the password box.
 */
import { useTranslation } from "react-i18next";
import { COUNTRIES, countryName } from "@/kernel/places/countries";
import { TextField } from "@/kit/form/TextField";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { PasswordField } from "../fields";

/** What a new account is asked, at sign-up and with an invitation alike. */
export function NewAccountFields({ isSignUp = false }: { isSignUp?: boolean }) {
  const { t, i18n } = useTranslation("auth");
  // The stored value is the country's common name, whatever the language on screen; only the label
  // is translated. The sign-up form looks the country up by this name, and the sign-up page turns
  // it into a code before sending.
  const countries = COUNTRIES.map((country) => ({
    value: country.name.common,
    label: countryName(country, i18n.language),
  }));
  return (
    <>
      <FieldRow>
        <TextField required isFirst name="firstName" label={t("firstName")} autoComplete="given-name" />
        <TextField required name="lastName" label={t("lastName")} autoComplete="family-name" />
      </FieldRow>
      <FieldRow>
        <PasswordField
          name="password"
          label={t("passwordLabel")}
          placeholder={t(`${isSignUp ? "createAccountPage" : "confirmInvitationPage"}.passwordHint`)}
          autoComplete="new-password"
        />
        <PasswordField name="confirmPassword" label={t("confirmPassword")} autoComplete="new-password" />
      </FieldRow>
      <SelectField
        required
        isSearchable
        name="country"
        label={t("createAccountPage.countryLabel")}
        options={countries}
      />
    </>
  );
}
