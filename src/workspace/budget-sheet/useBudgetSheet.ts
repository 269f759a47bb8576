/*
 * Joins the budget sheet's store data, its loading state and its write actions into one hook for
 * the open event. The query runs the fetch, which fills the store, and the sections handed out are
 * read from the store, so a dispatched change shows without another fetch. Writes go through
 * useWrite with a shared failure text, and the two removals also carry a question to confirm.
 * Changes to items are queued, while the other writes are not.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { useRef } from "react";
import { useTranslation } from "react-i18next";
import type { BudgetItem } from "./budget-tree";
import { selectBudget } from "./budgets-state";
import { keyOfPath } from "@/kernel/cache/refresh";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { eventTeamQuery } from "../presence";
import { linesIn } from "./sheet";
import {
  CREATE_ITEM,
  CREATE_SECTION,
  DELETE_ITEM,
  DELETE_SECTION,
  FETCH_SECTIONS,
  UPDATE_ITEM,
  UPDATE_SECTION,
  type ItemValues,
} from "./sheet-actions";

/** The older budget sheet of the open event, and the ways to change it. */
export function useBudgetSheet() {
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  const event = useOpenEvent();
  // Also the currency given to new items and to changed items that have none.
  const eventCurrency = event.currency?.currency ?? "GBP";
  const dispatch = useAppDispatch();
  const sections = useAppSelector((state) => selectBudget(state, event.id));
  const query = queryOptions({
    queryKey: keyOfPath(`event/${event.id}/budget-section`),
    queryFn: () => dispatch(FETCH_SECTIONS(event.id)),
  });
  const loading = useQuery(query);
  const team = useQuery(eventTeamQuery(event.id)).data?.members ?? [];

  const failure = t("unknownError");
  const question = (message: string) => ({
    title: t("confirmTitle"),
    message,
    confirmLabel: t("confirmYes"),
    cancelLabel: t("confirmNo"),
  });
  const createSection = useWrite({
    write: (values: { name: string; parentId: number | null }, attempt) =>
      dispatch(CREATE_SECTION(attempt, event.id, values)),
    failure,
  });
  const renameSection = useWrite({
    write: (values: { id: string; name: string }, attempt) => dispatch(UPDATE_SECTION(attempt, event.id, values)),
    failure,
  });
  const removeSection = useWrite({
    // What is compared is the number of lines that would go: a section with two items and one
    // empty sub-section counts 1 + 2 + 1 = 4. An edited amount leaves that number as it was.
    async write(id: string, attempt) {
      // What a colleague has planned in it since would go with it.
      await checkUnchanged(query, sections ?? [], (all) => [linesIn(all, id)]);
      await dispatch(DELETE_SECTION(attempt, event.id, id));
    },
    confirm: question(t("confirmDeleteSection")),
    failure,
  });
  // The event's currency is spread last, so it replaces any currency in the values.
  const createItem = useWrite({
    write: ({ sectionId, values }: { sectionId: string; values: ItemValues }, attempt) =>
      dispatch(CREATE_ITEM(attempt, event.id, sectionId, { ...values, costCurrency: eventCurrency })),
    failure,
  });
  const updateItem = useWrite({
    write: ({ id, changes }: { id: string; changes: Partial<ItemValues> }, attempt) =>
      dispatch(UPDATE_ITEM(attempt, event.id, id, changes, eventCurrency)),
    failure,
  });
  const removeItem = useWrite({
    write: ({ id, sectionId }: BudgetItem, attempt) => dispatch(DELETE_ITEM(attempt, event.id, { id, sectionId })),
    confirm: question(t("confirmDeleteRow")),
    failure,
  });

  // One after the other: each sends the whole line.
  const last = useRef<Promise<unknown>>(Promise.resolve());
  // Run side by side, two edits could both fetch the old line, and the later write would put back
  // the cell the earlier one had changed.
  function changeItem(id: string, changes: Partial<ItemValues>): Promise<unknown> {
    const saved = last.current.then(() => updateItem({ id, changes }));
    // The queue keeps a version that can't reject, so one failed save doesn't stop those after it.
    // The caller gets the original promise and still sees the failure.
    last.current = saved.catch(() => {});
    return saved;
  }

  // The loading entry keeps sections undefined until the store has them, whereas the plain list
  // falls back to empty.
  return {
    /** For `LoadState`. */
    loading: { ...loading, data: sections },
    sections: sections ?? [],
    eventCurrency,
    team,
    createSection,
    renameSection,
    removeSection,
    createItem,
    changeItem,
    removeItem,
  };
}
export type BudgetSheet = ReturnType<typeof useBudgetSheet>;
