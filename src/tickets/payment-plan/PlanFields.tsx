/*
 * Draws the payment plan inputs inside a form that the caller provides: the schedule first, then
 * the down payment. The chosen down payment mode decides whether a percentage or fixed amounts
 * with their scope follow. Fixed amounts get a field per currency, and one helper gives each the
 * decimals and symbol of its currency.
 */
import { useTranslation } from "react-i18next";
import { currencySymbol } from "@/kernel/format/currencies";
import { useLocale } from "@/kernel/format/useLocale";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, RadioField, SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { DOWN_PAYMENT_SCOPES, type PaymentPlanSettings } from "./payment-plan";

const MOST_INSTALMENTS = 24;

/**
 * The amount in `currency` is required and stored as `downPaymentAmount`; those in
 * `otherCurrencies` are optional and stored by code. With "EUR" and ["USD"], the second field is
 * `perCurrencyDownPayment.USD`.
 */
export function PlanFields({ currency, otherCurrencies }: { currency: string; otherCurrencies: string[] }) {
  const { t } = useTranslation("events", { keyPrefix: "paymentPlan" });
  const locale = useLocale();
  // Live form values, so switching the mode swaps the inputs at once. Any mode but "percentage",
  // even none, shows the fixed amounts.
  const { values } = useForm<PaymentPlanSettings>();
  const amountIn = (code: string) => ({
    decimals: currencyFractionDigits(code),
    startIcon: <span aria-hidden>{currencySymbol(code, locale)}</span>,
  });

  // The scope options also take in the form's current scope, so a value outside the known ones
  // stays selectable under its raw name. The Set removes the double when it is a known one, and
  // the filter drops an unset one.
  return (
    <>
      <FieldRow>
        <NumberField name="numberOfInstalments" label={t("count")} required min={1} max={MOST_INSTALMENTS} />
        <NumberField name="durationOfInstalments" label={t("duration")} required min={1} max={365} />
        <NumberField name="lastInstalment" label={t("last")} hint={t("daysBefore")} required min={1} max={365} />
        <NumberField name="orderCancellation" label={t("cancellation")} hint={t("daysBefore")} required />
      </FieldRow>
      <RadioField
        name="downPaymentMode"
        label={t("downPayment")}
        required={t("validation.downPaymentModeRequired")}
        options={["percentage", "fixed"].map((value) => ({ value, label: t(`modes.${value}`) }))}
      />
      <FieldRow>
        {values.downPaymentMode === "percentage" ? (
          <NumberField
            name="downPaymentPercent"
            label={t("percent")}
            required
            decimals={2}
            endIcon={<span aria-hidden>%</span>}
          />
        ) : (
          <>
            <NumberField key={currency} name="downPaymentAmount" label={t("amount")} required {...amountIn(currency)} />
            <SelectField
              name="downPaymentScope"
              label={t("scope")}
              required
              options={[...new Set([...DOWN_PAYMENT_SCOPES, values.downPaymentScope])]
                .filter(Boolean)
                .map((value) => ({ value, label: DOWN_PAYMENT_SCOPES.includes(value) ? t(`scopes.${value}`) : value }))}
            />
            {otherCurrencies.map((code) => (
              <NumberField
                key={code}
                name={`perCurrencyDownPayment.${code}`}
                label={t("amountIn", { code })}
                {...amountIn(code)}
              />
            ))}
          </>
        )}
      </FieldRow>
    </>
  );
}
