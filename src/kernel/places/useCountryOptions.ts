import { useMemo } from "react";
import { useLocale } from "../format/useLocale";
import { COUNTRIES, countryName } from "./countries";

/** Every country by its two-letter code, named and ordered in the user's language. */
export function useCountryOptions() {
  const locale = useLocale();
  return useMemo(
    () =>
      COUNTRIES.map((country) => ({ value: country.cca2, label: countryName(country, locale) })).toSorted((a, b) =>
        a.label.localeCompare(b.label, locale),
      ),
    [locale],
  );
}
