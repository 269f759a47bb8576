/*
 * Finds accounts by address, vets the fields of a new one and adds it to the world's users.
 * createAccount runs checkNewAccount, which itself begins with checkNewAddress, so an address can
 * also be tested alone by the same rule. Each check hands refuseFields a message per field, or
 * false where there is no objection.
 */
import { isValidEmail } from "../../src/kit/values/email-address.ts";
import { refuseFields } from "../answers.ts";
import { toApiTime } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { newToken } from "./one-time.ts";

export const sameAddress = (one: string, other: string): boolean =>
  one.trim().toLowerCase() === other.trim().toLowerCase();

/**
 * Goes through all the users and takes the first whose address is the same apart from case and
 * outer spaces.
 */
export const findAccount = (world: World, email = ""): UserRow | undefined =>
  world.users.all((user) => sameAddress(user.email, email))[0];

/** "m•••@lanternhall.example" */
export const maskAddress = (email: string): string => email.replace(/^(.)[^@]*/, "$1•••");

export const isAddress = (text = ""): boolean => isValidEmail(text.trim());

/**
 * Gives false when the password will do, which is the form refuseFields is handed: five characters
 * bring the message, six pass.
 */
export const passwordProblem = (password = "") =>
  password.length < 6 && "Your password must have at least 6 characters";

export interface NewAccount {
  email?: string;
  firstName?: string;
  lastName?: string;
  password?: string;
  phone?: string;
}

export function checkNewAddress(world: World, email: string | undefined): void {
  // The form of the address is tested first, so the search for an account runs only on a valid
  // one.
  refuseFields({
    email: isAddress(email)
      ? !!findAccount(world, email) && "This address already has an account. Sign in instead."
      : "Please enter a valid email address",
  });
}

export function checkNewAccount(world: World, { email, firstName, lastName, password }: NewAccount): void {
  checkNewAddress(world, email);
  refuseFields({
    firstName: !firstName?.trim() && "Required",
    lastName: !lastName?.trim() && "Required",
    password: passwordProblem(password),
  });
}

export function createAccount(world: World, account: NewAccount): UserRow {
  // The check returns nothing, so only a thrown refusal keeps the row from being created.
  checkNewAccount(world, account);
  const { email = "", firstName = "", lastName = "", password = "", phone } = account;
  return world.users.create({
    email: email.trim(),
    firstName: firstName.trim(),
    lastName: lastName.trim(),
    password,
    phone,
    imageURL: null,
    createdAt: toApiTime(world.now()),
    verifyInfo: null,
    clientRoles: {},
    ksStaff: false,
    ksRole: null,
    isSuperAdmin: false,
    intelligenceFeatures: "all",
    flagEnablePasskeys: true,
  });
}

/** The account of somebody whom a provider vouches for; a new one has a password that nobody knows. */
export const providerAccount = (world: World, person: NewAccount): UserRow =>
  findAccount(world, person.email) ?? createAccount(world, { ...person, password: newToken() });
