/*
 * Drives whole payment screens as a person would, against a local bank kept in memory as a World.
 * A test opens a screen, types and presses, passes the security check where one is due, and then
 * reads the text shown or the world's own records, which prove what was really sent. Passing one
 * world to a second openScreen stands for a reload, a later visit or a colleague. The helpers
 * failNext, answerWith and hold bend the bank's answers, and scheduled money moves when the
 * world's clock does.
 */
import { act, fireEvent, screen, waitFor, within } from "@testing-library/react";
import { afterEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { forgetKeptInMemory } from "@/kernel/form/KeptInMemory";
import { findSecurityCheck, passSecurityCheck } from "@/test/bank";
import { queryClient } from "@/kernel/cache/query-client";
import { FETCH_SESSION_FAIL } from "@/kernel/session/session-actions";
import { choose, chooseFile, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { batches } from "../../../local-api/banking/batches.ts";
import { beneficiaries, beneficiaryName } from "../../../local-api/banking/beneficiaries.ts";
import { payees, payeeStatusOf } from "../../../local-api/banking/home/payee-rows.ts";
import { balanceOf } from "../../../local-api/banking/ledger.ts";
import { recurringPayments } from "../../../local-api/banking/paying/recurring.ts";
import { paymentSettingsOf } from "../../../local-api/banking/payment-settings.ts";
import { payments } from "../../../local-api/banking/payments.ts";
import { checkReadsToo, scaHeaders } from "../../../local-api/banking/security.ts";
import { DAY, MINUTE } from "../../../local-api/clock.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { toApiDay } from "../../../local-api/times.ts";
import { World } from "../../../local-api/world.ts";

vi.setConfig({ testTimeout: 90_000 });

// Half-typed forms outlive a screen in memory, so without this one test's draft could fill the
// next test's form.
afterEach(forgetKeptInMemory);

const Z = "/brand/10/banking";
const paidWith = (world: World, reference: string) => payments(world).all((row) => row.reference === reference);

/**
 * Expects the payment form to be open already and stops before sending. Amount and reference are
 * fixed, so two calls for one recipient describe the same payment and differ at most in the
 * reason.
 */
async function reviewPayment(recipient: RegExp, reason = "Hire") {
  const dialog = await findDialog();
  await choose(/^Recipient/, recipient, dialog);
  await fill({ Amount: "250", Reference: "Invoice 42", "What it's for": reason }, dialog);
  await press("Review payment", dialog);
}

/**
 * Moves Date.now six minutes on and fires visibilitychange, as when somebody returns to the tab
 * after a break. The new time is worked out from the real clock, before the mock's value takes
 * effect. The clock is put back as soon as the lock shows, and onTestFinished does so too if the
 * wait for the lock throws.
 */
async function lockVault() {
  const now = vi.spyOn(Date, "now");
  onTestFinished(() => now.mockRestore());
  now.mockReturnValue(Date.now() + 6 * MINUTE);
  document.dispatchEvent(new Event("visibilitychange"));
  await screen.findByText("Zeviz is locked");
  now.mockRestore();
}

type ScreenOptions = Parameters<typeof openScreen>[1];

/**
 * Gives a single payment the same shape as the recurring one below, so that one test can run both.
 * Here the words passed to send become the reason and the reference stays Invoice 42, which is why
 * made can look for that alone.
 */
const TRANSFER = {
  path: "transfers",
  open: (options?: ScreenOptions) => openScreen(`${Z}/transfers?create=1`, options),
  async send(words: string) {
    await reviewPayment(/Brightwire/, words);
    await press("Send payment");
  },
  notice: /^Your payment to Brightwire Sound & Light hasn't been confirmed yet/,
  reminder: /We never heard whether your last try went through/,
  made: (world: World) => paidWith(world, "Invoice 42"),
};
const RECURRING = {
  path: "recurring-payments",
  async open(options?: ScreenOptions) {
    const opened = await openScreen(`${Z}/recurring-payments`, options);
    await press("Set up a recurring payment");
    return opened;
  },
  async send(words: string) {
    await choose(/^Recipient/, /Velvet Foxes/);
    await choose(/^What's it for/, "Performer");
    await fill({ Amount: "250", Reference: words });
    await press("Set up payment");
  },
  notice: /^We didn't get a clear answer from the bank/,
  reminder: /^We're checking whether this recurring payment was set up/,
  // For a recurring payment the words become the reference itself, so both wordings used in the
  // tests are accepted. Otherwise a second order under the new words would go uncounted.
  made: (world: World) => recurringPayments(world).all(({ order }) => ["Hire", "Sound hire"].includes(order.reference)),
};

// Entering the same thing again leads to the payment that was already made. With other words the
// person is told that an earlier try went through. In each case one payment exists at the end.
test.each([
  { ...TRANSFER, words: "Hire", outcome: "Payment details" },
  { ...TRANSFER, words: "Sound hire", outcome: /^An earlier try has already gone through/ },
  { ...RECURRING, words: "Sound hire", outcome: /^An earlier try has already gone through/ },
])(
  "$path: one whose answer is lost is made once, also when it is entered again after a reload, for $words",
  async ({ path, open, send, notice, reminder, made, words, outcome }) => {
    const { world, failNext } = await open();
    await send("Hire");
    await screen.findByLabelText("Security code");
    // Status 0 stands for a connection that broke, and isCarriedOut lets the bank make the payment
    // all the same. From the answer alone the app can't tell this from a payment that was lost,
    // which is what leads to Check again.
    failNext(new RegExp(`POST .*/${path}$`), { status: 0, isCarriedOut: true });
    await passSecurityCheck(world);
    await screen.findByRole("button", { name: "Check again" });
    await screen.findByText(notice);

    // The stored entries are copied here and written back by before, so that the second screen
    // starts with what the first remembered, as a browser does after a reload. The world is kept
    // as well, since the bank has the payment.
    const kept = Object.entries(localStorage) as [string, string][];
    const before = () => kept.forEach(([key, value]) => localStorage.setItem(key, value));
    await open({ world, before });
    await screen.findByText(reminder);
    await send(words);
    await passSecurityCheck(world);
    await screen.findByText(outcome);
    expect(made(world)).toHaveLength(1);
  },
);

// Three visits share one world: the first loses its answer, the second sends the same and is told
// of the earlier payment, and the third sees that payment in the list. From then on an equal
// payment is a new wish, so two exist at the end.
test("an equal payment is made again once the one whose answer was lost is in the list, or else is said to be older", async () => {
  const { world, failNext, sent } = await TRANSFER.open();
  await TRANSFER.send("Hire");
  await screen.findByLabelText("Security code");
  failNext(/POST .*\/transfers$/, { status: 0, isCarriedOut: true });
  await passSecurityCheck(world);
  await screen.findByRole("button", { name: "Check again" });
  const kept = Object.entries(localStorage) as [string, string][];
  const before = () => kept.forEach(([key, value]) => localStorage.setItem(key, value));

  const { sent: sentAgain } = await TRANSFER.open({ world, before });
  await TRANSFER.send("Hire");
  await passSecurityCheck(world);
  await screen.findByText(/^An earlier try had already gone through, on .* Nothing new was sent\.$/);
  expect(TRANSFER.made(world)).toHaveLength(1);
  // Checked and sent under one id.
  const requests = [sent, sentAgain].flatMap((each) => each(/POST .*\/transfers(\/validate)?$/)) as object[];
  expect(requests.length).toBeGreaterThan(3);
  // The checks and sends of both visits must carry one request_id, or the repeat would look like
  // another payment. A request without it would add false to the set beside the id. The count
  // above makes sure that there are several requests to compare.
  expect(new Set(requests.map((request) => "request_id" in request && request.request_id)).size).toBe(1);

  await openScreen(`${Z}/transfers`, { world, before });
  await screen.findByText("Invoice 42");
  await press("Pay someone");
  await screen.findByText(/^Your last try went through: £250\.00 to Brightwire/);
  await TRANSFER.send("Hire");
  await passSecurityCheck(world);
  await screen.findByText("Payment details");
  expect(TRANSFER.made(world)).toHaveLength(2);
});

/**
 * The cost has to be on screen before the batch can be sent. The last button's name includes the
 * number of payments, so this fits an open batch of three.
 */
async function sendOpenBatch() {
  await press("Review and send");
  await press("Check the cost");
  await screen.findByText("Fees included");
  await press("Send 3 payments");
}

/**
 * The button in the details and the one that confirms have the same name, so the second press is
 * confined to the question's dialog.
 */
async function cancelOpenPayment() {
  await press("Cancel payment");
  await press("Cancel payment", await screen.findByRole("dialog", { name: "Cancel this payment?" }));
}

async function pauseRent() {
  await press(/actions/i, await rowOf("Rent"));
  fireEvent.click(await screen.findByRole("menuitem", { name: "Pause" }));
}

async function correctOpenRecipient() {
  await press("Edit");
  await screen.findByLabelText(/Sort code/);
  await fill({ "Account number": "11112222" }, await findDialog());
  await press("Save changes");
}

async function lowerOpenCard() {
  await press("Edit limits");
  await fill({ "Per payment": "50" });
  await press("Save limits");
}

// One row for each kind of change that asks for a code: a payment, a batch, a cancellation, a
// pause, a recipient's account and a card's limits. Each send stops at the security check, and
// done is the text that proves the change went through after somebody chose to stay.
test.each([
  { path: "overview", opener: "Pay someone", send: () => TRANSFER.send("Hire"), done: "Payment details" },
  { path: "payment-batches", opener: "Artist deposits", send: sendOpenBatch, done: /^Sent by Mara/ },
  { path: "transfers", opener: "Spring headliner", send: cancelOpenPayment, done: "Payment cancelled" },
  { path: "recurring-payments", opener: "Rent", send: pauseRent, done: /^Recurring payment paused/ },
  { path: "beneficiaries", opener: "Quayside Properties Ltd", send: correctOpenRecipient, done: "GBP •••• 2222" },
  { path: "cards", opener: "Show crew", send: lowerOpenCard, done: "Spending limits saved." },
])("going back during the security check asks first: $opener", async ({ path, opener, send, done }) => {
  const { world, user } = await openScreen(`${Z}/${path}`);
  await user.click(await screen.findByText(opener));
  await send();
  await screen.findByLabelText("Security code");
  history.back();
  await press("Stay", await screen.findByRole("dialog", { name: "Leave while this is being sent?" }));
  await passSecurityCheck(world);
  await screen.findByText(done);
  expect(screen.queryByRole("button", { name: "Stay" })).toBeNull();
});

/** As from a bank that sends whom a payment goes to by their id alone. */
async function withoutNames(world: World, path: string, change: object = {}) {
  // Takes the local bank's own answer and drops the recipient key at every depth, since
  // JSON.stringify leaves out what its replacer turns into undefined. In a batch this reaches each
  // payment. Then change replaces fields at the top level alone.
  const { body } = await signIn(USERS.owner, world).get(`brand/10/banking/${path}`);
  const item = JSON.stringify(body.item, (name, value) => (name === "recipient" ? undefined : value));
  return { item: { ...JSON.parse(item), ...change } };
}

test("a batch in a state of the bank's own can be sent, and names whom it pays by the saved recipients", async () => {
  const world = new World();
  const batch = await withoutNames(world, "payout-batches/3", { status: "prepared" });
  const { sent } = await openScreen(`${Z}/payment-batches/3`, {
    world,
    before: ({ answerWith }) => answerWith(/GET .*payout-batches\/3$/, batch),
  });
  await screen.findByText("Prepared");
  expect(screen.queryByText("Nothing has been paid yet.")).toBeNull();
  await screen.findByRole("button", { name: "Cancel batch" });
  await press("Review and send");
  const dialog = await findDialog();
  await within(dialog).findByText("The Velvet Foxes LLP");
  await within(dialog).findByText(/^Payment 1 · •••• \d{4}$/);
  expect(sent(/GET .*\/beneficiaries/)).toHaveLength(1);
});

test("a payment that the bank is still cancelling isn't told as cancelled, and the question before names its recipient", async () => {
  const world = new World();
  const { id, recipientName, bankHint } = payments(world).all(({ status }) => status === "SCHEDULED")[0]!;
  const payment = await withoutNames(world, `transfers/${id}`);
  const { sent } = await openScreen(`${Z}/transfers?transfer=${id}`, {
    world,
    before({ answerWith }) {
      answerWith(new RegExp(`GET .*transfers/${id}$`), payment);
      // The bank has taken the request but not yet cancelled the payment. So the question closes
      // after one request, but the text Payment cancelled must not appear.
      answerWith(`transfers/${id}/cancel`, { item: { id, status: "CANCELLATION_REQUESTED" } });
    },
  });
  await within(await findDialog()).findByText(`${recipientName} •••• ${bankHint}`);
  await press("Cancel payment");
  const question = await screen.findByRole("dialog", { name: "Cancel this payment?" });
  expect(question.textContent).toContain(recipientName);
  await press("Cancel payment", question);
  await waitFor(() => expect(question.isConnected).toBe(false));
  expect(sent(`transfers/${id}/cancel`)).toHaveLength(1);
  expect(screen.queryByText("Payment cancelled")).toBeNull();
});

test("a payment that has gone isn't shown with the account that its recipient has by now", async () => {
  const world = new World();
  // Four payments to one saved recipient, none with account digits of its own. For the one still
  // scheduled, the saved account is where the money will go, so its last four digits appear once.
  // For the other three that account may have changed since, and just the name is shown.
  const items = ["PAID", "PROCESSING", "CANCELLED", "SCHEDULED"].map((status) => ({
    id: status,
    status,
    beneficiary_id: "ben_2",
    amount: "900.00",
    currency: "GBP",
    reference: status,
  }));
  const { user } = await openScreen(`${Z}/transfers`, {
    world,
    before({ answerWith }) {
      answerWith(/GET .*\/transfers\?/, { items, pagination: { total: 4 } });
      answerWith(/GET .*\/transfers\/PAID$/, { item: items[0] });
    },
  });
  const table = await screen.findByRole("table", { name: "Transfers" });
  await within(table).findByText("•••• 0472");
  expect(within(table).getAllByText("Brightwire Sound & Light")).toHaveLength(4);
  expect(within(table).getAllByText(/••••/)).toHaveLength(1);
  await user.click(within(table).getByText("PAID"));
  await within(await findDialog()).findByText("Brightwire Sound & Light");
});

describe("a single payment", () => {
  test("finds its recipient by name", async () => {
    const { user } = await openScreen(`${Z}/transfers?create=1`);
    await user.click(await screen.findByRole("combobox", { name: /^Recipient/ }));
    await screen.findByRole("option", { name: /Brightwire/ });
    screen.getByRole("option", { name: /^Sam Taylor Sam \(drums\)/ });
    await user.keyboard("heron");
    await waitFor(() => expect(screen.queryByRole("option", { name: /Brightwire/ })).toBeNull());
    await screen.findByRole("option", { name: /Blue Heron/ });
  });

  test("names the bank details that are missing, for which an IBAN is enough", async () => {
    const world = new World();
    const { bank_details: bank } = beneficiaries(world).find("ben_6")!.beneficiary;
    // Takes two details from one recipient's account, and the message must name both in words, not
    // by the bank's field names. The second recipient, for whom an IBAN is enough, gets through to
    // the next step.
    Object.assign(bank, { account_routing_type1: undefined, bank_account_category: undefined });
    await openScreen(`${Z}/transfers?create=1`, { world });
    await reviewPayment(/Blue Heron/);
    await screen.findByText(/bank details: routing code type, account category\./);
    await reviewPayment(/Klangwerk/);
    await screen.findByRole("dialog", { name: "Check this payment" });
  });

  test("of an invoice that was paid yesterday warns, also where the bank names payments its own way", async () => {
    // Amount, currency and id come under other names than elsewhere, such as transfer_amount, and
    // the total stands outside pagination. The warning can appear only if the app reads these
    // names too.
    const paid = { transfer_amount: "250.00", transfer_currency: "GBP", reference: "Invoice 42", status: "PAID" };
    const created_at = new Date(Date.now() - DAY).toISOString();
    const items = [{ transfer_id: "tr_1", beneficiary_id: "ben_2", created_at, ...paid }];
    await openScreen(`${Z}/transfers?create=1`, {
      before: ({ answerWith }) => answerWith(/^GET .*\/transfers\?/, { items, total: 1 }),
    });
    await reviewPayment(/Brightwire/);
    await screen.findByText(/the same recipient and amount as a payment that was sent before/);
    expect(screen.queryByText("Not sent yet")).toBeNull();
  });

  test("is converted where no balance holds the recipient's currency", async () => {
    const world = new World();
    beneficiaries(world).find("ben_2")!.beneficiary.bank_details.account_currency = "AUD";
    await openScreen(`${Z}/transfers?create=1&payee=ben_2`, { world });
    await screen.findByText(/comes out of your GBP balance and the recipient gets AUD/);
  });

  test("is sent under the id that it was checked under, also once the security check was closed", async () => {
    const { world, sent } = await TRANSFER.open();
    await TRANSFER.send("Hire");
    // Closing the check gives up the code, not the payment. Pressing Send payment again must go on
    // under the id from the first check, or the bank could take it for another payment.
    await press("Cancel", await findSecurityCheck());
    await waitFor(() => expect(screen.queryByLabelText("Security code")).toBeNull());
    await press("Send payment");
    await passSecurityCheck(world);
    await screen.findByText("Payment details");
    const requests = sent(/POST .*\/transfers(\/validate)?$/) as { request_id: string }[];
    expect(requests.length).toBeGreaterThan(3);
    expect(new Set(requests.map((request) => request.request_id)).size).toBe(1);
  });

  test("goes to a recipient who is created on the way", async () => {
    const { world } = await openScreen(`${Z}/transfers?create=1`);
    await press("Create recipient", await findDialog());
    const form = await screen.findByRole("dialog", { name: "Create recipient" });
    const place = { "Company name": "Kiln & Co", "Street address": "4 Dock Lane", City: "Bristol" };
    await fill({ "Sort code": "40-12-76", "Account number": "31926811", ...place }, form);
    await press("Create recipient", form);
    // Two security checks happen here, one for the new recipient and one for the payment. The
    // first names whom it saves, so the code is tied to a visible name.
    expect((await findSecurityCheck()).textContent).toContain("Kiln & Co");
    await passSecurityCheck(world);
    await screen.findByText("Kiln & Co");
    await fill({ Amount: "250", Reference: "Invoice 42", "What it's for": "Clay" });
    await press("Review payment");
    await press("Send payment");
    await passSecurityCheck(world);
    await screen.findByRole("dialog", { name: "Payment details" });
    expect(paidWith(world, "Invoice 42")).toMatchObject([{ recipientName: "Kiln & Co", bankHint: "6811" }]);
  });

  test("goes only to the account that its review names", async () => {
    const { world } = await openScreen(`${Z}/transfers?create=1`);
    await reviewPayment(/Brightwire/);
    const review = await screen.findByRole("dialog", { name: "Check this payment" });
    await within(review).findByText(/•••• 0472/);
    // Read from its top, not left at the button that sends.
    await waitFor(() => expect(document.activeElement).toBe(review));
    // Changes the saved account behind the open dialog, first to 7777 before sending and then to
    // 8888 while the code is awaited. Each time the payment is refused and the dialog shows the
    // new digits. It goes through once the account shown is the one saved, which by then ends in
    // 8888.
    beneficiaries(world).find("ben_2")!.beneficiary.bank_details.account_number = "55557777";
    await press("Send payment");
    await screen.findByText(/^This has changed since/);
    await within(review).findByText(/•••• 7777/);
    // The code takes its time, and a colleague is still at it.
    await press("Send payment");
    await screen.findByLabelText("Security code");
    beneficiaries(world).find("ben_2")!.beneficiary.bank_details.account_number = "55558888";
    await passSecurityCheck(world);
    await within(review).findByText(/•••• 8888/);
    expect(paidWith(world, "Invoice 42")).toEqual([]);
    // One security check is enough.
    checkReadsToo(world);
    await press("Send payment");
    await passSecurityCheck(world);
    await screen.findByRole("dialog", { name: "Payment details" });
    expect(paidWith(world, "Invoice 42")).toMatchObject([{ bankHint: "8888" }]);
  });

  test("that a colleague has made since isn't made again unread", async () => {
    const { world, sent } = await openScreen(`${Z}/transfers?create=1`);
    await reviewPayment(/Brightwire/);
    await screen.findByRole("button", { name: "Send payment" });
    // Sends the very request that the form had checked, but as the admin and under another
    // request_id. The bank can't take it for the same try, so the warning has to come from
    // comparing the payments themselves.
    const [checked] = sent(/transfers\/validate$/) as object[];
    const theirs = { ...checked, request_id: "transfer_theirs" };
    await signIn(USERS.admin, world).post("brand/10/banking/transfers", theirs, scaHeaders(world, USERS.admin));
    await press("Send payment");
    await screen.findByText(/^Brightwire Sound & Light: the same recipient and amount as a payment/);
    expect(paidWith(world, "Invoice 42")).toHaveLength(1);
  });

  test("is prepared for a second person when approval is switched on during its review", async () => {
    const { world } = await openScreen(`${Z}/transfers?create=1`);
    await reviewPayment(/Brightwire/);
    await screen.findByRole("button", { name: "Send payment" });
    // Switched on after the form was checked, so the screen still offers Send payment and learns
    // of the rule afterwards. The payment then becomes a batch that waits for somebody else, and
    // no transfer is made.
    paymentSettingsOf(world, "10").approval.required = true;
    await press("Send payment");
    await passSecurityCheck(world);
    await screen.findByText("Your team now needs a second person to send payments");
    await press("Prepare for approval");
    await screen.findByText("£250.00 is ready to send. Someone else on your team needs to send it.");
    expect(paidWith(world, "Invoice 42")).toEqual([]);
    expect(batches(world).all().at(-1)).toMatchObject({ name: "Payment to Brightwire Sound & Light" });
  });

  test("that went through while the lock came isn't offered to be sent again", async () => {
    const { world, hold } = await TRANSFER.open();
    await TRANSFER.send("Hire");
    await screen.findByLabelText("Security code");
    // Keeps the request waiting while the vault locks, and release lets it finish behind the lock.
    // The form must be empty afterwards, as its payment exists by then. A form filled in again
    // would invite a second one.
    const release = hold(/POST .*\/transfers$/);
    await passSecurityCheck(world);
    await lockVault();
    release();
    await waitFor(() => expect(TRANSFER.made(world)).toHaveLength(1));
    await press("Unlock Zeviz");
    await passSecurityCheck(world);
    await screen.findByRole("dialog", { name: "Pay someone" });
    expect(screen.queryByDisplayValue("Invoice 42")).toBeNull();
  });

  test("can't be started while payments are paused, and resuming takes the security check", async () => {
    const { world } = await openScreen(`${Z}/transfers`, {
      // Holding payments back doesn't hang on the read that says whether they are.
      before: ({ failNext }) => failNext("client-transfer-access"),
    });
    // Pausing takes a confirmation but no code, while resuming, which lets money out again, asks
    // for one.
    await press("Pause payments");
    await press("Pause payments", await findDialog());
    await screen.findByText(/Paused by Mara/);
    expect(screen.getByRole("button", { name: "Pay someone" }).matches(":disabled, [aria-disabled=true]")).toBe(true);
    await press("Resume payments");
    await press("Resume payments", await findDialog());
    await passSecurityCheck(world);
    await screen.findByText("Payments resumed");
  });
});

describe("a batch", () => {
  const fileOf = (rows: string[]) => ["recipient,amount,currency,pay_from_currency,reference", ...rows].join("\n");

  test("is imported and prepared by one person, and priced and sent by another", async () => {
    const world = new World();
    paymentSettingsOf(world, "10").approval.required = true;
    const { user } = await openScreen(`${Z}/payment-batches/new`, { world });
    await press("Upload a spreadsheet");
    // An Excel workbook is a ZIP archive, which starts with the letters PK. A file like that has
    // to be turned down with a message of its own, not read as rows.
    await chooseFile("crew.xlsx", "PK");
    await screen.findByText(/This isn't a CSV file/);
    await chooseFile("crew.csv", fileOf(Array(101).fill("6819,1,GBP")));
    await screen.findByText("This file has more than 100 payments. Split it into two files.");
    // Six rows with something special, and 94 plain ones below, fill the limit of 100. The three
    // for one shared name need a choice, the unknown name and the amount 1.005 can't be added, and
    // the euro row is in order. So 94 + 1 = 95 are ready, and the three choices make 98.
    const odd = [
      "Sam Taylor,20,GBP,,crew.",
      ...Array(2).fill("Sam Taylor,20,GBP"),
      "Nobody,5,GBP",
      "6819,1.005,GBP",
      "3000,100,EUR,GBP",
    ];
    await chooseFile("crew.csv", fileOf([...odd, ...Array(94).fill("nadia rahman,10,gbp")]));
    await screen.findByText("95 payments are ready to add.");
    await screen.findByText(/^2 rows can't be added/);
    for (const question of screen.getAllByLabelText("Which Sam Taylor do you mean?")) {
      await user.click(question);
      await user.click(await screen.findByText("Sam Taylor · 0927", { selector: "[role=option], [role=option] *" }));
    }
    await press("Add 98 payments");
    await fill({ "Batch name": "Crew" });
    await press("Review payments");
    await screen.findByText(/^Payment 2, .* Check that nobody is paid twice/);
    await press("Prepare batch");
    await screen.findByText("You prepared this batch, so another owner or admin needs to send it.");
    expect(screen.queryByText("Review and send")).toBeNull();

    // Read before the admin sends, to compare afterwards. The pound payments come to 94 × 10 + 3 ×
    // 20 = £1,000.00, and the remaining £87.39 covers the 100 euros with whatever fees apply. The
    // balance must drop by exactly the £1,087.39 that was shown, or 108,739 pence.
    const held = balanceOf(world, "10", "GBP");
    await openScreen(location.pathname, { world, as: USERS.admin });
    await press("Review and send");
    const dialog = await findDialog();
    expect(within(dialog).getByText("Approve and send 98 payments").closest("button")?.disabled).toBe(true);
    await press("Check the cost", dialog);
    await within(dialog).findByText("£1,087.39");
    await press("Approve and send 98 payments", dialog);
    await passSecurityCheck(world);
    await screen.findByText(/^Sent by Tobias/);
    expect(held - balanceOf(world, "10", "GBP")).toBe(108_739);
    world.clock.advance(5000);
    await waitFor(() => expect(screen.queryAllByText("Sending")).toHaveLength(0));
    expect(screen.getAllByText("Paid").length).toBeGreaterThan(1);
  });

  test("is imported from what a spreadsheet on Windows saves", async () => {
    const world = new World();
    beneficiaries(world).find("ben_2")!.beneficiary.company_name = "Café Müller";
    await openScreen(`${Z}/payment-batches/new`, { world });
    await press("Upload a spreadsheet");
    const text = fileOf(['Café Müller,"1,250.50",GBP', "Café Müller,20,GBP"]);
    // Writes one byte for each letter, so é becomes the single byte 233, as in the Western code
    // page of Windows. Read as UTF-8 that byte would be invalid here, and the recipient's name
    // wouldn't match. The quoted amount also shows that a comma inside quotes doesn't split a
    // cell.
    await chooseFile(
      "crew.csv",
      Uint8Array.from(text, (letter) => letter.charCodeAt(0)),
    );
    await screen.findByText("2 payments are ready to add.");
  });

  test("names those who were paid from an earlier list, or have another amount in it already", async () => {
    const world = new World();
    const [rent, invoice] = payments(world)
      .all(({ status }) => status === "PAID")
      .slice(-2);
    const createdAt = world.now().getTime() - 30 * DAY;
    Object.assign(rent!, { reference: "Rent", createdAt });
    Object.assign(invoice!, { reference: "Invoice 7", createdAt });
    await openScreen(`${Z}/payment-batches/new`, { world });
    await press("Upload a spreadsheet");
    const rows = [rent!, invoice!].map(
      ({ recipientName, amount, currency, reference }) => `${recipientName},${amount / 100},${currency},${reference}`,
    );
    // Repeats the first row with a 1 put before its amount, so that 900 would become 1900.
    // Recipient and reference equal those of payment 1, which is why payment 3 is pointed out.
    // Payment 2 is an invoice and is recognised although it was paid 30 days ago.
    rows.push(rows[0]!.replace(",", ",1"));
    await chooseFile("crew.csv", ["recipient,amount,currency,reference", ...rows].join("\n"));
    await press("Add 3 payments");
    await fill({ "Batch name": "Crew" });
    await press("Review payments");
    await screen.findByText(/^Payment 2: .* sent before/);
    await screen.findByText(/^Payment 3: .* above/);
  });

  test("names whoever was paid before 100 others, unless that payment wasn't approved", async () => {
    const world = new World();
    const [batch, [paid]] = [batches(world).find("3")!, payments(world).all(({ status }) => status === "PAID")];
    const createdAt = world.now().getTime() - DAY;
    // Copies a paid payment, lays change over it and sets id and reference last, so these two win.
    // Clearing sourceId keeps the copy from pointing to where the original came from.
    const pay = (id: string, change: object) =>
      payments(world).add({ ...paid!, sourceId: undefined, createdAt, ...change, id, reference: "Artist deposits" });
    pay("again", batch.items[0]!);
    pay("refused", { ...batch.items[1], status: "APPROVAL_REJECTED" });
    // These are a millisecond newer, so a list of the latest 100 payments wouldn't reach the one
    // that matters. The payment refused approval has moved no money, which is why payment 2 goes
    // unmentioned.
    for (let place = 0; place < 100; place++) pay(`newer-${place}`, { amount: 100 + place, createdAt: createdAt + 1 });
    await openScreen(`${Z}/payment-batches/3`, { world });
    await press("Review and send");
    await screen.findByText(/^Payment 1: .* sent before/);
    expect(screen.queryByText(/^Payment 2: .* sent before/)).toBeNull();
  });

  test("that somebody else has just sent isn't sent again, and shows where it stands", async () => {
    const { world } = await openScreen(`${Z}/payment-batches/3`);
    await press("Review and send");
    await press("Check the cost");
    await screen.findByText("Fees included");
    // The admin sends version 1 while the owner has the priced batch open. The owner's press then
    // meets a batch that has moved on, and the screen loads its new state. Three payments at the
    // end, not six, prove that it was sent once.
    const tobias = signIn(USERS.admin, world);
    await tobias.post(
      "brand/10/banking/payout-batches/3/send",
      { expected_version: 1 },
      scaHeaders(world, USERS.admin),
    );
    await press("Send 3 payments");
    await screen.findByText(/^Sent by Tobias/);
    await screen.findByText("This batch was changed a moment ago. We've loaded where it stands now.");
    expect(paidWith(world, "Artist deposits")).toHaveLength(3);
  });

  test("of which a colleague has just paid one isn't sent unread", async () => {
    const { world, sent } = await openScreen(`${Z}/payment-batches/3`);
    await press("Review and send");
    await press("Check the cost");
    await screen.findByText("Fees included");
    // Waits until no query is loading, so that what the screen knows dates from before the
    // colleague's payment. Otherwise a late read could bring the warning early, and the test
    // wouldn't show that the press itself looks again.
    await waitFor(() => expect(queryClient.isFetching()).toBe(0));
    const [item] = batches(world).find("3")!.items;
    const [paid] = payments(world).all(({ status }) => status === "PAID");
    payments(world).add({
      ...paid!,
      ...item!,
      reference: "Artist deposits",
      id: "99",
      createdAt: world.now().getTime(),
    });
    await press(/^Send \d/);
    await screen.findByText(/^Payment 1: .* sent before/);
    expect(sent(/payout-batches\/3\/send/)).toEqual([]);
  });

  test("for an event names whoever was just paid as much without it", async () => {
    const world = new World();
    const [batch, [paid]] = [batches(world).find("3")!, payments(world).all(({ status }) => status === "PAID")];
    // The batch belongs to an event, and the earlier payment has another reference and no event.
    // Somebody may have paid the same debt without naming the event, so the warning is due, and it
    // has to stay once the cost is known.
    batch.eventId = "101";
    const createdAt = world.now().getTime() - DAY;
    const monthEnd = { reference: "Month end", sourceId: undefined, id: "99", createdAt };
    payments(world).add({ ...paid!, ...batch.items[0]!, ...monthEnd });
    await openScreen(`${Z}/payment-batches/3`, { world });
    await screen.findByText(/^Winter Lights: Opening Night · .+/);
    await press("Review and send");
    await screen.findByText(/^Payment 1: .* sent before/);
    await press("Check the cost");
    await screen.findByText("Fees included");
    await screen.findByText(/^Payment 1: .* sent before/);
  });

  test("names nobody who gets the same for each night of that name, unless by an invoice", async () => {
    const world = new World();
    const [batch, [paid]] = [batches(world).find("3")!, payments(world).all(({ status }) => status === "PAID")];
    Object.assign(batch, { name: "80s Night", eventId: "101" });
    const earlier = batches(world).add({ ...batch, id: "99", eventId: "102" });
    const createdAt = world.now().getTime() - 7 * DAY;
    // Each pair is a place in the batch and its reference. Object.assign changes the batch's own
    // item and returns it, so the payment added for the earlier night has the same recipient,
    // amount and reference. Its sourceId leads to the batch for event 102. The first payment may
    // recur for another night, but RE 12 is an invoice and is named.
    for (const [place, reference] of ["2 (80s Night)", "RE 12"].entries()) {
      const item = Object.assign(batch.items[place]!, { reference });
      payments(world).add({ ...paid!, ...item, id: `99-${place}`, sourceId: `batch_${earlier.id}`, createdAt });
    }
    await openScreen(`${Z}/payment-batches/3`, { world });
    await press("Review and send");
    await screen.findByText(/^Payment 2: .* sent before/);
  });

  test("that was approved only after its day says so, and is paid at once where somebody chooses that", async () => {
    const world = new World();
    // Three days ago can't be a payment day any more, so the person has to choose again. The last
    // check makes sure that the payments left at once and none was scheduled.
    batches(world).find("3")!.payOn = toApiDay(world.now().getTime() - 3 * DAY);
    const { user } = await openScreen(`${Z}/payment-batches/3`, { world });
    await press("Review and send");
    await screen.findByText("Choose a date from today up to a year ahead.");
    await user.click(await screen.findByRole("radio", { name: /^As soon as it's sent/ }));
    await press("Check the cost");
    await screen.findByText("Fees included");
    await press("Send 3 payments");
    await passSecurityCheck(world);
    await waitFor(() => expect(paidWith(world, "Artist deposits")).toHaveLength(3));
    expect(paidWith(world, "Artist deposits").map(({ status }) => status)).not.toContain("SCHEDULED");
  });

  // Each change is made in the world after the cost was shown, so what the dialog says is out of
  // date when the batch is sent. Both refusals name payment 2, and none of the three is paid, not
  // even the two that are in order.
  test.each<[string, (world: World) => void, RegExp]>([
    [
      "to another account than the one that it was prepared for",
      (world) => (beneficiaries(world).find("ben_5")!.beneficiary.bank_details.iban = "DE75512108001245126199"),
      /^Payment 2: The recipient's bank details changed/,
    ],
    [
      "to somebody who is owed less by now, and says that it has to be cancelled first",
      (world) => (batches(world).find("3")!.items[1]!.isCalledOff = true),
      /^Payment 2: .* Cancel this batch, then choose/,
    ],
  ])("isn't sent %s", async (_, change, refusal) => {
    const { world } = await openScreen(`${Z}/payment-batches/3`);
    await press("Review and send");
    const dialog = await findDialog();
    expect(within(dialog).getAllByText(/^Payment \d · •••• \w{4}$/)).toHaveLength(3);
    await press("Check the cost", dialog);
    await screen.findByText("Fees included");
    change(world);
    await press("Send 3 payments");
    await screen.findByText(refusal);
    expect(paidWith(world, "Artist deposits")).toHaveLength(0);
  });

  test("that waits for its day is cancelled, and then pays nothing", async () => {
    const { world } = await openScreen(`${Z}/payment-batches/6`);
    await press("Cancel batch");
    await press("Cancel batch", await findDialog());
    await screen.findByText(/^Cancell?ed by Mara/);
    // Goes far ahead, so that a payment still waiting would have had its day. The cancelled one
    // stays on record and doesn't turn into a paid one.
    world.clock.advance(90 * DAY);
    expect(paidWith(world, "Spring headliner").map(({ status }) => status)).toEqual(["CANCELLED"]);
  });

  test("opens once it is found, where its answer was lost", async () => {
    const { failNext } = await openScreen(`${Z}/payment-batches/new`);
    await choose(/^Recipient/, /Brightwire/);
    await choose(/^What's it for/, "Supplier");
    await fill({ "Batch name": "Sound", Amount: "80" });
    await press("Review payments");
    failNext(/POST .*\/payout-batches$/, { status: 0, isCarriedOut: true });
    await press("Prepare batch");
    await press("Check again");
    await screen.findByText("Ready to send");
  });

  test("says which payment the bank refuses, and keeps the rest", async () => {
    await openScreen(`${Z}/payment-batches/new`);
    await choose(/^Recipient/, /Copperpot/);
    await choose(/^What's it for/, "Supplier");
    await fill({ "Batch name": "Food", Amount: "80" });
    await press("Review payments");
    await press("Prepare batch");
    // The refusal comes when the batch is prepared, not while it is typed. Going back must show
    // the form with the amount still in it.
    await screen.findByText(/^Payment 1: This recipient's details need checking/);
    await press("Back to edit");
    await screen.findByDisplayValue("80");
  });

  // Rows with a fourth value need a button pressed before the form opens, both at first and after
  // the unlock. The value 80 occurs in every row, which lets one check prove that nothing typed
  // can be read under the lock.
  test.each([
    ["a batch", "payment-batches/new", { "Batch name": "Load-in crew", Amount: "80" }],
    ["a payment", "transfers?create=1&payee=ben_2", { Reference: "Load-in crew", Amount: "80" }],
    ["a recurring payment", "recurring-payments?create=1", { Reference: "Load-in crew", Amount: "80" }],
    ["a recipient", "beneficiaries?create=1", { "Company name": "Load-in crew", City: "80" }],
    ["somebody to pay", "events/101", { Name: "Load-in crew", Amount: "80" }, "Add someone"],
    ["what a card paid for", "transactions?payment=txn_424_1", { "What it was for": "80" }],
  ])(
    "that is being typed is lost to no reload unasked, and is there again after the lock: %s",
    async (_, path, typed, opener = "") => {
      const { world } = await openScreen(`${Z}/${path}`);
      if (opener) await press(opener);
      await fill(typed);
      // fireEvent returns false when a handler called preventDefault on a cancelable event, which
      // is how a page makes the browser ask before it is left.
      expect(fireEvent(window, new Event("beforeunload", { cancelable: true }))).toBe(false);
      await lockVault();
      expect(screen.queryByDisplayValue("80")).toBeNull();
      await press("Unlock Zeviz");
      await passSecurityCheck(world);
      if (opener) await press(opener);
      for (const text of Object.values(typed)) await screen.findByDisplayValue(text);
      expect(screen.queryByText("Payment 2")).toBeNull();
    },
  );

  test("an account that was being typed as the lock came is there again for its own payee, never for another", async () => {
    const { world } = await openScreen(`${Z}/events/101`);
    async function createFor(name: string) {
      await fill({ Name: name }, await findDialog());
      await press("Create recipient");
      const form = await screen.findByRole("dialog", { name: "Create recipient" });
      await within(form).findByDisplayValue(name);
      return within(form).findByLabelText<HTMLInputElement>(/^Account number/);
    }
    await press("Add someone");
    await createFor("Mira Solberg");
    await fill({ "Account number": "31926811" });
    await lockVault();
    await press("Unlock Zeviz");
    await passSecurityCheck(world);
    await press("Add someone");
    // The kept number is tied to the payee's name. An account filled in for somebody else could
    // send money to the wrong person, so the field has to be empty here and filled again for the
    // first name.
    expect((await createFor("Tin Harbour")).value).toBe("");
    await press("Cancel", await findDialog());
    expect((await createFor("Mira Solberg")).value).toBe("31926811");
  });

  test("that is being typed waits for whose session has expired, and for nobody else", async () => {
    let { store } = await openScreen(`${Z}/payment-batches/new`);
    await fill({ "Batch name": "Load-in crew" });
    // The order matters: the owner comes back first and finds the draft, then the admin signs in
    // after that session has expired too and must find nothing. Each round takes over the new
    // screen's store, so the next expiry hits the latest one.
    for (const [as, seen] of [[USERS.owner, "Load-in crew"] as const, [USERS.admin, ""] as const]) {
      act(() => void store.dispatch(FETCH_SESSION_FAIL()));
      ({ store } = await openScreen(`${Z}/payment-batches/new`, { as }));
      await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>(/^Batch name/).value).toBe(seen));
    }
  });

  test("starts with the chosen people that an event owes, and never pays them twice", async () => {
    const address = `${Z}/payment-batches/new?event=107&payees=4,5`;
    const { world } = await openScreen(address);
    await screen.findByText("£930.00");
    screen.getByDisplayValue("Harvest Supper");
    await press("Review payments");
    await press("Prepare batch");
    await screen.findByText("Ready to send");
    // Opens the same address once more. Both payees are in a batch by now and no longer open, so
    // usePayeeRows has no row to give and the screen says why.
    await openScreen(address, { world });
    await screen.findByText(/^Everyone you chose for this event is already paid or being paid/);
  });

  test("tells an agency's acts apart, and a fee from a per diem, but not what is listed twice", async () => {
    const world = new World();
    const owed = payees(world).find("4")!;
    // Works through the rules of withReferences. The first two share ben_5 under two names, so
    // each is marked by its name. The other three share name and account, with the amounts 280.00,
    // 125.00 and 280.00, and are numbered by amount: 1, 2 and 1. Payments 3 and 5 therefore keep
    // the same reference, and the later one is pointed out.
    const acts = [
      { name: "Redstart", beneficiaryId: "ben_5" },
      { name: "Funkhaus Trio", beneficiaryId: "ben_5" },
      { name: "Tin Harbour", beneficiaryId: "ben_3" },
      { name: "Tin Harbour", beneficiaryId: "ben_3", amount: 12_500 },
      { name: "Tin Harbour", beneficiaryId: "ben_3" },
    ].map((act, place) => payees(world).add({ ...owed, ...act, id: `act-${place}` }).id);
    await openScreen(`${Z}/payment-batches/new?event=107&payees=${acts.join(",")}`, { world });
    await press("Review payments");
    await screen.findByText("Redstart (Harvest Supper)");
    for (const mark of ["Funkhaus Trio", "2"]) screen.getByText(`${mark} (Harvest Supper)`);
    screen.getByText(/^Payment 5: .* above/);
  });

  test("doesn't pay what a colleague has corrected since", async () => {
    const { world } = await openScreen(`${Z}/payment-batches/new?event=107&payees=4`);
    await screen.findByText("£280.00");
    await press("Review payments");
    // The colleague's £200.00 equals neither the £280.00 that was chosen nor the sum in the row,
    // so checkOwed refuses. Once 200 is typed, the row's own sum equals what is owed now, and
    // isStillOwed lets it pass although the payee was loaded with the old sum.
    payees(world).find("4")!.amount = 20_000;
    await press("Prepare batch");
    await screen.findByText(/^Payment 1: Someone changed who you owe for this event/);
    await press("Back to edit");
    await fill({ Amount: "200" });
    await press("Review payments");
    await press("Prepare batch");
    await screen.findByText("Ready to send");
  });

  test("settles what an event owes also by an agency's account, in its own currency", async () => {
    const { world } = await openScreen(`${Z}/payment-batches/new?event=107&payees=4`);
    await screen.findByDisplayValue("280.00");
    // The sum owed in pounds doesn't carry over to this recipient, who is paid in another
    // currency, so the field is emptied. With the next recipient it comes back.
    await choose(/^Recipient/, /Klangwerk/);
    expect(screen.getByRole("textbox", { name: /^Amount/ })).toHaveProperty("value", "");
    await choose(/^Recipient/, /Brightwire/);
    await screen.findByDisplayValue("280.00");
    await press("Review payments");
    await press("Prepare batch");
    await screen.findByText("Ready to send");
    expect(payeeStatusOf(world, payees(world).find("4")!)).toBe("in_payment");
  });

  test("doesn't take more people whom an event owes than it can hold", async () => {
    const world = new World();
    const owed = payees(world).find("4")!;
    const crew = Array.from({ length: 101 }, (_, place) => payees(world).add({ ...owed, id: `crew-${place}` }).id);
    await openScreen(`${Z}/payment-batches/new?event=107&payees=${crew.join(",")}`, { world });
    await press("Review payments");
    await screen.findByText("A batch can hold up to 100 payments. Split them into two batches.");
  });

  test("needs a second person once the owner says so, which an admin can only read", async () => {
    const { world, user } = await openScreen(`${Z}/payment-batches`);
    await user.click(await screen.findByLabelText("A second person sends payments"));
    await press("Turn on");
    await screen.findByText("Waiting for approval");
    await openScreen(`${Z}/payment-batches`, { world, as: USERS.admin });
    await screen.findByText("Only a brand owner can change this.");
    expect(screen.queryByLabelText("A second person sends payments")).toBeNull();
  });
});

test("a recurring payment that finds too little money says so, and doesn't count as finished", async () => {
  const world = new World();
  const once = { every: "once", starts_on: toApiDay(world.now()), purpose: "venue", request_id: "request_1" };
  const order = { ...once, beneficiary_id: "ben_1", amount: "900000.00", currency: "GBP" };
  await signIn(USERS.owner, world).post("brand/10/banking/recurring-payments", order, scaHeaders(world));
  // Time has to pass for the payment to be tried and to fail for want of money. A payment made
  // once has no later day to wait for, yet after a failure it mustn't be called finished.
  world.clock.advance(5000);
  await openScreen(`${Z}/recurring-payments`, { world });
  await screen.findByText(/^The payment on .* failed/);
  expect(screen.queryByText("Finished")).toBeNull();
});

test("a single payment whose day has passed is resumed or approved only by whoever reads that it is paid today", async () => {
  const world = new World();
  const startsOn = toApiDay(+world.now() - DAY);
  // Turns two into single payments of yesterday, one waiting for approval and one that can be
  // resumed. The rent, paused on the next line, still recurs and serves as the comparison.
  for (const id of ["2", "4"]) recurringPayments(world).change(id, { every: "once", startsOn });
  recurringPayments(world).change("3", { status: "paused" });
  const { user } = await openScreen(`${Z}/recurring-payments`, { world });
  await press("Approve: Brightwire Sound & Light");
  await screen.findByText("Brightwire Sound & Light will be paid £650.00 today.");
  await press("Cancel");
  async function resume(reference: string) {
    const row = screen.getByText(reference).closest<HTMLElement>("tr, li")!;
    await user.click(within(row).getByRole("button", { name: /actions/i }));
    await user.click(await screen.findByRole("menuitem", { name: "Resume" }));
  }
  await resume("Stage management");
  await screen.findByText("Nadia Rahman will be paid £180.00 today.");
  await press("Resume", await findDialog());
  await passSecurityCheck(world);
  await screen.findByText("Recurring payment resumed.");
  // The rent still has days to come, so resuming it goes straight to the code, without the
  // question about being paid today.
  await resume("Rent");
  await findSecurityCheck();
});

// The bank's own digits win even where the recipient's id is sent too. With the id, the saved
// recipient gives 0927. With the name alone it could be either of two people, so no digits are
// shown rather than a guess.
test.each([
  ["names the account", { recipient: { name: "Sam Taylor", bank_hint: "1234" } }, ["•••• 1234", "ending 1234"]],
  ["sends the recipient's id", {}, ["•••• 0927", "ending 0927"]],
  ["sends their name alone", { beneficiary_id: undefined }, null],
])(
  "whoever approves a recurring payment reads which Sam Taylor's account it goes to, where the bank %s",
  async (_, change, endings) => {
    const world = new World();
    const { body } = await signIn(USERS.owner, world).get("brand/10/banking/recurring-payments");
    // Skips the first recipient of this name and takes the second, so a lookup by name that stops
    // at the first would show the wrong account.
    const [, sam] = beneficiaries(world).all((row) => beneficiaryName(row) === "Sam Taylor");
    const payment = { ...body.items[0], beneficiary_id: sam!.id, recipient: { name: "Sam Taylor" }, ...change };
    await openScreen(`${Z}/recurring-payments`, {
      world,
      before: ({ answerWith }) =>
        answerWith(/^GET .*recurring-payments/, { items: [payment], pagination: { total: 1 } }),
    });
    await press("Approve: Sam Taylor");
    const question = await findDialog();
    await within(question).findByText(/^Sam Taylor will be paid £650\.00 on the schedule shown\./);
    // Collects the account endings from the whole page, so none may appear beyond those expected.
    // match gives null where there is none, which the last row asks for.
    await waitFor(() => expect(document.body.textContent!.match(/(••••|ending) \d{4}/g)).toEqual(endings));
  },
);

test("whoever automates the rent on the day on which it was paid begins with the next one", async () => {
  const world = new World();
  const today = toApiDay(world.now());
  const once = { every: "once", starts_on: today, purpose: "venue", request_id: "request_1" };
  const order = { ...once, beneficiary_id: "ben_1", amount: "900.00", currency: "GBP" };
  await signIn(USERS.owner, world).post("brand/10/banking/recurring-payments", order, scaHeaders(world));
  world.clock.advance(5000);
  await openScreen(`${Z}/recurring-payments?create=1`, { world });
  await fill({ "Day of the month": String(Number(today.slice(-2))) });
  // A date without a time is parsed as midnight UTC, so today lies before now, and today is what
  // the form proposes at first. Once the chosen recipient turns out to have been paid today, the
  // proposal moves on by a month, hence more than 20 days.
  const first = () => Date.parse(screen.getByLabelText<HTMLInputElement>(/^First payment/).value);
  expect(first()).toBeLessThan(Number(world.now()));
  await choose(/^Recipient/, /Quayside/);
  await waitFor(() => expect(first()).toBeGreaterThan(Number(world.now()) + 20 * DAY));
});

test("once one person may send payments again, whoever set up a recurring one that waits approves it", async () => {
  const world = new World();
  // Signs in as the admin who had set this payment up. While no second person is required,
  // approving one's own is allowed.
  await openScreen(`${Z}/recurring-payments`, { world, as: USERS.admin });
  await press("Approve: Brightwire Sound & Light");
  await press("Approve", await findDialog());
  await passSecurityCheck(world);
  await screen.findByText(/^Approved by Tobias/);
});

test("a monthly payment on day 31 is approved by the second person, pays on February's last day, and can be paused and stopped", async () => {
  const world = new World();
  const year = world.now().getUTCFullYear() + 1;
  paymentSettingsOf(world, "10").approval.required = true;
  // Looks the row up afresh at each call, as the screen is opened anew before the first. It names
  // user above the line that declares it, which works because the calls come later.
  async function act(action: string) {
    const row = (await screen.findByText("Residency")).closest<HTMLElement>("tr, li")!;
    await user.click(within(row).getByRole("button", { name: /actions/i }));
    await user.click(await screen.findByRole("menuitem", { name: action }));
  }
  const { user } = await openScreen(`${Z}/recurring-payments`, { world });
  await press("Set up a recurring payment");
  await choose(/^Recipient/, /Velvet Foxes/);
  await choose(/^What's it for/, "Performer");
  await fill({ Amount: "500", "Day of the month": "31", Reference: "Residency" });
  const first = screen.getByLabelText<HTMLInputElement>(/^First payment/).value;
  // In a shorter month day 31 falls on the last day, so the first payment is less than 31 days
  // away and doesn't wait for the next long month.
  expect(Date.parse(first) - Number(world.now())).toBeLessThan(31 * DAY);
  await press("Set up payment");
  await passSecurityCheck(world);
  await screen.findByText("You set this up, so another owner or admin needs to approve it.");

  await openScreen(`${Z}/recurring-payments`, { world, as: USERS.admin });
  const waiting = (await screen.findByText("Residency")).closest<HTMLElement>("tr, li")!;
  within(waiting).getByText(/^Next payment /);
  await press("Approve: The Velvet Foxes LLP");
  await press("Approve", await findDialog());
  await passSecurityCheck(world);
  await screen.findByText(/^Approved by Tobias/);
  // By 2 March the February payment has been made. Day 0 of March is the last day of February, the
  // 28th or in a leap year the 29th.
  world.clock.moveTo(new Date(Date.UTC(year, 2, 2)));
  const lastPaid = paidWith(world, "Residency").at(-1)!;
  expect(lastPaid).toMatchObject({ status: "PAID", createdAt: Date.UTC(year, 2, 0) });

  await openScreen(`${Z}/recurring-payments`, { world });
  await act("Pause");
  await passSecurityCheck(world);
  await screen.findByText(/^Recurring payment paused/);
  await act("Stop");
  await press("Stop for good");
  await passSecurityCheck(world);
  await screen.findByText("Recurring payment stopped.");
  // The ends of March, April and May would each have brought a payment by 1 June. toBe asks for
  // the very same record, so nothing came after February's.
  world.clock.moveTo(new Date(Date.UTC(year, 5, 1)));
  expect(paidWith(world, "Residency").at(-1)).toBe(lastPaid);
});
