/*
 * Provides the two writes of the workload view: handing a task to somebody else and saving a time
 * estimate. Both name the same paths to refresh, because either one changes the workload as well
 * as the tasks.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { describeLogisticsFailure } from "@/workspace/describe-failure";
import { assignTask, unassignTask } from "@/workspace/task-people";
import { workloadPath, type TaskMove, type UnestimatedTask } from "./workload";

/** Evens out who does what. */
export function useWorkloadActions(eventId: string) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "workload" });
  const refreshes = { path: [workloadPath(eventId), `event/${eventId}/tasks`] };

  /** The new person comes first: a failure half way leaves the task with both, never with nobody. */
  const moveTask = useWrite({
    async write({ taskId, fromCustomerId, toCustomerId }: TaskMove) {
      await assignTask(eventId, taskId, toCustomerId);
      // Null means that nobody had the task, so there is nobody to take off and the assignment
      // alone completes the move.
      if (fromCustomerId) await unassignTask(eventId, taskId, fromCustomerId);
    },
    // The wording goes by `fromName`, the removal by `fromCustomerId`: a holder with an id but no
    // name is still taken off.
    confirm: ({ taskTitle, fromName, toName }) => ({
      title: t("moveTitle", { task: taskTitle }),
      message: t(fromName ? "moveBody" : "moveBodyTo", { to: toName, from: fromName }),
      confirmLabel: t("moveTo", { name: toName }),
    }),
    refreshes,
    success: (_, { taskTitle, toName }) => t("toasts.moved", { task: taskTitle, name: toName }),
    failure(failure) {
      // The assignment may have gone through before the removal failed, so what is on screen can
      // be out of date even now.
      void refresh(refreshes);
      return describeLogisticsFailure(failure);
    },
  });

  const setEstimate = useWrite({
    write: ({ task, minutes }: { task: UnestimatedTask; minutes: number }) =>
      apiClient.patch(`event/${eventId}/tasks/${task.id}`, {
        estimated_minutes: minutes,
        expected_version: task.version,
      }),
    refreshes,
    success: t("toasts.estimateSaved"),
    failure: describeLogisticsFailure,
  });
  return { moveTask, setEstimate };
}
