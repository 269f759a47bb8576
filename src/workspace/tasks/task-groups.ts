import type { TFunction } from "i18next";
import { EM_MODULES } from "../modules";
import { PRIORITIES, priorityOf } from "../task-words";
import type { EmTask } from "../tasks";
import type { TaskStatusConfig } from "./task-lists";
import { boardColumns } from "./task-order";

export const GROUPINGS = ["status", "priority", "module", "assignee", "subject"];

export interface TaskGroup {
  key: string;
  /** None for a list that isn't grouped. */
  label?: string;
  tasks: EmTask[];
}

interface GroupWords {
  statuses: TaskStatusConfig[];
  subjectOf: (task: EmTask) => string | undefined;
  /** Reads the catalogue "eventManagement". */
  t: TFunction;
}

/** The tasks under the headings of one of the `GROUPINGS`, each in the order given; for "" they stand together. */
export function groupTasks(tasks: EmTask[], grouping: string, { statuses, subjectOf, t }: GroupWords): TaskGroup[] {
  /** The known keys come first, the others in alphabetical order. */
  function by(known: readonly string[], keyOf: (task: EmTask) => string | undefined, labelOf: (key: string) => string) {
    const keys = new Set([...known, ...tasks.map((task) => keyOf(task) ?? "").toSorted()]);
    return [...keys]
      .map((key) => ({ key, label: labelOf(key), tasks: tasks.filter((task) => (keyOf(task) ?? "") === key) }))
      .filter((group) => group.tasks.length > 0);
  }
  const ungrouped = [{ key: "all", tasks }];
  if (!tasks.length) return ungrouped;
  switch (grouping) {
    case "status":
      return boardColumns(tasks, statuses, t("tasks.otherStatus")).filter((column) => column.tasks.length > 0);
    case "priority":
      return by(PRIORITIES, priorityOf, (key) => t(`tasks.priorities.${key}`));
    case "module":
      return by(
        EM_MODULES,
        ({ module }) => module,
        (key) => t(`modules.${key}`),
      );
    case "assignee":
      return by(
        [],
        ({ assignee }) => assignee,
        (key) => key || t("tasks.filters.nobody"),
      );
    case "subject":
      return by([], subjectOf, (key) => key || t("subjects.event"));
    default:
      return ungrouped;
  }
}
