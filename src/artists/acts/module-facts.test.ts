/*
 * Checks the pure helpers behind an artist's profile and the artist drafts: task and readiness
 * counts, the two parts of a fee, the kind of stay, and what a draft holds. Acts are built by
 * parsing a small object through the artists' record, so the amounts sent in cents reach the
 * helpers as decimals. Due dates are counted back from today, which keeps the overdue cases true
 * on whatever day the tests run.
 */
import { format, subDays } from "date-fns";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { artists } from "../artists";
import { entryOf, isEmptyDraft, newDraft, problemsOf, selectedAfterRemoval } from "./artist-drafts";
import { feeParts, readiness, taskCounts, travelFacts } from "./module-facts";

const day = (daysAgo: number) => format(subDays(new Date(), daysAgo), "yyyy-MM-dd");
/**
 * `sent` is spread last, so a case can replace the id or currency. The id "1" is what a payment's
 * `payableId` must equal to count for this act.
 */
const act = (sent: object) => parse(artists.of, { id: "1", feeCurrency: "GBP", ...sent });

test("a task is overdue from the day after it was due, and a done one never", () => {
  const tasks = [
    { done: false, dueDate: day(1) },
    { done: false, dueDate: day(0) },
    { done: false, dueDate: null },
    { done: true, dueDate: day(9) },
  ];
  // Three tasks are open, but only yesterday's is overdue: today's isn't past yet and the third
  // has no date.
  expect(taskCounts(tasks)).toEqual({ open: 3, overdue: 1 });
});

test("readiness counts each source document once", () => {
  const items = [
    { status: "done" as const, sourceDocumentId: "7" },
    { status: "done" as const, sourceDocumentId: "7" },
    { status: "todo" as const, sourceDocumentId: null },
  ];
  // Two of three is 66.7, rounded to 67. Document 7 is named by two items yet counts once, and no
  // item names document 8.
  expect(readiness(items, ["7", "8"])).toEqual({ total: 3, done: 2, percent: 67, sourceCount: 1 });
  expect(readiness([], []).percent).toBe(0);
});

test("a deposit is overdue until it is paid, and only where there is one", () => {
  const owed = act({
    depositAmountCents: 50_000,
    depositDueDate: day(3),
    balanceAmountCents: 150_000,
    balanceDueDate: day(0),
  });
  expect(feeParts(owed)).toMatchObject([
    { what: "deposit", percent: 25, isOverdue: true },
    { what: "balance", percent: 75, isOverdue: false },
  ]);
  // With no deposit and no balance entered the fee is undivided, so both shares are 0. The past
  // deposit date doesn't matter while the deposit's amount is 0.
  expect(feeParts(act({ feeAmountCents: 100_000, depositDueDate: day(3) }))).toMatchObject([
    { percent: 0, isOverdue: false },
    { percent: 0 },
  ]);
});

// Each row gives the fields sent, the one payment known, and whether the balance is then paid and
// overdue. Nothing outstanding stops a balance from being overdue, but only the state "paid" makes
// it paid.
test.each([
  ["paid", { balanceAmountCents: 70_000 }, { what: "balance", state: "paid", outstandingCents: 0 }, [true, false]],
  ["paid as the rest of the fee", {}, { what: "fee", state: "paid", outstandingCents: 0 }, [true, false]],
  [
    "paid as the whole fee",
    { feeAmountCents: 70_000, depositAmountCents: 0 },
    { what: "fee", state: "paid", outstandingCents: 0 },
    [true, false],
  ],
  ["paid by its invoice", {}, { what: "balance", state: "paid", outstandingCents: 0 }, [true, false]],
  ["being paid by the bank", {}, { what: "fee", state: "in_payment", outstandingCents: 0 }, [false, false]],
  ["paid in part", {}, { what: "fee", state: "overdue", outstandingCents: 100 }, [false, true]],
  ["not among the payments", {}, { what: "deposit", state: "paid", outstandingCents: 0 }, [false, true]],
])("a balance that is %s", (_, sent, payment, [isPaid, isOverdue]) => {
  // The balance comes to 700 in every row: entered as such, as 1300 less the deposit of 600, or as
  // a whole fee of 700.
  const fee = { feeAmountCents: 130_000, depositAmountCents: 60_000, balanceDueDate: day(3), ...sent };
  const [, balance] = feeParts(act(fee), [{ payableId: "1", totalCents: null, currency: "GBP", ...payment }]);
  expect(balance).toMatchObject({ amount: 700, isPaid, isOverdue });
});

// The invoice in pounds supplies a deposit of 600 and leaves 600 of the 1200. The one in euros
// doesn't match the fee's currency, so the whole fee stays the balance.
test.each([
  ["GBP", 600, 600],
  ["EUR", 0, 1200],
])("a deposit that only an invoice in %s names", (currency, deposit, balance) => {
  const paid = { payableId: "1", what: "deposit", state: "paid", outstandingCents: 0, totalCents: 60_000, currency };
  expect(feeParts(act({ feeAmountCents: 120_000 }), [paid])).toMatchObject([
    { amount: deposit, isPaid: deposit > 0 },
    { amount: balance, isPaid: false },
  ]);
});

test.each([
  [{ customAccommodation: " A friend's flat " }, "custom"],
  [{ customAccommodation: "A flat", selfArrangedAccommodation: true }, "selfArranged"],
  [{ customAccommodation: "A flat", accommodationId: 3 }, "booked"],
  [{ customAccommodation: "  " }, "pending"],
])("a stay with %o is %s", (sent, stay) => expect(travelFacts(act(sent)).stay).toBe(stay));

// Removing the selected last row selects the one before it, removing a row above moves the
// selection up with its act, and removing one below changes nothing.
test.each([
  [2, 2, 3, 1],
  [1, 0, 3, 0],
  [0, 2, 3, 0],
  [0, 0, 1, 0],
])("with row %i selected, removing row %i of %i selects %i", (selected, removed, count, next) =>
  expect(selectedAfterRemoval(selected, removed, count)).toBe(next),
);

test("a draft is checked once something is typed in it", () => {
  const draft = newDraft("GBP");
  expect(isEmptyDraft(draft)).toBe(true);
  expect(problemsOf(draft, "en-GB")).toEqual({});
  const typed = {
    ...draft,
    performanceFeeAmount: "lots",
    performanceFeeCurrency: "G",
    capacity: "1.5",
    travelPartySize: "0",
  };
  expect(problemsOf(typed, "en-GB")).toEqual({
    name: "name",
    performanceFeeAmount: "amount",
    performanceFeeCurrency: "currency",
    capacity: "party",
    travelPartySize: "party",
  });
  // The locale decides what a dot means: "1.500" is 1500 in German, while "1.5" above is no whole
  // number in British English.
  const read = entryOf({ ...draft, capacity: "1.500", performanceFeeAmount: "2.500,50", travelPartySize: "" }, "de");
  expect(read).toMatchObject({ capacity: "1500", performanceFeeAmount: 2500.5, travelPartySize: null });
});
