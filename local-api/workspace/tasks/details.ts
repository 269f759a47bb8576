import type { Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { addResource } from "../../resource.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { taskStatusChanges } from "../tasks.ts";

interface EntryRow {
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

type Dependency = {
  id: string;
  eventId: string;
  taskId: string;
  predecessor_task_id: number;
  successor_task_id: number;
};

const dependencies = table<Dependency>();

/** What people add to a task, with the fields that they fill in. */
const ENTRIES = [
  { part: "comments", rows: table<EntryRow>(), fields: { body_md: "" } },
  { part: "attachments", rows: table<EntryRow>(), fields: { name: "", url: "" } },
  { part: "tag-assignments", rows: table<EntryRow>(), fields: { tag: "" } },
  { part: "time-logs", rows: table<EntryRow>(), fields: { minutes: 0, note: "" } },
];

export function addTaskDetailRoutes(api: Api): void {
  const { world } = api;
  const base = "event/:eventId/tasks/:taskId";

  for (const { part, rows, fields } of ENTRIES)
    addResource(api, {
      path: `${base}/${part}`,
      table: rows,
      may: { read: "event.workspace", write: "event.tasks" },
      fields,
      arrange: (all) => all,
      onCreate: (_, { user }) => ({
        customer_id: Number(user.id),
        customer_name: nameOf(user),
        created_at: toIso(world.now()),
      }),
    });
  addResource(api, {
    path: `${base}/status-changes`,
    table: taskStatusChanges,
    may: "event.workspace",
    only: ["list"],
  });
  addResource<Dependency>(api, {
    path: `${base}/dependencies`,
    table: dependencies,
    may: { read: "event.workspace", write: "event.tasks" },
    fields: { predecessor_task_id: 0, successor_task_id: 0 },
  });
}
