interface LocalCurrency {
  currency: string;
  symbol: string;
}

const US_DOLLARS: LocalCurrency = { currency: "USD", symbol: "US$" };

const byCountry: Record<string, LocalCurrency | undefined> = {
  AU: { currency: "AUD", symbol: "AU$" },
  EU: { currency: "EUR", symbol: "€" },
  NZ: { currency: "NZD", symbol: "NZ$" },
  GB: { currency: "GBP", symbol: "£" },
  IN: { currency: "INR", symbol: "₹" },
  KE: { currency: "KES", symbol: "KSh" },
  CA: { currency: "CAD", symbol: "CA$" },
  ID: { currency: "IDR", symbol: "Rp" },
  PH: { currency: "PHP", symbol: "₱" },
  IS: { currency: "ISK", symbol: "kr" },
  TH: { currency: "THB", symbol: "฿" },
};

const EURO_COUNTRIES = "AT BE BG CY DE EE ES FI FR GR HR IE IT LT LU LV MT NL PT SI SK".split(" ");

/** The country of a language tag, or the likeliest one when it names none: DE for "de". */
function countryOf(tag: string): string {
  try {
    return new Intl.Locale(tag).maximize().region ?? "";
  } catch {
    return "";
  }
}

/** The currency to suggest to a user whose browser speaks the language of this tag. */
export function getLocalCurrency(languageTag: string = navigator.language): LocalCurrency {
  const country = countryOf(languageTag);
  return byCountry[EURO_COUNTRIES.includes(country) ? "EU" : country] ?? US_DOLLARS;
}
