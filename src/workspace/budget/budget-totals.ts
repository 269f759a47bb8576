import type { TFunction } from "i18next";
import type { BudgetActualItem, BudgetPlanSection } from "./budget";
import { isLive, type BudgetLine } from "./budget-lines";

/** An amount in the display currency; 0 where no exchange rate is known. */
type ToDisplay = (cents: number | null, currency: string) => number;

/** The estimate of a line counts only while there is what it was made from. */
export const estimateOf = ({ sourceRemoved, amountCents, currency }: BudgetLine, toDisplay: ToDisplay) =>
  sourceRemoved ? 0 : toDisplay(amountCents, currency);

export const netOf = (lines: readonly BudgetLine[], toDisplay: ToDisplay): number =>
  lines.reduce((net, line) => net + estimateOf(line, toDisplay) * (line.type === "expense" ? -1 : 1), 0);

interface SideTotals {
  totalCents: number;
  actualCents: number;
  /** Of the lines whose actual can be compared with their estimate. */
  varianceCents: number;
  actualTrackedCount: number;
  varianceTrackedCount: number;
}

function sideTotals(lines: readonly BudgetLine[], toDisplay: ToDisplay): SideTotals {
  const totals = { totalCents: 0, actualCents: 0, varianceCents: 0, actualTrackedCount: 0, varianceTrackedCount: 0 };
  for (const line of lines) {
    const estimate = estimateOf(line, toDisplay);
    totals.totalCents += estimate;
    if (line.actualCents == null) continue;
    const actual = toDisplay(line.actualCents, line.actualCurrency || line.currency);
    totals.actualCents += actual;
    totals.actualTrackedCount += 1;
    const { plannedCents = line.amountCents, currency } = line;
    if (line.sourceRemoved || !plannedCents || (line.actualCurrency ?? currency) !== currency) continue;
    totals.varianceCents += actual - toDisplay(plannedCents, currency);
    totals.varianceTrackedCount += 1;
  }
  return totals;
}

export const budgetTotals = (lines: readonly BudgetLine[], toDisplay: ToDisplay) => ({
  expense: sideTotals(
    lines.filter(({ type }) => type === "expense"),
    toDisplay,
  ),
  revenue: sideTotals(
    lines.filter(({ type }) => type !== "expense"),
    toDisplay,
  ),
});

/** "Actual £420 · £80 under" */
export function actualSummaryLabel(
  totals: Omit<SideTotals, "totalCents"> & { isExpense: boolean },
  money: (cents: number) => string,
  t: TFunction,
): string {
  const { actualCents, varianceCents, isExpense, actualTrackedCount, varianceTrackedCount } = totals;
  const say = (key: string, values?: object) => t(`eventManagement:budget.actual.${key}`, { ...values });
  const actual = money(actualCents);
  if (!varianceTrackedCount) return say("noEstimateToCompare", { actual });
  const [less, exactly, more] = isExpense ? ["under", "onBudget", "over"] : ["below", "onTarget", "above"];
  const variance = say((varianceCents < 0 && less!) || (varianceCents > 0 && more!) || exactly!, {
    amount: money(Math.abs(varianceCents)),
  });
  return say(actualTrackedCount > varianceTrackedCount ? "summaryEstimatedLines" : "summary", { actual, variance });
}

/**
 * The sections with what their lines come to as their estimate, and what was paid or taken of it: one entry for each currency and, where a section also
 * has lines of the other type, each type. So the plan and the lines always add up to the same.
 */
export function sectionsFromLines(sections: readonly BudgetPlanSection[], lines: readonly BudgetLine[]) {
  type Entry = Pick<BudgetPlanSection, "key" | "type" | "estimate"> & {
    actualItems: Pick<BudgetActualItem, "amountCents" | "currency">[];
    plannedCents: number | null;
  };
  const entries = new Map<string, Entry>();
  function entryFor(key: string, type: BudgetLine["type"], currency: string): Entry {
    const id = [key, type, currency].join();
    const entry = entries.get(id) ?? { key, type, estimate: null, actualItems: [], plannedCents: null };
    entries.set(id, entry);
    return entry;
  }
  for (const line of lines) {
    const { category, type, currency, amountCents, actualCents } = line;
    if (amountCents === null) continue;
    const entry = entryFor(category, type, currency);
    if (!isLive(line)) entry.plannedCents = (entry.plannedCents ?? 0) + amountCents;
    entry.estimate = { currency, note: null, amountCents: (entry.estimate?.amountCents ?? 0) + amountCents };
    if (actualCents) entry.actualItems.push({ amountCents: actualCents, currency });
  }
  for (const { key, type, actualItems } of sections)
    for (const item of actualItems.filter(({ isInLine }) => !isInLine))
      entryFor(key, type, item.currency).actualItems.push(item);
  return [...entries.values()];
}

/** For `budgetTotals`: what was recorded beside the estimate in the same currency, where there is one. */
export const linesFromSections = (sections: ReturnType<typeof sectionsFromLines>): BudgetLine[] =>
  sections.map(({ key, type, estimate, actualItems, plannedCents }) => ({
    id: key,
    label: key,
    category: key,
    type,
    amountCents: estimate?.amountCents ?? 0,
    currency: estimate?.currency ?? actualItems[0]!.currency,
    plannedCents,
    source: { kind: "estimate" },
    sourceRemoved: !estimate,
    actualCents: actualItems.length ? actualItems.reduce((sum, { amountCents }) => sum + amountCents, 0) : null,
  }));
