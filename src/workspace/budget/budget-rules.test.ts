/*
 * Checks the budget's calculations without opening a page: summaries of actuals, lines made from
 * sponsors, live revenue, conversion, grouping, and the plan's totals and rows. The tests pass
 * small literal records to the functions and compare whole results. They share the loaded texts
 * and the `line` fixture, and change neither.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { sponsors } from "@/site/sponsors";
import { loadTexts } from "@/test/texts";
import type { BudgetPlanSection } from "./budget";
import { autoBudgetLines, type BudgetLine } from "./budget-lines";
import { budgetPlanCsvRows, budgetPlanTotalsByCurrency } from "./budget-plan";
import { actualSummaryLabel, budgetTotals } from "./budget-totals";
import { convertBy } from "./currency";
import { linesByDay, linesByStage } from "./line-groups";
import { liveRevenueOf, SoldRows } from "./useLiveRevenue";

const { t } = await loadTexts(["eventManagement", "eventBudget"]);

/**
 * An expense of 1000 in GBP; the given values are spread last and so replace these.
 */
const line = (values: Partial<BudgetLine>): BudgetLine => ({
  id: "1",
  label: "Sound",
  category: "production",
  type: "expense",
  amountCents: 1000,
  currency: "GBP",
  source: { kind: "manual" },
  ...values,
});
/**
 * Stands in for conversion by taking each currency one to one, so the expected sums can be added
 * up by hand.
 */
const plain = (cents: number | null) => cents ?? 0;

// In the third case both actuals count, 1100 + 50 = 1150, but the one in EUR can't be compared
// with an estimate in GBP. The variance is therefore 1100 - 1000 = 100 from one line of two, which
// brings in the "for estimated lines" wording.
test.each<[string, Partial<BudgetLine>[], string]>([
  ["below the estimate", [{ actualCents: 800 }], "Actual 800 · 200 under"],
  ["as estimated", [{ actualCents: 1000 }], "Actual 1000 · on budget"],
  [
    "in another currency than one estimate",
    [{ actualCents: 1100 }, { actualCents: 50, actualCurrency: "EUR" }],
    "Actual 1150 · 100 over for estimated lines",
  ],
  ["without its estimate", [{ actualCents: 70, sourceRemoved: true }], "Actual 70 · no estimate to compare"],
  ["as income below the estimate", [{ type: "revenue", actualCents: 800 }], "Actual 800 · 200 below"],
])("an actual %s is summed up", (_, lines, text) => {
  const side = lines[0]?.type ?? "expense";
  const totals = budgetTotals(lines.map(line), plain)[side];
  expect(actualSummaryLabel({ ...totals, isExpense: side === "expense" }, String, t)).toBe(text);
});

test("what a sponsor pays counts from their word on, also once they have signed and paid", () => {
  const statuses = ["contacted", "confirmed", "contracted", "paid", "declined"];
  const sponsored = statuses.map((status, id) =>
    parse(sponsors.of, { id, status, sponsor_name: status, amount_cents: 4000 }),
  );
  // The other sources are empty, so whatever lines come out were made from sponsors.
  const others = { artists: [], due: [], provisions: [], traders: [], slots: [] };
  const lines = autoBudgetLines({ ...others, sponsors: sponsored }, "GBP", (cents) => cents);
  expect(lines.map(({ label }) => label)).toEqual(["confirmed", "contracted", "paid"]);
});

// The GBP sales come to 0.105 + 0.105 + 2.50 = 2.71, hence 271; rounding each sale up first would
// give 272. The third sale falls through its income of "0" to the gross figure, and the box office
// sale adds nothing. The sale of -3 leaves no EUR entry, and the one without a currency counts as
// USD. Among add-ons the net revenue of 4 goes before the income of 5.
test("live revenue leaves the door out, takes the first figure that isn't 0, and keeps each currency's digits", () => {
  const sales = [
    { currency: "GBP", income: 0.105 },
    { currency: "GBP", income: null, grossIncome: "0.105" },
    { currency: "GBP", income: "0", grossIncome: "2.50" },
    { currency: "GBP", income: 99, boxOfficePayment: "1" },
    { currency: "JPY", revenue: 5000 },
    { currency: "EUR", income: -3 },
    { income: 2 },
  ];
  const sold = parse(SoldRows, { sales, add_on_breakdown: [{ currency: "GBP", income: 5, net_revenue: 4 }] });
  expect(liveRevenueOf(sold)).toEqual({
    ticketRevenueByCurrency: { GBP: 271, JPY: 5000, USD: 200 },
    addOnRevenueByCurrency: { GBP: 400 },
    isKeptBack: false,
  });
});

// 1000 pence are £10, which at 0.8 make 12.5 common units and at 160 make 2000 yen; the second
// case runs the same way back. EUR has no rate and gives null rather than 0.
test("amounts are converted with both currencies' digits, and not without a rate", () => {
  const convert = convertBy({ GBP: 0.8, JPY: 160 });
  expect([convert(1000, "GBP", "JPY"), convert(2000, "JPY", "GBP"), convert(5, "EUR", "GBP")]).toEqual([
    2000,
    1000,
    null,
  ]);
});

// The two groupings treat a stale reference differently: stage 8 isn't in the list, so its line
// joins the unassigned one, while a line with an unlisted day is left out altogether. Without any
// days there isn't even an unassigned group.
test("a line of a stage or a day that is gone stands under the unassigned ones, or in no group", () => {
  const lines = [
    line({ id: "main", stageId: "7", eventDate: "2027-06-12" }),
    line({ id: "gone", stageId: "8", eventDate: "2026-06-12" }),
    line({ id: "none" }),
  ];
  const ids = (groups: ReturnType<typeof linesByDay>) => groups.map((group) => group.lines.map(({ id }) => id));
  expect(ids(linesByStage(lines, [{ id: "7" }]))).toEqual([["main"], ["gone", "none"]]);
  expect(ids(linesByDay(lines, ["2027-06-12"]))).toEqual([["main"], ["none"]]);
  expect(linesByDay(lines, [])).toEqual([]);
});

test("the plan adds up by currency, and its file says what was planned and what was recorded", () => {
  const item = { id: "1", note: null, group: null, done: false, revision: 1 };
  const section: BudgetPlanSection = {
    id: "1",
    key: "bar",
    label: "Bar",
    type: "expense",
    revision: 1,
    estimate: { amountCents: 5000, currency: "JPY", note: null },
    planItems: [
      { ...item, label: "Takings", type: "revenue", amountCents: 5000, currency: "JPY" },
      { ...item, label: "Ice", type: "expense", amountCents: null, currency: null },
    ],
    actualItems: [
      { id: "2", label: "Glasses", amountCents: 1250, currency: "EUR", note: "Hired", incurredOn: "2027-01-05" },
    ],
  };
  // The planned takings of 5000 JPY must not show up as revenue here, since the estimate already
  // speaks for the section. EUR comes before JPY by sorting, not by order of entry.
  const { byCurrency, isMultiCurrency } = budgetPlanTotalsByCurrency([section]);
  expect(isMultiCurrency).toBe(true);
  expect(byCurrency).toMatchObject([
    { currency: "EUR", actualExpenseCents: 1250, hasExpenseActual: true, hasExpenseEstimate: false },
    { currency: "JPY", estimatedExpenseCents: 5000, hasExpenseEstimate: true },
  ]);
  // `Object.values` follows the order in which the properties are written, so this also fixes the
  // order of the columns.
  expect(budgetPlanCsvRows({ sections: [section] }, t).map((row) => Object.values(row))).toEqual([
    ["Bar", "Income", "Planned", "Takings", 5000, "JPY", "", ""],
    ["Bar", "Cost", "Planned", "Ice", 0, "", "", ""],
    ["Bar", "Cost", "Actual", "Glasses", 12.5, "EUR", "2027-01-05", "Hired"],
  ]);
});
