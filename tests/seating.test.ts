/*
 * Takes seats through their whole life on seating pages: drawn or charted, blocked, held, sold to
 * guests, freed and put into channels. Maps drawn on a canvas have no elements to click, so
 * helpers turn a row and seat into a point on the screen; charts of the provider show seats as
 * buttons named by label and state. Results are read from the page's figures or from the live
 * tickets in the world. Further tests watch the map itself: its frames, its graphics contexts,
 * touch, and a browser without WebGL.
 */
import type { Page } from "playwright-core";
import { afterEach, expect, test, vi } from "vitest";
import { MINUTE } from "../local-api/clock.ts";
import { addSeatedEvents, SEATED_EVENTS } from "../local-api/tickets/seating/seed.ts";
import { liveTicketsOf } from "../local-api/tickets/seating/seats.ts";
import { useDashboard } from "./dashboard.ts";
import { answer, openTickets, press, rowOf } from "./ticketsPage.ts";

vi.setConfig({ testTimeout: 120_000 });

/**
 * The seated events are added by the seed, as the tests below open them by their ids.
 */
const dashboard = useDashboard({ seed: addSeatedEvents });
afterEach(() => expect(dashboard.problems).toEqual([]));

const seatsSoldAt = (eventId: string) => liveTicketsOf(dashboard.server.world, eventId).map(({ seatName }) => seatName);
/**
 * The container is busy until its map is drawn. Where a page holds several maps, the last in the
 * document counts.
 */
const mapDrawn = (page: Page) => page.locator(".seatMapContainer[aria-busy=false]").last().waitFor();
/**
 * The lookbehind stops a count from matching the end of a longer one: without it, 2 Sold would be
 * found in 12 Sold. The space between number and label may be missing or a line break.
 */
const figure = (page: Page, count: number, label: string) =>
  page
    .locator("main")
    .filter({ hasText: new RegExp(`(?<!\\d)${count}\\s*${label}`) })
    .waitFor();

/** Where a point of the map is on the screen. The map fills the canvas but for a small margin. */
async function spotOn(page: Page, plan: { range: number[]; middle: number }, x: number, y: number) {
  await mapDrawn(page);
  const box = (await page.locator("#seatCanvasContainer canvas").last().boundingBox())!;
  // The smaller ratio makes the whole plan fit. A canvas of 700 by 350 with a plan of 700 by 700
  // gives min(1, 0.5) × 0.977, about 0.49 pixels to a unit.
  const scale = 0.977 * Math.min(box.width / plan.range[0]!, box.height / plan.range[1]!);
  // The plan's x counts from its centre and its y from the top, so the middle is subtracted from y
  // alone.
  return [box.x + box.width / 2 + x * scale, box.y + box.height / 2 + (y - plan.middle) * scale] as const;
}

/** Of the creator's first section, 4 rows of 12; both count from 1. */
const seatSpot = (page: Page, row: number, seat: number) =>
  spotOn(page, { range: [700, 700], middle: 168 }, (seat - 6.5) * 34, 176 + row * 34);

async function pickOption(page: Page, label: string, option: string | RegExp): Promise<void> {
  await page.getByRole("combobox", { name: label }).click();
  await page.getByRole("option", { name: option }).click();
}

/**
 * Fills one address for the whole order and one name per ticket, in the order of the tickets in
 * the dialog. It returns when the dialog has gone, so the dialog must be open beforehand and offer
 * at least as many name fields as there are names.
 */
async function issueTo(page: Page, names: string[]): Promise<void> {
  const dialog = page.getByRole("dialog");
  // The anchors keep the first pattern from matching "Confirm Email" as well.
  for (const label of [/^Email/, /^Confirm Email/]) await dialog.getByLabel(label).fill("guest@example.com");
  for (const [place, name] of names.entries()) {
    await dialog.getByLabel("First Name").nth(place).fill(name);
    await dialog.getByLabel("Last Name").nth(place).fill("King");
  }
  await answer(page, "Issue Tickets");
  await dialog.waitFor({ state: "detached" });
}

test("a drawn map is attached to a type; its seats are blocked, held, given to guests and freed again", async () => {
  const { world } = dashboard.server;
  world.events.change("103", { flagSeatMapAllowed: true });
  const page = await openTickets(dashboard, "103");
  await press(page, "Create Seat Map");
  await page.getByRole("dialog").getByLabel("Name").fill("Cellar");
  await press(page, "Open seat map creator");
  const creator = page.frameLocator("#seat_map_view");
  await creator.getByLabel("Section name").click();
  await creator.getByLabel("Section name").fill("Stalls");
  for (const name of ["Add section", "Save and exit"]) await creator.getByRole("button", { name }).click();
  // The dialog's own Save is pressed after the creator's frame has gone; saving in the creator
  // alone stores no map.
  await page.locator("#seat_map_view").waitFor({ state: "detached" });
  await answer(page, "Save");
  await page.getByText("Seat map created").waitFor();
  await rowOf(page, "Standard").getByRole("button", { name: /^Edit/ }).click();
  await pickOption(page, "Seat map", "Cellar");
  await page
    .getByRole("dialog")
    .getByRole("button", { name: /^Save|^Update/ })
    .click();
  await page.getByRole("dialog").waitFor({ state: "detached" });

  // Installed before the page is loaded, so that the page's timers run on a clock which the test
  // can push forward later.
  await page.clock.install();
  await page.goto(`${dashboard.server.url}/event/103/seating`);
  // Hovering is enough for the label. Row 4 is shown as D.
  await page.mouse.move(...(await seatSpot(page, 4, 2)));
  await page.locator(".seatLabelContainer", { hasText: /£12\.00.*Available.*Stalls.*Row\s*D.*Seat\s*2/ }).waitFor();
  // Dragged from just before row 1, seat 1 to between rows 3 and 4 and seats 10 and 11, the
  // rectangle holds 3 × 10 = 30 seats.
  await page.mouse.move(...(await seatSpot(page, 0.6, 0.6)));
  await page.mouse.down();
  await page.mouse.move(...(await seatSpot(page, 3.4, 10.4)), { steps: 3 });
  await page.mouse.up();
  await press(page, "Manage Seats Blocking");
  await answer(page, "Block");
  await page.getByText("Successfully Blocked!").waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await figure(page, 30, "Blocked");

  for (const seat of [5, 6]) await page.mouse.click(...(await seatSpot(page, 4, seat)));
  await press(page, "Reserve 2 seats");
  await page.getByRole("timer").waitFor();
  // The hold has to outlive a reload: the guest tickets are issued from it without choosing the
  // seats again.
  await page.reload();
  await press(page, "Issue guest tickets");
  await issueTo(page, ["Ada", "Bo"]);
  await figure(page, 2, "Sold");
  expect(seatsSoldAt("103")).toEqual(["Stalls D5", "Stalls D6"]);
  await page.getByRole("timer").waitFor({ state: "detached" });

  // Of 48 seats 30 are blocked and 2 sold, which leaves 16; holding this one makes it 15.
  await page.mouse.click(...(await seatSpot(page, 4, 12)));
  await press(page, "Reserve 1 seat");
  await figure(page, 15, "Available");
  // Server and page have separate clocks, and both must pass the end of the hold. The server's
  // goes first, so the seat is already due to be freed when the page finds its time run out.
  world.clock.advance(16 * MINUTE);
  await page.clock.fastForward(16 * MINUTE);
  await page.getByText("Your reservation has run out").waitFor();
  // Back to 16: the held seat is available again without anyone releasing it.
  await figure(page, 16, "Available");
});

test("an idle map draws no frames, and gives its context back at every leaving", async () => {
  const page = await dashboard.openSignedIn(`/event/${SEATED_EVENTS.blocks}/seating`);
  // An init script runs at the next load, before the page's own code, so the reload below is what
  // puts it in place.
  await page.addInitScript(() => {
    const gl = WebGL2RenderingContext.prototype;
    // The original clear is kept, to be called from the replacement; calling gl.clear there would
    // recurse without end.
    const [{ clear }, seen] = [gl, { frames: 0, contexts: new Set<WebGL2RenderingContext>() }];
    Object.assign(window, { seen });
    // Clears stand for frames drawn. The set holds each context once, however often it draws.
    gl.clear = function (mask) {
      seen.frames++;
      seen.contexts.add(this);
      clear.call(this, mask);
    };
  });
  await page.reload();
  const afterFrames = (count: number) =>
    page.evaluate(async (left) => {
      // The promise's resolve function serves as the callback, so each turn of the loop lasts
      // until the browser's next frame.
      while (left--) await new Promise(requestAnimationFrame);
      const { frames, contexts } = Reflect.get(window, "seen");
      return { frames, alive: [...contexts].filter((context) => !context.isContextLost()).length };
    }, count);

  await mapDrawn(page);
  // Fifteen frames let the map come to rest. The thirty after that must add no clear, and one
  // press of "Zoom in" must add exactly one.
  const { frames } = await afterFrames(15);
  expect(await afterFrames(30)).toEqual({ frames, alive: 1 });
  await press(page, "Zoom in");
  expect((await afterFrames(5)).frames).toBe(frames + 1);

  // Each round draws two more maps, twenty in all. Browsers limit how many WebGL contexts may live
  // at once, so each map has to release its own. The tally starts again at a full load, so it
  // spans the visits only while the links change pages within the application.
  for (let visits = 0; visits < 10; visits++) {
    await page.getByRole("link", { name: "Predefined Invitations" }).click();
    await page.getByText("Send predefined invitations").waitFor();
    await mapDrawn(page);
    await page.goBack();
    await page.getByText("Manage Seats Blocking").waitFor();
    await mapDrawn(page);
  }
  expect((await afterFrames(5)).alive).toBe(1);
});

// Both user agents get touch points, since an iPad can present itself as a Macintosh and is then
// told apart by its touch points.
test.each(["iPhone", "Macintosh"])("%s: a tap shows a table's label, whose button takes a seat", async (userAgent) => {
  const context = await dashboard.browser.newContext({
    hasTouch: true,
    userAgent,
    viewport: { width: 380, height: 1400 },
  });
  await context.addInitScript(() => Object.defineProperty(navigator, "maxTouchPoints", { value: 5 }));
  const page = await dashboard.openSignedIn(`/event/${SEATED_EVENTS.tables}/seating`, { context });
  // A tap has no hover before it, so the first tap shows the label and the label's button does the
  // choosing.
  await page.touchscreen.tap(...(await spotOn(page, { range: [760, 600], middle: 0 }, -250, -80)));
  await page.locator(".seatLabelRect-ppp", { hasText: /BOOTHS.*BOOTH SEAT.*£90\.00/ }).waitFor();
  await page.locator(".seatLabelButton").tap();
  expect(await page.getByText(/^Booth 1 seat/).textContent()).toBe("Booth 1 seat 4");

  // Turned, the page can still be swiped beside the map.
  await page.setViewportSize({ width: 750, height: 340 });
  // Polled, because the layout follows the new window size a little later. Under 240 of 340 pixels
  // leaves at least 100 outside the map.
  const height = async () => (await page.locator("#seatCanvasContainer canvas").boundingBox())?.height;
  await expect.poll(height, { timeout: 15_000 }).toBeLessThan(240);
});

test("without WebGL the page says so", async () => {
  const context = await dashboard.browser.newContext();
  // Null is what a browser returns for a kind of context that it doesn't support. void keeps the
  // script from returning the assigned function.
  await context.addInitScript(() => void (HTMLCanvasElement.prototype.getContext = () => null));
  const page = await dashboard.openSignedIn(`/event/${SEATED_EVENTS.tables}/seating`, { context });
  expect(await page.getByText("can't draw the seat map").textContent()).toBe("This browser can't draw the seat map");
});

test("a season's chart is created, mended, published and linked, and a day's seat is given to a guest", async () => {
  // The event is linked to the provider in the world directly, so this test starts past the
  // confirmation on the tickets page.
  dashboard.server.world.events.change("102", { flagSeatMapAllowed: true, seatProvider: "seats_io" });
  const page = await dashboard.openSignedIn("/event/102/seating", { height: 1000 });
  const dialog = page.getByRole("dialog");
  await press(page, "Create Map");
  await dialog.getByLabel("Chart Name").fill("Main house");
  await pickOption(page, "Event type", "Multi day event");
  await answer(page, "Save");
  await dialog.getByLabel("Section label").fill("Front");
  await dialog.getByLabel("Category").fill("Gold");
  // Pressing "Add section" twice with the same label gives two sections called Front, hence two
  // seats called Front-A-1. Saving must then be refused with the chart still open to be mended.
  for (const name of ["Add section", "Add section", "Save & exit"]) await answer(page, name);
  await dialog.getByRole("alert").getByText("Two seats have the label Front-A-1").waitFor();
  await dialog.getByRole("button", { name: "Remove" }).last().click();
  await answer(page, "Save & exit");
  await dialog.waitFor({ state: "detached" });

  await page.getByRole("tab", { name: "Linked Ticket Types" }).click();
  await press(page, "Link Ticket");
  await pickOption(page, "Category", "Gold");
  await pickOption(page, "Ticket Type", /Soundcheck/);
  await answer(page, "Link Ticket");
  await page.getByText("Ticket linked successfully!").waitFor();
  // The seats can be sold after three steps: a chart, a ticket type linked to its category, and a
  // seat map event made from it.
  await page.getByRole("tab", { name: "Manage Seat Map Events" }).click();
  await press(page, "Create New Seat Map");
  await dialog.getByLabel("Seat Map Name").fill("Friday");
  await answer(page, "Save");
  await dialog.waitFor({ state: "detached" });

  await page.getByRole("tab", { name: "Manage Seats" }).click();
  await pickOption(page, "Seat map event", "Friday");
  await press(page, "Front-A-1, available");
  await press(page, "Issue guest tickets");
  await issueTo(page, ["Ada"]);
  await page.getByRole("button", { name: "Front-A-1, sold" }).waitFor();

  // The second way to fill a seat: it is assigned to the first entry on offer, without the guest
  // form.
  await press(page, "Front-A-2, available");
  await press(page, "Assign Seats");
  await dialog.getByRole("combobox").click();
  await page.getByRole("option").first().click();
  await answer(page, "Assign");
  await page.getByRole("button", { name: "Front-A-2, sold" }).waitFor();

  await page.goto(`${dashboard.server.url}/event/102/guest-tickets`);
  await page
    .getByRole("button", { name: /^Send Guest/i })
    .first()
    .click();
  await dialog.getByRole("tab", { name: /map/i }).click();
  // The third way starts from the guest tickets page, with the map inside the dialog.
  await answer(page, "Front-B-7, available");
  await issueTo(page, ["Cy"]);
  // Tickets without a seat are filtered out, and sorting makes the order of sale irrelevant.
  expect(seatsSoldAt("102").filter(Boolean).toSorted()).toEqual(["Front-A-1", "Front-A-2", "Front-B-7"]);
});

test("a channel is made of a whole standing area and sent as an invitation", async () => {
  const page = await dashboard.openSignedIn(`/event/${SEATED_EVENTS.season}/seating/invitations`, { height: 1000 });
  await press(page, "Create channel");
  await page.getByRole("dialog").getByLabel("Name").fill("Schools");
  // A standing area is taken as a whole: one press on its first place brings all 40 into the
  // channel, as the row's count below shows.
  await answer(page, "Upper gallery-GA-1, available");
  await answer(page, "Save");
  await page
    .getByRole("row", { name: /Schools 40/ })
    .getByRole("button")
    .click();
  await page.getByRole("menuitem", { name: "Send channel as predefined invitation" }).click();
  await page.getByRole("dialog").getByLabel("Recipient email").fill("head@example.com");
  await answer(page, "Send invitation");
  await page.getByRole("row", { name: /head@example.com Schools/ }).waitFor();
  // count() doesn't wait for the page, so it is polled until the 40 places have changed their
  // state.
  await expect.poll(() => page.getByRole("button", { name: "in a channel" }).count()).toBe(40);
});
