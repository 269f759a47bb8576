/*
 * Turns typed or pasted text into invitation rows and checks those rows before they are sent.
 * Adding and checking are separate: a new row has no role, so it fails the check until one is
 * picked.
 */
import type { TFunction } from "i18next";
import { addressWords, isValidEmail } from "@/kit/values/email-address";
import { emailProblem } from "../rules";
import type { TeamInvitationRow } from "./signup";

export const invitedRoles = {
  owner: "inviteTeam.roleOwner",
  admin: "inviteTeam.roleAdmin",
  promoter: "inviteTeam.rolePromoter",
};

/** The rows with one more for each new address of a typed or pasted text, and the words that were no addresses. */
export function addInvitations(rows: TeamInvitationRow[], text: string): { rows: TeamInvitationRow[]; rest: string } {
  const words = addressWords(text);
  const added = [...rows];
  // Comparing against `added` rather than `rows` also catches repeats within the pasted text. Case
  // is ignored, and the spelling that came first stays.
  for (const email of words.filter(isValidEmail))
    if (!added.some((row) => row.email.toLowerCase() === email.toLowerCase())) added.push({ email, role: "" });
  return { rows: added, rest: words.filter((word) => !isValidEmail(word)).join(" ") };
}

/**
 * Gives one text when there are no rows, an array with an entry for each row in the same order
 * when some field is wrong, and undefined when all is well.
 */
export function validateInvitations(rows: TeamInvitationRow[], t: TFunction) {
  const required = t("inviteTeam.validation.required");
  if (!rows.length) return required;
  const errors = rows.map(({ email, role }) => ({
    email: emailProblem(email, required, t("inviteTeam.validation.invalid")),
    role: role ? undefined : required,
  }));
  return errors.some(({ email, role }) => email ?? role) ? errors : undefined;
}
