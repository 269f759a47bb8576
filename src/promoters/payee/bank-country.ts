/*
 * Turns a bank's country code into a name in the reader's language; an unknown code is shown as it
 * is.
 */
import { countryName, findCountry } from "@/kernel/places/countries";

export function bankCountryName(code: string, locale: string): string {
  const country = findCountry(code);
  return country ? countryName(country, locale) : code;
}
