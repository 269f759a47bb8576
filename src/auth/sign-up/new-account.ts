/*
 * Holds the values of the form for a new account and the check that turns them into an error text
 * or `undefined` for each field. The `isSignUp` flag picks the minimum password length together
 * with the message that goes with it, so the two have to change as a pair.
 */
import type { TFunction } from "i18next";
import { findCountry } from "@/kernel/places/countries";
import { MIN_PASSWORD_LENGTH, MIN_SIGN_UP_PASSWORD_LENGTH, newPasswordProblems } from "../rules";

export interface NewAccount {
  firstName: string;
  lastName: string;
  password: string;
  confirmPassword: string;
  /** The country's common English name. */
  country: string;
}

/** An empty form, in the country that the browser's language suggests. */
export const emptyNewAccount = (): NewAccount => ({
  firstName: "",
  lastName: "",
  password: "",
  confirmPassword: "",
  country: findCountry(/-([A-Z]{2})\b/.exec(navigator.language)?.[1])?.name.common ?? "",
});

export function validateNewAccount(values: NewAccount, t: TFunction, isSignUp = false) {
  const required = t("confirmInvitation.validation.required");
  const { password, repeated } = newPasswordProblems(
    values.password,
    values.confirmPassword,
    {
      required,
      tooShort: t(`${isSignUp ? "createAccountPage" : "confirmInvitation"}.validation.passwordMinLength`),
      mismatch: t("confirmInvitation.validation.passwordsDoNotMatch"),
    },
    isSignUp ? MIN_SIGN_UP_PASSWORD_LENGTH : MIN_PASSWORD_LENGTH,
  );
  // A match from `findCountry` is not enough, as it is also asked by region code above: the value
  // must equal the common name. "GB" is therefore an invalid country, while an empty value is
  // reported as required.
  const isKnownCountry = findCountry(values.country)?.name.common === values.country;
  return {
    firstName: values.firstName.trim() ? undefined : required,
    lastName: values.lastName.trim() ? undefined : required,
    password,
    confirmPassword: repeated,
    country: isKnownCountry ? undefined : values.country ? t("confirmInvitation.validation.invalidCountry") : required,
  };
}
