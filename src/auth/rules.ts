import { isValidEmail } from "@/kit/values/email-address";

export const MIN_PASSWORD_LENGTH = 6;
/** Who signs up by themselves chooses a password as the account page takes it. */
export const MIN_SIGN_UP_PASSWORD_LENGTH = 8;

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
export function newPasswordProblems(
  password: string,
  repeated: string,
  texts: PasswordTexts,
  least = MIN_PASSWORD_LENGTH,
) {
  const isShort = password.length < least;
  return {
    password: password ? (isShort ? texts.tooShort : undefined) : texts.required,
    repeated: repeated ? (repeated === password ? undefined : texts.mismatch) : texts.required,
  };
}
