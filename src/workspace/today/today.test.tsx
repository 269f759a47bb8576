/*
 * Plays through the today page as its users would, against a local API whose data lives in a
 * World. Elements are found by role and text, and results are checked on the screen, in the
 * world's own records, or both. A test that needs other data to begin with changes a World before
 * it opens the screen with it. In that data, proposal "2" is the email about the fog machine hire
 * and "3" holds the tasks for the loading ramp.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import type { Network } from "@/test/network";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { HOUR, SECOND } from "../../../local-api/clock.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { assign } from "../../../local-api/workspace/assignments.ts";
import { amend } from "../../../local-api/workspace/collection.ts";
import { proposals } from "../../../local-api/workspace/proposals.ts";
import { tasks } from "../../../local-api/workspace/tasks.ts";
import { World } from "../../../local-api/world.ts";

const TODAY = "/event/101/management/today";
/**
 * Waits for the proposal to appear, and fails if the name fits none or more than one.
 */
const proposal = (name: RegExp) => screen.findByRole("article", { name });

test("an email is edited and approved, and one of unknown outcome warns before it goes again", async () => {
  const { world } = await openScreen(TODAY);
  const to = "hire@silent-post.example";
  await press("Edit first", await proposal(/fog machine hire/));
  const dialog = await findDialog();
  // An empty subject has to be reported in the dialog, before anything is sent.
  await fill({ Subject: "" }, dialog);
  await within(dialog).findByText("Enter a subject.");
  await fill({ Subject: "The data sheet, please" }, dialog);
  await press("Approve and send", dialog);

  // The outcome of this first approval is unknown to the page, although the message did arrive in
  // the world. So the proposal stays, with a warning.
  const row = await proposal(/fog machine hire/);
  await within(row).findByText(/may not have gone out/);
  const sent = lastMessageTo(world, to);
  expect(sent?.subject).toBe("The data sheet, please");
  await press("Send again", row);
  await screen.findByText("Email sent");
  // Compared by identity: the second message has the same recipient, so only a new object proves
  // that it was sent again.
  expect(lastMessageTo(world, to)).not.toBe(sent);
  expect(screen.queryByRole("article", { name: /fog machine hire/ })).toBeNull();
});

test('the line above "Approve" names whoever gets a copy of the email', async () => {
  const world = new World();
  const { payload } = proposals(world).find("2")!;
  // The payload is spread so that the new one keeps its other fields and just gains the copy. This
  // has to happen before the screen opens and loads the proposal.
  proposals(world).change("2", { payload: { ...payload, cc: ["copies@spy.example"] } });
  await openScreen(TODAY, { world });
  const { textContent } = await proposal(/fog machine hire/);
  expect(textContent).toContain("emails hire@silent-post.example and copies@spy.example: ");
});

test("whoever edits an email learns that a colleague has sent it, and can't send it again unasked", async () => {
  const { world } = await openScreen(TODAY);
  await press("Edit first", await proposal(/fog machine hire/));
  const dialog = await findDialog();
  await fill({ Subject: "The data sheet, please" }, dialog);
  const { id, version } = proposals(world).find("2")!;
  // Decides as another user in the same world, past the screen, while the dialog stays open.
  const approve = (body: object) => signIn(USERS.admin, world).post(`event/101/today/proposals/${id}/approve`, body);
  // An approval names the version it was based on. This one raises it, which is why the next has
  // to expect version + 1, and to confirm that the email may go out twice.
  await approve({ expected_version: version });
  await within(dialog).findByText(/may not have gone out/);
  await approve({ expected_version: version + 1, confirm_resend: true });
  await within(dialog).findByText("This was already decided.");
  // The button may bear either label by now; what counts is that it can't be pressed.
  expect(within(dialog).getByRole("button", { name: /^(Approve and send|Send again)$/ })).toHaveProperty(
    "disabled",
    true,
  );
});

test("only the ticked tasks are added, under their new names", async () => {
  const { user, world } = await openScreen(TODAY);
  await press("Edit first", await proposal(/loading ramp/));
  const dialog = await findDialog();
  // Unticks every task but the first.
  for (const tick of (await within(dialog).findAllByRole("checkbox")).slice(1)) await user.click(tick);
  const [first] = within(dialog).getAllByRole("textbox", { name: "Name of the task" });
  // A ticked task without a name is refused, so the message has to show before the new name is
  // typed.
  await user.clear(first!);
  await within(dialog).findByText("Enter a name for every ticked task.");
  await user.type(first!, "Buy two bags of grit");
  await press("Add 1 task", dialog);
  await screen.findByText("1 task added");
  // Narrowed to what Orin created in this event, so that other tasks in the world can't satisfy or
  // break the checks below.
  const added = tasks(world).all(({ created_by_kind, eventId }) => created_by_kind === "orin" && eventId === "101");
  expect(added.map(({ title }) => title)).toContain("Buy two bags of grit");
  expect(added.map(({ title }) => title)).not.toContain("Put up a light at the ramp");
});

test("a proposal is put off until tomorrow, and another is taken off with its kind", async () => {
  const { user, world } = await openScreen(TODAY);
  await press("Not now", await proposal(/fog machine hire/));
  await press("Ask me later", await findDialog());
  await screen.findByText(/^Orin asks again on/);
  // The toast alone doesn't prove that it was saved, so the world is asked as well.
  expect(proposals(world).find("2")?.snoozed_until).toBeTruthy();

  await press("Not now", await proposal(/loading ramp/));
  const dialog = await findDialog();
  // Turning a proposal down is the other choice in the same dialog; the box that stops its whole
  // kind is ticked along with it.
  await user.click(await within(dialog).findByRole("radio", { name: /Don't do this/ }));
  await user.click(await within(dialog).findByRole("checkbox", { name: "Stop suggesting things like this" }));
  await press("Take it off", dialog);
  await screen.findByText("Taken off your list");
  expect(proposals(world).find("3")?.status).toBe("rejected");
});

test("a refused decision brings the proposal back", async () => {
  const { failNext } = await openScreen(TODAY);
  const row = await proposal(/loading ramp/);
  // The refusal has to be set up before the button is pressed, as it meets the next request to
  // this address.
  failNext("POST /api/event/101/today/proposals/3/approve", { status: 403 });
  await press("Approve", row);
  await screen.findByText(/^Your role can't make this change/);
  // After the error the proposal must be on the page again, ready for another decision.
  await proposal(/loading ramp/);
});

test("Orin checks the event when asked, and asks about what is late", async () => {
  const { world } = await openScreen(TODAY);
  await press("Ask Orin to check this event");
  await screen.findByText("Orin is checking…");
  // The world's clock is moved on by hand, so the check is over without a real wait of that
  // length. The page still needs real time to notice, hence the long timeout.
  world.clock.advance(5 * SECOND);
  await waitFor(() => screen.getByText("Ask Orin to check this event"), { timeout: 10_000 });
  await proposal(/Ask Callum how “Confirm the fire marshal/);

  const [task] = tasks(world).all(({ title }) => title.startsWith("Confirm the fire marshal"));
  // Hands the late task to somebody else but keeps the assignee's other fields. After another hour
  // in the world the question has to go to the new assignee, and the old one has to be gone.
  amend(world, "task", task!, { assignees: [{ ...task!.assignees[0]!, customer_id: Number(USERS.admin.id) }] });
  world.clock.advance(HOUR);
  await proposal(/Ask Tobias how “Confirm the fire marshal/);
  expect(screen.queryByText(/Ask Callum how “Confirm the fire marshal/)).toBeNull();
});

test("a tile leads to Orin's suggestion for its section, and to the section", async () => {
  const { user } = await openScreen(TODAY);
  // The list item around the button is kept, so that the later steps stay within this tile.
  const tile = (await screen.findByRole("button", { name: /^Tasks: 1 task is late/ })).closest("li")!;
  await press("See Orin's 2 suggestions", tile);
  const dialog = await findDialog();
  await press("Approve", await within(dialog).findByRole("article", { name: /loading ramp/ }));
  // The next one takes its place.
  await within(dialog).findByRole("article", { name: /Thank the crew/ });
  await press("Close", dialog);
  // The tile's own button leads to the section, unlike the one for the suggestions, which opened a
  // dialog over the page.
  await user.click(within(tile).getByRole("button", { name: /^Tasks:/ }));
  await screen.findByRole("heading", { level: 1, name: "Tasks" });
});

test("when the overview doesn't load, the rest of the page stands", async () => {
  // The pattern ends with "today", so requests to addresses below it, such as those for proposals,
  // don't fail. After two failures the overview loads again, which lets "Try again" succeed.
  await openScreen(TODAY, { before: ({ failNext }) => failNext(/GET \/api\/event\/101\/today$/, { times: 2 }) });
  await screen.findByRole("button", { name: "Try again" });
  await screen.findByText("Event at a glance");
  await screen.findByText("Weather intelligence");
  await press("Try again");
  await proposal(/loading ramp/);
});

test("on a calm morning, the day's storm and rain stand beside what it is like now", async () => {
  // What it is like now, while the day's figures vary from case to case below.
  const calm = { temp: 9, conditions: "clear sky", wind_speed: 12, precipitation: 0 };
  const day = { date: "2027-01-06", temp_max: 11, temp_min: 4, conditions: "rain" };
  const units = { wind_speed: "km/h", precipitation: "mm" };
  const answerWith = (figures: object) => ({
    before: (network: Network) =>
      network.answerWith(/GET \/api\/event\/101\/weather/, {
        data: { units, current: calm, daily: [{ ...day, ...figures }], alerts: [] },
      }),
  });
  // The day's wind of 60 is stronger than the present 12 and takes its place, as do its 14 mm of
  // rain, which stand in two places. The sky is still described as it is now.
  await openScreen(TODAY, answerWith({ wind_speed: 60, precipitation_sum: 14 }));
  await screen.findByText("60 km/h");
  expect(screen.getAllByText("14 mm")).toHaveLength(2);
  screen.getByText(/^Clear/);
  // A day that is calmer than the present moment must not lower the figure: 12 stays, not 8.
  await openScreen(TODAY, answerWith({ wind_speed: 8 }));
  await screen.findByText("12 km/h");
  // Nor may a day without any figures blank out what is known of the present.
  await openScreen(TODAY, answerWith({}));
  await screen.findByText("12 km/h");
});

test("the crew reads what Orin proposes, but doesn't decide", async () => {
  await openScreen(TODAY, { as: USERS.crew });
  // Waits until the proposals are there; otherwise the checks for absent buttons would pass on a
  // page that is still empty.
  await proposal(/loading ramp/);
  expect(screen.queryByRole("button", { name: "Approve" })).toBeNull();
  expect(screen.queryByText("Tickets sold")).toBeNull();
  // Both proposals show this text to the crew, in place of the means to decide.
  expect(screen.getAllByText("Waiting for a decision")).toHaveLength(2);
  expect(screen.queryByText(/your decision/)).toBeNull();
});

test("whoever is new reads which departments are theirs, until they hide it", async () => {
  const { user } = await openScreen(TODAY, { as: USERS.crew });
  // The element itself is kept, so that its removal from the page can be observed after the button
  // is pressed.
  const note = (await screen.findByText(/^Your departments: /)).closest<HTMLElement>("[role=note]")!;
  await user.click(within(note).getByRole("button", { name: "Hide this" }));
  await waitFor(() => expect(note.isConnected).toBe(false));
  await screen.findByText("Your work");
});

test.each([
  ["contract", "Contract"],
  ["lost_report", "Lost report"],
])("a record of the kind %s opens from the work of whoever looks after it", async (kind, word) => {
  const world = new World();
  // The record has to be the owner's before the screen opens, since the list shows what is
  // assigned to the viewer.
  assign(world, { eventId: "101", kind, id: "1" }, USERS.owner);
  await openScreen(TODAY, { world });
  const work = await screen.findByRole("region", { name: "Your assigned work" });
  // The list starts out shortened, and the record may be among those not shown yet.
  await press(/^Show \d+ more/, work);
  // The word in brackets comes from the button's spoken text, which names the kind after the
  // label.
  await press(new RegExp(`\\(${word}\\)`), work);
  await findDialog();
});

test("a colleague's suggestion can't be stopped for good", async () => {
  const world = new World();
  // Clears the list first, so that the one open proposal that suggest finds is the one it has just
  // caused.
  for (const other of proposals(world).all()) other.status = "rejected";
  const suggest = async () => {
    const sent = { decision: "accept", volunteers: [{ id: 7, version: 1 }], notify: false };
    // The producer's decision doesn't take effect at once but turns into a proposal for somebody
    // else to decide.
    await signIn(USERS.producer, world).post("event/101/volunteering/decisions", sent);
    return proposals(world).all(({ status }) => status === "proposed")[0]!;
  };
  const { id } = await suggest();
  const { user } = await openScreen(TODAY, { world });
  await press("Not now", await proposal(/^Callum Reid suggests/));
  await user.click(await within(await findDialog()).findByRole("radio", { name: /Don't do this/ }));
  screen.getByLabelText("Reason");
  // The reason can be given, but the box that would stop the whole kind is missing for a
  // colleague's proposal.
  expect(screen.queryByRole("checkbox", { name: "Stop suggesting things like this" })).toBeNull();

  // Asks the server directly for what the dialog doesn't offer. The same decision must still lead
  // to a new proposal afterwards, so stop_kind has no effect on this kind.
  await signIn(USERS.owner, world).post(`event/101/today/proposals/${id}/reject`, { stop_kind: true });
  expect(await suggest()).toMatchObject({ kind: "volunteer_decision" });
});
