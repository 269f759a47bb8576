import { createAction, type UnknownAction } from "@reduxjs/toolkit";
import type { JsonApiRecord } from "@/kernel/api/json-api";
import { rootReducer, type RootState } from "@/kernel/store/store";
import { updateBudgetTree, type BudgetChange, type BudgetItem, type BudgetSection } from "./budget-tree";

/** The top-level sections of each event whose budget sheet has been loaded. */
type Budgets = Record<string, BudgetSection[] | undefined>;

declare module "@/kernel/store/store" {
  interface LazySlices {
    budgets: Budgets;
  }
}

type SectionRecord = Omit<BudgetSection, "sectionName" | "items" | "subsections"> & { name: string };
type ItemRecord = Omit<BudgetItem, "sectionName" | "type"> & Pick<JsonApiRecord, "$original">;
type ItemAnswer = { data: ItemRecord; eid: string | number };

export const BUDGET_LOADED = createAction<{ eid: string | number; sections: BudgetSection[] }>("BUDGET_LOADED");
/** For the changes that no answer describes: renaming and removing. */
export const BUDGET_CHANGED = createAction<{ eid: string | number; sectionId: string | number; change: BudgetChange }>(
  "BUDGET_CHANGED",
);

// The requests behind these are the budget sheet's own.
const sectionCreated = createAction<{ data: SectionRecord }>("CREATE_SECTION_SUCCESS");
const itemCreated = createAction<ItemAnswer>("CREATE_ITEM_SUCCESS");
const itemUpdated = createAction<ItemAnswer>("UPDATE_ITEM_SUCCESS");

function toItem({ $original, ...item }: ItemRecord): BudgetItem {
  // On the record itself, `type` is the resource's.
  const { type } = $original.attributes;
  return { ...item, sectionName: item.name, type: type === true || type === "expense" ? "expense" : "revenue" };
}

function reducer(budgets: Budgets = {}, action: UnknownAction): Budgets {
  const withSections = (eid: string | number, change: (sections: BudgetSection[]) => BudgetSection[]): Budgets => {
    const sections = budgets[eid];
    return sections ? { ...budgets, [eid]: change(sections) } : budgets;
  };
  const withChange = (eid: string | number, sectionId: string | number, change: BudgetChange) =>
    withSections(eid, (sections) => updateBudgetTree(sections, sectionId, change));

  if (BUDGET_LOADED.match(action)) return { ...budgets, [action.payload.eid]: action.payload.sections };
  if (BUDGET_CHANGED.match(action)) {
    const { eid, sectionId, change } = action.payload;
    return withChange(eid, sectionId, change);
  }
  if (sectionCreated.match(action)) {
    const { name, ...record } = action.payload.data;
    const section = { ...record, sectionName: name, items: [], subsections: [] };
    const { eventId, parentId } = section;
    if (parentId) return withChange(eventId, parentId, { addSection: section });
    return withSections(eventId, (sections) => [...sections, section]);
  }
  if (itemCreated.match(action)) {
    const { data, eid } = action.payload;
    return withChange(eid, data.sectionId, { addItem: toItem(data) });
  }
  if (itemUpdated.match(action)) {
    const { data, eid } = action.payload;
    return withChange(eid, data.sectionId, { changeItem: toItem(data) });
  }
  return budgets;
}

rootReducer.inject({ reducerPath: "budgets", reducer });

export const selectBudget = (state: RootState, eventId: string | number): BudgetSection[] | undefined =>
  state.budgets?.[eventId];
