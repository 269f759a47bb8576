/*
 * Lists the currencies banking works with and finds those of a country, after bringing the country
 * to the bank's spelling.
 */
import { findCountry } from "@/kernel/places/countries";

// prettier-ignore
export const BANKING_CURRENCIES: readonly string[] = [
  "AUD", "BDT", "BRL", "CAD", "CHF", "CNY", "CZK", "DKK", "EUR", "GBP", "HKD", "HUF", "IDR", "ILS", "INR", "JPY", "KES",
  "KRW", "LKR", "MXN", "MYR", "NOK", "NPR", "NZD", "PHP", "PKR", "PLN", "RON", "SEK", "SGD", "THB", "TRY", "USD", "VND",
  "ZAR",
];

/** A brand's country as the bank writes it. Brands keep the United Kingdom as "uk". */
export function bankCountryCode(country: string | null | undefined): string {
  // A missing country becomes "", and " uk " becomes "GB".
  const code = country?.trim().toUpperCase() ?? "";
  return code === "UK" ? "GB" : code;
}

export function currenciesForCountry(country: string | null | undefined): string[] {
  const code = bankCountryCode(country);
  const found = findCountry(code);
  // A code without a country entry gets a single currency: "EU" gives EUR, anything else USD.
  return found ? Object.keys(found.currencies) : [code === "EU" ? "EUR" : "USD"];
}
