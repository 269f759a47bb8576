/*
 * Adds the routes for what surrounds a task: comments, files, tags, logged time, the history of
 * its status, the order between tasks and people's saved views. The four kinds of entry share one
 * setup, and writing one tells the workspace that the task was updated, though its row stays the
 * same. Dependencies are checked for circles before they are stored, and the search for circles
 * itself needs the stored ones to be free of them.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventFor } from "../../rights.ts";
import { nameOf } from "../../names.ts";
import { addResource } from "../../resource.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { tellWorkspace } from "../changes.ts";
import { taskAttachments, tasks, taskStatusChanges, taskTags, type TaskEntryRow } from "../tasks.ts";

type Dependency = {
  id: string;
  eventId: string;
  predecessor_task_id: number;
  successor_task_id: number;
};

/**
 * A row says that the successor waits for the predecessor. Both are task ids as numbers, unlike
 * the text ids of the tasks themselves.
 */
const dependencies = table<Dependency>();

/** Whether a task waits for another, also through those between them. */
function waitsFor(all: Dependency[], task: number, other: number): boolean {
  const earlier = all.filter((each) => each.successor_task_id === task).map((each) => each.predecessor_task_id);
  // Goes back step by step. If 3 waits for 2 and 2 waits for 1, asking whether 3 waits for 1 finds
  // 2 first and then 1. It ends because the stored rows form no circle.
  return earlier.some((each) => each === other || waitsFor(all, each, other));
}

/** The ways in which people look at the tasks, each their own. */
const views = table<{ id: string; eventId: string; userId: string; name: string; filters: object }>();

/** What people add to a task, with the fields that they fill in. */
const ENTRIES = [
  { part: "comments", rows: table<TaskEntryRow>(), fields: { body_md: "" } },
  { part: "attachments", rows: taskAttachments, fields: { name: "", url: "" } },
  { part: "tag-assignments", rows: taskTags, fields: { tag: "" } },
  { part: "time-logs", rows: table<TaskEntryRow>(), fields: { minutes: 0, note: "" } },
];

export function addTaskDetailRoutes(api: Api): void {
  const { app, world } = api;
  const base = "event/:eventId/tasks/:taskId";

  /** The task itself stays as it is: pages that show it read again what belongs to it. */
  const tellOf = ({ eventId, taskId }: TaskEntryRow) =>
    tellWorkspace(
      world,
      eventId,
      "em_entity.updated",
      () => ({ entity_kind: "task", operation: "update", version: tasks(world).find(taskId)?.version, payload: null }),
      taskId,
    );

  for (const { part, rows, fields } of ENTRIES)
    addResource(api, {
      path: `${base}/${part}`,
      table: rows,
      may: { read: "event.workspace", write: "event.tasks" },
      fields,
      arrange: (all) => all,
      // A task may have been removed while its page was still open, so an entry for it is refused.
      // The empty object means that no field has an error.
      check({ taskId }) {
        if (!tasks(world).find(taskId)) throw new Refusal(404, "This task doesn't exist any more");
        return {};
      },
      // Who wrote the entry and when come from the signed-in user and the clock, not from the
      // fields a person fills in.
      onCreate: (_, { user }) => ({
        customer_id: Number(user.id),
        customer_name: nameOf(user),
        created_at: toIso(world.now()),
      }),
      // After a removal only before is left, and it still names the task to tell about.
      onWritten: ({ before, after }) => tellOf((after ?? before)!),
    });
  // Can be listed but not written here, as the entries come from changes to the task.
  addResource(api, {
    path: `${base}/status-changes`,
    table: taskStatusChanges,
    may: "event.workspace",
    only: ["list"],
  });
  addResource<Dependency>(api, {
    path: "event/:eventId/task-dependencies",
    table: dependencies,
    may: { read: "event.workspace", write: "event.tasks" },
    only: ["list", "create", "remove"],
    fields: { predecessor_task_id: 0, successor_task_id: 0 },
    // The new row would make later wait for earlier, so it closes a circle if earlier already
    // waits for later. With 1 before 2 stored, sending 2 before 1 is refused, as is a task before
    // itself.
    check({ predecessor_task_id: earlier, successor_task_id: later }, { others }) {
      if (earlier === later || waitsFor(others, earlier, later))
        throw new Refusal(422, "These tasks would wait for each other", { code: "circle" });
      return {};
    },
  });
  // Lists the rows on both sides: what the task waits for and what waits for it.
  app.get(`/api/${base}/dependencies`, (c) => {
    const event = eventFor(c, "event.workspace");
    const taskId = Number(c.req.param("taskId"));
    const ofTask = dependencies(world).all(
      ({ eventId, predecessor_task_id, successor_task_id }) =>
        eventId === event.id && [predecessor_task_id, successor_task_id].includes(taskId),
    );
    return c.json({ data: ofTask });
  });

  addResource(api, {
    path: "event/:eventId/task-views",
    table: views,
    may: "event.workspace",
    personal: true,
    fields: { name: "", filters: {} },
    // A name of nothing but spaces counts as missing.
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
    arrange: (all) => all,
  });
}
