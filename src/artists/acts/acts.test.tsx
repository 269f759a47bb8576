/*
 * Drives the artists screens as a user would, against the local API. openScreen shows a path,
 * press, fill and choose act on it, and the checks read the screen, the requests that were sent or
 * the rows in the world. A test that needs other data from the start builds its own World and
 * passes it in. Saving goes on after the press that starts it, so a test waits for its trace on
 * the screen or in the row before it relies on it.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, chooseFile, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { artists } from "../../../local-api/artists/artists.ts";
import { payablesAt } from "../../../local-api/artists/payables.ts";
import { programmingItemFields, programmingItems } from "../../../local-api/artists/programme.ts";
import { sum } from "../../../local-api/rows.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { amend, enter } from "../../../local-api/workspace/collection.ts";
import { World } from "../../../local-api/world.ts";

const ARTISTS = "/event/101/management/artists";
const POST = "POST /api/event/101/talent-bookings";
const PATCH = "PATCH /api/event/101/talent-bookings";

test("several artists are typed in together: an unnamed one is pointed at, and a refused one stays to be mended", async () => {
  const { user, sent, failNext } = await openScreen(ARTISTS);
  await press("Add several");
  const dialog = await findDialog();
  // Looks the inputs up afresh at each call, because rows leave the dialog; the index is the row.
  const cells = (label: string) => within(dialog).getAllByLabelText(label);
  await user.type(cells("Name")[0]!, "Nightjar");
  // The second row gets a fee but no name, so it isn't empty and can't be passed over. The first
  // press must ask for its name.
  await user.type(cells("Fee amount")[1]!, "¥50,000");
  await user.clear(cells("Fee currency")[1]!);
  await user.type(cells("Fee currency")[1]!, "jpy");
  await press("Add bookings", dialog);
  await within(dialog).findByText("Enter a name.");
  await user.type(cells("Name")[1]!, "Kumo");
  // One request is refused, and it is that of the first row. Nightjar therefore stays in the
  // dialog while Kumo is booked and its row goes.
  failNext(POST, { status: 422 });
  await press("Add bookings", dialog);
  await waitFor(() => expect(cells("Name")).toHaveLength(1));
  expect(cells("Name")[0]).toHaveProperty("value", "Nightjar");
  // The yen has no minor unit, so ¥50,000 is sent as 50_000 and not a hundred times that. The
  // currency typed as "jpy" goes out in capitals.
  expect(sent(POST)).toContainEqual(
    expect.objectContaining({ display_name: "Kumo", fee_amount_cents: 50_000, fee_currency: "JPY" }),
  );
  // Nothing is set to fail now, so the row that stayed goes through without being typed again.
  await press("Add bookings", dialog);
  await screen.findByRole("row", { name: /Nightjar/ });
  expect(screen.queryByRole("dialog")).toBeNull();
});

test("an act that plays twice is found by both of its stages", async () => {
  await openScreen(ARTISTS);
  await screen.findByRole("row", { name: /^The Saltmarsh Choir/ });
  await choose("Stage", "Boiler Room");
  // The choir was in the list before the stage was chosen, so its absence is the filter's doing
  // and not that of a list still loading.
  await waitFor(() => expect(screen.queryByRole("row", { name: /^The Saltmarsh Choir/ })).toBeNull());
  // The row names Balcony Bar before Boiler Room, so a filter that looked at the first stage alone
  // would lose it.
  screen.getByRole("row", { name: /^DJ Marigold.* Balcony Bar.* 21:00, Boiler Room/ });
});

test("whoever comes from a file to a conference is a speaker, unless the file says otherwise", async () => {
  const world = new World();
  // Done before the screen opens, so that the event is a conference from the first load.
  world.events.change("101", { eventType: { businessEvent: true, conference: true } });
  await openScreen(ARTISTS, { world });
  await press("Import CSV");
  // The kind is empty for Ida and given for Ben: the conference's default must fill the one and
  // leave the other alone.
  await chooseFile("speakers.csv", "Name,Participant kind\nIda,\nBen,Artist\n");
  await screen.findByRole("dialog", { name: "Import finished" });
  const kindOf = (name: string) => artists(world).all((row) => row.display_name === name)[0]?.participant_kind;
  expect(["Ida", "Ben"].map(kindOf)).toEqual(["speaker", "artist"]);
});

test("an act is booked with a hotel that is added on the spot, and a quantity can be emptied while it is typed", async () => {
  const { user, world } = await openScreen(ARTISTS);
  await press("Add artist");
  const dialog = await findDialog();
  // The name has spaces around it and is looked up below as exactly "Lowland", so it has to be
  // trimmed on the way. The fee is typed in major units: 1,250 is stored as 125_000 cents.
  await fill({ "Artist name": " Lowland ", "Set time": "20:30", Fee: "1,250" }, dialog);
  await choose("Accommodation", "Add new accommodation", dialog);
  const place = await screen.findByRole("dialog", { name: "Add new accommodation" });
  await fill({ Name: "Quay Lodge" }, place);
  await press("Save accommodation", place);
  // The first save lacks an address, and the inner dialog stays open so that it can be added.
  await within(place).findByText("Enter the address.");
  await fill({ Address: "1 Quay Street" }, place);
  await press("Save accommodation", place);
  await within(dialog).findByText("Quay Lodge");
  await press("Add catering requirement", dialog);
  const quantity = within(dialog).getByLabelText("Quantity");
  // If the box fell back to 1 as soon as it was cleared, typing 5 would make 15. The stored 5
  // shows that it stayed empty.
  await user.clear(quantity);
  await user.type(quantity, "5");
  await user.type(within(dialog).getByLabelText("Item"), "Hot meal");
  await press("Save", dialog);
  await screen.findByRole("row", { name: /Lowland.*Not on the schedule yet/ });
  const [booked] = artists(world).all(({ display_name }) => display_name === "Lowland");
  expect(booked).toMatchObject({
    fee_amount_cents: 125_000,
    accommodation_id: expect.any(Number),
    catering_requirements: [{ quantity: 5, item: "Hot meal" }],
  });
  // The hotel keeps no room for whoever sleeps elsewhere after all.
  (await screen.findByRole("link", { name: "Lowland" })).click();
  await press("Edit booking");
  (await screen.findByRole("switch", { name: "They arrange their own stay" })).click();
  await press("Save", await findDialog());
  await waitFor(() =>
    expect(artists(world).find(booked!.id)).toMatchObject({
      accommodation_id: null,
      self_arranged_accommodation: true,
    }),
  );
});

test("two people change the same booking, and both changes stay", async () => {
  const { world } = await openScreen(`${ARTISTS}/2`);
  await press("Edit booking");
  const dialog = await findDialog();
  await fill({ "Guest list": "12" }, dialog);
  // Changes the stored row behind the open dialog, which still holds the booking as it was opened,
  // so the save meets a conflict. Keeping one's own changes must then keep the colleague's "Duo"
  // as well as the guest count of 12.
  artists(world).change("2", { performance_type: "Duo", version: 2 });
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(artists(world).find("2")).toMatchObject({ performance_type: "Duo", guest_list_count: 12 });

  // Of a fee that a colleague lowers, the new deposit leaves less.
  await press("Edit booking");
  const again = await findDialog();
  await fill({ Deposit: "1,000" }, again);
  // The fee falls to £1,500 while the dialog holds a new deposit of £1,000. The balance has to be
  // worked out from the colleague's fee: 150_000 less 100_000 is 50_000.
  await signIn(USERS.admin, world).patch("event/101/talent-bookings/2", { fee_amount_cents: 150_000 });
  await press("Save", again);
  await press("Keep my changes", again);
  const amounts = { fee_amount_cents: 150_000, deposit_amount_cents: 100_000, balance_amount_cents: 50_000 };
  await waitFor(() => expect(artists(world).find("2")).toMatchObject(amounts));
});

test("a lower fee lowers the balance, so that no more than the fee is owed", async () => {
  const { user, world } = await openScreen(`${ARTISTS}/2`);
  await press("Edit booking");
  const dialog = await findDialog();
  const fee = within(dialog).getByLabelText("Fee");
  // An emptied fee is less than the deposit, which stops the save and leaves the dialog open.
  await user.clear(fee);
  await press("Save", dialog);
  await within(dialog).findByText("The deposit can't be more than the fee.");
  await user.type(fee, "500");
  await press("Save", dialog);
  await within(dialog).findByText("The contract says £1,800.00 and doesn't change automatically.");
  await user.clear(fee);
  await user.type(fee, "1,500.50");
  // The deposit is £900, so a fee of 1,500.50 leaves 600.50. The balance follows while the fee is
  // typed, before anything is saved.
  expect(within(dialog).getByLabelText<HTMLInputElement>("Balance").value).toBe("600.50");
  await press("Save", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  // A function, so that the payables are worked out again after each change. Those with a cost_id
  // are left out, and the sum covers only what isn't tied to a cost.
  const owed = () => payablesAt(world, "101").filter(({ payee, cost_id }) => payee === "Juniper Vale" && !cost_id);
  expect(sum(owed(), ({ total_cents }) => total_cents)).toBe(150_050);
  // Whoever else changes the fee, such as an import, names only that.
  await signIn(USERS.owner, world).patch("event/101/talent-bookings/2", { fee_amount_cents: 100_000 });
  // The request named no balance. Had the old 60_050 stayed beside the deposit of 90_000, the sum
  // would still be 150_050.
  expect(sum(owed(), ({ total_cents }) => total_cents)).toBe(100_000);
});

test("an act of an earlier event is found before 50 of next year, and brings what is still true of it", async () => {
  const world = new World();
  const nextYear = { ...world.events.find("105")!, startDate: "2028-03-04T20:00:00", endDate: "2028-03-04T23:00:00" };
  // The copies give the search more events than it goes through in one round, and all of them
  // start later than the one that is open.
  for (let count = 0; count < 50; count++) world.events.create(nextYear);
  const { sent } = await openScreen("/event/105/management/artists", { world });
  await press("Add artist");
  const dialog = await findDialog();
  await press("Find somebody you've booked before", dialog);
  const search = await screen.findByRole("dialog", { name: "Booked before" });
  await fill({ "Search for talent": "nobody" }, search);
  await press("Search", search);
  const more = await within(search).findByRole("button", { name: /^Search \d+ more events$/ });
  // While events are left to search, the dialog offers those and doesn't claim that nobody was
  // found. It says so after the rest has been searched too.
  expect(within(search).queryByText("Nobody found")).toBeNull();
  more.click();
  await within(search).findByText("Nobody found");
  await fill({ "Search for talent": "marigold" }, search);
  await press("Search", search);
  // Found without a press for more events, although the fifty later ones exist.
  await press("DJ Marigold", search);
  await press("Save", dialog);
  // The kind of performance comes along from the earlier booking, but the fee starts at 0.
  await waitFor(() =>
    expect(sent("POST /api/event/105/talent-bookings")).toMatchObject([
      { display_name: "DJ Marigold", performance_type: "DJ set", fee_amount_cents: 0 },
    ]),
  );
});

test("a part of the work has its items, notes and status, and a deposit that was paid isn't overdue", async () => {
  const { user, sent } = await openScreen(`${ARTISTS}/1/technical`);
  await screen.findByText("1 of 3 items satisfied on-site");
  // Ticking raises the done count from 1 to 2 of 3. The item added next raises only the total, to
  // 2 of 4.
  await user.click(screen.getByRole("checkbox", { name: /Vocal microphone/ }));
  await screen.findByText("2 / 3 items done");
  await press("Add Drum mat");
  await screen.findByText("2 / 4 items done");
  await fill({ "New note": "Load in by the quay door" });
  await press("Add note");
  await screen.findAllByText("Load in by the quay door");
  await choose("Status", "Status: Done");
  // An array in toMatchObject must match in length too, so exactly one request counts under PATCH.
  // Ticking, adding an item and writing a note must not show up there.
  await waitFor(() => expect(sent(PATCH)).toMatchObject([{ module_status: { technical: "done" } }]));
  await user.click(screen.getByRole("tab", { name: "Finance" }));
  await screen.findByText("Finance summary");
  // Waiting for "Paid" first makes sure that the payments are on the screen; on a page still
  // loading, the check for "Overdue" would pass for nothing.
  expect(await screen.findAllByText("Paid")).toHaveLength(2);
  expect(screen.queryByText("Overdue")).toBeNull();
});

test("the crew sees who plays, and neither fees nor a way to change a booking", async () => {
  const { user } = await openScreen(ARTISTS, { as: USERS.crew });
  await user.click(await screen.findByRole("link", { name: "Juniper Vale" }));
  // Once this tab is there the act has loaded, so the three absences checked next are about what
  // the crew may see.
  await screen.findByRole("tab", { name: "Documents" });
  expect(screen.queryByRole("tab", { name: "Finance" })).toBeNull();
  expect(screen.queryByText(/£/)).toBeNull();
  expect(screen.queryByRole("button", { name: "Edit booking" })).toBeNull();
});

test("Orin looks for a hotel for some nights and for a flight, and the booking takes what was chosen last", async () => {
  const { world } = await openScreen(`${ARTISTS}/2`);
  await press("Find a hotel");
  const drawer = await findDialog();
  // These nights are asked for in the search and must reach the booking along with the hotel.
  await fill({ "Check-in": "2099-02-01", "Check-out": "2099-02-05" }, drawer);
  await press("Let Orin look", drawer);
  await within(drawer).findByText(/is looking for hotels/);
  // The run goes by the world's clock, so moving it on by ten seconds brings the results without a
  // real wait.
  world.clock.advance(10_000);
  await press("Use Station Court", drawer);
  await screen.findByText("Chosen, but not booked yet: Station Court");
  expect(artists(world).find("2")).toMatchObject({
    accommodation_id: expect.any(Number),
    check_in_date: "2099-02-01",
    check_out_date: "2099-02-05",
  });

  // Nights that were added since Orin looked stay booked when another of her hotels is taken.
  amend(world, "talent_booking", artists(world).find("2")!, { check_out_date: "2099-02-09" });
  // Waits until the page shows the new check-out. Otherwise the next choice could still be made
  // with 5 February.
  await screen.findByText(/1 . 9 Feb 2099/);
  await press("Find a hotel");
  // The drawer opens on the results of the earlier run, so another hotel can be taken without a
  // new search.
  await press("Use Garden Mews", await findDialog());
  await screen.findByText("Chosen, but not booked yet: Garden Mews");
  expect(artists(world).find("2")).toMatchObject({ check_in_date: "2099-02-01", check_out_date: "2099-02-09" });

  await press("Find flights");
  const flights = await findDialog();
  await fill({ From: "Dublin", Departure: "2099-02-01" }, flights);
  await press("Let Orin look", flights);
  await within(flights).findByText(/is looking for flights/);
  world.clock.advance(10_000);
  await press("Use Kittiwake Air KW 214", flights);
  await screen.findByText(/^Chosen, but not booked yet: .*KW 214/);
  await press("Find flights");
  await press("Use Kittiwake Air KW 380", await findDialog());
  await screen.findByText(/^Chosen, but not booked yet: .*KW 380/);
  // The text must begin with KW 380 and hold no semicolon, so KW 214 was replaced and not merely
  // joined by another flight.
  expect(artists(world).find("2")?.flight_requirements).toMatch(/^Kittiwake Air KW 380[^;]*$/);
});

test("the link back from an act leads to the list as it was left, and on to it for whoever came by a link", async () => {
  const { user } = await openScreen(ARTISTS);
  await user.type(await screen.findByRole("searchbox"), "juniper");
  await waitFor(() => expect(location.search).toContain("juniper"));
  // The address includes the search text, so coming back to it also means that the filter is kept.
  const list = location.href;
  const pages = history.length;
  await user.click(await screen.findByRole("link", { name: /Juniper Vale/ }));
  const tabs = await screen.findByRole("tablist", { name: /Juniper Vale/ });
  // Opens another tab of the act, so that the way back is tested from deeper than the page the
  // list led to.
  await user.click(within(tabs).getAllByRole("tab")[1]!);
  const act = location.pathname;
  // Passing over the link marked as current leaves the one that leads back to the list.
  await user.click(await screen.findByRole("link", { name: "Artists", current: false }));
  await waitFor(() => expect(location.href).toBe(list));
  // The history has grown, so visiting the act added entries and didn't just replace that of the
  // list.
  expect(history.length).toBeGreaterThan(pages);

  // Opens the act directly, without coming from the list. Path and search together must equal the
  // plain address, so no filter is carried over.
  await openScreen(act);
  await user.click(await screen.findByRole("link", { name: "Artists", current: false }));
  await waitFor(() => expect(location.pathname + location.search).toBe(ARTISTS));
});

test("whoever removes a speaker hears which talk is left without anybody, and that the public still reads their name", async () => {
  const world = new World();
  const talk = { ...programmingItemFields, kind: "session", eventId: "101", start_at: "2027-01-29 17:00:00" };
  // Mira is alone in "Measuring quiet" but shares "Loudly" with another booking. Removing Mira
  // leaves only the first talk without anybody, and that is the one the question has to name.
  const [mira, harbour] = [{ talent_booking_id: 4 }, { talent_booking_id: 5 }];
  enter(world, "programming_item", programmingItems, { ...talk, title: "Measuring quiet", participants: [mira] });
  enter(world, "programming_item", programmingItems, { ...talk, title: "Loudly", participants: [mira, harbour] });
  const { user } = await openScreen(ARTISTS, { world });
  await press(/More actions/, await rowOf("Mira Solberg"));
  await user.click(await screen.findByRole("menuitem", { name: "Remove booking" }));
  const question = await findDialog();
  await within(question).findByText(
    /“Measuring quiet” stays in the schedule. Find somebody else for it, or cancel it there.$/,
  );
  await press("Remove booking", question);
  // Comes after the removal is confirmed and tells that publishing is still needed for the change
  // to show.
  await screen.findByText(/Publish to show/);
});
