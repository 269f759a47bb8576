/*
 * Offers a choice between currency codes, either as a row of segments or as a dropdown. Both work
 * on plain options made from the codes, and `choose` turns the chosen code back into the caller's
 * own record before reporting it.
 */
import { useTranslation } from "react-i18next";
import { SegmentedSwitch } from "../inputs/SegmentedSwitch";
import { Select } from "./Select";

interface CurrencySelectorProps<Currency extends { currency: string }> {
  showCurrencySelector?: boolean;
  currencyOptions: readonly Currency[];
  value?: { currency: string } | null;
  onChange: (currency: Currency) => void;
  variant?: "segmented" | "dropdown";
  size?: "default" | "compact";
}

export function CurrencySelector<Currency extends { currency: string }>({
  showCurrencySelector = true,
  currencyOptions,
  value,
  onChange,
  variant = "segmented",
  size = "default",
}: CurrencySelectorProps<Currency>) {
  const { t } = useTranslation();
  // The empty element still takes a place in the layout around it.
  if (!showCurrencySelector) return <div />;

  const options = currencyOptions.map(({ currency }) => ({ value: currency, label: currency }));
  // Without a value, or with one that isn't offered, the first option is displayed as chosen;
  // `onChange` isn't called for that.
  const chosen = options.find((option) => option.value === value?.currency) ?? options[0];
  const choose = (code?: string) => {
    // The record may carry more than its code, so the caller gets it whole. An unknown or missing
    // code reports nothing.
    const record = currencyOptions.find(({ currency }) => currency === code);
    if (record) onChange(record);
  };
  const isCompact = size === "compact";
  // The 0 keeps an empty list from giving -Infinity. Three letters make a compact width of 4.8ch +
  // 2.75rem, otherwise 3.75ch + 3.75rem.
  const letters = Math.max(0, ...options.map(({ label }) => label.length));

  return (
    <div className="tw:w-fit tw:max-w-full">
      {variant === "segmented" ? (
        <SegmentedSwitch
          ariaLabel={t("currency")}
          isAutoWidth
          size={isCompact ? "small" : "medium"}
          options={options}
          value={chosen?.value}
          onChange={choose}
        />
      ) : (
        <Select
          ariaLabel={t("currency")}
          size={isCompact ? "xs" : "sm"}
          style={{ width: isCompact ? `calc(${letters * 1.6}ch + 2.75rem)` : `calc(${letters * 1.25}ch + 3.75rem)` }}
          options={options}
          value={chosen}
          onChange={(option) => choose(option?.value)}
        />
      )}
    </div>
  );
}
