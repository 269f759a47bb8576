/*
 * Approves an event's unremarkable hours in the background, in steps of limited size. `startRun`
 * picks the lines at once and queues the run; timers then pass one slice after another to
 * `approveLines` and add up the results on the run's row. The status links it together: an event
 * has one open run at a time, and `stopRun` works by changing the status that the next step
 * checks.
 */
import { Refusal } from "../../answers.ts";
import { SECOND } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { announce } from "../../workspace/changes.ts";
import { enter, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { approveLines, isInView, linesAt, narrowed, obstacleTo, type LineFilters } from "./lines.ts";

const runFields = {
  /** "queued", "running", "done" or "stopped". */
  status: "queued",
  approved_count: 0,
  approved_minutes: 0,
  /** By the reason. */
  skipped: {} as Record<string, number>,
  error_code: noText,
  requested_by: "",
  filters: {} as LineFilters,
};
type RunRow = WorkspaceRow & typeof runFields;

/** Each approves, in the background, all hours that wait and have nothing odd about them. */
const runs = workspaceTable(runFields, () => []);

const STEP = 200;
const isOpen = ({ status }: RunRow) => status === "queued" || status === "running";

export function showRun(world: World, user: UserRow, run: RunRow) {
  const { requested_by, filters: _, eventId: __, skipped, ...shown } = run;
  const by = world.users.find(requested_by);
  return {
    ...shown,
    skipped,
    skipped_count: Object.values(skipped).reduce((total, count) => total + count, 0),
    by_you: requested_by === user.id,
    requested_by_label: by ? nameOf(by) : null,
    can_stop: isOpen(run),
  };
}

export const openRunAt = (world: World, eventId: string): RunRow | undefined =>
  runs(world).all((run) => run.eventId === eventId && isOpen(run))[0];

export function runFor(world: World, eventId: string, id: string): RunRow {
  const run = runs(world).find(id);
  if (run?.eventId !== eventId) throw new Refusal(404, "This doesn't exist any more");
  return run;
}

const tell = (world: World, run: RunRow) => announce(world, "hours_run", { before: run, after: run });

export function startRun(world: World, eventId: string, filters: LineFilters, user: UserRow): RunRow {
  const open = openRunAt(world, eventId);
  if (open)
    throw new Refusal(409, "Hours are already being approved", {
      code: "run_in_progress",
      data: showRun(world, user, open),
    });
  // The view is forced to "waiting", whatever was sent; the other filters still apply.
  const waiting = narrowed(linesAt(world, eventId), filters).filter(isInView({ ...filters, view: "waiting" }));
  // `isInView` also lets people on shift through under "waiting", and they must not be approved
  // yet.
  const lines = waiting.filter(({ state }) => state === "waiting");
  const ready = lines.filter((line) => !line.flags.length && !obstacleTo(line));
  // `skipped` needs an object of its own, or runs would count into the one in `runFields`.
  const run = enter(world, "hours_run", runs, { ...runFields, eventId, requested_by: user.id, filters, skipped: {} });
  // With 10 waiting lines of which 7 are ready, the run starts out with 3 skipped as "flagged".
  if (lines.length > ready.length) run.skipped.flagged = lines.length - ready.length;

  function step(from: number): void {
    // A stopped run ends here, before its next slice. What earlier steps have approved stays
    // approved.
    if (!isOpen(run)) return;
    // These lines carry the versions from the start of the run, so hours that somebody has changed
    // since are skipped as "changed".
    const wanted = ready.slice(from, from + STEP);
    const { approved, approved_minutes, skipped } = approveLines(world, eventId, wanted, { by: nameOf(user) });
    run.approved_count += approved;
    run.approved_minutes += approved_minutes;
    for (const { reason } of skipped) run.skipped[reason] = (run.skipped[reason] ?? 0) + 1;
    // With 450 lines the steps start at 0, 200 and 400, and the third is the last as 600 >= 450.
    // With none, the first step finds nothing to approve and ends the run.
    const isLast = from + STEP >= ready.length;
    run.status = isLast ? "done" : "running";
    run.version += 1;
    tell(world, run);
    if (!isLast) world.clock.after(SECOND, () => step(from + STEP));
  }
  world.clock.after(2 * SECOND, () => step(0));
  return run;
}

export function stopRun(world: World, run: RunRow, user: UserRow): RunRow {
  if (!isOpen(run))
    throw new Refusal(409, "This has already ended", { code: "run_ended", data: showRun(world, user, run) });
  run.status = "stopped";
  run.version += 1;
  tell(world, run);
  return run;
}
