/*
 * Keeps the tasks of an event: their fields, the log of their status changes, the tile that counts
 * them and the routes that write them. Writing a task first settles completed_at from its status,
 * then logs a change of status, and on completion makes the next task of a repeated one.
 * Suggestions lie in the same table and count as tasks once they are accepted. The tile and the
 * repeating both go by completed_at, so a status mustn't be written without it.
 */
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { dayAt } from "../events/event-rules.ts";
import { fromApiTime, toApiDay, toIso } from "../times.ts";
import { nameOf } from "../names.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { addCollection, enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "./collection.ts";
import { successorOf } from "./tasks/repeat.ts";
import { seedTasks } from "./tasks/seed.ts";
import { addTile } from "./tiles.ts";

interface TaskPerson {
  customer_id: number;
  customer_name: string | null;
}

/**
 * Serves as the list of fields with their defaults and, through typeof, as the type of a task in
 * the functions below.
 */
export const taskFields = {
  title: "",
  description_md: noText,
  module: "other",
  subject_kind: "event",
  subject_id: noText,
  /** "todo", "in_progress", "blocked" or "done". */
  status: "todo",
  /** "urgent", "high", "medium" or "low". */
  priority: "medium",
  due_date: noText,
  estimated_minutes: noNumber,
  parent_task_id: noNumber,
  recurrence_rule: noText,
  recurring_template_id: noNumber,
  assignees: [] as TaskPerson[],
  watchers: [] as TaskPerson[],
  source_kind: "manual",
  source_entity_kind: noText,
  source_entity_id: noText,
  source_entity_child_id: noText,
  source_entity_label: noText,
  /** Of what the assistant proposes: "suggested", then "accepted" or "dismissed". */
  suggestion_status: noText,
  created_by_kind: "user",
  completed_at: noText,
};

export const tasks = workspaceTable(taskFields, seedTasks);

/**
 * Rows are added when an existing task changes its status; creating a task leaves no entry.
 */
export const taskStatusChanges = table<{
  id: string;
  eventId: string;
  taskId: string;
  from_status: string;
  to_status: string;
  customer_name: string;
  created_at: string;
}>();

/** What somebody has added to a task: a comment, a file and so on. */
export interface TaskEntryRow {
  id: string;
  eventId: string;
  taskId: string;
  customer_id?: number;
  customer_name?: string;
  created_at?: string;
  body_md?: string;
  name?: string;
  url?: string;
  tag?: string;
  minutes?: number;
  note?: string;
}
export const taskAttachments = table<TaskEntryRow>();
export const taskTags = table<TaskEntryRow>();

/** Whether somebody has added or accepted it. */
export const isOnList = ({ suggestion_status }: typeof taskFields) =>
  !suggestion_status || suggestion_status === "accepted";

addTile("tasks", (world, eventId) => {
  const ofEvent = tasks(world).all((task) => task.eventId === eventId && isOnList(task));
  // Goes by completed_at, which the routes keep in step with the status "done".
  const open = ofEvent.filter((task) => !task.completed_at);
  const today = dayAt(world, eventId);
  // Days are compared as text, and a task due today isn't late yet. An event without tasks gets no
  // words, while one whose tasks are finished gets "tasks.clear".
  return {
    count: open.length,
    needsAttention: open.filter(({ due_date }) => due_date && due_date < today).length,
    words: open.length > 0 ? "tasks.open" : ofEvent.length > 0 ? "tasks.clear" : undefined,
  };
});

/** Tasks for benchmarks: due one a day from three months before the event on, and in each status in turn. */
export function addManyTasks(world: World, eventId: string, count: number): void {
  const start = fromApiTime(world.events.find(eventId)!.startDate);
  const statuses = ["todo", "in_progress", "blocked"];
  // Place 0 is due 90 days before the start, place 90 on the day itself and place 119 29 days
  // after it. Place 120 begins again at 90 days before.
  for (let place = 0; place < count; place++)
    enter(world, "task", tasks, {
      ...taskFields,
      eventId,
      title: `Task ${place + 1}`,
      status: statuses[place % statuses.length]!,
      due_date: toApiDay(start + ((place % 120) - 90) * DAY),
    });
}

export function addTaskRoutes(api: Api): void {
  /** A repeated task that is done makes the next one, once, with its files and tags. */
  function repeat(task: WorkspaceRow & typeof taskFields): void {
    const next = successorOf(api.world, task, tasks(api.world).find(task.recurring_template_id ?? "")?.due_date);
    const { eventId, id: _, version: __, created_at: ___, updated_at: ____, ...fields } = task;
    // A later task of the series means that this one has had its successor. So reopening a task
    // and finishing it again doesn't make a second. The ids are compared as numbers, because as
    // text "10" would come before "9".
    const isThere =
      next &&
      tasks(api.world).all(
        (other) => other.recurring_template_id === next.recurring_template_id && Number(other.id) > Number(task.id),
      ).length > 0;
    if (!next || isThere) return;
    // What the successor brings overrides the old fields, and the status and completion are reset
    // last, since the task copied from is done.
    const made = enter(api.world, "task", tasks, { ...fields, ...next, eventId, status: "todo", completed_at: null });
    // Comments and logged time stay with the finished task.
    for (const entries of [taskAttachments(api.world), taskTags(api.world)])
      for (const entry of entries.all(({ taskId }) => taskId === task.id))
        entries.create({ ...entry, taskId: made.id });
  }

  // Saving a finished task again keeps its first time of completion. Any other status clears it,
  // so a reopened task gets a new time when it is next done.
  const completion = ({ status, completed_at }: typeof taskFields) => ({
    completed_at: status === "done" ? (completed_at ?? toIso(api.world.now())) : null,
  });
  const { addAction } = addCollection(api, {
    path: "tasks",
    kind: "task",
    table: tasks,
    fields: taskFields,
    writers: "event.tasks",
    filters: ["suggestion_status", "module", "subject_kind", "subject_id"],
    check: ({ title }) => ({ title: !title.trim() && "Required" }),
    onCreate: completion,
    onChange: completion,
    // Creating has no before and removing has no after, so both end at once. A task created as
    // done is therefore neither logged nor repeated.
    onWritten({ before, after }, { user }) {
      if (!before || !after || before.status === after.status) return;
      taskStatusChanges(api.world).create({
        eventId: after.eventId,
        taskId: after.id,
        from_status: before.status,
        to_status: after.status,
        customer_name: nameOf(user),
        created_at: toIso(api.world.now()),
      });
      // True just for the step from open to finished, not for later edits of a finished task.
      if (after.completed_at && !before.completed_at) repeat(after);
    },
  });

  // Someone may correct the title, priority or due day while accepting. Other fields are ignored,
  // and so are empty values, so a due day can't be cleared this way.
  addAction("accept", (task, { sent }) => {
    const given = Object.entries(sent).filter(
      ([name, value]) => ["title", "priority", "due_date"].includes(name) && value,
    );
    return { ...Object.fromEntries(given), suggestion_status: "accepted" };
  });
  // The row stays in the table, but isOnList no longer counts it.
  addAction("dismiss", () => ({ suggestion_status: "dismissed" }));
}
