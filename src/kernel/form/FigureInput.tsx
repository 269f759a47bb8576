import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Field, splitField } from "@/kit/form/Field";
import { useFirstFocus, type InputFieldProps } from "@/kit/form/TextField";
import { Input, type InputProps } from "@/kit/inputs/Input";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { localeSeparators, readFigure } from "@/kit/values/typed-figure";
import { currencySymbol } from "../format/currencies";
import { formatMinorForInput, readMajorAmount } from "../format/typed-amount";
import { useLocale } from "../format/useLocale";

interface Figure {
  /** For an amount, in major units. */
  currency?: string;
  /** For what is no money: how many it may have. None makes it whole. */
  decimals?: number;
  allowNegative?: boolean;
}

type Props = Figure &
  Omit<InputProps, "value" | "onChange" | "type" | "min" | "max" | "step"> & {
    /** "1250.5", "" for nothing, "NaN" for what can't be read. */
    value: string;
    onChange: (figure: string) => void;
    /** Gives the input buttons, which change the figure by so much, and never to below 0. */
    step?: number;
  };

/** A figure for records that hold texts: typed as the user's language writes it, handed on with a point. */
export function FigureInput({ currency, decimals = 0, allowNegative, value, onChange, step, ...input }: Props) {
  const locale = useLocale();
  const [typed, setTyped] = useState<string>();
  const isMoney = currency !== undefined;
  const digits = isMoney ? currencyFractionDigits(currency) : decimals;

  function read(text: string): string {
    if (!text.trim()) return "";
    const figure = isMoney ? readMajorAmount(text, currency, locale) : readFigure(text, locale, decimals);
    return figure === null || (figure.startsWith("-") && !allowNegative) ? "NaN" : figure;
  }

  /** "12.5" pounds read "12.50"; a whole price stays whole. */
  function write(figure: string): string {
    if (figure === "NaN") return "";
    const text = isMoney ? figure.replace(/\.\d+$/, (fraction) => fraction.padEnd(digits + 1, "0")) : figure;
    return text.replace(".", localeSeparators(locale).decimal);
  }

  function stepBy(direction: 1 | -1) {
    const next = (Number(value) || 0) + direction * step!;
    setTyped(undefined);
    onChange(String(Number(Math.max(0, next).toFixed(digits))));
  }

  return (
    <Input
      autoComplete="off"
      inputMode={allowNegative ? "text" : digits ? "decimal" : "numeric"}
      startIcon={currency && <span aria-hidden>{currencySymbol(currency, locale)}</span>}
      {...input}
      value={typed !== undefined && read(typed) === value ? typed : write(value)}
      onChange={({ target }) => {
        setTyped(target.value);
        onChange(read(target.value));
      }}
      onStep={step ? stepBy : undefined}
    />
  );
}

/** Said of a text that is no such figure. */
export function useFigureRefusal({ currency, decimals }: Figure): string {
  const { t } = useTranslation();
  const locale = useLocale();
  if (currency !== undefined)
    return t("form.amount", { example: formatMinorForInput(1250, currency, locale, { allDecimals: true }) });
  return decimals ? t("form.decimalNumber", { count: decimals }) : t("form.wholeNumber");
}

type FieldProps = Figure & Omit<InputFieldProps<string>, "type" | "min" | "max" | "step"> & { step?: number };

/** The same, bound to one text of the form. */
export function FigureTextField(props: FieldProps) {
  const [frame, { isFirst, onBlur, ...input }] = splitField<string, FieldProps>(props);
  const element = useFirstFocus<HTMLInputElement>(isFirst);
  const refusal = useFigureRefusal(input);
  return (
    <Field {...frame} check={(figure) => (figure === "NaN" ? refusal : frame.check?.(figure))}>
      {({ id, value, set, leave }) => (
        <FigureInput
          {...input}
          ref={element}
          id={id}
          name={frame.name}
          value={value ?? ""}
          onChange={set}
          onBlur={(event) => {
            leave();
            onBlur?.(event);
          }}
        />
      )}
    </Field>
  );
}
