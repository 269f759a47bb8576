/*
 * Drives the banking home as a user would, with screens opened against a local API whose data
 * lives in a `World`. Tests that need a special starting point change the world before opening the
 * screen; those about a colleague's change alter it afterwards, while the screen still holds the
 * earlier data. Results are checked on the screen, and where it matters also in the world's stores
 * or in the requests that were sent. Amounts in the stores are in minor units, so £800 is 80,000.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { findSecurityCheck, passSecurityCheck } from "@/test/bank";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { purchaseOrders } from "../../../local-api/artists/deals.ts";
import { batches, createBatch, orderOf } from "../../../local-api/banking/batches.ts";
import { payees } from "../../../local-api/banking/home/payee-rows.ts";
import { invoices } from "../../../local-api/banking/invoices.ts";
import { globalAccounts } from "../../../local-api/banking/money/global-accounts.ts";
import { payments, sendPayment } from "../../../local-api/banking/payments.ts";
import { checkReadsToo } from "../../../local-api/banking/security.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { decide, proposalsQuery } from "./proposals/proposal";

const BANK = "/brand/10/banking";
const findCard = (name: string) => screen.findByRole("article", { name });
const findRow = (name: RegExp) => screen.findByRole("row", { name });

test("every balance is broken down, the largest first, as soon as its account is open", async () => {
  const world = new World();
  // An account that is open but has received nothing: it must still get a row, with a zero
  // balance.
  const row = { brandId: "10", country: "AU", currency: "AUD", methods: ["LOCAL"], openedAt: 0 };
  globalAccounts(world).create(row);
  await openScreen(`${BANK}/overview`, { world });
  const table = await screen.findByRole("table", { name: "Cash balance breakdown" });
  // Skips the header row. The first three characters of each remaining row are its currency code.
  const [, ...rows] = within(table).getAllByRole("row");
  expect(rows.map(({ textContent }) => textContent?.slice(0, 3))).toEqual(["GBP", "EUR", "USD", "JPY", "AUD"]);
  expect(rows.at(-1)!.textContent).toContain("A$0.00");
});

test("one proposal is accepted with changes and undone, another dismissed", async () => {
  const { world, sent } = await openScreen(`${BANK}/overview`);
  await press("Change first", await findCard("Pay a supplier invoice"));
  await fill({ Amount: "800" }, await findDialog());
  await press("Accept with changes", await findDialog());
  await screen.findByText(/Accepted: Pay a supplier invoice. No money has moved yet/);
  // Accepting prepares a batch, which is read from the store because the message on the screen
  // doesn't show its amount or recipient.
  const batch = batches(world).all().at(-1)!;
  expect(batch.items).toMatchObject([{ amount: 80_000, beneficiaryId: "ben_2" }]);

  await press("Undo: Pay a supplier invoice");
  await findCard("Pay a supplier invoice");
  // Undoing marks the batch as cancelled; the same object is still at hand to check.
  expect(batch.cancelled).toBeDefined();

  // The first press opens the dialog, the second confirms in it.
  await press("Dismiss", await findCard("Settle with an artist"));
  await press("Dismiss", await findDialog());
  await screen.findByText("Dismissed: Settle with an artist");
  // One request was sent, and it names the version of the proposal that the decision was based on.
  expect(sent("/dismiss")).toEqual([{ expected_version: 1 }]);
});

test("a deposit becomes a draft invoice with the changed message, which undoing takes away", async () => {
  const { world } = await openScreen(`${BANK}/overview`);
  await press("Change first", await findCard("Ask for a deposit"));
  await fill({ Message: "For 3 March" }, await findDialog());
  await press("Accept with changes", await findDialog());
  await screen.findByText(/Accepted: Ask for a deposit/);
  const invoice = invoices(world).all().at(-1)!;
  // The amount wasn't touched and stays at £300, while the edited message becomes the memo.
  expect(invoice).toMatchObject({ status: "DRAFT", memo: "For 3 March", lines: [{ amount: 30_000 }] });

  await press("Undo: Ask for a deposit");
  await screen.findByText("Undone: Ask for a deposit");
  await findCard("Ask for a deposit");
  // Unlike the cancelled batch above, the draft is gone from the store after undoing.
  expect(invoices(world).find(invoice.id)).toBeUndefined();
});

test("help that is left to automation is carried out, and can be undone", async () => {
  await openScreen(`${BANK}/overview`);
  await findCard("Add card spend to a budget");
  await press("Settings");
  await choose("Add card spend to a budget", "Do it for me");
  // Nobody pressed accept: the changed setting alone carries out the waiting proposal. Its card
  // gives way to an entry that can be undone.
  await screen.findByRole("button", { name: "Undo: Add card spend to a budget" });
  expect(screen.queryByRole("article", { name: "Add card spend to a budget" })).toBeNull();
});

test("a payment that may be waiting is shown once the user has chosen to pass the security check", async () => {
  const world = new World();
  const sent = payments(world).all().at(-1)!;
  // Puts the latest payment in an unfinished state before the screen opens, so the first reads
  // already find it.
  Object.assign(sent, { status: "PROCESSING", createdBy: USERS.owner.id });
  // Makes reading ask for the security check as well, so the screen meets it on opening.
  checkReadsToo(world);
  await openScreen(`${BANK}/overview`, { world });
  // Closing the check must not be a dead end: the button pressed next brings it back, and the
  // payment's link appears after it is passed.
  await press("Cancel", await findSecurityCheck());
  await press("Confirm it's you");
  await passSecurityCheck(world);
  const link = await screen.findByRole("link", { name: "Check payment" });
  expect(link.getAttribute("href")).toBe(`${BANK}/transfers?transfer=${sent.id}`);
});

test("a proposal that changed meanwhile isn't carried out, and shows its new figures", async () => {
  const { world } = await openScreen(`${BANK}/overview`);
  const card = await findCard("Pay people after an event");
  // Changes a payee after the card was drawn, so the card and the dialog still hold the earlier
  // figures when the user confirms.
  payees(world).change("4", { amount: 30_000 });
  await press("Prepare payments", card);
  await press("Prepare payments", await findDialog());
  await screen.findByText(/This suggestion changed a moment ago/);
  await within(card).findByText("£950.00");
  // A seventh batch would mean that the outdated proposal had been carried out.
  expect(batches(world).all()).toHaveLength(6);
});

test("a suggested payee is added, and one whose payment came back is reopened", async () => {
  const world = new World();
  const items = [{ payeeIds: ["2"], beneficiaryId: "ben_12", amount: 18_500, currency: "GBP", purpose: "supplier" }];
  // Prepared but not yet paid, which the page first shows as a link to the payment on its way.
  const batch = createBatch(world, { brandId: "10", eventId: "101", name: "Print", preparedBy: USERS.owner.id, items });
  world.events.change("101", { flagCancelled: true });
  const { user } = await openScreen(`${BANK}/events/101`, { world });
  await screen.findByRole("link", { name: /^A payment is prepared or on its way/ });
  // The payment is sent once that first state has been seen. Moving the world's clock on by five
  // seconds gives it time to come back before the row is looked for again.
  batch.items[0]!.paymentId = sendPayment(world, orderOf(batch, batch.items[0]!)).id;
  world.clock.advance(5000);

  await press("Add The Saltmarsh Choir, Deposit");
  await within(await findDialog()).findByText("Your event is cancelled");
  await fill({ Amount: "1750" }, await findDialog());
  await press("Add", await findDialog());
  await findRow(/The Saltmarsh Choir.*£1,750.00/);
  // Once the payee is on the list, the same suggestion must not be offered a second time.
  expect(screen.queryByRole("button", { name: "Add The Saltmarsh Choir, Deposit" })).toBeNull();

  await user.click(within(await findRow(/Old Market Print.*didn't go through/)).getByRole("button"));
  // The failed row offers the way back by its menu, after which it counts as still to pay.
  await user.click(await screen.findByRole("menuitem", { name: "Mark as still to pay" }));
  await findRow(/Old Market Print.*To pay/);
});

test("a suggested payee isn't listed with what a colleague has corrected since", async () => {
  const { world } = await openScreen(`${BANK}/events/101`);
  await press("Add Harbour Catering, Purchase order");
  const dialog = await findDialog();
  // The order is corrected while the dialog is open. The first press on Add therefore meets a
  // conflict, and just the press after loading the new version adds the row, at 24,000 cents or
  // £240.00.
  purchaseOrders(world).change("3", { total_cents: 24_000 });
  await press("Add", dialog);
  await press("Load their version", dialog);
  await press("Add", dialog);
  await screen.findByRole("row", { name: /Harbour Catering.*£240.00/ });
});

test("whoever comes to pay one thing that an event owes finds it filled in, and ready to pay once it is added", async () => {
  // The `owed` parameter in the address opens the dialog by itself, with the deposit's details
  // filled in.
  await openScreen(`${BANK}/events/101?owed=deposit-4`);
  const dialog = await findDialog();
  expect(within(dialog).getByRole("textbox", { name: "Name" })).toHaveProperty("value", "Mira Solberg");
  await choose("Recipient", /Brightwire/, dialog);
  await press("Add", dialog);
  await findRow(/Mira Solberg.*£325.00/);
  // The new row is selected without a click, so the user can go straight on to paying.
  await screen.findByText("1 person selected");
});

test("what is owed in pounds isn't listed as so many euros for an account that takes those", async () => {
  await openScreen(`${BANK}/events/101?owed=deposit-4`);
  const dialog = await findDialog();
  const amount = within(dialog).getByRole("textbox", { name: "Amount" });
  await choose("Recipient", /Klangwerk/, dialog);
  within(dialog).getByText("£325.00 is owed. Enter how much that is in EUR.");
  // £325.00 must not turn into €325.00, so the field is emptied and the hint says what is owed.
  expect(amount).toHaveProperty("value", "");
  // Back at a recipient paid in pounds, the amount owed is valid again and returns. Choosing euros
  // by hand empties the field just as the euro recipient did.
  await choose("Recipient", /Brightwire/, dialog);
  expect(amount).toHaveProperty("value", "325.00");
  await choose("Currency", /EUR/, dialog);
  expect(amount).toHaveProperty("value", "");
});

test("pounds typed for somebody whom nothing suggests don't become so many euros either", async () => {
  await openScreen(`${BANK}/events/101`);
  await press("Add someone");
  const dialog = await findDialog();
  // Here no owed amount is known to the form; the figure was typed before the recipient's currency
  // was.
  await fill({ Amount: "1250" }, dialog);
  await choose("Recipient", /Klangwerk/, dialog);
  expect(within(dialog).getByRole("textbox", { name: "Amount" })).toHaveProperty("value", "");
});

test("an overdue task is resolved with a note", async () => {
  await openScreen(`${BANK}/action-center`);
  await press(/An event's payout is late/);
  await press("Resolve task");
  await fill({ "What was done": "Chased the provider" });
  await press("Resolve task", await screen.findByRole("dialog", { name: "Resolve this task?" }));
  await screen.findByText("Resolved late");
  // Waits, because the task may leave the list a moment after the dialog has reported the result.
  await waitFor(() => expect(screen.queryByLabelText(/payout is late. How serious/)).toBeNull());
});

test("an admin is neither shown the tasks nor are they read", async () => {
  const { sent } = await openScreen(`${BANK}/overview`, { as: USERS.admin });
  // Waiting for this text first matters: checked earlier, the absence of requests could merely
  // mean that the page hadn't got that far.
  await screen.findByText("Nothing is waiting for you.");
  expect(sent("action-center")).toEqual([]);
});

test("a recurring payment that an admin has set up waits for the owner", async () => {
  await openScreen(`${BANK}/overview`);
  await screen.findByText("1 recurring payment is waiting for approval.");
});

test("staff accept only what moves no money", async () => {
  await openScreen(`${BANK}/overview`, { as: USERS.platformStaff });
  // The card itself is visible to staff; what is missing is the button that would prepare a
  // payment.
  expect(within(await findCard("Pay a supplier invoice")).queryByText("Prepare payment")).toBeNull();
  await press("Add to budget");
  await screen.findByText(/Accepted: Add card spend/);
});

test("after five idle minutes no figure remains", async () => {
  await openScreen(`${BANK}/overview`);
  await findCard("Pay a supplier invoice");
  // The clock stands still six minutes ahead, past the limit of five. The event below makes the
  // page notice at once, without waiting for a timer.
  const later = vi.spyOn(Date, "now").mockReturnValue(Date.now() + 6 * 60_000);
  // Restored even if the test fails, or later tests would run with the frozen time.
  onTestFinished(() => later.mockRestore());
  fireEvent(document, new Event("visibilitychange"));
  await screen.findByText("Zeviz is locked");
  expect(document.body.textContent).not.toContain("£");
});

// Both users can press the switch, and the difference shows after the reason is submitted. `%#`
// puts the case's index in the title, as a user object would read badly there.
test.each([
  [USERS.platformStaff, "Zeviz is on for this brand"],
  [USERS.platformSupport, "Only Kestrune staff with admin access can change this."],
])("staff with admin access switch banking on, and others are told no (%#)", async (as, outcome) => {
  await openScreen("/brand/11/banking/overview", { as });
  await screen.findByText("Zeviz isn't switched on for this brand");
  await press("Switch on");
  await fill({ Reason: "Signed up" }, await findDialog());
  await press("Switch on", await findDialog());
  expect(await screen.findByText(outcome)).toBeTruthy();
});

test("whoever accepts a suggestion that a colleague has dismissed meanwhile reads that it has changed", async () => {
  await openScreen(`${BANK}/overview`);
  const card = await findCard("Pay a supplier invoice");
  const page = { page: 1, pageSize: 20, search: "" };
  const { rows } = await proposalsQuery("10", "proposed").fetchPage(page, new AbortController().signal);
  const proposal = rows.find(({ kind }) => kind === "supplier_invoice")!;
  // Dismisses the proposal directly through the request, as a colleague elsewhere would, so the
  // open screen doesn't learn of it.
  await decide("10", { action: "dismiss", proposal }, { headers: {}, requestId: "" });
  await press("Change first", card);
  await press("Accept with changes", await findDialog());
  await screen.findByText(/^This suggestion changed a moment ago/);
  // The outdated card leaves the page and the dialog closes too, so nothing remains that could be
  // accepted again.
  await waitFor(() => expect(card.isConnected).toBe(false));
  expect(screen.queryByRole("dialog")).toBeNull();
});
