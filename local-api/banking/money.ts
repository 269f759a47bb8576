import { isCurrency, toDecimal, toMinor } from "../sales/figures.ts";
import { refuseInvalid } from "./wire.ts";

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
