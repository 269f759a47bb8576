/*
 * Checks how a repeated task goes on, first as plain date arithmetic on `nextOccurrence` and then
 * through the API. The API tests finish a task by setting its status to done and look at the task
 * that appears after it. They cover which day it gets, what it takes over, and that finishing
 * twice makes one successor.
 */
import { expect, test } from "vitest";
import { signIn } from "../../test-client.ts";
import { nextOccurrence } from "./repeat.ts";

// With FR and MO, Monday 1 March leads to Friday of the same week, as the interval counts only
// between weeks. Three days after 3 March is 6 March, past the UNTIL day, so nothing follows.
test.each([
  // A Friday.
  ["FREQ=WEEKLY;INTERVAL=2;BYDAY=FR", "2027-03-05", "2027-03-19"],
  ["FREQ=WEEKLY;INTERVAL=2;BYDAY=FR,MO", "2027-03-01", "2027-03-05"],
  ["FREQ=MONTHLY", "2027-01-31", "2027-02-28"],
  ["FREQ=YEARLY", "2028-02-29", "2029-02-28"],
  ["FREQ=DAILY;INTERVAL=3;UNTIL=20270305T235959Z", "2027-03-03", undefined],
  ["FREQ=DAILY;COUNT=1", "2027-03-03", undefined],
])("%s after %s is due on %s", (rule, day, next) => expect(nextOccurrence(rule, day)?.day).toBe(next));

test("what is due at the end of each month stays there, and keeps its files and tags", async () => {
  const { get, post, patch } = signIn();
  const rent = { title: "Pay the rent", due_date: "2027-01-31", recurrence_rule: "FREQ=MONTHLY" };
  const { id } = (await post("event/103/tasks", rent)).data;
  await post(`event/103/tasks/${id}/attachments`, { name: "Contract", url: "https://files.example/contract" });
  await post(`event/103/tasks/${id}/tag-assignments`, { tag: "Money" });
  await post(`event/103/tasks/${id}/comments`, { body_md: "Paid" });
  // Asked anew at each call, since finishing a task puts another at the end of the list.
  const last = async () => (await get("event/103/tasks")).data.at(-1);
  // March shows that the series remembers its 31st: going by 28 February alone would give 28
  // March.
  for (const due_date of ["2027-02-28", "2027-03-31", "2027-04-30"]) {
    await patch(`event/103/tasks/${(await last()).id}`, { status: "done" });
    expect(await last()).toMatchObject({ due_date });
  }
  const partsOf = async (part: string) => (await get(`event/103/tasks/${(await last()).id}/${part}`)).data;
  expect(await partsOf("attachments")).toMatchObject([{ name: "Contract" }]);
  expect(await partsOf("tag-assignments")).toMatchObject([{ tag: "Money" }]);
  // Comments belong to the one finished task and don't move on with the series.
  expect(await partsOf("comments")).toEqual([]);
});

test("a repeated task makes the next one when it is done, and no second one when it is done again", async () => {
  const { get, post, patch } = signIn();
  const rule = "FREQ=WEEKLY;INTERVAL=2;BYDAY=FR;COUNT=3";
  const task = { title: "Empty the bins", due_date: "2027-03-05", recurrence_rule: rule };
  const { id } = (await post("event/103/tasks", task)).data;
  // The changes are awaited in turn, as the second "done" must meet a task that already has its
  // successor.
  for (const status of ["done", "todo", "done"]) await patch(`event/103/tasks/${id}`, { status });
  const [first, next, ...others] = (await get("event/103/tasks")).data;
  expect(others).toEqual([]);
  expect(first).toMatchObject({ id, status: "done" });
  // Two weeks after Friday 5 March, with one of the three times used up.
  const due = { due_date: "2027-03-19", recurrence_rule: "FREQ=WEEKLY;INTERVAL=2;BYDAY=FR;COUNT=2" };
  expect(next).toMatchObject({ title: "Empty the bins", status: "todo", ...due });
});
