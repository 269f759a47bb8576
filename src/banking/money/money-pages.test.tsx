/*
 * Drives the money pages as a user would, by labels and button names, against the local API, whose
 * state is reached through world. Conversions, statements, currency accounts and payment links are
 * covered, with much of the weight on what goes wrong midway: a rate that runs out, an answer that
 * is lost, a check that is cancelled. Tests set up such cases with failNext, hold, answerWith or
 * the clock, then look at the screen and, in some, at what the API has recorded.
 */
import { screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { refresh } from "@/kernel/cache/refresh";
import { findSecurityCheck, passSecurityCheck } from "@/test/bank";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { balanceOf, post } from "../../../local-api/banking/ledger.ts";
import { conversions } from "../../../local-api/banking/money/conversions.ts";
import { STATEMENT_TAKES } from "../../../local-api/banking/money/statements.ts";
import { checkReadsToo } from "../../../local-api/banking/security.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { vaultPaymentsKeys } from "../banking-keys";
import { forgetSca } from "../sca";

const Z = "/brand/10/banking";
const CONVERT = `POST /api${Z}/fx/conversions`;
const AGREE = "I agree to convert at this rate";

// One test moves Date.now ahead by 61 seconds; without the restore the tests after it would run on
// that clock.
afterEach(() => {
  forgetSca();
  vi.restoreAllMocks();
});

/**
 * Leaves the form ready to submit. The order counts: the balance shows that the form has loaded,
 * and the box is ticked only once a rate is held, which comes after the 400 ms pause that
 * useFxQuote waits for typing to stop.
 */
async function agreeToConvert(amount: string) {
  await screen.findByText(/^Available: /);
  await fill({ "You convert": amount });
  await screen.findByText(/This rate is held for you/);
  screen.getByLabelText(AGREE).click();
}

test("a rate that ran out is agreed to anew, and the conversion is cancelled at the stated cost", async () => {
  const { world, user } = await openScreen(`${Z}/activity?convert=1&x=2`);
  const before = balanceOf(world, "10", "GBP");
  await agreeToConvert("1000");
  expect(location.search).toBe("?x=2");

  // The real clock is bound before the spy is set; calling Date.now inside the mock would call the
  // mock itself without end.
  const now = Date.now.bind(Date);
  vi.spyOn(Date, "now").mockImplementation(() => now() + 61_000);
  const agreement = screen.getByLabelText<HTMLInputElement>(AGREE);
  // Both have to be false at once: the tick for the old rate is gone, and the box can be ticked
  // for the new one.
  await waitFor(() => expect([agreement.checked, agreement.disabled]).toEqual([false, false]));
  await press("Convert", await findDialog());
  await screen.findByText("Tick the box to agree to this rate.");
  await user.click(agreement);
  await press("Convert", await findDialog());
  await passSecurityCheck(world);
  await screen.findByText("You're converting £1,000.00 into €1,144.25.");
  await press("Done");

  await press("Cancel £1,000.00 into €1,144.25");
  await screen.findByText(/^Cancell?ing this conversion costs £2.00\.$/);
  await user.click(screen.getByLabelText(/I understand/));
  await press("Cancel conversion");
  await passSecurityCheck(world);
  await screen.findByText(/^Conversion cancell?ed\.$/);
  // Amounts are in minor units, so 200 is the £2.00 named above. The £1,000.00 itself isn't
  // missing from the balance, as the conversion was cancelled.
  expect(balanceOf(world, "10", "GBP")).toBe(before - 200);
});

test("a conversion whose answer was lost is checked again, and booked once", async () => {
  const { world, failNext } = await openScreen(`${Z}/activity?convert=1`);
  const count = conversions(world).all().length;
  await agreeToConvert("50");
  await press("Convert", await findDialog());
  await screen.findByLabelText("Security code");
  // The conversion is booked, but its answer never arrives: status 0 with isCarriedOut.
  failNext(CONVERT, { status: 0, isCarriedOut: true });
  await passSecurityCheck(world);
  await screen.findByText("We're checking whether your conversion went through");
  expect(screen.queryByText(/Sending the same details again is safe/)).toBeNull();
  // Closing the dialog must not lose the open question: opened again, it offers the check and not
  // a fresh form.
  await press("Cancel", await findDialog());

  await press("Convert");
  await press("Check again");
  await passSecurityCheck(world);
  await screen.findByText("Conversion booked");
  expect(conversions(world).all()).toHaveLength(count + 1);
});

test("once the check learns that nothing was booked, the form says why and can be sent again", async () => {
  const { world, failNext } = await openScreen(`${Z}/activity?convert=1`);
  await agreeToConvert("50");
  await press("Convert", await findDialog());
  await screen.findByLabelText("Security code");
  failNext(CONVERT, { status: 0 });
  await passSecurityCheck(world);
  await screen.findByText("We're checking whether your conversion went through");
  // Answers the check itself, so the doubt is settled: a refusal with QUOTE_EXPIRED means that
  // nothing was booked.
  failNext(CONVERT, { status: 422, code: "QUOTE_EXPIRED" });
  await press("Check again");
  await screen.findByText(/^That rate ran out, so nothing was converted/);
  expect(screen.queryByText(/We're checking/)).toBeNull();
});

test("a cancellation that was shown as free isn't charged for when the money arrives meanwhile", async () => {
  const { world, user } = await openScreen(`${Z}/activity?convert=1`);
  await agreeToConvert("500000");
  await press("Convert", await findDialog());
  await passSecurityCheck(world);
  await press("Done");
  await press(/^Cancel £500,000.00/);
  await screen.findByText(/^Cancell?ing this conversion is free\.$/);
  await user.click(screen.getByLabelText(/I understand/));
  // 50,000,000 minor units are £500,000.00, as much as the whole conversion, and they arrive
  // between the user's agreement and the press of the button.
  post(world, "10", { type: "deposit", amount: 50_000_000, currency: "GBP", description: "Sponsor" });
  world.clock.advance(1);
  await press("Cancel conversion");
  await passSecurityCheck(world);
  // The cost is now 0.2% of £500,000.00, the same share as £2.00 of £1,000.00 in the first test.
  // The cancellation stops to show it instead of charging it.
  await screen.findByText(/^Cancell?ing this conversion costs £1,000\.00\.$/);
  expect(screen.getByLabelText<HTMLInputElement>(/I understand/).checked).toBe(false);
  expect(conversions(world).all().at(-1)?.status).toBe("SCHEDULED");
});

test("a missing amount, or one that its currency can't hold, gets no rate", async () => {
  await openScreen(`${Z}/activity?convert=1`);
  await screen.findByText(/^Available: /);
  await press("Convert", await findDialog());
  // In place of a rate, and under the amount.
  await waitFor(() => expect(screen.getAllByText("Enter an amount to see the rate.")).toHaveLength(2));
  expect(screen.queryByText("Tick the box to agree to this rate.")).toBeNull();
  // JPY has no decimal places, so 100.5 can't be sent as an amount in it.
  await choose("From your balance", /^JPY/);
  await fill({ "You convert": "100.5" });
  await screen.findAllByText("Enter an amount with no more decimal places than the currency uses.");
});

test("a refresh of statements never prompts, and one check brings all of them up to date", async () => {
  const { world } = await openScreen(`${Z}/statements`);
  await screen.findByText("Expired");
  await press("Get statement");
  await screen.findByText("Preparing…");
  await choose("Dates", "This month");
  await press("Get statement");
  await waitFor(() => expect(screen.getAllByText("Preparing…")).toHaveLength(2));
  await screen.findAllByText(/We're preparing your statement/);

  // From here on reads need a security check too, so the refresh below can't bring the list up to
  // date by itself.
  checkReadsToo(world);
  await refresh({ queryKey: vaultPaymentsKeys.statementsRoot("10") });
  await screen.findByText(/To check on statements/);
  // A background refresh shows a line of text and leaves it to the user to start the check.
  expect(screen.queryByRole("dialog")).toBeNull();
  // Both statements are finished by the time of the check, so one pass has to turn them all to
  // Ready.
  world.clock.advance(STATEMENT_TAKES);
  await press("Check progress");
  await passSecurityCheck(world);
  await waitFor(() => expect(screen.getAllByText("Ready")).toHaveLength(3));
});

test("a statement under a word that isn't known can be downloaded, and names its currency", async () => {
  const items = ["completed", "processing"].map((status, at) => ({
    export_id: `e${at}`,
    kind: "statement",
    currency: "CHF",
    status,
  }));
  await openScreen(`${Z}/statements`, {
    before: ({ answerWith }) => answerWith(/statement-exports(\?|$)/, { items, total: 2 }),
  });
  await screen.findByText("Preparing…");
  expect(screen.getAllByRole("button", { name: /^Download/ })).toHaveLength(1);
  expect(screen.getAllByText(/CHF/)).toHaveLength(2);
});

test("a statement whose list wasn't read again after it was asked for comes with the check", async () => {
  const { world } = await openScreen(`${Z}/statements`);
  await screen.findByText("Expired");
  checkReadsToo(world);
  await press("Get statement");
  // The statement has been asked for by now; what is cancelled is the check for reading the list
  // again, so it doesn't show yet.
  await press("Cancel", await findSecurityCheck());
  await press("Check progress");
  await passSecurityCheck(world);
  await screen.findByText("Preparing…");
});

test("the spreadsheet of every payment holds all currencies unless one is chosen", async () => {
  const { user, sent } = await openScreen(`${Z}/statements`);
  await user.click(await screen.findByRole("radio", { name: /^All activity/ }));
  await press("Get statement");
  await screen.findByText("Preparing…");
  expect(sent("POST /api/brand/10/banking/statement-exports")).toMatchObject([{ kind: "activity", format: "csv" }]);
  // toMatchObject lets extra fields pass, so the missing currency needs a check of its own.
  expect(sent("POST /api/brand/10/banking/statement-exports")[0]).not.toHaveProperty("currency");
});

test("a refused statement isn't told of on another brand's pages", async () => {
  const { hold, failNext } = await openScreen(`${Z}/statements`);
  await screen.findByText("Expired");
  // Keeps the answer back until the address has changed to another brand's, so that the refusal
  // arrives too late for this page.
  const release = hold("POST /api/brand/10/banking/statement-exports");
  failNext("POST /api/brand/10/banking/statement-exports", { status: 422, code: "CURRENCY_UNAVAILABLE" });
  await press("Get statement");
  history.replaceState(null, "", "/brand/11/banking/payments");
  release();
  // The button is enabled again once the refusal was handled. Without this wait the next line
  // could pass simply because nothing had arrived yet.
  await waitFor(() => expect(screen.getByRole("button", { name: "Get statement" }).matches(":disabled")).toBe(false));
  expect(screen.queryByText(/doesn't hold that currency/)).toBeNull();
});

test("an account is opened in Hong Kong, renamed and closed", async () => {
  const { sent, user } = await openScreen(`${Z}/global-accounts`);
  await press("Open a currency account");
  await choose(/^Country/, "Hong Kong");
  await choose(/^Currency/, "USD");
  await press("Open account");
  await screen.findByText("Hong Kong · USD");
  expect(sent(`POST /api${Z}/global-accounts`)).toEqual([
    {
      country_code: "HK",
      currency: "USD",
      payment_methods: ["LOCAL"],
      required_features: [{ currency: "USD", transfer_method: "LOCAL" }],
    },
  ]);
  // Takes the last menu on the page, so it relies on the new account being listed last.
  async function act(name: string) {
    await user.click(screen.getAllByRole("button", { name: /More actions/i }).at(-1)!);
    await user.click(await screen.findByRole("menuitem", { name }));
  }
  await act("Rename");
  await fill({ "Account name": "Asia" });
  await press("Save");
  await screen.findByText("Asia");
  await act("Close account");
  await press("Close account", await findDialog());
  await screen.findByText("Closed");
});

test("a new account shows the currency that it was opened for", async () => {
  // The account has no currency of its own here, so EUR can come only from required_features.
  const items = [{ id: "1", country_code: "GB", required_features: [{ currency: "EUR", transfer_method: "LOCAL" }] }];
  await openScreen(`${Z}/global-accounts`, {
    before: ({ answerWith }) => answerWith(/^GET .*\/global-accounts\?/, { items }),
  });
  await screen.findByText("United Kingdom · EUR");
});

test("a link is created, sent by email and turned off", async () => {
  const { user, world } = await openScreen(`${Z}/payment-links`);
  await press("Create a payment link");
  await press("Create link");
  await screen.findByText("Enter what the payment is for.");
  await fill({ "What is the payment for?": "VIP table", "Amount to pay": "250" });
  await press("Create link");
  await screen.findByText(/"VIP table" asks for £250.00/);
  await press("Send");
  await fill({ "Email address": "guest@example.com" });
  await press("Send link");
  await screen.findByText("Link sent to guest@example.com");
  expect(lastMessageTo(world, "guest@example.com")?.subject).toBe("Lantern Hall asks you to pay: VIP table");

  const openMenu = async () => press(/More actions/, await screen.findByRole("row", { name: /VIP table/ }));
  await openMenu();
  await user.click(await screen.findByRole("menuitem", { name: "Turn off VIP table" }));
  await press("Turn off", await findDialog());
  await screen.findByText("Link turned off");
  await openMenu();
  // menuOf offers this only for an inactive link, so the row has taken on the new status.
  await screen.findByRole("menuitem", { name: "Turn on VIP table" });
});
