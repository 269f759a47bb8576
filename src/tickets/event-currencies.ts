import { readRecord } from "@/kernel/api/loose-values";

/** A code, a currency, or a price in one. */
const codeOf = (item: unknown): string =>
  typeof item === "string" ? item : item ? codeOf(readRecord(item).currency) : "";

/** The currencies that an event sells in, its main one first. */
export function getEventCurrencyCodes(event?: { currency?: unknown; additionalCurrencies?: unknown }): string[] {
  const more = event?.additionalCurrencies;
  const all = [event?.currency, ...(Array.isArray(more) ? more : Object.keys(readRecord(more)))];
  return [...new Set(all.map((item) => codeOf(item).trim().toUpperCase()))].filter(Boolean);
}
