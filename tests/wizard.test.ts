/*
 * Walks the event wizard in a real browser against a local API server, then reads that server's
 * own data, so that a test judges what was stored as well as what the page says. A test opens a
 * signed-in page, picks a template or starts empty, fills in the basics, goes on to the tickets
 * and creates the event or saves a draft. The shared steps have to be called in the wizard's
 * order. The event's name links both sides: it is typed into the page and looked up in the
 * server's world.
 */
import type { Locator, Page } from "playwright-core";
import { expect, it } from "vitest";
import { methodsOf } from "../local-api/banking/payment-methods/methods.ts";
import { createBrand } from "../local-api/brands/brands.ts";
import { USERS } from "../local-api/seed.ts";
import { addOns, ticketTypes } from "../local-api/tickets/inventory.ts";
import { useDashboard } from "./dashboard.ts";
import { button } from "./event-form.ts";

const dashboard = useDashboard();

/**
 * With the brand in the address, a test needn't choose one. The first test opens the bare address
 * to cover that choice.
 */
const FOR_BRAND = "/events/new?brandId=10&displayName=Lantern+Hall";

/**
 * Pass a dialog as `within` when the page behind it has a button of the same name, as with
 * "Publish".
 */
const press = (within: Page | Locator, name: string) => button(within, name).click();
const nameField = (page: Page) => page.getByLabel("Event Name", { exact: true });
/**
 * Finds a ticket's row by its edit button, so the row's other texts, such as "Saved", can then be
 * looked up inside it.
 */
const rowOf = (page: Page, name: string) => page.getByRole("listitem").filter({ has: button(page, `Edit ${name}`) });

/**
 * Reads the world anew at every call, so it can be polled while the server is still working.
 */
const eventsNamed = (name: string) => dashboard.server.world.events.all(({ displayName }) => displayName === name);

/** What the server sells for the one event of that name, as "name price×quantity" in minor units. */
function inventoryOf(name: string): string[] {
  const { world } = dashboard.server;
  // A second event of the same name fails here, which is how the tests notice that something was
  // created twice. Without any event the id is undefined, no row matches and the list is empty.
  const [event, ...twins] = eventsNamed(name);
  expect(twins).toEqual([]);
  const isOfEvent = ({ eventId }: { eventId: string }) => eventId === event?.id;
  // Ticket types come first, then add-ons, and the tests compare the exact order. An add-on
  // without a limit shows as "Parking 500×null".
  return [
    ...ticketTypes(world)
      .all(isOfEvent)
      .map((row) => `${row.displayName} ${row.faceValue}×${row.maxInventory}`),
    ...addOns(world)
      .all(isOfEvent)
      .map((row) => `${row.name} ${row.faceValue}×${row.stock}`),
  ];
}

async function choose(page: Page, field: string, option: string) {
  await page.getByRole("combobox", { name: field }).click();
  await page.getByRole("option", { name: option, exact: true }).click();
}

/**
 * The box has one label before the first message and another after it, so both are accepted.
 * Filling leaves the focus in the box, where Enter then sends the text. Nothing here waits for the
 * answer, so callers do that before they say more.
 */
async function say(page: Page, message: string) {
  await page.getByRole("textbox", { name: /^(Describe your event|Tell Orin)/ }).fill(message);
  await page.keyboard.press("Enter");
}

async function fillBasics(page: Page, name: string) {
  await nameField(page).fill(name);
  await page.getByLabel("Start Date").fill("14 Mar 2099");
  // Enter confirms the typed date before the next field is filled.
  await page.keyboard.press("Enter");
  await page.getByLabel("Venue name").fill("The Old Chapel");
}

async function goOnToTickets(page: Page) {
  await press(page, "Next step");
  // Both steps have a "Next step" button. Without this wait the second press could still hit the
  // first step's button.
  await page.getByText("Reward sharing").waitFor();
  await press(page, "Next step");
  await button(page, "Add ticket type").waitFor();
}

/** The concert template with its two ticket types and a T-shirt, ready to be created. */
async function prepareConcert(name: string, address = FOR_BRAND) {
  const page = await dashboard.openSignedIn(address);
  await press(page, "Use the template Concert");
  await press(page, "Merchandise");
  await press(page, "Use this template");
  await fillBasics(page, name);
  await goOnToTickets(page);
  return page;
}
/**
 * Prices are in minor units, so 2000 is 20.00. The T-shirt comes from pressing "Merchandise";
 * tests that leave this out expect only the first two entries.
 */
const CONCERT = ["Early bird 2000×80", "General admission 2500×320", "T-shirt 2000×100"];

async function detailsPage(page: Page) {
  await page.waitForURL(/\/event\/\d+\/details$/);
  // Taking the problems out while checking them empties the shared list, so what is found here
  // isn't reported again by a later check.
  expect(dashboard.problems.splice(0)).toEqual([]);
}

async function publishAndOpen(page: Page, name: string) {
  await detailsPage(page);
  await press(page, "Publish");
  await press(page.getByRole("dialog"), "Publish");
  // The click returns before the server has stored the change, hence the poll.
  await expect.poll(() => eventsNamed(name)[0]?.status).toBe("published");
  // The public page is another site's, so only its address is taken.
  await page.evaluate(() => {
    // Has to be in place before "View" is pressed, and a reload would undo it. The address goes
    // into an attribute of the body, where a locator can wait for it.
    window.open = (address) => {
      document.body.dataset.opened = String(address);
      return null;
    };
  });
  // On a narrow page "View" is an item of the "Actions" menu, which must be opened first. A width
  // of 380 takes this way, and so does a page without a fixed viewport, as it counts as 0.
  const isPhone = (page.viewportSize()?.width ?? 0) < 768;
  if (isPhone)
    await page
      .getByRole("banner")
      .getByRole("button", { name: /^Actions/ })
      .click();
  await page.getByRole(isPhone ? "menuitem" : "button", { name: /^View/ }).click();
  await page.locator(`body[data-opened$="/event/${eventsNamed(name)[0]?.slug}"]`).waitFor();
}

it("creates an event from a template, once for a double click", async () => {
  const page = await dashboard.openSignedIn("/events/new");
  await choose(page, "Brand", "Lantern Hall");
  // The suggestions depend on the brand, so the template is taken only once they are there.
  await page.getByText("Suggested for your brand", { exact: true }).waitFor();
  await press(page, "Use the template Club night");
  await page.getByLabel("Ticket price").fill("10");
  await press(page, "VIP tables");
  await press(page, "Remove Final release");
  // A quantity of 0 must keep the wizard on this step until it is corrected.
  await page.getByLabel("Quantity of First release").fill("0");
  await press(page, "Use this template");
  await page.getByText('The quantity of "First release" must be at least 1.').waitFor();
  await page.getByLabel("Quantity of First release").fill("50");
  await press(page, "Use this template");

  await fillBasics(page, "Low Tide");
  await page.getByLabel("Find a venue").fill("Kessel");
  // This venue lies in Berlin, so the event changes to euros and to that time zone. The figures
  // stay as typed: 10 pounds become 10 euros.
  await page.getByRole("option", { name: /Kesselhalle/ }).click();
  await goOnToTickets(page);
  await page.getByText("Prices set in GBP were not converted").waitFor();
  // Both clicks land before the page has moved on. Only one event may come of them, which
  // inventoryOf checks.
  await button(page, "Create Event").dblclick();
  await publishAndOpen(page, "Low Tide");

  // The ticket price of 10 arrives as 1000 for the second release and 800 for the first, whose 50
  // is the corrected quantity. The removed final release must not appear.
  expect(inventoryOf("Low Tide")).toEqual(["First release 800×50", "Second release 1000×470", "VIP table 12000×10"]);
  expect(eventsNamed("Low Tide")[0]).toMatchObject({
    ownerId: "10",
    eventType: { clubShow: true },
    minimumAge: 18,
    startDate: "2099-03-14 22:00:00",
    endDate: "2099-03-15 04:00:00",
    timezone: "Europe/Berlin",
    currency: { currency: "EUR" },
    venue: { displayName: "Kesselhalle", city: "Berlin" },
  });
});

it("creates an event from a description, on a phone", async () => {
  const page = await dashboard.openSignedIn(FOR_BRAND, { width: 380 });
  await say(page, "something nice");
  await page.getByText("I could not tell what kind of event this is").waitFor();
  await say(page, "Jazz gig for 200 people, tickets £30 with an early bird, doors at 7pm");
  await page.getByText("I did not use “doors at 7pm”").waitFor();
  await say(page, "add backstage at £80");
  await page.getByText("I updated the list: Backstage.").waitFor();
  // With the early bird gone, general admission has all 200 places. Parking gets a price of 5 but
  // no quantity, which an add-on may lack.
  await say(page, "remove the early bird and add parking at 5");
  await page.getByText("I updated the list: Parking and no Early bird.").waitFor();
  await press(page, "Use this template");
  await fillBasics(page, "Late Jazz");
  await goOnToTickets(page);

  // Backstage was described without a quantity, and a ticket type needs one. The wizard has to ask
  // before it sends anything, so after "Cancel" the server must know no such event.
  await press(page, "Create Event");
  await page.getByText("Some of your ticket types still need details").waitFor();
  await press(page.getByRole("dialog"), "Cancel");
  expect(eventsNamed("Late Jazz")).toEqual([]);
  await press(page, "Finish Backstage: Needs a quantity");
  await page.getByLabel("Max number of sales").fill("10");
  await press(page, "Save changes");
  await press(page, "Create Event");
  await publishAndOpen(page, "Late Jazz");
  expect(inventoryOf("Late Jazz")).toEqual(["General admission 3000×200", "Backstage 8000×10", "Parking 500×null"]);
});

it("creates an event from scratch, with a typed address and a link that was taken", async () => {
  const page = await dashboard.openSignedIn(FOR_BRAND);
  await press(page, "Start from scratch");
  await press(page, "Next step");
  // An empty name holds the wizard on its first step and marks the field.
  await expect.poll(() => nameField(page).getAttribute("aria-invalid")).toBe("true");
  await nameField(page).fill("x".repeat(70));
  expect(await nameField(page).inputValue()).toHaveLength(65);
  await fillBasics(page, "Barn Dance");
  await choose(page, "Event Type", "Festival");
  await page.getByLabel("City").fill("Hebden Bridge");
  // Borrows the link of an event that exists already. Both next steps let it pass; the clash shows
  // at "Create Event", beside the field on the first step, so the way to the tickets is walked
  // again afterwards.
  await page.getByLabel("Link URL").fill(dashboard.server.world.events.find("101")?.slug ?? "");
  await press(page, "Next step");
  // This switch is on the second step, so goOnToTickets, which hurries through it, can't be used
  // here.
  await page.getByLabel("Require ID").click();
  await press(page, "Next step");

  await press(page, "Add ticket type");
  const dialog = page.getByRole("dialog");
  await dialog.getByRole("textbox", { name: "Name" }).fill("Seat");
  await dialog.getByLabel(/^Price/).fill("12.50");
  await dialog.getByLabel("Max number of sales").fill("40");
  await press(dialog, "Create Ticket Type");
  await press(page, "Create Event");
  await page.locator('[data-field-name="slug"]').getByText("This link is already used by another event").waitFor();
  await page.getByLabel("Link URL").fill("barn_dance");
  await goOnToTickets(page);
  await press(page, "Create Event");
  await publishAndOpen(page, "Barn Dance");

  expect(inventoryOf("Barn Dance")).toEqual(["Seat 1250×40"]);
  expect(eventsNamed("Barn Dance")[0]).toMatchObject({
    slug: "barn_dance",
    flagIDRequired: true,
    venue: { city: "Hebden Bridge" },
  });
});

it("goes on with the first step's poster and address behind the later steps", async () => {
  const page = await dashboard.openSignedIn(FOR_BRAND);
  await press(page, "Use the template Concert");
  await press(page, "Use this template");
  let send = () => {};
  // The promise runs its callback at once, so `send` is the real resolver before the route below
  // can be asked for anything.
  const isSent = new Promise<void>((resolve) => (send = resolve));
  // Holds the upload back until `send` is called. The route must stand before the file is chosen.
  await page.route("**/api/uploads", (route) => isSent.then(() => route.fallback()));
  await fillBasics(page, "Large Poster");
  const poster = page.locator("[data-field-name=imageURLs]");
  const picture = {
    name: "poster.svg",
    mimeType: "image/svg+xml",
    buffer: Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="3" height="4"/>'),
  };
  await poster.locator("input[type=file]").setInputFiles(picture);
  await page.getByLabel("City").fill("Glasgow");
  await goOnToTickets(page);
  await press(page, "Create Event");
  await page.getByText("Wait until the file is uploaded").waitFor();
  send();
  // The wizard now shows the tickets, so the first step's picture can only be expected in the
  // document, not in view.
  await poster.locator("img").waitFor({ state: "attached" });
  await press(page, "Create Event");
  await detailsPage(page);
  // The test types no coordinates: the latitude has to come from looking up the city while the
  // later steps are open.
  expect(eventsNamed("Large Poster")[0]).toMatchObject({
    imageURLs: { en: expect.stringContaining("poster") },
    venue: { latitude: expect.any(Number) },
  });
});

it("says what is missing when a create fails half way, and finishes it after a reload", async () => {
  const page = await prepareConcert("Half Way");
  let tries = 0;
  await page.route("**/ticket-type", (route) =>
    ++tries === 2 ? route.fulfill({ status: 500, json: {} }) : route.fallback(),
  );
  await press(page, "Create Event");
  await page.getByText("Still missing: General admission and T-shirt.").waitFor();
  expect(inventoryOf("Half Way")).toEqual(CONCERT.slice(0, 1));
  // The event stays a draft until all its tickets exist, so a half-made one can't pass for
  // finished.
  expect(eventsNamed("Half Way")[0]?.flagDraft).toBe(true);

  await page.reload();
  await rowOf(page, "Early bird").getByText("Saved", { exact: true }).waitFor();
  await rowOf(page, "General admission").getByText("Not saved yet").waitFor();
  await press(page, "Create Event");
  await detailsPage(page);
  expect(inventoryOf("Half Way")).toEqual(CONCERT);
  expect(eventsNamed("Half Way")[0]?.flagDraft).toBe(false);
});

it("makes nothing twice when answers get lost, and keeps what was changed in between", async () => {
  const page = await prepareConcert("Lost Answers");
  for (const path of ["**/api/events/", "**/ticket-type"])
    await page.route(path, (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(page, "Create Event");
  await page.getByText("We couldn't create your event.").waitFor();
  await press(page, "Create Event");
  await page.getByText("Still missing: Early bird").waitFor();

  await press(page, "Edit Early bird");
  await page.getByRole("dialog").getByRole("textbox", { name: "Name" }).fill("First in");
  await press(page, "Save changes");
  await press(page, "Create Event");
  await detailsPage(page);
  // "Early bird" was stored although the page calls it missing. Its new name must land on that
  // same row, so there are three entries and not four.
  expect(inventoryOf("Lost Answers")).toEqual(["First in 2000×80", ...CONCERT.slice(1)]);
});

it("loses nothing by a reload or by going back, and asks before leaving", async () => {
  const page = await dashboard.openSignedIn(FOR_BRAND);
  await say(page, "Pottery class, 12 places, 45 each");
  // Typed but not sent: even this must outlast the reload.
  await page.getByLabel("Tell Orin what to change").fill("half a thought");
  await page.reload();
  expect(await page.getByLabel("Tell Orin what to change").inputValue()).toBe("half a thought");
  await press(page, "Use this template");
  await fillBasics(page, "Clay Day");
  await page.getByLabel("Link URL").fill("my-own-link");
  await page.goBack();
  // Changes the 12 places from the description to 14 after the basics were filled in. The ticket
  // row must show 14 later, and the name and link must still be there.
  await page.getByLabel("How many people?").fill("14");
  await press(page, "Use this template");
  await nameField(page).waitFor();
  await page.reload();
  expect(await nameField(page).inputValue()).toBe("Clay Day");
  await page.goto(new URL(FOR_BRAND, page.url()).href);
  await page.getByText("You have an event waiting to be finished: Clay Day").waitFor();
  await press(page, "Continue");
  await page.getByLabel("Start Date").fill("22 Apr 2099");
  await page.keyboard.press("Enter");
  // A link typed by hand is kept when the date changes.
  expect(await page.getByLabel("Link URL").inputValue()).toBe("my-own-link");
  await goOnToTickets(page);
  await rowOf(page, "Workshop place").getByText("× 14").waitFor();

  await page.getByRole("link", { name: "Home", exact: true }).click();
  await press(page.getByRole("dialog"), "Leave");
  // Going back before the wizard is gone would interrupt the leaving itself.
  await page.locator('[data-walkthrough="wizard-toolbar"]').waitFor({ state: "detached" });
  await page.goBack();
  await nameField(page).waitFor();
  // Whoever confirms "Leave" gives the entries up, so the form comes back empty, unlike after a
  // reload.
  expect(await nameField(page).inputValue()).toBe("");
});

it("saves a draft with its tickets, which can be continued later", async () => {
  const page = await dashboard.openSignedIn(FOR_BRAND);
  await press(page, "Use the template Concert");
  await press(page, "Use this template");
  await press(page, "Save as Draft");
  await page.getByText("Draft saved").waitFor();
  expect(inventoryOf("Untitled event")).toEqual(CONCERT.slice(0, 2));

  await page.reload();
  // Either of the two tells that the wizard is back. Both may be there at once, and a locator that
  // matches two elements throws, hence `first()`.
  await rowOf(page, "Early bird").or(button(page, "Next step")).first().waitFor();
  await page.goto(new URL(FOR_BRAND, page.url()).href);
  await press(page, "Start from scratch");
  expect(await nameField(page).inputValue()).toBe("");
  await nameField(page).fill("Second Show");
  await press(page, "Save as Draft");
  await page.getByText("Draft saved").waitFor();
  // Starting from scratch must make a second draft and leave the first one alone.
  expect([eventsNamed("Untitled event").length, eventsNamed("Second Show").length]).toEqual([1, 1]);

  const later = await dashboard.openSignedIn(`/event/${eventsNamed("Untitled event")[0]?.id}/details`);
  await later.getByRole("link", { name: "Continue step by step" }).click();
  await button(later, "Next step").waitFor();
  await fillBasics(later, "Second Thoughts");
  await goOnToTickets(later);
  await press(later, "Remove Early bird");
  await press(later.getByRole("dialog"), "Delete");
  await rowOf(later, "Early bird").waitFor({ state: "detached" });
  await press(later, "Create Event");
  await publishAndOpen(later, "Second Thoughts");
  // The link follows the final name and date, not the "Untitled event" the draft was first saved
  // as.
  expect(eventsNamed("Second Thoughts")[0]?.slug).toBe("second-thoughts-14mar2099");
  expect(inventoryOf("Second Thoughts")).toEqual(CONCERT.slice(1, 2));
});

it("keeps the figures of saved tickets when a draft moves to Japan, in a browser far from UTC", async () => {
  const first = await prepareConcert("On Tour");
  await press(first, "Save as Draft");
  await first.getByText("Draft saved").waitFor();
  const id = eventsNamed("On Tour")[0]!.id;
  // Changed on the server, not in the wizard. Saving there later must not overwrite it, nor the
  // switch turned below.
  dashboard.server.world.events.change(id, { shortName: "Tour" });

  const context = await dashboard.browser.newContext({ timezoneId: "Asia/Tokyo" });
  const page = await dashboard.openSignedIn(`/events/new?eventId=${id}`, { context });
  await choose(page, "Country", "Japan");
  // A colleague's switch, turned while this page is open.
  dashboard.server.world.events.change(id, { flagIDRequired: true });
  await page.getByLabel("Venue name").fill("Club Nami");
  await goOnToTickets(page);
  // Saved prices keep their figures when the currency changes, so the wizard names the tickets to
  // check. Editing one takes it off this list.
  await page.getByText("check them: Early bird, General admission").waitFor();
  await press(page, "Edit Early bird");
  await page
    .getByRole("dialog")
    .getByLabel(/^Price/)
    .fill("3500");
  await press(page, "Save changes");
  await page.getByText("check them: General admission").waitFor();
  await press(page, "Create Event");
  await detailsPage(page);

  // The yen has no minor unit: 25.00 pounds, stored as 2500, become 25 yen, stored as 25. Only the
  // early bird got a new price.
  expect(inventoryOf("On Tour")).toEqual(["Early bird 3500×80", "General admission 25×320", "T-shirt 20×100"]);
  expect(eventsNamed("On Tour")[0]).toMatchObject({
    shortName: "Tour",
    flagIDRequired: true,
    startDate: expect.stringMatching(/^2099-03-14 19:/),
    timezone: "Asia/Tokyo",
    currency: { currency: "JPY" },
  });
});

it("tells a promoter at the start that they can't create events", async () => {
  const page = await dashboard.openSignedIn(FOR_BRAND, { email: "ines@promoters.example" });
  await page.getByRole("heading", { name: "Your role can’t create events" }).waitFor();
  // Counting doesn't wait, so it means something only after the heading has appeared.
  expect(await button(page, "Start from scratch").count()).toBe(0);
});

it("leads a brand without a payment method to connect one, and then asks no more", async () => {
  const { world } = dashboard.server;
  const values = { displayName: "Side Room", slug: "side-room", country: "uk", currency: "GBP", imageURL: null };
  const brand = createBrand(world, world.users.find(USERS.owner.id)!, values);
  const page = await prepareConcert("First Night", `/events/new?brandId=${brand.id}`);
  const notice = page.getByTestId("wizard-stripe-account-needed");
  // The wait for the new tab has to start before the click, or the tab could open unnoticed.
  const [payments] = await Promise.all([page.context().waitForEvent("page"), notice.getByRole("link").click()]);
  await press(payments, "Add payment method");
  await press(payments, "Continue");
  await payments.frameLocator("iframe[title=Stripe]").getByRole("button", { name: "Agree and submit" }).click();
  await payments.getByText("Default", { exact: true }).waitFor();
  // Without a screen no tab is ever hidden, so the browser doesn't tell of the way back.
  await page.evaluate(() => window.dispatchEvent(new Event("visibilitychange")));
  await notice.waitFor({ state: "detached" });
  // Matching against a list also checks its length, so exactly one method may exist.
  expect(methodsOf(world, brand.id)).toMatchObject([{ is_default: true }]);
});
