/*
 * Formats the amount held in one currency and, if other currencies hold amounts too, adds an info
 * button whose tooltip lists them. No amounts are converted or added up across currencies.
 */
import { Info } from "lucide-react";
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { amountInCurrency, otherCurrencyBuckets, type MoneyMap } from "./brand-customer";

/** The amount in one currency, with the other currencies behind an icon. */
export function MultiCurrencyAmount({ buckets, currency }: { buckets: MoneyMap; currency: string }) {
  const { t } = useTranslation("customers");
  const format = useFormat();
  // Each amount is converted with its own code, because currencies differ in their number of
  // decimals.
  const money = (amount: number, code: string) => format.money(decimalToMinor(amount, code), code);
  const others = otherCurrencyBuckets(buckets, currency);
  const label = t("table.otherCurrencies");
  const tooltip = (
    <>
      <div className="tw:font-medium">{label}</div>
      {others.map((other) => (
        <div key={other.currency} className="tw:flex tw:justify-between tw:gap-4 tw:tabular-nums">
          <span>{other.currency}</span>
          <span>{money(other.amount, other.currency)}</span>
        </div>
      ))}
    </>
  );
  // For { GBP: 4, EUR: 2, USD: 0 } shown in GBP, the text is 4 pounds and the tooltip lists only
  // EUR. A currency missing from the buckets shows as zero.
  return (
    <span className="tw:inline-flex tw:items-center tw:gap-1.5 tw:tabular-nums">
      {money(amountInCurrency(buckets, currency), currency)}
      {others.length > 0 && (
        <OverlayTrigger tooltip={tooltip}>
          <button type="button" aria-label={label} className="tw:touch-area tw:text-ink-faint">
            <Info aria-hidden size={14} />
          </button>
        </OverlayTrigger>
      )}
    </span>
  );
}
