/*
 * Renders a money input that is checked against a currency, alone or beside a field that chooses
 * the currency. In the pair, the code is read from the form's values on each render, so a new
 * choice reaches the symbol, the placeholder and the check at once.
 */
import { useTranslation } from "react-i18next";
import { readText } from "@/kernel/api/loose-values";
import { currencySymbol } from "@/kernel/format/currencies";
import { useLocale } from "@/kernel/format/useLocale";
import { FieldRow } from "@/kit/form/Field";
import { TextField, type InputFieldProps } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { parseBankingAmount, toTypedAmount } from "./amounts";
import { CurrencyField, type CurrencyFieldProps } from "./CurrencySelect";

/**
 * The text in "unreadable" replaces the standard message for an amount that can't be parsed.
 */
type AmountFieldProps = InputFieldProps<string> & { currency: string; unreadable?: string };

/** Money that moves. The form holds the typed text, so that another currency never changes the figure. */
export function AmountField({ currency, unreadable, check, ...rest }: AmountFieldProps) {
  const { t } = useTranslation("banking", { keyPrefix: "amountField" });
  const locale = useLocale();
  // The amount counts the smallest unit: 25,050 reads as 250.50 in a currency with two decimals.
  // One without decimals gets the message about whole amounts instead.
  const example = toTypedAmount({ amount: 25_050, currency });
  const message =
    unreadable ?? (currencyFractionDigits(currency) ? t("invalid", { example }) : t("whole", { currency }));
  return (
    <TextField
      label={t("amount")}
      autoComplete="off"
      inputMode="decimal"
      placeholder={toTypedAmount({ amount: 0, currency })}
      startIcon={currency ? <span aria-hidden>{currencySymbol(currency, locale)}</span> : undefined}
      {...rest}
      check={(typed) => (currency && !parseBankingAmount(typed, currency, locale) ? message : check?.(typed))}
    />
  );
}

type Props = Omit<AmountFieldProps, "currency"> & { currencyField: CurrencyFieldProps };

export function AmountWithCurrencyField({ currencyField, ...amount }: Props) {
  const { values } = useForm<unknown>();
  // Follows a dotted name step by step: "fee.currency" reads fee, then currency. Object() lets a
  // missing step give undefined instead of throwing. The code is then empty, and AmountField
  // leaves the judgement to the caller's own check.
  const currency =
    readText(currencyField.name.split(".").reduce((held, step) => Reflect.get(Object(held), step), values)) ?? "";
  return (
    <FieldRow>
      <AmountField {...amount} currency={currency} />
      <CurrencyField required={!!amount.required} {...currencyField} />
    </FieldRow>
  );
}
