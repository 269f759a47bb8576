import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { useLocale } from "@/kernel/format/useLocale";
import { COUNTRIES, countryName } from "@/kernel/places/countries";
import type { FieldProps } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";

type Props = FieldProps<string> & {
  /** Where only some countries will do. */
  codes?: readonly string[];
  placeholder?: string;
  disabled?: boolean;
};

/** A country as the bank writes it: "GB". */
export function BankCountryField({ codes = [], ...field }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "common" });
  const locale = useLocale();
  const all = useMemo(
    () =>
      COUNTRIES.map((country) => ({ value: country.cca2, label: countryName(country, locale) })).toSorted((a, b) =>
        a.label.localeCompare(b.label, locale),
      ),
    [locale],
  );
  return (
    <SelectField
      isDropdownSearchable
      isClearable={!field.required}
      placeholder={t("placeholderCountry")}
      {...field}
      options={codes.length ? all.filter(({ value }) => codes.includes(value)) : all}
    />
  );
}
