/*
 * Drives the schedule screens as a user would and checks both what is shown and what the local API
 * holds afterwards. Tests that need special bookings or sessions change a World first and pass it
 * to openScreen; the others take the world that openScreen returns. Both sides share that world,
 * so a change made directly in it or by a second signed-in user concerns the open screen too.
 * Saves and loads are asynchronous, so a step waits for a visible result before the next one
 * relies on it.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { artists } from "../../../local-api/artists/artists.ts";
import { eventDays, nameOfSet, programmingItemFields, programmingItems } from "../../../local-api/artists/programme.ts";
import { pickSession, sessions } from "../../../local-api/artists/sessions.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { enter } from "../../../local-api/workspace/collection.ts";
import { World } from "../../../local-api/world.ts";

const SCHEDULE = "/event/108/management/schedule";
/** The festival's Friday. */
const firstDay = (world: World) => eventDays(world).all(({ eventId }) => eventId === "108")[0]!.date;
/**
 * A date without a time parses as midnight UTC and toISOString prints UTC, so adding 86,400,000 ms
 * gives the next calendar date in whatever time zone the tests run: "2027-06-11" becomes
 * "2027-06-12".
 */
const nextDay = (date: string) => new Date(Date.parse(date) + 86_400_000).toISOString().slice(0, 10);
/**
 * Waits until the button is there, which also covers loading. It fails when several buttons match,
 * so a pattern has to fit a single set.
 */
const bar = (name: RegExp) => screen.findByRole("button", { name });

test("the overlapping sets are found, and moving one apart settles it", async () => {
  await openScreen(SCHEDULE);
  await screen.findByText(/1 conflict detected/);
  await press("switch view to inspect");
  // The one conflict counted above has to give two labels.
  expect(await screen.findAllByLabelText("Conflict")).toHaveLength(2);
  await press("Timeline");
  const late = await bar(/^The Tarn Sessions/);
  // The key goes down six times and comes up once, like an arrow key that is held.
  for (let step = 0; step < 6; step++) fireEvent.keyDown(late, { key: "ArrowRight" });
  fireEvent.keyUp(late, { key: "ArrowRight" });
  await screen.findByText("Performance updated");
  await waitFor(() => expect(screen.queryByText(/conflict detected/)).toBeNull());
});

test("a set that is moved past midnight stays in its night", async () => {
  const { world, sent, user } = await openScreen(SCHEDULE);
  const last = await bar(/^Night Allotment/);
  // Kept from before the move, because the check below compares the section element itself and not
  // just its heading.
  const friday = last.closest("section");
  for (let step = 0; step < 15; step++) fireEvent.keyDown(last, { key: "ArrowRight" });
  fireEvent.keyUp(last, { key: "ArrowRight" });
  const next = nextDay(firstDay(world));
  // toMatchObject also compares an array's length, so the fifteen key presses must end in exactly
  // one PATCH. Both ends carry the next date, since the set now begins after midnight.
  await waitFor(() =>
    expect(sent("PATCH /api/event/108/programming-items")).toMatchObject([
      { start_at: `${next} 00:15:00`, end_at: `${next} 01:15:00` },
    ]),
  );
  const moved = await bar(/^Night Allotment/);
  expect(moved.closest("section")).toBe(friday);

  await press("Table view");
  const row = await screen.findByRole("row", { name: /Night Allotment/ });
  // The row names the night the set belongs to as well as the date on which it really begins.
  // Selkie's row must have no such extra date.
  within(row).getByText("Friday");
  within(row).getByText(/^Sat \d/);
  expect(within(screen.getByRole("row", { name: /^Selkie/ })).queryByText(/^(Fri|Sat) \d/)).toBeNull();
  await user.click(row);
  within(await findDialog()).getByText(/^Sat.* 00:15 – 01:15$/);
});

test("a performance has several performers, a place in the night, and notes that are kept", async () => {
  const { world, user } = await openScreen(SCHEDULE);
  await press("Add Performance");
  const dialog = await findDialog();
  // Sent while still empty, to see that a performance needs either a performer or a name.
  await press("Add Performance", dialog);
  await within(dialog).findByText("Choose who performs, or give the performance a name.");
  await fill({ Start: "03:00" }, dialog);
  // No event day has been chosen here yet, and 03:00 is accepted for now. The same start is
  // refused further down, once Friday is chosen and the form is sent.
  expect(within(dialog).queryByText(/after the end of/)).toBeNull();
  await choose("Artists", "Selkie", dialog);
  await choose("Artists", "Low Orbit", dialog);
  // The dialog is used again right after this, so Escape may close no more than the list of
  // artists.
  await user.keyboard("{Escape}");
  await choose(/Event Day/, /Friday/, dialog);
  await choose("Stage", "Lakeside", dialog);
  await fill({ Start: "03:00", End: "03:30", Notes: "Bring the fog machine" }, dialog);
  await press("Add Performance", dialog);
  await within(dialog).findByText(/after the end of/);
  await fill({ Start: "01:00", End: "01:45" }, dialog);
  await press("Add Performance", dialog);
  // The two performers may be named in either order.
  const added = await bar(/^Low Orbit and Selkie|^Selkie and Low Orbit/);
  // The typed 01:00 belongs to Friday's night and is therefore stored with Saturday's date. The
  // two empty objects match whatever the participants contain, but there must be exactly two of
  // them.
  expect(programmingItems(world).all(({ notes }) => notes === "Bring the fog machine")).toMatchObject([
    { start_at: `${nextDay(firstDay(world))} 01:00:00`, venue_id: 11, participants: [{}, {}] },
  ]);
  await user.click(added);
  const details = await findDialog();
  within(details).getByText("Bring the fog machine");
  await press("Delete performance", details);
  const question = await screen.findByRole("dialog", { name: "Delete Performance?" });
  expect(question.textContent).toMatch(/delete the performance by .*Selkie.* on .+\?/);
  await press("Delete", question);
  await screen.findByText("Performance removed");
});

test("an act brings the times of its booking, and takes them along when another one is chosen", async () => {
  const world = new World();
  // The bookings write their times differently, "10:30 PM" and "20:15", and the form has to show
  // both on the 24-hour clock. They are changed before the screen opens, so that it loads them as
  // they are here.
  artists(world).change("4", { set_time: "10:30 PM" });
  artists(world).change("5", { set_time: "20:15", set_duration_minutes: 45 });
  const { user } = await openScreen("/event/101/management/schedule", { world });
  await press("Add Performance");
  const dialog = await findDialog();
  const start = within(dialog).getByLabelText<HTMLInputElement>(/^Start/);
  await choose("Artists", "Mira Solberg", dialog);
  await waitFor(() => expect(start.value).toBe("22:30"));
  // Backspace takes the chosen act out of the picker again, and the start it brought has to go
  // with it.
  await user.keyboard("{Backspace}");
  await waitFor(() => expect(start.value).toBe(""));
  await choose("Artists", "Tin Harbour", dialog);
  await waitFor(() => expect(start.value).toBe("20:15"));
  // 20:15 plus the booking's 45 minutes.
  expect(within(dialog).getByLabelText<HTMLInputElement>(/^End/).value).toBe("21:00");
});

test("a set that begins later keeps its length, unless its end was changed first", async () => {
  const { user } = await openScreen("/event/101/management/schedule");
  await user.click(await bar(/^Tin Harbour Support/));
  await press("Edit performance", await findDialog());
  const form = await screen.findByRole("dialog", { name: "Edit Tin Harbour" });
  const end = within(form).getByLabelText<HTMLInputElement>(/^End/);
  // Only the start is changed, so the end has to follow it: 21:45 keeps a length of 45 minutes.
  await fill({ Start: "21:00", Notes: "Late" }, form);
  await waitFor(() => expect(end.value).toBe("21:45"));
  // The end is typed before the start here, and that order is the point. Had the end moved along
  // with the start's 30 minutes, it would read 22:45.
  await fill({ End: "22:15", Start: "21:30", Notes: "Later" }, form);
  expect(end.value).toBe("22:15");
});

test("whoever edits a performance that a colleague deletes doesn't add it anew", async () => {
  const { world } = await openScreen(SCHEDULE);
  (await bar(/^Night Allotment/)).click();
  await press("Edit performance");
  const dialog = await screen.findByRole("dialog", { name: "Edit Night Allotment" });
  await fill({ Notes: "One microphone" }, dialog);
  // Read before the colleague deletes anything, as the last line counts against it.
  const all = programmingItems(world).all();
  const { id } = all.find((item) => nameOfSet(world, item) === "Night Allotment")!;
  await signIn(USERS.admin, world).delete(`event/108/programming-items/${id}`);
  // Saving waits until the set has left the screen, so that Save meets a performance already known
  // to be gone.
  await waitFor(() => expect(screen.queryByRole("button", { name: /^Night Allotment/ })).toBeNull());
  await press("Save", dialog);
  await within(dialog).findByText(/^Someone else has removed this/);
  // One fewer than before: saving has neither restored the set nor added a copy.
  expect(programmingItems(world).all()).toHaveLength(all.length - 1);
});

test("a chosen day stays, also where the act is booked for another", async () => {
  const world = new World();
  const [act] = artists(world).all(({ display_name }) => display_name === "Selkie");
  // The booking says Friday at 21:00, while the test picks Saturday before it picks the act. Only
  // the time may be taken over.
  artists(world).change(act!.id, { performance_date: firstDay(world), set_time: "21:00" });
  await openScreen(SCHEDULE, { world });
  await press("Add Performance");
  const dialog = await findDialog();
  await choose(/Event Day/, /Saturday/, dialog);
  await choose("Artists", "Selkie", dialog);
  // The day is checked after the booking's time has arrived. Checked earlier, Saturday would still
  // stand there simply because nothing had been filled in yet.
  await waitFor(() => expect(within(dialog).getByLabelText<HTMLInputElement>(/^Start/).value).toBe("21:00"));
  within(dialog).getByText(/Saturday/);
});

test("a performance isn't put on a day that is gone, though the address still names it", async () => {
  const { user } = await openScreen("/event/101/management/schedule?day=2099-02-02");
  // The empty day offers it too, once it has loaded.
  await user.click((await screen.findAllByRole("button", { name: "Add Performance" }))[0]!);
  const dialog = await findDialog();
  await fill({ "Name on the schedule": "Secret guest", Start: "20:00" }, dialog);
  await press("Add Performance", dialog);
  // The name and the start are filled in, so what is still required is the day: the date in the
  // address must not count as a choice.
  await within(dialog).findByText("Required");
});

test("an event day has a date that the schedule doesn't have yet", async () => {
  const { world } = await openScreen(SCHEDULE);
  await press("Add Event Day");
  const dialog = await findDialog();
  await fill({ Date: "" }, dialog);
  await press("Add Event Day", dialog);
  await within(dialog).findByText("Please pick a date");
  // This date is already an event day, so it has to be refused although it is a valid date.
  await fill({ Date: firstDay(world) }, dialog);
  await press("Add Event Day", dialog);
  await within(dialog).findByText("This date already exists in the schedule");
});

test("whoever gives an event day another date reads who isn't told, and what stays", async () => {
  const { user } = await openScreen(SCHEDULE);
  await user.click((await screen.findAllByRole("button", { name: /^More actions/ }))[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "Edit event day" }));
  const dialog = await findDialog();
  // The warning belongs to a changed date, so it must not be there when the dialog opens.
  expect(within(dialog).queryByText(/aren't told/)).toBeNull();
  await fill({ Date: "2090-06-01", "Start time": "13:00" }, dialog);
  await within(dialog).findByText(/aren't told.*stay: check tickets/);
});

test("search and filters narrow the schedule, and can be cleared where nothing is left", async () => {
  const { user } = await openScreen(`${SCHEDULE}?stage=12`);
  await bar(/^Hedgerow/);
  expect(screen.queryByRole("button", { name: /^Paper Lions/ })).toBeNull();
  // The stage in the address already hides Paper Lions. Searching for it shows that search and
  // filter apply together, which leaves nothing.
  await user.type(screen.getByPlaceholderText("Search artist, stage, notes..."), "Paper Lions");
  await screen.findByText("No performances match the current filters.");
});

test("the crew reads the schedule", async () => {
  const { user } = await openScreen("/event/101/management/schedule", { as: USERS.crew });
  await user.click(await bar(/^Juniper Vale/));
  // The details have to be open before the missing button means anything; a screen that is still
  // loading has no buttons either.
  expect(within(await findDialog()).queryByRole("button", { name: "Edit performance" })).toBeNull();
  expect(screen.queryByRole("button", { name: "Add Performance" })).toBeNull();
});

test("other kinds of events list their programme by day and venue, with an item's panel beside it", async () => {
  const { user, world } = await openScreen("/event/107/management/schedule");
  await user.click(await bar(/Cider and cheese/));
  const panel = await screen.findByRole("complementary", { name: "Details for Cider and cheese" });
  within(panel).getByText("Cap: 24");
  await press("Edit", panel);
  const dialog = await findDialog();
  // The capacity is typed as it was, and only the start moves. The end has to come along to the
  // same date.
  await fill({ Start: "2027-01-05 17:15", Capacity: "24" }, dialog);
  expect(within(dialog).getByLabelText<HTMLInputElement>(/^End/).value).toMatch(/^5 Jan 2027/);
  await press("Save", dialog);
  await screen.findByText("Programme item saved");
  expect(programmingItems(world).all(({ title }) => title === "Cider and cheese")).toMatchObject([
    { start_at: "2027-01-05 17:15:00" },
  ]);
  await user.click(screen.getByLabelText("Group by venue"));
  expect(screen.getAllByRole("heading", { level: 4 }).map(({ textContent }) => textContent)).toEqual(
    expect.arrayContaining(["Bakehouse", "Barn"]),
  );
});

test("a talk at a concert stands below the sets, in its room, and can be moved to another place", async () => {
  const world = new World();
  const talk = { ...programmingItemFields, kind: "session", vertical: "conference", title: "Quiet sound systems" };
  const start_at = `${world.events.find("101")!.startDate!.slice(0, 10)} 17:00:00`;
  const participants = [{ talent_booking_id: 1 }];
  const values = { ...talk, eventId: "101", venue_id: 2, start_at, participants };
  // Enters the talk directly in the world, on the first day of event 101 and in venue 2, so that
  // it is there when the screen loads.
  const { id } = enter(world, "programming_item", programmingItems, values);
  const session = sessions(world).find("1")!;
  // Ties a session to the talk and lets a ticket of the event's last order pick it. Without the
  // pick, nobody could be shown the old time, and the warning that the place helper waits for
  // would have no reason.
  session.programming_item_id = Number(id);
  pickSession(world, session, salesOf(world, "101").orders.at(-1)!.tickets[0]!.id);
  const { user } = await openScreen("/event/101/management/schedule", { world });
  await screen.findByRole("heading", { name: "Also on the programme" });
  await user.click(await bar(/Quiet sound systems.*Quay Room/));
  await press("Edit", await screen.findByRole("complementary", { name: "Details for Quiet sound systems" }));
  // Changes the venue by its name and saves. It waits for both warnings first, and afterwards for
  // the dialog to go, so that the next step can't find the old one.
  const place = async (name: string) => {
    await fill({ Venue: name }, await findDialog());
    await within(await findDialog()).findByText(/aren't told the new time or place/);
    await within(await findDialog()).findByText(/who picked it see the old time/);
    await press("Save", await findDialog());
    await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  };
  await place("Attic");
  // No stage is called Attic, so the name is stored as a label and the venue's id is emptied. Main
  // Hall further down is a stage and turns it round: the id is set and the label is null.
  expect(programmingItems(world).find(id)).toMatchObject({ venue_id: null, venue_label: "Attic" });
  await bar(/Quiet sound systems.*Attic/);
  await press("Print");
  const paper = await within(await findDialog()).findByTitle<HTMLIFrameElement>("Preview");
  // The preview is a document of its own inside a frame and may fill later than the frame appears.
  // textContent joins neighbouring elements without spaces, which is why place, time, title and
  // performer run together.
  await waitFor(() =>
    expect(paper.contentDocument!.body.textContent).toMatch(/Attic17:00Quiet sound systemsOrchid & Iron/),
  );
  expect(paper.contentDocument!.body.textContent).toMatch(/Winter Lights.* · Printed \d/);
  await user.keyboard("{Escape}");
  await press("Edit", await screen.findByRole("complementary", { name: "Details for Quiet sound systems" }));
  await place("Main Hall");
  expect(programmingItems(world).find(id)).toMatchObject({ venue_id: 1, venue_label: null });

  await press("Delete", await screen.findByRole("complementary", { name: "Details for Quiet sound systems" }));
  const question = await findDialog();
  // Deleting the item doesn't cancel the session tied to it, so the question has to say where that
  // is done.
  await within(question).findByText(/cancel it under Sessions/);
  await press("Delete", question);
  await waitFor(() => expect(screen.queryByText("Quiet sound systems")).toBeNull());
  // The deleted item's panel was open, and the schedule itself must still stand once it is gone.
  await screen.findByRole("heading", { name: "Schedule" });
});
