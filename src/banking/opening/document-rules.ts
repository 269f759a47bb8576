/*
 * Works out which identity and business documents a profile still lacks, as a flat map from a
 * field's path to a message key. The checks of one identification use short relative names, and
 * `under` prefixes these on the way out until `documentProblems` can merge them all into one map
 * of full paths. A check that passes leaves a falsy value under its name, so a map is judged with
 * `hasNone` and not by its size. What is demanded depends on the `ProfileRequirements` handed in,
 * on the business's structure and state and on the person's nationality. Nothing is stored between
 * calls.
 */
import { BUILT_IN_REQUIREMENTS, BUSINESS, businessOf, PEOPLE, peopleOf } from "./profile";
import type { Application, Identification, ProfilePerson, ProfileRequirements } from "./profile";
import { isFilled, isFutureDay, isPastDay, isSocialNumber } from "./profile-values";

/** By a field's path, the key under `financialProfile.validation` of what is wrong with it. */
export type Problems = Record<string, string | false | undefined>;

/**
 * Falsy entries are carried along too: `under("primary", { number: false })` gives `{
 * "primary.number": false }`.
 */
export const under = (path: string, problems: Problems): Problems =>
  Object.fromEntries(Object.entries(problems).map(([name, key]) => [`${path}.${name}`, key]));
/**
 * Looks at the values, since passed checks leave their names behind: `{ number: false }` has no
 * problems.
 */
export const hasNone = (problems: Problems): boolean => !Object.values(problems).some(Boolean);
/**
 * Gives `false` for a filled value, so that `||` can go on to a stricter check and a blank one is
 * reported as blank first.
 */
export const unlessFilled = (value: string | undefined) => !isFilled(value) && "requiredValue";

export const BUSINESS_DOCUMENTS = `${BUSINESS}.attachments.business_documents`;

/** Where an identification of this type keeps its number and scans. */
export const photoRecordOf = (type: string) =>
  type === "PASSPORT" ? "passport" : type === "DRIVERS_LICENCE" ? "drivers_license" : "personal_id";

/**
 * The form shows the state's field by this same test, so a state is demanded just when there is a
 * field to enter it in.
 */
export const needsIssuingState = ({ identification_type: type, issuing_country_code: country }: Identification) =>
  type === "DRIVERS_LICENCE" && country === "US";

export function photoIdentificationProblems(id: Identification, requirements = BUILT_IN_REQUIREMENTS): Problems {
  const { identification_type: type, issuing_country_code: country } = id;
  const isKnown = ["PASSPORT", "DRIVERS_LICENCE", "PERSONAL_ID"].includes(type);
  // Nothing more can be checked without an accepted type, because the type decides which record is
  // read. `photoRecordOf` would take an unknown type for a personal ID.
  if (!isKnown || !requirements.allowedPhotoIdentificationTypes.includes(type))
    return { identification_type: "requiredValue" };
  // An empty list means that any issuing country will do, which is why its length is tested before
  // the country is looked up.
  const licensing = type === "DRIVERS_LICENCE" ? requirements.driverLicenceCountries : [];
  const photo = id[photoRecordOf(type)];
  // Number and expiry call for each other: a number alone makes the expiry required, and an expiry
  // alone makes the number required. With both blank neither is a problem, but the scans are still
  // needed.
  const { number, effective_at: issued, expire_at: expires } = photo;
  return {
    issuing_country_code:
      unlessFilled(country) || (licensing.length > 0 && !licensing.includes(country) && "licenceCountry"),
    ...under(photoRecordOf(type), {
      number: isFilled(expires) && unlessFilled(number),
      expire_at: isFilled(expires) ? !isFutureDay(expires) && "expired" : isFilled(number) && "requiredValue",
      effective_at: isFilled(issued) && !isPastDay(issued) && "pastDate",
      front_document_id: !photo.front_document_id && "documentNeeded",
      back_document_id: type !== "PASSPORT" && !photo.back_document_id && "documentNeeded",
      issuing_state: needsIssuingState(id) && unlessFilled(photo.issuing_state),
    }),
  };
}

export const identifiesByTaxId = (nationality: string, requirements: ProfileRequirements): boolean =>
  requirements.identityMode === "US_TAX_ID_FOR_US_NATIONALS" && nationality === "US";

function identityProblems(
  { nationality, identifications }: ProfilePerson,
  requirements: ProfileRequirements,
): Problems {
  const { primary } = identifications;
  // A person is checked by tax number or by photo document, not by both.
  if (!identifiesByTaxId(nationality, requirements)) return photoIdentificationProblems(primary, requirements);
  const { number, type } = primary.tax_id;
  // The type, the country and the kind of number are chosen by one select field, so a mismatch in
  // any of them is reported at `tax_id.type`.
  const isTaxId = primary.identification_type === "TAX_ID" && primary.issuing_country_code === "US";
  return {
    "tax_id.type": !(isTaxId && ["SSN", "ITIN"].includes(type)) && "requiredValue",
    "tax_id.number": unlessFilled(number) || (!isSocialNumber(number) && "invalidValue"),
  };
}

export function needsSecondIdentification(profile: Application, requirements: ProfileRequirements): boolean {
  const { country_code: country, state } = businessOf(profile).business_address;
  return country === "US" && requirements.secondaryIdentificationStates.includes(state);
}

export function isUnregisteredSoleProprietor(profile: Application): boolean {
  // Only the first identifier counts, and an empty list is the same as a blank number.
  const { business_structure: structure, business_identifiers: identifiers } = businessOf(profile);
  return structure === "SOLE_PROPRIETOR" && !isFilled(identifiers[0]?.number);
}

/** Where one of several documents will do, all of them are named until one is there. */
export function requiredBusinessDocumentTags(profile: Application, requirements?: ProfileRequirements): string[] {
  const { business_structure: structure, business_name_trading: tradingName, attachments } = businessOf(profile);
  if (!requirements || !structure || isUnregisteredSoleProprietor(profile)) return [];
  // A structure without a rule of its own asks for nothing, except perhaps the assumed name below.
  const { required = [], oneOf = [] } = requirements.businessDocumentRules[structure] ?? {};
  const tradesUnderName = structure === "SOLE_PROPRIETOR" && isFilled(tradingName);
  // Under US requirements documents are asked for in just two cases: the business is in one of the
  // listed states, or a sole proprietor trades under another name.
  if (requirements.countryCode === "US" && !needsSecondIdentification(profile, requirements) && !tradesUnderName)
    return [];
  const assumedName = tradesUnderName && ["US", "CA"].includes(requirements.countryCode);
  // A tag counts as chosen even before its scan has an id. With A or B allowed and B held, only B
  // is returned, and `documentProblems` then asks for B's scan if that is absent.
  const chosen = oneOf.filter((tag) => attachments.business_documents.some(({ local_tag }) => local_tag === tag));
  return [
    ...new Set([
      ...required,
      ...(assumedName ? ["ASSUMED_NAME_CERTIFICATE"] : []),
      ...(chosen.length ? chosen : oneOf),
    ]),
  ];
}

export function documentProblems(profile: Application, requirements: ProfileRequirements): Problems {
  const held = businessOf(profile).attachments.business_documents;
  // An entry with the tag but no `document_id` is still missing.
  const isMissing = (tag: string) => !held.some((each) => each.local_tag === tag && each.document_id);
  const missing = requiredBusinessDocumentTags(profile, requirements).filter(isMissing);
  const needsSecond = needsSecondIdentification(profile, requirements);
  // The index in the path is the person's place in the list, so the order of people must be the
  // one that the form shows.
  const ofPeople = peopleOf(profile).map((person, index) =>
    under(`${PEOPLE}.${index}.identifications`, {
      ...under("primary", identityProblems(person, requirements)),
      ...(needsSecond &&
        under("secondary", photoIdentificationProblems(person.identifications.secondary, requirements))),
    }),
  );
  return Object.assign(
    Object.fromEntries(missing.map((tag) => [`${BUSINESS_DOCUMENTS}.${tag}`, "documentNeeded"])),
    ...ofPeople,
  );
}
