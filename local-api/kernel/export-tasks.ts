/*
 * Plays exports that take a while, and hands out their files. A route queues an order whose file
 * is already made; from then on the progress is computed from the clock, with no timer. Once it is
 * complete, its owner can ask for an address, which stores the file under a random token. Fetching
 * that address uses the token up.
 */
import { randomBytes } from "node:crypto";
import type { Context } from "hono";
import type { QueuedExportTask } from "../../src/kernel/downloads/export-task.ts";
import { Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { sendFile } from "../files.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

/**
 * What the starting route has to supply. Without `expiresAt` the export never expires.
 */
interface ExportOrder {
  userId: string;
  type: string;
  file: File;
  summary?: unknown;
  expiresAt?: Date;
}

type TaskRow = ExportOrder & { id: string; startedAt: number };

export const EXPORT_MS = 1500;

const tasksOf = table<TaskRow>();

/** For the route that starts an export: gives the id of the task to answer with. */
export const queueExport = (world: World, order: ExportOrder): string =>
  tasksOf(world).create({ ...order, startedAt: world.now().getTime() }).id;

type SentTask = Omit<QueuedExportTask, "status"> & { status: "created" | "running" | "completed" };

function toTask({ id, type, startedAt, summary }: TaskRow, now: Date): SentTask {
  // After 750 of the 1500 ms this gives 50. Rounding down keeps 100 for the very end, and the cap
  // holds it there.
  const progress = Math.min(100, Math.floor((100 * (now.getTime() - startedAt)) / EXPORT_MS));
  // A progress of 0, which lasts for the first 15 ms, is "created"; from 1 on it is "running". The
  // download is offered only at 100.
  if (progress < 100) return { id, type, progress, status: progress ? "running" : "created", actions: [] };
  return { id, type, progress, status: "completed", actions: [{ id: "file", type: "download", summary }] };
}

/**
 * The id must come from `queueExport`: an unknown one throws. It checks no owner, which is left to
 * the caller.
 */
export const exportTaskOf = (world: World, id: string): SentTask => toTask(tasksOf(world).find(id)!, world.now());

const downloads = table<{ id: string; file: File }>();

/** An address at which a file can be fetched once. */
export function downloadOnce(c: Context, file: File): string {
  // The download route asks for no user, so this token of 64 hex digits is all that opens the
  // file.
  const id = randomBytes(32).toString("hex");
  downloads(c.var.world).add({ id, file });
  // Behind the development server's proxy the API answers at the page's own address.
  const base = (c.req.header("Sec-Fetch-Site") === "same-origin" && c.req.header("Origin")) || c.req.url;
  // The path is absolute, so only the origin of `base` remains.
  return new URL(`/api/exports/download/${id}`, base).href;
}

export function addExportTaskRoutes({ app, world }: Api): void {
  function ownTask(c: Context): TaskRow {
    const user = userOf(c, world);
    const task = tasksOf(world).find(c.req.param("id"));
    if (!task) throw new Refusal(404, "There is no such export");
    if (task.userId !== user.id) throw new Refusal(403, "Someone else started this export", { code: "not_yours" });
    return task;
  }

  app.get("/api/export-tasks/:id", (c) => c.json({ data: toTask(ownTask(c), world.now()) }));

  app.post("/api/export-tasks/:id/actions/file", (c) => {
    const task = ownTask(c);
    // The state is worked out again here, because a client can post this action before the
    // progress reaches 100.
    if (toTask(task, world.now()).status !== "completed")
      throw new Refusal(409, "The export isn't ready", { code: "not_downloadable" });
    if (task.expiresAt && task.expiresAt < world.now())
      throw new Refusal(410, "This export has expired", { code: "export_expired" });
    return c.json({ data: { url: downloadOnce(c, task.file), file_name: task.file.name } });
  });

  app.get("/api/exports/download/:token", (c) => {
    const known = downloads(world).find(c.req.param("token"));
    if (!known) return c.text("This link has been used", 410);
    // Removes only the token. The task keeps its file, so its owner can post the action again for
    // a new address.
    downloads(world).remove(known.id);
    return sendFile(c, known.file);
  });
}
