/*
 * Follows seat maps from the tickets page into the creator, which runs in a frame, and back to the
 * stored map. The creator hands its drawing to the dialog, and the map is stored when the dialog
 * is saved, so a drawing can exist as unsaved work in between. The tests cover both halves: what
 * is stored at the end, and what becomes of the unsaved work on closing, reloading, changing event
 * or starting again.
 */
import type { Page } from "playwright-core";
import { afterEach, expect, test, vi } from "vitest";
import { seatMaps } from "../local-api/tickets/seat-maps.ts";
import { useDashboard } from "./dashboard.ts";
import { answer, choose, openTickets, press, refuseOnce, sectionOf } from "./ticketsPage.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();
/**
 * Gives the first map of that name, or undefined while there is none.
 */
const stored = (name: string) => seatMaps(dashboard.server.world).all((map) => map.name === name)[0];
const nameField = (page: Page) => page.getByRole("dialog").getByLabel("Name");
const creatorOf = (page: Page) => page.frameLocator("#seat_map_view");

// Runs after each test, so a test whose own checks passed still fails if the dashboard gathered
// problems on the way.
afterEach(() => expect(dashboard.problems).toEqual([]));

/**
 * Works from an open map dialog and returns once the frame is gone, so that the next step meets
 * the dialog and not the creator above it.
 */
async function draw(page: Page, section: string, leaveBy: "Save and exit" | "Exit"): Promise<void> {
  await press(page, "Open seat map creator");
  const creator = creatorOf(page);
  await creator.getByLabel("Section name").click();
  await creator.getByLabel("Section name").fill(section);
  await creator.getByRole("button", { name: "Add section" }).click();
  await creator.getByRole("button", { name: leaveBy, exact: true }).click();
  await page.locator("#seat_map_view").waitFor({ state: "detached" });
}

test("a map is drawn in the creator, saved and deleted; what the creator is left without saving is gone", async () => {
  const page = await openTickets(dashboard, "103");
  await press(page, "Create Seat Map");
  await draw(page, "Stalls", "Save and exit");
  // This second section is left by "Exit" and must be missing from the data checked below, which
  // holds "Stalls" alone.
  await draw(page, "Second thoughts", "Exit");
  // Saving without a name keeps the dialog open with its drawing, so the name can be added and the
  // save repeated.
  await answer(page, "Save");
  await page.getByRole("dialog").getByText("Required", { exact: true }).waitFor();
  await nameField(page).fill("Cellar");
  await answer(page, "Save");
  await page.getByText("Seat map created").waitFor();
  // The data is compared as a string, so the order of its keys counts as well as their values.
  expect(stored("Cellar")).toMatchObject({
    data: JSON.stringify({ sections: [{ name: "Stalls", rows: 4, seats: 12 }] }),
    image: expect.stringMatching(/^data:image\/png/),
  });
  expect(await page.getByText("isn't saved yet").count()).toBe(0);

  await press(sectionOf(page, "Seat Maps"), "Delete");
  await answer(page, "Delete");
  await page.getByText("No seat maps yet").waitFor();
});

test("unsaved work outlives a reload, belongs to its event, and goes when the user starts anew", async () => {
  const page = await openTickets(dashboard, "102");
  await press(page, "Create Seat Map");
  await nameField(page).fill("Half done");
  // Escape closes the dialog without saving; the typed name is kept and the page offers it again.
  await page.keyboard.press("Escape");
  await page.getByText("isn't saved yet").waitFor();

  // A full page load, so the unsaved work cannot live in the page's memory alone. Another event
  // must not show it.
  await page.goto(`${dashboard.server.url}/event/105/tickets`);
  await page.getByText("No seat maps yet").waitFor();
  expect(await page.getByText("isn't saved yet").count()).toBe(0);
  await page.goBack();
  await press(page, "Continue");
  expect(await nameField(page).inputValue()).toBe("Half done");
  await answer(page, "Close");

  // Closing kept the work, so creating again asks first; "Create New" drops it and the name field
  // comes up empty.
  await press(page, "Create Seat Map");
  await answer(page, "Create New");
  expect(await nameField(page).inputValue()).toBe("");
  await nameField(page).fill("Undrawn");
  await answer(page, "Save");
  await page.getByText("Seat map created").waitFor();
  // A map may be saved before anything is drawn; data and image are then null.
  expect(stored("Undrawn")).toMatchObject({ data: null, image: null });
});

test("a ticket type's map opens from its row, hears only its creator, and stays while the type has sales", async () => {
  const page = await openTickets(dashboard, "101");
  // The first request is refused and its dialog closes with the message. The refusal holds once,
  // so the same choice works below.
  await refuseOnce(page, "GET", /get-seat-map\/501/, "Not now");
  await choose(page, "Balcony", "Edit Seat Map");
  await page.getByText("Not now").waitFor();
  await page.getByRole("dialog").waitFor({ state: "detached" });

  await choose(page, "Balcony", "Edit Seat Map");
  await press(page, "Open seat map creator");
  await creatorOf(page).getByText("Rear balcony: 48 seats").waitFor();
  // This message comes from the page's own window and not from the creator's frame. It has to be
  // ignored: the stored data below must be what the creator itself sends.
  await page.evaluate(() => window.postMessage(JSON.stringify({ type: "SAVE_AND_EXIT", data: { forged: true } }), "*"));
  await creatorOf(page).getByRole("button", { name: "Remove" }).last().click();
  await creatorOf(page).getByRole("button", { name: "Save and exit" }).click();
  await page.getByRole("img", { name: "Picture of the seat map" }).waitFor();
  await page.locator("#seat_map_view").waitFor({ state: "detached" });
  // Closing here leaves the new drawing unsaved, so it can be picked up by "Continue unsaved
  // changes".
  await answer(page, "Close");

  await press(page, "Continue unsaved changes");
  await answer(page, "Save");
  await page.getByText("Seat map updated successfully").waitFor();
  expect(stored("Balcony seats")?.data).toBe(
    JSON.stringify({ sections: [{ name: "Front balcony", rows: 2, seats: 16 }] }),
  );

  await press(sectionOf(page, "Seat Maps"), "Delete");
  await answer(page, "Delete");
  await page.getByText("Seat map cannot be deleted once ticket sales have started").waitFor();
});

test("linking the event to the seat chart provider needs a tick", async () => {
  // The last check reads this same object, so it relies on the later change being made in place.
  const event = dashboard.server.world.events.change("106", { flagSeatMapAllowed: true });
  const page = await openTickets(dashboard, "106");
  await page.getByLabel("Sell seats through the seat chart provider").click();
  // Confirm stays disabled until the box is ticked, as the next line does.
  expect(await page.getByRole("button", { name: "Confirm" }).isDisabled()).toBe(true);
  await page.getByLabel("I understand").check();
  await answer(page, "Confirm");
  await page.getByText("Reserved seating updated").waitFor();
  expect(event.seatProvider).toBe("seats_io");
});
