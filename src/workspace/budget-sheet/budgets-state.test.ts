/*
 * Drives the budget slice through a real store with the actions that requests and the sheet
 * dispatch, and reads the tree back through the selector.
 */
import { expect, test } from "vitest";
import { deserializeJsonApi } from "@/kernel/api/json-api";
import { createStore } from "@/kernel/store/store";
import { BUDGET_CHANGED, BUDGET_LOADED, selectBudget } from "./budgets-state";

/**
 * Builds the action of a successful request: the answer's record, deserialized, with the event's
 * id beside it.
 */
const succeeded = (name: string, id: string, attributes: object) => ({
  type: `${name}_SUCCESS`,
  payload: Object.assign({ eid: 5 }, deserializeJsonApi({ data: { id, type: "budget", attributes } })),
});
const section = (id: string, parentId?: number) =>
  succeeded("CREATE_SECTION", id, { name: `Section ${id}`, eventId: 5, parentId });

test("sections and items are added, changed and removed at any depth", () => {
  const store = createStore();
  // Follows sections 1, 2 and 3 down to the third level.
  const deepest = () => selectBudget(store.getState(), "5")?.[0]?.subsections[0]?.subsections[0];
  // The tree has to be loaded first, since changes to an unloaded one are ignored.
  store.dispatch(BUDGET_LOADED({ eid: "5", sections: [] }));
  for (const action of [section("1"), section("2", 1), section("3", 2), section("4")]) store.dispatch(action);

  // The section id is a number here and text in the tree, so the two must match regardless.
  store.dispatch(succeeded("CREATE_ITEM", "9", { sectionId: 3, name: "Lights", type: true, costCurrency: "GBP" }));
  expect(deepest()).toMatchObject({ sectionName: "Section 3", items: [{ name: "Lights", type: "expense" }] });

  // The currency isn't sent and must survive; the type isn't sent either and is read as revenue.
  store.dispatch(succeeded("UPDATE_ITEM", "9", { sectionId: 3, name: "Bar", responsibleUsers: "21,1" }));
  expect(deepest()?.items).toMatchObject([
    { name: "Bar", type: "revenue", responsibleUsers: ["21", "1"], costCurrency: "GBP" },
  ]);

  store.dispatch(BUDGET_CHANGED({ eid: 5, sectionId: 3, change: { removeItem: 9 } }));
  expect(deepest()?.items).toEqual([]);

  // Section 3 goes too, as it sits inside section 2.
  store.dispatch(BUDGET_CHANGED({ eid: 5, sectionId: 2, change: "remove" }));
  expect(selectBudget(store.getState(), 5)).toMatchObject([
    { id: "1", subsections: [] },
    { id: "4", items: [] },
  ]);
});

test("a tree that isn't loaded isn't begun by a new section", () => {
  const store = createStore();
  store.dispatch(section("1"));
  expect(selectBudget(store.getState(), 5)).toBeUndefined();
});
