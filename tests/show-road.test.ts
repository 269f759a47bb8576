// A festival's last weeks: it sells through its website and a post, its show is called, and its act is paid. Its producer
// gets about by clicking, and every page that names a sale, a fee or an incident says the same.
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";
import {
  dialogOf,
  expectFigures,
  finish,
  follow,
  goHome,
  goTo,
  letterTo,
  openTab,
  PATIENCE,
  pick,
  rowOf,
  shows,
  type,
} from "./getting-about.ts";
import { answer, press } from "./ticketsPage.ts";

const dashboard = useDashboard();

const [FESTIVAL, ACT, INCIDENT] = ["Winter Lights: Opening Night", "Mira Solberg", "A guest slipped at the cloakroom"];

test("a festival sells, runs and pays its act, and every page reads the same", { timeout: 400_000 }, async () => {
  // The fixed locale and the wide window matter to the steps below: amounts and dates are compared
  // as text, and links are looked for in the desktop layout.
  const context = await dashboard.browser.newContext({
    viewport: { width: 1440, height: 900 },
    locale: "en-GB",
    reducedMotion: "reduce",
  });
  const producer = await dashboard.openSignedIn("/", { context });
  // Shares the producer's context but is a tab of its own, so the fan's page and the mailbox can
  // be visited while the producer's page stays where it is.
  const outside = await context.newPage();
  const phone = await dashboard.openSignedIn("/event/101/management/now-and-next", {
    email: "talia@lanternhall.example",
    width: 380,
  });
  for (const page of [producer, outside, phone]) page.setDefaultTimeout(PATIENCE);

  // The steps build on one another and must keep this order. Each goes on from the page where the
  // last one ended, unless it opens the festival or the home page itself, and the later figures
  // include the earlier sales and payments.
  await openFestival(producer);
  await sellThroughWebsite(producer);
  await sellThroughPost(producer, outside);
  await readSales(producer);
  await callShow(producer, phone);
  await handleIncident(producer);
  await payAct(producer, outside);
  await readMoney(producer);
  // Checked once at the end, so a problem on any page along the road fails the test.
  expect(dashboard.problems).toEqual([]);
});

async function openFestival(page: Page) {
  await goHome(page, "Events");
  await page.getByRole("main").getByRole("link", { name: FESTIVAL }).first().click();
}

/**
 * Needs the event's operations to be open already.
 */
async function openSection(page: Page, group: string, name: string) {
  const sections = page.getByRole("navigation", { name: "Operations" });
  await sections.waitFor();
  const link = sections.getByRole("link", { name: new RegExp(`^${name}`) });
  // isVisible answers at once without waiting, hence the wait for the navigation above. A link
  // hidden in a folded group is reached by opening the group; pressing the button of an open one
  // could fold it.
  if (!(await link.isVisible())) await sections.getByRole("button", { name: new RegExp(`^${group}`) }).click();
  await link.click();
  await page.getByRole("heading", { name, exact: true, level: 1 }).waitFor();
}

/** As somebody at the shop that is open. */
async function buy(shop: Pick<Page, "getByRole">, firstName: string, ticket: RegExp, count: string) {
  // Only getByRole is used, so the shop can be a whole page or a frame within one. One buyer
  // orders inside the website's iframe, the other on the page behind the post.
  await shop.getByRole("spinbutton", { name: ticket }).fill(count);
  await shop.getByRole("textbox", { name: "First name" }).fill(firstName);
  await shop.getByRole("textbox", { name: "Email" }).fill(`${firstName.toLowerCase()}@post.example`);
  await shop.getByRole("button", { name: "Buy" }).click();
  await shop.getByRole("heading", { name: /^Order/ }).waitFor();
}

async function sellThroughWebsite(page: Page) {
  await goTo(page, "Website");
  await press(page, "Build it myself");
  await press(page, "Publish");
  await answer(page, "Publish");
  await dialogOf(page).getByText("Your website is live").waitFor();
  const link = dialogOf(page).getByRole("link", { name: "Open website" });
  // Waiting starts together with the click, since the new tab could otherwise open before anybody
  // listens for it.
  const [site] = await Promise.all([page.context().waitForEvent("page"), link.click()]);
  await buy(site.frameLocator("iframe"), "Wilma", /^General Admission/, "2");
  await site.close();
  await finish(page, "Done");
}

async function sellThroughPost(page: Page, outside: Page) {
  await goHome(page, "Brands");
  await page
    .getByRole("main")
    .getByRole("link", { name: /Lantern Hall/ })
    .click();
  await goTo(page, "Social", "Social Content");
  await press(page, "New post");
  const post = dialogOf(page);
  await post.getByRole("checkbox", { name: /@lanternhall\) · Facebook/ }).check();
  await pick(page, post, "Post type", "Text post");
  await post.getByRole("radio", { name: "An event", exact: true }).check();
  // The festival's name goes into a pattern, so an option may carry more text than the name alone.
  await pick(page, post, "Event", new RegExp(FESTIVAL));
  await post.getByLabel("Caption").fill("See you under the lanterns.");
  await post.getByRole("radio", { name: "Now" }).check();
  await finish(page, "Publish now");
  await shows(rowOf(page, "See you under the lanterns."), "Published");

  await outside.goto(`${dashboard.server.url}/_outside/social/2?fan=pete.road`);
  // The shop is entered through the post's own link. That is what later gives this order the
  // traffic source "facebook".
  await press(outside.getByRole("article").filter({ hasText: "See you under the lanterns." }), "Open the ticket link");
  await buy(outside, "Pete", /^Balcony/, "1");
}

/**
 * Starts by opening the festival again, because the post was written under the brand.
 */
async function readSales(page: Page) {
  await openFestival(page);
  await goTo(page, "Interact", "Orders");
  for (const [buyer, source, total] of [
    ["Pete", "facebook", "£32.50"],
    ["Wilma", "website", "£48.00"],
  ] as const) {
    await rowOf(page, buyer).getByText(buyer).first().click();
    await expectFigures(dialogOf(page), { "Traffic source": source, "Order Total": total });
    // Only the first order is closed. The website order stays open, as the refund below works in
    // its dialog.
    if (buyer === "Pete") await finish(page, "Close");
  }
  await answer(page, "Refund");
  // Two tickets for £48.00 are £24.00 each. With one box unchecked the button offers £24.00, and
  // £24.00 remains as the order's total.
  await dialogOf(page).getByRole("checkbox").last().uncheck();
  await answer(page, "Refund £24.00");
  await expectFigures(page, { "Order Total": "£24.00" });
  await finish(page, "Close");

  await goTo(page, "Statistics", "Traffic");
  await openTab(page, "Campaigns");
  // The campaign has to show the takings after the refund, £24.00 and not £48.00.
  await shows(rowOf(page, "website"), "£24.00");
}

async function callShow(page: Page, phone: Page) {
  await goTo(page, "Event Operations");
  await openSection(page, "Show days", "Now and next");
  // Picks a day whose label has no "·" in it.
  await pick(page, page, "Day", /^[^·]+$/);
  const day = page.getByRole("combobox", { name: "Day" });
  // The label changes a moment after the choice, and the date must not be read from the old one.
  await expect.poll(() => day.innerText()).not.toContain("·");
  // The phone writes the same day in American English.
  const [date] = /\d+/.exec(await day.innerText())!;
  // Only the day's number is shared by both ways of writing a date. The word boundaries keep a 4
  // from matching 14 or 24.
  await pick(phone, phone, "Day", new RegExp(`\\b${date}\\b`));
  const hall = (at: Page) => at.getByRole("region", { name: "Main Hall" });
  await hall(phone).getByText("Sound check: Orchid & Iron").first().waitFor();
  // Phone and desktop take turns on the same cue. The last press is made on the phone, so the
  // final text on the desktop proves that the change has travelled there.
  await press(hall(phone), "Standby");
  await press(hall(page), "Go live");
  await press(hall(phone), "Done");
  await shows(hall(page), "Done: Sound check: Orchid & Iron");
}

async function handleIncident(page: Page) {
  // Relies on callShow having left the page at "Now and next".
  await press(page, "Report an incident");
  await type(dialogOf(page), { "Where did it happen?": "Cloakroom", "Who is handling it": "Callum Reid" });
  await dialogOf(page).getByLabel("What happened?").fill(INCIDENT);
  await press(dialogOf(page), "Medium");
  await finish(page, "Report incident");
  await shows(page.getByRole("listitem").filter({ hasText: INCIDENT }), "Cloakroom · Callum Reid", "New");
  await follow(page.getByRole("main"), INCIDENT);
  // An incident is first resolved and then closed, both in the dialog that the link has opened.
  for (const step of ["Mark resolved", "Close incident"]) await press(dialogOf(page), step);
  await dialogOf(page).getByText("Closed").first().waitFor();
  await finish(page, "Close");
}

/** The bank asks for the code that it has sent. */
async function confirm(page: Page, outside: Page) {
  const check = page.getByRole("dialog", { name: "Authenticate to continue" });
  await check.waitFor();
  // The letter is read in the other tab, because leaving the producer's page would lose the open
  // check.
  await outside.goto(`${dashboard.server.url}/_outside`);
  const letter = await letterTo(outside, "mara@lanternhall.example");
  await check.getByLabel("Security code").fill(await letter.locator("code").innerText());
  await press(check, "Verify");
  // The check must be gone before the caller reads the page behind it.
  await check.waitFor({ state: "detached" });
}

async function payAct(page: Page, outside: Page) {
  await openSection(page, "Programme", "Contracts");
  await openTab(page, "Payments due");
  // The act has more than one entry here, and the first one is paid.
  await page.getByRole("article", { name: ACT }).first().getByRole("link", { name: "Pay with Zeviz" }).click();
  await pick(page, dialogOf(page), "Recipient", /Nadia Rahman/);
  await finish(page, "Add");
  await press(page, "Pay selected");
  for (const step of ["Review payments", "Prepare batch", "Review and send"]) await press(page, step);
  await answer(page, "Send 1 payment");
  // Sending alone isn't enough: the payment shows as "Paid" only after the code has been
  // confirmed.
  await confirm(page, outside);
  await shows(rowOf(page, "Nadia Rahman"), "Paid", "£325.00");
}

async function readMoney(page: Page) {
  await openFestival(page);
  await goTo(page, "Event Operations");
  await openSection(page, "Programme", "Contracts");
  await openTab(page, "Payments due");
  await openTab(page, "Everything");
  // The paid entry is looked up under "Everything", where it is the last of the act's entries.
  await shows(page.getByRole("article", { name: ACT }).last(), "Paid", "£325.00");
  await openSection(page, "Planning and money", "Budget");
  // Like the amounts below, these are fixed texts that hold for the demo data after the payment,
  // so a changed amount in an earlier step can surface here.
  await shows(rowOf(page, "Artists"), "£10,325.00", "£5,725.00");

  await goHome(page, "Brands");
  await page
    .getByRole("main")
    .getByRole("link", { name: /Lantern Hall/ })
    .click();
  await goTo(page, "Event Operations");
  await openTab(page, "Spend");
  await openTab(page, "Next 3 months");
  await shows(rowOf(page, FESTIVAL), "£6,414.50");
  await openTab(page, "Settlements");
  await press(page, "Settle a show");
  await pick(page, dialogOf(page), "Event", new RegExp(FESTIVAL));
  // The settlement is started from the brand's side, and its dialog must list the act's cost as a
  // negative amount.
  await answer(page, "Start the settlement");
  await shows(page.getByRole("dialog", { name: FESTIVAL }), ACT, "-£650.00");
}
