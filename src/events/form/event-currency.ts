import { currencySymbol } from "@/kernel/format/currencies";
import { findCountry } from "@/kernel/places/countries";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import type { EventCurrency } from "@/kernel/events/event";

export const toEventCurrency = (code: string): EventCurrency => ({
  currency: code,
  decimal_places: currencyFractionDigits(code),
  symbol: currencySymbol(code),
});

/** The country of a name or a code; brands write the United Kingdom as "uk". */
export const countryOf = (codeOrName: string | undefined) => findCountry(codeOrName?.replace(/^uk$/i, "gb"));

/** The codes of a country's currencies, its main one first. */
export const currenciesOf = (country: string | undefined): string[] =>
  Object.keys(countryOf(country)?.currencies ?? {});

/** The chosen codes as the event keeps them. A currency that it has already keeps its details. */
export const toAdditionalCurrencies = (codes: string[], held: Record<string, EventCurrency> = {}) =>
  Object.fromEntries(codes.map((code) => [code, held[code] ?? toEventCurrency(code)]));
