/*
 * Adds up, for each member of an event's team, the minutes that tasks and shifts put on each
 * coming day, and proposes moving tasks off days that run over a limit. The route reads the window
 * and the limit from the query and leaves the rest to one function. There, open tasks and held
 * shift places are gathered once, then split by person and by day. The suggestions compare people
 * with each other, so they have to wait until everybody's totals are finished.
 */
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { elapsedMinutes } from "../events/event-rules.ts";
import { nameOf } from "../names.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { toApiDay } from "../times.ts";
import { eventTeam } from "../workspace/assignments.ts";
import { isOnList, tasks } from "../workspace/tasks.ts";
import type { World } from "../world.ts";
import { personOf } from "./person.ts";
import { clockOf } from "./rota/staffing.ts";
import { isHeld, shiftPlaces } from "./shift-places.ts";
import { shifts } from "./shifts.ts";

type Task = ReturnType<ReturnType<typeof tasks>["all"]>[number];
const minutesOf = ({ estimated_minutes }: Task) => estimated_minutes ?? 0;

/** The minutes that fall on each of the coming days, for each of the event's team. What is overdue falls on today. */
function workloadAt(world: World, eventId: string, days: number, limit: number) {
  const today = clockOf(world, eventId).slice(0, 10);
  const window = Array.from({ length: days }, (_, day) => toApiDay(Date.parse(today) + day * DAY));
  // A task without a due date gives undefined, falls on no day and shows up in undated_minutes
  // instead.
  const dayOf = ({ due_date }: Task) => (due_date && due_date.slice(0, 10) < today ? today : due_date?.slice(0, 10));
  const open = tasks(world).all((task) => task.eventId === eventId && isOnList(task) && task.status !== "done");
  const places = shiftPlaces(world).all((place) => place.eventId === eventId && isHeld(place));

  const people = eventTeam(world, eventId).map((user) => {
    // A task isn't shared out among its assignees: 120 minutes for two people count as 120 for
    // each.
    const own = open.filter(({ assignees }) => assignees.some(({ customer_id }) => customer_id === Number(user.id)));
    const due = own.filter((task) => window.includes(dayOf(task) ?? ""));
    // Places are tied to the team by email, and a shift counts wholly on the day it starts, even
    // if it runs past midnight.
    const rota = places
      .filter((place) => personOf(world, place)?.email === user.email)
      .flatMap(({ shift_id }) => shifts(world).find(shift_id) ?? [])
      .filter(({ starts_at, cancelled }) => !cancelled && window.includes(starts_at.slice(0, 10)))
      .map(({ starts_at, ends_at }) => ({
        day: starts_at.slice(0, 10),
        minutes: elapsedMinutes(world, eventId, starts_at, ends_at),
      }));
    const by_day = window.map((date) => ({
      date,
      total_minutes:
        sum(
          due.filter((task) => dayOf(task) === date),
          minutesOf,
        ) +
        sum(
          rota.filter(({ day }) => day === date),
          ({ minutes }) => minutes,
        ),
    }));
    return {
      customer_id: Number(user.id),
      name: nameOf(user),
      overloaded: by_day.some(({ total_minutes }) => total_minutes > limit),
      task_minutes: sum(due, minutesOf),
      shift_minutes: sum(rota, ({ minutes }) => minutes),
      shift_count: rota.length,
      unestimated_tasks: own.filter((task) => !task.estimated_minutes).length,
      undated_minutes: sum(
        own.filter(({ due_date }) => !due_date),
        minutesOf,
      ),
      by_day,
    };
  });

  // One task a day from whoever has too much, to who has the most room on that day.
  const suggestions = people.flatMap((person) =>
    person.by_day.flatMap(({ date, total_minutes }, at) => {
      if (total_minutes <= limit) return [];
      // The longest task of that day is offered. Tasks without an estimate are skipped, since
      // moving them would take no minutes off.
      const [task] = open
        .filter((each) => dayOf(each) === date && minutesOf(each) > 0)
        .filter(({ assignees }) => assignees.some(({ customer_id }) => customer_id === person.customer_id))
        .toSorted((one, other) => minutesOf(other) - minutesOf(one));
      // The whole task has to fit: with a limit of 480 minutes, a task of 120 needs somebody at
      // 360 or less on the same day. Whoever is over the limit already can't pass this. by_day
      // follows window for everybody, so the same index means the same date in each list.
      const [freest] = people
        .filter((other) => task && other.by_day[at]!.total_minutes + minutesOf(task) <= limit)
        .toSorted((one, other) => one.by_day[at]!.total_minutes - other.by_day[at]!.total_minutes);
      if (!task || !freest) return [];
      return {
        task_id: Number(task.id),
        task_title: task.title,
        minutes: minutesOf(task),
        from_customer_id: person.customer_id,
        from_name: person.name,
        to_customer_id: freest.customer_id,
        to_name: freest.name,
      };
    }),
  );
  const without = open.filter(({ assignees, estimated_minutes }) => assignees.length && !estimated_minutes);
  // Those with nothing to do are left out here and not earlier, because the suggestions need them
  // as the ones with the most room.
  return {
    people: people.filter(
      (each) => each.task_minutes || each.shift_minutes || each.unestimated_tasks || each.undated_minutes,
    ),
    suggestions,
    missing_estimates: without.map(({ id, title, version }) => ({ id: Number(id), title, version })),
    truncated: false,
  };
}

export const addWorkloadRoutes = ({ app, world }: Api): void =>
  void app.get("/api/event/:eventId/workload", (c) => {
    const { days, hours_per_day: hours } = c.req.query();
    // Missing, zero or unreadable hours fall back to 8, which makes 480 minutes; "6" makes 360.
    const limit = (Number(hours) || 8) * 60;
    return c.json({ data: workloadAt(world, eventFor(c, "event.workspace").id, Number(days) || 7, limit) });
  });
