interface NumberSeparators {
  thousands: string;
  decimal: string;
}

const SEPARATORS = {
  US: { thousands: ",", decimal: "." },
  EU: { thousands: ".", decimal: "," },
  SPACED: { thousands: "\u00a0", decimal: "," },
  SWISS: { thousands: "’", decimal: "." },
} satisfies Record<string, NumberSeparators>;

const currenciesOf = {
  EU: "EUR € DKK BRL R$ IDR Rp TRY ₺ ARS CLP COP ISK RON VND ₫",
  SPACED: "SEK NOK kr PLN zł CZK Kč HUF Ft RUB ₽ UAH ₴",
  SWISS: "CHF",
};

/** The marks that amounts of a currency are written with where it is at home, by its code or else its sign. */
export function currencySeparators(code?: string | null, symbol?: string | null): NumberSeparators {
  const wanted = code?.toUpperCase() || symbol || "";
  const preset = (["EU", "SPACED", "SWISS"] as const).find((name) => currenciesOf[name].split(" ").includes(wanted));
  return SEPARATORS[preset ?? "US"];
}

interface SeparatedNumber {
  value: number;
  /** Without it the fraction is cut off. */
  float?: boolean;
  floatPrecision?: number;
  separators?: NumberSeparators;
}

/** −1234.5 as "-1,234.50". */
export function formatNumberWithSeparators({
  value,
  float = true,
  floatPrecision = 2,
  separators = SEPARATORS.US,
}: SeparatedNumber): string {
  const digits = float ? floatPrecision : 0;
  return (float ? value : Math.trunc(value))
    .toLocaleString("en-US", { minimumFractionDigits: digits, maximumFractionDigits: digits, signDisplay: "negative" })
    .replace(/[,.]/g, (mark) => (mark === "," ? separators.thousands : separators.decimal));
}
