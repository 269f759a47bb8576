// The changes to a profile that reach beyond the field that was edited.
import { isObject } from "@/kernel/api/loose-values";
import { parse } from "@/kernel/api/record";
import { readMoney, toTypedAmount, toWireAmount } from "../money/amounts";
import type { ConsentDraft } from "./consent";
import { identifiesByTaxId, isUnregisteredSoleProprietor } from "./document-rules";
import { Address, BUILT_IN_REQUIREMENTS, businessOf, FinancialProfileApplication, Identification } from "./profile";
import { peopleOf, ProfilePerson } from "./profile";
import type { Application, BusinessDetails, ProfileRequirements } from "./profile";
import { isBegun, isOwner } from "./step-rules";

/** The wizard's values. The monthly revenue is the text as typed. */
export type ProfileValues = Application & { consent: ConsentDraft | null };

/**
 * Returns a copy and leaves the given profile as it was. The merge is shallow: a nested part such
 * as `attachments` replaces the old one, so callers spread what they want to keep.
 */
function edited<Profile extends Application>(
  profile: Profile,
  business: Partial<BusinessDetails>,
  people = peopleOf(profile),
): Profile {
  const details = { business_details: { ...businessOf(profile), ...business }, business_person_details: people };
  return { ...profile, account_details: { ...profile.account_details, ...details } };
}

/**
 * Amount and currency are written as a pair. The amount is typed text in the form's values and
 * wire text in what is sent, and the caller decides which.
 */
function withRevenue<Profile extends Application>(profile: Profile, amount: string, currency: string): Profile {
  const usage = { ...businessOf(profile).account_usage, estimated_monthly_revenue: { amount, currency } };
  return edited(profile, { account_usage: usage });
}

export const revenueOf = (profile: Application) => businessOf(profile).account_usage.estimated_monthly_revenue;

export function blankIdentifications(nationality: string, requirements: ProfileRequirements) {
  // In the photo case this one object serves as both primary and secondary, so the two must be
  // replaced and not changed in place.
  const photo = parse(Identification, { issuing_country_code: nationality });
  const taxId = { ...photo, identification_type: "TAX_ID", tax_id: { type: "SSN", number: "" } };
  return { primary: identifiesByTaxId(nationality, requirements) ? taxId : photo, secondary: photo };
}

export function newProfilePerson(index: number, requirements = BUILT_IN_REQUIREMENTS): ProfilePerson {
  const { countryCode, requiredPersonRoles, allowedPersonRoles } = requirements;
  // Anyone added after the first person starts as an owner. The first does so only if a company's
  // rules allow that role or require it.
  const mayOwn = index > 0 || allowedPersonRoles.COMPANY?.includes("BENEFICIAL_OWNER");
  // A set, because the required roles may already include the owner's.
  const roles = new Set([
    ...((index === 0 && requiredPersonRoles.COMPANY) || []),
    ...(mayOwn ? ["BENEFICIAL_OWNER"] : []),
  ]);
  // The index keeps ids apart for people made within the same millisecond, as when a change of
  // country rebuilds several at once.
  return parse(ProfilePerson, {
    local_id: `person_${Date.now()}_${index}`,
    nationality: countryCode,
    residential_address: { country_code: countryCode },
    roles: [...roles],
    ownership_percentage: roles.has("BENEFICIAL_OWNER") ? "100" : "",
    identifications: blankIdentifications(countryCode, requirements),
  });
}

/**
 * Takes the first identifier type listed for the structure, or `BRN` where none is listed.
 */
const blankIdentifier = (structure: string, { countryCode, businessIdentifierTypes }: ProfileRequirements) => ({
  country_code: countryCode,
  type: businessIdentifierTypes[structure]?.[0] ?? "BRN",
  number: "",
});

/** Another structure has other documents, another number and other roles. */
export function changeBusinessStructure<Profile extends Application>(
  profile: Profile,
  structure: string,
  requirements: ProfileRequirements,
): Profile {
  const { business_identifiers: identifiers, attachments, ownership_attestation: attestation } = businessOf(profile);
  const blank = blankIdentifier(structure, requirements);
  const isSole = structure === "SOLE_PROPRIETOR";
  // The number survives only a change to a company whose identifier type stays the same. A sole
  // proprietor is treated apart below: there a filled identifier is kept whole, with its type.
  const number = structure === "COMPANY" && identifiers[0]?.type === blank.type ? identifiers[0].number : "";
  const allowed = requirements.allowedPersonRoles[structure] ?? [];
  const people = peopleOf(profile).map((person) => {
    // Roles unknown to the new structure are dropped. Someone left with none gets the first
    // allowed role: a `DIRECTOR` who moves to a partnership under the GB rules becomes an
    // `AUTHORISED_PERSON`.
    const kept = person.roles.filter((role) => allowed.includes(role));
    return { ...person, roles: kept.length ? kept : allowed.slice(0, 1) };
  });
  // The documents are emptied because the required tags depend on the structure. A sole proprietor
  // has no ownership attestation, so that is blanked too.
  const business = {
    business_structure: structure,
    business_identifiers: isSole && identifiers[0]?.number ? identifiers : [{ ...blank, number }],
    ownership_attestation: isSole ? "" : attestation,
    attachments: { ...attachments, business_documents: [] },
  };
  return edited(profile, business, people);
}

/** Numbers, documents and the revenue's currency are a country's own. */
export function changeBusinessCountry<Profile extends Application>(
  profile: Profile,
  requirements: ProfileRequirements,
): Profile {
  const { business_structure: structure, business_address: address, attachments } = businessOf(profile);
  const { countryCode: country_code, revenueCurrency } = requirements;
  // Someone with a first name keeps everything but the identifications. Without one, the entry
  // counts as not begun and is replaced by a new person of the new country.
  const people = peopleOf(profile).map((person, index) =>
    person.first_name
      ? { ...person, identifications: blankIdentifications(person.nationality, requirements) }
      : newProfilePerson(index, requirements),
  );
  // Street and city stay, but the state goes, since it belongs to the former country. Until a
  // structure is chosen, the identifier is the one for a company.
  const business = {
    business_address: { ...address, state: "", country_code },
    registration_address: parse(Address, { country_code }),
    business_identifiers: [blankIdentifier(structure || "COMPANY", requirements)],
    business_start_date_time_zone: "",
    operating_country: [country_code],
    attachments: { ...attachments, business_documents: [] },
  };
  const moved = withRevenue(edited(profile, business, people), "", revenueCurrency);
  // The structure is applied again under the new rules, because the same structure may allow other
  // roles in another country.
  return structure ? changeBusinessStructure(moved, structure, requirements) : moved;
}

export function newApplication(requirements: ProfileRequirements): Application {
  // A person has to be in the list first, as the change of country below only maps over the people
  // that it finds.
  const blank = edited(parse(FinancialProfileApplication, {}), {}, [newProfilePerson(0, requirements)]);
  return changeBusinessCountry(blank, requirements);
}

/** Gives a saved profile the places that its fields write into. */
export function valuesOf(saved: Application, requirements: ProfileRequirements): Omit<ProfileValues, "consent"> {
  const { business_identifiers: identifiers, business_structure: structure, ...business } = businessOf(saved);
  const { amount, currency } = revenueOf(saved);
  const people = peopleOf(saved).map((person) => {
    const { primary, secondary } = person.identifications;
    // A saved country wins over the nationality, which is only a starting value for the form.
    const second = { ...secondary, issuing_country_code: secondary.issuing_country_code || person.nationality };
    return { ...person, identifications: { primary, secondary: second } };
  });
  // The form needs an identifier at index 0 to write into. The registration country is set even
  // for an address that isn't begun, and `toSavedForm` drops that address again.
  const places = {
    business_identifiers: identifiers.length ? identifiers : [blankIdentifier(structure, requirements)],
    registration_address: { ...business.registration_address, country_code: requirements.countryCode },
  };
  const filled = edited(saved, places, people);
  // An amount in another currency is not converted: 100 GBP under US dollar requirements becomes a
  // blank amount in dollars.
  const isSameCurrency = currency === requirements.revenueCurrency;
  return withRevenue(
    filled,
    isSameCurrency ? toTypedAmount(readMoney(amount, currency)) : "",
    requirements.revenueCurrency,
  );
}

/**
 * Undoes the typed form of the revenue from `valuesOf` and takes out the consent, which is no part
 * of the application. Text that can't be read as an amount is sent as blank.
 */
export function applicationOf({ consent: _consent, ...values }: ProfileValues): Application {
  const { amount, currency } = revenueOf(values);
  return withRevenue(values, toWireAmount(amount, currency) ?? "", currency);
}

/**
 * Works from the inside out, so an object whose fields are all blank disappears as well: `{ a: {
 * b: " " } }` becomes `undefined`. Lists keep their length and order, and an empty list stays, as
 * do `0` and `false`.
 */
function withoutBlanks(value: unknown): unknown {
  if (typeof value === "string") return value.trim() || undefined;
  if (Array.isArray(value)) return value.map(withoutBlanks);
  if (!isObject(value)) return value;
  const entries = Object.entries(value).map(([name, each]) => [name, withoutBlanks(each)]);
  const kept = entries.filter(([, each]) => each !== undefined);
  return kept.length ? Object.fromEntries(kept) : undefined;
}

/** What is saved: nothing that is blank, or that only held a place in the form. */
export function toSavedForm(profile: Application): unknown {
  const business = businessOf(profile);
  // The share is blanked for anyone who isn't an owner. A secondary identification without a type
  // holds only the country that `valuesOf` put there, so it is left out.
  const people = peopleOf(profile).map((person) => {
    const { primary, secondary } = person.identifications;
    return {
      ...person,
      ownership_percentage: isOwner(person) ? person.ownership_percentage : "",
      identifications: { primary, secondary: secondary.identification_type ? secondary : undefined },
    };
  });
  // The blanks go last, since the steps above mark what to drop with an empty string or
  // `undefined`.
  return withoutBlanks({
    primary_contact: profile.primary_contact,
    account_details: {
      ...profile.account_details,
      business_details: {
        ...business,
        business_identifiers: isUnregisteredSoleProprietor(profile) ? [] : business.business_identifiers,
        registration_address: isBegun(business.registration_address) ? business.registration_address : undefined,
      },
      business_person_details: people,
    },
  });
}
