/*
 * Runs the automation screens against a local API world and checks both what people read and what
 * is sent. Most tests seed a World, open a route, act through labels and buttons, and then look at
 * the recorded requests or at the stored rows. The world has its own clock and events, so a test
 * can let time pass or move an event before the screen opens. Seeding has to come before
 * openScreen where the first load should show it; changes made after that play the part of a
 * colleague.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { DAY } from "../../../local-api/clock.ts";
import { createAutomation } from "../../../local-api/messaging/automations/firing.ts";
import { automations } from "../../../local-api/messaging/automations/records.ts";
import { toApiTime } from "../../../local-api/times.ts";
import { World } from "../../../local-api/world.ts";
import { splitOffset } from "./automation-rules";

const PATH = "/api/brands/10/messaging/automations";

// The rows cover the largest unit that fits, the fall to a smaller one, and zero. 1500 is a day
// and an hour, so it becomes 25 hours, while 90 minutes is no whole hour and stays in minutes.
// Zero isn't above 0 and so reads "before".
test.each([
  [-20_160, 2, "weeks", "before"],
  [-1440, 1, "days", "before"],
  [1500, 25, "hours", "after"],
  [-90, 90, "minutes", "before"],
  [0, 0, "hours", "before"],
])("an offset of %i minutes", (minutes, amount, unit, direction) => {
  expect(splitOffset(minutes)).toEqual({ amount, unit, direction });
});

test("a reminder set up in an event's hub is for that event, and the row for all events says so", async () => {
  const world = new World();
  // Without an event_id this one is for all events, so the reminder added below is a second one
  // beside it.
  createAutomation(world, { brandId: "10", recipe: "event_reminder" });
  const { sent } = await openScreen("/event/101/messaging/automations", { world });
  await press("Add another: Event reminder");
  await fill({ "How long": "2" }, await findDialog());
  await press("Switch on");
  const question = await screen.findByText(/It goes out by itself for/);
  // The question is open, but nothing may be sent before it is answered.
  expect(sent(`POST ${PATH}`)).toEqual([]);
  // The editor behind the question has a "Switch on" button too, so the press is limited to the
  // dialog that holds the question.
  await press("Switch on", question.closest<HTMLElement>("[role$=dialog], dialog")!);

  const replaced = await screen.findByText("For this event, its own version goes out instead.");
  within(replaced.closest("li")!).getByText("1 day before the event starts · All events");
  // The recipe's usual one day keeps its unit and direction when the amount becomes 2: 2 × 1440
  // minutes before is -2880.
  expect(sent(`POST ${PATH}`)).toMatchObject([{ event_id: 101, series_id: null, offset_minutes: -2880 }]);
});

test("whoever pauses one in an event's hub reads that it stops for all events, or what goes out in its place", async () => {
  const world = new World();
  createAutomation(world, { brandId: "10", recipe: "event_reminder" });
  // This one belongs to event 101, so pausing it brings up the sentence about a wider version,
  // while the reminder above applies to all events.
  createAutomation(world, { brandId: "10", recipe: "event_day", event_id: "101" });
  const { user } = await openScreen("/event/101/messaging/automations", { world });
  await user.click(await screen.findByRole("switch", { name: "Switch Event reminder on or off" }));
  await screen.findByText(/not only to one/);
  // Closes the first question, so that the second switch can be reached and its own question read.
  await press("Cancel");
  await user.click(screen.getByRole("switch", { name: "Switch On the day on or off" }));
  await screen.findByText(/a version for more events/);
});

test("a reminder that is set up after its moment says that nothing goes out", async () => {
  await openScreen("/event/101/messaging/automations");
  await press("Set up: Event reminder");
  // Four weeks before is 4 × 10,080 = 40,320 minutes. The test needs event 101 to start sooner
  // than that, so that the moment is already behind.
  await fill({ "How long": "4" }, await findDialog());
  await choose("Unit", "weeks");
  await press("Switch on");
  await screen.findByText(/this moment has already passed, so nothing goes out/);
});

test("whoever changes an event's reminder once it has gone out reads that it doesn't go out again", async () => {
  const world = new World();
  // Eight days before the start, or -11,520 minutes. The two days that pass next have to carry the
  // clock over that moment.
  createAutomation(world, { brandId: "10", recipe: "event_reminder", event_id: "101", offset_minutes: -8 * 24 * 60 });
  world.clock.advance(2 * DAY);
  await openScreen("/event/101/messaging/automations", { world });
  await press("Change: Event reminder");
  await fill({ "Subject line": "Doors at 20:00" }, await findDialog());
  await press("Save changes");
  await screen.findByText(/It has already gone out for/);
});

test("once its event has moved, a reminder goes out again, and no word denies it", async () => {
  const world = new World();
  createAutomation(world, { brandId: "10", recipe: "event_reminder", event_id: "101", offset_minutes: -8 * 24 * 60 });
  world.clock.advance(2 * DAY);
  // Counts from the world's clock, which has already moved on two days here, and not from the real
  // time.
  const inDays = (days: number) => toApiTime(+world.now() + days * DAY);
  // With the start 30 days ahead, eight days before it is 22 days ahead, so the reminder has a
  // moment to come again.
  world.events.change("101", { startDate: inDays(30), endDate: inDays(31) });
  await openScreen("/event/101/messaging/automations", { world });
  await press("Change: Event reminder");
  await fill({ "Subject line": "Doors at 20:00" }, await findDialog());
  await press("Save changes");
  await screen.findByText(/It goes out by itself for/);
});

// The last number is how often the sentence about later days shows. 0.2 days is under five hours,
// so there is no later day to miss. A thank-you doesn't get the sentence even for two days.
test.each([
  ["Event reminder", 2, 1],
  ["Event reminder", 0.2, 0],
  ["Thank you", 2, 0],
])(
  "whoever switches on “%s” for an event of %d days reads whether it misses its later days",
  async (name, days, times) => {
    const world = new World();
    const inDays = (count: number) => toApiTime(+world.now() + count * DAY);
    world.events.change("101", { startDate: inDays(30), endDate: inDays(30 + days) });
    await openScreen("/event/101/messaging/automations", { world });
    // Either label may stand there: a recipe that has a message already offers to add another.
    await press(new RegExp(`^(Set up|Add another): ${name}`));
    await press("Switch on", await findDialog());
    await screen.findByText(/It goes out by itself for/);
    // The question was awaited just before, so a count of 0 means that the sentence is absent and
    // not that it is still to come. queryAllByText gives an empty list where a getter would throw.
    expect(screen.queryAllByText(/including those who come on a later day/)).toHaveLength(times);
  },
);

test("whoever switches on a text reads what it costs, or when it wakes people", async () => {
  const world = new World();
  // Two letters fit in one segment, so the price per text is that of a single segment. It starts
  // out paused, because the price is part of the question for resuming.
  createAutomation(world, { brandId: "10", recipe: "last_chance", channel: "sms", sms_body: "Hi", status: "paused" });
  const { user } = await openScreen("/brand/10/messaging/automations", { world });
  await user.click(await screen.findByRole("switch", { name: "Switch Last chance on or off" }));
  await screen.findByText(/Each text costs at least £0\.04\./);
  await press("Cancel");

  await press("Set up: Nearly sold out");
  await user.click(await screen.findByRole("radio", { name: "Text" }));
  // Choosing Text alone leaves the group open, so it is picked here before the message is switched
  // on.
  await choose("Group", "Everyone who agreed to your texts");
  await press("Switch on");
  await screen.findByText(/Each text costs at least £0\.04\./);

  await openScreen("/event/104/messaging/automations");
  await press("Add another: Thank you");
  await user.click(await screen.findByRole("radio", { name: "Text" }));
  await press("Switch on", await findDialog());
  // The hour is that of the event's own zone, the one in which the question tells people when the
  // text arrives.
  await screen.findByText(/That's .*, 05:00, in the event's time zone\./);
});

test("what was set up for an event that is gone isn't taken for a message to all events", async () => {
  const world = new World();
  createAutomation(world, { brandId: "10", recipe: "event_reminder", event_id: "106" });
  // Removed after the automation was made, so the row still has its event_id but no event to name.
  world.events.remove("106");
  await openScreen("/brand/10/messaging/automations", { world });
  await screen.findByText("1 day before the event starts · A deleted event");
});

test("a message can be built from blocks, but not of none", async () => {
  const world = new World();
  // A design without blocks can be seeded directly, which gives the editor something to refuse on
  // saving.
  createAutomation(world, { brandId: "10", recipe: "nearly_sold_out", design_document: { blocks: [] } });
  const { sent } = await openScreen("/brand/10/messaging/automations", { world });
  await press("Change: Nearly sold out");
  await press("Save changes");
  await screen.findByRole("alert");
  await press("Cancel");

  await press("Set up: Last chance");
  await press("Visual builder");
  await press("Switch on");
  // Waits for the question about every event and presses inside that dialog, since the editor has
  // a button of the same name.
  await press("Switch on", (await screen.findByText(/every event/)).closest<HTMLElement>("[role$=dialog], dialog")!);
  await screen.findByText("“Last chance” is switched on.");
  // Covers the first half of the test: the empty design was refused in the editor and no change
  // went out.
  expect(sent("PATCH /api")).toEqual([]);
  // A new design starts with one text block. The match also fixes the length of the list, so a
  // second block would fail it.
  expect(sent(`POST ${PATH}`)).toMatchObject([{ design_document: { blocks: [{ type: "text" }] } }]);
});

test("whoever gives the blocks up goes on with their words", async () => {
  const world = new World();
  const blocks = [{ id: "1", type: "text", data: { html: "<p>Bring a coat</p>" } }];
  // Paused, so that both saves below go through without a question.
  createAutomation(world, { brandId: "10", recipe: "event_reminder", status: "paused", design_document: { blocks } });
  const { sent } = await openScreen("/brand/10/messaging/automations", { world });
  await press("Change: Event reminder");
  await fill({ "Subject line": "Tomorrow" }, await findDialog());
  await press("Save changes");
  // The first save has to close its dialog before the editor is opened again; otherwise the next
  // steps could act on the old one.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

  await press("Change: Event reminder");
  await press("Plain editor", await findDialog());
  await press("Switch to the plain editor");
  await press("Save changes");
  await waitFor(() => expect(sent(`PATCH ${PATH}`)).toHaveLength(2));
  // The second request drops the design and carries the words as body. While blocks are in use,
  // body is left out of the input, so giving them up makes it a change.
  expect(sent(`PATCH ${PATH}`)[1]).toMatchObject({ design_document: null, body: "<p>Bring a coat</p>" });
});

test("one for certain ticket types isn't switched on without any", async () => {
  const { sent, user } = await openScreen("/event/101/messaging/automations");
  await press("Set up: Event reminder");
  await choose("Group", "People with certain ticket types", await findDialog());
  await press("Switch on");
  // The first press is refused with this message, and ticking a type afterwards lets the same
  // button go on.
  await screen.findByText("Choose ticket types");
  await user.click(screen.getByRole("checkbox", { name: "Balcony" }));
  await press("Switch on");
  await press(
    "Switch on",
    (await screen.findByText(/It goes out by itself for/)).closest<HTMLElement>("[role$=dialog], dialog")!,
  );
  await screen.findByText("“Event reminder” is switched on.");
  // The id goes out as a number, and exactly one is expected for the one box that was ticked.
  expect(sent(`POST ${PATH}`)).toMatchObject([{ audience: { ticket_type_ids: [expect.any(Number)] } }]);
});

test("a recipe goes to its own group, also after another channel was tried", async () => {
  const { sent, user } = await openScreen("/brand/10/messaging/automations");
  await press("Set up: Nearly sold out");
  await findDialog();
  // A function, because the group has to be read afresh after each change of channel.
  const group = () => screen.getByRole("combobox", { name: "Group" }).textContent;
  const ofRecipe = group();
  await user.click(screen.getByRole("radio", { name: "Text" }));
  // Text brings another group with it, which is what makes the return to the recipe's own group
  // below worth checking.
  expect(group()).not.toBe(ofRecipe);
  await user.click(screen.getByRole("radio", { name: "Email" }));
  expect(group()).toBe(ofRecipe);
  await press("Switch on");
  // The second part of the pattern is the warning for sell-through messages, which can go out at
  // once when that many tickets are already sold.
  const question = await screen.findByText(/every event.* it goes out straight away\./);
  await press("Switch on", question.closest<HTMLElement>("[role$=dialog], dialog")!);
  await screen.findByText("“Nearly sold out” is switched on.");
  expect(sent(`POST ${PATH}`)).toMatchObject([{ channel: "email", audience: { type: "brand_fans_not_attending" } }]);
});

test("resuming asks first, and declining sends nothing", async () => {
  const { user, sent } = await openScreen("/brand/10/messaging/automations");
  // The seeded thank-you is paused, so its switch leads to the question for resuming.
  const toggle = await screen.findByLabelText("Switch Thank you on or off");
  await user.click(toggle);
  await press("Cancel");
  expect(sent(`PATCH ${PATH}`)).toEqual([]);
  // The same switch is used again after declining, which shows that "Cancel" left it as it was.
  await user.click(toggle);
  await press("Resume");
  await screen.findByText("On");
});

test("a paused one saves without a question; a conflict shows, and saving again keeps both changes", async () => {
  const { world, sent } = await openScreen("/brand/10/messaging/automations");
  await press("Change: Thank you");
  await fill({ "Subject line": "Mine" }, await findDialog());
  // A colleague's change while the editor is open: the row moves to version 2, but the editor
  // still holds version 1, so the save below meets a conflict.
  const row = automations(world).change("1", { preheader: "Theirs", version: 2 });
  await press("Save changes");
  await press("Keep my changes");
  // Of the people whom it goes to, a newer server may know more.
  expect(sent(`PATCH ${PATH}`)[0]).toEqual({ subject: "Mine", version: 1 });
  // The row is the stored record itself, so it can be watched until it has both the editor's
  // subject and the colleague's preheader.
  await waitFor(() => expect(row).toMatchObject({ subject: "Mine", preheader: "Theirs", status: "paused" }));
});

test("after a conflict it goes out at the time that one of the two has set, not at one made of both", async () => {
  const { world } = await openScreen("/brand/10/messaging/automations");
  await press("Change: Thank you");
  await fill({ "How long": "3" }, await findDialog());
  // The colleague sets two weeks, 20,160 minutes, while the editor has 3 hours.
  const row = automations(world).change("1", { offset_minutes: 2 * 7 * 24 * 60, version: 2 });
  await press("Save changes");
  await press("Keep my changes");
  // 180 minutes is the editor's whole choice. An amount of 3 with the colleague's weeks would have
  // given 30,240, a time that nobody chose.
  await waitFor(() => expect(row?.offset_minutes).toBe(3 * 60));
});

test("one that a colleague has deleted meanwhile leaves the list, and the editor says so", async () => {
  const { world } = await openScreen("/brand/10/messaging/automations");
  await press("Change: Thank you");
  await fill({ "Subject line": "Mine" }, await findDialog());
  // Taken away while the editor is open, so the save finds no row to change.
  automations(world).remove("1");
  await press("Save changes");
  await screen.findByText("This doesn't exist any more");
  // The row goes from the list behind the editor as well, without the page being opened again.
  await waitFor(() => expect(screen.queryByLabelText("Switch Thank you on or off")).toBeNull());
});
