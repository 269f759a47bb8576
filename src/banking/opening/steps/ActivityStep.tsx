/*
 * Collects what the business does: its description, industry, expected monthly revenue, operating
 * countries and products. The fields are bound to the surrounding form by paths that begin with
 * BUSINESS, so the step keeps no state of its own. The industry choices come from a query for the
 * brand; when that fails, a retry panel appears and the rest of the step stays on screen.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { Field, FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, MultiSelectField, TextAreaField } from "@/kit/form/fields";
import { Select } from "@/kit/select/Select";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { AmountField } from "../../money/AmountField";
import { BUSINESS, INDUSTRY_SCHEME, PRODUCTS, type BusinessDetails } from "../profile";
import { industriesQuery } from "../profile-service";
import type { StepProps } from "./step-props";

export function ActivityStep({ brandId, requirements }: StepProps) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const countries = useCountryOptions();
  const industries = useQuery(industriesQuery(brandId));
  // An entry without a name is labelled with its code. Until the query has data the list is empty,
  // so a code already in the form finds no option and the select shows nothing chosen.
  const options = industries.data?.map(({ code, name }) => ({ value: code, label: name || code })) ?? [];
  return (
    <>
      <TextAreaField
        name={`${BUSINESS}.description_of_goods_or_services`}
        label={t("fields.description")}
        hint={t("fields.descriptionHint")}
        required
      />
      {industries.isError && <RetryPanel title={t("errors.industries")} onRetry={() => void industries.refetch()} />}
      <FieldRow>
        <Field<BusinessDetails["industry_classifications"]>
          name={`${BUSINESS}.industry_classifications`}
          label={t("fields.industry")}
          required
        >
          {({ id, value, set }) => (
            <Select
              id={id}
              isSearchable
              isLoading={industries.isPending}
              options={options}
              value={options.find((option) => value.some(({ code }) => code === option.value)) ?? null}
              onChange={(option) => {
                // Only the entry of INDUSTRY_SCHEME is replaced, and classifications under other
                // schemes are kept. With [other X, own A], choosing B gives [X, B] and clearing
                // gives [X]. Without the filter each new choice would add one more code of the
                // same scheme.
                const others = value.filter(({ scheme }) => scheme !== INDUSTRY_SCHEME);
                set(option ? [...others, { scheme: INDUSTRY_SCHEME, code: option.value }] : others);
              }}
            />
          )}
        </Field>
        <AmountField
          name={`${BUSINESS}.account_usage.estimated_monthly_revenue.amount`}
          label={t("review.monthlyRevenue")}
          currency={requirements.revenueCurrency}
          required
        />
      </FieldRow>
      <MultiSelectField
        name={`${BUSINESS}.operating_country`}
        label={t("fields.operatingCountries")}
        options={countries}
        isSearchable
        required
      />
      <CheckboxGroupField
        name={`${BUSINESS}.account_usage.product_reference`}
        label={t("fields.products")}
        options={PRODUCTS.map((value) => ({ value, label: t(`products.${value}`) }))}
        required
      />
    </>
  );
}
