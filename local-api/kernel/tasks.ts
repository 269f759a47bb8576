/*
 * Plays background tasks without running anything. A task is a plan with a start time, and its
 * state is worked out from the clock whenever someone asks. A plan may fail at its end, and a
 * retry then starts it again without the failure.
 */
import type { Context } from "hono";
import type { Task } from "../../src/kernel/frame/tasks/task.ts";
import { Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

interface TaskPlan {
  userId: string;
  type: string;
  eventId?: string;
  durationMs?: number;
  /** What the task says when it has worked. */
  outcome?: string;
  /** Makes the first run fail, with this message. */
  failure?: string;
}

type TaskRow = TaskPlan & { id: string; startedAt: number };

const tasksOf = table<TaskRow>();

/** Starts a background task that gets on with the clock; a route answers with its id as `taskId`. */
export const startTask = (world: World, plan: TaskPlan): TaskRow =>
  tasksOf(world).create({ ...plan, startedAt: world.now().getTime() });

/**
 * Checks the time first, so even a task that is bound to fail runs to its end before it says so.
 */
function toTask({ id, type, eventId, startedAt, durationMs = 4000, outcome, failure }: TaskRow, now: Date): Task {
  // With the default of 4000 ms, a task that started 1000 ms ago is at 25.
  const progress = Math.floor((100 * (now.getTime() - startedAt)) / durationMs);
  if (progress < 100) return { id, type, eventId, status: "running", progress };
  if (failure)
    return { id, type, eventId, status: "failed", message: failure, actions: [{ id: "retry", type: "retry" }] };
  return { id, type, eventId, status: "completed", progress: 100, message: outcome };
}

export function addTaskRoutes({ app, world }: Api): void {
  function ownTask(c: Context): TaskRow {
    const user = userOf(c, world);
    const task = tasksOf(world).find(c.req.param("id"));
    // Covers a missing task too, whose `userId` reads as undefined, so both cases get the same
    // answer.
    if (task?.userId !== user.id) throw new Refusal(404, "This task doesn't exist");
    return task;
  }

  app.get("/api/tasks/:id", (c) => c.json({ data: toTask(ownTask(c), world.now()) }));

  app.post("/api/tasks/:id/actions/retry", (c) => {
    const task = ownTask(c);
    // Refuses a running task as well as a completed one, so a retry can't reset progress under
    // way.
    if (toTask(task, world.now()).status !== "failed") throw new Refusal(409, "Only a failed task can be retried");
    // Clearing the failure lets the second run complete; the new start time sets its progress back
    // to 0.
    const again = tasksOf(world).change(task.id, { startedAt: world.now().getTime(), failure: undefined });
    return c.json({ data: toTask(again, world.now()) });
  });
}
