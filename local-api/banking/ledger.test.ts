/*
 * Tests the bank from its ledger outwards: payments, approvals, settings, held rates, recipients,
 * consents and the desk's own pages. Tests that need state build a fresh world, directly or
 * through signIn, so nothing carries over from one to the next. Time passes by advancing the
 * world's clock, which is what brings scheduled payments due and lets quotes run out. Many tests
 * read a balance before and after, in minor units, to show that money moved once or not at all.
 */
import { describe, expect, it } from "vitest";
import { readAttributes } from "../answers.ts";
import { DAY, MINUTE } from "../clock.ts";
import { USERS } from "../seed.ts";
import { createApi } from "../server.ts";
import { signIn } from "../test-client.ts";
import { toApiDay } from "../times.ts";
import { World } from "../world.ts";
import { BANK, bankAccounts, bankFor } from "./account.ts";
import { beneficiaries } from "./beneficiaries.ts";
import { cards } from "./cards/card-record.ts";
import { payByCard } from "./cards/spending.ts";
import { checkConsent } from "./consents.ts";
import { balanceOf, movementsOf, post } from "./ledger.ts";
import { parseAmount } from "./money.ts";
import { checkSecondPerson } from "./payment-settings.ts";
import { recurringPayments } from "./paying/recurring.ts";
import { payments, sendPayment } from "./payments.ts";
import { heldQuote } from "./rates.ts";
import { scaHeaders } from "./security.ts";
import { oncePerRequestId } from "./wire.ts";

const Z = "brand/10/banking";
/**
 * 250.00 GBP in minor units. Tests spread this and override only the fields that their case is
 * about.
 */
const order = {
  brandId: "10",
  beneficiaryId: "ben_1",
  amount: 25_000,
  currency: "GBP",
  reference: "Rent",
  createdBy: "1",
};

/** A client of a world that has one more route, which pays `order` as the bank's routes do. */
function withPayRoute() {
  const world = new World();
  const api = createApi(world, ({ app }) =>
    app.post(`${BANK}/test-pay`, async (c) => {
      // The order counts as made by user 1, whoever calls the route. That is what lets the
      // approval test tell the maker from a second person.
      checkSecondPerson(bankFor(c, "pay"), order.createdBy);
      // The payment is handed over as a function, so a repeated request id can be answered without
      // paying again.
      return c.json({ item: oncePerRequestId(c, await readAttributes(c), () => sendPayment(world, order)) });
    }),
  );
  return signIn(USERS.owner, world, api);
}

describe("the bank's ledger", () => {
  it("has a history in order that never overdraws, and that the wallet adds up", async () => {
    const { world, get } = signIn();
    const movements = movementsOf(world, "10");
    expect(movements.length).toBeGreaterThan(2000);
    // balanceAfter is kept for each currency apart, so this covers every balance after every
    // movement. Comparing with an empty list makes a failure print the movements at fault.
    expect(movements.filter(({ balanceAfter }) => balanceAfter < 0)).toEqual([]);
    expect(movements.at(-1)!.at).toBeLessThan(world.now().getTime());

    const { balance } = (await get(`${Z}/wallet/balance`)).body;
    // Fees need no adding, as a movement's amount already includes its fee.
    const sumOf = (code: string) =>
      movements.reduce((sum, each) => sum + (each.currency === code ? each.amount : 0), 0);
    // The wallet writes decimals, which are read back into minor units. parseAmount gives null for
    // zero, so each balance shown has to be above zero here.
    const shown = balance.map((each: Record<string, string>) => [
      each.currency,
      parseAmount(each.available_amount, each.currency),
    ]);
    // The order counts too: a ledger opens with the brand's own currency, and the others follow in
    // the order of their first movement.
    expect(shown).toEqual(["GBP", "EUR", "USD", "JPY"].map((code) => [code, sumOf(code)]));
  });

  // The entry that can be covered comes first, so a ledger that wrote entries one by one would
  // already have added 100 to the EUR balance before the CHF one failed.
  it("posts all of some entries or none", () => {
    const world = new World();
    const before = balanceOf(world, "10", "EUR");
    const side = { type: "conversion", description: "" } as const;
    const convert = () =>
      post(world, "10", { ...side, amount: 100, currency: "EUR" }, { ...side, amount: -1, currency: "CHF" });
    expect(convert).toThrow("Your CHF balance holds only");
    expect(balanceOf(world, "10", "EUR")).toBe(before);
  });

  // 19.99 times 100 falls just short of 1999 in floating point, so that row needs rounding.
  // "100.5" has one decimal where JPY has none, and "10.005" has three where GBP has two.
  it.each([
    ["250.5", "GBP", 25_050],
    ["19.99", "GBP", 1999],
    ["100", "JPY", 100],
    ["100.5", "JPY", null],
    ["10.005", "GBP", null],
    ["0", "GBP", null],
    ["-5", "GBP", null],
    ["5", "XXX", null],
  ])("reads %s %s as %s", (text, currency, minor) => expect(parseAmount(text, currency)).toBe(minor));
});

describe("a payment", () => {
  // The cost is what the GBP balance lost in the end. For 250.00 EUR that is 218.48 GBP, which
  // fits the quote tested below: 25,000 / 1.14425 is about 21,848. A payment that comes back costs
  // 0, as its money is returned.
  it.each([
    ["is paid", {}, "PAID", 25_000],
    ["converts from another balance", { beneficiaryId: "ben_5", currency: "EUR", payFrom: "GBP" }, "PAID", 21_848],
    ["comes back from a closed account", { beneficiaryId: "ben_12" }, "FAILED", 0],
    ["fails without the money", { amount: 1e11 }, "FAILED", 0],
  ])("%s", (_, more, status, cost) => {
    const world = new World();
    const before = balanceOf(world, "10", "GBP");
    const payment = sendPayment(world, { ...order, ...more });
    // A payment reaches its end only as time passes. The status is then read from the object that
    // sendPayment returned, which is updated in place.
    world.clock.advance(MINUTE);
    expect([payment.status, before - balanceOf(world, "10", "GBP")]).toEqual([status, cost]);
  });

  it("waits for its day, unless it is called off", () => {
    const world = new World();
    const before = balanceOf(world, "10", "GBP");
    const payOn = toApiDay(world.now().getTime() + 3 * DAY);
    // Two equal payments, so that the balance shows which of them went out: one amount gone means
    // that only the kept one was paid.
    const [kept, dropped] = [sendPayment(world, { ...order, payOn }), sendPayment(world, { ...order, payOn })];
    expect([kept.status, balanceOf(world, "10", "GBP")]).toEqual(["SCHEDULED", before]);
    dropped.status = "CANCELLED";
    world.clock.advance(4 * DAY);
    expect([kept.status, balanceOf(world, "10", "GBP")]).toEqual(["PAID", before - order.amount]);
  });

  it("stays in the account once the bank is switched off for its brand", () => {
    const world = new World();
    const payment = sendPayment(world, { ...order, payOn: toApiDay(world.now().getTime() + DAY) });
    const rent = recurringPayments(world).find("3")!;
    world.brands.change("10", { isBankingEnabled: false });
    const fuel = { amount: 2000, merchant: "Redcliffe Fuel", category: "5541", usages: ["CHIP"] };
    const byCard = payByCard(world, cards(world).find("card_2")!, fuel);
    expect(byCard).toMatchObject({ status: "DECLINED", failureReason: "ACCOUNT_INVALID" });
    // Far enough for both the payment due tomorrow and the recurring rent to come up while the
    // bank is off.
    world.clock.advance(40 * DAY);
    expect(payment.failure?.code).toBe("BANKING_NOT_ENABLED");
    const paid = payments(world).all(({ sourceId }) => sourceId === `recurring_${rent.id}`);
    expect(paid.map(({ status }) => status)).toContain("FAILED");
    // Starting at startedAt leaves out the seeded history, which has money going out of its own.
    expect(movementsOf(world, "10").filter(({ at, amount }) => at >= +world.startedAt && amount < 0)).toEqual([]);
  });

  it("goes to no other account than the one it was approved for, on its day or each week", async () => {
    const { world, patch, post: send, get } = signIn();
    const startsOn = toApiDay(world.now().getTime() + 3 * DAY);
    // Both the scheduled and the recurring payment are set up while ben_4 still has its old bank
    // details. The order is the point of the test: the details change afterwards, and before
    // either is due.
    const scheduled = sendPayment(world, { ...order, beneficiaryId: "ben_4", payOn: startsOn });
    const once = { every: "once", starts_on: startsOn, purpose: "staff", request_id: "request_1" };
    const recurring = { ...once, beneficiary_id: "ben_4", amount: "180.00", currency: "GBP" };
    await send(`${Z}/recurring-payments`, recurring, scaHeaders(world));
    world.clock.advance(MINUTE);
    const bank_details = { account_number: "11112222" };
    await patch(`${Z}/beneficiaries/ben_4`, { beneficiary: { bank_details } }, scaHeaders(world));
    const before = balanceOf(world, "10", "GBP");
    world.clock.advance(3 * DAY);
    // The failed payment must also leave the balance alone, so the code and the difference are
    // checked together.
    expect([scheduled.failure?.code, balanceOf(world, "10", "GBP") - before]).toEqual(["RECIPIENT_CHANGED", 0]);
    const [row] = (await get(`${Z}/recurring-payments`)).body.items;
    expect(row).toMatchObject({ status: "paused", last_failed_on: startsOn });
  });

  // These are thrown at once and make no payment, unlike a lack of money or a closed account,
  // which give a payment that ends as FAILED. The texts are only parts of the messages.
  it.each([
    [{ beneficiaryId: "ben_9" }, "need checking"],
    [{ currency: "EUR" }, "different currency"],
    [{ brandId: "17" }, "doesn't exist"],
    [{ payOn: "2001-01-01" }, "up to a year ahead"],
  ])("is refused with %o", (more, message) => {
    expect(() => sendPayment(new World(), { ...order, ...more })).toThrow(message);
  });

  it("is made once for a request id, which serves no other body", async () => {
    const mara = withPayRoute();
    const before = balanceOf(mara.world, "10", "GBP");
    const pay = (note: string) => mara.post(`${Z}/test-pay`, { request_id: "transfer_1", note });
    expect((await pay("a")).body.item.id).toBe((await pay("a")).body.item.id);
    expect((await pay("b")).body.code).toBe("REQUEST_ID_REUSED");
    // Three requests were sent, yet one amount is gone: the repeat got the first payment back, and
    // the changed note was refused.
    expect(balanceOf(mara.world, "10", "GBP")).toBe(before - order.amount);
  });

  it("takes an owner or admin, a second one where the brand asks for it, and payments that aren't paused", async () => {
    const mara = withPayRoute();
    // Each user gets a request id of their own, so that no answer comes from another user's
    // request.
    const codeFor = async (user: { id: string }) =>
      (await mara.as(user).post(`${Z}/test-pay`, { request_id: `transfer_${user.id}` })).body.code;
    const ask = { approval: { required: true }, expected_version: 1 };
    // The refused attempt must leave the version at 1, or the owner's change on the next line,
    // which expects 1, would be stale.
    expect((await mara.as(USERS.admin).put(`${Z}/settings`, ask)).body.code).toBe("NOT_OWNER");
    await mara.put(`${Z}/settings`, ask);
    expect(await codeFor(USERS.producer)).toBe("forbidden");
    expect(await codeFor(USERS.platformStaff)).toBe("NOT_OWNER_OR_ADMIN");
    expect(await codeFor(USERS.owner)).toBe("SECOND_PERSON_REQUIRED");
    // An accepted payment is answered with an item and no code.
    expect(await codeFor(USERS.admin)).toBeUndefined();
    bankAccounts(mara.world).change("10", { arePaymentsPaused: true });
    // The admin repeats a request id that has already paid and is still refused, since the route
    // makes its checks ahead of oncePerRequestId.
    expect(await codeFor(USERS.admin)).toBe("TRANSFERS_PAUSED");
  });
});

it("answers a stale change of the settings with those that hold", async () => {
  const { put } = signIn();
  await put(`${Z}/settings`, { automations: { low_balance: "off" }, expected_version: 1 });
  // The first change made this version 2, so expecting 1 is stale. The answer carries the settings
  // in force, and approval still being off shows that nothing of the refused change was kept.
  const { status, body } = await put(`${Z}/settings`, { approval: { required: true }, expected_version: 1 });
  expect([status, body.code]).toEqual([409, "VERSION_CONFLICT"]);
  expect(body.item).toMatchObject({ version: 2, approval: { required: false }, automations: { low_balance: "off" } });
});

it("holds a rate for its own brand, for a minute", async () => {
  const { world, get } = signIn();
  const { item } = (await get(`${Z}/fx/quote?sell_currency=GBP&buy_currency=EUR&side=sell&amount=1000`)).body;
  // 1000 GBP at the mid rate of 1.15 would be 1150.00 EUR; the 1144.25 quoted is 0.5% less.
  expect(item).toMatchObject({ buy: { amount: "1144.25", currency: "EUR" }, mid_rate: "1.15" });
  expect(heldQuote(world, "10", item.quote_id).buy.amount).toBe(114_425);
  // Another brand gets the same message as for a quote that has run out.
  expect(() => heldQuote(world, "17", item.quote_id)).toThrow("run out");
  world.clock.advance(MINUTE);
  expect(() => heldQuote(world, "10", item.quote_id)).toThrow("run out");
});

it("gives a new recipient no id that another has had, also once a promoter's old account is gone", async () => {
  const { world, post: send } = signIn();
  const { beneficiary, transfer_methods } = beneficiaries(world).find("ben_4")!;
  const add = async (request_id: string) =>
    (await send("brand/10/banking/beneficiaries", { beneficiary, transfer_methods, request_id }, scaHeaders(world)))
      .body.item.id;
  const first = await add("request_1");
  // Takes the number of recipients back to what it was before the first one was added, so an id
  // made by counting rows would come out the same again.
  beneficiaries(world).remove("ben_13");
  expect(await add("request_2")).not.toBe(first);
});

it("takes a consent only with every required agreement of its own manifest", async () => {
  const { world, get } = signIn();
  const { manifest_id, agreements } = (await get(`${Z}/consent-manifest?purpose=cardholder&country_code=GB`)).body;
  // The first two agreements are enough for GB, and leaving out the first is refused. The same
  // acceptances fail for US, as they belong to the manifest for GB.
  const acceptances = agreements.slice(0, 2).map((agreement: object) => ({ ...agreement, accepted: true }));
  expect(() => checkConsent(world, "cardholder", "GB", { manifest_id, acceptances })).not.toThrow();
  expect(() => checkConsent(world, "cardholder", "US", { manifest_id, acceptances })).toThrow("Accept every");
  expect(() => checkConsent(world, "cardholder", "GB", { manifest_id, acceptances: acceptances.slice(1) })).toThrow(
    "Accept every",
  );
});

it("lets the desk pay money in and send a payment back", async () => {
  const { world, app } = signIn();
  // Sends a form as a browser would, straight to the app rather than through the signed-in client.
  const desk = (name: string, values: Record<string, string>) =>
    app.request(`/_outside/bank/${name}`, { method: "POST", body: new URLSearchParams(values) });
  const payment = sendPayment(world, order);
  // Lets the payment go through first, so that the balance read next is already without its
  // 250.00.
  world.clock.advance(MINUTE);
  const before = balanceOf(world, "10", "GBP");
  await desk("deposit", { brandId: "10", amount: "12.50", currency: "GBP" });
  await desk("return", { paymentId: payment.id });
  // A payment can be sent back once. The second try finds nothing to return, and the sum below
  // counts the amount a single time.
  expect((await desk("return", { paymentId: payment.id })).status).toBe(404);
  expect(balanceOf(world, "10", "GBP")).toBe(before + 1250 + order.amount);
});

it("lists the events whose payout is due, with their end as a moment", async () => {
  const { items } = (await signIn().get(`${Z}/events?filter=payout_due&search=kyoto`)).body;
  // Matching against a list also fixes its length, so the filter and the search must leave exactly
  // this one event.
  expect(items).toMatchObject([{ event_id: "110", lifecycle: "ended", end_at: expect.stringContaining("T12:00") }]);
});
