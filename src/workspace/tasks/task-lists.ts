/*
 * Supplies the statuses a task can have, built from a fixed list with translated labels, and the
 * dependencies between the open event's tasks, fetched from the server when the workspace is live.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { id, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { statusColors } from "@/kit/badges/StatusDot";
import { isWorkspaceLive } from "../workspace-mode";

/** One of the steps that the tasks go through; a column of the board. */
export interface TaskStatusConfig {
  /**
   * Compared with a task's `status`; a task whose status matches no key ends up in the extra
   * column of boardColumns.
   */
  key: string;
  label: string;
  color: string;
  position: number;
  /** A task with this status is done. */
  isTerminal: boolean;
  isBlocked: boolean;
}

/**
 * The order matters: the index becomes `position`, by which the board sorts its columns.
 */
const STATUSES = [
  { key: "todo", color: statusColors.inert },
  { key: "in_progress", color: statusColors.active },
  { key: "blocked", color: statusColors.attention, isBlocked: true },
  { key: "done", color: statusColors.healthy, isTerminal: true },
];

export function useTaskStatuses(): TaskStatusConfig[] {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.statuses" });
  // The two flags stand before the spread so that an entry can override them: "blocked" gets
  // isBlocked true, isTerminal false and position 2.
  return STATUSES.map((status, position) => ({
    isTerminal: false,
    isBlocked: false,
    ...status,
    position,
    label: t(status.key),
  }));
}

const TaskDependency = record({ id, predecessorTaskId: text, successorTaskId: text });
/** One task that waits for another. */
type TaskDependency = Infer<typeof TaskDependency>;

export const dependenciesPath = (eventId: string) => `event/${eventId}/task-dependencies`;

export function useTaskDependencies(): TaskDependency[] {
  const path = dependenciesPath(useOpenEvent().id);
  // Without the live workspace nothing is fetched. While there is no data, callers get an empty
  // list, so they can't tell loading or failure from a lack of dependencies.
  return useQuery({ ...listQuery({ path, of: TaskDependency }), enabled: isWorkspaceLive }).data ?? [];
}
