import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

export const workloadPath = (eventId: string): string => `event/${eventId}/workload`;

const PersonWorkload = record({
  name: text,
  /** On one of the days at least. */
  overloaded: flag,
  taskMinutes: number,
  shiftMinutes: number,
  shiftCount: number,
  /** How many of their tasks say nothing of the time that they need. */
  unestimatedTasks: number,
  undatedMinutes: number,
  byDay: list(record({ date: text, totalMinutes: number })),
});
export type PersonWorkload = Infer<typeof PersonWorkload>;

const TaskMove = record({
  taskId: id,
  taskTitle: text,
  minutes: number,
  /** Null for a task that nobody had. */
  fromCustomerId: optional(id),
  fromName: text,
  toCustomerId: id,
  toName: text,
});
export type TaskMove = Infer<typeof TaskMove>;

const UnestimatedTask = record({ id, title: text, version: number });
export type UnestimatedTask = Infer<typeof UnestimatedTask>;

const Workload = record({
  people: list(PersonWorkload),
  suggestions: list(TaskMove),
  missingEstimates: list(UnestimatedTask),
  truncated: flag,
});

export const workloadQuery = (eventId: string, days: number, hoursPerDay: number) => ({
  ...recordQuery({
    path: workloadPath(eventId),
    params: { days, hours_per_day: hoursPerDay },
    of: Workload,
  }),
  meta: { follows: ["task", "shift"] },
});
