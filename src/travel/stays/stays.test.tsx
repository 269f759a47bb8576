/*
 * Checks the span of a group of stays, then places, moves and removes people in the accommodation
 * section. A stay is stored with the artist or crew member, so the tests read those rows of the
 * world for the outcome. amend plays a colleague's change while a dialog is open, and failNext
 * makes chosen requests fail.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { artists } from "../../../local-api/artists/artists.ts";
import { crew } from "../../../local-api/people/crew.ts";
import { USERS } from "../../../local-api/seed.ts";
import { amend } from "../../../local-api/workspace/collection.ts";
import { accommodations } from "../../../local-api/travel/accommodations.ts";
import { World } from "../../../local-api/world.ts";
import { periodOf } from "./stays";

const SECTION = "/event/101/management/accommodation";

const stay = (checkInDate: string | null, checkOutDate: string | null) => ({ checkInDate, checkOutDate });

// The first case runs from 10 to 13 June, across two stays and a missing check-out. The second
// spans the night on which European clocks go forward, and still counts two calendar days. Without
// dates periodOf gives null, so nights is undefined.
test.each([
  [[stay("2027-06-11", "2027-06-13"), stay("2027-06-10", null)], 3],
  [[stay("2027-03-27", "2027-03-29")], 2],
  [[stay("2027-06-10", "2027-06-10")], 0],
  [[stay(null, null)], undefined],
])("the stays %j last %j nights", (stays, nights) => expect(periodOf(stays)?.nights).toBe(nights));

test("a place is added, and an artist placed there who no longer arranges their own stay", async () => {
  const world = new World();
  // The artist starts out arranging their own stay, so the false expected below has to come from
  // the placement.
  artists(world).change("2", { self_arranged_accommodation: true });
  const { user } = await openScreen(SECTION, { world });
  await press("Add a place");
  await fill({ Name: "Dockside Inn" }, await findDialog());
  await press("Save", await findDialog());
  const row = await screen.findByRole("row", { name: /Dockside Inn/ });
  await screen.findByText("Accommodation added");
  await press(/actions/i, row);
  await user.click(await screen.findByRole("menuitem", { name: "Place somebody here" }));
  await choose("Who", "Juniper Vale", await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Artist stay assigned");
  // The id is given out on saving, so the place is looked up by name.
  const [inn] = accommodations(world).all(({ name }) => name === "Dockside Inn");
  const placed = { accommodation_id: Number(inn!.id), self_arranged_accommodation: false, check_in_date: null };
  expect(artists(world).find("2")).toMatchObject(placed);
  await within(row).findByText("Juniper Vale");
});

test("somebody who moves to another place keeps their dates", async () => {
  const { user, world } = await openScreen(SECTION);
  // Read before the move, so that the comparison at the end is with the old date.
  const { check_in_date } = crew(world).find("3")!;
  await press(/actions/i, await screen.findByRole("row", { name: /Tobacco Wharf Flats/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Place somebody here" }));
  await choose("Who", "Kit Adeyemi", await findDialog());
  await screen.findByText("Currently staying at Mooring House Hotel.");
  await press("Save", await findDialog());
  await screen.findByText("Crew stay assigned");
  expect(crew(world).find("3")).toMatchObject({ accommodation_id: 2, check_in_date });
});

test("a stay that a colleague has changed meanwhile isn't overwritten", async () => {
  const { user, world } = await openScreen(SECTION);
  await user.click(await screen.findByText("Mooring House Hotel"));
  await press(/Kit Adeyemi/);
  await user.click(await screen.findByRole("menuitem", { name: "Edit stay" }));
  await choose("Where", "Tobacco Wharf Flats", await findDialog());
  // The dialog was opened on the older version, so this change makes the save run into a conflict.
  amend(world, "crew", crew(world).find("3")!, { check_out_date: "2099-01-09" });
  await press("Save", await findDialog());
  await press("Keep my changes", await findDialog());
  await screen.findByText("Crew stay assigned");
  // Keeping one's changes carries over the new place; the check-out date, which wasn't touched in
  // the dialog, stays the colleague's.
  expect(crew(world).find("3")).toMatchObject({ accommodation_id: 2, check_out_date: "2099-01-09" });
});

test("nights that a colleague enters while one places the same artist aren't overwritten unasked", async () => {
  const { user, world } = await openScreen(SECTION);
  await press(/actions/i, await screen.findByRole("row", { name: /Tobacco Wharf Flats/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Place somebody here" }));
  const dialog = await findDialog();
  await choose("Who", "Juniper Vale", dialog);
  await fill({ "Check-in": "2099-01-05", "Check-out": "2099-01-07" }, dialog);
  // Place and check-in match what was entered; the check-out differs, the 12th against the 7th.
  const theirs = { accommodation_id: 2, check_in_date: "2099-01-05", check_out_date: "2099-01-12" };
  amend(world, "talent_booking", artists(world).find("2")!, theirs);
  // The colleague's change has reached the screen by now. Saving must still ask, as the nights
  // were typed before it arrived.
  await screen.findByText("Currently staying at Tobacco Wharf Flats.");
  await press("Save", dialog);
  // Their version replaces the typed nights, and the second save goes through with it.
  await press("Load their version", dialog);
  await press("Save", dialog);
  await screen.findByText("Artist stay assigned");
  expect(artists(world).find("2")).toMatchObject(theirs);
});

test("while the list of people doesn't load, no place is said to be empty", async () => {
  // Several failures are set so that repeated requests fail too, and they are in place before the
  // screen first loads.
  await openScreen(SECTION, { before: ({ failNext }) => failNext("GET /api/event/101/crew", { times: 9 }) });
  await screen.findByRole("button", { name: "Try again" });
  expect(screen.queryByText("Nobody is staying here yet")).toBeNull();
});

test("a refused stay says so, and nobody seems to have moved", async () => {
  const { user, world, failNext } = await openScreen(SECTION);
  await user.click(await screen.findByText("Mooring House Hotel"));
  await press(/Kit Adeyemi/);
  // The refusal is set once the lists have loaded, so it meets the removal; the second try further
  // down gets through.
  failNext("PATCH /api/event/101/crew", { status: 403 });
  await user.click(await screen.findByRole("menuitem", { name: "Remove from this place" }));
  await screen.findByText(/You don't have permission/);
  expect(screen.queryByText("Crew stay removed")).toBeNull();
  await press(/Kit Adeyemi/);
  await user.click(await screen.findByRole("menuitem", { name: "Remove from this place" }));
  await screen.findByText("Crew stay removed");
  // Removal clears the dates along with the place, so no nights are left over for a later one.
  await waitFor(() => expect(crew(world).find("3")).toMatchObject({ accommodation_id: null, check_in_date: null }));
});

test("the crew sees who stays where, and changes nothing", async () => {
  const { user } = await openScreen(SECTION, { as: USERS.crew });
  await user.click(await screen.findByText("Mooring House Hotel"));
  await within(await screen.findByRole("table")).findByText("Kit Adeyemi");
  // The table is filled by now, so a missing button means that it isn't offered, not that it is
  // still loading.
  expect(screen.queryByRole("button", { name: /actions|add a place|send regularly/i })).toBeNull();
});
