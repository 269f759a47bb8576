/*
 * Sums up the due state of a task in one small badge. The state picks the colour and icon from a
 * table, and the text joins the words for that state with a day.
 */
import { useFormat } from "@/kernel/format/useFormat";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import type { IconName } from "@/kit/icons/Icon";
import { taskDueState, type TaskDueState } from "../days";
import { dueText } from "../task-words";
import type { EmTask } from "../tasks";

/**
 * Null stands for no badge. The Record type makes the compiler ask for an entry when a state is
 * added.
 */
const LOOKS: Record<TaskDueState["state"], [BadgeVariant, IconName?] | null> = {
  "no-due-date": null,
  overdue: ["danger", "warning"],
  "due-today": ["pending", "clock-2"],
  "due-soon": ["pending", "clock-2"],
  upcoming: ["silver", "clock-2"],
  completed: ["success", "tick-circle"],
};

interface TaskDueBadgeProps {
  task: Pick<EmTask, "dueDate" | "done"> & { completedAt?: EmTask["completedAt"] };
}

/** When a task is due, and how that stands, or when it was done. Its page loads the catalogue "mobile". */
export function TaskDueBadge({ task }: TaskDueBadgeProps) {
  const format = useFormat();
  const due = taskDueState(task);
  const look = LOOKS[due.state];
  // The table already gives null for this state; naming it as well lets TypeScript know that due
  // has a dueDate below.
  if (!look || due.state === "no-due-date") return null;
  const [variant, iconName] = look;
  const shape = { day: "numeric", month: "short" } as const;
  const isDone = due.state === "completed";
  // A finished task shows the day it was completed. If that is not known, the filter below drops
  // the gap and the words stand alone.
  const day = isDone ? task.completedAt && format.day(task.completedAt, shape) : format.venueDay(due.dueDate, shape);
  const text = [dueText(due), day].filter(Boolean).join(" · ");
  return <Badge size="small" variant={variant} iconName={iconName} text={text} />;
}
