/*
 * Drives the budget page as a user would and checks the figures it shows against the local API.
 * Tests that need a special starting point build a `World`, change it through requests or directly
 * in its records, and pass it to `openScreen`. Others let a colleague change the data while a
 * dialog is open. Expected amounts rest on the seeded events, so a change to that data moves the
 * sums here. Absence is checked after something else has appeared, because a page that is still
 * loading would pass as well.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import * as csv from "@/kernel/downloads/csv";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { artists } from "../../../local-api/artists/artists.ts";
import { USERS } from "../../../local-api/seed.ts";
import { shopPathOf } from "../../../local-api/outside/checkout.ts";
import { convert, toMoneyText, totalsOf } from "../../../local-api/sales/figures.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { placeOrder } from "../../../local-api/sales/writes.ts";
import { createApi } from "../../../local-api/server.ts";
import { raiseTraderInvoice } from "../../../local-api/site/traders/invoices.ts";
import { traders } from "../../../local-api/site/traders.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { budgetActuals } from "../../../local-api/workspace/budget.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/event/101/management/budget";
/**
 * Looks the region up at every call, and confines the search to it so that the same amount in a
 * table row doesn't match.
 */
const figures = async () => within(await screen.findByRole("region", { name: "Budget" }));
/**
 * A row's accessible name is made from its cells, so one pattern can span several columns, such as
 * a section's name and its amount.
 */
const row = (name: RegExp) => screen.findByRole("row", { name });

// The planned cost raises the total from £17,345 to £17,345 + £12,000 = £29,345. The invoice of
// €92 then counts as £80 among the actuals.
test("a planned cost and an invoice in euros count in the figures and in both views", async () => {
  await openScreen(PAGE);
  await (await figures()).findByText("£17,345.00");

  await press("Add line item");
  const added = await findDialog();
  await fill({ "What is the cost for?": "Fireworks", Amount: "12,000" }, added);
  await choose("Section", "Hospitality", added);
  await press("Save", added);
  await (await figures()).findByText("£29,345.00");
  await row(/Hospitality.*£12,720\.00/);

  await userEvent.click(within(await row(/Hospitality/)).getByText("Hospitality"));
  await press("Record a cost");
  const recorded = await findDialog();
  // Yen have no cents.
  await choose("Currency", /^JPY/, recorded);
  // The amount is typed while yen is chosen and the currency changed afterwards; it must still be
  // saved as 92 euros, not as a figure scaled by the yen's digits.
  await fill({ "What was the cost for?": "Crackers, invoice 7", Amount: "92.00" }, recorded);
  await choose("Currency", /^EUR/, recorded);
  await press("Save cost", recorded);
  await row(/Hospitality.*£80\.00/);
  // With £5,400 that contracts say was paid to artists.
  await (await figures()).findByText(/^Actual £6,169\.50 · .* for estimated lines$/);
  // More was earned so far than spent, whatever was planned.
  await (await figures()).findByText(/^Projected deficit · Actual: £/);
  // The estimate and the actual stand in one row; the £5,400 comes from contracts, as nobody
  // recorded it in this test.
  await row(/Artists.*£10,325\.00.*£5,400\.00/);

  await userEvent.click(screen.getByRole("tab", { name: "Lines" }));
  await row(/Fireworks.*£12,000\.00/);
  // The other view has to come to the same total as the sections did above.
  expect((await row(/^Total/)).textContent).toContain("£29,345.00");
});

test("sales are compared with what was planned of them, and count once", async () => {
  await openScreen("/event/102/management/budget");
  await (await figures()).findByText(/^Actual £2,321\.40 · no estimate to compare/);

  await press("Add line item");
  const added = await findDialog();
  await choose("Section", "Ticket sales", added);
  await fill({ "What is the income for?": "Tickets", Amount: "12,000" }, added);
  await press("Save", added);
  await (await figures()).findByText(/^Actual £2,321\.40 · £9,678\.60 below/);
  expect((await row(/^Ticket sales/)).textContent).toContain("£12,000.00");

  await press(/actions/i, await row(/^Ticket sales/));
  await userEvent.click(await screen.findByRole("menuitem", { name: "Set an estimate" }));
  const estimate = await findDialog();
  // The section's own estimate takes the place of what its line comes to: 15,000 - 2,321.40 =
  // £12,678.60 below, not a comparison with £27,000.
  await fill({ Amount: "15,000" }, estimate);
  await press("Save", estimate);
  await (await figures()).findByText(/^Actual £2,321\.40 · £12,678\.60 below/);
  expect((await row(/^Ticket sales/)).textContent).toContain("£15,000.00");
});

test("sales without any planned costs aren't called a surplus", async () => {
  const world = new World();
  const buyer = { firstName: "Ida", lastName: "Holm", email: "ida@post.example" };
  placeOrder(world, world.events.find("103")!, { buyer, tickets: [{ typeId: "231", quantity: 1 }] });
  await openScreen("/event/103/management/budget", { world });
  await (await figures()).findByText(/^Actual £.* · no estimate to compare$/);
  // The awaited summary above shows that the sales have loaded, so a surplus would be on the page
  // by now if there were one.
  expect(screen.queryByText(/surplus/)).toBeNull();
});

test("an event that sells only at the door says that its budget leaves these sales out", async () => {
  const world = new World();
  const buyer = { firstName: "Ida", lastName: "Holm", email: "ida@post.example" };
  // The same purchase as in the test before, but at the door. `as const` keeps the channel a
  // literal type instead of a plain string.
  const sale = { buyer, channel: "boxOffice" as const, tickets: [{ typeId: "231", quantity: 1 }] };
  placeOrder(world, world.events.find("103")!, sale);
  await openScreen("/event/103/management/budget", { world });
  expect(await (await figures()).findAllByText(/without the box office$/)).toHaveLength(2);
});

// The type is chosen before the section on purpose: picking a section of costs afterwards mustn't
// turn the line back into a cost. The row then shows £5,440.50 as revenue, £2,340.50 of it from
// this line.
test("a line that was chosen as an income stays one, whatever section it goes into", async () => {
  await openScreen(PAGE);
  await press("Add line item");
  const dialog = await findDialog();
  await choose("Type", "Income", dialog);
  await choose("Section", "Hospitality", dialog);
  await fill({ "What is the income for?": "Bar takings", Amount: "2,340.50" }, dialog);
  await press("Save", dialog);
  await waitFor(async () => expect((await row(/Hospitality/)).textContent).toContain("£5,440.50 revenue"));
});

// Of the £10,325 that the artists' row shows in the first test, £900 + £125 = £1,025 falls away,
// which leaves £9,300. The £5,400 already paid must not shrink along with it.
test("an act that was taken off after its deposit is owed no more, and the deposit stays paid", async () => {
  const world = new World();
  await signIn(USERS.owner, world).delete("event/101/talent-bookings/2");
  await openScreen(PAGE, { world });
  // Without its balance of £900 and its per diem of £125.
  expect((await row(/Artists.*£5,400\.00/)).textContent).toContain("£9,300.00");
});

// Both cases set the deposit and the balance to 0, so the agreed terms no longer mention the
// deposit. Its payment has to be found without them, even where the fee is now in EUR or is
// nothing.
test.each([
  ["agreed without one, in another currency", { fee_currency: "EUR" }],
  ["waived", { fee_amount_cents: 0 }],
])("a deposit that was paid stays paid once the fee is %s", async (_, change) => {
  const world = new World();
  const terms = { deposit_amount_cents: 0, balance_amount_cents: 0, ...change };
  await signIn(USERS.owner, world).patch("event/101/talent-bookings/2", terms);
  await openScreen(PAGE, { world });
  // The row may be drawn before its payments have loaded, so its text is read again until the
  // amount is there.
  await waitFor(async () => expect((await row(/Artists/)).textContent).toContain("£5,400.00"));
});

test("a deposit that was paid stays paid once the act is taken off and booked again", async () => {
  const world = new World();
  const owner = signIn(USERS.owner, world);
  // Read before the deletion, so that the act can be booked again under the same name and for the
  // same fee, though as a new booking.
  const { display_name, fee_amount_cents } = artists(world).find("2")!;
  await owner.delete("event/101/talent-bookings/2");
  await owner.post("event/101/talent-bookings", { display_name, fee_amount_cents });
  await openScreen(PAGE, { world });
  const budget = await screen.findByRole("region", { name: "Budget" });
  // This is the £6,169.50 of the first test without its invoice of £80. A deposit lost with the
  // old booking, or counted for both, would change the sum.
  await waitFor(() => expect(budget.textContent).toContain("Actual £6,089.50 · £5,219.20 under"));
});

test("the plan's file adds up to the page", async () => {
  // Takes the place of the download, so nothing is saved and the rows can be read from the call.
  const save = vi.spyOn(csv, "downloadCsv").mockImplementation(() => {});
  await openScreen(PAGE);
  const page = await screen.findByRole("region", { name: "Budget" });
  await press("Download CSV");
  type Row = { type: string; entry: string; description: string; amount: number; currency: string; note: string };
  const [, ...rows] = save.mock.lastCall![0] as Row[];
  // A section's planned rows come before its actual ones, so the last match is the recorded sales
  // if there are both.
  expect(rows.findLast(({ description }) => description === "Ticket Sales")?.note).toBe("without the box office");
  for (const entry of ["Planned", "Actual"])
    for (const type of ["Cost", "Income"]) {
      const own = rows.filter((each) => each.entry === entry && each.type === type);
      // The file holds decimal amounts while `convert` works in cents, hence the factor of 100.
      // Each row is converted from its own currency before it is added.
      const sum = own.reduce((total, { amount, currency }) => total + convert(amount * 100, currency, "GBP"), 0);
      // Actual sums are looked for with the word in front, so that an equal amount elsewhere on
      // the page doesn't pass for them.
      expect(page.textContent).toContain((entry === "Actual" ? "Actual " : "") + toMoneyText(sum, "GBP"));
    }
});

test("ticket sales are those of the ledger, a purchase at the shop included", async () => {
  const world = new World();
  const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "2" });
  // Buys two tickets by posting the shop's form, without signing in, so the order takes the same
  // way as a buyer's.
  await createApi(world).request(shopPathOf(world.events.find("101")!), { method: "POST", body });
  // Read after the purchase, so that it is among the orders. Sales at the door are taken out
  // because the budget leaves them out too.
  const online = salesOf(world, "101").orders.filter(({ channel }) => channel !== "boxOffice");
  await openScreen(`${PAGE}?view=lines&source=auto`, { world });
  const sold = ["Ticket Sales", "Add-on Sales"].map(async (name) => {
    const { textContent } = await row(new RegExp(`^${name}`));
    // Payment plans leave some of it still to be paid.
    expect(textContent).not.toContain("paid");
    // Takes the first amount in the row and turns it back into cents, "£1,234.50" into 123450.
    // Rounding is needed because a product such as 19.99 * 100 falls just short of 1999.
    const [amount = ""] = /£[\d,.]+/.exec(textContent) ?? [];
    return Math.round(Number(amount.replaceAll(/[£,]/g, "")) * 100);
  });
  const [tickets = 0, addOns = 0] = await Promise.all(sold);
  // Compared as one sum, since the ledger's revenue covers tickets and add-ons together.
  expect(tickets + addOns).toBe(totalsOf(online, "GBP").revenue);
});

test("what a trader owes of their sales is planned income, as in the settlement", async () => {
  const world = new World();
  const [trader] = traders(world).all(({ eventId, status }) => eventId === "101" && status === "confirmed");
  // The amount is in cents, so the trader owes £150.00, which is part of the £3,042.00 expected in
  // the row.
  raiseTraderInvoice(world, trader!, { purpose: "sales_share", amount_cents: 15_000, currency: "GBP" });
  await openScreen(PAGE, { world });
  expect((await row(/^Traders/)).textContent).toContain("£3,042.00");
});

// Two kinds of failure are told apart. A refusal with status 403 leaves the figure out without a
// word, while a read that merely failed is reported and can be tried again.
test("money that is committed says so when it can't be read, and comes with the next try", async () => {
  await openScreen("/event/101/management/budget", {
    before: ({ failNext }) => failNext("GET /api/event/101/contracts/context", { status: 403 }),
  });
  // Waits for another part of the page first; otherwise the missing text would prove nothing.
  await screen.findByText("By currency");
  expect(screen.queryByText(/committed/)).toBeNull();
  await openScreen("/event/101/management/budget", {
    // Two reads fail before one succeeds, so the message has time to appear and the button then
    // brings the figure.
    before: ({ failNext }) => failNext("GET /api/event/101/contracts/context", { times: 2 }),
  });
  await screen.findByText(/committed money didn't load/);
  await press("Try again");
  await screen.findByText("Money committed");
});

// In the first round the two edits touch different fields, so saving keeps both the note and the
// colleague's £2,600. In the second both change the amount, and the user's £2,500 wins over £2,700
// once they have said so.
test("whoever edits a line is told what a colleague has changed in it, and overwrites only their own part", async () => {
  const { world } = await openScreen(`${PAGE}?view=lines`);
  await userEvent.click(await screen.findByText("Sound and lighting"));
  const dialog = await findDialog();
  await fill({ "Note (optional)": "Three quotes are in" }, dialog);
  const callum = signIn(USERS.producer, world);
  // Sent while the dialog is open. The dialog has to learn of it by itself, as the message is
  // expected before anything is saved.
  await callum.patch("event/101/intelligence/budget/plan-items/1", { amountCents: 260_000, currency: "GBP" });

  await within(dialog).findByText(/Its amount is now: £2,600\.00/);
  await press("Save", dialog);
  await row(/Sound and lighting.*Three quotes are in.*£2,600\.00/);

  await userEvent.click(await screen.findByText("Sound and lighting"));
  const again = await findDialog();
  await fill({ Amount: "2,500" }, again);
  // This time the colleague changes the very field that has just been typed into, so saving has to
  // ask first.
  await callum.patch("event/101/intelligence/budget/plan-items/1", { amountCents: 270_000, currency: "GBP" });
  await press("Save", again);
  await press("Keep my changes", again);
  await row(/Sound and lighting.*£2,500\.00/);
});

test("an estimate that a colleague has changed meanwhile isn't overwritten unseen", async () => {
  const { world, user } = await openScreen(PAGE);
  await press(/actions/i, await row(/^Marketing/));
  await user.click(await screen.findByRole("menuitem", { name: "Change the estimate" }));
  const dialog = await findDialog();
  await fill({ Amount: "1,700" }, dialog);
  await signIn(USERS.producer, world).patch("event/101/intelligence/budget/sections", {
    sectionKey: "marketing",
    estimateAmountCents: 190_000,
    estimateCurrency: "GBP",
  });
  // The row behind the dialog shows the new £1,900 before Save is pressed. Having reloaded it must
  // not count as the user having seen it: the dialog still has to ask.
  await row(/Marketing.*£1,900\.00/);
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  await row(/Marketing.*£1,700\.00/);
});

test("a section that is cut below what its lines come to says by how much", async () => {
  const { world } = await openScreen(PAGE);
  // Makes sure that the page has loaded with the old estimate, so that the cut reaches a page that
  // is already open.
  await row(/^Marketing/);
  await signIn(USERS.producer, world).patch("event/101/intelligence/budget/sections", {
    sectionKey: "marketing",
    estimateAmountCents: 10_000,
    estimateCurrency: "GBP",
  });
  expect(await row(/^Marketing.* over the estimate of £100\.00/)).toBeTruthy();
});

test("a note on a recorded cost leaves the amount that a colleague has corrected meanwhile", async () => {
  const { world, user } = await openScreen(PAGE);
  await user.click(within(await row(/^Marketing/)).getByText("Marketing"));
  await user.click(await screen.findByText("Printworks, invoice 3107"));
  const dialog = await findDialog();
  await fill({ "Note (optional)": "Paid by card" }, dialog);
  const [cost] = budgetActuals(world).all(({ label }) => label === "Printworks, invoice 3107");
  // Written straight into the record and not through a request, so the open dialog still holds the
  // old amount. Saving may send the note but not that stale figure, or the correction would be
  // undone.
  cost!.amountCents = 99_900;
  await press("Save cost", dialog);
  // `cost` is the stored record itself, so the check sees the saved note there without another
  // request.
  await waitFor(() => expect(cost).toMatchObject({ note: "Paid by card", amountCents: 99_900 }));
});

test("a line is given to a stage, hidden without leaving the sums, and taken off the plan", async () => {
  const { user } = await openScreen(`${PAGE}?view=lines&lines=byStage`);
  // Finds the row again for each action, as its text changes along the way: first a stage is
  // added, then the mark for hidden.
  const pick = async (action: string) => {
    await press(/actions/i, await row(/^Posters and flyers/));
    await user.click(await screen.findByRole("menuitem", { name: action }));
  };
  await pick("Edit attribution");
  await choose("Stage", "Quay Room", await findDialog());
  await press("Save", await findDialog());
  await row(/^Posters and flyers.*Quay Room/);

  await pick("Hide");
  // A hidden line leaves the table until it is asked for, and the 1 says how many there are. The
  // total below stays at £17,345 all the same.
  await press("Show hidden (1)");
  await row(/^Posters and flyers.*Hidden/);
  await (await figures()).findByText("£17,345.00");

  await pick("Remove");
  await press("Remove", await findDialog());
  // The message shows that the removal went through, which has to come before checking that the
  // row is gone.
  await screen.findByText("Budget line removed");
  // The section's estimate stays, so the event is to cost as much as before.
  await (await figures()).findByText("£17,345.00");
  expect(screen.queryByRole("row", { name: /^Posters and flyers/ })).toBeNull();
});

// The producer can open a section and read a recorded cost, but gets no button to record one.
test("a producer plans, and leaves what was paid to the admins", async () => {
  await openScreen(PAGE, { as: USERS.producer });
  // Their role isn't shown what was sold, which mustn't look like no sales.
  await screen.findByText("Live revenue unavailable");
  await userEvent.click(within(await row(/^Marketing/)).getByText("Marketing"));
  await screen.findByText("Printworks, invoice 3107");
  expect(screen.getAllByRole("button", { name: "Add line item" })).toHaveLength(2);
  // The invoice found above shows that the section is open, so the button is missing because of
  // the role and not because the section is closed.
  expect(screen.queryByRole("button", { name: "Record a cost" })).toBeNull();
});
