/*
 * Keeps the budget sheets in a slice that joins the store on import, as one tree of sections per
 * event. BUDGET_LOADED puts a whole sheet in; the other actions only alter a tree that is already
 * there. Changes within a section go through `updateBudgetTree`, while a new top-level section is
 * pushed straight onto the event's array.
 */
import { createAction, createReducer } from "@reduxjs/toolkit";
import type { JsonApiRecord } from "../api/json-api";
import { rootReducer, type RootState } from "../store/store";
import { updateBudgetTree, type BudgetChange, type BudgetItem, type BudgetSection } from "./budget-tree";

/** The top-level sections of each event whose budget sheet has been loaded. */
type Budgets = Record<string, BudgetSection[] | undefined>;

declare module "../store/store" {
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
  // Only `true` and "expense" make an expense; any other value, a missing one included, makes
  // revenue. `name` stays on the item beside its copy in `sectionName`.
  return { ...item, sectionName: item.name, type: type === true || type === "expense" ? "expense" : "revenue" };
}

function apply(budgets: Budgets, eid: string | number, sectionId: string | number, change: BudgetChange): void {
  const tree = budgets[eid];
  // A change for an event whose sheet isn't loaded is dropped, so a lone section or item never
  // passes for the whole sheet.
  if (tree) budgets[eid] = updateBudgetTree(tree, sectionId, change);
}

const reducer = createReducer<Budgets>({}, (builder) =>
  builder
    .addCase(BUDGET_LOADED, (budgets, { payload }) => void (budgets[payload.eid] = payload.sections))
    .addCase(BUDGET_CHANGED, (budgets, { payload }) => apply(budgets, payload.eid, payload.sectionId, payload.change))
    .addCase(sectionCreated, (budgets, { payload }) => {
      const { name, ...record } = payload.data;
      const section = { ...record, sectionName: name, items: [], subsections: [] };
      // Pushing is fine here, as Redux Toolkit hands the reducer an Immer draft and not the state
      // itself.
      if (section.parentId) apply(budgets, section.eventId, section.parentId, { addSection: section });
      else budgets[section.eventId]?.push(section);
    })
    .addCase(itemCreated, (budgets, { payload: { data, eid } }) =>
      apply(budgets, eid, data.sectionId, { addItem: toItem(data) }),
    )
    .addCase(itemUpdated, (budgets, { payload: { data, eid } }) =>
      apply(budgets, eid, data.sectionId, { changeItem: toItem(data) }),
    ),
);

// The path has to equal the key declared in `LazySlices` and read by `selectBudget`.
rootReducer.inject({ reducerPath: "budgets", reducer });

/**
 * Undefined means that no sheet is loaded, an empty array that a loaded one has no sections. Ids 7
 * and "7" find the same entry, since object keys are strings.
 */
export const selectBudget = (state: RootState, eventId: string | number): BudgetSection[] | undefined =>
  state.budgets?.[eventId];
