// Forms hold numbers as texts. An amount is in major units with a point ("12.5"), whatever the user's language writes.
import type { Event } from "@/kernel/events/event";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { parseAmountToMinor } from "@/kernel/format/typed-amount";
import type { CurrencyPrice } from "../ticket-type";

export const DEFAULT_CURRENCY = "USD";

export type Translate = (key: string, values?: Record<string, unknown>) => string;

/** Minor units; null for a blank and for what is no amount of this currency. */
export function readAmount(text: string, currency: string): number | null {
  const plain = text.trim();
  if (!/^-?(\d+\.?\d*|\.\d+)$/.test(plain)) return null;
  const withoutLastZeros = plain.includes(".") ? plain.replace(/0+$/, "") : plain;
  return parseAmountToMinor(withoutLastZeros, currency, "en", { allowNegative: true });
}

export function amountText(minor: number | string | null | undefined, currency: string): string {
  if (minor === null || minor === undefined || minor === "") return "";
  const text = minorToDecimal(Number(minor), currency);
  return text.includes(".") ? text.replace(/\.?0+$/, "") : text;
}

/** A whole number; null for a blank and for anything else. */
export const readCount = (text: string | number): number | null =>
  /^-?\d{1,15}$/.test(String(text).trim()) ? Number(text) : null;

export const countText = (count: number | string | null | undefined): string => String(count ?? "");

/** One of the event's currencies: its code and its sign. */
export interface CurrencyOption {
  value: string;
  label: string;
}

export interface CurrencyPriceValues {
  currency: string;
  faceValue: string;
  guestPrice?: string;
}

/** The event's currencies beside its own. The API writes an empty record of them as a list. */
export function additionalCurrencyOptions({ additionalCurrencies, currency }: PricedEvent): CurrencyOption[] {
  if (Array.isArray(additionalCurrencies)) return [];
  return Object.entries(additionalCurrencies ?? {})
    .filter(([code]) => code !== currency?.currency)
    .map(([code, details]) => ({ value: code, label: details?.symbol || code }));
}

type PricedEvent = Pick<Event, "currency" | "additionalCurrencies">;

/** One entry per additional currency, in their order, with the prices that are known. */
export function pricesPerCurrency(
  options: readonly CurrencyOption[],
  known: readonly CurrencyPriceValues[],
): CurrencyPriceValues[] {
  return options.map(
    ({ value }) => known.find(({ currency }) => currency === value) ?? { currency: value, faceValue: "" },
  );
}

export const toCurrencyPriceValues = (prices: readonly CurrencyPrice[] | null | undefined): CurrencyPriceValues[] =>
  (prices ?? [])
    .filter(({ currency }) => currency)
    .map(({ currency, faceValue, guestPrice }) => ({
      currency,
      faceValue: amountText(faceValue, currency),
      ...(typeof guestPrice === "number" && { guestPrice: amountText(guestPrice, currency) }),
    }));

export const toCurrencyPrices = (prices: readonly CurrencyPriceValues[]): CurrencyPrice[] =>
  prices.map(({ currency, faceValue, guestPrice }) => ({
    currency,
    faceValue: readAmount(faceValue, currency) ?? 0,
    ...(guestPrice && { guestPrice: readAmount(guestPrice, currency) }),
  }));
