import { differenceInCalendarDays, isValid, parseISO } from "date-fns";
import type { EmTask } from "./tasks";

export type TaskDueState =
  | { state: "no-due-date" }
  | { state: "completed" | "due-today"; dueDate: string }
  | { state: "overdue"; dueDate: string; daysPast: number }
  | { state: "due-soon" | "upcoming"; dueDate: string; daysAhead: number };

/** How a task stands to its due day, which begins at the viewer's own midnight. */
export function taskDueState({ dueDate, done }: Pick<EmTask, "dueDate" | "done">, now = new Date()): TaskDueState {
  const day = parseISO(dueDate?.slice(0, 10) ?? "");
  if (!dueDate || !isValid(day)) return { state: "no-due-date" };
  if (done) return { state: "completed", dueDate };
  const days = differenceInCalendarDays(day, now);
  if (days < 0) return { state: "overdue", dueDate, daysPast: -days };
  if (days === 0) return { state: "due-today", dueDate };
  return { state: days <= 7 ? "due-soon" : "upcoming", dueDate, daysAhead: days };
}

/** The stages of an event's preparation, in days before (negative) and after it. `eventManagement:phases` names them. */
export const PLANNING_PHASES = [
  { key: "t_minus_90d", from: -90, to: -61 },
  { key: "t_minus_60d", from: -60, to: -31 },
  { key: "t_minus_30d", from: -30, to: -15 },
  { key: "t_minus_14d", from: -14, to: -8 },
  { key: "t_minus_7d", from: -7, to: -4 },
  { key: "t_minus_3d", from: -3, to: -2 },
  { key: "t_minus_1d", from: -1, to: 0 },
  { key: "event_days", from: 0, to: 0 },
  { key: "post_event", from: 1, to: 30 },
] as const;
