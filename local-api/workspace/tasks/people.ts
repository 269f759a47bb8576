/*
 * Reads, adds to and takes from the two lists of people on a task, with the same three routes for
 * either list. A route first settles the right to the event, then finds the task within it, and
 * hands a whole new list to `amend` with the person who asked.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { eventFor, userFor } from "../../rights.ts";
import { eventTeam } from "../assignments.ts";
import { amend } from "../collection.ts";
import { tasks } from "../tasks.ts";

/** Who does a task and who follows it: one person is added or taken off at a time. */
export function addTaskPeopleRoutes({ app, world }: Api): void {
  for (const part of ["assignees", "watchers"] as const) {
    const path = `/api/event/:eventId/tasks/:taskId/${part}`;
    // Tasks are found by id across events, so the event is compared too. An unknown id gives
    // undefined, which also differs, and gets the same 404.
    const taskIn = (eventId: string, taskId = "") => {
      const task = tasks(world).find(taskId);
      if (task?.eventId !== eventId) throw new Refusal(404, "This task doesn't exist");
      return task;
    };

    app.get(path, (c) => c.json({ data: taskIn(eventFor(c, "event.workspace").id, c.req.param("taskId"))[part] }));

    app.post(path, async (c) => {
      const event = eventFor(c, "event.tasks");
      const task = taskIn(event.id, c.req.param("taskId"));
      const { customer_id } = await readAttributes<{ customer_id: number }>(c);
      const person = eventTeam(world, event.id).find(({ id }) => id === String(customer_id));
      if (!person) return refuseFields({ customer_id: "Must be on the event's team" });
      // Taking the person out first means that adding them again moves them to the end and never
      // lists them twice.
      const others = task[part].filter((each) => each.customer_id !== customer_id);
      const added = { customer_id, customer_name: nameOf(person) };
      amend(world, "task", task, { [part]: [...others, added] }, userFor(c, "signedIn"));
      return c.json({ data: added }, 201);
    });

    app.delete(`${path}/:customerId`, (c) => {
      const task = taskIn(eventFor(c, "event.tasks").id, c.req.param("taskId"));
      // The id in the path is text and the stored one a number. Somebody who isn't listed leaves
      // the list as it was, and the answer is still 204.
      const others = task[part].filter((each) => each.customer_id !== Number(c.req.param("customerId")));
      amend(world, "task", task, { [part]: others }, userFor(c, "signedIn"));
      return c.body(null, 204);
    });
  }
}
