/*
 * Checks that money comes out the same whether the bank nests it with its currency or sends a
 * plain amount beside one, and that a record's own id is found under either name.
 */
import { expect, test } from "vitest";
import { id, parse, readAnswer, text } from "@/kernel/api/record";
import { bankRecord } from "./bank-record";
import { EventPayee } from "../event-payees";
import { money } from "./amounts";
import { FinancialProfileApplication, ProviderRequest } from "../opening/profile";

/**
 * Without `hasOneCurrency`, `currency` belongs to `amount` alone, and `feeAmount` would need a
 * `fee_currency`.
 */
const Fee = bankRecord({ id, amount: money, feeAmount: money });
const pounds = { amount: 20_000, currency: "GBP" };

// Where both forms come at once, the nested GBP wins over the EUR beside it.
test.each([
  ["as one", { amount: { amount: "200.00", currency: "GBP" } }, pounds],
  ["beside its currency", { amount: "200.00", currency: "GBP" }, pounds],
  ["in both forms", { amount: { amount: "200.00", currency: "GBP" }, currency: "EUR" }, pounds],
  ["without a currency", { amount: "200.00" }, null],
  ["left open", { amount: null, currency: "GBP" }, null],
])("an amount that comes %s", (_, sent, amount) =>
  expect(parse(Fee, { id: 1, ...sent })).toEqual({ id: "1", amount, feeAmount: null }),
);

test("plain amounts of a record in one currency are in that, and nothing else is taken for money", () => {
  const Statement = bankRecord({ name: text, sales: money, paidOut: money, fee: money }, { hasOneCurrency: true });
  // The name looks like a number on purpose: it is declared as text, so it must not be paired with
  // the currency.
  const sent = { currency: "GBP", name: "7", sales: "200.00", paid_out: { amount: "1.50", currency: "EUR" } };
  const read = { name: "7", sales: pounds, paidOut: { amount: 150, currency: "EUR" }, fee: null };
  expect(parse(Statement, sent)).toEqual(read);
  // Without the shared currency the plain `sales` is null, while `paidOut` keeps the EUR that it
  // names itself.
  expect(parse(Statement, { ...sent, currency: undefined })).toEqual({ ...read, sales: null });
});

test("each amount has its own currency, also in an envelope", () => {
  // The amount is a number in major units here, so 200 is read as 20,000 pence.
  const payment = { id: 1, amount: 200, currency: "GBP", fee_amount: "1.50", fee_currency: "EUR" };
  expect(readAnswer(Fee, { data: { payment } })).toMatchObject({
    amount: pounds,
    feeAmount: { amount: 150, currency: "EUR" },
  });
});

test.each([
  ["payee_id", EventPayee],
  ["request_id", ProviderRequest],
  ["profile_id", FinancialProfileApplication],
])("a record's own id comes as %s or as id", (name, of) =>
  expect(parse<unknown>(of, { [name]: "7" })).toEqual(parse<unknown>(of, { id: "7" })),
);
