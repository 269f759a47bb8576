/*
 * Checks the sums and paper rules for traders: what is due next, what a trader brings in, what was
 * paid beyond the fees and which papers to chase. The money cases are written as server answers
 * and parsed with the collection's own record, so its fallbacks take part. Amounts are in cents.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { paidBeyondFees, papersToChase, traderIncome, traderPaymentDue, traders, type Trader } from "./traders";

type Paying = Pick<Trader, "status" | "pitchFee" | "extras" | "invoices">;

/**
 * Leaving `fee` out gives no pitch fee at all, while 0 gives one that costs nothing. An invoice
 * without a purpose is read as one for fees.
 */
function paying({ fee, deposit, extras = [], invoices = [], status = "approved" }: Record<string, unknown>): Paying {
  const pitch_fee = fee === undefined ? null : { id: 1, price_cents: fee, deposit_cents: deposit, currency: "GBP" };
  return parse(traders.of, { id: 1, status, pitch_fee, extras, invoices });
}
const extra = (price_cents: number, quantity: number, currency = "GBP") => ({ price_cents, quantity, currency });

// A deposit is due alone and is capped by the fee, as with 30,000 against 20,000. Without one the
// extras are added: 20,000 + 2 × 1500 = 23,000.
test.each([
  ["a deposit without the extras", { fee: 20_000, deposit: 5000, extras: [extra(1500, 2)] }, "deposit", 5000, "GBP"],
  ["a deposit no higher than the fee", { fee: 20_000, deposit: 30_000 }, "deposit", 20_000, "GBP"],
  ["the fee with its extras", { fee: 20_000, extras: [extra(1500, 2)] }, "fees", 23_000, "GBP"],
  ["extras alone", { extras: [extra(1200, 2, "EUR")] }, "fees", 2400, "EUR"],
  [
    "the fee beside an invoice for their share of sales",
    { fee: 500, invoices: [{ purpose: "sales_share", status: "paid" }] },
    "fees",
    500,
    "GBP",
  ],
  ["what stands after a cancelled invoice", { fee: 500, invoices: [{ status: "void" }] }, "fees", 500, "GBP"],
])("a trader owes %s", (_, given, purpose, amount, currency) => {
  expect(traderPaymentDue(paying(given))).toEqual({ purpose, amount, currency, others: [] });
});

test("extras in another currency are named beside what is due, not added to it", () => {
  const others = [{ amount: 900, currency: "EUR" }];
  const due = { purpose: "fees", currency: "GBP", others };
  expect(traderPaymentDue(paying({ fee: 500, extras: [extra(900, 1, "EUR")] }))).toEqual({ ...due, amount: 500 });
  // The GBP total of 0 is dropped, so EUR becomes what is due instead of one of the others.
  const free = traderPaymentDue(paying({ fee: 0, extras: [extra(900, 1, "EUR")] }));
  expect(free).toEqual({ purpose: "fees", amount: 900, currency: "EUR", others: [] });
});

test.each([
  ["nothing costs anything", { fee: 0 }],
  ["an invoice stands", { fee: 500, invoices: [{ status: "void" }, { status: "open" }] }],
])("a trader owes nothing when %s", (_, given) => {
  expect(traderPaymentDue(paying(given))).toBeNull();
});

const invoice = (purpose: string, amount_cents: number, status = "paid") => ({
  purpose,
  amount_cents,
  status,
  currency: "GBP",
});

// The two numbers are the whole amount and the part paid. A deposit invoice doesn't fix the fees,
// so the larger of 500 and 100 counts; a fees invoice does, so 500 stands against a fee of 700.
// For a declined trader only paid invoices count.
test.each([
  ["their fees until they are invoiced", { fee: 500 }, 500, 0],
  ["their fees while only the deposit is", { fee: 500, invoices: [invoice("deposit", 100)] }, 500, 100],
  ["what was invoiced, though the fee has risen", { fee: 700, invoices: [invoice("fees", 500)] }, 500, 500],
  [
    "their share beside it",
    { fee: 500, invoices: [invoice("fees", 500), invoice("sales_share", 30, "open")] },
    530,
    500,
  ],
  [
    "what they have paid and no more, once they have left",
    { fee: 500, invoices: [invoice("deposit", 100)], status: "declined" },
    100,
    100,
  ],
])("a trader brings %s", (_, given, amountCents, paidCents) => {
  expect(traderIncome(paying(given))).toEqual([{ currency: "GBP", amountCents, paidCents }]);
});

test("whoever has moved to a cheaper pitch has paid more than their fees", () => {
  // The sales share of 900 is left out: 500 less 300 gives 200, while 500 less 600 is below zero
  // and dropped.
  const invoices = [invoice("fees", 500), invoice("sales_share", 900)];
  expect(paidBeyondFees(paying({ fee: 300, invoices }))).toEqual([{ currency: "GBP", amount: 200 }]);
  expect(paidBeyondFees(paying({ fee: 600, invoices }))).toEqual([]);
});

test("a paper that runs out before the event is still to chase, until a newer one has come", () => {
  const paper = (label: string, expiresOn: string | null, status = "checked") => ({ label, status, expiresOn });
  const owed = [paper("Insurance", "2027-01-03"), paper("Gas", null, "missing")];
  const fine = [paper("Hygiene", "2027-01-07"), paper("Menu", null)];
  const labelsOf = (papers: typeof owed) => papersToChase(papers, "2027-01-07 19:00:00").map(({ label }) => label);
  expect(labelsOf([...owed, ...fine])).toEqual(["Insurance", "Gas"]);
  // The newer paper settles its label, so the older one isn't chased though it still runs out.
  expect(labelsOf([...owed, paper("Insurance", "2028-01-03", "received")])).toEqual(["Gas"]);
  // An end at midnight counts towards the day before, so a paper that expires on the 7th still
  // holds.
  expect(papersToChase(fine, "2027-01-08 00:00:00")).toEqual([]);
});
