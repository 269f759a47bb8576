import { useState } from "react";
import { currencySymbol } from "@/kernel/format/currencies";
import { localeSeparators } from "@/kit/values/typed-figure";
import { parseAmountToMinor } from "@/kernel/format/typed-amount";
import { useLocale } from "@/kernel/format/useLocale";
import { Field, splitField } from "@/kit/form/Field";
import type { TextFieldProps } from "@/kit/form/TextField";
import { Input } from "@/kit/inputs/Input";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { amountText } from "./form/figures";

type AmountFieldProps = Omit<TextFieldProps, "isFirst" | "clean"> & { currency: string };

/** Takes an amount as the user's language writes it, and gives it to the form with a point. */
export function AmountField(props: AmountFieldProps) {
  const [frame, { currency, ...input }] = splitField<string, AmountFieldProps>(props);
  const locale = useLocale();
  const [typed, setTyped] = useState<string>();
  const toFormText = (text: string) => {
    const minor = /\d/.test(text) ? parseAmountToMinor(text, currency, locale, { allowNegative: true }) : null;
    return minor === null ? text : amountText(minor, currency);
  };
  /** "12.5" pounds reads "12.50", as it was typed; a whole price stays whole. */
  const withAllDecimals = (text: string) =>
    text.replace(/\.\d+$/, (fraction) => fraction.padEnd(currencyFractionDigits(currency) + 1, "0"));
  return (
    <Field {...frame}>
      {({ id, value = "", set, leave }) => (
        <Input
          {...input}
          id={id}
          inputMode="decimal"
          autoComplete="off"
          startIcon={<span aria-hidden>{currencySymbol(currency, locale)}</span>}
          value={
            typed !== undefined && toFormText(typed) === value
              ? typed
              : withAllDecimals(value).replace(".", localeSeparators(locale).decimal)
          }
          onChange={({ target }) => {
            setTyped(target.value);
            set(toFormText(target.value));
          }}
          onBlur={leave}
        />
      )}
    </Field>
  );
}
