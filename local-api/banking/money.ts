import { toDecimal, toMinor } from "../sales/figures.ts";
import { refuseInvalid } from "./wire.ts";

/** What a dollar buys of each currency that the bank deals in. */
// prettier-ignore
export const PER_DOLLAR: Record<string, number> = {
  AED: 3.67, AUD: 1.52, BDT: 119, BRL: 5.6, CAD: 1.37, CHF: 0.88, CNY: 7.2, CZK: 23, DKK: 6.86, EUR: 0.92, GBP: 0.8, HKD: 7.8,
  HUF: 365, IDR: 15_800, ILS: 3.7, INR: 84, JPY: 150, KES: 129, KRW: 1380, LKR: 295, MXN: 19, MYR: 4.4, NOK: 10.8,
  NPR: 134, NZD: 1.66, PHP: 57, PKR: 278, PLN: 3.95, RON: 4.58, SEK: 10.6, SGD: 1.33, THB: 34, TRY: 34.5, USD: 1,
  VND: 25_200, ZAR: 18,
};

export const isCurrency = (code: unknown): code is string =>
  typeof code === "string" && Object.hasOwn(PER_DOLLAR, code);

/** `amount` is in minor units. */
export interface Money {
  amount: number;
  currency: string;
}

/** As the bank writes money: 25000 GBP as `{ amount: "250.00", currency: "GBP" }`. */
export const toMoney = ({ amount, currency }: Money) => ({ amount: toDecimal(amount, currency), currency });

/** "250.5" GBP as 25050; null for what isn't above zero or has more decimals than its currency. */
export function parseAmount(decimal: unknown, currency: unknown): number | null {
  const [text, fraction = ""] = /^\d{1,12}(?:\.(\d+))?$/.exec(String(decimal)) ?? [];
  if (!text || !isCurrency(currency)) return null;
  const digits = toDecimal(0, currency).split(".")[1]?.length ?? 0;
  return (fraction.length <= digits && toMinor(Number(text), currency)) || null;
}

/** The money that a request names; else it is refused at that field. */
export function readMoney(decimal: unknown, currency: unknown, field = "amount"): Money {
  const amount = parseAmount(decimal, currency);
  refuseInvalid({ currency: !isCurrency(currency) && "Choose a currency we can pay in" });
  refuseInvalid({ [field]: !amount && "Enter an amount above zero, with no more decimals than its currency uses" });
  return { amount: amount!, currency: currency as string };
}

/** One sum for each currency. */
export function totalsByCurrency(amounts: readonly Money[]): Money[] {
  const totals = new Map<string, number>();
  for (const { amount, currency } of amounts) totals.set(currency, (totals.get(currency) ?? 0) + amount);
  return [...totals].map(([currency, amount]) => ({ amount, currency }));
}
