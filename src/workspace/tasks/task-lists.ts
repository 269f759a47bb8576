import { useQuery } from "@tanstack/react-query";
import { flag, id, number, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";

const TaskStatusConfig = record({
  key: text,
  label: text,
  color: text,
  position: number,
  /** A task with this status is done. */
  isTerminal: flag,
  isBlocked: flag,
});
/** One of the steps that the tasks go through; a column of the board. */
export type TaskStatusConfig = Infer<typeof TaskStatusConfig>;

const TaskDependency = record({ id, predecessorTaskId: text, successorTaskId: text });
/** One task that waits for another. */
export type TaskDependency = Infer<typeof TaskDependency>;

export const dependenciesPath = (eventId: string) => `event/${eventId}/task-dependencies`;

export function useTaskStatuses() {
  const query = useQuery(listQuery({ path: `event/${useOpenEvent().id}/task-statuses`, of: TaskStatusConfig }));
  return { ...query, statuses: (query.data ?? []).toSorted((one, other) => one.position - other.position) };
}

export const useTaskDependencies = (): TaskDependency[] =>
  useQuery(listQuery({ path: dependenciesPath(useOpenEvent().id), of: TaskDependency })).data ?? [];
