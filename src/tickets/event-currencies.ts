import { readRecord } from "@/kernel/api/loose-values";
import type { CurrencyPrice } from "./ticket-type";

/** A code, a currency, or a price in one. */
const codeOf = (item: unknown): string =>
  typeof item === "string" ? item : item ? codeOf(readRecord(item).currency) : "";

type Selling = { currency?: unknown; additionalCurrencies?: unknown };

/** The currencies that an event sells in, its main one first. */
export function getEventCurrencyCodes(event?: Selling): string[] {
  const more = event?.additionalCurrencies;
  const all = [event?.currency, ...(Array.isArray(more) ? more : Object.keys(readRecord(more)))];
  return [...new Set(all.map((item) => codeOf(item).trim().toUpperCase()))].filter(Boolean);
}

/** The prices in an event's additional currencies. One that it no longer sells in keeps its price, but nobody pays it. */
export function additionalPrices(event: Selling, prices: CurrencyPrice[] = []): CurrencyPrice[] {
  const [, ...codes] = getEventCurrencyCodes(event);
  return prices.filter(({ currency, faceValue }) => faceValue && codes.includes(currency.toUpperCase()));
}
