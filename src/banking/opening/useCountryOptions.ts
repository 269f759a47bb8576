/*
 * Turns the country list into select options, labelled and sorted for the current locale and
 * rebuilt only when that locale changes.
 */
import { useMemo } from "react";
import { useLocale } from "@/kernel/format/useLocale";
import { COUNTRIES, countryName } from "@/kernel/places/countries";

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
