// By ISO 4217, as the API counts minor units. What page engines answer changes with their version: newer ones drop the
// decimals that a country rarely writes (HUF, IDR), which would make amounts a hundred times too large.
const digits: Record<string, number | undefined> = {};
for (const code of "BIF CLP DJF GNF ISK JPY KMF KRW PYG RWF UGX UYI VND VUV XAF XOF XPF".split(" ")) digits[code] = 0;
for (const code of "BHD IQD JOD KWD LYD OMR TND".split(" ")) digits[code] = 3;

/** How many digits a currency has after its decimal mark: 2 for EUR, 0 for JPY, 3 for KWD. */
export const currencyFractionDigits = (currency: string): number => digits[currency.toUpperCase()] ?? 2;
