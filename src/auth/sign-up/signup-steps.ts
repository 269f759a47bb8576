/*
 * Builds the list of steps that the strip above the sign-up pages shows, in the order in which
 * they are taken. The team step's variant is made from the ordinary list.
 */
import type { TFunction } from "i18next";
import type { AuthStep } from "../page/AuthStepStrip";

export function buildSignupSteps(t: TFunction, isActivationOn = false, isAccountOnly = false): AuthStep[] {
  const account = {
    value: "create-your-account",
    label: t("createBrand.stepCreateAccount"),
    mobileLabel: t("createBrand.stepCreateAccountMobile"),
  };
  const activation = { value: "activation", label: t("createBrand.stepActivation") };
  const brand = [
    { value: "create-your-brand", label: t("createBrand.stepCreateBrand"), mobileLabel: t("inviteTeam.steps.brand") },
    { value: "payout-mode", label: t("createBrand.stepPayoutMode") },
  ];
  // By default this gives account, brand, payout; activation goes in second when it is on, and
  // `isAccountOnly` drops the last two.
  return [account, ...(isActivationOn ? [activation] : []), ...(isAccountOnly ? [] : brand)];
}

/** The strip of the team step, which stands between the brand and its payout details. */
export function buildTeamSteps(t: TFunction): AuthStep[] {
  const team = { value: "invite-team", label: t("inviteTeam.steps.teamFull"), mobileLabel: t("inviteTeam.steps.team") };
  // Index 2 fits because activation is off here: account, brand, then team, then payout.
  // `toSpliced` returns a new array.
  return buildSignupSteps(t).toSpliced(2, 0, team);
}
