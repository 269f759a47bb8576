/*
 * Lets the user pick a country in a searchable select, from the whole list or from the given
 * codes.
 */
import { useTranslation } from "react-i18next";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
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
  const all = useCountryOptions();
  // The caller's props replace the defaults above them, but not the options, which come last. An
  // empty list of codes means no restriction.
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
