/*
 * Opens screens as a user would see them, against a local API whose state lives in a `World`, and
 * checks what becomes of tasks on the task pages and on other pages that use them. A test acts
 * through rows, cards and dialogs, then looks at what is drawn or at what the world's task table
 * holds. Where special data is needed, the world is changed first and handed to `openScreen`;
 * opening again with the same world is a later visit that finds what was saved. Some tests hold
 * back an answer, or act as a colleague through `signIn`, to fix the order in which things happen.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { DAY } from "../../../local-api/clock.ts";
import { USERS } from "../../../local-api/seed.ts";
import { permissions, teamOf } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { toApiTime } from "../../../local-api/times.ts";
import { World } from "../../../local-api/world.ts";
import { addManyTasks, tasks } from "../../../local-api/workspace/tasks.ts";
import { collectionQuery } from "../collection-rows";
import { suggestTasksFromDocument } from "../task-suggestions";
import { tasks as taskList } from "../tasks";

const TASKS = "/event/101/management/tasks";
/**
 * Returns a promise, so callers must await it. The pattern is matched against the row's accessible
 * name, which is made of the text of its cells; that lets one pattern span the title and the
 * assignee.
 */
const rowOf = (name: RegExp) => screen.findByRole("row", { name });

test("a task is created for somebody, and ticked off once the server has agreed", async () => {
  const { world, hold } = await openScreen(TASKS);
  await press("New task");
  await fill({ Title: "Order ice" }, await findDialog());
  await choose("Assignee", "Callum Reid", await findDialog());
  await press("Create task", await findDialog());
  await screen.findByText("Task created");
  const row = await rowOf(/Order ice/);
  // The name is waited for apart from the row, since the row may be drawn before its assignee is.
  await waitFor(() => expect(row.textContent).toContain("Callum Reid"));

  const [task] = tasks(world).all(({ title }) => title === "Order ice");
  // The answer to this PATCH is kept back until `answer()` is called. The check for a missing
  // notice below therefore runs while the request is still open, and would fail if the page
  // announced success early.
  const answer = hold(`PATCH /api/event/101/tasks/${task!.id}`);
  await press('Mark "Order ice" done');
  expect(screen.queryByText("Task marked done")).toBeNull();
  answer();
  await screen.findByText("Task marked done");
  // The person picked by name in the form has to arrive as their customer id, 21, and has to
  // survive the change of status.
  expect(tasks(world).find(task!.id)).toMatchObject({ status: "done", assignees: [{ customer_id: 21 }] });
});

test("a task that is done says when, whatever day it was due", async () => {
  const { world } = await openScreen(`${TASKS}?status=done`);
  const { title, completed_at } = tasks(world).all(({ status }) => status === "done")[0]!;
  // Formatted like the row, with day and short month, in the time zone of the test run. The
  // pattern below asks for the word "Completed" before it, so a due date in that place would not
  // match.
  const day = new Date(completed_at!).toLocaleDateString("en-GB", { day: "numeric", month: "short" });
  await screen.findByRole("row", { name: new RegExp(`${title}.*Completed · ${day}`) });
});

test("half a year ahead, the first phase of the timeline begins today", async () => {
  const world = new World();
  // Start and end move together, to 182 and 183 days from now, so that the event still ends after
  // it starts.
  world.events.change("101", {
    startDate: toApiTime(Date.now() + 182 * DAY),
    endDate: toApiTime(Date.now() + 183 * DAY),
  });
  await openScreen("/event/101/management/timeline", { world });
  const today = new Date().toLocaleDateString("en-GB", { day: "numeric", month: "short" });
  await screen.findByText(new RegExp(`^${today}`));
});

test("the timeline leads up to a new date that buyers don't know yet", async () => {
  const world = new World();
  const postponedStart = toApiTime(Date.now() + 40 * DAY);
  // The new date is set as `postponedStart` while `startDate` stays as it was. The 40 days
  // expected below can thus come only from the postponed date, although it is flagged as hidden.
  world.events.change("101", { flagPostponed: true, flagPostponedDateHidden: true, postponedStart });
  await openScreen("/event/101/management/timeline", { world });
  await screen.findByText("40 days to go");
  await openScreen("/event/101/management/autopilot", { world });
  await screen.findAllByText(/^Due /);
});

test.each(["timeline", "tasks?view=board"])(
  "600 tasks are drawn in part in %s, and more at a press",
  async (section) => {
    const world = new World();
    addManyTasks(world, "101", 600);
    await openScreen(`/event/101/management/${section}`, { world });
    const [more] = await screen.findAllByRole("button", { name: "Show more" });
    // A bound on the whole document: 3500 elements for 600 tasks would be fewer than six for each,
    // so drawing them all would go past it.
    expect(document.querySelectorAll("*").length).toBeLessThan(3500);
    // Matches the numbered titles that `addManyTasks` gives, such as "Task 600", and so leaves
    // other tasks out of the count.
    const count = () => screen.getAllByText(/^Task \d+$/).length;
    const before = count();
    await userEvent.click(more!);
    // One press adds 20 to what was drawn, whatever that was. Just the first "Show more" is
    // pressed, as there may be several of them.
    expect(count()).toBe(before + 20);
  },
);

test("a new task and a moved one are on a board of hundreds, though others are more pressing", async () => {
  const world = new World();
  addManyTasks(world, "101", 600);
  // The task is looked up by title because its id is given by the world. With the id in the
  // address, its panel opens at once, even if its card isn't among those drawn.
  await openScreen(`${TASKS}?view=board&task=${tasks(world).all(({ title }) => title === "Task 600")[0]!.id}`, {
    world,
  });
  await choose("Status", "In progress", await findDialog());
  // A card's column is the list around it, known by its label. The card is looked up afresh at
  // each call, since a moved card may be a new element in another list.
  const columnOf = async (title: string) => (await screen.findByRole("button", { name: title })).closest("ul");
  await waitFor(async () => expect((await columnOf("Task 600"))?.getAttribute("aria-label")).toBe("In progress"));
  await press("Close", await findDialog());
  await press("New task");
  await fill({ Title: "Order ice" }, await findDialog());
  await press("Create task", await findDialog());
  // No status was picked in the form, so the task belongs in "To do", and its card must be drawn
  // there despite the hundreds of others.
  expect((await columnOf("Order ice"))?.getAttribute("aria-label")).toBe("To do");
});

test("an emptied assignee and due date are saved as nobody and none", async () => {
  const { world } = await openScreen(`${TASKS}?task=11`);
  const dialog = await findDialog();
  // Save is disabled as long as nothing has been changed, which also shows that the edits below
  // are what enable it.
  expect(within(dialog).getByRole("button", { name: "Save" }).matches(":disabled")).toBe(true);
  await press(/Callum Reid/, dialog);
  // The search is narrowed to the "Details" form, so that a clear button elsewhere in the panel
  // can't be hit.
  await press(/clear/i, within(dialog).getByRole("form", { name: "Details" }));
  await press("Save", dialog);
  // Both have to be sent as empty values, a list without entries and null. Were they left out of
  // the request, the old assignee and date would remain.
  await waitFor(() => expect(tasks(world).find("11")).toMatchObject({ assignees: [], due_date: null }));
});

test("the tasks of somebody who has left are nobody's, and say so, as does what they looked after", async () => {
  const { world, post, put, delete: remove } = signIn();
  // Done while the producer is still on the team. The last step of this test needs an item whose
  // owner left afterwards.
  await put("event/101/intelligence/assignments/found_item/1", { assigned_to_customer_id: Number(USERS.producer.id) });
  const placeOf = ({ id }: { id: string }) => teamOf(world, "event", "101").filter(({ userId }) => userId === id);
  const [newcomer] = placeOf(USERS.readOnly);
  // Ids of places on the team are ids of permissions, so removing these takes the people off the
  // team. All places of the producer go, since one that remained would keep them on it.
  for (const { id } of [...placeOf(USERS.producer), newcomer!]) await remove(`permissions/${id}`);
  // The "-" stands for nobody in the assignee filter, and has to take in tasks whose assignee has
  // left.
  const { user } = await openScreen(`${TASKS}?assignee=-`, { world });
  await rowOf(/fire marshal.*Callum Reid \(No longer on the team\)/);
  await rowOf(/Collect the lanterns/);
  // A task that has somebody on the team must be filtered out, or the two rows found above would
  // prove nothing about the filter.
  expect(screen.queryByRole("row", { name: /Order heaters/ })).toBeNull();

  await user.click(screen.getByRole("link", { name: /fire marshal/ }));
  await within(await findDialog()).findByText("Callum Reid (No longer on the team)");
  await press("Close", await findDialog());

  // The page has read the team before they joined.
  permissions(world).change(newcomer!.id, { enabled: true });
  const [task] = tasks(world).all(({ title }) => title.startsWith("Collect the lanterns"));
  await post(`event/101/tasks/${task!.id}/assignees`, { customer_id: Number(USERS.readOnly.id) });
  // The row leaves the filter only once the page knows that the new assignee is on the team. It
  // has to read the team again when it meets somebody it doesn't know, as `useTeamLeavers` does.
  await waitFor(() => expect(screen.queryByRole("row", { name: /Collect the lanterns/ })).toBeNull());

  await openScreen("/event/101/management/lost-property?found=1", { world });
  await screen.findByText("Owner: Callum Reid (No longer on the team)");
});

test("whoever a colleague gives a task meanwhile keeps it", async () => {
  const { world, sent } = await openScreen(`${TASKS}?task=11`);
  // Waits until the page listens to the event's stream. A change that a colleague makes before
  // that might not reach it.
  await waitFor(() => expect(sent("GET /api/event/101/intelligence/stream")).toHaveLength(1));
  const dialog = await findDialog();
  // Chosen but not saved yet, so the form holds a draft while the colleague's change comes in.
  await choose("Assignee", "Marta Kowal", dialog);
  await signIn(USERS.producer, world).post("event/101/tasks/11/assignees", { customer_id: 22 });
  const rows = () => queryClient.getQueryData(collectionQuery(taskList, "101").queryKey);
  // Looks into the page's own cache, not the world: saving before the colleague's assignee has
  // arrived there would test a different case.
  await waitFor(() => expect(rows()?.find(({ id }) => id === "11")?.taskAssignees).toHaveLength(2));
  await press("Save", dialog);
  const idsOf = () =>
    tasks(world)
      .find("11")
      ?.assignees.map(({ customer_id }) => customer_id);
  // The task began with 21, the colleague added 22 and the form adds 51. Saving the draft as a
  // whole list would have dropped 22.
  await waitFor(() => expect(idsOf()).toEqual([21, 22, 51]));
});

test("a colleague's comment shows while the task is open", async () => {
  const { world, sent } = await openScreen(`${TASKS}?task=11`);
  await waitFor(() => expect(sent("GET /api/event/101/intelligence/stream")).toHaveLength(1));
  // Seeing the empty state first proves that the comments have been read, so the new one has to
  // come in while the panel is open.
  await within(await findDialog()).findByText("No comments yet");
  await signIn(USERS.producer, world).post("event/101/tasks/11/comments", { body_md: "He comes at four" });
  await screen.findByText("He comes at four");
});

test("a comment that somebody is typing stays when a colleague deletes its task", async () => {
  const { world } = await openScreen(`${TASKS}?task=11`);
  await fill({ Comment: "He comes at four" }, await findDialog());
  // Taken straight out of the table, past the API, so the page learns of it by the refetch below.
  // That is wrapped in `act` because it makes React draw outside a user's action.
  tasks(world).remove("11");
  await act(() => queryClient.invalidateQueries());
  await press("Comment", await findDialog());
  await within(await findDialog()).findByText(/doesn't exist any more|has removed this/);
  // `getBy…` throws when nothing matches, so this line is itself the check that the typed text is
  // still there.
  within(await findDialog()).getByDisplayValue("He comes at four");
});

test("whoever removes a task isn't asked about the comment that they had begun", async () => {
  await openScreen(`${TASKS}?task=11`);
  const panel = await findDialog();
  await fill({ Comment: "He comes at four" }, panel);
  await press("Delete", panel);
  // The first press opens the question, and `findDialog` now gives that one in place of the panel.
  await press("Delete", await findDialog());
  await screen.findByText("Task removed");
  // No dialog at all may be left, which rules out a further question about the unsent comment.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
});

test("what Orin suggests is accepted or skipped", async () => {
  const { world } = await openScreen(TASKS);
  await press("Review");
  const dialog = await findDialog();
  within(dialog).getByText("2 tasks suggested by Orin");
  const [first] = within(dialog).getAllByRole("listitem");
  await press("Accept task", first);
  await within(dialog).findByText("1 task suggested by Orin");
  await press("Skip", dialog);
  await screen.findByRole("heading", { name: "All caught up" });
  // Accepting took the first suggestion, 61, and skipping the one that was then left, 62. Both
  // stay in the table and differ by status.
  expect(["61", "62"].map((id) => tasks(world).find(id)?.suggestion_status)).toEqual(["accepted", "dismissed"]);
});

test("filters are kept as a view that is found again", async () => {
  const { world } = await openScreen(TASKS);
  await rowOf(/Order heaters/);
  await choose("Assignee", "Marta Kowal");
  // The filter must have taken effect before the view is saved, or the view might keep the
  // unfiltered list.
  await waitFor(() => expect(screen.queryByRole("row", { name: /Order heaters/ })).toBeNull());
  await press("Save view");
  await fill({ Name: "Money" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Task view saved");

  await openScreen(TASKS, { world });
  // The later visit starts unfiltered. Without this check, the row's absence below could be a
  // leftover of the old filter.
  await rowOf(/Order heaters/);
  await choose("Saved views", "Money");
  await waitFor(() => expect(screen.queryByRole("row", { name: /Order heaters/ })).toBeNull());
  // A row that must be there, since an empty table would pass the check above as well.
  await rowOf(/venue's deposit/);
});

test("a task waits for another, but not for one that waits for it", async () => {
  await openScreen(`${TASKS}?task=14`);
  await choose("Add a task that must be done first", /Confirm the fire marshal/, await findDialog());
  await within(await findDialog()).findByRole("link", { name: /Confirm the fire marshal/ });
  await press("Close", await findDialog());
  expect((await rowOf(/Order heaters/)).textContent).toContain("Waits for 1 task");
});

test("who may only read sees the tasks without ways to change them", async () => {
  await openScreen(`${TASKS}?task=11`, { as: USERS.readOnly });
  const dialog = await findDialog();
  // Throws unless the panel's content is drawn; the checks for missing buttons would also pass on
  // a panel that is still empty.
  within(dialog).getByText("Status history");
  expect(within(dialog).queryByRole("button", { name: /Save|Mark done|Delete|Comment/ })).toBeNull();
  expect(screen.queryByText("New task")).toBeNull();
});

test("my tasks are those of all events, the undone first, and lead to their board", async () => {
  // This first visit serves to get a world, whose brand is then changed before the page under test
  // is opened.
  const { world } = await openScreen("/");
  world.brands.change("10", { flagIntelligenceEnabled: true });
  await openScreen("/brand/10/intelligence/tasks/my", { world });
  const link = await screen.findByRole("link", { name: /Walk the site/ });
  // The link leads out of the brand's page to the task's own event, with its panel open.
  expect(link.getAttribute("href")).toBe(`${TASKS}?task=22`);
  const titles = screen.getAllByRole("heading", { level: 2 }).map((heading) => heading.textContent);
  expect(titles[0]).toBe("Confirm the fire marshal for the opening night");
  expect(titles.at(-1)).toBe("Sign the contract with Orchid & Iron");
  await userEvent.click(screen.getByRole("tab", { name: "Overdue" }));
  // Waits for the number of headings to fall to one, as the tab narrows the list.
  await waitFor(() => expect(screen.getAllByRole("heading", { level: 2 })).toHaveLength(1));
});

test("whoever may not see their tasks reads why, and stays signed in", async () => {
  const { world } = await openScreen("/");
  world.brands.change("10", { flagIntelligenceEnabled: true });
  await openScreen("/brand/10/intelligence/tasks/my", {
    world,
    // The next request to this path is answered with 401, set up before the screen asks for it.
    before: ({ failNext }) => failNext("tasks/my", { status: 401, message: "Unauthorized" }),
  });
  await screen.findByText("Sign in with a customer profile to see your task queue.");
  // A 401 from this path must not end the session. The second half checks the same status on
  // another page, where it reads as a lack of permission.
  expect(getCookie(SESSION_COOKIE)).toBeDefined();

  await openScreen("/event/101/management/traders", {
    world,
    before: ({ failNext }) => failNext("event/101/sales-vendors", { status: 401, message: "Unauthorized" }),
  });
  await screen.findByText("You don't have permission to do this.");
});

test("Orin's draft is sent only after a look, and says so once it is", async () => {
  const { hold } = await openScreen("/event/101/management/autopilot");
  // The press is confined to the list item around this certificate, as other items may offer the
  // same button.
  await press("Chase by email", (await screen.findByText(/Insurance certificate/)).closest("li")!);
  const answer = hold("POST /api/event/101/operations-tasks/1/chase");
  await press("Send email", await findDialog());
  // The request is under way but unanswered here, so a notice at this point would be premature.
  expect(screen.queryByText(/Chase email sent/)).toBeNull();
  answer();
  await screen.findByText(/Chase email sent/);
});

test("a file that Orin couldn't match is given to its artist", async () => {
  const { world, post, get } = signIn();
  const form = new FormData();
  form.append("files", new File(["x"], "scan-0042.pdf"));
  await post("event/101/booking-imports", form);
  // Moves the world's clock on by ten seconds, which lets the import get as far as needing a
  // review without a real wait.
  world.clock.advance(10_000);
  await openScreen(TASKS, { world });
  await screen.findByText("1 file needs your review");
  await choose("Choose who scan-0042.pdf belongs to", "Mira Solberg");
  await waitFor(() => expect(screen.queryByText("1 file needs your review")).toBeNull());
  // The import held a single file, so giving that file to somebody completes it.
  expect((await get("event/101/booking-imports")).data[0].status).toBe("completed");
});

test("what a document asks for becomes a task that stays, and can be changed at once", async () => {
  const { world } = await openScreen(TASKS);
  act(() => {
    const about = { subject: { type: "artist", artistId: 4 } as const, points: [] };
    suggestTasksFromDocument("101", { ...about, id: "7", name: "Solberg rider.pdf" });
    // The same document a second time. Two suggestions wait already, and the count below is 3 and
    // not 4, so a repeat adds nothing.
    suggestTasksFromDocument("101", { ...about, id: "7", name: "Solberg rider.pdf" });
  });
  await screen.findByText("3 tasks suggested by Orin");
  await press("Review");
  const [fromDocument] = within(await findDialog()).getAllByRole("listitem");
  expect(fromDocument!.textContent).toContain("Solberg rider");
  await press("Accept task", fromDocument);
  await within(await findDialog()).findByText("2 tasks suggested by Orin");

  // A new visit to the same world shows that the accepted task was stored by the server.
  await openScreen(TASKS, { world });
  await press(/Mark "Collect passport/);
  await screen.findByText("Task marked done");
  // `toMatchObject` compares the length of an array too, so exactly one such task may exist. Its
  // subject is the artist given above, with the number 4 kept as the text "4".
  expect(tasks(world).all(({ title }) => title.startsWith("Collect passport"))).toMatchObject([
    { status: "done", subject_kind: "artist", subject_id: "4" },
  ]);
});
