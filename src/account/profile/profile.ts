/*
 * Holds the rules of the profile form apart from its drawing: the start values, the check of each
 * field, the attributes to send and the save itself. An empty password means no change from start
 * to end. Names and addresses are trimmed, whereas passwords are compared and sent exactly as
 * typed.
 */
import { emailProblem } from "@/auth/rules";
import { deleteGoogleLink } from "@/auth/oauth";
import { apiClient } from "@/kernel/api/api-client";
import { refreshUser } from "@/kernel/session/session-actions";
import type { SessionUser } from "@/kernel/session/session-user";
import type { AppDispatch } from "@/kernel/store/store";

export interface ProfileValues {
  email: string;
  confirmEmail: string;
  firstName: string;
  lastName: string;
  password: string;
  confirmPassword: string;
  /** Asks to remove the linked Google sign-in. */
  disconnect: boolean;
}

const MIN_PASSWORD_LENGTH = 8;

export const profileValuesOf = (user: Pick<SessionUser, "email" | "firstName" | "lastName">): ProfileValues => ({
  email: user.email,
  confirmEmail: "",
  firstName: user.firstName,
  lastName: user.lastName,
  password: "",
  confirmPassword: "",
  disconnect: false,
});

/** Only a new address has to be typed twice. */
export const changesEmail = ({ email }: ProfileValues, savedEmail: string): boolean => email.trim() !== savedEmail;

/** What is wrong with each field; `say` words a problem by its name. */
export function profileProblems(values: ProfileValues, savedEmail: string, say: (problem: string) => string) {
  const { email, confirmEmail, firstName, lastName, password, confirmPassword } = values;
  const when = (isWrong: boolean, problem: string) => (isWrong ? say(problem) : undefined);
  // An undefined entry means that the field is fine. A password of 7 characters is too short, 8
  // will do, and an empty one passes. A repeat that differs is wrong even when the password itself
  // is empty.
  return {
    firstName: when(!firstName.trim(), "required"),
    lastName: when(!lastName.trim(), "required"),
    email: emailProblem(email, say("required"), say("invalidEmail")),
    confirmEmail: when(changesEmail(values, savedEmail) && confirmEmail.trim() !== email.trim(), "confirmEmail"),
    password: when(!!password && password.length < MIN_PASSWORD_LENGTH, "passwordMinLength"),
    confirmPassword: when(confirmPassword !== password, "confirmPassword"),
  };
}

export function profileAttributes({
  email,
  firstName,
  lastName,
  password,
  confirmPassword,
  disconnect,
}: ProfileValues) {
  // The request carries disconnect too, and UPDATE reads it again to decide about the link.
  const profile = { email: email.trim(), firstName: firstName.trim(), lastName: lastName.trim(), disconnect };
  // Without a new password both keys are left out, so no empty password is sent.
  return password ? { ...profile, password, confirmPassword } : profile;
}

export const UPDATE =
  ({ attributes }: { attributes: ReturnType<typeof profileAttributes> }) =>
  async (dispatch: AppDispatch): Promise<void> => {
    // A failure here ends the save before the link is touched.
    await apiClient.patch("/user", { data: { attributes } });
    // The profile is saved by now, whatever becomes of the link.
    const unlinked = attributes.disconnect ? deleteGoogleLink() : Promise.resolve();
    // The user is refreshed even when removing the link fails, and that failure still reaches the
    // caller afterwards.
    await unlinked.finally(() => dispatch(refreshUser()));
  };
