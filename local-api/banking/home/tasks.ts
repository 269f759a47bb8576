// The action centre. A task opens when its cause is seen, and resolves itself when the cause is gone.
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, SECOND } from "../../clock.ts";
import { may } from "../../rights.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { BANK, bankFor } from "../account.ts";
import { payoutDueAt, toBankEvent } from "../bank-events.ts";
import { batches } from "../batches.ts";
import { beneficiaries, beneficiaryName } from "../beneficiaries.ts";
import { toMoney, type Money } from "../money.ts";
import { toActor } from "../payment-settings.ts";
import { payments } from "../payments.ts";
import { bankPage, bankRefusal, checkVersion, refuseInvalid } from "../wire.ts";

/**
 * `days` is the time allowed between the start of a cause and its due date. `owner_role` is only
 * shown and filtered by; access to the whole queue rests on the right checked in `queueFor`.
 */
const KINDS = {
  payment_failed: { severity: "high", owner_role: "owner", days: 1 },
  payout_late: { severity: "critical", owner_role: "support", days: 3 },
  recipient_review: { severity: "high", owner_role: "owner", days: 2 },
  trust_requested: { severity: "low", owner_role: "owner", days: 7 },
  batch_waiting: { severity: "medium", owner_role: "admin", days: 2 },
};

/**
 * Worked out afresh on each read. The code and the subject's id together make the task's id, so
 * one subject can have a task for each code.
 */
interface Cause {
  code: keyof typeof KINDS;
  subject: { type: string; id: string; label: string };
  since: number;
  money?: Money;
}

/**
 * Holds the cause as it was when the task last opened, plus everything that has happened since.
 */
interface TaskRow extends Cause {
  id: string;
  brandId: string;
  /**
   * The last entry is the task's state and the length is its version, so entries are only ever
   * appended. An entry without `by` was made by `tasksOf`, not by a person.
   */
  history: { action: "opened" | "acknowledged" | "resolved"; at: number; by?: { name: string }; note?: string }[];
}

const tasks = table<TaskRow>();

function causesOf(world: World, brandId: string): Cause[] {
  const now = world.now().getTime();
  const causes: Cause[] = [];
  const add = (code: Cause["code"], type: string, id: string, label: string, since: number, money?: Money) =>
    causes.push({ code, subject: { type, id, label }, since, money });
  // The failure counts from the later of creation and pay date. A `payOn` that can't be parsed
  // gives NaN, which becomes 0, so the creation time wins.
  for (const row of payments(world).all((each) => each.brandId === brandId && each.status === "FAILED"))
    add(
      "payment_failed",
      "transfer",
      row.id,
      row.recipientName,
      Math.max(row.createdAt, Date.parse(row.payOn ?? "") || 0),
      row,
    );
  for (const row of batches(world).all((each) => each.brandId === brandId && !each.sent && !each.cancelled))
    add("batch_waiting", "payout_batch", row.id, row.name, row.createdAt);
  for (const row of beneficiaries(world).all((each) => each.brandId === brandId)) {
    // `as const` keeps this a tuple; a plain array of strings couldn't be spread into the fixed
    // parameters of `add`.
    const about = ["beneficiary", row.id, beneficiaryName(row)] as const;
    if (row.trust.state === "review_required") add("recipient_review", ...about, row.createdAt);
    // `now` moves with each read, but it is copied to the task only when that opens. The due date
    // is therefore seven days after the request was first seen, and doesn't slide.
    if (row.trust.state === "requested") add("trust_requested", ...about, now);
  }
  for (const event of world.events.all(({ ownerId }) => ownerId === brandId)) {
    // An event without a due date gets Infinity, which is never before now, so it can't be late.
    const due = payoutDueAt(event) ?? Infinity;
    if (due < now && toBankEvent(world, event).payout.state === "expected")
      add("payout_late", "event", event.id, event.displayName, due);
  }
  return causes;
}

/**
 * Relies on a history that isn't empty: `tasksOf` adds a row with none, then pushes its first
 * entry in the same pass.
 */
const isResolved = ({ history }: TaskRow) => history.at(-1)!.action === "resolved";
const dueAt = ({ since, code }: TaskRow) => since + KINDS[code].days * DAY;

function tasksOf(world: World, brandId: string): TaskRow[] {
  // The key has the form trust_requested-ben_1, which is also the id in the task's path.
  const causes = new Map(causesOf(world, brandId).map((cause) => [`${cause.code}-${cause.subject.id}`, cause]));
  for (const [id, cause] of causes) {
    const task = tasks(world).find(id) ?? tasks(world).add({ ...cause, id, brandId, history: [] });
    // A new task has no last entry and goes on to be opened. One that is open or acknowledged is
    // left alone, and so is one that a person resolved, even while its cause lasts.
    const last = task.history.at(-1);
    // One that resolved itself opens again with its cause.
    if (last && (last.action !== "resolved" || last.by)) continue;
    Object.assign(task, cause);
    // Dated from the cause rather than from the read that noticed it.
    task.history.push({ action: "opened", at: cause.since });
  }
  const own = tasks(world).all((task) => task.brandId === brandId);
  // No `by` is given, and that absence is what lets the task open again later. The time is that of
  // the read that found the cause gone.
  for (const task of own)
    if (!causes.has(task.id) && !isResolved(task)) task.history.push({ action: "resolved", at: world.now().getTime() });
  // The earliest due date comes first, in a copy that leaves the table's order alone.
  return own.toSorted((a, b) => dueAt(a) - dueAt(b));
}

function toAnswer(task: TaskRow) {
  // `days` is held back from the spread and sent as seconds instead: 1 day becomes 86,400.
  const { days, ...kind } = KINDS[task.code];
  const latest = task.history.at(-1)!;
  return {
    ...kind,
    ...(task.money && toMoney(task.money)),
    id: task.id,
    task_code: task.code,
    subject: task.subject,
    status: latest.action === "opened" ? "open" : latest.action,
    version: task.history.length,
    due_at: toIso(dueAt(task)),
    sla_seconds: (days * DAY) / SECOND,
    resolved_at: isResolved(task) ? toIso(latest.at) : null,
    latest_event_at: toIso(latest.at),
    history: task.history.map((entry) => ({ ...entry, at: toIso(entry.at) })),
  };
}

export function addTasks({ app, world }: Api): void {
  const path = `${BANK}/action-center/tasks`;
  function queueFor(c: Context) {
    const { brand, user } = bankFor(c);
    // Checked before the tasks are worked out, so a refused request doesn't open or resolve
    // anything.
    if (!may(world, user, "brand.own", brand.id))
      throw bankRefusal(403, "NOT_OWNER", "Only the owner sees these tasks");
    return { user, queue: tasksOf(world, brand.id) };
  }
  function taskFor(c: Context) {
    const { user, queue } = queueFor(c);
    // Only the brand's own queue is searched, so another brand's task id gets the same 404 as an
    // unknown one.
    const task = queue.find(({ id }) => id === c.req.param("taskId"));
    if (!task) throw bankRefusal(404, "TASK_NOT_FOUND", "There is no such task");
    return { user, task };
  }

  app.get(path, (c) => {
    // The status filter knows two sides: "resolved", and any other value for all that isn't
    // resolved, acknowledged tasks included.
    const { status, severity, owner_role: owner } = c.req.query();
    const found = queueFor(c).queue.filter(
      (task) =>
        (!status || isResolved(task) === (status === "resolved")) &&
        (!severity || KINDS[task.code].severity === severity) &&
        (!owner || KINDS[task.code].owner_role === owner),
    );
    const { items, pagination } = bankPage(c, found, toAnswer, "cursor") as { items: unknown; pagination: object };
    return c.json({ items, ...pagination });
  });
  app.get(`${path}/:taskId`, (c) => c.json({ item: toAnswer(taskFor(c).task) }));

  // `as const` keeps the actions as literal types, which the history entries require.
  for (const [verb, action] of [
    ["acknowledge", "acknowledged"],
    ["resolve", "resolved"],
  ] as const)
    app.post(`${path}/:taskId/${verb}`, async (c) => {
      const { user, task } = taskFor(c);
      const { expected_version: version, note } = await readAttributes<{ expected_version?: number; note?: string }>(c);
      // Nothing waits between this check and the push below, so two requests with the same version
      // can't both get past it.
      checkVersion(version, toAnswer(task));
      if (isResolved(task)) throw bankRefusal(409, "TASK_RESOLVED", "This task is resolved already");
      // Only resolving needs a note, and one made of spaces doesn't count.
      refuseInvalid({ reason: verb === "resolve" && !note?.trim() && "Say what was done" });
      // `by` marks the entry as a person's, which keeps `tasksOf` from reopening a resolved task.
      task.history.push({ action, at: world.now().getTime(), by: toActor(user), note });
      return c.json({ item: toAnswer(task) });
    });
}
