/*
 * Draws a row of clearable selects, one for each way to narrow the task list. It holds no state:
 * the chosen values come from filters, and a choice is reported as a change of that single key,
 * which the caller has to merge with the rest. Empty text stands for a filter that is not set.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FilterBar, type FilterBarProps } from "@/kit/table/FilterBar";
import { Select } from "@/kit/select/Select";
import { tasksWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { EM_MODULES } from "../modules";
import { PRIORITIES } from "../task-words";
import type { EmTask } from "../tasks";
import type { TaskStatusConfig } from "./task-lists";
import type { TaskFilters } from "./task-order";

interface TaskFilterBarProps {
  /**
   * Read just for the names of the assignees on offer.
   */
  tasks: EmTask[];
  /** None on the board, which shows them all. */
  statuses?: TaskStatusConfig[];
  filters: TaskFilters;
  onChange: (filters: Partial<TaskFilters>) => void;
  bar: FilterBarProps;
  /** Stands among the filters. */
  children?: ReactNode;
}

export function TaskFilterBar({ tasks, statuses, filters, onChange, bar, children }: TaskFilterBarProps) {
  const { t } = useTranslation("eventManagement");
  const say = (key: string) => t(`tasks.filters.${key}`);
  // The choice is drawn from the tasks given, so somebody without a task among them is not
  // offered. The set leaves one entry for a name that stands on several tasks.
  const names = [...new Set(tasks.flatMap(({ assignees = [] }) => assignees))].toSorted((one, other) =>
    one.localeCompare(other),
  );
  // The name is at once the key in filters and the key of the label; the second argument is the
  // key of the placeholder, which tells what an unset filter means. Clearing gives no option,
  // which is turned into empty text.
  const choice = (name: keyof TaskFilters, all: string, options: { value: string; label: string }[]) => (
    <Select
      isClearable
      ariaLabel={say(name)}
      placeholder={say(all)}
      options={options}
      value={options.find(({ value }) => value === filters[name]) ?? null}
      onChange={(option) => onChange({ [name]: option?.value ?? "" })}
    />
  );
  return (
    <FilterBar {...bar} walkthroughId={tasksWalkthrough.anchors.filters}>
      {statuses &&
        choice("status", "open", [
          ...statuses.map(({ key, label }) => ({ value: key, label })),
          { value: "all", label: say("allStatuses") },
        ])}
      {choice("assignee", "allAssignees", [
        ...names.map((name) => ({ value: name, label: name })),
        { value: "-", label: say("nobody") },
      ])}
      {choice(
        "due",
        "allDue",
        ["overdue", "today", "week", "undated"].map((value) => ({ value, label: say(value) })),
      )}
      {choice(
        "priority",
        "allPriorities",
        PRIORITIES.map((value) => ({ value, label: t(`tasks.priorities.${value}`) })),
      )}
      {choice(
        "module",
        "allModules",
        EM_MODULES.map((value) => ({ value, label: t(`modules.${value}`) })),
      )}
      {children}
    </FilterBar>
  );
}
