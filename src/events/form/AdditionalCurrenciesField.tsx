/*
 * A searchable multi-select, bound to the form's additionalCurrencies, that offers every known
 * currency except the main one.
 */
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { MultiSelectField } from "@/kit/form/fields";
import { currencyOptions } from "@/kernel/places/currency-options";

interface AdditionalCurrenciesFieldProps {
  /**
   * While this is undefined, nothing is filtered out and the full list is offered.
   */
  mainCurrency: string | undefined;
  hint?: string;
}

/** The codes of the currencies that buyers may pay in, beside the event's own. */
export function AdditionalCurrenciesField({ mainCurrency, hint }: AdditionalCurrenciesFieldProps) {
  const { t, i18n } = useTranslation("events", { keyPrefix: "additionalCurrencies" });
  // Rebuilt only when the language changes; the main currency is filtered afterwards, on each
  // render.
  const all = useMemo(() => currencyOptions(i18n.language), [i18n.language]);
  return (
    <MultiSelectField
      name="additionalCurrencies"
      isSearchable
      ariaLabel={t("addCurrency")}
      hint={hint ?? t("emptyMessage")}
      placeholder={t("selectCurrencyPlaceholder")}
      options={all.filter(({ value }) => value !== mainCurrency)}
    />
  );
}
