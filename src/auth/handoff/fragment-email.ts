// The address that a landing page passes to the sign-up in the fragment, where no server sees it.
import { isValidEmail } from "@/kit/values/email-address";
import { takeFromFragment } from "./fragment";

const LONGEST_EMAIL = 255;

let passed = "";

export function captureFragmentEmail(): void {
  const email = location.pathname === "/registration" ? takeFromFragment("email")?.trim() : undefined;
  if (email !== undefined) passed = email.length <= LONGEST_EMAIL && isValidEmail(email) ? email : "";
}

export const readFragmentEmail = (): string => passed;
