/*
 * Sends a change of one work item to the server and shows its effect in the lists without waiting
 * for the answer. One `WorkItemChange` feeds every step: `bodyOf` makes the request from it,
 * `changed` the expected item, and `success` the message. `belongs` tells whether an item still
 * fits a list's assignee filter.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { changeAtOnce } from "../change-at-once";
import type { WorkItemAssignee } from "./work-assignees";
import { UNASSIGNED, WorkItem, workItemsPath } from "./work-items";

type WorkItemChange = { item: WorkItem } & (
  | { action: "assign"; assignee: WorkItemAssignee | null }
  | { action: "snooze"; until: string }
  | { action: "done" | "unsnooze" | "reopen" }
);

/**
 * `lock_version` is the version that the user was looking at; a `version_conflict` answer gets a
 * message of its own below. Spreading `false` adds nothing, so `done`, `unsnooze` and `reopen`
 * send the version alone.
 */
const bodyOf = (change: WorkItemChange) => ({
  lock_version: change.item.lockVersion,
  ...(change.action === "assign" && { assignee_customer_id: change.assignee?.id ?? null }),
  ...(change.action === "snooze" && { until: change.until }),
});

/** The item as it will be; null where it leaves the list that it stands in. */
const changed =
  (change: WorkItemChange) =>
  (item: WorkItem): WorkItem | null =>
    change.action === "assign"
      ? {
          ...item,
          assignee: change.assignee,
          assigneeCustomerId: change.assignee?.id ?? null,
          assignedAt: change.assignee ? new Date().toISOString() : "",
          lockVersion: item.lockVersion + 1,
        }
      : null;

/**
 * Without an assignee filter every item fits. An item given to person 7 fits the filter "7" but
 * not `UNASSIGNED`, so reassigning it can take it out of a filtered list.
 */
const belongs = ({ assigneeCustomerId }: WorkItem, { assignee }: Record<string, unknown>) =>
  !assignee || assignee === (assigneeCustomerId === null ? UNASSIGNED : String(assigneeCustomerId));

/** Assigns an item, snoozes it, or says that it is done or isn't. The lists show it at once. */
export function useChangeWorkItem(brandId: string) {
  const { t } = useTranslation("socialWork", { keyPrefix: "toast" });
  const format = useFormat();
  const path = workItemsPath(brandId);
  return useWrite({
    // The action's name is also the last part of the address, so renaming one in `WorkItemChange`
    // changes the request.
    write: (change: WorkItemChange, attempt) =>
      changeAtOnce({ path, id: change.item.id, change: changed(change), belongs, of: WorkItem }, async () =>
        readAnswer(
          WorkItem,
          await apiClient.post(`${path}/${change.item.id}/${change.action}`, bodyOf(change), attempt),
        ),
      ),
    refreshes: { path },
    // The messages use the change as it was asked for, not the item in the answer, which is
    // ignored here.
    success(_, change) {
      if (change.action === "assign")
        return change.assignee ? t("assigned", { name: change.assignee.displayName }) : t("unassigned");
      if (change.action === "snooze") return t("snoozed", { time: format.moment(change.until) });
      return t({ done: "done", unsnooze: "unsnoozed", reopen: "reopened" }[change.action]);
    },
    failure: { version_conflict: t("conflict"), otherwise: t("failed") },
  });
}
