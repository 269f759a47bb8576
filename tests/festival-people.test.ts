// A festival's people and traders on their way to the gate. Its producer works at a desk, and everybody else from the
// link that they were sent, on a phone.
import type { BrowserContext, Page } from "playwright-core";
import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";
import {
  dialogOf,
  finish,
  follow,
  goTo,
  letterTo,
  openSection,
  openTab,
  PATIENCE,
  pick,
  rowOf,
  shows,
  type,
} from "./getting-about.ts";
import { answer, press } from "./ticketsPage.ts";

const dashboard = useDashboard();

/**
 * These names are typed into forms once and then used to find rows, dialogs and boxes again, and
 * the addresses pick out the letters in the mailbox.
 */
const RIGGER = { name: "Nell Ashby", email: "nell@riggers.example" };
const TRADER = { business: "Marrow & Pine", name: "Orla Finch", email: "orla@marrowpine.example" };

test(
  "a rigger and a trader are taken on, answer from their links, and get their passes at a desk without a connection",
  { timeout: 400_000 },
  async () => {
    // Two contexts keep cookies, clipboard rights and connection apart: the phone is not signed
    // in, and it can go offline while the desk stays connected.
    const [atDesk, onPhone] = await Promise.all([contextOf(1440), contextOf(380)]);
    const producer = await dashboard.openSignedIn("/", { context: atDesk });
    const phone = await onPhone.newPage();
    for (const page of [producer, phone]) page.setDefaultTimeout(PATIENCE);

    await follow(producer.getByRole("region", { name: "Your upcoming events" }), "Winter Lights: Opening Night");
    await goTo(producer, "Event Operations");
    // The order matters from here on. The shift needs a crew member, the invoice needs a placed
    // trader, and the passes are drawn from the lists that hold both people.
    await hireRigger(producer);
    await confirmShift(producer, phone);
    await takeApplication(producer, phone);
    await invoiceTrader(producer, phone);
    await givePasses(producer);
    await handOutPasses(producer, phone);
    expect(dashboard.problems).toEqual([]);
  },
);

/**
 * The British locale settles how times and sums are written. Clipboard access is granted because
 * the application link is copied at the desk and read back by script.
 */
const contextOf = (width: number): Promise<BrowserContext> =>
  dashboard.browser.newContext({
    viewport: { width, height: 900 },
    locale: "en-GB",
    reducedMotion: "reduce",
    permissions: ["clipboard-read", "clipboard-write"],
  });

/**
 * Leaves the phone on the page with the letters, so a caller may ignore the result and look for a
 * link there itself.
 */
async function mailbox(phone: Page, email: string) {
  await phone.goto(`${dashboard.server.url}/_outside`);
  return letterTo(phone, email);
}

async function hireRigger(page: Page) {
  await openSection(page, "People and passes", "Crew");
  await press(page, "Add crew member");
  await type(dialogOf(page), { Name: RIGGER.name, Role: "Rigger", Email: RIGGER.email });
  await finish(page, "Save");

  await openSection(page, "People and passes", "Shifts");
  await press(page, "Add shift");
  for (const [name, value] of Object.entries({ Role: "Rigger", Starts: "08:00", Ends: "18:00" })) {
    await dialogOf(page).getByRole("combobox", { name }).fill(value);
    await page.keyboard.press("Tab");
  }
  await finish(page, "Add shift");
  // The saved shift is opened again from its row, since people are added to a shift that exists
  // already.
  await rowOf(page, "Rigger").click();
  await press(dialogOf(page), "Add people");
  // Whoever does the work comes first.
  await shows(dialogOf(page).getByRole("listitem").first(), RIGGER.name, "Role matches");
  // Taking the first box is right only because the line above has established that the first item
  // is the rigger.
  await dialogOf(page).getByRole("checkbox").first().check();
  await answer(page, "Add 1 person");
  await shows(dialogOf(page), `${RIGGER.name} Invited`);
  await finish(page, "Close");
  await press(page, "Send everyone their shifts");
  // The pattern leaves the number of recipients open.
  await finish(page, /^Email \d/);
}

/**
 * Follows the link in the letter that hireRigger caused. The desk page isn't reloaded afterwards,
 * so the confirmation has to show up there by itself.
 */
async function confirmShift(page: Page, phone: Page) {
  await (await mailbox(phone, RIGGER.email)).getByRole("link").click();
  await shows(phone.getByRole("main"), "Hi Nell", "08:00–18:00");
  await press(phone, "Confirm");
  await phone.getByRole("radio", { name: "Behind the Quay Room bar" }).check();
  await press(phone, "Send your answers");
  await phone.getByText("Done", { exact: true }).waitFor();
  await rowOf(page, "Rigger").click();
  await shows(dialogOf(page), `${RIGGER.name} Confirmed`);
  await finish(page, "Close");
}

async function takeApplication(page: Page, phone: Page) {
  await openSection(page, "Site and traders", "Traders");
  await press(page, "Set up trading");
  await answer(page, "Open applications");
  await answer(page, "Copy the application link");
  // The link is read from the clipboard inside the desk's page and opened on the phone, which
  // proves that the copied text works for somebody without an account.
  await phone.goto(await page.evaluate(() => navigator.clipboard.readText()));
  await type(phone, {
    "Business name": TRADER.business,
    "What you sell": "Flatbreads",
    "Your name": TRADER.name,
    Email: TRADER.email,
    "Trestle table · £12.00": "2",
  });
  await pick(phone, phone, "Kind of trader", "Food");
  await pick(phone, phone, "Pitch fee", /^Food pitch/);
  await press(phone, "Send application");
  await phone.getByText("Your application is with the event team").waitFor();

  // The dialog with the link is still open at the desk and would cover the list of traders.
  await finish(page, "Close");
  await rowOf(page, TRADER.business).click();
  const trader = page.getByRole("dialog", { name: TRADER.business, exact: true });
  // Two tables at £12.00 make £24.00, which with the pitch at £250.00 comes to £274.00. The
  // invoice is later split from this sum.
  await shows(trader, "Food pitch, 3 × 3 m £250.00", "Trestle table × 2 £24.00");
  await press(trader, "Approve");
  await answer(page, "Approve");
  await pick(page, trader, "Pitch to give them", "Pitch A5");
  await press(trader, `Place ${TRADER.business} on Pitch A5`);
  // The trader's dialog stays open here on purpose: invoiceTrader carries on in it.
  await shows(trader, "On Pitch A5 in Food yard");
}

/**
 * Expects the trader's dialog to be open at the desk, and closes it at the end so that the next
 * step can use the menus.
 */
async function invoiceTrader(page: Page, phone: Page) {
  const trader = page.getByRole("dialog", { name: TRADER.business, exact: true });
  await press(trader, "Send invoice");
  await shows(trader, /Deposit T-\d+ · Due .* £50.00 To pay/);
  // Called for the visit alone; the link is then looked up on the whole page.
  await mailbox(phone, TRADER.email);
  await phone.getByRole("link", { name: "Your trader page" }).first().click();
  await shows(phone.getByRole("main"), "Pitch A5 in Food yard", "Deposit: £50.00");
  await follow(phone, "Pay");
  await press(phone, "Pay £50.00");
  // Of £274.00 the deposit took £50.00, which leaves £224.00. The dialog must show this without a
  // reload once the phone has paid.
  await shows(trader, "Part paid", /Balance T-\d+ · Due .* £224.00 To pay/);
  await press(trader, "Close");
}

async function givePasses(page: Page) {
  await openSection(page, "People and passes", "Accreditation");
  await openTab(page, "Set-up");
  // The pass type has to exist before it can be picked for the people below.
  await press(page, "Add a pass type");
  await type(dialogOf(page), { Name: "Build" });
  await finish(page, "Add a pass type");
  await openTab(page, "Passes");
  await press(page, "Add from your lists");
  await pick(page, dialogOf(page), "Pass type", "Build");
  for (const { name } of [RIGGER, TRADER]) await dialogOf(page).getByRole("checkbox", { name }).check();
  await finish(page, "Add 2 passes");
  // The boxes ticked before were in the dialog. These belong to the list of passes, and decide
  // which ones are issued.
  for (const { name } of [RIGGER, TRADER]) await page.getByRole("checkbox", { name }).check();
  await press(page, "Issue 2 passes");
  await answer(page, "Issue 2 passes");
  await dialogOf(page).getByText("2 passes issued").waitFor();
  await finish(page, "Done");
}

async function handOutPasses(page: Page, phone: Page) {
  await openSection(page, "Show days", "Desks");
  await press(page, "Share a link: Hand-out desk");
  await type(dialogOf(page), { "Who uses it, or where?": "Yard gate" });
  await answer(page, "Make the link");
  // The address is read while the dialog still shows it, and the dialog is closed only after the
  // phone has opened it.
  await phone.goto(
    await dialogOf(page)
      .getByText(/\/desk\//)
      .innerText(),
  );
  await finish(page, "Done");

  // Searches as a scanner or a typist would, with Enter at the end. The card it returns is a
  // locator, so it may not be on the page yet.
  const find = async (name: string) => {
    await phone.getByLabel("Scan a code or enter a name").fill(name);
    await phone.keyboard.press("Enter");
    return phone.getByRole("article", { name });
  };
  await press(await find(RIGGER.name), "Hand over");
  await phone.getByText(`${RIGGER.name} has their pass.`).waitFor();
  const card = await find(TRADER.name);
  // The card must have arrived while there is still a connection; going offline earlier could cut
  // off the search itself.
  await card.waitFor();
  // Applies to the phone's context alone.
  await phone.context().setOffline(true);
  await press(card, "Hand over");
  await phone.getByText("Saved on this device", { exact: true }).waitFor();
  await phone.context().setOffline(false);
  // Just one is counted, because the rigger's pass was handed over online.
  await phone.getByText("All sent: 1. Nothing is waiting.").waitFor();

  await openSection(page, "People and passes", "Accreditation");
  // The desk must end up with both, including the one that waited on the phone.
  for (const { name } of [RIGGER, TRADER]) await shows(rowOf(page, name), "Build", "Handed over");
}
