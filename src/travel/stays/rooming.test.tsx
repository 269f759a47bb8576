/*
 * Checks what an empty room form sends, then follows a hotel's rooming list from the team's
 * section to the page that a visitor sees. The link test hands one world to four screens in turn,
 * so each shows what the earlier ones saved or turned off.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { artists } from "../../../local-api/artists/artists.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { roomDetailsBody } from "./rooming-list";

const SECTION = "/event/101/management/accommodation";

test("a room without words or rooms is sent as nothing", () => {
  const typed = { roomType: "  ", rooms: 0, hotelNotes: " Late arrival " };
  expect(roomDetailsBody(typed)).toEqual({ room_type: null, rooms: null, hotel_notes: "Late arrival" });
});

test("the hotel's link shows the rooms as they are now, until it is turned off", async () => {
  const world = new World();
  const [act] = artists(world).all(({ eventId }) => eventId === "101");
  // The artist is placed at hotel 1 before the screen opens, so that the list has somebody with a
  // wish to show.
  Object.assign(act!, { accommodation_id: 1, accommodation_requirements: "Step-free room" });
  await openScreen(SECTION, { world });
  const [first] = await screen.findAllByRole("button", { name: "Room details" });
  await press("Room details", first!.closest("li")!);
  await screen.findByText("Wishes for the stay: Step-free room");
  await press("Twin", await findDialog());
  await fill({ "Number of rooms": "2" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Room details saved");
  await screen.findByText("Twin · Rooms: 2");

  await press("Share with the hotel");
  await press("Make link", await findDialog());
  const address = await screen.findByText(/\/rooming-list\//);
  // The dialog shows a full address, but openScreen takes a path.
  const path = new URL(address.textContent).pathname;

  await openScreen(path, { as: "visitor", world });
  await screen.findByText("Twin · Rooms: 2");
  // The box for contact details was left alone when the link was made, so the page may hold no
  // phone or mail links.
  expect(document.querySelector("a[href^='tel:'], a[href^='mailto:']")).toBeNull();

  await openScreen(SECTION, { world });
  await press("Turn off");
  await screen.findByText("Link turned off");
  await openScreen(path, { as: "visitor", world });
  await waitFor(() => screen.getByText("This link no longer works. Ask the event team for a new one."));
});

test("whoever is placed at the hotel stands in its list at once", async () => {
  const { user } = await openScreen(SECTION);
  await screen.findByText("People: 4 · Rooms: 4");
  await press(/actions/i, await screen.findByRole("row", { name: /Mooring House Hotel/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Place somebody here" }));
  await choose("Who", "Juniper Vale", await findDialog());
  await press("Save", await findDialog());
  // Rooms rise by three. Where nobody has given a number, roomsOf lets two share and rounds up, so
  // five people would count as Math.ceil(5 / 2) = 3.
  await screen.findByText(/^People: \d+ · Rooms: 7$/);
});

test("producers share the list without phone numbers", async () => {
  await openScreen(SECTION, { as: USERS.producer });
  await press("Share with the hotel");
  // Waiting for this text keeps the check for the missing box from passing before the dialog is
  // drawn.
  await screen.findByText("More options");
  expect(screen.queryByLabelText("Also show phone numbers and emails")).toBeNull();
});
