/*
 * Walks through the dashboard as it runs inside the desktop shell, against a test server whose
 * world the tests also read directly. The first test is one long journey over two tabs and two
 * users: its steps build on each other, the shell's list of downloads grows along the way, and
 * what goes wrong in either tab gathers in one list that has to be empty at the end. The second
 * test cuts off the request that signs out and checks that the shell forgets the cookie all the
 * same.
 */
import { readFileSync } from "node:fs";
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { MINUTE } from "../../local-api/clock.ts";
import { seatMaps } from "../../local-api/tickets/seat-maps.ts";
import { signInThroughForm, signOutThroughMenu } from "../../tests/dashboard.ts";
import { cardOf } from "../../tests/event-cards.ts";
import { answer, press } from "../../tests/ticketsPage.ts";
import { signIn, startShell, until } from "./test-shell";

/**
 * Handed to the file input from memory. The name matters, because the test later looks for a
 * picture with "/poster.png" in its address.
 */
const POSTER = {
  name: "poster.png",
  mimeType: "image/png",
  buffer: Buffer.from(
    "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==",
    "base64",
  ),
};

/** Collects what only goes wrong in the application: refusals by its policies, and files looked for under its scheme. */
function watch(page: Page, problems: string[]): void {
  page.on("pageerror", (error) => problems.push(error.message));
  page.on("console", (message) => /Security Policy|CORS/.test(message.text()) && problems.push(message.text()));
  page.on("response", (response) => {
    // The page's address is read anew for each response, since the tab moves on during the test.
    const isOwn = new URL(response.url()).host === new URL(page.url()).host;
    // At the pages' own host, an address with /api/ or /_outside/ counts as a problem even when it
    // is answered with 200.
    if (isOwn && (response.status() >= 400 || /\/(api|_outside)\//.test(response.url()))) problems.push(response.url());
  });
}

/**
 * An image that is still loading or broken has a natural width of 0, so this waits for a picture
 * that really arrived and not just for its element.
 */
const pictureShows = (page: Page, address: string) =>
  page.waitForFunction(
    (part) => [...document.images].some(({ src, naturalWidth }) => src.includes(part) && naturalWidth > 0),
    address,
  );

test("an organiser creates an event with a poster and a seat map, and signs out of all tabs", async () => {
  const shell = await startShell();
  const { world } = shell.server;
  const tab = await shell.tab();
  const { page } = tab;
  const problems: string[] = [];
  // Listens before the sign-in, so that what goes wrong there is noted too.
  watch(page, problems);
  await signIn(tab);
  await pictureShows(page, "/posters/");

  // Resolving the path against the current address keeps the application's scheme and host without
  // naming them here.
  await page.goto(new URL("/events/new?brandId=10", page.url()).href);
  await press(page, "Use the template Concert");
  await press(page, "Use this template");
  await page.getByLabel("Event Name", { exact: true }).fill("Low Tide");
  await page.getByLabel("Start Date").fill("2099-03-14");
  await page.keyboard.press("Enter");
  await page.getByLabel("Venue name").fill("The Old Chapel");
  await page.locator('[data-field-name^="imageURLs"] input[type=file]').setInputFiles(POSTER);
  await pictureShows(page, "/poster.png");
  await press(page, "Next step");
  await page.getByText("Reward sharing").waitFor();
  await press(page, "Next step");
  await press(page, "Create Event");
  await page.waitForURL(/\/event\/\d+\/details$/);
  await pictureShows(page, "/poster.png");

  await page.goto(new URL("/event/101/details", page.url()).href);
  await page.getByLabel("Event Name", { exact: true }).waitFor();
  await pictureShows(page, "/posters/101");
  // This change stays unsaved, which gives the shell a reason to ask when the tab is to be closed
  // below.
  await page.getByLabel("Event Name", { exact: true }).fill("Something else");
  // The shell answers once it has heard what the page told it before.
  await page.waitForFunction(
    () =>
      Object.keys(sessionStorage).some((key) => key.startsWith("ksr_draft:")) &&
      window.desktop?.secureStore.available(),
  );
  // One question is asked and the tab stays open: the next step goes on in the same page.
  shell.chooseFromMenu("Close Tab");
  expect(shell.desk.messageBoxes).toHaveLength(1);

  await page.goto(new URL("/brand/10/websites/1", page.url()).href);
  await pictureShows(page, "/posters/");

  await page.goto(new URL("/event/103/tickets", page.url()).href);
  await press(page, "Create Seat Map");
  await press(page, "Open seat map creator");
  // The creator runs in a frame of its own, so its fields are out of reach for the page's
  // locators.
  const creator = page.frameLocator("#seat_map_view");
  await creator.getByLabel("Section name").click();
  await creator.getByLabel("Section name").fill("Stalls");
  await creator.getByRole("button", { name: "Add section" }).click();
  await creator.getByRole("button", { name: "Save and exit" }).click();
  // The frame goes away on saving, and only then does the dashboard's own dialog ask for the map's
  // name.
  await page.locator("#seat_map_view").waitFor({ state: "detached" });
  await page.getByRole("dialog").getByLabel("Name").fill("Cellar");
  await answer(page, "Save");
  await page.getByText("Seat map created").waitFor();
  // The section was typed inside the frame and the name outside it. Finding "Stalls" under
  // "Cellar" shows that both reached the server as one map.
  expect(seatMaps(world).all(({ name }) => name === "Cellar")[0]?.data).toContain("Stalls");

  const { page: second } = await shell.openTab();
  watch(second, problems);
  // Nobody signs in here: the second tab shows the events with the session of the first.
  await cardOf(second, "The Velvet Foxes").first().waitFor();

  await second.goto(new URL("/event/101/orders", second.url()).href);
  await second.getByRole("button", { name: "Export" }).click();
  await second.getByRole("menuitem", { name: "Export ticket buyers" }).click();
  await answer(second, "Export");
  // Moves the server's clock on by a minute instead of waiting for it, before the download is
  // asked for.
  world.clock.advance(MINUTE);
  await answer(second, "Download");
  await until(() => expect(shell.desk.downloads).toHaveLength(1));
  // An "@" stands for the buyers' mail addresses, so a file without any buyers would fail here.
  expect(readFileSync(shell.desk.downloads[0] ?? "", "utf8")).toContain("@");
  await second.goto(new URL("/", second.url()).href);

  await signOutThroughMenu(second);
  // The sign-out happened in the second tab. The first has to arrive at the sign-in form without
  // being touched.
  await page.getByLabel("Password", { exact: true }).waitFor();
  expect(world.sessions.all()).toEqual([]);

  // The next person at this desk is a promoter, who saves the code of their link.
  await signInThroughForm(second, "ines@promoters.example");
  await second.getByRole("link", { name: "View all events" }).click();
  await press(cardOf(second, "The Velvet Foxes").first(), "Download QR");
  // Two, because the export from before is still in the list.
  await until(() => expect(shell.desk.downloads).toHaveLength(2));
  // A PNG file starts with a byte outside ASCII and then these three letters. Latin-1 turns each
  // byte into one character, so the dot matches that first byte.
  expect(readFileSync(shell.desk.downloads[1] ?? "", "latin1")).toMatch(/^.PNG/);
  expect(problems).toEqual([]);
}, 300_000);

test.each([true, false])("a missed sign-out leaves no cookie (protected storage: %s)", async (hasProtectedStorage) => {
  const shell = await startShell({ hasProtectedStorage });
  const tab = await shell.tab();
  const { page } = tab;
  await signIn(tab);
  // Only DELETE fails, with the error that fetch gives when the network is gone. Other requests
  // pass to the original, which is taken out before it is replaced.
  await page.evaluate(() => {
    const { fetch } = window;
    window.fetch = (address, request) =>
      request?.method === "DELETE" ? Promise.reject(new TypeError("Failed to fetch")) : fetch(address, request);
  });
  await signOutThroughMenu(page);
  await page.getByLabel("Password", { exact: true }).waitFor();

  // Asks from within the page and with credentials, so a cookie that the shell still held would go
  // along and be answered as signed in.
  const askWhoIAm = () =>
    page.evaluate(async (api) => (await fetch(`${api}/api/auth`, { credentials: "include" })).status, shell.server.url);
  // Repeated, since the shell removes the cookie without anything waiting for it.
  await until(async () => expect(await askWhoIAm()).toBe(401));
  // The server still holds the session, so the 401 above comes from the missing cookie and not
  // from a sign-out that got through after all.
  expect(shell.server.world.sessions.all()).toHaveLength(1);
});
