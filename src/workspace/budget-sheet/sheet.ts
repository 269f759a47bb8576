import { updateBudgetTree, type BudgetItem, type BudgetSection } from "./budget-tree";
import { decimalToMinor } from "@/kernel/format/minor-units";

export const ITEM_FIELDS = ["name", "cost", "type", "category"] as const;
/** Tab leaves the assignee out. */
export type ItemField = (typeof ITEM_FIELDS)[number] | "responsibleUsers";

export const CATEGORIES = [
  "Accommodation",
  "Crew",
  "Exhibitor",
  "Marketing",
  "Inbound_Sponsorship",
  "Meal",
  "Merchandise",
  "Outbound_Sponsorship",
  "Production",
  "Rider",
  "Talent",
  "Transport",
  "Vendor",
  "Venue_Hire",
  "Miscellaneous",
];

/** A cell of the sheet. */
export interface Position {
  isSection: boolean;
  /** Of the section or the item. */
  id: string;
  field: "sectionName" | ItemField;
}

/** The cell's mark in the page, and back. */
export const cellName = ({ isSection, id, field }: Position) => [isSection ? "section" : "item", id, field].join(" ");
export function cellNamed(name: string): Position {
  const [kind, id = "", field] = name.split(" ");
  return { isSection: kind === "section", id, field: field as Position["field"] };
}

/** Each section, its items, then its sub-sections. */
const elementsIn = (sections: readonly BudgetSection[]): Position[] =>
  sections.flatMap(({ id, items, subsections }) => [
    { isSection: true, id: String(id), field: "sectionName" },
    ...items.map((item): Position => ({ isSection: false, id: String(item.id), field: "name" })),
    ...elementsIn(subsections),
  ]);

/** How many lines go with a section when it is deleted. */
export const linesIn = (sections: readonly BudgetSection[], sectionId: string): number =>
  elementsIn(sections).length - elementsIn(updateBudgetTree(sections, sectionId, "remove")).length;

/** Where Tab leads; nowhere from the last cell of the sheet, or of the line that is being added. */
export function nextPosition(sections: readonly BudgetSection[], now: Position): Position | undefined {
  const place = ITEM_FIELDS.findIndex((field) => field === now.field);
  const field = place < 0 ? undefined : ITEM_FIELDS[place + 1];
  if (field) return { ...now, field };
  const elements = elementsIn(sections);
  const at = elements.findIndex(({ isSection, id }) => isSection === now.isSection && id === now.id);
  return at < 0 ? undefined : elements[at + 1];
}

interface SheetTotals {
  currency: string;
  expenses: number;
  revenue: number;
}

/** What a part of the sheet comes to, sub-sections included, with an entry for each currency. */
export function sheetTotals(sections: readonly BudgetSection[], eventCurrency: string): SheetTotals[] {
  const totals = new Map([[eventCurrency, { currency: eventCurrency, expenses: 0, revenue: 0 }]]);
  function count({ items, subsections }: BudgetSection): void {
    for (const { cost, costCurrency, type } of items) {
      const currency = costCurrency || eventCurrency;
      const sum = totals.get(currency) ?? { currency, expenses: 0, revenue: 0 };
      sum[type === "expense" ? "expenses" : "revenue"] += decimalToMinor(cost, currency) ?? 0;
      totals.set(currency, sum);
    }
    subsections.forEach(count);
  }
  sections.forEach(count);
  return [...totals.values()].filter(({ expenses, revenue }) => expenses || revenue || totals.size === 1);
}

/** The sheet as lines of cells. */
export const sheetLines = (sections: readonly BudgetSection[], cellsOf: (item: BudgetItem) => string[]): string[][] =>
  sections.flatMap(({ sectionName, items, subsections }) => [
    [sectionName],
    ...items.map(cellsOf),
    ...sheetLines(subsections, cellsOf),
  ]);
