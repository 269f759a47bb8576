/*
 * Runs the events panel as a user would, against a `World` prepared by each test or by the screen,
 * and checks both the screen and the stored records. The tests wait for a visible outcome, such as
 * a message or a new row, before they read the records, because the write runs asynchronously and
 * reading earlier could see the old state. `worldWith` sets up the chosen events and `orderIn`
 * reads their order back.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { signIn } from "../../../local-api/test-client.ts";
import { eventsOf } from "../../../local-api/websites/events/site-events.ts";
import { brandListings } from "../../../local-api/websites/listing-requests.ts";
import { chosen, chosenEvents, ofSite, sites } from "../../../local-api/websites/records.ts";
import { World } from "../../../local-api/world.ts";

/**
 * The same website "2" that `worldWith` fills and `orderIn` reads.
 */
const PANEL = "/brand/10/websites/2?panel=events";

/**
 * The index in the array becomes the place, so the ids are given in the order wanted on the
 * website. The record of event "101" gets the id "2101". An empty array only switches the source.
 */
function worldWith(events: string[]) {
  const world = new World();
  // The panel shows the chosen events and their menus only with this source.
  sites(world).change("2", { settings: { events_source: "selected" } });
  for (const [place, id] of events.entries()) chosenEvents(world).add(chosen(`2${id}`, "2", id, place));
  return world;
}
/**
 * Reads the stored order, not the one on the screen, which could be a local one.
 */
const orderIn = (world: World) => ofSite(chosenEvents, world, "2").map((row) => row.shop_product_id);
const panel = () => screen.findByRole("complementary", { name: "Events" });

test("an event goes to the top, and to a typed position, also while only a part of them is loaded", async () => {
  const world = worldWith([]);
  // Makes "Night 1" to "Night 60" at places 0 to 59 out of one existing event, enough for the list
  // to be loaded only in part.
  for (let place = 0; place < 60; place++) {
    const event = world.events.create({ ...world.events.find("101")!, displayName: `Night ${place + 1}` });
    chosenEvents(world).add(chosen(`2${event.id}`, "2", event.id, place));
  }
  // Index 2 is "Night 3", the event that is moved twice below.
  const before = orderIn(world);
  const { user } = await openScreen(PANEL, { world });
  await press("More actions for Night 3");
  await user.click(await screen.findByRole("menuitem", { name: "Move to the top" }));
  await screen.findByText("Event moved to position 1");
  // The others keep their order among themselves: 3, 1, 2, 4 and so on.
  expect(orderIn(world)).toEqual([before[2], ...before.filter((id) => id !== before[2])]);

  await press("More actions for Night 3");
  await user.click(await screen.findByRole("menuitem", { name: "Move to position…" }));
  const dialog = await findDialog();
  const button = within(dialog).getByRole("button", { name: "Move event" });
  // A zero, a sign and a fraction, each refused by the dialog's pattern for a different reason.
  for (const wrong of ["0", "-1", "2.5"]) {
    await fill({ "New position": wrong }, dialog);
    await within(dialog).findByText("Enter a whole number of 1 or more.");
    expect(button).toHaveProperty("disabled", true);
  }
  // Beyond the 60 events but still a valid entry. The dialog's caller sends 998, and the event
  // ends up last, at position 60.
  await fill({ "New position": "999" }, dialog);
  await press("Move event", dialog);
  await screen.findByText("Event moved to position 60");
  expect(orderIn(world).at(-1)).toBe(before[2]);
});

test("a choice that a colleague's change has held back can be saved again", async () => {
  const { world, user } = await openScreen("/brand/10/websites/2?panel=events");
  const site = sites(world).find("2")!;
  // Changes the record after the screen has loaded it. The screen then saves with an outdated
  // version, which makes the first save a conflict.
  Object.assign(site, { lock_version: 5, settings: { ...site.settings, footer_text: "Theirs" } });
  await user.click(await screen.findByRole("radio", { name: /^Choose events/ }));
  await screen.findByText(/^Your choice isn’t saved yet/);
  await press("Save my choice");
  await screen.findByText("No events chosen yet");
  // The repeated save has to store the choice without undoing the colleague's footer text.
  expect(site.settings).toMatchObject({ events_source: "selected", footer_text: "Theirs" });
});

test("an own ticket link adds its event, and one sold elsewhere gets a list", async () => {
  const world = worldWith([]);
  await openScreen(PANEL, { world });
  const add = async (link: string) => {
    await fill({ "Paste a ticket link": link }, await panel());
    await press("Add", await panel());
  };
  // Not a link at all, so the form shows a message and nothing is added.
  await add("nowhere");
  await screen.findByText("Enter the link to an event's tickets");
  // The address of a known event adds that event directly, with no question and no drawer.
  await add(`https://kestrune.example/event/${world.events.find("102")!.slug}`);
  await within(await panel()).findByText("The Velvet Foxes");
  // Sold elsewhere and no list exists yet, so the user is first asked to make one.
  await add("https://tickets.example/42");
  await press("Make the list", await findDialog());
  await waitFor(() => expect(screen.getByDisplayValue("https://tickets.example/42")).toBeTruthy());
  await press("Close panel");
  // The list exists by now. The drawer opens without a question, and it has to show the new
  // address instead of the first one.
  await add("https://tickets.example/43");
  await waitFor(() => expect(screen.getByDisplayValue("https://tickets.example/43")).toBeTruthy());
});

test("another brand's events are listed once it agrees, and leave the website when that ends", async () => {
  const world = worldWith(["101"]);
  await openScreen(PANEL, { world });
  await press("Ask another brand");
  const dialog = await findDialog();
  // The link to event "105" tells which brand is to be asked.
  const link = `https://kestrune.example/event/${world.events.find("105")!.slug}`;
  await fill({ "Link to one of the brand’s event pages": link, "Note to the brand (optional)": "Hello" }, dialog);
  await press("Send request", dialog);
  const row = (await screen.findByRole("heading", { name: "Northlight Festivals" })).closest("li")!;
  within(row).getByText("Waiting for an answer");

  // Finds the request that was just sent, so that the other brand can approve it through the API.
  const listing = brandListings(world).all(({ status, siteId }) => status === "pending" && siteId === "2")[0]!;
  await signIn(undefined, world).post(`brands/11/listing-requests/${listing.id}/approve`);
  // Opened anew on the same world to load the listing with its approved status.
  await openScreen(PANEL, { world });
  await press("Choose events");
  await press("Add: Northlight Festival 12", await findDialog());
  await screen.findByRole("button", { name: "Added: Northlight Festival 12" });
  await press("Done");
  await within(await panel()).findByText("Northlight Festival 12");
  // The added event goes behind the one that was there already.
  expect(orderIn(world)).toEqual(["101", "105"]);
  // Both are among the first, which the home page features.
  expect(eventsOf(world, sites(world).find("2")!).filter((event) => event.is_featured)).toHaveLength(2);
  await press("Stop listing");
  // The button in the row and the one that confirms have the same name, so this press is limited
  // to the dialog.
  await press("Stop listing", await findDialog());
  await screen.findByText("Their events are off your website");
  await waitFor(() => expect(screen.queryByText("Northlight Festival 12")).toBeNull());
  // Ending the agreement takes away the other brand's event and leaves the website's own in place.
  expect(orderIn(world)).toEqual(["101"]);
});
