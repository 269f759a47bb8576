/*
 * Checks an application one wizard step at a time and answers the problems as a record from form
 * path to message key, in which `false` stands for a field that is fine. `stepProblems` is the way
 * in and picks the checks for the step. Most of them depend on the requirements of the business's
 * country, so the business step has to come first. `under` puts the `BUSINESS` or `PEOPLE` path
 * before the local field names, which lets the checks for an address serve several places.
 */
import { isValidEmail } from "@/kit/values/email-address";
import { documentProblems, hasNone, isUnregisteredSoleProprietor, under, unlessFilled } from "./document-rules";
import type { Problems } from "./document-rules";
import {
  BUSINESS,
  businessOf,
  INDUSTRY_SCHEME,
  NO_LARGE_OWNER,
  PEOPLE,
  peopleOf,
  PRODUCTS,
  STRUCTURES,
} from "./profile";
import type { Address, Application, ProfilePerson, ProfileRequirements } from "./profile";
import { isCalendarDay, isFilled, isOnFile, isPastDay, isSocialNumber, latestBusinessToday } from "./profile-values";
import { timeZonesOf, toHundredths, US_STATES } from "./profile-values";

/**
 * The names double as banner keys in `profileStepMessage`, so a renamed step needs its text
 * renamed too.
 */
export const PROFILE_STEPS = ["business", "activity", "people", "documents", "review"] as const;
export type ProfileStep = (typeof PROFILE_STEPS)[number];

/**
 * An empty value is reported as such before its length is looked at. The limit is inclusive: 255
 * characters pass and 256 give "invalidValue".
 */
const requiredUpTo = (value: string, length = 255) => unlessFilled(value) || (value.length > length && "invalidValue");
const emailProblem = (email: string) => requiredUpTo(email) || (!isValidEmail(email.trim()) && "invalidValue");

function isBusinessIdentifierValid(profile: Application, requirements?: ProfileRequirements): boolean {
  const { business_identifiers: identifiers, business_structure: structure } = businessOf(profile);
  // Only the first identifier is judged. Without one the country is undefined, and the next line
  // turns it down.
  const { country_code: country, type = "", number = "" } = identifiers[0] ?? {};
  if (!requirements || country !== requirements.countryCode) return false;
  if (!requirements.businessIdentifierTypes[structure]?.includes(type)) return false;
  // A masked number can't match the patterns below, so it is let through first, but only after its
  // country and type have been checked.
  if (isOnFile(number)) return true;
  // "12-3456789" and "123456789" both pass. Types other than EIN and SSN have no pattern here and
  // need only be filled, with up to 64 characters.
  if (type === "EIN") return /^\d{2}-?\d{7}$/.test(number);
  return type === "SSN" ? isSocialNumber(number) : !requiredUpTo(number, 64);
}

/**
 * A US state must be one of the codes in `US_STATES`, such as "CA"; elsewhere any filled text
 * within the limit will do. `Object.hasOwn` keeps inherited names like "toString" from passing as
 * a state.
 */
const addressProblems = ({ address_line1, suburb, state, postcode, country_code }: Address): Problems => ({
  address_line1: requiredUpTo(address_line1),
  suburb: requiredUpTo(suburb),
  state: requiredUpTo(state) || (country_code === "US" && !Object.hasOwn(US_STATES, state) && "invalidValue"),
  postcode: requiredUpTo(postcode),
  country_code: unlessFilled(country_code),
});

export const needsRegistrationAddress = (profile: Application, requirements?: ProfileRequirements): boolean =>
  !!requirements?.registrationAddressPolicy.includes("REQUIRED") && !isUnregisteredSoleProprietor(profile);

/**
 * The country is left out of the test, so an address with nothing but a country doesn't count as
 * begun and its other fields aren't demanded.
 */
export const isBegun = ({ address_line1, suburb, state, postcode }: Address): boolean =>
  [address_line1, suburb, state, postcode].some(isFilled);

/** The bank reaches a business by phone wherever it asks for its people's numbers. */
export const needsMobile = (requirements?: ProfileRequirements): boolean => !!requirements?.personPhoneRequired;

function validateBusinessStep(profile: Application, requirements?: ProfileRequirements): Problems {
  const { email, mobile } = profile.primary_contact;
  const business = businessOf(profile);
  const { registration_address: registration, business_start_date: start } = business;
  const isAbroad = ({ country_code }: Address) => country_code !== requirements?.countryCode && "registrationCountry";
  // `country_code` comes after the spread and replaces the plain check, so an empty country is
  // reported as "registrationCountry" too.
  const atHome = (address: Address) => ({ ...addressProblems(address), country_code: isAbroad(address) });
  const [zone, zones] = [business.business_start_date_time_zone, timeZonesOf(requirements)];
  // A named zone must be one of the country's, if any are known. Without a name, a start date
  // needs one only where the country has several zones: with one zone today's date is clear, with
  // two it may differ.
  const isZoneWrong = zone ? zones.length > 0 && !zones.includes(zone) : isFilled(start) && zones.length > 1;
  // The registration address is checked in full when it is required or begun; otherwise only a
  // filled country is compared. The start date is compared as text, which gives the right order
  // because `isCalendarDay` has already insisted on the YYYY-MM-DD form.
  return {
    "primary_contact.email": emailProblem(email),
    "primary_contact.mobile": (needsMobile(requirements) || isFilled(mobile)) && requiredUpTo(mobile, 32),
    ...under(BUSINESS, {
      business_name: requiredUpTo(business.business_name),
      business_structure: !STRUCTURES.includes(business.business_structure) && "requiredValue",
      "business_identifiers.0.number":
        !isUnregisteredSoleProprietor(profile) &&
        !isBusinessIdentifierValid(profile, requirements) &&
        (unlessFilled(business.business_identifiers[0]?.number) || "invalidValue"),
      ...under("business_address", atHome(business.business_address)),
      ...under(
        "registration_address",
        needsRegistrationAddress(profile, requirements) || isBegun(registration)
          ? atHome(registration)
          : { country_code: isFilled(registration.country_code) && isAbroad(registration) },
      ),
      business_start_date:
        isFilled(start) &&
        (!isCalendarDay(start) || start > latestBusinessToday(profile, requirements)) &&
        "businessStartDate",
      business_start_date_time_zone: isZoneWrong && "businessTimeZone",
    }),
  };
}

function activityProblems(profile: Application, strict: boolean, requirements: ProfileRequirements): Problems {
  const business = businessOf(profile);
  const { product_reference: products, estimated_monthly_revenue: revenue } = business.account_usage;
  // A draft keeps classifications of any scheme, while the strict rules look only at those of the
  // bank's scheme.
  const industries = business.industry_classifications.filter(({ scheme }) => !strict || scheme === INDUSTRY_SCHEME);
  // An empty or unreadable revenue becomes 0 or NaN, and neither is above 0, so both are refused
  // along with a wrong currency.
  return under(BUSINESS, {
    description_of_goods_or_services: unlessFilled(business.description_of_goods_or_services),
    industry_classifications: !industries.some(({ code }) => isFilled(code)) && "requiredValue",
    operating_country: business.operating_country.length === 0 && "requiredValue",
    "account_usage.product_reference":
      !products.some((each) => (strict ? PRODUCTS.includes(each) : isFilled(each))) && "chooseOne",
    "account_usage.estimated_monthly_revenue.amount":
      !(Number(revenue.amount) > 0 && revenue.currency === requirements.revenueCurrency) && "revenue",
  });
}

/**
 * Until a structure is chosen the people are judged as those of a company, so that the role
 * dictionaries have a key to look up.
 */
export const structureOf = (profile: Application): string => businessOf(profile).business_structure || "COMPANY";
export const isOwner = ({ roles }: ProfilePerson): boolean => roles.includes("BENEFICIAL_OWNER");

export const needsJobTitle = (person: ProfilePerson, structure: string, requirements: ProfileRequirements): boolean =>
  person.roles.includes("CONTROLLING_PERSON") || requirements.jobTitleRequired.includes(structure);

function personProblems(person: ProfilePerson, structure: string, requirements: ProfileRequirements): Problems {
  // A structure that the requirements don't list allows no role, so each role given is then a
  // problem.
  const allowed = requirements.allowedPersonRoles[structure] ?? [];
  // "25" gives 2500 and passes, "24.99" gives 2499 and fails. Unreadable text gives NaN, which
  // fails too because the range test below is negated as a whole; split into `share < 2500 ||
  // share > 10_000` it would let NaN through.
  const share = toHundredths(person.ownership_percentage);
  return {
    first_name: unlessFilled(person.first_name),
    last_name: unlessFilled(person.last_name),
    date_of_birth: unlessFilled(person.date_of_birth) || (!isPastDay(person.date_of_birth) && "pastDate"),
    nationality: unlessFilled(person.nationality),
    email: emailProblem(person.email),
    phone_number: requirements.personPhoneRequired && unlessFilled(person.phone_number),
    job_title: needsJobTitle(person, structure, requirements) && unlessFilled(person.job_title),
    roles: (person.roles.length === 0 || person.roles.some((role) => !allowed.includes(role))) && "chooseOne",
    ownership_percentage: isOwner(person) && !(share >= 2500 && share <= 10_000) && "ownershipRange",
    ...under("residential_address", addressProblems(person.residential_address)),
  };
}

function peopleProblems(profile: Application, requirements: ProfileRequirements): Problems {
  const [people, structure] = [peopleOf(profile), structureOf(profile)];
  const isSole = structure === "SOLE_PROPRIETOR";
  const owners = people.filter(isOwner);
  const isAttested = businessOf(profile).ownership_attestation === NO_LARGE_OWNER;
  // Whole hundredths avoid rounding errors in the sum: three shares of 33.34 make 10002, which is
  // over 10000. One unreadable share makes the sum NaN and this false, but that person already has
  // "ownershipRange".
  const isOverOwned = owners.reduce((sum, each) => sum + toHundredths(each.ownership_percentage), 0) > 10_000;
  // Roles are counted across all people, so one person can fill several of the required ones.
  const vacant = (requirements.requiredPersonRoles[structure] ?? []).filter(
    (role) => !people.some(({ roles }) => roles.includes(role)),
  );
  const ofEach = people.map((person, index) => {
    const own = personProblems(person, structure, requirements);
    const isProprietor = isOwner(person) && person.roles.includes("AUTHORISED_PERSON");
    // `||=` keeps a problem found earlier and adds this one only where the field was fine. A sole
    // proprietor must be the first person and hold both roles.
    own.roles ||= isSole && index === 0 && !isProprietor && "proprietorRoles";
    own.ownership_percentage ||= isOverOwned && isOwner(person) && "ownershipSum";
    return under(`${PEOPLE}.${index}`, own);
  });
  // A missing controlling person has its own key, which `profileStepMessage` looks for; other
  // gaps, and an empty list, share "vacantRole". The attestation and a listed owner exclude each
  // other: with an owner it must be absent, without one it must be given, except by a sole
  // proprietor.
  const ofAll: Problems = {
    [PEOPLE]: vacant.includes("CONTROLLING_PERSON")
      ? "controllingPerson"
      : (vacant.length > 0 || people.length === 0) && "vacantRole",
    [`${BUSINESS}.ownership_attestation`]: owners.length
      ? isAttested && "ownersAttested"
      : !isSole && !isAttested && "ownerOrAttestation",
  };
  // Each person's keys carry an index, so merging them doesn't overwrite another person's or those
  // for the whole step.
  return Object.assign(ofAll, ...ofEach);
}

/** What keeps a step from being complete. The rules are `strict` for a profile that goes to the bank. */
export function stepProblems(
  step: ProfileStep,
  profile: Application,
  strict: boolean,
  requirements: ProfileRequirements | undefined,
): Problems {
  if (step === "review") return {};
  if (step === "business") return validateBusinessStep(profile, requirements);
  // This must follow the business check, since that step is where the country that selects the
  // requirements is entered. Without requirements the later steps have nothing to be measured by
  // and point back to the business.
  if (!requirements) return { [BUSINESS]: "business" };
  if (step === "activity") return activityProblems(profile, strict, requirements);
  return step === "people" ? peopleProblems(profile, requirements) : documentProblems(profile, requirements);
}

/**
 * Review has no problems of its own, so it would look complete from the start if it weren't
 * excluded here.
 */
export const isProfileStepComplete = (...facts: Parameters<typeof stepProblems>): boolean =>
  facts[0] !== "review" && hasNone(stepProblems(...facts));

/** The key of the banner over a step with these problems. */
export function profileStepMessage(step: ProfileStep, problems: Problems): string {
  // The business step has one general banner. For the others the step's name is the key, unless a
  // controlling person is missing.
  if (step === "business") return "checkFields";
  return problems[PEOPLE] === "controllingPerson" ? "controllingPerson" : step;
}
