/*
 * Runs the screens for orders and payments against a local server whose data lives in a `World`,
 * and checks both what the user reads and what is stored. A test either prepares a world before it
 * opens the screen, or takes the one that `openScreen` returns. Amounts are typed in whole units
 * but stored in cents, so "92.50" on the screen is 9,250 in the data. Several tests lose an answer
 * on purpose or change data behind an open dialog, because a payment or order must not be recorded
 * twice.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { payments, type PaymentRow, purchaseOrders } from "../../../local-api/artists/deals.ts";
import { commitmentsAt, payablesAt } from "../../../local-api/artists/payables.ts";
import { createBatch } from "../../../local-api/banking/batches.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { paymentsOf, type PaymentDue } from "../payments-due";

const ADDRESS = "/event/101/management/contracts";

/**
 * Finds the file input by selector and fills it directly, without pressing the button that stands
 * in front of it.
 */
const chooseFile = (user: Awaited<ReturnType<typeof openScreen>>["user"], drawer: HTMLElement, file: File) =>
  user.upload(drawer.querySelector<HTMLInputElement>("input[type=file]")!, file);

test("an order is in the event's currency where the server names none", async () => {
  const world = new World();
  world.events.change("101", { currency: { currency: "JPY", decimal_places: 0, symbol: "¥" } });
  // The answer has no currency, which leaves the event's own as the only source.
  const context = { viewer: { can_read: true, can_edit: true } };
  await openScreen(`${ADDRESS}?view=orders`, {
    world,
    // Has to be set up before the screen opens, since the context is asked for while it loads.
    before: ({ answerWith }) => answerWith("/contracts/context", { data: context }),
  });
  await press("New purchase order");
  const form = await findDialog();
  await fill({ "How many": "4", "Price each": "30000" }, form);
  // 4 × 30,000 makes 120,000. The `$` makes sure that no decimals follow, as the yen is set up
  // with none.
  await within(form).findByText(/¥120,000$/);
});

test.each([false, true])(
  "an order becomes one, over a lost answer, and is approved, sent, invoiced and owed (named fields only: %s)",
  async (sendsNamedOnly) => {
    const { world, user, failNext } = await openScreen(`${ADDRESS}?view=orders`, { sendsNamedOnly });
    // Taken before the order exists, so that the later check measures only what this order adds.
    const before = commitmentsAt(world, "101")[0]!.total_cents;
    await press("New purchase order");
    const form = await findDialog();
    await fill(
      {
        Supplier: "Brightwire",
        "Supplier's email address": "lights@brightwire.example",
        Item: "Lamp",
        "How many": "4",
        "Price each": "300",
      },
      form,
    );
    await within(form).findByText("Total: £1,200.00");
    // The server carries the request out, but its answer never arrives. The form can't tell
    // whether the order was saved, so it stays open and says so.
    failNext("POST /api/event/101/purchase-orders", { status: 0, isCarriedOut: true });
    await press("Create order", form);
    await within(form).findByText(/may have been saved/);
    // Sends the same order again; the count below proves that the second press finds the first
    // order instead of adding another.
    await press("Create order", form);
    const drawer = await screen.findByRole("dialog", { name: /Brightwire/ });
    expect(purchaseOrders(world).all(({ supplier_name }) => supplier_name === "Brightwire")).toHaveLength(1);

    await press("Approve order", drawer);
    await press("Send order", drawer);
    await press("Send order", await screen.findByRole("dialog", { name: "Send this order?" }));
    await within(drawer).findByText("Sent");
    expect(lastMessageTo(world, "lights@brightwire.example")?.text).toContain("4 × Lamp\nTotal: £1,200.00");
    // 4 lamps at 30,000 cents add exactly 120,000 to what the event has committed.
    expect(commitmentsAt(world, "101")[0]!.total_cents).toBe(before + 120_000);

    // The type has to be one that the upload accepts, here PDF, while the content is plain text
    // that names the amount.
    await chooseFile(user, drawer, new File(["Total: £1,250"], "invoice.txt", { type: "application/pdf" }));
    await within(drawer).findByText(/Orin is reading the amount/);
    // The reading is finished by the world's clock and not by real time, so the amount appears
    // only after this.
    world.clock.advance(5000);
    await within(drawer).findByText(/£1,250.00, read by Orin. The order is £1,200.00./);
    // 1,200 is 120,000 cents, the order's own total, so the status turns from a difference into a
    // match.
    await fill({ "Invoice total in GBP": "1200" }, drawer);
    await press("Check against the order", drawer);
    await within(drawer).findByText(/£1,200.00, entered by your team. It matches the order./);
  },
);

test("an approved order asks for a missing address before it goes out, and for a new yes once it says something else", async () => {
  const world = new World();
  const order = purchaseOrders(world).find("2")!;
  // Changes the stored order itself, before the screen opens, so that the drawer finds no address.
  order.supplier_email = null;
  await openScreen(`${ADDRESS}?view=orders&order=2`, { world });
  const drawer = await screen.findByRole("dialog", { name: /Old Market Print/ });
  // Without an address this opens the form for changing the order, and not the question whether to
  // send it.
  await press("Send order", drawer);
  const form = await screen.findByRole("dialog", { name: "Change order" });
  await fill({ "Supplier's email address": "print@old-market.example" }, form);
  await press("Save", form);
  await within(drawer).findByText("print@old-market.example");
  // Filling in an address leaves the approval as it was, so the order can go out without another
  // one.
  expect(order.status).toBe("approved");
  await press("Send order", drawer);
  await press("Send order", await screen.findByRole("dialog", { name: "Send this order?" }));
  await within(drawer).findByText("Sent");

  // A new address on a sent order only calls for sending it again. The quantity, changed further
  // down, calls for a new approval first.
  await press("Change order", drawer);
  await fill(
    { "Supplier's email address": "orders@old-market.example" },
    await screen.findByRole("dialog", { name: "Change order" }),
  );
  await press("Save");
  await within(drawer).findByText("orders@old-market.example");
  await press("Resend", drawer);
  await press("Send order", await screen.findByRole("dialog", { name: "Send this order?" }));
  await waitFor(() => expect(lastMessageTo(world, "orders@old-market.example")).toBeDefined());

  await press("Change order", drawer);
  const again = await screen.findByRole("dialog", { name: "Change order" });
  await within(again).findByText(/The supplier goes by the order that they have until you send this one\./);
  await fill({ "How many": "200" }, again);
  await press("Save");
  await press("Approve order", drawer);
  // Waits until the approval has arrived. Checked any earlier, the missing dialog on the next line
  // would prove nothing.
  await within(drawer).findByRole("button", { name: "Send order" });
  expect(screen.queryByRole("dialog", { name: "Send this order?" })).toBeNull();
  await press("Send order", drawer);
  await press("Send order", await screen.findByRole("dialog", { name: "Send this order?" }));
  // A function, so that each retry of `waitFor` reads the latest message instead of the first one
  // found.
  const lastText = () => lastMessageTo(world, "orders@old-market.example")?.text;
  // `[^]*` also matches line breaks, which lie between the opening sentence and the item. The day
  // is left open because it depends on the clock.
  await waitFor(() =>
    expect(lastText()).toMatch(/^This replaces the order that we sent on \d+ \w+\.[^]*200 × Posters/),
  );
  // The first address got the original order only, so nothing there speaks of a replacement.
  expect(lastMessageTo(world, "print@old-market.example")?.text).not.toContain("This replaces");
});

test("an order for another supplier doesn't go to the first one's address, which isn't shown", async () => {
  // In this mode the form doesn't show the address that is stored. A new supplier name therefore
  // has to come with an address, or the order would keep the first supplier's.
  const { world } = await openScreen(`${ADDRESS}?view=orders&order=2`, { sendsNamedOnly: true });
  await press("Change order", await screen.findByRole("dialog", { name: /Old Market Print/ }));
  const form = await screen.findByRole("dialog", { name: "Change order" });
  await fill({ Supplier: "Quay Print" }, form);
  await press("Save", form);
  // The first attempt to save is refused in the form, before the order changes.
  await within(form).findByText("Required");
  await fill({ "Supplier's email address": "hello@quay-print.example" }, form);
  await press("Save", form);
  await waitFor(() =>
    expect(purchaseOrders(world).find("2")).toMatchObject({
      supplier_name: "Quay Print",
      supplier_email: "hello@quay-print.example",
    }),
  );
});

test("an item of a hire list stays ordered once its order names a bigger and dearer one", async () => {
  const { world, sent } = await openScreen(`${ADDRESS}?view=orders&order=1`);
  await press("Change order", await screen.findByRole("dialog", { name: /PO-0001/ }));
  const form = await screen.findByRole("dialog", { name: "Change order" });
  await fill({ Item: "Bigger PA", "Price each": "990" }, form);
  await press("Save", form);
  // The line keeps `hire_line_id` 1 although its name and price are new: the link to the hire list
  // goes by id and not by name.
  await waitFor(() =>
    expect(purchaseOrders(world).find("1")!.lines).toMatchObject([{ name: "Bigger PA", hire_line_id: 1 }]),
  );
  // What the platform doesn't show stays as it is.
  expect(sent("PATCH")).toEqual([{ lines: [expect.anything()], expected_version: 1 }]);
});

test("an invoice in another currency is checked in its own, and never matches", async () => {
  const world = new World();
  // Only the invoice's currency changes; the order stays in pounds.
  purchaseOrders(world).find("3")!.invoices[0]!.currency = "EUR";
  await openScreen(`${ADDRESS}?view=orders&order=3`, { world });
  const drawer = await screen.findByRole("dialog", { name: /Harbour Catering/ });
  await within(drawer).findByText("Fewer arrived than you ordered, and some are damaged.");
  // 420 is also the order's total, so the figures agree and only the currency is different. That
  // is still reported as a difference.
  await fill({ "Invoice total in EUR": "420" }, drawer);
  await press("Check against the order", drawer);
  await within(drawer).findByText(/€420.00, entered by your team. The order is £420.00./);
});

test("whoever is about to pay reads what is wrong with an order, and can change it to what its supplier asks for", async () => {
  const { world, user } = await openScreen(`${ADDRESS}?view=payments`);
  await screen.findByRole("link", { name: "Fewer arrived than you ordered, and some are damaged." });
  // Follows the warning from the payments to the drawer of the order that it is about.
  await user.click(await screen.findByRole("link", { name: "An invoice doesn't match this order" }));
  await press("Change order", await screen.findByRole("dialog", { name: /Harbour Catering/ }));
  const form = await screen.findByRole("dialog", { name: "Change order" });
  // Index 1 is the second line of the order. The field is cleared first because typing adds to
  // what is already there.
  await user.clear(within(form).getAllByLabelText("Price each")[1]!);
  await user.type(within(form).getAllByLabelText("Price each")[1]!, "3.50");
  await press("Save", form);
  await press("Approve order");
  // The invoice of £450.00 isn't touched: it matches because the new price brings the order to the
  // same 45,000 cents. The counts of 36 and 60 that arrived have to survive the change.
  await screen.findByText(/£450.00, .* It matches the order./);
  expect(purchaseOrders(world).find("3")).toMatchObject({
    total_cents: 45_000,
    lines: [{ arrived: 36 }, { arrived: 60 }],
  });
});

test("a payment whose answer was lost is recorded once, also when its amount is corrected, and can be reversed", async () => {
  const { world, failNext } = await openScreen(`${ADDRESS}?view=payments`);
  // Looks the row up afresh each time, as it leaves the list and comes back during the test.
  const row = () => screen.findByRole("article", { name: "Old Market Print" });
  const due = () => payablesAt(world, "101").find(({ payee }) => payee === "Old Market Print")!;
  await press("Mark paid", await row());
  const dialog = await findDialog();
  const record = within(dialog).getByRole<HTMLButtonElement>("button", { name: "Record payment" });
  // One cent more than the £185.00 that is owed, which is enough to block the button.
  await fill({ "Amount in GBP": "185.01" }, dialog);
  await within(dialog).findByText("That's more than is still owed.");
  expect(record.disabled).toBe(true);
  await fill({ "Amount in GBP": "92.50" }, dialog);
  // The payment of £92.50 is stored, but the dialog doesn't learn of it.
  failNext("POST /api/event/101/payments", { status: 0, isCarriedOut: true });
  await press("Record payment", dialog);
  await within(dialog).findByText(/may have been saved/);
  // A corrected amount must not pass for a new payment. The next press only reveals the 9,250
  // already recorded, leaving 18,500 − 9,250 = 9,250 outstanding.
  await fill({ "Amount in GBP": "90" }, dialog);
  await press("Record payment", dialog);
  await within(dialog).findByText(/£92.50 was already recorded/);
  expect(due().outstanding_cents).toBe(9250);
  // Now that the earlier payment is known, this press records the rest, and the state becomes
  // "paid".
  await press("Record payment", dialog);
  await screen.findByText("Payment recorded");
  expect(due().state).toBe("paid");
  // Nothing is outstanding any more, so the row drops out of the list of what is owed.
  await waitFor(() => expect(screen.queryByRole("article", { name: "Old Market Print" })).toBeNull());

  screen.getByRole("tab", { name: "Everything" }).click();
  await press("2 payments", await row());
  // Both payments can be reversed; the test takes the first.
  const [reverse] = await within(await row()).findAllByRole("button", { name: "Reverse" });
  reverse!.click();
  await fill({ "What was wrong with it?": "Paid by card" }, await findDialog());
  await press("Reverse payment", await findDialog());
  await within(await row()).findByText(/reversed: Paid by card/);
  // Reversing one of two equal payments brings half of the debt back.
  expect(due().outstanding_cents).toBe(9250);
  const isOfOrder = (payment: PaymentRow) => payment.eventId === "101" && payment.payable_kind === "purchase_order";
  // The reversed payment is kept and no third one exists, so neither the lost answer nor the
  // correction left a duplicate.
  expect(payments(world).all(isOfOrder)).toHaveLength(2);
});

test("what a batch is about to pay can't be marked as paid, and leads to where that payment is cancelled", async () => {
  const world = new World();
  world.events.change("101", { flagCancelled: true });
  // The batch covers the whole debt of 18,500 cents.
  const items = [{ payeeIds: ["2"], beneficiaryId: "ben_12", amount: 18_500, currency: "GBP", purpose: "supplier" }];
  createBatch(world, { brandId: "10", eventId: "101", name: "Print", preparedBy: USERS.owner.id, items });
  // `show=all` keeps the row on the screen whatever is still outstanding.
  await openScreen(`${ADDRESS}?view=payments&show=all`, { world });
  const row = await screen.findByRole("article", { name: "Old Market Print" });
  const link = within(row).getByRole("link", {
    name: /^A payment is prepared or on its way\. .* cancel that payment first/,
  });
  // The 10 is the brand that the batch was created for, and the address leads to its batches,
  // where the payment can be cancelled.
  expect(link.getAttribute("href")).toBe("/brand/10/banking/payment-batches");
  expect(within(row).queryByRole("button", { name: "Mark paid" })).toBeNull();
  screen.getByText("Your event is cancelled");
});

test("what a colleague has recorded since the dialog opened is shown before more is recorded", async () => {
  const { world } = await openScreen(`${ADDRESS}?view=payments`);
  await press("Mark paid", await screen.findByRole("article", { name: "Old Market Print" }));
  const dialog = await findDialog();
  await fill({ "Amount in GBP": "92.50" }, dialog);
  const half = { payable_kind: "purchase_order", payable_id: 2, amount_cents: 9250, currency: "GBP" };
  // Posts half of the 18,500 directly to the server as another user, while the dialog still shows
  // the full debt.
  await signIn(USERS.producer, world).post("event/101/payments", { ...half, paid_on: "2026-12-01" });
  await press("Record payment", dialog);
  await within(dialog).findByText(/£92.50 was already recorded/);
  // Still 9,250 and not 0: the press made with outdated figures has recorded nothing.
  expect(payablesAt(world, "101").find(({ key }) => key === "purchase_order-2")?.outstanding_cents).toBe(9250);
});

// With 300 paid of 500, the payment counts when 200 or 0 is outstanding. While all 500 is
// outstanding it has reduced nothing, so it doesn't count, even without a reason for a reversal.
test.each([
  [500, 500, 0],
  [200, 500, 1],
  [0, 500, 1],
])("while %i of %i is owed, %i unmarked payment counts", (outstandingCents, totalCents, count) => {
  const payments = [{ amountCents: 300, reversedReason: null }];
  // The cast allows an item with just the three fields that matter to these cases.
  expect(paymentsOf({ outstandingCents, totalCents, payments } as PaymentDue)).toHaveLength(count);
});

test("what was paid stays in sight once a lower fee is agreed", async () => {
  const { world, patch } = signIn();
  // Lowers the fee and the deposit to £500.00 in the same world that the screen then opens, after
  // £900.00 was already paid.
  await patch("event/101/talent-bookings/2", { fee_amount_cents: 50_000, deposit_amount_cents: 50_000 });
  await openScreen(`${ADDRESS}?view=payments&show=all`, { world });
  await screen.findByText("Deposit · £900.00 was paid, but only £500.00 is agreed now");
});

test("a cost is added for an act, and removed with a reason", async () => {
  await openScreen(`${ADDRESS}?view=payments`);
  await press("Add a per diem or cost");
  const dialog = await findDialog();
  await choose(/^For/, "Mira Solberg", dialog);
  await choose(/^What for/, "Backline", dialog);
  await fill({ "Amount in GBP": "75" }, dialog);
  await press("Add cost", dialog);
  await screen.findByText("Cost added");
  // Goes from the note up to its article, so that "Remove" is pressed on this cost and not on
  // another row.
  const backline = (await screen.findByText(/^Backline/)).closest("article")!;
  await press("Remove", backline);
  await fill({ "Why are you removing it?": "She brings her own" }, await findDialog());
  await press("Remove cost", await findDialog());
  await waitFor(() => expect(screen.queryByText(/^Backline/)).toBeNull());
});

test("finance reads the orders and payments, and changes nothing", async () => {
  await openScreen(`${ADDRESS}?view=payments`, { as: USERS.finance });
  // Waits for a row first: on a screen that is still loading, the buttons would be missing for
  // everybody.
  await screen.findByRole("article", { name: "Old Market Print" });
  expect(screen.queryByRole("button", { name: "Mark paid" })).toBeNull();
  expect(screen.queryByRole("button", { name: "Add a per diem or cost" })).toBeNull();
});
