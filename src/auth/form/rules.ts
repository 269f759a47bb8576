/*
 * Checks form input and returns the caller's texts, with undefined for a value that passes.
 */
import { isValidEmail } from "@/kit/values/email-address";

export const MIN_PASSWORD_LENGTH = 6;

/**
 * Spaces around the address are ignored for the check only; the caller still holds the untrimmed
 * text.
 */
export function emailProblem(email: string, required: string, invalid: string): string | undefined {
  if (!email.trim()) return required;
  return isValidEmail(email.trim()) ? undefined : invalid;
}

interface PasswordTexts {
  required: string;
  tooShort: string;
  mismatch: string;
}

/** What is wrong with a new password, and with its repetition. */
export function newPasswordProblems(password: string, repeated: string, texts: PasswordTexts) {
  // An empty password is also short, but it is reported as missing. "abcde" is too short, and
  // "abcdef" passes.
  const isShort = password.length < MIN_PASSWORD_LENGTH;
  return {
    password: password ? (isShort ? texts.tooShort : undefined) : texts.required,
    repeated: repeated ? (repeated === password ? undefined : texts.mismatch) : texts.required,
  };
}
