// A new organiser's first event, from signing up to the money in the bank. Everybody gets about by clicking, and one
// sale is followed through every screen that shows it.
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { DAY } from "../local-api/clock.ts";
import { useDashboard } from "./dashboard.ts";
import { button, field, typeDate } from "./event-form.ts";
import {
  dialogOf,
  expectFigures,
  findWarehouse,
  finish,
  follow,
  goHome,
  goTo,
  letterTo,
  letTimePass,
  linkIn,
  openedBy,
  openTab,
  PATIENCE,
  pick,
  rowOf,
  shows,
  type,
  visit,
} from "./getting-about.ts";
import { answer, press } from "./ticketsPage.ts";

const dashboard = useDashboard({ isDemo: true });

const [BRAND, EVENT] = ["Hale House", "Harbour Songs"];
const ORGANISER = { email: "robin@halehouse.example", firstName: "Robin", lastName: "Hale" };
const PROMOTER = { email: "kit@street.example", firstName: "Kit", lastName: "Marlow" };
const BUYER = "ada@post.example";

// Three seats at £25.00 less 10 %, one of them refunded. The booking fee is 5 %, the promoter's commission 20 %.
const SOLD = { net: "£67.50", fees: "£3.39", paid: "£70.89" };
/**
 * One of three equal seats: £67.50 / 3.
 */
const REFUNDED = "£22.50";
/**
 * Two seats remain at £22.50 each. The fee is rounded per ticket: 5 % of £22.50 is £1.125, so
 * £1.13. Three of them make the £3.39 above, and two added to £45.00 make £47.26. The commission
 * is 20 % of the net £45.00.
 */
const KEPT = { net: "£45.00", gross: "£47.26", commission: "£9.00" };

// The steps share one world and a few open pages, and many begin on the screen or in the dialog
// where the one before ended. They can't be reordered or run alone, and a failure in one ends the
// whole road.
test(
  "a new organiser sells an event and is paid, and every screen shows the same sale",
  { timeout: 600_000 },
  async () => {
    const organiser = await dashboard.open("/", { width: 1440, height: 900 });
    const outside = await dashboard.open("/_outside");
    organiser.setDefaultTimeout(PATIENCE);

    await signUp(organiser, outside);
    await connectPayments(organiser);
    // Switches on commission and banking, which the steps for the bank account and the promoters
    // go on to use.
    await haveFeaturesSwitchedOn(organiser, outside);
    await createEvent(organiser);
    await addSeats(organiser);
    await designTicket(organiser);
    await openBankAccount(organiser, outside);
    await addPromoCode(organiser);
    // The commission has to be set up before the first sale, because a changed default counts only
    // for sales from then on.
    const invitation = await invitePromoters(organiser);
    await publish(organiser);

    const promoter = await dashboard.open(pathOf(invitation));
    // The buyer arrives by the promoter's own link, which is what credits the sale to Kit Marlow.
    const buyer = await dashboard.open(pathOf(await joinAsPromoter(promoter)));
    await buyThreeSeats(buyer);
    await findOrder(organiser);
    await refundOneTicket(organiser);
    await verifyIdentity(organiser);
    await writeToBuyers(organiser, outside);
    // Comes after the refund, because one of the two scans expects the refunded ticket to be
    // turned away.
    await scanAtDoor(buyer, organiser);
    await readPerformance(organiser);

    // The event was set two days ahead, so these nine days leave it well behind. The assistant is
    // later expected to say that it is over.
    await letTimePass(outside, "A week", "A day", "A day");
    await createStatement(organiser, promoter);
    await seeMoneyInBank(organiser);
    await askAssistant(organiser);
    expect(dashboard.problems).toEqual([]);
  },
);

async function signUp(page: Page, outside: Page) {
  await follow(page, "Sign up");
  await page.getByLabel(/I organi[sz]e events/).check();
  await page.getByLabel("Email").fill(ORGANISER.email);
  await press(page, "Continue");
  await fillAccount(page, ORGANISER);
  await press(page, "Create account");
  // The letter is looked for only once the form asks for its code.
  await page.getByLabel("Code").waitFor();
  const letter = await letterTo(outside, ORGANISER.email);
  await page.getByLabel("Code").fill(await letter.locator("code").innerText());
  await press(page, "Continue");

  await page.getByLabel("Brand name").fill(BRAND);
  await page.getByLabel("Legal entity").fill("Hale House Ltd");
  await findWarehouse(page, "Address");
  await press(page, "Create brand");
}

async function connectPayments(page: Page) {
  const consent = await openedBy(page, "Connect Stripe");
  // The click doesn't wait for any navigation that it starts in the consent window. The
  // organiser's own page carries on.
  await button(consent, "Allow").click({ noWaitAfter: true });
  await press(page, "Finish");
  await page.getByText("Your first event starts here").waitFor();
}

async function haveFeaturesSwitchedOn(page: Page, outside: Page) {
  await visit(outside, "Platform staff");
  const brand = outside.getByRole("form", { name: BRAND });
  for (const feature of ["commission", "banking"]) {
    await press(brand, `Switch on ${feature}`);
    // Each feature has to show as switched on before the next press and before the organiser's
    // page is reloaded to pick both up.
    await brand.getByText(`Has ${feature}`).waitFor();
  }
  await page.reload();
}

async function createEvent(page: Page) {
  await follow(page, "Create Event");
  await press(page, "Start from scratch");
  await field(page, "Event Name").fill(EVENT);
  // Counted from the world's clock, not the machine's, because `letTimePass` moves the world on by
  // itself.
  const day = new Date(dashboard.server.world.now().getTime() + 2 * DAY);
  await typeDate(page.getByLabel("Start Date"), day.toLocaleDateString("en-GB", { dateStyle: "long" }));
  await pick(page, page, "Event Type", "Concert");
  await findWarehouse(page, "Find a venue");
  await press(page, "Next step");
  // Both steps have a button called "Next step". Without this wait, the second press could hit the
  // first step's button again.
  await page.getByText("Reward sharing").waitFor();
  await press(page, "Next step");

  await press(page, "Add ticket type");
  await type(dialogOf(page), { Name: "Stalls" });
  await dialogOf(page)
    .getByLabel(/^Price/)
    .fill("25");
  // The same number as the seats that the seat map is later expected to offer.
  await dialogOf(page).getByLabel("Max number of sales").fill("48");
  await finish(page, "Create Ticket Type");
  await press(page, "Create Event");
  await page.getByRole("heading", { name: "Details", exact: true }).waitFor();
}

async function addSeats(page: Page) {
  await goTo(page, "Edit", "Tickets");
  await press(page, "Create Seat Map");
  await type(dialogOf(page), { Name: "Warehouse" });
  await press(page, "Open seat map creator");
  const creator = page.frameLocator("#seat_map_view");
  await creator.getByLabel("Section name").click();
  await creator.getByLabel("Section name").fill("Floor");
  for (const name of ["Add section", "Save and exit"]) await creator.getByRole("button", { name }).click();
  // The creator has to be gone before the dialog beneath it is saved.
  await page.locator("#seat_map_view").waitFor({ state: "detached" });
  await finish(page, "Save");

  await page.getByText("edit a ticket type and choose its seat map").waitFor();
  // The ticket type is older than the seat map, so it is edited to be tied to it. Only then is the
  // map put to use for the event.
  await press(page, "Edit Stalls");
  await pick(page, dialogOf(page), "Seat map", "Warehouse");
  await finish(page, /^Save|^Update/);
  await press(page, "Use the seat map");
  await goTo(page, "Edit", "Seat Map");
  // `\s*` allows for the number and its word standing in separate elements, with or without a line
  // break between them.
  await shows(page.getByRole("main"), /48\s*Available/);
}

async function designTicket(page: Page) {
  await goTo(page, "Edit", "Settings");
  await follow(page, "Open your ticket designs");
  await press(page, "New design");
  await dialogOf(page).getByRole("button", { name: /^Bold/ }).click();
  await answer(page, "Create design");
  await page.getByText("Used by 1 event").waitFor();
}

async function openBankAccount(page: Page, outside: Page) {
  await goTo(page, "Zeviz");
  await type(page, { "Business name": "Hale House Ltd" });
  await pick(page, page, "Business structure", "Company");
  // The three roles have the same name fields, so each is filled within its own group.
  for (const role of ["Legal representative", "Controlling person", "Main owner"])
    await type(page.getByRole("group", { name: role }), { "First name": "Robin", "Last name": "Hale" });
  await type(page, { "Share of the business (%)": "100" });
  for (const name of ["Account terms", "Privacy notice"]) await page.getByRole("checkbox", { name }).check();
  await press(page, "Open account");

  // The identity check takes two rounds with the same form. After each, a minute passes in the
  // world and the page is reloaded, and the button has then changed from "Start" to "Continue" for
  // the second round.
  for (const round of ["Start identity check", "Continue identity check"]) {
    await press(page, round);
    const bank = dialogOf(page).frameLocator("iframe");
    for (const at of [0, 1]) await bank.getByRole("textbox").nth(at).fill("12345678");
    await bank.getByRole("button", { name: "Send to the bank" }).click();
    // The frame's dialog has to close by itself before time moves on and the reload comes.
    await dialogOf(page).waitFor({ state: "detached" });
    await letTimePass(outside, "A minute");
    await page.reload();
  }
  await expectFigures(page, { "Available in GBP": "£0.00" });
}

async function addPromoCode(page: Page) {
  // The bank account lies outside the event, so the way back leads over the home page.
  await openEvent(page);
  await goTo(page, "Marketing", "Promotions");
  await press(page, "Create promotion");
  await type(dialogOf(page), { Description: "Friends of the house", "Promo codes": "FRIENDS" });
  await press(page, "Add code");
  await type(page, { Percentage: "10" });
  await page.getByRole("checkbox", { name: "Stalls" }).check();
  await finish(page, "Create promotion");
  await shows(rowOf(page, "FRIENDS"), "10% off");
}

/** Gives the link by which promoters join. */
async function invitePromoters(page: Page): Promise<string> {
  await goTo(page, "Edit", "Team");
  await openTab(page, "Commission");
  await press(page, "Create structure");
  await type(dialogOf(page), { Name: "Street team", Percentage: "20" });
  await finish(page, "Create structure");
  await press(page, "Change default");
  await pick(page, dialogOf(page), "Commission", /Street team/);
  await answer(page, "Save default");
  // The first "Save default" brings up this notice and leaves the dialog open. The second press,
  // in `finish`, confirms it.
  await page.getByText("It counts for sales from now on.").waitFor();
  await finish(page, "Save default");

  await openTab(page, "Team");
  await press(page, "Invite Promoters");
  // The link is read while its dialog is still open.
  const link = await linkIn(page);
  await finish(page, "Close");
  return link;
}

async function publish(page: Page) {
  await press(page, "Publish");
  // The price with its booking fee: £25.00 plus 5 %, £1.25.
  await shows(rowOf(dialogOf(page), "Stalls"), "£26.25");
  await finish(page, "Publish");
}

/** Gives the link that credits its sales to the promoter. */
async function joinAsPromoter(page: Page): Promise<string> {
  await page.getByLabel("Email").fill(PROMOTER.email);
  await press(page, "Continue");
  await fillAccount(page, PROMOTER);
  await press(page, "Create account and join");
  await page.getByRole("button", { name: /Copy your promoter link/ }).click();
  await dialogOf(page).getByRole("button", { name: EVENT }).click();
  return linkIn(page);
}

async function buyThreeSeats(page: Page) {
  // The field's name holds the price, so finding it also checks that buyers see the fee included
  // before any discount.
  await page.getByRole("spinbutton", { name: "Stalls £26.25, fee included" }).fill("3");
  await type(page, { "First name": "Ada", Email: BUYER, "Promo code": "FRIENDS" });
  await press(page, "Buy");
  // £67.50 + £3.39 = £70.89. "Floor A3" is the last of the three seats, and the one that is
  // refunded later.
  await shows(page.getByRole("article"), `${SOLD.paid}, paid`, `${SOLD.net} + ${SOLD.fees} booking fees`, "Floor A3");
}

async function findOrder(page: Page) {
  await goTo(page, "Interact", "Orders");
  await page.getByRole("searchbox").fill(BUYER);
  await shows(rowOf(page, "Ada Ashby"), SOLD.net);
  // Leaves the order's dialog open, where `refundOneTicket` goes on.
  await rowOf(page, "Ada Ashby").getByText("Ada Ashby").click();
  await expectFigures(dialogOf(page), { "Order Total": SOLD.net, "Discount code": "FRIENDS" });
  await shows(dialogOf(page), "Kit Marlow");
}

async function refundOneTicket(page: Page) {
  await answer(page, "Refund");
  // With A1 and A2 unticked, only A3 is refunded, and the button below has to name the price of
  // that single seat.
  for (const name of ["Floor A1", "Floor A2"]) await page.getByRole("checkbox", { name }).uncheck();
  await answer(page, `Refund ${REFUNDED}`);
  await expectFigures(page, { "Order Total": KEPT.net });
  // The refund's dialog lies over the order's. It has to be gone first, so that "Close" goes to
  // the order.
  await page.getByRole("dialog", { name: /^Refund/ }).waitFor({ state: "detached" });
  await finish(page, "Close");
  await shows(rowOf(page, "Ada Ashby"), KEPT.net, "1 refunded");
}

async function verifyIdentity(page: Page) {
  await press(page, "Messaging");
  // Messaging first asks for proof of identity, so this has to be done before `writeToBuyers` can
  // send anything.
  await follow(dialogOf(page), "Verify your identity");
  const check = await openedBy(page, "Verify my identity");
  await press(check, "Confirm my identity");
  await check.getByText("Your identity is confirmed").waitFor();
  await check.close();
  await page.getByText("Back to where you were").click();
}

async function writeToBuyers(page: Page, outside: Page) {
  await goTo(page, "Interact", "Messaging");
  await press(page, "New email");
  await press(page.getByRole("listitem", { name: "See you soon" }), "Use this");
  // Three tickets were bought and one was refunded, but they belong to one buyer, so one person is
  // reached.
  await page.getByText("Reaches 1 person").waitFor();
  await press(page, "Send now");
  await finish(page, "Send now");
  await page.getByText("Robin Hale sent this on").waitFor();
  await shows(await letterTo(outside, BUYER), `See you soon: ${EVENT}`);
}

async function scanAtDoor(door: Page, page: Page) {
  // The buyer's page shows a seat and its code as "Floor A3: code", and the part after the colon
  // is what the door needs.
  const codeOf = async (seat: string) => (await door.getByText(seat).innerText()).split(": ")[1]!;
  // Both codes are read here, before the buyer's page is left for the door. The refunded A3 is
  // refused, and A1 is let in.
  const scans = [
    [await codeOf("Floor A3"), "This ticket isn't valid"],
    [await codeOf("Floor A1"), "Checked in: Ada Ashby"],
  ] as const;
  await follow(door, "Go to the door");
  for (const [code, outcome] of scans) {
    await type(door, { "Ticket code": code });
    await press(door, "Scan");
    await shows(door.getByRole("status"), outcome);
  }
  await goTo(page, "Interact", "Check-in");
  // A2 is never scanned and A3 no longer counts as sold, which makes one arrival of two.
  await shows(page.getByRole("region", { name: "Arrivals", exact: true }), /1\s*of 2 sold/);
}

async function readPerformance(page: Page) {
  await goTo(page, "Edit", "Seat Map");
  // Of the 48 seats, two are still sold. The refunded one is on offer again, hence 46 and not 45.
  await shows(page.getByRole("main"), /46\s*Available\s*2\s*Sold/);
  await goTo(page, "Marketing", "Promotions");
  await shows(rowOf(page, "FRIENDS"), KEPT.net);

  await goTo(page, "Statistics", "Performance");
  const summary = { "Tickets sold": "2", "Net revenue": KEPT.net, "Gross revenue": KEPT.gross };
  await expectFigures(page.getByRole("region", { name: "Summary" }), summary);
  // Tab on the left, the row expected under it on the right. The single order makes each breakdown
  // show the same totals.
  const breakdowns = { "Ticket types": "Stalls", Promoters: "Kit Marlow", "Promo codes": "FRIENDS" };
  for (const [tab, name] of Object.entries(breakdowns)) {
    await openTab(page, tab);
    await shows(rowOf(page, name), KEPT.net, KEPT.gross);
  }

  await goHome(page, "Events");
  await shows(page.getByRole("article", { name: EVENT }), KEPT.net);
  // Goes from the event up to its brand, where the same sale has to turn up in the brand's own
  // statistics.
  await follow(page.getByRole("article", { name: EVENT }), BRAND);
  await goTo(page, "Statistics", "Performance");
  await shows(rowOf(page, EVENT), KEPT.net, KEPT.gross);
  await goTo(page, "Statistics", "Customers");
  await shows(rowOf(page, "Ada Ashby"), KEPT.net);
  await goTo(page, "Statistics", "Promoters");
  await shows(rowOf(page, "Event teams only"), "Kit Marlow", KEPT.net);
}

async function createStatement(page: Page, promoter: Page) {
  await goTo(page, "Edit", "Team");
  await openTab(page, "Commission");
  await shows(rowOf(page, "Kit Marlow"), KEPT.commission);
  await page.getByRole("main").getByRole("link", { name: "Payouts", exact: true }).click();
  // The event is marked as ready before the statements are made, and its commission is checked on
  // the way: 20 % of £45.00 is £9.00.
  await follow(page, "Mark events ready");
  await rowOf(page, EVENT).click();
  await shows(dialogOf(page), KEPT.commission);
  await answer(page, "Mark ready to pay");
  await page.getByText("Marked by Robin Hale").waitFor();
  await finish(page, "Close");

  await page.getByRole("tab", { name: "People" }).click();
  await page.getByRole("checkbox", { name: "Choose Kit Marlow" }).check();
  await press(page, "Create statements");
  // The button on the page opens a dialog whose own button has the same name, so the second press
  // goes to the dialog.
  await answer(page, "Create statements");
  await dialogOf(page).getByRole("button", { name: /^Open/ }).click();
  await expectFigures(page.getByRole("dialog", { name: "Kit Marlow's statement" }), { Commission: KEPT.commission });
  await finish(page, "Close");

  // The promoter's page has been open since before the sale, so it is loaded anew to show the
  // commission.
  await promoter.reload();
  await goHome(promoter, "My Commission");
  await shows(rowOf(promoter, EVENT), KEPT.commission);
}

async function seeMoneyInBank(page: Page) {
  // The page's cache goes by the browser's clock, for which no week has passed.
  await page.reload();
  await goTo(page, "Zeviz");
  // Buyers have paid into the organiser's own account at Stripe.
  await expectFigures(page, { "Available in GBP": "£0.00" });
  await goTo(page, "Zeviz", "Events");
  await shows(rowOf(page, EVENT), "Paid to you directly");
  await follow(page.getByRole("main"), EVENT);
  // The refund is listed separately and is already off what was earned: £67.50 less £22.50 is
  // £45.00.
  await expectFigures(page, { Refunds: `-${REFUNDED}`, Earned: KEPT.net, "Paid out to you": KEPT.net });
  await follow(page, "See sales in detail");
  await expectFigures(page.getByRole("region", { name: "Summary" }), { "Net revenue": KEPT.net });
}

async function askAssistant(page: Page) {
  await press(page, "Orin assistant");
  // The answer is held against the earlier screens: two tickets left after the refund, one scanned
  // at the door, £45.00 kept.
  await press(page, "How did it go?");
  await shows(
    page.getByRole("log"),
    `${EVENT} is over`,
    "Tickets sold in all: 2",
    "Checked in: 1",
    `Revenue in all: ${KEPT.net}`,
  );
}

/**
 * Turns a full link into the path that `dashboard.open` is given. A link to another host would
 * come back unchanged. Being a `const` below the test, it can be used only once the module has
 * been evaluated, as it is when the test runs.
 */
const pathOf = (link: string) => link.replace(dashboard.server.url, "");

async function openEvent(page: Page) {
  await goHome(page, "Home");
  await follow(page.getByRole("region", { name: "Your upcoming events" }), EVENT);
}

/**
 * Takes anybody with the organiser's shape, so it serves the promoter too. The email isn't filled
 * here, because both forms ask for it a step earlier.
 */
async function fillAccount(page: Page, { firstName, lastName }: typeof ORGANISER) {
  await type(page, { "First name": firstName, "Last name": lastName });
  // `getByLabel("Password")` would match "Confirm password" as well, since it looks for part of a
  // label and ignores case.
  await field(page, "Password").fill("open sesame");
  await page.getByLabel("Confirm password").fill("open sesame");
}
