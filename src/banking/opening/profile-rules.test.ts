/*
 * Checks the profile's rules as plain functions, without a screen. Most cases start from one
 * complete US company, and `profileWith` applies a row's changes by path and then parses the
 * result, so a row shows only what differs from a valid profile. `keysOf` reduces the problems to
 * their distinct message keys, which leaves the paths out of the comparison. The requirements are
 * those of the local API, so a change to its rules can alter the expected lists here.
 */
import { setIn } from "formik";
import { describe, expect, it } from "vitest";
import { parse } from "@/kernel/api/record";
import { REQUIREMENTS } from "../../../local-api/banking/opening/requirements.ts";
import { photoIdentificationProblems, requiredBusinessDocumentTags, type Problems } from "./document-rules";
import { BUSINESS as B, businessOf, FinancialProfileApplication, FinancialProfileResponse } from "./profile";
import { Identification, NO_LARGE_OWNER, PEOPLE, peopleOf, ProfileRequirements, type Application } from "./profile";
import { changeBusinessStructure } from "./profile-edits";
import { existingAccountMode, financialProfileStatus, isProviderEnabled, offeredRequirements } from "./profile-status";
import { latestBusinessToday } from "./profile-values";
import { stepProblems, type ProfileStep } from "./step-rules";

/**
 * Taken by position: the local API's list must start with GB, followed by US.
 */
const [GB, US] = REQUIREMENTS.map((each) => parse(ProfileRequirements, each));
const address = { address_line1: "1 Quay", suburb: "Austin", state: "TX", postcode: "78701", country_code: "US" };
/**
 * The roles include a controlling person and an owner, because the people step reports a problem
 * when either is lacking.
 */
const person = (ownership_percentage: string) => ({
  first_name: "Mara",
  last_name: "Quinn",
  date_of_birth: "1985-04-02",
  nationality: "US",
  email: "mara@example.com",
  phone_number: "+15125550100",
  job_title: "Director",
  ownership_percentage,
  residential_address: address,
  roles: ["AUTHORISED_PERSON", "CONTROLLING_PERSON", "BENEFICIAL_OWNER"],
});
/**
 * Has to pass the business and people steps without a problem, as their `{}` rows check. Otherwise
 * its own faults would turn up in the other rows.
 */
const COMPLETE = {
  primary_contact: { email: "mara@example.com", mobile: "+15125550100" },
  account_details: {
    business_details: {
      business_name: "Riverside",
      business_structure: "COMPANY",
      business_identifiers: [{ country_code: "US", type: "EIN", number: "12-3456789" }],
      business_address: address,
    },
    business_person_details: [person("100")],
  },
};
/**
 * `setIn` returns a changed copy, so `COMPLETE` stays the same from row to row. Changes are
 * applied in the order in which they are written.
 */
const profileWith = (changes: Record<string, unknown>): Application =>
  parse(
    FinancialProfileApplication,
    Object.entries(changes).reduce((all, [path, value]) => setIn(all, path, value), COMPLETE),
  );
/**
 * Keeps the order in which the problems were found, and `toEqual` compares that order too.
 */
const keysOf = (problems: Problems) => [...new Set(Object.values(problems).filter(Boolean))];
const [NUMBER, STRUCTURE] = [`${B}.business_identifiers.0.number`, `${B}.business_structure`];

// In the business rows `1234-56789` has nine digits but its hyphen in the wrong place, while a
// masked number passes as one already held. 2020 was a leap year, so 29 February only lacks its
// time zone, whereas 30 February is also wrong as a date.
describe("a step's problems", () => {
  // In the people rows 35.7, 32.1 and 32.2 make exactly 100 in decimals, which floating-point
  // addition needn't give, so the sum has to tolerate that. Two shares of 60 exceed the whole, and
  // a sole owner with 20 is out of range. Stating that there is no large owner contradicts the
  // owner who is listed.
  it.each<[ProfileStep, Record<string, unknown>, string[]]>([
    ["business", {}, []],
    ["business", { [NUMBER]: "123456789" }, []],
    ["business", { [NUMBER]: "•••••6789" }, []],
    ["business", { [NUMBER]: "1234-56789" }, ["invalidValue"]],
    ["business", { [NUMBER]: "" }, ["requiredValue"]],
    ["business", { [NUMBER]: "", [STRUCTURE]: "SOLE_PROPRIETOR" }, []],
    ["business", { [`${B}.business_address.state`]: "Texas" }, ["invalidValue"]],
    ["business", { [`${B}.registration_address.country_code`]: "GB" }, ["registrationCountry"]],
    ["business", { [`${B}.business_start_date`]: "2020-02-30" }, ["businessStartDate", "businessTimeZone"]],
    ["business", { [`${B}.business_start_date`]: "2020-02-29" }, ["businessTimeZone"]],
    ["people", {}, []],
    ["people", { [PEOPLE]: ["35.7", "32.1", "32.2"].map(person) }, []],
    ["people", { [PEOPLE]: ["60", "60"].map(person) }, ["ownershipSum"]],
    ["people", { [PEOPLE]: [person("20")] }, ["ownershipRange"]],
    ["people", { [`${B}.ownership_attestation`]: NO_LARGE_OWNER }, ["ownersAttested"]],
    ["people", { [`${PEOPLE}.0.roles`]: ["AUTHORISED_PERSON"] }, ["controllingPerson", "ownerOrAttestation"]],
  ])("%s with %j: %j", (step, changes, expected) =>
    expect(keysOf(stepProblems(step, profileWith(changes), true, US))).toEqual(expected),
  );
});

it("takes today from the country's latest zone, unless one is chosen", () => {
  // At 05:30 UTC it is 00:30 on 2 March in New York but still 21:30 on 1 March in Los Angeles. The
  // two expectations therefore differ by a day.
  const now = new Date("2027-03-02T05:30:00Z");
  expect(latestBusinessToday(profileWith({}), US, now)).toBe("2027-03-02");
  const inLosAngeles = profileWith({ [`${B}.business_start_date_time_zone`]: "America/Los_Angeles" });
  expect(latestBusinessToday(inLosAngeles, US, now)).toBe("2027-03-01");
});

// The first row passes with neither number nor expiry, but a number alone makes the expiry
// required. The years 2001, 2990 and 2991 are far enough away for the rows to hold whatever the
// day of the run.
it.each([
  [{}, []],
  [{ number: "P1" }, ["requiredValue"]],
  [{ number: "P1", expire_at: "2001-01-01" }, ["expired"]],
  [{ number: "P1", expire_at: "2990-01-01", effective_at: "2991-01-01" }, ["pastDate"]],
  [{ front_document_id: "" }, ["documentNeeded"]],
])("a passport with %j: %j", (values, expected) => {
  // The row's values come last, so that one of them can blank the front scan. No row has a back
  // scan, which a passport doesn't need.
  const passport = { front_document_id: "1", ...values };
  const id = parse(Identification, { identification_type: "PASSPORT", issuing_country_code: "GB", passport });
  // Called without requirements, so the built-in ones apply.
  expect(keysOf(photoIdentificationProblems(id))).toEqual(expected);
});

/**
 * `ANNUAL_REPORT` is one of several documents of which one will do, so holding it removes the
 * alternatives from the list.
 */
const withReport = { [`${B}.attachments.business_documents`]: [{ document_id: "1", local_tag: "ANNUAL_REPORT" }] };

// Texas asks a company for nothing, while New York does. The held report is still listed there,
// because the function names what is required and not what is missing. The GB sole proprietor has
// no number and so needs no documents. The US one has a number and trades as “R”, which adds the
// certificate of the assumed name.
it.each([
  [US, {}, []],
  [US, { [`${B}.business_address.state`]: "NY", ...withReport }, ["CERTIFICATE_OF_INCORPORATION", "ANNUAL_REPORT"]],
  [GB, {}, ["CERTIFICATE_OF_INCORPORATION", "ARTICLES_OF_ASSOCIATION", "ANNUAL_REPORT"]],
  [GB, { [STRUCTURE]: "SOLE_PROPRIETOR", [NUMBER]: "" }, []],
  [
    US,
    { [STRUCTURE]: "SOLE_PROPRIETOR", [`${B}.business_name_trading`]: "R" },
    ["ASSUMED_NAME_CERTIFICATE", "BUSINESS_LICENCE"],
  ],
])("required business documents, case %#", (requirements, changes, expected) =>
  expect(requiredBusinessDocumentTags(profileWith(changes), requirements)).toEqual(expected),
);

it("drops the documents, the number and the roles that another structure doesn't have", () => {
  // The US company has an `EIN`, which the GB rules don't give a partnership, so the identifier
  // has to come back as a blank `BRN`.
  const changed = changeBusinessStructure(
    profileWith({ ...withReport, [`${PEOPLE}.0.roles`]: ["DIRECTOR"] }),
    "PARTNERSHIP",
    GB!,
  );
  expect(businessOf(changed)).toMatchObject({
    attachments: { business_documents: [] },
    business_identifiers: [{ type: "BRN", number: "" }],
  });
  // `DIRECTOR` isn't allowed in a partnership here, and a person may not end up without a role, so
  // the first allowed one is given.
  expect(peopleOf(changed)[0]?.roles).toEqual(["AUTHORISED_PERSON"]);
});

const submitted = (state: string) => ({ provider_submissions: [{ provider: "airwallex", state }] });
const ready = { application: { state: "ready" } };

// Several rows set two sources against each other. A failed validation turns a ready application
// back into a draft, and a vault status of `ON_HOLD` outweighs a submission that is already
// active. Statuses are accepted in capitals and in small letters.
it.each([
  [{}, "not_started"],
  [{ financial_profile_enabled: false }, "not_available"],
  [ready, "waiting_for_consent_setup"],
  [{ ...ready, provider_capabilities: { airwallex: { submission_enabled: true } } }, "ready"],
  [{ ...ready, ...submitted("validation_failed") }, "draft"],
  [{ ...submitted("active"), vault_status: "ON_HOLD" }, "checking"],
  [{ vault_status: "ACTION_REQUIRED" }, "needs_you"],
  [{ vault_status: "submitted" }, "submitted"],
  [{ vault_status: "ACTIVE" }, "active"],
  [{ vault_status: "SUSPENDED" }, "paused"],
  [{ vault_status: "waiting_for_consent_setup" }, "waiting_for_consent_setup"],
])("the status of %j is %s", (sent, status) =>
  expect(financialProfileStatus(parse(FinancialProfileResponse, sent))).toBe(status),
);

/**
 * The roles are left empty, as these cases compare nothing but the country codes.
 */
const rules = (...codes: string[]) => codes.map((country_code) => ({ country_code, required_person_roles: {} }));
const enabled = { submission_enabled: true };

// The capabilities may come as an object keyed by provider or as a list, and the country rules
// under several names and depths. Another provider's capability doesn't enable this one, and its
// `FR` rules are passed over. With no rules at all, the offer falls back to the US.
it.each<[object, boolean, string[]]>([
  [{ provider_capabilities: { airwallex: { ...enabled, requirements: rules("GB", "US") } } }, true, ["GB", "US"]],
  [{ provider_capabilities: [{ provider: "airwallex", ...enabled }], countries: rules("GB") }, true, ["GB"]],
  [{ provider_capabilities: [{ provider: "other", ...enabled }], rules: { by: rules("GB") } }, false, ["GB"]],
  [
    { provider_capabilities: { other: { requirements: rules("FR") }, airwallex: { rules: rules("GB") } } },
    false,
    ["GB"],
  ],
  [{}, false, ["US"]],
])("with %j, the bank takes profiles: %s, from %j", (sent, isEnabled, countries) => {
  const response = parse(FinancialProfileResponse, sent);
  expect(isProviderEnabled(response)).toBe(isEnabled);
  expect(offeredRequirements(response).map(({ countryCode }) => countryCode)).toEqual(countries);
});

// The existing account and the enabled provider are the same in all rows, so the origin alone
// decides.
it.each([
  ["platform", true],
  ["external", false],
  [undefined, false],
])("with an account of origin %s, sending is allowed: %s", (accountOrigin, expected) => {
  // Without an origin the whole submission is absent, which must count as not allowed.
  const providerSubmission = accountOrigin
    ? { provider: "", state: "", accountOrigin, error: { code: "" } }
    : undefined;
  const mode = existingAccountMode({ hasExistingProviderAccount: true, providerEnabled: true, providerSubmission });
  expect(mode.providerSubmissionEnabled).toBe(expected);
});
