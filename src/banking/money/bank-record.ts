import { readRecord, readText } from "@/kernel/api/loose-values";
import { record, type Schema } from "@/kernel/api/record";

const amountBeside = (currency: string) => currency.replace(/currency$/, "amount").replace(/Currency$/, "Amount");

/** `"fee_amount": "2.00", "fee_currency": "GBP"` becomes `"fee_amount": { "amount": "2.00", "currency": "GBP" }`. */
function withMoney(value: unknown): Record<string, unknown> {
  const sent = readRecord(value);
  const money: Record<string, unknown> = {};
  for (const [name, currency] of Object.entries(sent)) {
    const amount = sent[amountBeside(name)];
    // One that is a record names its currency itself.
    if (/currency$/i.test(name) && readText(amount) !== undefined) money[amountBeside(name)] = { amount, currency };
  }
  return { ...sent, ...money };
}

/** A `record` whose `money` may also come as a plain amount with its currency beside it, as the bank takes it. */
export function bankRecord<Of extends Record<string, Schema<unknown>>>(
  fields: Of,
  options?: Parameters<typeof record<Of>>[1],
) {
  const read = record(fields, options);
  const run: (typeof read)["~run"] = ({ value }, config) => read["~run"]({ value: withMoney(value) }, config);
  return { ...read, "~run": run };
}
