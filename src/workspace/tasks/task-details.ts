import { id, number, record, text, type Schema } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { TaskPerson } from "../tasks";

const detail =
  <Row>(part: string, of: Schema<Row>) =>
  (eventId: string, taskId: string) => ({
    ...listQuery({ path: `event/${eventId}/tasks/${encodeURIComponent(taskId)}/${part}`, of }),
    // A task that is still being made has none.
    enabled: /^\d+$/.test(taskId),
  });

const entry = { id, taskId: text, customerName: text, createdAt: text };

/**
 * What belongs to one task, each part a list of its own: `useQuery(taskDetails.comments(eventId, task.id))`. One that
 * fails leaves the others alone.
 */
export const taskDetails = {
  assignees: detail("assignees", TaskPerson),
  watchers: detail("watchers", TaskPerson),
  statusChanges: detail("status-changes", record({ ...entry, fromStatus: text, toStatus: text })),
  comments: detail("comments", record({ ...entry, bodyMd: text })),
  attachments: detail("attachments", record({ ...entry, name: text, url: text })),
  dependencies: detail("dependencies", record({ id, predecessorTaskId: text, successorTaskId: text })),
  tagAssignments: detail("tag-assignments", record({ id, taskId: text, tag: text })),
  timeLogs: detail("time-logs", record({ ...entry, minutes: number, note: text })),
};
