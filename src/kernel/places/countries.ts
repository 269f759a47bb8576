import { getI18n } from "react-i18next";
import { countryCodeOf, countryTable } from "@/kit/values/country-table";

export interface Country {
  /** The ISO 3166-1 two-letter code, in upper case. */
  cca2: string;
  name: { common: string };
  /** Keyed by the codes of the currencies in use there. */
  currencies: Record<string, true>;
}

/** Every country, in the order of their English names. */
export const COUNTRIES: readonly Country[] = countryTable.map(([cca2, common, currency]) => ({
  cca2,
  name: { common },
  currencies: Object.fromEntries(currency ? currency.split(" ").map((code) => [code, true]) : []),
}));

/** The country of a two-letter code or an English name, in any case. */
export function findCountry(codeOrName: string | null | undefined): Country | undefined {
  const code = countryCodeOf(codeOrName);
  return COUNTRIES.find(({ cca2 }) => cca2 === code);
}

/** What the country is called in the user's language. */
export const countryName = ({ cca2, name }: Country, locale: string): string =>
  (!locale.startsWith("en") && new Intl.DisplayNames(locale, { type: "region" }).of(cca2)) || name.common;

type Region = string | { city?: string | null; state?: string | null; country?: string | null } | null | undefined;

/** Where somebody lives, as far as it is known: "Leeds, England, United Kingdom". */
export function formatRegion(region: Region): string {
  if (!region || typeof region === "string") return region ?? "";
  const country = findCountry(region.country);
  const shown = country ? countryName(country, getI18n()?.language ?? "en-GB") : region.country;
  return [...new Set([region.city, region.state, shown])].filter(Boolean).join(", ");
}
