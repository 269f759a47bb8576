import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { textOr } from "@/kernel/api/fallback-fields";
import { collection } from "../collection";

const OperationsTask = record({
  id,
  title: text,
  description: text,
  /** "pending" or "complete". */
  status: textOr("pending"),
  /** In days from the event's first one, before it negative. */
  dueOffsetDays: optional(number),
  /** Why somebody has to look at it; null once that was dismissed. */
  escalationReason: optional(text),
  /** What Orin has read that seems to settle it. */
  signal: optional(record({ id, summary: text })),
  /** What she would write to whoever has to answer. */
  draftEmail: optional(record({ to: text, subject: text, body: text })),
  chasedAt: optional(text),
  version: number,
});
/** Work for the event that Orin watches over. */
export type OperationsTask = Infer<typeof OperationsTask>;

export const operationsTasks = collection({
  path: "operations-tasks",
  kind: "operations_task",
  of: OperationsTask,
  toBody: ({ status }) => ({ status }),
  label: "eventManagement:records.operationsTask",
  nameOf: ({ title }) => title,
});
