/*
 * Drives the workload through the tasks screen, as a user would, and checks what comes of it. The
 * first two tests change and read the tasks of the local world, while the last one answers the
 * workload request with data of its own.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, findDialog, openScreen, press } from "@/test/screen";
import { tasks } from "../../../local-api/workspace/tasks.ts";

const TASKS = "/event/101/management/tasks";

test("a task moves off somebody who has too much, and a failure half way leaves it with both", async () => {
  const { world, failNext } = await openScreen(TASKS);
  const briefing = tasks(world).all(({ title }) => title === "Brief the stewards on the towpath")[0]!;
  const heaters = tasks(world).all(({ title }) => title === "Order heaters for the queue")[0]!;
  Object.assign(heaters, { estimated_minutes: 180 });
  // Together the tasks take 360 minutes on one day, over the 240 of the four-hour day chosen
  // below. The spread gives each task its own array, so that assigning one doesn't alter the
  // other.
  Object.assign(briefing, { estimated_minutes: 180, due_date: heaters.due_date, assignees: [...heaters.assignees] });
  await choose("Hours a person can work in a day", "4 hours a day");
  const left = () => [heaters, briefing].filter(({ assignees }) => assignees[0]?.customer_name !== "Aidan Byrne");
  const [button] = await screen.findAllByRole("button", { name: /^Move to / });
  // Only the removal fails; the assignment that runs before it still succeeds.
  failNext("DELETE /api/event/101/tasks", { status: 403 });
  await press(button!.textContent);
  await press(/^Move to /, await findDialog());
  // One assignee on each task makes two, and the half-finished move adds the third.
  await waitFor(() => expect([...heaters.assignees, ...briefing.assignees]).toHaveLength(3));
  // Aidan Byrne still comes first on both tasks, so neither has left him.
  expect(left()).toHaveLength(0);
});

test("a time that was missing is saved, and counts", async () => {
  const { world } = await openScreen(TASKS);
  await choose("Time needed for Check the late menu with the caterer", "1 h 30 min");
  await screen.findByText("Time saved");
  expect(tasks(world).all(({ title }) => title.startsWith("Check the late menu"))[0]!.estimated_minutes).toBe(90);
  await screen.findByText("Tasks 4 h 30 min · Shifts 0 h");
});

test("a task of somebody whom the platform doesn't name is offered to the next person by its title", async () => {
  // There is an id to move from but no `from_name`, which selects the message that names only the
  // new person.
  const move = { task_id: 3, task_title: "Print signs", minutes: 60, from_customer_id: 4, to_customer_id: 5 };
  const data = {
    people: [{ name: "Ada Birch", overloaded: true }, { name: "Callum Reid" }],
    suggestions: [{ ...move, to_name: "Callum Reid" }],
  };
  await openScreen(TASKS, { before: (to) => to.answerWith("GET /api/event/101/workload", { data }) });
  await screen.findByText('Move "Print signs" (1 h) to Callum Reid');
  screen.getByText(/over the limit \(Ada Birch\)/);
  await press("Move to Callum Reid");
  await within(await findDialog()).findByText("The task goes to Callum Reid.");
});
