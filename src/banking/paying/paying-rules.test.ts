/*
 * Checks the rules behind payments as plain functions, with no screen and no server: what a draft
 * must hold, which request it becomes, when a recurring payment falls due and what counts as paid
 * twice. Drafts and imported rows go in as somebody typed them, while bank records pass through
 * parse first. The schedule tests hand in a fixed day. Those about repeated payments count back
 * from the real clock, since isAmong is given no date.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { EventPayee } from "../event-payees";
import { newRow, payeeOf, prepareRequestOf, totalsOf } from "./builder/batch-draft";
import { addableRows, heldBy, plainAmount, stateOf, type PayoutImportRow } from "./builder/batch-import";
import { formatBatchDate } from "./payment-rules";
import { batchStanding, PayoutBatch } from "./payout-batch";
import { buildRecurringPaymentBody, firstDayFor, nextDayFrom, RecurringPayment } from "./recurring/recurring-payment";
import { validateRecurringDraft } from "./recurring/recurring-payment";
import type { RecurringPaymentDraft } from "./recurring/recurring-payment";
import { isAmong, type SettledTransfer, type Transfer } from "./transfers/transfer-service";

/**
 * A draft without problems on 10 January 2027, from which the tests below depart by a few fields.
 * The lower-case currency, the single decimal and the blank reference are there to show what the
 * request makes of them.
 */
const monthly: RecurringPaymentDraft = {
  beneficiaryId: "ben_1",
  amount: "250.5",
  currency: "gbp",
  reference: "  ",
  purpose: "venue",
  every: "month",
  weekday: "monday",
  monthDay: "31",
  startsOn: "2027-01-10",
  endsOn: "",
  eventId: "",
};

// The start may lie neither before today nor more than a year ahead, so 9 January 2027 and 11
// January 2028 both fail. Yen has no decimals, which makes 250.5 invalid. The last row has no day
// and ends before it starts, but neither matters for a payment made once.
test.each<[Partial<RecurringPaymentDraft>, string[]]>([
  [{}, []],
  [{ monthDay: "0" }, ["monthDay"]],
  [{ monthDay: "32" }, ["monthDay"]],
  [{ currency: "JPY" }, ["amountInvalid"]],
  [{ startsOn: "2027-01-09" }, ["startsOn"]],
  [{ startsOn: "2028-01-11" }, ["startsOn"]],
  [{ endsOn: "2027-01-09" }, ["endsOn"]],
  [{ endsOn: "2027-01-09", every: "once", monthDay: "" }, []],
])("a recurring payment with %j has the problems %j", (change, problems) => {
  const found = validateRecurringDraft({ ...monthly, ...change }, new Date(2027, 0, 10));
  expect(Object.values(found).filter(Boolean)).toEqual(problems);
});

// Where both separators occur, the last one marks the decimals. A lone point before three digits
// is ambiguous: in a file split by semicolons 1.500 means 1500, but between commas it stays as
// typed. So does 10k, which is not cut down to 10.
test.each([
  [",", "1,250.00", "1250"],
  [",", "1.250,50", "1250.5"],
  [",", "1.500", "1.500"],
  [";", "1.500", "1500"],
  [";", "12,50", "12.5"],
  [",", "10k", "10k"],
  [",", "£1,250.00", "1250"],
])("between %j, an imported amount of %s is sent as %s", (delimiter, cell, sent) =>
  expect(plainAmount(cell, delimiter, "GBP")).toBe(sent),
);

test("a payment made once has neither a day nor an end, and never converts", () => {
  expect(buildRecurringPaymentBody({ ...monthly, every: "once", endsOn: "2027-02-01" }, undefined)).toEqual({
    beneficiary_id: "ben_1",
    amount: "250.50",
    currency: "GBP",
    pay_from_currency: "GBP",
    purpose: "venue",
    every: "once",
    starts_on: "2027-01-10",
  });
});

test.each(["2027-00-10", "soon", ""])("%j is no day and stays as it is", (text) =>
  expect(formatBatchDate(text)).toBe(text),
);

test("a batch is summed by currency, and pays an event's payee only under that event", () => {
  const rows = [
    newRow({ amount: "0.10", currency: "GBP", owed: parse(EventPayee, { payee_id: "4" }), payFromCurrency: "GBP" }),
    newRow({ amount: "0.20", currency: "GBP", reference: " Own " }),
    newRow({ amount: "500", currency: "JPY", payFromCurrency: "GBP" }),
    newRow({ amount: "5k", currency: "EUR" }),
  ];
  // Summed in minor units, 10 + 20 = 30, where adding 0.1 and 0.2 as decimals would miss 0.3. Yen
  // has no smaller unit and stays 500, and the unreadable 5k gives no euro total at all.
  expect(totalsOf(rows)).toEqual([
    { amount: 30, currency: "GBP" },
    { amount: 500, currency: "JPY" },
  ]);
  const draft = { name: " Crew ", eventId: "107", when: "now" as const, payOn: "", rows: rows.slice(0, 3) };
  expect(prepareRequestOf(draft, "107").items).toMatchObject([
    { amount: "0.10", reference: "Crew", payee_id: "4", pay_from_currency: undefined },
    { reference: "Own" },
    { amount: "500", pay_from_currency: "GBP" },
  ]);
  expect(prepareRequestOf(draft, "101").items[0]?.payee_id).toBeUndefined();
});

// £280.00 is owed to ben_4. Paying that account settles it even with another sum, here 100.
// Another account settles it by the same sum, or by one in another currency, which can't be
// compared directly. £100.00 to ben_1 meets neither condition.
test.each([
  ["to their own account", "ben_4", "100", "GBP", "4"],
  ["to their agency", "ben_1", "280", "GBP", "4"],
  ["to their agency abroad", "ben_5", "320", "EUR", "4"],
  ["of another sum to somebody else", "ben_1", "100", "GBP", undefined],
])("whether a payment settles what an event owes: one %s", (_, beneficiaryId, amount, currency, payeeId) => {
  const owed = parse(EventPayee, { payee_id: "4", beneficiary_id: "ben_4", amount: "280.00", currency: "GBP" });
  expect(payeeOf(newRow({ owed, beneficiaryId, amount, currency }))?.payeeId).toBe(payeeId);
});

test("an ambiguous row is added once its recipient is chosen, unless something else is wrong with it", () => {
  const row: PayoutImportRow = {
    line: 2,
    input: {
      recipient: "Sam",
      amount: " 12.5",
      currency: "gbp",
      payFromCurrency: "Gbp",
      reference: "",
      purpose: "Staff",
      description: "",
    },
    errors: ["RECIPIENT_AMBIGUOUS"],
    matches: ["a", "b"].map((beneficiaryId) => ({ beneficiaryId, name: "Sam", bankHint: "" })),
    item: null,
  };
  expect(addableRows([row], {})).toEqual([]);
  expect(addableRows([row], { 2: "gone" })).toEqual([]);
  expect(addableRows([row], { 2: "b" })).toMatchObject([
    { beneficiaryId: "b", amount: "12.50", currency: "GBP", payFromCurrency: "", purpose: "staff" },
  ]);
  const guess = { ...row.input, beneficiaryId: "a", recipient: "Sam" };
  expect(addableRows([{ ...row, item: guess }], { 2: "b" })).toMatchObject([{ beneficiaryId: "b" }]);
  const broken = { ...row, errors: [...row.errors, "AMOUNT_INVALID"] };
  expect([stateOf(broken), addableRows([broken], { 2: "b" })]).toEqual(["error", []]);

  // The same file once more, with a payment of the same kind that is new.
  const batch = addableRows([row], { 2: "b" });
  const linesOf = (...file: Parameters<typeof heldBy>) =>
    Object.values(heldBy(...file)).map((payments) => [...payments.keys()]);
  expect(linesOf(batch, [row, { ...row, line: 3 }], { 2: "b", 3: "b" })).toEqual([[2], []]);
  expect(linesOf(batch, [row], { 2: "a" })).toEqual([[], []]);
  // In the same file, an invoice whose amount was mended is still one.
  const invoice = { ...row, line: 3, input: { ...row.input, reference: "Invoice 7" } };
  const mended = { ...invoice, input: { ...invoice.input, amount: "99" } };
  const choices = { 2: "b", 3: "b" };
  expect(linesOf(addableRows([row, invoice], choices), [row, mended], choices)).toEqual([[2], [3]]);
  expect(linesOf(addableRows([row, invoice], choices), [mended], choices)).toEqual([[], []]);
});

// Today is Wednesday, 20 January 2027. Day 1 has passed and moves to February, while day 31 is
// still to come. A chosen start keeps its month and takes the day from the schedule: 31 March with
// day 15 gives 15 March, and day 30 in February shrinks to the 28th. Without a day, or for a
// payment made once, the chosen date stands.
test.each([
  ["month", "1", "", "2027-02-01"],
  ["month", "31", "", "2027-01-31"],
  ["month", "15", "2027-03-31", "2027-03-15"],
  ["month", "30", "2027-02-10", "2027-02-28"],
  ["month", "", "2027-03-31", "2027-03-31"],
  ["week", "", "2027-01-19", "2027-01-22"],
  ["once", "1", "2027-03-31", "2027-03-31"],
] as const)("each %s on day %j after %j, first on %s", (every, monthDay, startsOn, first) => {
  const today = new Date(2027, 0, 20, 12);
  expect(firstDayFor({ every, weekday: "friday", monthDay, startsOn }, today)).toBe(first);
});

// The end itself is still a payable day: a Friday payment ending on the 22nd is made that day, and
// one ending on the 21st has no next day.
test.each([
  [{ every: "month", day: 1, starts_on: "2027-01-01" }, "2027-02-01"],
  [{ every: "week", day: "friday", starts_on: "2027-01-15", ends_on: "2027-01-22" }, "2027-01-22"],
  [{ every: "week", day: "friday", starts_on: "2027-01-15", ends_on: "2027-01-21" }, ""],
  [{ every: "once", starts_on: "2027-03-01" }, "2027-03-01"],
  [{ every: "quarter", day: "x", starts_on: "2027-01-01", ends_on: "2027-01-19" }, ""],
])("approved on 20 January, %o pays next on %j", (payment, next) => {
  expect(nextDayFrom(new Date(2027, 0, 20, 12), parse(RecurringPayment, { id: 1, ...payment }))).toBe(next);
});

// A shared invoice number makes two references the same however its prefix is written, even after
// 30 days. Different numbers or month names tell payments apart, also where both carry one
// customer number.
test.each([
  ["RE 4711", "Rechnung 4711", 5, true],
  ["BW-2291", "Invoice BW-2291", 5, true],
  ["RE 4711", "RE 4712", 5, false],
  ["Rent June 2027", "Rent July 2027", 5, false],
  ["Customer 88123, June", "Customer 88123, July", 30, false],
  ["INV-2044", "inv 2044", 30, true],
])("a payment for %j and one for %j, %i days later, seem to be the same: %s", (earlier, reference, days, isSame) => {
  const [beneficiaryId, amount] = ["ben_1", { amount: 21_200, currency: "GBP" }];
  const createdAt = new Date(Date.now() - days * 86_400_000).toISOString();
  const sent = { beneficiaryId, amount, reference: earlier, createdAt } as Transfer;
  expect(isAmong([sent], { beneficiaryId, reference }, amount)).toBe(isSame);
  expect(isAmong([sent], { beneficiaryId, reference }, { ...amount, amount: 21_300 })).toBe(false);
});

// An event on one side and none on the other is taken as the same for a recent payment, though the
// references differ. Two different events keep payments apart, unless both name one invoice. An
// earlier payment whose event is undefined isn't treated like one whose event is empty.
test.each([
  ["101", "", "Month end", 5, true],
  ["", "101", "Month end", 5, true],
  ["101", "102", "Month end", 5, false],
  ["", "", "Month end", 5, false],
  [undefined, "101", "Month end", 5, false],
  ["", "101", "Month end", 30, false],
  ["101", "101", "Residents", 5, true],
  ["101", "102", "Residents", 5, false],
  ["101", "102", "RE 12", 5, true],
])(
  "for event %j, and then %j, after %j %i days ago, seems to be the same: %s",
  (was, eventId, earlier, days, isSame) => {
    const [beneficiaryId, amount] = ["ben_1", { amount: 21_200, currency: "GBP" }];
    const createdAt = new Date(Date.now() - days * 86_400_000).toISOString();
    const isInvoice = earlier === "RE 12";
    const sent = { beneficiaryId, amount, reference: earlier, createdAt, eventId: was, isInvoice } as SettledTransfer;
    const reference = isInvoice ? earlier : "Residents";
    expect(isAmong([sent], { beneficiaryId, reference, eventId }, amount)).toBe(isSame);
  },
);

// Payments 7 and 14 days ago show a weekly habit, so one more today is expected. An extra one
// yesterday breaks it, and two on the same day don't make a habit. An invoice is owed once,
// whatever the rhythm.
test.each([
  [[7], "Wages", true],
  [[7, 14], "Wages", false],
  [[1, 7, 14], "Wages", true],
  [[7, 7], "Wages", true],
  [[7, 14], "RE 12", true],
])("what was paid %j days ago for %j seems to be paid once more: %s", (daysAgo, reference, isSame) => {
  const [beneficiaryId, amount] = ["ben_1", { amount: 21_200, currency: "GBP" }];
  const sent = daysAgo.map((days) => {
    const createdAt = new Date(Date.now() - days * 86_400_000).toISOString();
    return { beneficiaryId, amount, reference, createdAt, isInvoice: reference !== "Wages" } as SettledTransfer;
  });
  expect(isAmong(sent, { beneficiaryId, reference }, amount)).toBe(isSame);
});

// Upper case, camel case and underscores are read alike. The first payment stays pending in every
// row and the third column sets the second's status, so part_done with one paid counts as over
// although the other is pending.
test.each([
  ["READY", "ready"],
  ["awaitingApproval", "awaiting_approval"],
  ["in_progress", "sending"],
  ["prepared", "prepared"],
  ["approved", "prepared"],
  ["ACTION_REQUIRED", "prepared"],
  ["", "prepared"],
  ["draft", "prepared", "valid"],
  ["submitted", "sending", "PROCESSING"],
  ["part_done", "over", "paid"],
  ["closed", "over", "returned"],
  ["executed", "over"],
  ["partiallyPaid", "over"],
  ["rejected", "over"],
  ["canceled", "over"],
])("a batch that the bank calls %j is %s", (status, standing, payment = "pending") => {
  const batch = parse(PayoutBatch, { batch_id: "1", status, items: [{ status: "pending" }, { status: payment }] });
  expect(batchStanding(batch)).toBe(standing);
});
