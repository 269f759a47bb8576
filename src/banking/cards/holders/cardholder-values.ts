/*
 * Converts a cardholder into flat form values and those values into the bodies for creating and
 * updating. The lists of field names drive both the comparisons and the bodies, so a field's group
 * decides when it is sent. Every form starts without a consent, and one that fails the shape check
 * goes out as null.
 */
import { asDayText } from "@/kit/date-picker/date-values";
import type { ConsentDraft } from "../../opening/consent";
import type { Cardholder } from "./cardholder";

export const MINIMUM_AGE = 18;

/**
 * These names serve as form fields and as request keys, so renaming one changes both.
 */
const ADDRESS = ["street_address", "city", "state", "postcode", "country_code"] as const;
const IDENTITY = ["first_name", "last_name", "date_of_birth", ...ADDRESS] as const;
const POSTAL = ADDRESS.map((name) => `postal_${name}` as const);

/**
 * Missing details become "", which keeps text comparisons simple; the birth date is cut to its
 * day.
 */
export const cardholderValues = ({
  email,
  mobileNumber,
  individual,
  address,
  postalAddress,
}: Partial<Cardholder> = {}) => ({
  email: email ?? "",
  mobile_number: mobileNumber ?? "",
  first_name: individual?.name.firstName ?? "",
  last_name: individual?.name.lastName ?? "",
  date_of_birth: individual?.dateOfBirth.slice(0, 10) ?? "",
  street_address: address?.streetAddress ?? "",
  city: address?.city ?? "",
  state: address?.state ?? "",
  postcode: address?.postcode ?? "",
  country_code: address?.countryCode ?? "",
  postal_street_address: postalAddress?.streetAddress ?? "",
  postal_city: postalAddress?.city ?? "",
  postal_state: postalAddress?.state ?? "",
  postal_postcode: postalAddress?.postcode ?? "",
  postal_country_code: postalAddress?.countryCode ?? "",
  consent: null as ConsentDraft | null,
});
export type CardholderValues = ReturnType<typeof cardholderValues>;
type TextName = Exclude<keyof CardholderValues, "consent">;

export const isEmailAddress = (text: string): boolean => /^[\w.%+-]+@[a-z\d.-]+\.[a-z]{2,}$/i.test(text.trim());

/**
 * Adds the age to the year and compares as text: born 2006-05-10, the test is 2024-05-10 <= today.
 * A birthday on 29 February counts from 1 March in a common year. An empty text passes, so the
 * required rule has to catch it.
 */
export const isOldEnough = (birthday: string, today = asDayText(new Date())): boolean =>
  birthday.replace(/^\d{4}/, (year) => String(Number(year) + MINIMUM_AGE)) <= today;

export const hasPostalAddress = (values: CardholderValues): boolean => POSTAL.some((name) => values[name].trim());

export const hasNewIdentity = (values: CardholderValues, saved: CardholderValues): boolean =>
  IDENTITY.some((name) => values[name] !== saved[name]);

const isWithin = ({ length }: { length: number }, most: number) => length >= 1 && length <= most;

/**
 * A single acceptance that is missing or malformed rejects the whole consent.
 */
const isWellFormedConsent = ({ manifest_id, locale, acceptances }: ConsentDraft): boolean =>
  manifest_id.length === 64 &&
  isWithin(locale, 10) &&
  isWithin(acceptances, 10) &&
  acceptances.every(
    (each) =>
      each.accepted &&
      isWithin(each.agreement_id, 100) &&
      isWithin(each.version, 100) &&
      each.document_sha256.length === 64,
  );

const consentOf = ({ consent }: CardholderValues) => (consent && isWellFormedConsent(consent) ? consent : null);
/**
 * Trims only here, on the way out; the comparisons use the text as typed.
 */
const pick = (values: CardholderValues, names: readonly TextName[]) =>
  Object.fromEntries(names.map((name) => [name, values[name].trim()]));

/**
 * The postal fields are added all together or not at all.
 */
export const toCreateBody = (values: CardholderValues) => ({
  ...pick(values, ["email", "mobile_number", ...IDENTITY, ...(hasPostalAddress(values) ? POSTAL : [])]),
  consent: consentOf(values),
});

/** An identity or an address is sent whole. Only a new identity needs a new consent. */
export const toChange = (values: CardholderValues, saved: CardholderValues) => ({
  consent: null,
  ...(values.mobile_number !== saved.mobile_number && { mobile_number: values.mobile_number }),
  ...(POSTAL.some((name) => values[name] !== saved[name]) && pick(values, POSTAL)),
  ...(hasNewIdentity(values, saved) && { ...pick(values, IDENTITY), consent: consentOf(values) }),
});
