/*
 * Draws one task as an entry of the list: a priority badge and a linked title, with a line of
 * facts below. A done task is struck through in its first block alone, as `TaskFacts` sits outside
 * it. The link passes `OVER_LIST` as navigation state and keeps the scroll position, so opening a
 * task does not move the list.
 */
import { OVER_LIST } from "@/kernel/lists/useStepBack";
import { cn } from "@/kit/cn";
import { RowLink } from "@/kit/table/RowLink";
import type { EmTask } from "../tasks";
import { PriorityBadge } from "./PriorityBadge";
import { TaskFacts } from "./TaskFacts";

interface TaskListRowProps {
  task: EmTask;
  subject?: string;
  /** How many others must be done first. */
  waitsFor?: number;
  /** Opens it. */
  address: string;
}

export function TaskListRow({ task, subject, waitsFor, address }: TaskListRowProps) {
  return (
    <div className="tw:min-w-0">
      <div className={cn(task.done && "tw:line-through tw:decoration-ink-faint")}>
        <span className="tw:mr-2 tw:inline-block tw:align-top">
          <PriorityBadge task={task} />
        </span>
        <RowLink to={address} state={OVER_LIST} preventScrollReset>
          {task.title}
        </RowLink>
      </div>
      <TaskFacts task={task} subject={subject} waitsFor={waitsFor} />
    </div>
  );
}
