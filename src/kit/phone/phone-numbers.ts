import { AsYouType, getCountries, getCountryCallingCode, parsePhoneNumberFromString } from "libphonenumber-js/min";
import type { CountryCode } from "libphonenumber-js/min";
import metadata from "libphonenumber-js/min/metadata";
import { countryCodeOf } from "../values/country-table";

export interface Country {
  cca2: CountryCode;
  name: string;
  dial: string;
  flag: string;
}

const englishNames = new Intl.DisplayNames("en", { type: "region" });
const flagOf = (code: string) => code.replace(/./g, (letter) => String.fromCodePoint(0x1f1a5 + letter.charCodeAt(0)));
const isMainCountry = ({ cca2, dial }: Country) => metadata.country_calling_codes[dial]?.[0] === cca2;

const countryOf = (cca2: CountryCode): Country => ({
  cca2,
  name: englishNames.of(cca2) ?? cca2,
  dial: getCountryCallingCode(cca2),
  flag: flagOf(cca2),
});

/** Of the countries that share a dial code the main one comes first. */
export const countries: readonly Country[] = getCountries()
  .map(countryOf)
  .sort((one, other) => Number(isMainCountry(other)) - Number(isMainCountry(one)));

export const countriesByCode: ReadonlyMap<string, Country> = new Map(countries.map((one) => [one.cca2, one]));

/** The country of a code or an English name, as addresses hold them. */
export const countryNamed = (codeOrName: string | null | undefined): Country | undefined =>
  countriesByCode.get(countryCodeOf(codeOrName) ?? "");

/** The country where most speakers of an interface language live. */
export const defaultCountry = (language = "en-GB"): Country =>
  countriesByCode.get(new Intl.Locale(language).maximize().region ?? "") ?? countryOf("GB");

const digitsOf = (text: string) => text.normalize("NFKC").replace(/\D/g, "");

function groupDigits({ dial }: Country, digits: string): string {
  return new AsYouType()
    .input(`+${dial}${digits}`)
    .slice(dial.length + 1)
    .trim();
}

const DIAL_CODE_FIRST = /^[^\d+]*(\+|00)/;

/**
 * A number whose dial code has lost its "+". What "(614) 555-0111" begins with is Australia's, but that makes no number
 * there; and nobody writes a Dutch one as "319-555-0102".
 */
function readWithoutPlus(text: string) {
  const number = parsePhoneNumberFromString(`+${digitsOf(text)}`);
  const [first, ...others] = text.match(/\d+/g) ?? [];
  return number?.isValid() && (!others.length || first === number.countryCallingCode) ? number : undefined;
}

const isWithoutDialCode = (text: string, home: Country): boolean =>
  !DIAL_CODE_FIRST.test(text) &&
  !readWithoutPlus(text) &&
  parsePhoneNumberFromString(digitsOf(text), home.cca2)?.isValid() === true;

/** A stored number as its country and the digits after the dial code, grouped as they are written there. */
export function splitPhoneNumber(text: string, preferred?: string, fallback = defaultCountry()) {
  const digits = digitsOf(text).replace(/^00/, "");
  const wanted = countriesByCode.get(preferred ?? "");
  const candidates = isWithoutDialCode(text, wanted ?? fallback)
    ? []
    : countries.filter(({ dial }) => digits.startsWith(dial));
  const country = candidates.find((one) => one === wanted) ?? candidates[0];
  if (!country) return { country: (wanted ?? fallback).cca2, national: digits };
  return { country: country.cca2, national: groupDigits(country, digits.slice(country.dial.length)) };
}

/** The number as it is stored, "+447700900123", without the prefix that only calls within the country take. */
export function composePhoneNumber({ cca2, dial }: Country, national: string): string {
  const digits = digitsOf(national);
  if (!digits) return "";
  // Spreadsheets drop the "+". German numbers vary so much in length that "4915123456789" also passes for a local one.
  if (digits.length >= 12 && digits.startsWith(dial))
    return parsePhoneNumberFromString(`+${digits}`)?.number ?? `+${digits}`;
  const known = parsePhoneNumberFromString(digits, cca2);
  return known?.countryCallingCode === dial && known.isPossible() ? known.number : `+${dial}${digits}`;
}

/** An extension or another number follows the first. */
const holdsMore = (text: string) => /\d\D*[\p{L}+]\D*\d/u.test(text);

/** Whether a typed text is empty or stands for one whole number. No number behind "+1" goes on with 0 or 1. */
export const isOneNumber = (text: string, number: string): boolean =>
  !text.trim() ||
  (!holdsMore(text) && !/^\+1[01]/.test(number) && parsePhoneNumberFromString(number)?.isPossible() === true);

/** What was typed into the number field; a leading "+" or "00" names a country of its own. */
export function readTypedNumber(
  typed: string,
  chosen: Country,
): { country: Country; national: string; number: string } {
  const text = typed.normalize("NFKC");
  if (!DIAL_CODE_FIRST.test(text)) {
    return { country: chosen, national: text, number: composePhoneNumber(chosen, text) };
  }
  const split = splitPhoneNumber(text, chosen.cca2);
  const country = countryOf(split.country);
  const hasDialCode = digitsOf(text).replace(/^00/, "").startsWith(country.dial);
  if (!hasDialCode) return { country: chosen, national: text, number: "" };
  const national = holdsMore(text) ? text : split.national;
  return { country, national, number: composePhoneNumber(country, split.national) };
}

/** A stored number in its international form; a text that is no number stays as it is. */
export function formatPhoneDisplay(text: string | null | undefined): string {
  const trimmed = text?.trim() ?? "";
  return (parsePhoneNumberFromString(trimmed) ?? readWithoutPlus(trimmed))?.formatInternational() ?? trimmed;
}
