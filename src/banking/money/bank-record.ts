import { readRecord, readText } from "@/kernel/api/loose-values";
import { record, type Schema } from "@/kernel/api/record";
import { camelCase } from "@/kit/values/camel-case";
import { money } from "./amounts";

const amountBeside = (currency: string) => currency.replace(/currency$/, "amount").replace(/Currency$/, "Amount");

/** `"fee_amount": "2.00", "fee_currency": "GBP"` becomes `"fee_amount": { "amount": "2.00", "currency": "GBP" }`. */
function withMoney(value: unknown, isInOwnCurrency: (name: string) => boolean): Record<string, unknown> {
  const sent = readRecord(value);
  const amounts: Record<string, unknown> = {};
  function add(name: string, currency: unknown): void {
    // One that is a record names its currency itself.
    if (readText(sent[name]) !== undefined) amounts[name] = { amount: sent[name], currency };
  }
  const names = Object.keys(sent);
  for (const name of names.filter(isInOwnCurrency)) add(name, sent.currency);
  for (const name of names.filter((each) => /currency$/i.test(each))) add(amountBeside(name), sent[name]);
  return { ...sent, ...amounts };
}

type Fields = Record<string, Schema<unknown>>;
type Options<Of extends Fields> = Parameters<typeof record<Of>>[1] & {
  /** All its plain amounts are in its `currency`, but for those that have one of their own beside them. */
  hasOneCurrency?: boolean;
};

/** A `record` whose `money` may also come as a plain amount with its currency beside it, as the bank takes it. */
export function bankRecord<Of extends Fields>(fields: Of, { hasOneCurrency = false, ...options }: Options<Of> = {}) {
  const read = record(fields, options);
  const isInOwnCurrency = (name: string) => hasOneCurrency && fields[camelCase(name)] === money;
  const run: (typeof read)["~run"] = ({ value }, config) =>
    read["~run"]({ value: withMoney(value, isInOwnCurrency) }, config);
  return { ...read, "~run": run };
}
