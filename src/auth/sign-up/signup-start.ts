import type { TFunction } from "i18next";
import { isValidEmail } from "@/kit/email-address";
import { emailProblem } from "../form/rules";
import { takeFromFragment, type PageAddress } from "../handoff/fragment";

export interface SignupStart {
  email: string;
  best_describe: string;
}

export const VISITOR_KINDS = ["1", "2", "3"] as const;
/** Somebody who is after tickets needs no account here. */
export const TICKET_BUYER = "3";

const LONGEST_EMAIL = 255;

export function validateSignupStart({ email, best_describe }: SignupStart, t: TFunction) {
  const required = t("newSignup.validation.required");
  return {
    best_describe: best_describe ? undefined : required,
    email:
      best_describe === TICKET_BUYER
        ? undefined
        : emailProblem(email, required, t("newSignup.validation.invalidEmail")),
  };
}

/** The address that a landing page passed in the fragment, where no server sees it. */
export function takeFragmentEmail(address?: PageAddress): string {
  const email = takeFromFragment("email", address)?.trim() ?? "";
  return email.length <= LONGEST_EMAIL && isValidEmail(email) ? email : "";
}
