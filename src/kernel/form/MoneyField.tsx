import { useTranslation } from "react-i18next";
import { FigureField } from "@/kit/form/FigureField";
import type { InputFieldProps } from "@/kit/form/TextField";
import { currencySymbol } from "../format/currencies";
import { formatMinorForInput, parseAmountToMinor } from "../format/typed-amount";
import { useLocale } from "../format/useLocale";

type Props = InputFieldProps<number | null> & { currency: string; allowNegative?: boolean; unreadable?: string };

/** An amount in minor units, or null, typed as the user's language writes it and with the currency's digits. */
export function MoneyField({ currency, allowNegative, ...rest }: Props) {
  const { t } = useTranslation();
  const locale = useLocale();
  const write = (minor: number) => formatMinorForInput(minor, currency, locale, { allDecimals: true });
  return (
    <FigureField
      startIcon={<span aria-hidden>{currencySymbol(currency, locale)}</span>}
      unreadable={t("form.amount", { example: write(1250) })}
      {...rest}
      read={(text) => (/\d/.test(text) ? parseAmountToMinor(text, currency, locale, { allowNegative }) : null)}
      write={write}
    />
  );
}
