import { getI18n } from "react-i18next";
import type { TaskDueState } from "./days";
import type { Subject } from "./subject";
import { subjectToServer } from "./subject";

/** From the most pressing. */
export const PRIORITIES = ["urgent", "high", "medium", "low"] as const;

/** Of a task without one too. */
export const priorityOf = ({ priority }: { priority: string }) =>
  PRIORITIES.find((known) => known === priority) ?? "medium";

/** "Due tomorrow"; nothing without a due day. The page has loaded the catalogue "mobile". */
export function dueText(due: TaskDueState): string {
  const say = (key: string, count?: number) => getI18n().t(`mobile:taskList.due.${key}`, { count });
  switch (due.state) {
    case "no-due-date":
      return "";
    case "completed":
      return say("completed");
    case "overdue":
      return say("overdue", due.daysPast);
    case "due-today":
      return say("today");
    default:
      return due.daysAhead === 1 ? say("tomorrow") : say("inDays", due.daysAhead);
  }
}

/** What a task is about, where the record's name isn't known: "Film #12". */
export function subjectText(subject: Subject): string {
  const { kind, id } = subjectToServer(subject);
  return getI18n().t(`mobile:taskList.subjects.${kind}`, { id });
}
