/*
 * Checks through the API that the assistant's follow-ups come once and stay settled, and that the
 * people on a task come from the event's team without doubles. The first test registers a source
 * of its own in `taskSources`. The version numbers expected show how many changes a task has been
 * through.
 */
import { expect, test } from "vitest";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { suggestTasks, taskSources } from "./suggestions.ts";

const TASKS = "event/103/tasks";
const thread = { id: "41", label: "Load-in times", items: [{ id: "a", title: "Confirm the dock" }] };

test("a follow-up is suggested once, and accepted or skipped for good", async () => {
  const { world, get, post } = signIn();
  // The map belongs to the module and not to one world, so this replaces whatever stood under that
  // word.
  taskSources.set("email_thread", () => thread);
  const ask = () => post(`${TASKS}/suggestions`, { source_entity_kind: "email_thread", source_entity_id: "41" });
  await ask();
  // The second request finds thread 41 with item "a" already among the tasks and adds nothing.
  await ask();
  const [suggested, ...others] = (await get(TASKS)).data;
  expect(others).toEqual([]);
  expect(suggested).toMatchObject({ suggestion_status: "suggested", source_entity_label: "Load-in times" });

  const accepted = await post(`${TASKS}/${suggested.id}/accept`, { title: "Confirm dock 2", due_date: null });
  expect(accepted.data).toMatchObject({ title: "Confirm dock 2", suggestion_status: "accepted", version: 2 });
  // The accepted task has another title by now, but it is known by its source and item ids, so
  // only "b" is new.
  suggestTasks(world, "103", "email_thread", {
    ...thread,
    items: [...thread.items, { id: "b", title: "Send a plan" }],
  });
  const [second] = (await get(`${TASKS}?suggestion_status=suggested`)).data;
  await post(`${TASKS}/${second.id}/dismiss`);
  expect((await get(`${TASKS}?suggestion_status=suggested`)).data).toEqual([]);
});

test("a task goes to people of the event's team, and to nobody again", async () => {
  const { get, post, delete: remove } = signIn();
  const { id } = (await post(TASKS, { title: "Order ice" })).data;
  const people = `${TASKS}/${id}/assignees`;
  const customer_id = Number(USERS.owner.id);
  expect((await post(people, { customer_id: 999_999 })).status).toBe(422);
  await post(people, { customer_id });
  await post(people, { customer_id });
  expect((await get(people)).data).toMatchObject([{ customer_id }]);
  await remove(`${people}/${customer_id}`);
  // Made as version 1, then two additions and one removal give 4. Adding the same person again
  // counts as a change; the refused one doesn't.
  expect((await get(`${TASKS}/${id}`)).data).toMatchObject({ assignees: [], version: 4 });
});
