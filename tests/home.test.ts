/*
 * Walks through the home page as different people: an organiser, a newcomer, a returning one, an
 * invited colleague, a promoter and support. The tests act through the browser, but prepare
 * accounts, teams and pins directly in the server's world, and read mailed codes and subjects from
 * there. That works because the local server's data is within reach of the test process. Most
 * roads start from a quick action, which asks for an event or brand in a dialog before its own
 * form opens.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { lastMessageTo } from "../local-api/outside/messages.ts";
import { joinTeam } from "../local-api/teams.ts";
import { pins } from "../local-api/events/events.ts";
import { RETURNING_EMAIL } from "../local-api/home/welcome-back.ts";
import { useDashboard } from "./dashboard.ts";
import { cardNames, cardOf, chooseFromCard, pressInDialog } from "./event-cards.ts";

const dashboard = useDashboard();
const soon = { timeout: 15_000 };
const section = (page: Page, name: string) => page.getByRole("region", { name });
/**
 * Reads the server's data, not a page, so it doesn't wait: poll it when the message may still be
 * on its way.
 */
const mailTo = (address: string) => lastMessageTo(dashboard.server.world, address);

/**
 * A name given as a string matches any part of a button's name, whatever the case, so an item
 * needs enough of its name to fit one button in the dialog.
 */
async function startAction(page: Page, action: string, item: string) {
  await section(page, "Quick Actions").getByRole("button", { name: action }).click();
  await page.getByRole("dialog").getByRole("button", { name: item }).click();
}

/**
 * The field may be given by part of its label, as "What kind of" is below, while the option has to
 * match in full.
 */
async function choose(page: Page, field: string, option: string) {
  await page.getByRole("combobox", { name: field }).click();
  await page.getByRole("option", { name: option, exact: true }).click();
}

test("an opened event leads the recent ones, follows a change made on another card, and goes when it is deleted", async () => {
  const page = await dashboard.openSignedIn("/");
  const name = "Sunday Comedy Cellar";
  const upcoming = cardOf(section(page, "Your upcoming events"), name);
  const recent = cardOf(section(page, "Recently viewed"), name);
  // Listening starts before the click that causes the request. The answer is awaited before going
  // back, so that the home is read after the server has taken note of the view.
  const view = page.waitForResponse("**/me/recent-events/103/view");
  await chooseFromCard(upcoming, "Edit");
  await view;
  await page.goBack();
  // cardNames gives a list to compare once, without a retry, so the card has to be in place first.
  await recent.getByText("Last opened: Details").waitFor();
  expect((await cardNames(section(page, "Recently viewed")))[0]).toBe(name);

  // Published from the upcoming card but checked on the recent one, which shows that both cards of
  // one event follow the same change.
  await chooseFromCard(upcoming, "Publish");
  await pressInDialog(page, "Publish");
  await recent.getByText("Published", { exact: true }).waitFor();
  await chooseFromCard(recent, "Delete Event");
  await pressInDialog(page, "Delete event");
  // Counted over the whole page, so the event has to leave both sections.
  await expect.poll(() => cardOf(page, name).count(), soon).toBe(0);
  expect(dashboard.problems).toEqual([]);
});

test("events that can't be loaded say so and can be tried again; the rest of the home stands", async () => {
  // Starts on another page, so that the failing routes and the script are in place before the home
  // loads for the first time.
  const page = await dashboard.openSignedIn("/account");
  // Fails the event list, the welcome and the invitations with a 500, and lets other requests
  // through.
  await page.route(/\/api\/(events\/\?|me\/(welcome|invitations))/, (route) => route.fulfill({ status: 500 }));
  // Runs before the page's own scripts on the next load, so they find no browser database from
  // which events could be taken instead.
  await page.addInitScript(() => Object.defineProperty(window, "indexedDB", { value: undefined }));
  await page.goto(dashboard.server.url);
  await page.getByText("We couldn't load your events").waitFor();
  await page.getByRole("link", { name: "New Event" }).waitFor();
  // Has to come before the retry, which would otherwise meet the same 500.
  await page.unrouteAll();
  await page.getByRole("button", { name: "Try again" }).click();
  await cardOf(section(page, "Your upcoming events"), "The Velvet Foxes").waitFor();
  expect(await page.getByText("We couldn't load your events").count()).toBe(0);
});

test("a new organiser is welcomed with next steps, corrects the welcome and hides it for good", async () => {
  const { users } = dashboard.server.world;
  const email = "noor@beginners.example";
  // A copy of user 1 with another address and first name, created this very moment, so the account
  // is as new as can be. It has to exist before the sign-in.
  users.create({ ...users.find("1")!, email, firstName: "Noor", createdAt: new Date().toISOString() });
  const page = await dashboard.openSignedIn("/", { email, width: 380 });
  await page.getByText("Your first event starts here").waitFor();
  const welcome = section(page, "Made for you");
  // The distance of the New Event link from the top of the window. It moves as soon as something
  // above it grows or shrinks.
  const place = () =>
    page.getByRole("link", { name: "New Event" }).evaluate((link) => link.getBoundingClientRect().top);
  await page.getByText("We are getting to know").waitFor();
  // Measured while the welcome is still being prepared and again once it is ready. The two must be
  // exactly equal: the welcome may not push the page down under the user's finger.
  const before = await place();
  await page.getByText("Your welcome is ready").waitFor();
  expect(await place()).toBe(before);
  await page.getByRole("button", { name: "Open it" }).click();
  await welcome.getByRole("link", { name: "Set up your brand" }).waitFor();
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(380);

  await welcome.getByRole("button", { name: "Not quite right?" }).click();
  await choose(page, "What kind of", "Festival");
  await welcome.getByText("Festival").waitFor();
  await welcome.getByRole("button", { name: "Hide this welcome" }).click();
  await pressInDialog(page, "Hide it");
  await welcome.waitFor({ state: "detached" });

  await page.getByRole("button", { name: "Invite Team Member" }).click();
  // This account has neither an event nor a brand to invite anybody to, so the action offers to
  // create a brand instead of a list to choose from.
  await page.getByText("You don't have any events or brands yet.").waitFor();
  await pressInDialog(page, "Create Brand");
  await page.waitForURL("**/brands/new");
});

test("a returning organiser reads what is new, asks Orin and dismisses the banner", async () => {
  const page = await dashboard.openSignedIn("/", { email: RETURNING_EMAIL });
  await page.getByRole("button", { name: "See what's new" }).click();
  await page.getByRole("heading", { name: "Publish on schedule" }).waitFor();
  await pressInDialog(page, "Ask Orin to show me around");
  // The month and year are matched by shape only, as in "March 2021", so the test doesn't depend
  // on a particular date.
  await page
    .getByRole("log")
    .getByText(/^I run Harbour Folk Club and haven't run an event since \w+ \d{4}/)
    .waitFor();
  // The log is marked busy while an answer is being written. Escape waits for the end of it, so
  // that the conversation isn't cut off halfway.
  await page.locator("[role=log][aria-busy=false]").waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Dismiss welcome back" }).click();
  await page.getByText("Welcome back to Harbour Folk Club!").waitFor({ state: "detached" });
  expect(dashboard.problems).toEqual([]);
});

test("an invitation sent by a quick action is accepted on the other's home, with the code mailed to them", async () => {
  const email = "jonas@door.example";
  const page = await dashboard.openSignedIn("/");
  await startAction(page, "Invite Team Member", "Northlight Festival 12");
  // The dialog's name carries the chosen event, so this also proves that the choice made in
  // startAction reached the form.
  await page.getByRole("dialog", { name: "Invite to Northlight Festival 12 (event)" }).getByRole("textbox").fill(email);
  await page.getByRole("radio", { name: "Curator" }).check();
  await pressInDialog(page, "Send Invitation");
  await page.getByText("Invitation sent successfully").waitFor();

  // A second person with a session of their own, while the sender's page stays open.
  const invited = await dashboard.openSignedIn("/", { email });
  await invited.getByText("Curator · Northlight Festivals · Invited by Mara Lindqvist").waitFor();
  await invited.getByRole("button", { name: "Accept" }).click();
  // Accept is what brings the code. Until it arrives, the last message is either absent or has no
  // code, and both read as undefined here.
  await expect.poll(() => mailTo(email)?.code, soon).toBeDefined();
  // A wrong code goes first: it must be refused with a message, and the right one must still work
  // afterwards in the same dialog.
  await invited.getByLabel("Code").fill("1");
  await pressInDialog(invited, "Accept");
  await invited.getByText("That code isn't right.").waitFor();
  // The poll above has already seen a code, so the empty string only satisfies the type.
  await invited.getByLabel("Code").fill(mailTo(email)?.code ?? "");
  await pressInDialog(invited, "Accept");
  await cardOf(invited, "Northlight Festival 12").waitFor();
  await section(invited, "Your invitations").waitFor({ state: "detached" });
}, 60_000);

test("guest tickets are issued to one guest, and from a file beyond the stock only with the override", async () => {
  const page = await dashboard.openSignedIn("/");
  await startAction(page, "Issue Guest Ticket", "The Velvet Foxes");
  await choose(page, "Ticket Type", "Soundcheck Package");
  await page.getByLabel("First Name").fill("Ada");
  await page.getByLabel("Last Name").fill("Byron");
  // The anchors keep the two fields apart. A plain "Email" would match both, since "Confirm Email"
  // contains it.
  for (const name of [/^Email/, /^Confirm Email/]) await page.getByRole("textbox", { name }).fill("ada@guests.example");
  await pressInDialog(page, "Issue Tickets");
  await page.getByText("Issued 1 ticket for The Velvet Foxes").waitFor();
  expect(mailTo("ada@guests.example")?.subject).toContain("The Velvet Foxes");

  await startAction(page, "Issue Guest Ticket", "The Velvet Foxes");
  await pressInDialog(page, "Add from CSV");
  // Each row holds first name, last name, address, number of tickets and ticket type. The two rows
  // ask for 8 and 4 of the same type, 12 together, which is more than the 10 left, though neither
  // row alone is.
  const buffer = Buffer.from(
    "Bo,Li,bo@guests.example,8,Soundcheck Package\nCy,Ng,cy@guests.example,4,Soundcheck Package",
  );
  await page.locator("input[type=file]").setInputFiles({ name: "guests.csv", mimeType: "text/csv", buffer });
  await pressInDialog(page, "OK");
  await page.getByText("2 recipients loaded").waitFor();
  // The shortage is worked out over the whole file and shown before anything is issued.
  await page.getByText("Soundcheck Package (requested 12, available 10)").waitFor();
  // Pressed first without the override, to show that the warning alone doesn't let the tickets
  // through. The same dialog then issues all 12 once the override is set.
  await pressInDialog(page, "Issue Tickets");
  await page.getByText("Insufficient stock for selected ticket").waitFor();
  await page.getByText("Override stock levels", { exact: true }).click();
  await pressInDialog(page, "Issue Tickets");
  await page.getByText("Issued 12 tickets for The Velvet Foxes").waitFor();
});

test("quick actions send a message, import a pixel and lead to other pages", async () => {
  const page = await dashboard.openSignedIn("/");
  await startAction(page, "Send Message", "Harvest Supper");
  await page.getByRole("textbox", { name: "Message" }).fill("Thank you for coming.");
  await page.getByText("This message is not for marketing").click();
  await pressInDialog(page, "Send Email");
  // The form's button only leads to a review. The second button has the same name, so it is looked
  // for inside the review dialog.
  await page.getByRole("dialog", { name: "Review Email" }).getByRole("button", { name: "Send Email" }).click();
  await page.getByText("Your email is on its way").waitFor();

  await startAction(page, "Import Network Pixel", "Lantern Hall");
  // The whole snippet is pasted, and the page has to take the ID out of the load call: C4ABC is
  // what the list shows below.
  await page.getByLabel("Paste the pixel code").fill("<script>ttq.load('C4ABC')</script>");
  await pressInDialog(page, "Import pixel");
  await page.getByRole("listitem").filter({ hasText: "Pixel ID C4ABC" }).waitFor();
  await pressInDialog(page, "Done");

  await startAction(page, "View Orders", "Harvest Supper");
  await page.waitForURL("**/event/107/orders");
  expect(dashboard.problems).toEqual([]);
});

test("an event that is pinned leads the upcoming ones; an unverified admin can't send messages from the home", async () => {
  const { world } = dashboard.server;
  const email = "unverified@lanternhall.example";
  // Same rights as any admin of brand 10 once joined, but with no verification on the account,
  // which is the one thing that blocks sending.
  const { id } = world.users.create({ ...world.users.find("1")!, email, verifyInfo: null });
  joinTeam(world, id, "brand", "10", "admin");
  // A pin's id is the user's id, a slash and the event's id, so this pins event 109 for this user
  // alone. Added before the sign-in, it counts from the first load.
  pins(world).add({ id: `${id}/109` });
  const page = await dashboard.openSignedIn("/", { email });
  await section(page, "Quick Actions").getByRole("button", { name: "Send Message" }).waitFor();
  expect((await cardNames(section(page, "Your upcoming events")))[0]).toBe("Live from the Lantern");
  // The button is shown to an unverified admin as well. Pressing it opens an explanation rather
  // than the choice of an event.
  await section(page, "Quick Actions").getByRole("button", { name: "Send Message" }).click();
  await page.getByRole("dialog", { name: "Verified accounts only" }).waitFor();
});

test("a promoter sees only published events, and copies their link", async () => {
  const page = await dashboard.openSignedIn("/", { email: "ines@promoters.example" });
  // The page needs leave to write to the clipboard, and the test to read from it.
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await startAction(page, "Copy Varivuvi Link", "The Velvet Foxes");
  await pressInDialog(page, "Copy link");
  await page.getByText("Varivuvi link copied!").waitFor();
  const { url, world } = dashboard.server;
  // Built from the event's own slug, so it follows the data. The promoter's part is the ref at the
  // end, and the comparison is exact, so a link without it fails.
  const link = `${url}/_outside/shop/event/${world.events.find("102")!.slug}?ref=3`;
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(link);
  await page.keyboard.press("Escape");
  // Read over the whole page and compared in full, so an unpublished event among the cards would
  // fail the test.
  expect(await cardNames(page)).toEqual(["Winter Lights: Opening Night", "The Velvet Foxes"]);
  // An unpublished event can still be picked in the quick action, but gives a notice instead of a
  // link.
  await startAction(page, "Copy Varivuvi Link", "Makers' Market");
  await page.getByText("This event isn't published yet").waitFor();
});

test("support writes, changes and deletes an event's internal note", async () => {
  const page = await dashboard.openSignedIn("/event/102/notes", { email: "priya@kestrune.example" });
  const note = page.getByRole("textbox", { name: "Note" });
  // Works while the table holds one note: with two, the locator would match two buttons and the
  // click would be refused.
  const fromRow = async (entry: string) => {
    await page.getByRole("row").getByRole("button", { name: "More actions" }).click();
    await page.getByRole("menuitem", { name: entry }).click();
  };
  await page.getByRole("button", { name: "Create Note" }).click();
  await note.fill("Curfew at 11");
  await pressInDialog(page, "Create Note");
  await fromRow("Edit Note");
  // Adds to what the form already holds, so "Curfew at 11" becomes "Curfew at 11:30" only if the
  // saved text was filled in for editing.
  await note.fill(`${await note.inputValue()}:30`);
  await pressInDialog(page, "Update Note");
  await page.getByRole("row").getByText("Curfew at 11:30").waitFor();
  await fromRow("Delete Note");
  await pressInDialog(page, "Delete Note");
  await expect.poll(() => page.getByText("Curfew").count(), soon).toBe(0);
});
