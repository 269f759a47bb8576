/*
 * Adds up budget sections by currency, joins lines to the sections they belong to, and turns
 * sections into rows for a spreadsheet. The functions share no state and leave their input as it
 * is; `sectionsWithLines` returns new sections in the shape that `budgetPlanCsvRows` reads. The
 * totals rest on a section's estimate and actual items, not on its planned lines. Amounts stay in
 * minor units and are never converted from one currency into another; the rows alone hold decimal
 * amounts.
 */
import type { TFunction } from "i18next";
import { minorToDecimal } from "@/kernel/format/minor-units";
import type { BudgetPlanSection } from "./budget";
import type { BudgetLine } from "./budget-lines";
import type { sectionsFromLines } from "./budget-totals";

/**
 * The flags tell a zero from nothing at all: an estimate of 0 leaves its sum at 0 but still sets
 * its flag.
 */
export interface CurrencyTotals {
  currency: string;
  estimatedRevenueCents: number;
  estimatedExpenseCents: number;
  actualRevenueCents: number;
  actualExpenseCents: number;
  hasRevenueEstimate: boolean;
  hasExpenseEstimate: boolean;
  hasRevenueActual: boolean;
  hasExpenseActual: boolean;
}

/** What is estimated and what was recorded in each currency. Planned lines count through their section's estimate. */
export function budgetPlanTotalsByCurrency(
  sections: readonly Omit<ReturnType<typeof sectionsFromLines>[number], "plannedCents">[],
) {
  const found = new Map<string, CurrencyTotals>();
  // Finds or creates the entry and hands back the stored object itself, so the additions below
  // change what the map holds. A currency gets an entry once an estimate or an actual item names
  // it.
  function totalsIn(currency: string): CurrencyTotals {
    const totals = found.get(currency) ?? {
      currency,
      estimatedRevenueCents: 0,
      estimatedExpenseCents: 0,
      actualRevenueCents: 0,
      actualExpenseCents: 0,
      hasRevenueEstimate: false,
      hasExpenseEstimate: false,
      hasRevenueActual: false,
      hasExpenseActual: false,
    };
    found.set(currency, totals);
    return totals;
  }
  for (const { type, estimate, actualItems } of sections) {
    const side = type === "revenue" ? "Revenue" : "Expense";
    if (estimate) {
      const totals = totalsIn(estimate.currency);
      totals[`estimated${side}Cents`] += estimate.amountCents;
      totals[`has${side}Estimate`] = true;
    }
    for (const { currency, amountCents } of actualItems) {
      const totals = totalsIn(currency);
      totals[`actual${side}Cents`] += amountCents;
      totals[`has${side}Actual`] = true;
    }
  }
  // Currencies are the map's keys and so differ from one another, which is why the comparison
  // needs no case for equal ones.
  const byCurrency = [...found.values()].toSorted((one, other) => (one.currency < other.currency ? -1 : 1));
  return { byCurrency, isMultiCurrency: byCurrency.length > 1 };
}

/** The sections as the page counts them: with the lines that follow from other records, and what these have taken. */
export const sectionsWithLines = (
  sections: readonly BudgetPlanSection[],
  lines: readonly BudgetLine[],
): BudgetPlanSection[] =>
  sections.map((section) => {
    // Matching goes by key, so a line whose category is no section's key is in none of the
    // results.
    const own = lines.filter(({ category }) => category === section.key);
    return {
      ...section,
      planItems: own.map(({ id, label, type, amountCents, currency, item, remark = null }) => ({
        group: null,
        note: remark,
        done: false,
        revision: 0,
        ...item,
        id,
        label,
        type,
        amountCents,
        currency: amountCents === null ? null : currency,
      })),
      actualItems: [
        ...section.actualItems,
        // What was paid stands among the section's payments already.
        ...own.flatMap(({ id, label, type, actualCents, currency, remark = null }) =>
          type === "revenue" && actualCents
            ? [{ id, label, type, amountCents: actualCents, currency, note: remark, incurredOn: null }]
            : [],
        ),
      ],
    };
  });

/** The plan's lines and its actuals, section by section, for a spreadsheet. */
export function budgetPlanCsvRows({ sections }: { sections: readonly BudgetPlanSection[] }, t: TFunction) {
  const word = (type: string) => t(`eventManagement:budgetPlan.${type === "revenue" ? "income" : "cost"}`);
  // A missing amount is written as 0. Otherwise the currency's digits decide: 1250 in EUR becomes
  // 12.5, while 5000 in JPY stays 5000.
  const amount = (cents: number | null, currency: string | null) =>
    cents === null ? 0 : Number(minorToDecimal(cents, currency ?? ""));
  return sections.flatMap(({ label: section, type, planItems, actualItems }) => [
    ...planItems.map((item) => ({
      section,
      type: word(item.type),
      entry: t("eventBudget:csv.planned"),
      description: item.label,
      amount: amount(item.amountCents, item.currency),
      currency: item.currency ?? "",
      date: "",
      note: item.note ?? "",
    })),
    ...actualItems.map((item) => ({
      section,
      type: word(item.type ?? type),
      entry: t("eventBudget:csv.actual"),
      description: item.label,
      amount: amount(item.amountCents, item.currency),
      currency: item.currency,
      date: item.incurredOn ?? "",
      note: item.note ?? "",
    })),
  ]);
}
