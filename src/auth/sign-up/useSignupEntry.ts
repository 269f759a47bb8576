import { useEffect } from "react";
import { useLocation } from "react-router";
import { checkBrandReferral } from "../referrals/refferers";
import { forgetAccountProgress } from "./signup-progress";
import { startTagManager } from "./tracking";

/** What every page at which a sign-up begins does on arrival. Gives the referring brand's token, if there is one. */
export function useSignupEntry(): string | undefined {
  const referral = new URLSearchParams(useLocation().search).get("r") || undefined;
  useEffect(() => {
    forgetAccountProgress();
    startTagManager();
    if (referral) checkBrandReferral(referral).catch(() => {});
  }, [referral]);
  return referral;
}
