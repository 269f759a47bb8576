import { useFormat } from "@/kernel/format/useFormat";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import type { IconName } from "@/kit/icons/Icon";
import { taskDueState, type TaskDueState } from "../days";
import { dueText } from "../task-words";
import type { EmTask } from "../tasks";

const LOOKS: Record<TaskDueState["state"], [BadgeVariant, IconName?] | null> = {
  "no-due-date": null,
  overdue: ["danger", "warning"],
  "due-today": ["pending", "clock-2"],
  "due-soon": ["pending", "clock-2"],
  upcoming: ["silver", "clock-2"],
  completed: ["success", "tick-circle"],
};

/** When a task is due, and how that stands. Its page loads the catalogue "mobile". */
export function TaskDueBadge({ task }: { task: Pick<EmTask, "dueDate" | "done"> }) {
  const format = useFormat();
  const due = taskDueState(task);
  const look = LOOKS[due.state];
  if (!look || due.state === "no-due-date") return null;
  const [variant, iconName] = look;
  const day = format.venueDay(due.dueDate, { day: "numeric", month: "short" });
  return <Badge size="small" variant={variant} iconName={iconName} text={`${dueText(due)} · ${day}`} />;
}
