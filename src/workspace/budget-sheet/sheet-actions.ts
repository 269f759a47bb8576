/*
 * Reads and writes an event's budget sheet through the API and brings each result into the store.
 * Fetching turns loosely typed JSON:API data into a tree of sections, puts it in the store and
 * also returns it. Creating a section or item, and changing an item, hands the saved record to the
 * action's own success; renames and removals send a BUDGET_CHANGED with just the difference. Those
 * dispatches come after the awaited request, so a rejected write puts no change of its own in the
 * store.
 */
import { getI18n } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { ShownFailure } from "@/kernel/api/failures";
import { deserializeJsonApi, type JsonApiRecord } from "@/kernel/api/json-api";
import { isObject, readList, readRecord, readText } from "@/kernel/api/loose-values";
import { mapBudgetItem } from "./budget-item";
import type { BudgetItem, BudgetSection } from "./budget-tree";
import { BUDGET_CHANGED, BUDGET_LOADED } from "./budgets-state";
import type { Attempt } from "@/kernel/form/useWrite";
import { createAsyncAction } from "@/kernel/store/async-action";

export type ItemValues = Pick<BudgetItem, "name" | "cost" | "type" | "category" | "costCurrency" | "responsibleUsers">;

/**
 * Gives a list of one section or of none, so that flatMap drops a record that is no object or has
 * no id. What hangs below a dropped section goes with it. Items are told their section's id, while
 * the event's id is handed down unchanged through the sub-sections.
 */
function mapBudgetSection(sent: unknown, eventId: string): BudgetSection[] {
  const section = readRecord(sent);
  const id = readText(section.id);
  if (!isObject(sent) || !id) return [];
  return [
    {
      id,
      eventId,
      parentId: readText(section.parentId) ?? null,
      sectionName: readText(section.name) ?? "",
      items: readList(section.items).flatMap((item) => mapBudgetItem(item, id)),
      subsections: readList(section.subsections).flatMap((each) => mapBudgetSection(each, eventId)),
    },
  ];
}

const bodyOf = (type: string, attributes: object) => ({ data: { type, attributes, relationships: [] } });

/** The saved record, as the store takes it. */
const savedIn = ({ data }: { data: unknown }) => deserializeJsonApi(data) as { data: JsonApiRecord };

/**
 * Stands for paths that go by a section's or item's own id; listing and creating sections need the
 * event's id in the path instead.
 */
const BASE = "event/budget-section";
const SECTION = "budget_section";
const ITEM = "budget_section_item";

export const { FETCH_SECTIONS } = createAsyncAction("FETCH_SECTIONS", (_, eventId: string) => async (dispatch) => {
  const { data } = deserializeJsonApi((await apiClient.get(`event/${eventId}/budget-section`)).data) as {
    data: unknown;
  };
  const sections = readList(data).flatMap((section) => mapBudgetSection(section, eventId));
  dispatch(BUDGET_LOADED({ eid: eventId, sections }));
  return sections;
});

export const { CREATE_SECTION } = createAsyncAction(
  "CREATE_SECTION",
  ({ success }, attempt: Attempt, eventId: string, values: { name: string; parentId: number | null }) =>
    async (dispatch) => {
      const answer = savedIn(await apiClient.post(`event/${eventId}/budget-section`, bodyOf(SECTION, values), attempt));
      dispatch(success(answer));
      return answer.data.id;
    },
);

export const { UPDATE_SECTION } = createAsyncAction(
  "UPDATE_SECTION",
  (_, attempt: Attempt, eventId: string, { id, name }: { id: string; name: string }) =>
    async (dispatch) => {
      await apiClient.put(`${BASE}/${id}`, bodyOf(SECTION, { name }), attempt);
      // The store takes the name as it was sent, since the answer to the request isn't read.
      dispatch(BUDGET_CHANGED({ eid: eventId, sectionId: id, change: { rename: name } }));
    },
);

export const { DELETE_SECTION } = createAsyncAction(
  "DELETE_SECTION",
  (_, attempt: Attempt, eventId: string, id: string) => async (dispatch) => {
    await apiClient.delete(`${BASE}/${id}`, attempt);
    dispatch(BUDGET_CHANGED({ eid: eventId, sectionId: id, change: "remove" }));
  },
);

export const { CREATE_ITEM } = createAsyncAction(
  "CREATE_ITEM",
  ({ success }, attempt: Attempt, eventId: string, sectionId: string, values: ItemValues) =>
    async (dispatch) => {
      const answer = savedIn(await apiClient.post(`${BASE}/${sectionId}/item`, bodyOf(ITEM, values), attempt));
      dispatch(success({ ...answer, eid: eventId }));
      return answer.data.id;
    },
);

/** Changes a line as it is on the server by now: the API takes it whole, and others may have changed its other cells. */
export const { UPDATE_ITEM } = createAsyncAction(
  "UPDATE_ITEM",
  ({ success }, attempt: Attempt, eventId: string, id: string, changes: Partial<ItemValues>, eventCurrency: string) =>
    async (dispatch) => {
      // The fetch also reloads the store, so colleagues' changes show up even if the write after
      // it fails.
      const item = itemIn(await dispatch(FETCH_SECTIONS(eventId)), id);
      if (!item) throw new ShownFailure(getI18n().t("eventManagement:failures.notFound"));
      // The changes are spread last and win over the fetched item. With { cost } alone, name, type
      // and category go out as just fetched.
      const { name, cost, type, category, costCurrency, responsibleUsers: users } = { ...item, ...changes };
      // Built field by field so that the item's other properties stay out of the request. A blank
      // currency becomes the event's, and an empty list of users is sent as null.
      const values: ItemValues = {
        name,
        cost,
        type,
        category,
        costCurrency: costCurrency || eventCurrency,
        responsibleUsers: users?.length ? users : null,
      };
      const answer = savedIn(await apiClient.put(`${BASE}/item/${id}`, bodyOf(ITEM, values), attempt));
      dispatch(success({ ...answer, eid: eventId }));
    },
);

/**
 * Searches depth first: a section's own items, then its sub-sections. Ids are compared as strings,
 * because the caller passes a string whatever the item holds.
 */
function itemIn(sections: readonly BudgetSection[], id: string): BudgetItem | undefined {
  for (const { items, subsections } of sections) {
    const found = items.find((item) => String(item.id) === id) ?? itemIn(subsections, id);
    if (found) return found;
  }
  return undefined;
}

export const { DELETE_ITEM } = createAsyncAction(
  "DELETE_ITEM",
  (_, attempt: Attempt, eventId: string, { id, sectionId }: Pick<BudgetItem, "id" | "sectionId">) =>
    async (dispatch) => {
      // The request needs the item's id alone; the section's id is there for the store to find the
      // item.
      await apiClient.delete(`${BASE}/item/${id}`, attempt);
      dispatch(BUDGET_CHANGED({ eid: eventId, sectionId, change: { removeItem: id } }));
    },
);
