import { isSocialResponderRole } from "../../../src/kernel/roles/social-sections.ts";
import { canActOnWorkItem } from "../../../src/social/work/work-access.ts";
import { Refusal } from "../../answers.ts";
import type { AddRoutes } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { pageOf, paged, searchIn } from "../../paging.ts";
import { addResource, type Asked } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { socialRoleOn, teamOf } from "../../teams.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { seesCustomers } from "../network/fans.ts";
import { bump } from "../network/revisions.ts";
import { WORK_KINDS, WORK_PRIORITIES, workItems, type WorkItemRow } from "../network/work-items.ts";

const PATH = "brand/:brandId/social/work-items";

const isOverdue = (world: World, { status, due_at }: WorkItemRow) =>
  status === "open" && !!due_at && fromApiTime(due_at) < Number(world.now());

function personOf(world: World, id: number | null) {
  const user = world.users.find(id ?? undefined);
  return user ? { id, display_name: nameOf(user), email: user.email } : null;
}

/** Those who answer fans, and so can be given work. */
const responders = (world: World, brandId: string) =>
  [...new Set(teamOf(world, "brand", brandId).map(({ userId }) => userId))]
    .filter((userId) => isSocialResponderRole(socialRoleOn(world, userId, brandId)))
    .map((userId) => ({ ...personOf(world, Number(userId))!, role: socialRoleOn(world, userId, brandId) }));

const ACTIONS = {
  open: ["assign", "snooze", "mark_done"],
  snoozed: ["assign", "unsnooze", "mark_done"],
  done: ["reopen"],
};
/** A post to approve is done by itself once it is approved, sent or cancelled. */
const actionsOn = ({ kind, status }: WorkItemRow) =>
  ACTIONS[status].filter((action) => kind !== "approval" || !["mark_done", "reopen"].includes(action));
const mayAct = (row: WorkItemRow, { world, user }: Pick<Asked, "world" | "user">) =>
  canActOnWorkItem(row.kind, socialRoleOn(world, user.id, row.brandId), !!user.ksStaff || !!user.isSuperAdmin);

const addWorkItems: AddRoutes = (api) => {
  const { app, world } = api;

  app.get(`/api/${PATH}/summary`, (c) => {
    const brand = brandFor(c, "brand.social.work");
    const waiting = workItems(world).all(({ brandId, status }) => brandId === brand.id && status !== "done");
    const open = waiting.filter(({ status }) => status === "open");
    const countBy = (name: "kind" | "priority", values: readonly string[]) =>
      Object.fromEntries(values.map((value) => [value, open.filter((item) => item[name] === value).length]));
    return c.json({
      data: {
        is_current: true,
        updated_at: toApiTime(world.now()),
        open_total: open.length,
        snoozed_total: waiting.length - open.length,
        overdue_open: open.filter((item) => isOverdue(world, item)).length,
        by_priority: countBy("priority", WORK_PRIORITIES),
        by_kind: countBy("kind", WORK_KINDS),
        oldest_open_at: open.map(({ created_at }) => created_at).toSorted()[0] ?? null,
      },
    });
  });

  app.get(`/api/${PATH}/assignees`, (c) => {
    const brand = brandFor(c, "brand.social.work");
    const found = searchIn(responders(world, brand.id), c.req.query(), (person) => [person.display_name, person.email]);
    const { rows, hasMore } = pageOf(found, c.req.query(), 25);
    return c.json({ data: { assignees: rows, has_more: hasMore } });
  });

  const { addAction } = addResource(api, {
    path: PATH,
    table: workItems,
    may: "brand.social.work",
    only: ["list"],
    version: "lock_version",
    filters: ["status", "priority", "kind", "account_id", "event_id", "assignee_customer_id"],
    arrange: (rows, { query }) =>
      rows
        .filter((row) => !query.unassigned || row.assignee_customer_id === null)
        .filter((row) => !query.overdue || isOverdue(world, row))
        .toSorted(
          (a, b) =>
            WORK_PRIORITIES.indexOf(a.priority) - WORK_PRIORITIES.indexOf(b.priority) ||
            a.created_at.localeCompare(b.created_at),
        ),
    perPage: 50,
    list: paged.cursor,
    show: (row, asked) => ({
      ...row,
      ...(!seesCustomers(world, asked.user, row.brandId) && {
        value_amount: null,
        currency: null,
        priority_signals: { ...row.priority_signals, high_value: false },
      }),
      assignee: personOf(world, row.assignee_customer_id),
      done_by: personOf(world, row.done_by_customer_id),
      available_actions: mayAct(row, asked) ? actionsOn(row) : [],
    }),
    onWritten: ({ after }) => after && bump(world, after.brandId, "work_item"),
  });

  function addChange(name: string, action: string, act: (row: WorkItemRow, asked: Asked) => Partial<WorkItemRow>) {
    addAction(name, (row, asked) => {
      if (!mayAct(row, asked)) throw new Refusal(403, "Your role doesn't allow this");
      if (!actionsOn(row).includes(action)) throw new Refusal(422, "This item has moved on. Read the list again.");
      return act(row, asked);
    });
  }

  addChange("assign", "assign", ({ brandId }, { sent }) => {
    const id = sent.assignee_customer_id as number | null;
    if (id !== null && !responders(world, brandId).some((person) => person.id === id))
      throw new Refusal(422, "This person can't be given work on the social media");
    return { assignee_customer_id: id, assigned_at: id === null ? null : toApiTime(world.now()) };
  });
  addChange("snooze", "snooze", ({ id }, { sent }) => {
    const until = new Date(String(sent.until));
    if (!(until > world.now())) throw new Refusal(422, "Choose a time that is still to come");
    const snoozed_until = toApiTime(until);
    world.clock.at(until, () => {
      const row = workItems(world).find(id)!;
      if (row.status !== "snoozed" || row.snoozed_until !== snoozed_until) return;
      Object.assign(row, { status: "open", snoozed_until: null, lock_version: row.lock_version + 1 });
      bump(world, row.brandId, "work_item");
    });
    return { status: "snoozed", snoozed_until };
  });
  addChange("unsnooze", "unsnooze", () => ({ status: "open", snoozed_until: null }));
  addChange("done", "mark_done", (_, { user }) => ({
    status: "done",
    done_by_customer_id: Number(user.id),
    done_at: toApiTime(world.now()),
    snoozed_until: null,
  }));
  addChange("reopen", "reopen", () => ({ status: "open", done_by_customer_id: null, done_at: null }));
};

export const workRoutes: AddRoutes[] = [addWorkItems];
