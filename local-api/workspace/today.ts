/*
 * Puts together the overview of an event's day: sales, proposals, tasks, recent activity and the
 * time saved, and, on a route of its own, what changed since somebody's last visit. Reading the
 * overview also drives the assistant's hourly check, which has no timer: `lastCheck` sees how many
 * hours have gone by and catches up. A check turns late tasks into proposals to ask the people who
 * do them. Two tables carry state between requests, one with the last check of an event and one
 * with the visits of each user.
 */
import type { Api } from "../api.ts";
import { documents } from "../artists/documents.ts";
import { eventDays, showsOf } from "../artists/programme.ts";
import { DAY, HOUR, MINUTE, SECOND } from "../clock.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { ticketCountOf } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { USERS } from "../seed.ts";
import { table } from "../table.ts";
import { isCancelled } from "../tickets/inventory.ts";
import { hasEnded } from "../events/event-day.ts";
import { dayAt } from "../events/event-rules.ts";
import { toIso } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { activityOf } from "./activity.ts";
import { isOnTeam } from "./approver-links.ts";
import { openProposals, proposals, proposeToTeam, type ProposalRow } from "./proposals.ts";
import { showRecord } from "./changes.ts";
import { isOnList, tasks } from "./tasks.ts";

/** When the assistant last looked for problems, by the event. */
const checks = table<{ id: string; at: number }>();

/**
 * Days are compared as text, which works because the year comes first. A task due today isn't late
 * yet, and one without a due day never is.
 */
const lateTasks = (world: World, eventId: string) => {
  const today = dayAt(world, eventId);
  return openTasks(world, eventId).filter(({ due_date }) => due_date && due_date < today);
};
/**
 * Suggestions and the like are left to `isOnList`; a completed task is out whatever its day. Both
 * the late and the soon due tasks are drawn from here.
 */
const openTasks = (world: World, eventId: string) =>
  tasks(world).all((task) => task.eventId === eventId && isOnList(task) && !task.completed_at);

/** After the show, nobody is asked how its preparations are going. */
function lateTasksLeft(world: World, eventId: string) {
  const lastShow = showsOf(world, eventId).reduce((latest, { date }) => (date > latest ? date : latest), "");
  const isOver = hasEnded(world, world.events.find(eventId)!);
  // While the event goes on, every late task stays. Once it has ended with a last show on 5 March,
  // one due on 4 March is dropped and one due on 7 March is kept.
  return lateTasks(world, eventId).filter(({ due_date }) => !isOver || due_date! > lastShow);
}

/** The assistant would like to ask those whose tasks are late, each once for a task. */
function check(world: World, eventId: string, at = +world.now()): void {
  checks(world).add({ id: eventId, at });
  for (const task of lateTasksLeft(world, eventId)) {
    const { id, title } = task;
    // Whoever has left the team isn't written to.
    const assigneeOf = ({ assignees }: typeof task) =>
      assignees.map(({ customer_id }) => customer_id).find((userId) => isOnTeam(world, eventId, String(userId)));
    // Of several assignees only the first who is still on the team is asked.
    const assignee = assigneeOf(task);
    const person = world.users.find(assignee);
    // Proposals of any status count, so one that was turned down isn't made again. If the task
    // passes to another person, that is a new pair and they can be asked.
    const isAsked = ({ payload }: ProposalRow) => payload.task_id === id && payload.assignee === assignee;
    // A task with nobody on the team ends here too, as no user is found for it.
    if (!person || proposals(world).all(isAsked).length) continue;
    const text = `Hello ${person.firstName},\n\n“${title}” is late. How is it going, and what do you need?`;
    proposeToTeam(world, eventId, {
      kind: "late_task",
      title: `Ask ${person.firstName} how “${title}” is going`,
      summary: "The task is late.",
      impact: "high",
      section: "tasks",
      action: "send_email",
      evidence: [{ label: title, entity_kind: "task", entity_id: Number(id) }],
      // Worked out afresh whenever it is called. It turns false when the event is cancelled, the
      // task is done or gets a later day, or somebody else becomes the first assignee on the team.
      stillHolds: () =>
        !isCancelled(world.events.find(eventId)!) &&
        lateTasksLeft(world, eventId).some((late) => late.id === id && assigneeOf(late) === assignee),
      payload: { task_id: id, assignee, to: [person.email], subject: title, body_text: text },
    });
  }
}

/** The last check; there is one every hour. */
function lastCheck(world: World, eventId: string): number {
  // A new event has its days since it was made, and can't have been checked before.
  const [day] = eventDays(world).all((row) => row.eventId === eventId);
  const madeAt = Date.parse(day?.created_at ?? "");
  // An event that was there from the start counts as checked 25 minutes before it, so its first
  // hourly check falls due 35 minutes into the run.
  const first = madeAt > +world.startedAt ? madeAt : +world.startedAt - 25 * MINUTE;
  const { at } = checks(world).find(eventId) ?? checks(world).add({ id: eventId, at: first });
  // Only whole hours count. With the last check at 10:05 and the time now 12:50, that is 2: one
  // check runs and is noted for 12:05, which keeps the rhythm at five past.
  const hours = Math.floor((+world.now() - at) / HOUR);
  if (hours) check(world, eventId, at + hours * HOUR);
  // Read again, because `check` may have stored a later time than the one found above.
  return checks(world).find(eventId)!.at;
}

function ticketsOf(world: World, { id }: EventRow) {
  const { orders } = salesOf(world, id);
  // Counts the tickets of orders placed less than so many days ago.
  const soldFrom = (days: number) =>
    sum(orders, (order) => (order.placedAt > +world.now() - days * DAY ? ticketCountOf(order) : 0));
  // The week before is the difference of two sums: 50 tickets in 14 days and 30 in the last 7
  // leave 20.
  const week = soldFrom(7);
  return {
    tickets_sold: sum(orders, ticketCountOf),
    sold_last_7_days: week,
    sold_previous_7_days: soldFrom(14) - week,
  };
}

/** Somebody who hasn't been here for half an hour comes back to what has happened since. */
interface Visit {
  /**
   * The event's id and the user's, joined by a slash, so a person has a separate visit for each
   * event.
   */
  id: string;
  lastSeen: number;
  /**
   * When they were last here before their latest long absence; null until there has been one.
   */
  since: number | null;
}
/**
 * The owner starts as three days away from event 101, so that their first visit there already has
 * a "since".
 */
const visits = table<Visit>((world) => [
  { id: `101/${USERS.owner.id}`, lastSeen: +world.startedAt - 3 * DAY, since: null },
]);
const MOST_CHANGES = 8;

export function addTodayRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/today";

  app.get(path, (c) => {
    const event = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    // This has to come before the proposals are read, as a check that is due may add some.
    const lastScannedAt = lastCheck(world, event.id);
    const open = openProposals(world, event.id);
    const countOf = (impact: string) => open.filter((row) => row.impact === impact).length;
    const [today, nextWeek] = [dayAt(world, event.id), dayAt(world, event.id, 7)];
    // Both ends count: a task due today is here and not among the late ones, and so is one due in
    // exactly seven days.
    const dueSoon = openTasks(world, event.id).filter(
      ({ due_date }) => due_date && due_date >= today && due_date <= nextWeek,
    );
    // An approved proposal counts as 15 minutes and an analysed document as 6. Two proposals and
    // five documents make 60 minutes, which is sent as 1 hour.
    const minutesSaved =
      15 * proposals(world).all(({ eventId, status }) => eventId === event.id && status === "approved").length +
      6 * documents(world).all(({ eventId, ai_analyzed_at }) => eventId === event.id && !!ai_analyzed_at).length;
    return c.json({
      data: {
        sales: may(world, user, "event.salesCounts", event.id) ? ticketsOf(world, event) : null,
        proposals: {
          open: { total: open.length, high: countOf("high"), medium: countOf("medium"), low: countOf("low") },
          top: open.slice(0, 5).map((row) => showRecord(world, user, row, "proposal")),
        },
        tasks: { overdue_count: lateTasks(world, event.id).length, due_soon_count: dueSoon.length },
        activity: activityOf(world, event.id, user)
          .slice(0, 20)
          .map(({ id, by, did, at }) => ({ id, message: `${by} ${did}`, created_at: at })),
        last_scanned_at: toIso(lastScannedAt),
        hours_saved: minutesSaved / 60,
      },
    });
  });

  app.post(`${path}/scan`, (c) => {
    const event = eventFor(c, "event.edit");
    // The answer goes out at once and the check follows four seconds later. It notes the time at
    // which it runs, so the next hourly check is counted from then.
    world.clock.after(4 * SECOND, () => check(world, event.id));
    return c.json({ data: {} }, 202);
  });

  app.get(`${path}/visit`, (c) => {
    const event = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    const [id, now] = [`${event.id}/${user.id}`, +world.now()];
    // On a first visit nobody has been away: `since` stays null and the list of changes is empty.
    const visit = visits(world).find(id) ?? visits(world).add({ id, lastSeen: now, since: null });
    // Must come before `lastSeen` is overwritten. Last seen at 9:00 and back at 10:00, a person
    // gets the changes since 9:00; loading again at 10:05 keeps that same start, so the list
    // doesn't vanish.
    if (now - visit.lastSeen > HOUR / 2) visit.since = visit.lastSeen;
    visit.lastSeen = now;
    const { since } = visit;
    // A person's own changes are no news to them and are left out.
    const changed = since
      ? activityOf(world, event.id, user).filter(({ at, userId }) => Date.parse(at) > since && userId !== user.id)
      : [];
    return c.json({
      data: {
        since: since && toIso(since),
        entries: changed.slice(0, MOST_CHANGES).map(({ id: changeId, by, did, at }) => ({
          id: changeId,
          message: did[0]!.toUpperCase() + did.slice(1),
          actor_name: by,
          created_at: at,
        })),
        has_more: changed.length > MOST_CHANGES,
      },
    });
  });
}
