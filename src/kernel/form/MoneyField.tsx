import { useTranslation } from "react-i18next";
import { FigureField } from "@/kit/form/FigureField";
import type { InputFieldProps } from "@/kit/form/TextField";
import { currencySymbol } from "../format/currencies";
import { decimalToMinor, minorToDecimal } from "../format/minor-units";
import { formatMinorForInput, parseAmountToMinor } from "../format/typed-amount";
import { useLocale } from "../format/useLocale";

type Props = InputFieldProps<number | null> & {
  currency: string;
  allowNegative?: boolean;
  /** Rounds an amount with more digits than the currency has, which is refused otherwise. */
  rounds?: boolean;
  /** For a record that holds 12.5 where others hold 1250. */
  inMajorUnits?: boolean;
  unreadable?: string;
};

/** An amount in minor units, or null, typed as the user's language writes it and with the currency's digits. */
export function MoneyField({ currency, allowNegative, rounds, inMajorUnits, ...rest }: Props) {
  const { t } = useTranslation();
  const locale = useLocale();
  const write = (minor: number | null) => formatMinorForInput(minor, currency, locale, { allDecimals: true });
  function read(text: string): number | null {
    if (!/\d/.test(text.normalize("NFKC"))) return null;
    const minor = parseAmountToMinor(text, currency, locale, { allowNegative, rounds });
    return minor !== null && inMajorUnits ? Number(minorToDecimal(minor, currency)) : minor;
  }
  return (
    <FigureField
      startIcon={<span aria-hidden>{currencySymbol(currency, locale)}</span>}
      unreadable={t("form.amount", { example: write(1250) })}
      {...rest}
      read={read}
      write={(value) => write(inMajorUnits ? decimalToMinor(value, currency) : value)}
    />
  );
}
