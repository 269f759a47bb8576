/*
 * Tests the lists of events in a browser: the cards and their menus, a brand's list, the
 * experiences, the filters, the calendar and a list of thousands. Most tests sign in as a certain
 * user, find a card by its event's name, act on it, and then check both the page and the server's
 * rows through `seeded`. The email given at sign-in decides the role, and so what a card offers.
 * Tests that need an event in a special state add their own with `addEvent`; its name must be
 * unlike the others, because cards are found by name.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { teamInvitationsOf } from "../local-api/auth/team-invitations.ts";
import { joinTeam } from "../local-api/teams.ts";
import { experiences } from "../local-api/events/events.ts";
import { soldOf } from "../local-api/sales/ledger.ts";
import { ticketTypes } from "../local-api/tickets/inventory.ts";
import { toApiTime } from "../local-api/times.ts";
import type { EventRow } from "../local-api/world.ts";
import { useDashboard } from "./dashboard.ts";
import { cardNames, cardOf, chooseFromCard, pressInDialog } from "./event-cards.ts";

const dashboard = useDashboard();
/**
 * For polls on long or slowly refreshed lists, where Vitest's default of one second is too short.
 */
const soon = { timeout: 15_000 };
/**
 * Despite the `!` this can be undefined: the deletion test relies on that to see that the row is
 * gone.
 */
const seeded = (id: string) => dashboard.server.world.events.find(id)!;
const search = (page: Page) => page.getByRole("searchbox");

/** An unpublished event of Lantern Hall's that only one test knows. */
const addEvent = (displayName: string, more: Partial<EventRow> = {}) =>
  dashboard.server.world.events.create({
    ...seeded("103"),
    status: "unpublished",
    scheduledAt: "",
    displayName,
    slug: `own-${crypto.randomUUID()}`,
    ...more,
  });

/**
 * Narrows the list to one name and returns a locator, which is looked up again at each use and so
 * follows the card through its changes. The search stays filled in afterwards. Without `options`
 * the default user is signed in.
 */
async function openCard(name: string, options?: { email: string }) {
  const page = await dashboard.openSignedIn("/events", options);
  await search(page).fill(name);
  return { page, card: cardOf(page, name) };
}

test("an event is published from its card after a look at its summary, and unpublished again", async () => {
  const { page, card } = await openCard("Sunday Comedy Cellar");
  await chooseFromCard(card, "Publish");
  // The figures and the ticket row are awaited before the button is pressed, so a dialog that
  // publishes without its summary fails here.
  await page.getByRole("dialog").getByText("120/120").waitFor();
  await page.getByRole("cell", { name: "Pay What You Can" }).waitFor();
  await pressInDialog(page, "Publish");
  await page.getByText("Event published successfully").waitFor();
  // `exact` matters: a plain text search ignores case and accepts parts of words, so "Unpublished"
  // would already satisfy it before anything was published.
  await card.getByText("Published", { exact: true }).waitFor();
  expect(seeded("103").status).toBe("published");

  await chooseFromCard(card, "Unpublish Event");
  await pressInDialog(page, "Unpublish");
  await card.getByText("Unpublished").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("publishing is scheduled in the venue's time, and the schedule is cancelled", async () => {
  const { id } = addEvent("Tokyo Jazz", { timezone: "Asia/Tokyo" });
  const { page, card } = await openCard("Tokyo Jazz");
  await chooseFromCard(card, "Publish");
  await pressInDialog(page, "Schedule Publish");
  const when = page.getByLabel("When do you want to publish this event?");
  await when.waitFor();
  // The button has the same name in both steps. The first press brought up the date field; this
  // one submits it empty to get the error.
  await pressInDialog(page, "Schedule Publish");
  await page.getByText("Required", { exact: true }).waitFor();
  await when.fill("2099-03-04 18:30");
  await when.press("Enter");
  await pressInDialog(page, "Schedule Publish");
  await card.getByText("Scheduled").waitFor();
  // The time is stored as it was typed, 18:30, for an event in the Tokyo zone; it must not be
  // shifted to the zone of the browser.
  expect(seeded(id)).toMatchObject({ status: "scheduled", scheduledAt: "2099-03-04 18:30:00" });

  // Once a time is set, the card's entry is called "Scheduled" and leads back to the dialog with
  // that time filled in.
  await chooseFromCard(card, "Scheduled");
  expect(await when.inputValue()).toContain("2099");
  await pressInDialog(page, "Cancel Schedule");
  await card.getByText("Unpublished").waitFor();
  expect(seeded(id).scheduledAt).toBe("");
});

test("an event that a colleague has published stays on sale when somebody schedules it a moment later", async () => {
  const { id } = addEvent("Opera by Lamplight");
  const { page, card } = await openCard("Opera by Lamplight");
  await chooseFromCard(card, "Publish");
  await pressInDialog(page, "Schedule Publish");
  const when = page.getByLabel("When do you want to publish this event?");
  await when.fill("2099-03-04 18:30");
  await when.press("Enter");
  // The colleague's change goes straight to the store while the dialog is open, so the page still
  // takes the event for unpublished when it sends the schedule.
  dashboard.server.world.events.change(id, { status: "published" });
  await pressInDialog(page, "Schedule Publish");
  await page.getByText("This has changed since you last saw it").waitFor();
  // The refusal must also refresh the card, which showed the outdated status until now.
  await card.getByText("Published", { exact: true }).waitFor();
  expect(seeded(id).status).toBe("published");
});

test("an unverified admin is asked to verify, whether they publish or schedule", async () => {
  const { id } = addEvent("Unverified Quiz", { flagIsStripeConnected: false });
  // The membership covers this one event and has to exist before the sign-in, so that the list has
  // a card to show.
  joinTeam(dashboard.server.world, "3", "event", id, "admin");
  const { page, card } = await openCard("Unverified Quiz", { email: "ines@promoters.example" });
  // The menu entry is "Publish" in both rounds; only the button pressed in the dialog differs.
  // "Not Now" has to close everything, or the second round could not reach the menu.
  for (const button of ["Publish", "Schedule Publish"]) {
    await chooseFromCard(card, "Publish");
    await pressInDialog(page, button);
    await page.getByRole("dialog", { name: "ID Verification Needed" }).waitFor();
    await pressInDialog(page, "Not Now");
  }
  expect(seeded(id).status).toBe("unpublished");
});

test("a duplicate opens unpublished with the tickets unsold; a failed try keeps what was typed", async () => {
  const { page, card } = await openCard("The Velvet Foxes");
  // The original has takings, which gives the zeros expected of the copy their meaning.
  await card.getByText("£2,589.40").waitFor();
  await chooseFromCard(card, "Duplicate Event");
  await page.getByLabel("Event name").fill("Foxes, second night");
  await page.getByRole("switch", { name: "Team Invitations" }).click();
  // Aborts the first attempt only; the second press reaches the server.
  await page.route("**/duplicate/", (route) => route.abort(), { times: 1 });
  await pressInDialog(page, "Duplicate Event");
  await page.getByRole("dialog").getByRole("alert").waitFor();
  // Nothing is typed again, so the name and the switch must have outlasted the failure for the
  // checks below to hold.
  await pressInDialog(page, "Duplicate Event");
  await page.waitForURL(/\/event\/\d+\/details/);

  // The id is the last part but one of the address: "/event/12/details" gives "12".
  const copy = seeded(page.url().split("/").at(-2)!);
  expect(copy).toMatchObject({ displayName: "Foxes, second night", status: "unpublished" });
  const tickets = ticketTypes(dashboard.server.world).all(({ eventId }) => eventId === copy.id);
  // Three zeros check two things at once: that all three ticket types were copied, and that none
  // of their sales came along.
  expect(tickets.map((type) => soldOf(dashboard.server.world, type))).toEqual([0, 0, 0]);
  const invited = teamInvitationsOf(dashboard.server.world).all(({ resourceId }) => resourceId === copy.id);
  // An array has to match in length as well, so the copy has exactly this one invitation, and it
  // is still pending.
  expect(invited).toMatchObject([{ email: "noor@newcomers.example", role: "admin", status: "pending" }]);
});

test("an event is deleted from its card; one with sales stays, and says why", async () => {
  const { id } = addEvent("A Mistake");
  const { page, card } = await openCard("A Mistake");
  await chooseFromCard(card, "Delete Event");
  await pressInDialog(page, "Delete event");
  await card.waitFor({ state: "detached" });
  expect(seeded(id)).toBeUndefined();

  await search(page).fill("Harvest");
  await chooseFromCard(cardOf(page, "Harvest Supper"), "Delete Event");
  await pressInDialog(page, "Delete event");
  await page.getByText("An event that has sold tickets can't be deleted").waitFor();
  // The search still says "Harvest", so the card that was refused deletion is the only one
  // expected.
  expect(await cardNames(page)).toEqual(["Harvest Supper"]);
});

test("on a brand's list a pin moves an event first and brings its tab; a refused pin is taken back", async () => {
  const page = await dashboard.openSignedIn("/brand/11/events");
  const pin = cardOf(page, "Northlight Festival 11").getByRole("button", { name: "Pin" });
  const tab = page.getByRole("tab", { name: "Pinned" });
  // Refuses the first pin only. The order checked below, 12 before 11, shows that the event was
  // not left at the top.
  await page.route("**/pin/", (route) => route.fulfill({ status: 403, json: { message: "Not now" } }), { times: 1 });
  await pin.click();
  await page.getByText("Not now").waitFor();
  expect(await cardNames(page)).toEqual(["Northlight Festival 12", "Northlight Festival 11"]);

  await pin.click();
  await page.getByText("Northlight Festival 11 has been pinned").waitFor();
  // After a reload the order and the tab can only come from what the server has stored, not from
  // the page's own state.
  await page.reload();
  await tab.waitFor();
  expect(await cardNames(page)).toEqual(["Northlight Festival 11", "Northlight Festival 12"]);

  await tab.click();
  // The same button takes the pin away. As this was the only pinned event, its tab goes too, and
  // the list must fall back to showing the event that was never pinned.
  await pin.click();
  await tab.waitFor({ state: "detached" });
  await cardOf(page, "Northlight Festival 12").waitFor();
});

test("support imports a performance from PLX into a brand", async () => {
  const page = await dashboard.openSignedIn("/events", { email: "priya@kestrune.example" });
  await page.getByRole("button", { name: "Import from PLX" }).click();
  await page.getByLabel("Performance code").fill("LH-42");
  await pressInDialog(page, "Import");
  // The first try lacks a brand. The performance code is not typed again, so the dialog has to
  // keep it.
  await page.getByText("Required", { exact: true }).waitFor();
  await page.getByRole("dialog").getByRole("combobox", { name: "Brand" }).click();
  await page.keyboard.type("harbour");
  await page.getByRole("option", { name: "Harbour Folk Club" }).click();
  await pressInDialog(page, "Import");
  await page.waitForURL(/\/event\/\d+\/details/);
  // The new event must belong to the brand that was picked, whose id is 71.
  expect(seeded(page.url().split("/").at(-2)!)).toMatchObject({ ownerId: "71", isPlxEvent: true });
});

test("the platform's staff list the experiences without tabs, and the cards follow their changes; others are refused", async () => {
  const { id } = addEvent("Harbour Kayak Tour");
  // An event counts as an experience through its entry in this table, so the row alone would not
  // bring it onto the page.
  experiences(dashboard.server.world).add({ id });
  const page = await dashboard.openSignedIn("/experiences", { email: "priya@kestrune.example" });
  const card = cardOf(page, "Harbour Kayak Tour");
  await card.getByRole("button", { name: "Pin" }).click();
  await card.getByRole("button", { pressed: true }).waitFor();
  // Checked after the pin has taken effect, since a pinned event is what brings a tab on a brand's
  // list.
  expect(await page.getByRole("tab").count()).toBe(0);
  await chooseFromCard(card, "Delete Event");
  await pressInDialog(page, "Delete event");
  await expect.poll(() => cardNames(page), soon).toEqual(["Makers' Market"]);

  const organiser = await dashboard.openSignedIn("/experiences");
  await organiser.getByRole("heading", { name: "Permission Denied" }).waitFor();
});

test("promoters get their link and no menu; door staff get the app and no way in", async () => {
  const promoter = await openCard("The Velvet Foxes", { email: "ines@promoters.example" });
  // Listening starts before the click, or a quick download could be missed.
  const download = promoter.page.waitForEvent("download");
  await promoter.card.getByRole("button", { name: "Download QR" }).click();
  expect((await download).suggestedFilename()).toMatch(/^promoter-qr-code-\d+\.png$/);
  // The card leads a promoter to the check-in page, not to the event's details.
  expect(await promoter.card.getByRole("link", { name: "The Velvet Foxes" }).getAttribute("href")).toBe(
    "/event/102/checkin",
  );
  expect(await promoter.card.getByRole("button", { name: "More" }).count()).toBe(0);

  const door = await openCard("The Velvet Foxes", { email: "jonas@door.example" });
  await door.card.getByRole("button", { name: "Google Play Store" }).waitFor();
  // A count does not wait for the page, so the app's button is awaited first to be sure that the
  // card has been drawn.
  expect(await door.card.locator("a[href^='/event']").count()).toBe(0);
});

test("search and brands last as long as the tab, the extra stats longer", async () => {
  const page = await dashboard.openSignedIn("/events");
  await search(page).fill("kendal");
  await page.getByRole("combobox", { name: "Filter by Brand" }).click();
  await page.getByRole("option", { name: "Northlight Festivals" }).click();
  // Closes the open list of brands, which could otherwise cover the next thing to be clicked.
  await page.keyboard.press("Escape");
  await page.getByText("Extra stats").click();
  // The search is stored a moment after it is typed; a reload before that would lose it.
  await page.waitForFunction(() => sessionStorage.getItem("EventPagesSearchQuery") === "kendal");
  await page.reload();
  await page.getByText("2 events", { exact: true }).waitFor();
  await search(page).fill("velvet");
  // The Velvet Foxes exist, but not under the brand chosen before the reload. Finding nothing
  // shows that the brand filter has survived it.
  await page.getByText("No events match your filters").waitFor();

  // A second tab of the same context has a `sessionStorage` of its own. The search must therefore
  // be empty here, while the extra stats are still shown.
  const other = await dashboard.open("/events", { context: page.context() });
  await cardOf(other, "The Velvet Foxes").getByText("Tickets Locked").waitFor();
  expect(await search(other).inputValue()).toBe("");
});

test("the calendar shows an event of today in each of its views, and leads to it", async () => {
  const now = new Date();
  // Takes the day from the machine's calendar and the hour in UTC: on the 5th, `at(19)` is 19:00
  // UTC on the 5th.
  const at = (hour: number) => toApiTime(new Date(Date.UTC(now.getFullYear(), now.getMonth(), now.getDate(), hour)));
  const { id } = addEvent("Tonight Only", { startDate: at(19), salesEndDate: at(22), endDate: at(23), venue: null });
  const page = await dashboard.openSignedIn("/events?view=calendar");
  const entry = page.getByRole("link", { name: "Tonight Only Lantern Hall", exact: true });
  // "Day" comes last on purpose, so that "Next" below moves on by a single day and leaves the
  // event behind.
  for (const view of ["Month", "Week", "List", "Day"]) {
    await page.getByRole("button", { name: view, exact: true }).click();
    await entry.waitFor();
  }
  await page.getByRole("button", { name: "Next", exact: true }).click();
  await entry.waitFor({ state: "detached" });
  await page.getByRole("button", { name: "Today" }).click();
  expect(await entry.getAttribute("href")).toBe(`/event/${id}/performance`);
  expect(dashboard.problems).toEqual([]);
});

test("5,000 events filter while one types; only rows and cards in sight are drawn, and only their figures asked for", async () => {
  const { users, brands } = dashboard.server.world;
  const email = "many@events.example";
  // A user and a brand of their own keep the 5,000 events together and out of the other users'
  // lists.
  const user = users.create({ ...users.find("1")!, email });
  const brand = brands.create({ ...brands.find("10")!, displayName: "Every Night" });
  joinTeam(dashboard.server.world, user.id, "brand", brand.id, "owner");
  for (let number = 1; number <= 5000; number++) addEvent(`Show ${number}`, { ownerId: brand.id });

  // Starts on another page so that the listener below is in place before the list asks for its
  // first figures.
  const page = await dashboard.openSignedIn("/account", { email });
  const asked: number[] = [];
  page.on("request", (request) => {
    const { pathname, searchParams } = new URL(request.url());
    // Notes how many events each request asks about, not which: `ids=1,2,3` adds a 3.
    if (pathname.endsWith("/event-stats")) asked.push(searchParams.get("ids")!.split(",").length);
  });
  await page.getByRole("link", { name: "Events", exact: true }).click();
  await page.getByText("5,000 events", { exact: true }).waitFor({ timeout: 40_000 });
  await expect.poll(() => cardNames(page), soon).toHaveLength(12);

  // Matches 499 itself and 4990 to 4999, which makes the 11 events awaited next. The keys are
  // pressed one by one, so the list is filtered at every step.
  await search(page).pressSequentially("show 499");
  await page.getByText("11 events", { exact: true }).waitFor();
  await cardOf(page, "Show 4999").getByText("£0.00").waitFor();
  // Twelve is the number of cards drawn at first, so no request may ask for figures of more events
  // than that.
  expect(Math.max(...asked)).toBeLessThanOrEqual(12);

  await search(page).fill("");
  await page.getByRole("button", { name: "List View" }).click();
  const rows = page.getByRole("link", { name: /^Show \d+$/ });
  // The filtered list had 11 events, so more than 11 rows means that it is whole again, and fewer
  // than 100 means that the rest are not drawn.
  await expect.poll(() => rows.count(), soon).toBeGreaterThan(11);
  expect(await rows.count()).toBeLessThan(100);
  await search(page).pressSequentially("show 5000");
  await expect.poll(() => rows.allTextContents(), soon).toEqual(["Show 5000"]);
}, 90_000);
