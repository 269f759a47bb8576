// The bank writes amounts as decimal text in major units. Here they are whole minor units, as everywhere.
import { readRecord, readText } from "@/kernel/api/loose-values";
import { field } from "@/kernel/api/record";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { formatMinorForInput, parseAmountToMinor } from "@/kernel/format/typed-amount";
import { getFormat } from "@/kernel/format/useFormat";

export interface Money {
  amount: number;
  currency: string;
}

/** An amount and a currency as the bank sent them; null where they are no money, which is never shown as zero. */
export function readMoney(decimal: unknown, code: unknown): Money | null {
  const currency = readText(code)?.toUpperCase();
  const amount = currency ? decimalToMinor(typeof decimal === "number" ? decimal : readText(decimal), currency) : null;
  return currency && amount !== null ? { amount, currency } : null;
}

/** A record's field that the bank writes as `{ amount: "250.00", currency: "GBP" }`. */
export const money = field((value) => readMoney(readRecord(value).amount, readRecord(value).currency));

/** The same where it may also come plain, in a currency that is known. */
export const moneyIn = (currency: string) =>
  field((value) => readMoney(readText(value) ?? readRecord(value).amount, readRecord(value).currency ?? currency));

/** The same for a list, such as totals by currency. */
export const moneyList = field((value) =>
  (Array.isArray(value) ? value : []).flatMap((each) => readMoney(each?.amount, each?.currency) ?? []),
);

/** "£250.00", or "—". */
export const formatBankingMoney = (value: Money | null | undefined, form?: Intl.NumberFormatOptions): string =>
  getFormat().money(value?.amount, value?.currency, form);

/** What was typed, in minor units; null unless it is an amount above zero that the currency can hold. */
export const parseBankingAmount = (typed: string, currency: string, locale = getFormat().locale): number | null =>
  parseAmountToMinor(typed, currency, locale) || null;

/** What was typed, as a request carries it: "250.00". */
export function toWireAmount(typed: string, currency: string): string | null {
  const minor = parseBankingAmount(typed, currency);
  return minor === null ? null : minorToDecimal(minor, currency);
}

/** The text with which an `AmountField` starts. */
export const toTypedAmount = (value: Money | null | undefined): string =>
  value ? formatMinorForInput(value.amount, value.currency, getFormat().locale, { allDecimals: true }) : "";
