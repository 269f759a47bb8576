/*
 * Works out from a financial profile response how far a brand has come with the bank and which
 * rules its application must meet. `ofBank` picks the entry that belongs to `PROVIDER`, and the
 * status, the submission switch and the requirements all build on it. `existingAccountMode` joins
 * those facts with what the caller knows of an earlier account and decides if the brand may
 * submit. The functions hold no state, so the same input gives the same answer.
 */
import { failureCode, failureDetails, failureStatus } from "@/kernel/api/failures";
import { isObject } from "@/kernel/api/loose-values";
import { list, parse } from "@/kernel/api/record";
import { wordOf } from "@/kit/values/word-of";
import { BUILT_IN_REQUIREMENTS, businessOf, ProfileRequirements } from "./profile";
import type { Application, FinancialProfileResponse } from "./profile";

export const PROVIDER = "airwallex";

/**
 * The words shift by one: a submission that is `queued` or `syncing` shows as "submitted", and one
 * that is `submitted` shows as "checking". A failed validation leads back to "draft".
 */
const STATUS_OF_SUBMISSION: Record<string, string | undefined> = {
  queued: "submitted",
  syncing: "submitted",
  submitted: "checking",
  action_required: "needs_you",
  active: "active",
  suspended: "paused",
  validation_failed: "draft",
};
/**
 * The words of the table above are spread in, so only statuses that no submission state leads to
 * are listed by hand.
 */
const KNOWN_STATUSES = new Set([
  ...Object.values(STATUS_OF_SUBMISSION),
  "not_available",
  "not_started",
  "ready",
  "waiting_for_consent_setup",
]);

/** The banking account's words for what the profile calls otherwise. */
const STATUS_OF_ACCOUNT: Record<string, string | undefined> = { action_required: "needs_you", suspended: "paused" };

/**
 * The sent name is lowercased before the comparison, so `PROVIDER` must itself stay in lower case.
 * The first match wins.
 */
const ofBank = <Of extends { provider: string }>(each: Of[] | undefined) =>
  each?.find(({ provider }) => provider.toLowerCase() === PROVIDER);

export const submissionOf = (response: FinancialProfileResponse | undefined) => ofBank(response?.providerSubmissions);

export const isProviderEnabled = (response: FinancialProfileResponse | undefined): boolean =>
  !!ofBank(response?.providerCapabilities)?.submissionEnabled;

/**
 * The first source with an answer decides: the account's status, the submission, an account that
 * exists already, then the application. So a known submission state still shows when
 * `financialProfileEnabled` is false.
 */
export function financialProfileStatus(
  response: FinancialProfileResponse | undefined,
  { hasExistingAccount = false } = {},
): string {
  if (!response) return "not_available";
  const { vaultStatus, application } = response;
  if (vaultStatus) {
    const word = wordOf(vaultStatus);
    // "suspended" becomes "paused" here, a known word passes unchanged, and a word outside
    // `KNOWN_STATUSES` falls back to "checking".
    const status = STATUS_OF_ACCOUNT[word] ?? word;
    return KNOWN_STATUSES.has(status) ? status : "checking";
  }
  // Without a submission, or with a state that the table lacks, nothing is found and the lines
  // below decide.
  const submitted = STATUS_OF_SUBMISSION[submissionOf(response)?.state ?? ""];
  if (submitted) return submitted;
  if (hasExistingAccount) return "active";
  if (!response.financialProfileEnabled) return "not_available";
  if (!application) return "not_started";
  return application.state === "ready" && !isProviderEnabled(response)
    ? "waiting_for_consent_setup"
    : application.state;
}

export const isBeingChecked = (status: string): boolean => status === "submitted" || status === "checking";

/** It has been sent, and the account isn't open for use. */
export const isWithBank = (status: string): boolean =>
  isBeingChecked(status) || status === "needs_you" || status === "paused";

interface AccountFacts {
  hasExistingProviderAccount: boolean;
  profileResponseHasExistingProviderAccount?: boolean;
  existingProviderAccountStateKnown?: boolean;
  providerEnabled: boolean;
  providerSubmission: ReturnType<typeof submissionOf>;
}

/** A brand whose account was opened another way may keep a profile, but must not open a second account with it. */
export function existingAccountMode(facts: AccountFacts) {
  // The default applies only when the fact is left out; an explicit `false` holds submission back
  // until the state is known.
  const { providerSubmission: submission, providerEnabled, existingProviderAccountStateKnown = true } = facts;
  const hasAccount = facts.hasExistingProviderAccount || !!facts.profileResponseHasExistingProviderAccount;
  const existingAccountImportRequired =
    submission?.accountOrigin === "external" || submission?.error.code === "existing_account_import_required";
  // An account that came from this platform's own submission doesn't count as another one. With an
  // account and no submission, the origin is undefined, which differs from "platform", so the
  // brand keeps a profile only.
  const isProfileOnly = existingAccountImportRequired || (hasAccount && submission?.accountOrigin !== "platform");
  return {
    existingAccountImportRequired,
    profileOnlyForExistingAccount: isProfileOnly,
    providerSubmissionEnabled: providerEnabled && existingProviderAccountStateKnown && !isProfileOnly,
  };
}

/** They are known by the roles that they ask for. */
function rulesIn(sent: unknown): unknown[] {
  if (!isObject(sent)) return [];
  // The search stops at a record that names its roles and otherwise goes down into each value, so
  // rules are found at any depth.
  return "required_person_roles" in sent ? [sent] : Object.values(sent).flatMap(rulesIn);
}

/** The bank's rules, one set for each country that it serves. */
export function offeredRequirements(response: FinancialProfileResponse): ProfileRequirements[] {
  // The bank's own entry is searched first. The whole response comes second, as it can also hold
  // the entries of other providers.
  const found = [ofBank(response.providerCapabilities), response].map((part) =>
    parse(list(ProfileRequirements), rulesIn(part)),
  );
  // An empty list is truthy, hence the test of `length`. The built-in rules apply when neither
  // place has any.
  return found.find((rules) => rules.length) ?? [BUILT_IN_REQUIREMENTS];
}

/**
 * Undefined means that the business address lies in a country without rules; `stepProblems` then
 * reports the later steps as blocked by the business step.
 */
export const requirementsFor = (profile: Application, offered: ProfileRequirements[]) =>
  offered.find(({ countryCode }) => countryCode === businessOf(profile).business_address.country_code);

/** The key under `financialProfile.validation` for a refusal that the server words in English only. */
export function mapProfileValidationMessage(failure: unknown): string | undefined {
  if (failureStatus(failure) !== 400 || failureCode(failure) !== "FINANCIAL_PROFILE_INVALID") return undefined;
  // A missing error turns into the text "undefined", which matches none of the sentences. They are
  // compared word for word, so a change of wording on the server ends in undefined too.
  const said = String(failureDetails(failure).error);
  if (said === "Choose a time zone in the business country.") return "businessTimeZone";
  if (said === "A business start date cannot be in the future.") return "businessStartDate";
  return /^The (?:registration|business) address must be in [A-Z]{2}\.$/.test(said) ? "registrationCountry" : undefined;
}
