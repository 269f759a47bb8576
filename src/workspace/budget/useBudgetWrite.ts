/*
 * Sends a change to the server below the open event's budget path, then names that path as what to
 * refresh, so the plan is read again after a write.
 */
import { apiClient } from "@/kernel/api/api-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import type { ConfirmRequest } from "@/kit/dialogs/useConfirm";
import { budgetPath } from "./budget";

interface BudgetChange {
  method: "post" | "patch" | "delete";
  /** Below the budget's own path. */
  path: string;
  /**
   * Not sent with a delete; whatever that needs, such as the expected revision, goes into `path`.
   */
  attributes?: object;
  notice?: string;
  confirm?: ConfirmRequest;
}

/** Every change to the budget's sections, planned lines and recorded amounts. */
export function useBudgetWrite() {
  const base = budgetPath(useOpenEvent().id);
  return useWrite({
    write: ({ method, path, attributes }: BudgetChange, attempt) =>
      method === "delete"
        ? apiClient.delete(`${base}/${path}`, attempt)
        : apiClient[method](`${base}/${path}`, { data: { attributes } }, attempt),
    refreshes: { path: base },
    success: (_, { notice }) => notice,
    confirm: ({ confirm }) => confirm,
  });
}
