/*
 * Follows an event's money from the sales ledger to the bank and on to those who are owed it. The
 * tests call the API through the client from `signIn`, and change the world's tables directly
 * where a case needs it. Payouts and scheduled payments happen as `world.clock` moves, so a change
 * has to be made before the clock passes the moment at which it matters. Figures in the ledger are
 * whole cents, while the banking routes take and give decimal text: 50_000 is "500.00".
 */
import { expect, it } from "vitest";
import { payablesAt } from "../../artists/payables.ts";
import { DAY } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { salesOf } from "../../sales/ledger.ts";
import { issueGuestTickets, refundOrder } from "../../sales/writes.ts";
import { signIn } from "../../test-client.ts";
import { ticketTypes } from "../../tickets/inventory.ts";
import { toApiDay } from "../../times.ts";
import { payoutDueAt } from "../bank-events.ts";
import { bankAccounts } from "../account.ts";
import { balanceOf, movementsOf, post } from "../ledger.ts";
import { eventMethods, paymentMethods } from "../payment-methods/methods.ts";
import { scaHeaders } from "../security.ts";
import { payees } from "./payee-rows.ts";

it("pays out what buyers have paid, and takes back what goes back to them once the balance covers it", async () => {
  const { world, get } = signIn();
  const currencies = async () => (await get("brand/10/banking/events/101/statement")).body.item.currencies;
  // Reads the first currency of the statement in cents. Rounding is needed because
  // `Number("19.99") * 100` falls just short of 1999. The fields that hold no money, such as
  // `tickets_sold`, come out as NaN and aren't picked.
  const statement = async () => {
    const [own] = await currencies();
    const { sales, charges, discounts, refunds, earned, paid_out, spent } = Object.fromEntries(
      Object.entries<{ amount: string }>(own).map(([name, { amount }]) => [name, Math.round(Number(amount) * 100)]),
    );
    // Checked at each reading, so the parts of the statement have to add up after the advert, the
    // cash order and the refund too.
    expect(sales! + charges! - discounts! - refunds!).toBe(earned);
    return { earned, paid_out, spent };
  };
  // Gives the event a second currency before anything is paid out. Taking the last such order
  // leaves the earlier ones in pounds, which `statement` expects to find first.
  salesOf(world, "101").orders.findLast(
    ({ status, paymentMethod }) => status === "Paid" && paymentMethod === "Card",
  )!.currency = "EUR";
  // The due moment itself is enough: `payOutEvents` waits only while the due time is later than
  // now.
  world.clock.moveTo(new Date(payoutDueAt(world.events.find("101")!)!));
  const { earned: takings = 0 } = await statement();
  // Paid by a link.
  const advert = { amount: 15_000, currency: "GBP", description: "Programme advert" };
  // A deposit with a source counts as earned and as paid out at once. `payoutsOf` leaves it out,
  // so the next payout doesn't mistake it for ticket money already handed over.
  post(world, "10", { ...advert, type: "deposit", eventId: "101", sourceId: "link_2" });
  const paid = await statement();
  expect(paid).toEqual({ earned: takings + 15_000, paid_out: takings + 15_000, spent: 0 });

  // What was taken at the door in cash isn't the bank's to pay out.
  const online = salesOf(world, "101").orders.find(
    ({ status, paymentMethod }) => status === "Paid" && paymentMethod === "Card",
  )!;
  online.paymentMethod = "Cash";
  expect((await statement()).earned).toBeLessThan(paid.earned!);
  // Put back before the clock moves again, or the next payout would take the order's money back
  // from the brand.
  online.paymentMethod = "Card";

  const order = salesOf(world, "101").orders.find(({ charges, status }) => status === "Paid" && charges.length)!;
  const earned = paid.earned! - refundOrder(world, order).amount;
  const held = balanceOf(world, "10", "GBP");
  // Empties the balance, so that the refund isn't covered and `payOut` leaves it for another day.
  // The entry names no event, which keeps it out of the statement: there `earned` falls at once,
  // while `paid_out` stays as it was.
  post(world, "10", { type: "other", amount: -held, currency: "GBP", description: "" });
  world.clock.advance(DAY);
  expect(await statement()).toEqual({ ...paid, earned });
  // With the balance restored, the next day's run posts the refund as a negative entry, and
  // `paid_out` comes down to `earned`.
  post(world, "10", { type: "deposit", amount: held, currency: "GBP", description: "" });
  world.clock.advance(DAY);
  expect(await statement()).toEqual({ earned, paid_out: earned, spent: 0 });
  const [, euros] = await currencies();
  expect(euros).toMatchObject({ currency: "EUR", paid_out: euros.earned });
});

// With the collection "provider", `payOut` returns before posting anything. The statement still
// gives `paid_out` as equal to `earned`, since the buyers' money has reached the organiser
// directly; the movements show that none of it passed through the bank.
it("pays nothing out for an event whose buyers pay into the organiser's own account at Stripe", async () => {
  const { world, get } = signIn();
  eventMethods(world).add({ id: "101", methodId: "2" });
  paymentMethods(world).find("2")!.connected_at = "2020-01-01T00:00:00Z";
  world.clock.moveTo(new Date(payoutDueAt(world.events.find("101")!)! + DAY));
  const { event, currencies } = (await get("brand/10/banking/events/101/statement")).body.item;
  expect(event).toMatchObject({ collection: "provider", payout: { state: "direct" } });
  expect(currencies[0].paid_out).toEqual(currencies[0].earned);
  const movements = movementsOf(world, "10").filter(({ eventId }) => eventId === "101");
  expect(movements.filter(({ description }) => description.startsWith("Ticket sales"))).toEqual([]);
});

it("leaves in the balance at Stripe what has yet to be paid out", async () => {
  const { world, get, post: send } = signIn();
  const balances = async () => {
    const account = { connected_account_id: "acct_LanternHall" };
    const { clientSecret } = (await send("brand/10/stripe-connect-account-session", account)).body.data;
    return JSON.stringify((await get(`/_outside/stripe/embedded/payouts/${clientSecret}`)).body);
  };
  const { displayName } = world.events.find("101")!;
  // The event's name in the page's data stands for its money: it is there until the payout falls
  // due and gone a day later.
  expect(await balances()).toContain(displayName);
  world.clock.moveTo(new Date(payoutDueAt(world.events.find("101")!)! + DAY));
  expect(await balances()).not.toContain(displayName);
});

it("leaves out of the payout what a company has paid into the organiser's own account", async () => {
  const { world, post: send, get } = signIn();
  const earned = async () => (await get("brand/10/banking/events/101/statement")).body.item.currencies[0].earned;
  const order = salesOf(world, "101").orders.find(({ status }) => status === "Pending")!;
  // Set before the first reading, so that the two readings differ by nothing but the order's being
  // marked as paid. The status is compared as well, to show that the call did take effect.
  order.paymentMethod = "Invoice";
  const before = await earned();
  await send(`event/101/order/${order.id}/mark-as-paid`);
  expect([order.status, await earned()]).toEqual(["Paid", before]);
});

it("expects no payout of an event whose tickets are free", async () => {
  const { world, get } = signIn();
  const event = world.events.find("103")!;
  const state = async () => (await get("brand/10/banking/events/103/statement")).body.item.event.payout.state;
  const buyer = { firstName: "Ida", lastName: "Holm", email: "ida@example.com" };
  issueGuestTickets(world, event, [{ buyer, tickets: [{ typeId: "231", quantity: 2 }] }]);
  // Others may still be sold.
  expect(await state()).toBe("expected");
  // Guest tickets alone don't settle it, as long as a type with a price might still sell. With
  // every face value at nought there is nothing to wait for.
  for (const type of ticketTypes(world).all(({ eventId }) => eventId === "103")) type.faceValue = 0;
  expect(await state()).toBe("not_applicable");
});

it("pays an event out to one brand, also where it belongs to another since, which sees none of its recipients", async () => {
  const { world, patch, get } = signIn();
  const account = bankAccounts(world).find("10")!;
  // Brand 11 gets an active account, so that `payOutEvents` goes through its events as well.
  // Without one the absence of movements would prove nothing.
  bankAccounts(world).add({ ...account, id: "11" });
  const before = balanceOf(world, "10", "GBP");
  await patch("events/107", { owner: "11" });
  await patch("events/108", { owner: "10" });
  world.clock.advance(2 * DAY);
  // An event already paid is looked at again only if `wasPaidToOwner` finds that its present owner
  // had the money. Otherwise a change of owner would pay the same takings out twice.
  expect([balanceOf(world, "10", "GBP"), movementsOf(world, "11")]).toEqual([before, []]);
  world.brands.change("11", { isBankingEnabled: true });
  const { items } = (await get("brand/11/banking/events/107/payees")).body;
  expect(items.map(({ name, recipient }: Record<string, unknown>) => [name, recipient])).toEqual([
    ["Nadia Rahman", undefined],
    ["Quayside Properties", undefined],
  ]);
});

it("leaves the money of an event with a bank account of its own out of the brand's balance", async () => {
  const { world, get } = signIn();
  const before = balanceOf(world, "10", "GBP");
  // Done before the payout is due, so that the run finds the collection "other" and posts nothing.
  // The state still becomes "paid", and the statement then shows the earnings as paid out and
  // nothing as spent.
  world.events.change("101", { flagPaymentDetails: true });
  world.clock.moveTo(new Date(payoutDueAt(world.events.find("101")!)!));
  const { event, currencies } = (await get("brand/10/banking/events/101/statement")).body.item;
  expect([event.collection, event.payout.state, balanceOf(world, "10", "GBP")]).toEqual(["other", "paid", before]);
  expect(currencies[0]).toMatchObject({ paid_out: currencies[0].earned, spent: { amount: "0.00" } });
});

it("still owes what a payment has left to somebody whom the team listed", async () => {
  const { world, post, get } = signIn();
  const payment = { payee_id: "1", beneficiary_id: "ben_2", amount: "500.00", currency: "GBP", purpose: "supplier" };
  const order = { name: "Sound", event_id: "101", items: [payment], request_id: "brightwire-1" };
  const { batch_id, version } = (await post("brand/10/banking/payout-batches", order)).body.item;
  const send = `brand/10/banking/payout-batches/${batch_id}/send`;
  await post(send, { expected_version: version }, scaHeaders(world));
  const { items } = (await get("brand/10/banking/events/101/payees")).body;
  const owed = items.filter(({ name }: { name: string }) => name === "Brightwire");
  // One debt of 960.00 appears as two rows: the 500.00 on its way, and the 460.00 that the payment
  // leaves. The clock isn't moved after sending, so the first is still in payment.
  expect(owed).toMatchObject([
    { amount: "500.00", status: "in_payment" },
    { amount: "460.00", status: "open" },
  ]);
});

it("suggests the recipient of an act's name, unless two have it", async () => {
  const { world, post, get } = signIn();
  const names = ["Sam Taylor", "The Velvet Foxes LLP"];
  for (const display_name of names)
    await post("event/106/talent-bookings", { display_name, fee_amount_cents: 45_000, fee_currency: "GBP" });
  // Adds a payee row that ties the name Sam Taylor to "ben_10". As the name then fits more than
  // one recipient, no beneficiary is suggested for it, while the other act still gets its own.
  payees(world).add({ ...payees(world).find("4")!, id: "99", name: "Sam Taylor", beneficiaryId: "ben_10" });
  const { suggestions } = (await get("brand/10/banking/events/106/payees")).body;
  const recipients = names.map(
    (name) => suggestions.find((each: { name: string }) => each.name === name).beneficiary_id,
  );
  expect(recipients).toEqual([undefined, "ben_3"]);
});

const FOXES = { beneficiary_id: "ben_3", currency: "GBP", purpose: "performer" };

// `fee` and `deposit` are in the currency's smallest unit, `amount` is decimal text in pounds. The
// deposit is part of the fee: of 80_000 with a deposit of 30_000, a payment of "400.00" leaves
// 40_000. Money to another account counts for the act only where it fits what is owed: "800.00" is
// the whole fee and "400.00" one half of it, but "500.00" fits neither, so the fee stays open and
// the payment is listed under its recipient.
it.each([
  { fee: 80_000, amount: "800.00", owed: 0 },
  { fee: 80_000, amount: "300.00", owed: 50_000 },
  { fee: 80_000, deposit: 30_000, amount: "800.00", owed: 0 },
  { fee: 80_000, deposit: 30_000, amount: "400.00", owed: 40_000 },
  // With tax.
  { fee: 80_000, deposit: 30_000, amount: "960.00", owed: 0 },
  { fee: 80_000, amount: "800.00", purpose: "other", owed: 0 },
  // Travel costs.
  { fee: 80_000, amount: "60.00", purpose: "other", owed: 80_000, others: ["The Velvet Foxes LLP"] },
  // The account of one of them.
  { fee: 80_000, amount: "800.00", beneficiary_id: "ben_4", owed: 0 },
  { fee: 80_000, deposit: 40_000, amount: "400.00", beneficiary_id: "ben_4", owed: 40_000 },
  { fee: 80_000, amount: "500.00", beneficiary_id: "ben_4", owed: 80_000, others: ["Nadia Rahman"] },
  {
    fee: 80_000,
    amount: "800.00",
    beneficiary_id: "ben_4",
    also: "ben_13",
    owed: 80_000,
    others: ["Nadia Rahman", "Ines Ferreira"],
  },
  // Their account takes no dinars.
  { fee: 320_000, fee_currency: "KWD", amount: "830.00", owed: 0 },
])("owes an act what a batch leaves that only names the event: %o", async ({ owed, others = [], ...given }) => {
  const { fee, fee_currency = "GBP", deposit = 0, also, ...payment } = given;
  const { world, post } = signIn();
  const act = { display_name: "The Velvet Foxes", fee_amount_cents: fee, fee_currency, deposit_amount_cents: deposit };
  await post("event/106/talent-bookings", act);
  // A case's own `beneficiary_id` or `purpose` replaces that of `FOXES`, as it is spread later.
  // `also` adds a second performer to the batch, after which "800.00" to one of them no longer
  // settles the act's fee.
  const items = [{ ...FOXES, ...payment }, ...(also ? [{ ...FOXES, beneficiary_id: also, amount: "150.00" }] : [])];
  const order = { name: "Fees", event_id: "106", items, request_id: "soloists-1" };
  const { batch_id, version } = (await post("brand/10/banking/payout-batches", order)).body.item;
  await post(`brand/10/banking/payout-batches/${batch_id}/send`, { expected_version: version }, scaHeaders(world));
  world.clock.advance(DAY);
  const payables = payablesAt(world, "106");
  // Summed over the payables, so a case needn't say how the rest is divided between deposit and
  // balance.
  expect(sum(payables, ({ outstanding_cents }) => outstanding_cents)).toBe(owed);
  expect(payables.flatMap(({ payee, what }) => (what === "other" ? payee : []))).toEqual(others);
});

// Dinars have three decimals: the fee is 250.125 and the deposit 100.375, which leaves 149.750.
// Either sum in pounds has to settle the deposit exactly, with no remainder from the rate and
// nothing taken off the balance.
it.each(["255.00", "270.00"])("owes the balance, and no part of a deposit in dinars paid with £%s", async (amount) => {
  const { world, post, get } = signIn();
  const act = { display_name: "Huda Salem", fee_amount_cents: 250_125, deposit_amount_cents: 100_375 };
  await post("event/106/talent-bookings", { ...act, fee_currency: "KWD" });
  const payeesAt = "brand/10/banking/events/106/payees";
  const [{ suggestion_id, name, role }] = (await get(payeesAt)).body.suggestions;
  const listed = { suggestion_id, name, role, amount, currency: "GBP", request_id: "deposit-1" };
  const { payee_id, version } = (await post(payeesAt, listed)).body.item;
  await post(`${payeesAt}/${payee_id}/mark-paid-elsewhere`, { expected_version: version });
  expect(payablesAt(world, "106").map(({ outstanding_cents }) => outstanding_cents)).toEqual([149_750, 0]);
});

it("owes nobody what a recurring payment for the event has paid, nor what the team has typed in and paid", async () => {
  const { world, post, get } = signIn();
  const [name, role, payeesAt] = ["The Velvet Foxes", "performer", "brand/10/banking/events/106/payees"];
  await post("event/106/talent-bookings", { display_name: name, fee_amount_cents: 80_000, fee_currency: "GBP" });
  const typed = { name, role, amount: "800.00", currency: "GBP", request_id: "typed-in-1" };
  const { payee_id, version } = (await post(payeesAt, typed)).body.item;
  // A payee typed in with the act's name and role already stands for it, so the act isn't
  // suggested a second time.
  expect((await get(payeesAt)).body.suggestions).toEqual([]);
  // Removed again, so that the recurring payment is what settles the fee. It starts tomorrow,
  // hence the two days by which the clock is advanced.
  await post(`${payeesAt}/${payee_id}/remove`, { expected_version: version });
  const payment = {
    ...FOXES,
    amount: "800.00",
    every: "once",
    starts_on: toApiDay(+world.now() + DAY),
    event_id: "106",
  };
  await post("brand/10/banking/recurring-payments", { ...payment, request_id: "once-only-1" }, scaHeaders(world));
  world.clock.advance(2 * DAY);
  expect(payablesAt(world, "106").map(({ state, total_cents }) => [state, total_cents])).toEqual([["paid", 80_000]]);
});

it("counts once what was paid: to a buyer, to an act by somebody else's account, and to the crew in cash", async () => {
  const { world, post } = signIn();
  // Gives what was paid since the start of the test. It uses `before`, declared below it, and so
  // can't be called until that has been set.
  const paid = () =>
    sum(payablesAt(world, "101"), ({ payments }) => sum(payments, ({ amount_cents }) => amount_cents)) - before;
  const before = sum(payablesAt(world, "101"), ({ payments }) => sum(payments, ({ amount_cents }) => amount_cents));
  const order = salesOf(world, "101").orders.find(({ status }) => status === "Pending")!;
  order.paymentMethod = "Invoice";
  await post(`event/101/order/${order.id}/mark-as-paid`);
  const refund = { ...FOXES, amount: String(refundOrder(world, order).amount / 100), purpose: "refund" };
  // As much as an act's deposit, which was paid before.
  const fee = { ...FOXES, beneficiary_id: "ben_4", amount: "900.00" };
  const batch = { name: "Others", event_id: "101", items: [refund, fee], request_id: "others-1" };
  const { batch_id, version } = (await post("brand/10/banking/payout-batches", batch)).body.item;
  await post(`brand/10/banking/payout-batches/${batch_id}/send`, { expected_version: version }, scaHeaders(world));
  world.clock.advance(DAY);
  // The refund in the same batch went to a buyer and settles no debt of the event's, so just the
  // 900.00 fee counts.
  expect(paid()).toBe(90_000);
  // Records by hand the 900.00 that the bank has already paid. The total must stay at 90_000 and
  // not become 180_000.
  const balance = { payable_kind: "balance", payable_id: 2, amount_cents: 90_000, currency: "GBP" };
  await post("event/101/payments", { ...balance, paid_on: toApiDay(world.now()), method: "bank_transfer" });
  expect(paid()).toBe(90_000);
  await post("brand/10/banking/events/101/payees/3/mark-paid-elsewhere", { expected_version: 1 });
  // The crew's 320.00 in cash is new money, and brings the total to 122_000.
  expect(paid()).toBe(90_000 + 32_000);
});

it("suggests the account into which somebody was paid at an earlier event", async () => {
  const { post, get } = signIn();
  const owed = { name: "DJ Marigold", role: "performer", amount: "500.00", currency: "GBP", request_id: "marigold-1" };
  // Being listed with an account at event 107 is enough for the suggestion at 106; no batch is
  // sent.
  await post("brand/10/banking/events/107/payees", { ...owed, beneficiary_id: "ben_13" });
  const act = { display_name: "DJ Marigold", fee_amount_cents: 60_000, fee_currency: "GBP" };
  await post("event/106/talent-bookings", act);
  const { suggestions } = (await get("brand/10/banking/events/106/payees")).body;
  expect(suggestions).toMatchObject([{ name: "DJ Marigold", beneficiary_id: "ben_13" }]);
});

it("has what traders have paid, once", async () => {
  const { world, get, post: send } = signIn();
  const page = async () => (await get("event/101/trader-invoices?limit=100")).body;
  const [open] = (await page()).data.filter(({ status }: { status: string }) => status === "open");
  // The entries in the bank whose source is a trader's invoice must add up to what the invoices'
  // own totals say was paid.
  async function compare() {
    const inBank = movementsOf(world, "10").filter(({ sourceId }) => sourceId?.startsWith("trader_invoice_"));
    const [{ paid_cents }] = (await page()).meta.totals;
    expect(sum(inBank, ({ amount }) => amount)).toBe(paid_cents);
    return paid_cents;
  }
  // The bank's history is made when it is first asked for.
  for (let time = 0; time < 2; time++) await send(`/_outside/trader-invoice/${open.sales_vendor_id}/${open.id}`);
  // More than this one invoice, so those paid earlier are in the bank's history too.
  expect(await compare()).toBeGreaterThan(open.amount_cents);
});
