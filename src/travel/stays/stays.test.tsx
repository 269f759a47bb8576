import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { artists } from "../../../local-api/artists/artists.ts";
import { crew } from "../../../local-api/people/crew.ts";
import { USERS } from "../../../local-api/seed.ts";
import { accommodations } from "../../../local-api/travel/accommodations.ts";
import { periodOf } from "./stays";

const SECTION = "/event/101/management/accommodation";

const stay = (checkInDate: string | null, checkOutDate: string | null) => ({
  id: "crew-1",
  kind: "crew" as const,
  personId: "1",
  name: "Jo",
  accommodationId: "1",
  checkInDate,
  checkOutDate,
});

test.each([
  [[stay("2027-06-11", "2027-06-13"), stay("2027-06-10", null)], 3],
  [[stay("2027-03-27", "2027-03-29")], 2],
  [[stay("2027-06-10", "2027-06-10")], 0],
  [[stay(null, null)], undefined],
])("the stays %j last %j nights", (stays, nights) => expect(periodOf(stays)?.nights).toBe(nights));

test("a place is added, and an artist placed there with their dates", async () => {
  const { user, world } = await openScreen(SECTION);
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
  const [inn] = accommodations(world).all(({ name }) => name === "Dockside Inn");
  expect(artists(world).find("2")).toMatchObject({ accommodation_id: Number(inn!.id), check_in_date: null });
  await within(row).findByText("Juniper Vale");
});

test("a refused stay says so, and nobody seems to have moved", async () => {
  const { user, world, failNext } = await openScreen(SECTION);
  await user.click(await screen.findByText("Mooring House Hotel"));
  await press(/Kit Adeyemi/);
  failNext("PATCH /api/event/101/crew", { status: 403 });
  await user.click(await screen.findByRole("menuitem", { name: "Remove from this place" }));
  await screen.findByText(/You don't have permission/);
  expect(screen.queryByText("Crew stay removed")).toBeNull();
  await press(/Kit Adeyemi/);
  await user.click(await screen.findByRole("menuitem", { name: "Remove from this place" }));
  await screen.findByText("Crew stay removed");
  await waitFor(() => expect(crew(world).find("3")).toMatchObject({ accommodation_id: null, check_in_date: null }));
});

test("the crew sees who stays where, and changes nothing", async () => {
  const { user } = await openScreen(SECTION, { as: USERS.crew });
  await user.click(await screen.findByText("Mooring House Hotel"));
  await screen.findByText("Kit Adeyemi");
  expect(screen.queryByRole("button", { name: /actions|add a place|send regularly/i })).toBeNull();
});
