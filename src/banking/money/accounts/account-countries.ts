/**
 * Holds which currencies an account can receive in each country by local or SWIFT transfer, and
 * answers the form's two questions from that one table: the currencies of a country, and the
 * methods for a currency there.
 */
type TransferMethod = "LOCAL" | "SWIFT";

/** Where an account can be opened, and the currencies that it can receive by each method. */
export const globalAccountCountries: Record<string, Partial<Record<TransferMethod, string>>> = {
  AE: { LOCAL: "AED" },
  AU: { LOCAL: "AUD" },
  CA: { LOCAL: "CAD" },
  DE: { LOCAL: "EUR" },
  DK: { LOCAL: "DKK EUR", SWIFT: "AED AUD CAD CHF CNY CZK GBP HKD HUF ILS JPY MXN NOK NZD PLN RON SEK SGD USD ZAR" },
  EE: { LOCAL: "EUR" },
  GB: { LOCAL: "GBP", SWIFT: "GBP" },
  HK: { LOCAL: "CNY EUR HKD USD", SWIFT: "AUD CAD CHF CNY EUR GBP HKD JPY NZD SGD USD" },
  ID: { LOCAL: "IDR" },
  IL: { LOCAL: "ILS" },
  MX: { LOCAL: "MXN" },
  NL: { LOCAL: "EUR" },
  NZ: { LOCAL: "NZD" },
  PH: { LOCAL: "PHP" },
  PL: { LOCAL: "PLN" },
  SG: { LOCAL: "SGD", SWIFT: "AUD CAD CHF CNY EUR GBP HKD JPY NOK NZD SEK SGD USD" },
  US: { LOCAL: "USD", SWIFT: "USD" },
};

/**
 * The order matters: LOCAL first puts local currencies on top and makes LOCAL the form's default
 * method where both exist.
 */
const METHODS = ["LOCAL", "SWIFT"] as const;

/**
 * Sorted by code. An unknown country, the form's empty one included, or a method it lacks gives an
 * empty list.
 */
const receivedBy = (country: string, method: TransferMethod) =>
  globalAccountCountries[country]?.[method]?.split(" ").toSorted() ?? [];

/** Those with local details first. */
export const currenciesForGlobalAccountCountry = (country: string): string[] => [
  ...new Set(METHODS.flatMap((method) => receivedBy(country, method))),
];

/**
 * In DK, EUR gives LOCAL alone and USD gives SWIFT alone; in GB, GBP gives both.
 */
export const transferMethodsFor = (country: string, currency: string): TransferMethod[] =>
  METHODS.filter((method) => receivedBy(country, method).includes(currency));
