/*
 * Drives an event's travel section, a driver's day page and the travel commission pages the way
 * their users do, against a World that holds the server's data. A test either prepares its World
 * before openScreen shows it, or takes the one that openScreen returns. It then presses, fills and
 * chooses by visible names, and checks the text on the screen and often the stored reservation
 * too. Changing the World while a screen is open plays somebody else's change, and failNext or
 * answerWith decides how a request is answered.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { getFormat } from "@/kernel/format/useFormat";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { DAY } from "../../local-api/clock.ts";
import { messagesOf } from "../../local-api/outside/messages.ts";
import { links } from "../../local-api/portals/links.ts";
import { USERS } from "../../local-api/seed.ts";
import { signIn } from "../../local-api/test-client.ts";
import { toIso } from "../../local-api/times.ts";
import { travelReservations } from "../../local-api/travel/reservations.ts";
import { World } from "../../local-api/world.ts";

const SECTION = "/event/101/management/travel";
/**
 * The id of Mira Solberg's reservation in a new World, by which the tests find and change that
 * record.
 */
const MIRA = "1";

/** Nobody is fetched today, so that the panel opens on the day before the show. */
function worldBeforePickups(): World {
  const world = new World();
  // The removal has to come before a screen is opened with this world, since the panel picks its
  // day from the pickups that it finds.
  travelReservations(world).remove("3");
  return world;
}

test("a refused journey stays in its form, and nothing says that it was added", async () => {
  const { world, failNext } = await openScreen(SECTION);
  await press("Add Travel");
  const form = await findDialog();
  await fill({ "Traveller name": "Ola Berg" }, form);
  await press("Add segment", form);
  // Typed in lower case with spaces around it; the stored segment must say BA117.
  await fill({ "Flight number": " ba117 " }, form);
  await press("Pickup handoff", form);
  await fill({ "Driver name": "Yusuf Karim" }, form);
  // The pickup's due time and the departure are still empty, so the form answers with Required.
  // The refusal is armed after this, so that it meets the second save.
  await press("Save Travel", form);
  await within(form).findByText("Required");
  await fill({ "Pickup due": "8 Jan 2027 11:20", "Scheduled departure": "7 Jan 2027 22:30" }, form);
  // An arrival without a date takes it from the departure: 10:40 is earlier in the day than 22:30,
  // so the flight lands on 8 January and not on the 7th.
  await fill({ "Scheduled arrival": "10:40" }, form);
  failNext(/POST .*travel-reservations/, { status: 422 });
  await press("Save Travel", form);
  await within(form).findByRole("alert");
  expect(screen.queryByText("Travel added")).toBeNull();
  // The form is sent again without any retyping, which shows that the refusal lost nothing.
  await press("Save Travel", form);
  await screen.findByText("Travel added");
  const [added] = travelReservations(world).all(({ traveler_name }) => traveler_name === "Ola Berg");
  const landsNextMorning = { scheduled_arrival_at: expect.stringMatching(/^2027-01-08.10:40/) };
  expect(added!.segments[0]).toMatchObject({ flight_number: "BA117", ...landsNextMorning });
  // The test never chooses a status; a new pickup with a driver is expected to be assigned.
  expect(added).toMatchObject({ pickup_status: "assigned" });
});

test("whoever names another driver for a pickup reads whose link and number are still there, or gets the number that is known", async () => {
  const { world, post } = signIn();
  const link = { kind: "driver_day", driver_name: "Donna Marsh", include_contacts: false, expires_in_days: 7 };
  // The link has to exist before the form is opened, as the warning further down is about the link
  // of the driver who is being replaced.
  await post("event/101/share-links", link);
  const { user } = await openScreen(SECTION, { world });
  await user.click((await screen.findAllByRole("button", { name: /^More actions.*Mira Solberg/ }))[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  const form = await findDialog();
  // No number is known for this name, so the form keeps the earlier driver's number and says whose
  // it is.
  await fill({ "Driver name": "Donna Marsh-Lee" }, form);
  await within(form).findByText(/^Donna Marsh's link won't show this pickup any more/);
  within(form).getByText("This is still Donna Marsh's number.");
  // The phone field is left untouched: the stored number must come from what is known about this
  // driver.
  await fill({ "Driver name": "Yusuf Karim" }, form);
  await press("Save Travel", form);
  await waitFor(() =>
    expect(travelReservations(world).find(MIRA)).toMatchObject({ pickup_driver_phone: "+44 7700 900116" }),
  );
});

test("documents that nobody has been given yet are removed only after a question, others at once", async () => {
  const { world, post, get } = signIn();
  const form = new FormData();
  form.append("files", new File(["x"], "Boarding pass AB123.pdf"));
  await post("event/101/booking-imports", form);
  world.clock.advance(10_000);
  await openScreen(SECTION, { world });
  await press("Remove from this list");
  await screen.findByText("Not added to any traveller yet: Boarding pass AB123.pdf.");
  // Cancelling must keep the document, or the next step would have nothing to assign.
  await press("Cancel", await findDialog());
  await choose("Choose who Boarding pass AB123.pdf belongs to", "Mira Solberg");
  await screen.findByText("Added to Mira Solberg.");
  // The document now belongs to a traveller, so no question is answered here. If one came up, the
  // list would stay filled and the check below would time out.
  await press("Remove from this list");
  await waitFor(async () => expect((await get("event/101/booking-imports")).data).toEqual([]));
});

test("a late flight moves its pickup, and Orin's other driver takes it once somebody approves", async () => {
  const world = worldBeforePickups();
  // The record is fetched once and read again after the approval, so the checks below rely on the
  // store changing this same object.
  const pickup = travelReservations(world).find(MIRA)!;
  const { user } = await openScreen(SECTION, { world });
  const pickups = await screen.findByRole("list", { name: "Pickups" });
  await press(/More actions.*Mira Solberg/, pickups);
  await user.click(await screen.findByRole("menuitem", { name: "The flight is late" }));
  const dialog = await findDialog();
  await press("45 min", dialog);
  // 15:10 plus 45 minutes is 15:55, which the dialog says before anything is moved.
  await within(dialog).findByText("The pickup moves from 15:10 to 15:55.");
  await press("Move the pickup", dialog);
  await screen.findByText(/^Pickup moved to 15:55/);
  await press("Approve");
  await screen.findByText("Approved. Orin texts the drivers.");
  expect(pickup).toMatchObject({ pickup_driver_name: "Yusuf Karim", pickup_vehicle: "Estate car" });
  // Exactly two messages about this traveller are expected after the approval, in line with the
  // notice that the drivers are texted.
  expect(messagesOf(world).all(({ subject }) => subject.includes("Mira Solberg"))).toHaveLength(2);

  await press(/More actions.*Mira Solberg/, pickups);
  // The journey has been delayed once already, and a second delay is counted from a landing at
  // 15:20.
  await user.click(await screen.findByRole("menuitem", { name: "The flight is late" }));
  await screen.findByRole("dialog", { name: "How much later than 15:20 does NV418 land?" });
});

test("a tap on a driver's page that is behind doesn't bring back a pickup that was called off", async () => {
  const { world } = await openScreen("/driver-day/demo", { as: "visitor" });
  const row = (await screen.findByText("Mira Solberg (2)")).closest("li")!;
  // The world changes behind the open page, so the row still offers Picked up although the pickup
  // is cancelled.
  travelReservations(world).change(MIRA, { pickup_status: "cancelled" });
  await press("Picked up", row);
  // The row takes over the stored status instead of the tapped one, and a message tells the driver
  // why.
  await within(row).findByText("Cancelled");
  await screen.findByText(/^This has changed since/);
  expect(travelReservations(world).find(MIRA)).toMatchObject({ pickup_status: "cancelled" });
});

test("a driver whose page can't be read again is told that it may be old", async () => {
  const { failNext } = await openScreen("/driver-day/demo", { as: "visitor" });
  await screen.findByText("Mira Solberg (2)");
  // Status 0 plays a server that gives no answer at all, and nine failures leave room for repeated
  // attempts.
  failNext("GET /api/links/driver-day", { status: 0, times: 9 });
  // Marking the cached queries as stale makes the open page fetch again. The promise isn't
  // awaited, because the text below shows when the failure has arrived.
  void queryClient.invalidateQueries();
  await screen.findByText("We can't reach the server, so this may be out of date.");
  screen.getByText("Mira Solberg (2)");
});

test("a driver's tap whose answer is lost counts once, and one that never arrived can be repeated", async () => {
  const { world, failNext } = await openScreen("/driver-day/demo", { as: "visitor" });
  const row = (await screen.findByText("Mira Solberg (2)")).closest("li")!;
  // The stored version goes up by one for each tap that is carried out, so it shows whether a tap
  // was counted twice.
  const version = travelReservations(world).find(MIRA)!.version;
  // isCarriedOut lets the server save the tap although the answer is a 503, as when a reply gets
  // lost on its way.
  failNext(/marks/, { status: 503, isCarriedOut: true });
  await press("Picked up", row);
  await within(row).findByRole("button", { name: "Dropped off" });
  await waitFor(() => expect(travelReservations(world).find(MIRA)).toMatchObject({ version: version + 1 }));

  // The next button appears before it can be pressed. A tap while it is disabled would do nothing,
  // and the failures below would go unused.
  await waitFor(() =>
    expect(within(row).getByRole("button", { name: "Dropped off" })).toHaveProperty("disabled", false),
  );
  // Here nothing is carried out, and three failures in a row use up the attempts for this tap, so
  // the driver is asked to tap again.
  failNext(/marks/, { status: 503, times: 3 });
  await press("Dropped off", row);
  await screen.findByText("Your last tap was not saved. Check your connection and tap again.");
  await press("Dropped off", row);
  await waitFor(() => expect(screen.queryByText(/last tap was not saved/)).toBeNull());
  // With a starting version of 4, Picked up makes 5 and Dropped off makes 6; the three failed
  // attempts add nothing.
  expect(travelReservations(world).find(MIRA)).toMatchObject({ pickup_status: "completed", version: version + 2 });
});

test("a commission statement without a name goes by its number, and its file can be had", async () => {
  // Neither a name nor counts are given, so the page has to fall back to the number and must not
  // show 0 / 0.
  const data = { id: 41, currency: "GBP", upload_id: 7 };
  const { user } = await openScreen("/travel-commission-statements", {
    as: USERS.platformStaff,
    before(to) {
      // The patterns end in $, so that the list, the statement and its lines each get their own
      // answer. Without it, the pattern for the statement would match the address of its lines as
      // well.
      to.answerWith(/commission-statements$/, { data: [data] });
      to.answerWith(/41$/, { data });
      to.answerWith(/41\/lines$/, { data: [{ id: 6, currency: "GBP" }] });
    },
  });
  const link = await screen.findByRole("link", { name: "Statement 41" });
  expect(screen.queryByText("0 / 0")).toBeNull();
  await user.click(link);
  await screen.findByRole("heading", { name: "Statement 41" });
  await screen.findByRole("button", { name: "Download the statement" });
  await screen.findByRole("link", { name: "6" });
});

test("staff match a line of a commission statement with its booking", async () => {
  await openScreen("/travel-commission-statements/2/6", { as: USERS.platformStaff });
  // The first press opens a proposed booking for checking, the second confirms it.
  await press(/^Check the match: Hotel/);
  await press("Match");
  await screen.findByText("Line matched");
  await screen.findByText(/^Matched: Hotel 0123456789abcdef/);
  await screen.findByText(/By Priya Nair/);
});

test("a report that is being made can be cancelled, and another one made", async () => {
  await openScreen("/travel-earnings", { as: USERS.platformStaff });
  await press("Make the report");
  // Cancelling needs a report that is still being made, so it follows the start directly.
  await press("Cancel the report");
  await press("Make another report");
  await screen.findByRole("button", { name: "Make the report" });
});

test("a plan that doesn't fit says why, and can be saved all the same", async () => {
  const world = worldBeforePickups();
  const needsRamp = "Uses a wheelchair, needs the ramp";
  // The note is put on each stored journey before the screen reads them, so the dialog must show
  // it whichever pickup is opened.
  for (const journey of travelReservations(world).all()) journey.pickup_notes = needsRamp;
  const { user } = await openScreen(SECTION, { world });
  const pickups = await screen.findByRole("list", { name: "Pickups" });
  await press(/More actions.*Paula Wren/, pickups);
  await user.click(await screen.findByRole("menuitem", { name: "Plan the pickup" }));
  const dialog = await findDialog();
  within(dialog).getByText(needsRamp);
  await choose("Vehicle", /Estate car/, dialog);
  // Nine bags are more than the estate car takes. The first save is held back with the reason, and
  // Save anyway goes through with the same plan.
  await fill({ Bags: "9" }, dialog);
  await press("Save", dialog);
  await within(dialog).findByText("Estate car has no room for all the bags of Paula Wren.");
  await press("Save anyway", dialog);
  await screen.findByText("Pickup for Paula Wren planned");
});

test("a plan that a colleague was faster with can be kept on top of theirs", async () => {
  const world = worldBeforePickups();
  const { user } = await openScreen(SECTION, { world });
  const pickups = await screen.findByRole("list", { name: "Pickups" });
  await press(/More actions.*Mira Solberg/, pickups);
  await user.click(await screen.findByRole("menuitem", { name: "Plan the pickup" }));
  const dialog = await findDialog();
  await fill({ Bags: "3" }, dialog);
  // The dialog was opened with this version. The change below raises it by one, as a colleague's
  // save would, so the dialog's copy is out of date when it is saved.
  const { version } = travelReservations(world).find(MIRA)!;
  travelReservations(world).change(MIRA, { version: version + 1, pickup_drive_minutes: 55 });
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  await screen.findByText("Pickup for Mira Solberg planned");
  // Both changes survive: the 3 bags come from the dialog, the 55 minutes from the colleague, in a
  // field that wasn't touched here.
  expect(travelReservations(world).find(MIRA)).toMatchObject({ pickup_bags: 3, pickup_drive_minutes: 55 });
});

test("a driver's link that is shared a week before the last day works through that day's trips", async () => {
  const world = new World();
  // Seven days on, cut to the date: from 2027-01-07 this gives 2027-01-14.
  const lastDay = toIso(+world.now() + 7 * DAY).slice(0, 10);
  world.events.find("101")!.endDate = `${lastDay} 23:00:00`;
  // With the trips due today, a link that ended with them would stop a week too early; it has to
  // reach the event's last day.
  for (const journey of travelReservations(world).all())
    journey.pickup_due_at = `${toIso(world.now()).slice(0, 10)} 20:00:00`;
  await openScreen(SECTION, { world });
  await press("Share a driver's day");
  await press("Make link", await findDialog());
  await screen.findByText(/\/driver-day\//);
  // Links with demo, ended or stopped in their ids are there from the start; leaving them out
  // gives the one that was just made.
  const [link] = links(world).all(({ kind, id }) => kind === "driver-day" && !/demo|ended|stopped/.test(id));
  // ISO times sort as text in order of time, so strings can be compared. With seconds after it,
  // 23:59 already counts as later than 23:59 alone.
  expect(toIso(link!.endsAt!) > `${lastDay}T23:59`).toBe(true);
});

test("somebody of the crew becomes a driver, and a half-typed vehicle isn't lost unasked", async () => {
  await openScreen(SECTION);
  await press("Drivers and vehicles");
  const dialog = await findDialog();
  await choose("Name", "Kit Adeyemi", dialog);
  await press("Add driver", dialog);
  await screen.findByText("Kit Adeyemi added to your drivers");
  await within(dialog).findByRole("button", { name: "Edit: Kit Adeyemi" });
  // The same label is used twice: here it opens the fields for a vehicle, and after Stay it saves
  // them.
  await press("Add vehicle", dialog);
  await fill({ "Name of the vehicle": "Van" }, dialog);
  // Done asks before it closes over a vehicle that isn't saved. Stay must leave Van in its field,
  // since it isn't typed again.
  await press("Done", dialog);
  await press("Stay");
  await press("Add vehicle", dialog);
  await screen.findByText("Van added to your vehicles");
  await press("Edit: Van", dialog);
  await fill({ "Number plate": "BS 12 VAN" }, dialog);
  await press("Save", dialog);
  await within(dialog).findByText(/BS 12 VAN/);
});

test("a shuttle leaves with its people, and a wrong tap is taken back", async () => {
  await openScreen("/driver-day/demo", { as: "visitor" });
  // The route can appear more than once, so the first one is taken and the later steps keep to its
  // row.
  const run = (await screen.findAllByText("Mooring House Hotel to Lantern Hall"))[0]!.closest("li")!;
  await fill({ "Passengers on board": "6" }, run);
  await press("Left", run);
  await within(run).findByText(/On board: 6/);
  await press("Undo", run);
  await within(run).findByRole("button", { name: "Left" });
});

test("a driver sees the pickup that is called off, and counts the others", async () => {
  const world = new World();
  travelReservations(world).change(MIRA, { pickup_status: "cancelled" });
  await openScreen("/driver-day/demo", { world, as: "visitor" });
  await screen.findByText("Mira Solberg (2)");
  // The cancelled pickup stays in the list but isn't counted, which leaves one.
  screen.getByText(/^Pickups on this day: 1\./);
});

// The first answer has its list under trips, and it must be shown. The second has no list at all,
// which has to read as a failed load and not as an empty day.
test.each([
  [{ trips: [{ id: 7, traveller_name: "Mira Solberg", status: "assigned" }], shuttles: [] }, "Mira Solberg"],
  [{}, /^We couldn't load your day/],
])("a driver with trips under another name doesn't read that there are none (%#)", async (lists, shown) => {
  const data = { day: "2027-01-07", days: ["2027-01-07"], ...lists };
  await openScreen("/driver-day/demo", { as: "visitor", before: (to) => to.answerWith("driver-day", { data }) });
  await screen.findByText(shown);
  // Checked after the page has settled, as the text would be missing anyway while it is loading.
  expect(screen.queryByText("Nothing on this day")).toBeNull();
});

test("whoever is in the car at midnight stays on the driver's page until they are dropped off", async () => {
  const world = new World();
  const yesterday = toIso(new Date(+world.now() - DAY)).slice(0, 10);
  // Due yesterday but still en route, so the trip must not vanish when the date changes.
  travelReservations(world).change(MIRA, { pickup_status: "en_route", pickup_due_at: `${yesterday} 23:40:00` });
  await openScreen("/driver-day/demo", { world, as: "visitor" });
  const row = (await screen.findByText("Mira Solberg (2)")).closest("li")!;
  // The trip under way belongs to yesterday, so it is neither counted nor taken as the first
  // pickup.
  screen.getByText("Pickups on this day: 1. The first is at 16:10.");
  await press("Dropped off", row);
  await waitFor(() => expect(screen.queryByText("Mira Solberg (2)")).toBeNull());
  expect(travelReservations(world).find(MIRA)).toMatchObject({ pickup_status: "completed" });
});

test("a driver reads in the evening whom they fetch after midnight", async () => {
  const world = new World();
  const tomorrow = toIso(new Date(+world.now() + DAY)).slice(0, 10);
  // A quarter past midnight falls on the next date, yet the driver has to know of it this evening.
  travelReservations(world).change(MIRA, { pickup_due_at: `${tomorrow} 00:15:00` });
  await openScreen("/driver-day/demo", { world, as: "visitor" });
  const row = (await screen.findByText("Mira Solberg (2)")).closest("li")!;
  within(row).getByText("00:15");
  // The trip after midnight is listed but not counted, so the number is 1.
  screen.getByText(/^Pickups on this day: 1\./);
  await press("Picked up", row);
  await within(row).findByRole("button", { name: "Dropped off" });
});

test("after midnight a driver and the team still see who waits since the evening, under their own day", async () => {
  // setHours(24, 10) rolls over to ten past midnight of the next day. Just Date is faked, so the
  // timers that waitFor and the find queries rely on keep running. It comes before the World is
  // made, so that the World starts at that hour.
  vi.useFakeTimers({ toFake: ["Date"], now: new Date().setHours(24, 10, 0, 0) });
  // Real time comes back even if the test fails, so that the faked date doesn't reach later tests.
  onTestFinished(() => void vi.useRealTimers());
  const world = new World();
  const [evening, today] = [new Date(+world.now() - DAY), world.now()].map((day) => toIso(day).slice(0, 10));
  const late = travelReservations(world).change(MIRA, { pickup_due_at: `${evening} 23:55:00` });
  travelReservations(world).add({ ...late, id: "91", traveler_name: "Early Bird", pickup_due_at: `${today} 09:00:00` });
  // The spread keeps 23:55 of the evening, but this trip is completed and so must not be shown.
  travelReservations(world).add({ ...late, id: "92", traveler_name: "Home Already", pickup_status: "completed" });
  await openScreen("/driver-day/demo", { world, as: "visitor" });
  // Each heading is followed by its own content, and the order is part of the check: the evening
  // comes first, then today.
  const [before, after] = (await screen.findAllByRole("heading", { level: 2 })).map(
    ({ nextElementSibling }) => nextElementSibling as HTMLElement,
  );
  within(before!).getByText("Mira Solberg (2)");
  within(after!).getByText(/Early Bird/);
  expect(screen.queryByText(/Home Already/)).toBeNull();
  await openScreen(SECTION, { world });
  within(await screen.findByRole("list", { name: "Pickups" })).getByText("Mira Solberg (2)");
});

test("a driver who has looked at another day still sees the evening's people, and the new day the next morning", async () => {
  vi.useFakeTimers({ toFake: ["Date"], now: new Date().setHours(24, 10, 0, 0) });
  onTestFinished(() => void vi.useRealTimers());
  const world = new World();
  // Gives the date that many days from now: 0 is today, -1 the day before.
  const dayIn = (days: number) => toIso(new Date(+world.now() + days * DAY)).slice(0, 10);
  for (const { id } of travelReservations(world).all()) if (id !== MIRA) travelReservations(world).remove(id);
  const late = travelReservations(world).change(MIRA, { pickup_due_at: `${dayIn(-1)} 23:55:00` });
  const trip = (id: string, traveler_name: string, day: string) =>
    travelReservations(world).add({ ...late, id, traveler_name, pickup_due_at: `${day} 09:00:00` });
  trip("91", "Today's Guest", dayIn(0));
  trip("92", "Tomorrow's Guest", dayIn(1));
  await openScreen("/driver-day/demo", { world, as: "visitor" });
  const { shortDay } = getFormat("en-GB");
  const [today, tomorrow] = [shortDay(dayIn(0)), shortDay(dayIn(1))];
  await screen.findByText("Mira Solberg (2)");
  await choose("Day", tomorrow);
  await screen.findByText(/Tomorrow's Guest/);
  // Tomorrow's page leaves out the person who has waited since the evening; choosing today again
  // must bring them back.
  expect(screen.queryByText("Mira Solberg (2)")).toBeNull();
  await choose("Day", today);
  await screen.findByText("Mira Solberg (2)");
  screen.getByText(/Today's Guest/);
  // A day passes while today is still the chosen day. When the page becomes visible again it has
  // to look at the date anew, and a choice made yesterday must not hold it back.
  vi.setSystemTime(Date.now() + DAY);
  document.dispatchEvent(new Event("visibilitychange"));
  await screen.findByText(/Tomorrow's Guest/);
});

test("a pickup that is being planned when the next morning comes stays open", async () => {
  // No time is given, so Date starts at the present and stands still until it is moved below.
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const { user } = await openScreen(SECTION);
  await press(/More actions.*Stefan Gruber/, await screen.findByRole("list", { name: "Pickups" }));
  await user.click(await screen.findByRole("menuitem", { name: "Plan the pickup" }));
  await fill({ Bags: "3" }, await findDialog());
  vi.setSystemTime(Date.now() + DAY);
  // act lets React finish its updates first; otherwise the next check could see a dialog that
  // hasn't reacted to the new day yet.
  act(() => void document.dispatchEvent(new Event("visibilitychange")));
  expect(within(await findDialog()).getByLabelText("Bags")).toHaveProperty("value", "3");
  await press("Cancel", await findDialog());
  // Cancelling with changed bags brings up a second dialog, which asks before they are dropped.
  await press("Leave", await findDialog());
  // With the dialog gone the panel moves on to the new day, where this pickup is listed.
  await within(await screen.findByRole("list", { name: "Pickups" })).findByText("Mira Solberg (2)");
});

test("whoever plans an evening's pickups reads who is fetched after midnight", async () => {
  const world = new World();
  const tomorrow = toIso(new Date(+world.now() + DAY)).slice(0, 10);
  travelReservations(world).change(MIRA, { pickup_due_at: `${tomorrow} 00:15:00` });
  await openScreen(SECTION, { world });
  await press(/: 00:15 Mira Solberg$/);
  within(await screen.findByRole("list", { name: "Pickups" })).getByText("Mira Solberg (2)");
});

test("a warning in the platform's own words names whom it is about, and leads to the pickup where that is there", async () => {
  // The key pickup-601 points to the pickup with id 601 in the same answer, while pickup-602
  // points to none. The code driver_double_booked is shown as Driver double booked, followed by
  // the name.
  const data = {
    day: "2027-01-07",
    pickups: [{ id: 601, traveller_name: "Mira Solberg", status: "assigned" }],
    shuttles: [],
    warnings: [
      { code: "driver_double_booked", trip_keys: ["pickup-601"] },
      { code: "too_few_seats", trip_keys: ["pickup-602"] },
    ],
    planner: { drivers: [{ id: 7, name: "Iris Vale", on_team: null }] },
  };
  await openScreen(SECTION, { before: (to) => to.answerWith("GET /api/event/101/ground-transport", { data }) });
  const row = (await screen.findByText("Driver double booked: Mira Solberg")).closest("li")!;
  // The text has to match in full, so no name is added here, and without a pickup to lead to there
  // is no button either.
  const other = screen.getByText("Too few seats").closest("li")!;
  expect(within(other).queryByRole("button")).toBeNull();
  await press("Change", row);
  await choose("Driver", "Iris Vale", await findDialog());
});
