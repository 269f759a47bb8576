import { searchFor } from "@/kit/values/typed-search";
import { taskDueState } from "../days";
import { PRIORITIES, priorityOf } from "../task-words";
import type { EmTask, TaskPerson } from "../tasks";
import type { TaskStatusConfig } from "./task-lists";

const rankOf = (task: EmTask) => PRIORITIES.indexOf(priorityOf(task));
const byText = (one: string, other: string) => (one < other ? -1 : one > other ? 1 : 0);

/** The most pressing first, then the earliest due; of those alike, the oldest. */
export const compareTasks = (one: EmTask, other: EmTask): number =>
  rankOf(one) - rankOf(other) ||
  byText(one.dueDate || "9999", other.dueDate || "9999") ||
  byText(one.createdAt, other.createdAt);

export interface BoardColumn extends TaskStatusConfig {
  /** For the tasks whose status has no column: nothing can be put there. */
  isOther?: boolean;
  tasks: EmTask[];
}

/** The tasks by their status. Those of an unknown one stand in a last column, which is only there for them. */
export function boardColumns(tasks: EmTask[], statuses: TaskStatusConfig[], otherLabel: string): BoardColumn[] {
  const sorted = tasks.toSorted(compareTasks);
  const known = new Set(statuses.map(({ key }) => key));
  const others = sorted.filter(({ status }) => !known.has(status));
  const columns = statuses
    .toSorted((one, other) => one.position - other.position)
    .map((status) => ({ ...status, tasks: sorted.filter((task) => task.status === status.key) }));
  const other = { key: "other", label: otherLabel, color: "", position: 999, isTerminal: false, isBlocked: false };
  return others.length ? [...columns, { ...other, isOther: true, tasks: others }] : columns;
}

export const TASK_FILTERS = {
  /** "" for what is left to do, "all", or one status. */
  status: "",
  /** A name, or "-" for nobody. */
  assignee: "",
  module: "",
  priority: "",
  /** "overdue", "today", "week" or "undated". */
  due: "",
};
export type TaskFilters = typeof TASK_FILTERS;

function isDueWithin(task: EmTask, due: string): boolean {
  const { state } = taskDueState(task);
  if (due === "undated") return state === "no-due-date";
  if (due === "overdue") return state === "overdue";
  return state === "due-today" || (due === "week" && state === "due-soon");
}

interface Sought {
  /** What has been searched for, and the text where it is looked for. */
  words: string;
  text: string;
  /** Nobody does what only such people were to do. */
  hasLeft: (person: TaskPerson) => boolean;
}

/** Whether the filters let a task through. */
export function isTaskShown(task: EmTask, filters: TaskFilters, { words, text, hasLeft }: Sought): boolean {
  const { status, assignee, module, priority, due } = filters;
  const isNobodys = !task.assignees || !!task.taskAssignees?.every(hasLeft);
  return (
    (status === "all" || (status ? task.status === status : !task.done)) &&
    (!assignee || (assignee === "-" ? isNobodys : !!task.assignees?.includes(assignee))) &&
    (!module || task.module === module) &&
    (!priority || priorityOf(task) === priority) &&
    (!due || isDueWithin(task, due)) &&
    searchFor(words)(text)
  );
}
