/*
 * Defines the answers of the first sign-up page and their check. The kinds are strings because
 * they serve as radio values and as the endings of translation keys.
 */
import type { TFunction } from "i18next";
import { emailProblem } from "../rules";

export interface SignupStart {
  email: string;
  best_describe: string;
}

export const VISITOR_KINDS = ["1", "2", "3"] as const;
/** Somebody who is after tickets needs no account here. */
export const TICKET_BUYER = "3";

/**
 * With "3" chosen the email is not looked at, so even a malformed one passes; with no kind chosen
 * both fields are checked.
 */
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
