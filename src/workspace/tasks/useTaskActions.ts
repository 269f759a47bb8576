/*
 * Turns the list of statuses into the actions offered for a task and carries them out through the
 * collection's `change` and `remove`. The tick and the menu both end in `setStatus`, which sends
 * the status and the matching `done` together. A removal waits for an answer to its question, so
 * the caller has to render the returned `dialog`.
 */
import { useTranslation } from "react-i18next";
import { notifySuccess } from "@/kernel/store/notices";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { sentences } from "@/kit/values/sentences";
import { tasks as taskList, type EmTask } from "../tasks";
import { useCollection } from "../useCollection";
import { useWorkspace } from "../useWorkspace";
import { useTaskStatuses } from "./task-lists";

/** What is done to a task from its row, its card or its panel. Failures are told by the list. */
export function useTaskActions() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  const mayEdit = useWorkspace().permissions.canManageTasks;
  const { change, remove } = useCollection(taskList);
  const statuses = useTaskStatuses();
  const question = useConfirm();
  // A status missing from the list, for instance before it has loaded, counts as done only if its
  // key is "done".
  const isDone = (status: string) => statuses.find(({ key }) => key === status)?.isTerminal ?? status === "done";

  async function setStatus(task: EmTask, status: string): Promise<void> {
    if (status === task.status) return;
    const done = isDone(status);
    const saved = await change(task, { status, done }).catch(() => undefined);
    // Told only when an open task becomes done; a move from one finishing status to another is
    // silent.
    if (saved && done && !task.done) notifySuccess(t("toasts.done"));
  }

  // Gives the first status on the other side: for an open task the first terminal one, for a done
  // task the first that isn't.
  const toggled = (task: EmTask): string =>
    statuses.find(({ isTerminal }) => isTerminal !== task.done)?.key ?? (task.done ? "todo" : "done");
  const toggleDone = (task: EmTask): void => void setStatus(task, toggled(task));

  /** Whether it is gone. */
  async function removeTask(task: EmTask): Promise<boolean> {
    const isSure = await question.confirm({
      title: t("removeTitle"),
      message: sentences(
        t("removeMessage", { title: task.title }),
        // A finished one has been followed by the next already.
        task.recurrenceRule && !task.done && t("removeRepeated"),
      ),
      confirmLabel: t("actions.remove"),
      tone: "danger",
    });
    if (!isSure) return false;
    // A failure resolves to false, just like a refusal, so callers needn't catch anything.
    return remove(task).then(
      () => (notifySuccess(t("toasts.removed")), true),
      () => false,
    );
  }

  // Entries are `false` for those who may not edit. The current status and the toggle's target are
  // left out: with To do, In progress and Done, an open "To do" task offers mark done, move to In
  // progress and remove.
  const menuOf = (task: EmTask) => [
    mayEdit && { label: t(task.done ? "actions.reopen" : "actions.markDone"), onClick: () => toggleDone(task) },
    ...statuses.map(
      ({ key, label }) =>
        mayEdit &&
        ![task.status, toggled(task)].includes(key) && {
          label: t("actions.moveTo", { status: label }),
          onClick: () => void setStatus(task, key),
        },
    ),
    mayEdit && {
      label: t("actions.remove"),
      variant: "danger" as const,
      onClick: () => void removeTask(task),
    },
  ];

  return { mayEdit, setStatus, toggleDone, removeTask, menuOf, dialog: question.dialog };
}
