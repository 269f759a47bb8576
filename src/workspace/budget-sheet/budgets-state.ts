/*
 * Keeps the budget tree of each loaded event in the store and brings it up to date from two
 * sources: the answers to create and update requests, and `BUDGET_CHANGED` for what no answer
 * describes. Changes to a section pass through `withChange` into `updateBudgetTree`, which copies
 * the tree rather than altering it. An event must be loaded with `BUDGET_LOADED` before any other
 * action affects it.
 */
import { createAction, type UnknownAction } from "@reduxjs/toolkit";
import type { JsonApiRecord } from "@/kernel/api/json-api";
import { rootReducer, type RootState } from "@/kernel/store/store";
import { mapBudgetItem } from "./budget-item";
import { updateBudgetTree, type BudgetChange, type BudgetSection } from "./budget-tree";

/** The top-level sections of each event whose budget sheet has been loaded. */
type Budgets = Record<string, BudgetSection[] | undefined>;

/**
 * Adds the slice to the store's types, to match the injection at the end.
 */
declare module "@/kernel/store/store" {
  interface LazySlices {
    budgets: Budgets;
  }
}

/**
 * A section as it is sent: its title is called `name`, and it brings no items or subsections.
 */
type SectionRecord = Omit<BudgetSection, "sectionName" | "items" | "subsections"> & { name: string };
type ItemAnswer = { data: JsonApiRecord; eid: string | number };

export const BUDGET_LOADED = createAction<{ eid: string | number; sections: BudgetSection[] }>("BUDGET_LOADED");
/** For the changes that no answer describes: renaming and removing. */
export const BUDGET_CHANGED = createAction<{ eid: string | number; sectionId: string | number; change: BudgetChange }>(
  "BUDGET_CHANGED",
);

// The requests behind these are the budget sheet's own.
const sectionCreated = createAction<{ data: SectionRecord }>("CREATE_SECTION_SUCCESS");
const itemCreated = createAction<ItemAnswer>("CREATE_ITEM_SUCCESS");
const itemUpdated = createAction<ItemAnswer>("UPDATE_ITEM_SUCCESS");

function reducer(budgets: Budgets = {}, action: UnknownAction): Budgets {
  // An event that isn't loaded keeps its undefined, and the state object stays the same. Starting
  // a list here would make a single new section pass for the whole sheet.
  const withSections = (eid: string | number, change: (sections: BudgetSection[]) => BudgetSection[]): Budgets => {
    const sections = budgets[eid];
    return sections ? { ...budgets, [eid]: change(sections) } : budgets;
  };
  const withChange = (eid: string | number, sectionId: string | number, change: BudgetChange) =>
    withSections(eid, (sections) => updateBudgetTree(sections, sectionId, change));

  // Replaces whatever was held for this event and leaves the others alone.
  if (BUDGET_LOADED.match(action)) return { ...budgets, [action.payload.eid]: action.payload.sections };
  if (BUDGET_CHANGED.match(action)) {
    const { eid, sectionId, change } = action.payload;
    return withChange(eid, sectionId, change);
  }
  if (sectionCreated.match(action)) {
    // The title is renamed and the empty lists are added, because `updateBudgetTree` goes through
    // both without checking for them.
    const { name, ...record } = action.payload.data;
    const section = { ...record, sectionName: name, items: [], subsections: [] };
    const { eventId, parentId } = section;
    // Without a parent the section goes to the end of the top level.
    if (parentId) return withChange(eventId, parentId, { addSection: section });
    return withSections(eventId, (sections) => [...sections, section]);
  }
  if (itemCreated.match(action) || itemUpdated.match(action)) {
    const { data, eid } = action.payload;
    // On the record itself, `type` is the resource's.
    const [item] = mapBudgetItem({ ...data.$original.attributes, id: data.id });
    // An answer without an id maps to nothing and leaves the state as it is. The item's own
    // `sectionId` says which section receives it.
    if (item)
      return withChange(eid, item.sectionId, itemCreated.match(action) ? { addItem: item } : { changeItem: item });
  }
  return budgets;
}

// Importing this module is enough to register the slice.
rootReducer.inject({ reducerPath: "budgets", reducer });

/**
 * Undefined means not loaded yet, as distinct from an empty list, which is a budget without
 * sections.
 */
export const selectBudget = (state: RootState, eventId: string | number): BudgetSection[] | undefined =>
  state.budgets?.[eventId];
