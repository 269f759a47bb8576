/*
 * Offers a list of countries, named and sorted in the user's language, as a searchable select
 * bound to a form field.
 */
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { COUNTRIES, countryName, type Country } from "@/kernel/places/countries";
import { SelectField } from "../fields";

interface CountrySelectProps {
  /**
   * The form field to bind; unlike `id`, it gets no prefix from `AddressFields`.
   */
  name?: string;
  id?: string;
  label?: string;
  required?: boolean;
  disabled?: boolean;
  countries?: readonly Country[];
  onChange?: (name: string) => void;
}

/** Chooses a country, which the form holds by its common English name. */
export function CountrySelect({ name = "country", id, label, countries = COUNTRIES, ...rest }: CountrySelectProps) {
  const { t, i18n } = useTranslation();
  // The list is rebuilt only for another language or another `countries` array, so a caller should
  // pass the same array between renders.
  const options = useMemo(
    () =>
      countries
        .map((country) => ({ value: country.name.common, label: countryName(country, i18n.language) }))
        .toSorted((one, other) => one.label.localeCompare(other.label, i18n.language)),
    [countries, i18n.language],
  );
  return (
    <SelectField name={name} htmlFor={id} label={label ?? t("country")} options={options} isSearchable {...rest} />
  );
}
