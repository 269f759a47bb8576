/*
 * Checks what an event owes its acts, suppliers, vendors and crew, and that payments, invoices,
 * cancellations and changed fees leave the sums right. A test takes a world of its own, changes it
 * through its tables or a signed-in client, then reads the payables again. The bank's side is
 * followed as well, since listed payees and prepared batches must give way once less is owed.
 * Amounts are whole numbers in the tables, such as 18_500 for £185.00, and decimal strings in
 * banking requests. The bank's payments take time on the world's clock, which the test has to move
 * on itself.
 */
import { expect, it } from "vitest";
import { createBatch, orderOf } from "../banking/batches.ts";
import { payees } from "../banking/home/payee-rows.ts";
import { sendPayment } from "../banking/payments.ts";
import { scaHeaders } from "../banking/security.ts";
import { DAY } from "../clock.ts";
import { sum } from "../rows.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";
import { toApiDay } from "../times.ts";
import { offerTo, venueOffers } from "../venue-operations/offers.ts";
import { enter } from "../workspace/collection.ts";
import { vendorThreads } from "../workspace/vendor-threads.ts";
import { World } from "../world.ts";
import { agentPapers } from "./agent-papers.ts";
import { artists } from "./artists.ts";
import { costFields, costs, purchaseOrders } from "./deals.ts";
import { contracts } from "./contracts.ts";
import { paperPdf } from "./paper-pdf.ts";
import { allOwedAt, commitmentsAt, payablesAt, paymentsDueAt, type Payable } from "./payables.ts";

it("counts a payment once, whether it is recorded with the event or made by the bank", async () => {
  const world = new World();
  // Read anew on each call, since a row that was kept from before would not show what the payments
  // have changed.
  const printer = () => payablesAt(world, "101").find(({ payee }) => payee === "Old Market Print")!;
  const { payable_kind, payable_id, currency } = printer();
  const paid = { payable_kind, payable_id, currency, amount_cents: 8_500, paid_on: "2027-01-02", method: "cash" };
  await signIn(USERS.owner, world).post("event/101/payments", paid);
  const payee = payees(world).find("2")!;
  // The order comes to 18,500. The 8,500 in cash lowers what the bank is to pay to 10,000.
  expect(payee.amount).toBe(10_000);

  const item = { payeeIds: [payee.id], beneficiaryId: "ben_2", amount: 10_000, currency, purpose: "supplier" };
  const order = { brandId: "10", eventId: "101", name: "Print", preparedBy: USERS.owner.id, items: [item] };
  const batch = createBatch(world, order);
  // Ties the bank's payment to the batch item, and through its payeeIds to the order.
  batch.items[0]!.paymentId = sendPayment(world, orderOf(batch, batch.items[0]!)).id;
  // While the bank is at work nothing is outstanding any more, yet only the cash is listed as a
  // payment. The bank's own joins the list once it has gone through, and can't be reversed here.
  expect(printer()).toMatchObject({ state: "in_payment", outstanding_cents: 0, payments: [{ reversible: true }] });
  world.clock.advance(60_000);
  expect(printer()).toMatchObject({ state: "paid", payments: [{ reversible: true }, { reversible: false }] });

  const [committed] = commitmentsAt(world, "101");
  const { total_cents, orders_cents, costs_cents, hire_cents } = committed!;
  // The total has to agree both with its own three parts and with the rows of allOwedAt, so
  // nothing is counted in two of them or left out.
  expect(total_cents).toBe(orders_cents + costs_cents + hire_cents);
  expect(total_cents).toBe(sum(allOwedAt(world, "101"), (each) => each.total_cents));
});

// A fee of 0 is tried as well, because a deposit booked earlier must not remain owed beside it.
it.each([70_000, 0])("owes an act its new offer's fee of %i and no more, whatever deposit was booked", async (fee) => {
  const { world, get, post } = signIn();
  const offer = offerTo(world, "6")!;
  venueOffers(world).change(offer.id, { guarantee_cents: fee, deposit_percent: null, deposit_cents: null });
  await post(`brand/10/venue-ops/offers/${offer.id}/answer`, { answer: "accepted" });
  const { acts } = (await get("event/101/paperwork")).data;
  const act = acts.find(({ talent_booking_id }: { talent_booking_id: number }) => talent_booking_id === 6);
  // Takes over each field in which the accepted offer differs from the booking, so that no old
  // deposit is left by the choice of fields.
  const fields = act.offer_differences.map(({ field }: { field: string }) => field);
  // Read just before the request that names it, so that it fits whatever the steps above have done
  // to the booking.
  const expected_version = artists(world).find("6")!.version;
  await post("event/101/paperwork/booking-values", { talent_booking_id: 6, source: "offer", fields, expected_version });
  const owed = payablesAt(world, "101").filter(({ payee }) => payee === offer.performer_name);
  expect(sum(owed, ({ total_cents }) => total_cents)).toBe(fee);
});

it("lets an order that is paid in part be changed to what the supplier asks for, or cancelled, and loses no payment", async () => {
  const { world, patch, post } = signIn();
  const printer = () => payablesAt(world, "101").find(({ payee }) => payee === "Old Market Print")!;
  const { payable_kind, payable_id, currency } = printer();
  await post("event/101/payments", { payable_kind, payable_id, currency, amount_cents: 8_500, paid_on: "2027-01-02" });
  const order = "event/101/purchase-orders/2";
  const change = (quantity: number) => patch(order, { lines: [{ name: "Posters", quantity, unit_cents: 185 }] });
  // 40 posters at 185 come to 7,400, less than the 8,500 already paid, so the change is refused.
  expect((await change(40)).status).toBe(422);
  const another = { supplier_name: "Quay Print", supplier_email: "hello@quay-print.example" };
  // The supplier can't be exchanged either, as the payment went to this one.
  expect((await patch(order, another)).fields).toHaveProperty("supplier_name");
  await change(90);
  // 90 posters come to 16,650, but until the changed order is approved it counts for no more than
  // what was paid. Approval brings back the other 8,150, and cancelling takes them off again
  // without losing the 8,500.
  expect(printer()).toMatchObject({ total_cents: 8_500, outstanding_cents: 0 });
  await post(`${order}/approve`);
  expect(printer()).toMatchObject({ total_cents: 16_650, outstanding_cents: 8_150 });
  await post(`${order}/cancel`, { reason: "Another printer does it" });
  expect(printer()).toMatchObject({ total_cents: 8_500, outstanding_cents: 0 });
});

it("keeps what has arrived of each item of an order that changes, also of two with one name", async () => {
  const { world, patch } = signIn();
  const order = purchaseOrders(world).find("3")!;
  // With one name for both lines, the name can't tell which count belongs to which.
  order.lines = order.lines.map((line) => ({ ...line, name: "Towel" }));
  // The request says nothing of what has arrived, so the 36 and 60 can only come from the lines as
  // they were, each in its own place.
  const lines = order.lines.map(({ name, quantity }) => ({ name, quantity, unit_cents: 350 }));
  await patch("event/101/purchase-orders/3", { lines });
  expect(order.lines.map(({ arrived }) => arrived)).toEqual([36, 60]);
});

it("owes each part of an order when its invoice says", async () => {
  const { world, post } = signIn();
  const printer = () =>
    paymentsDueAt(world, "101")
      .filter(({ payee }) => payee === "Old Market Print")
      .map(({ outstanding_cents, due_date }) => [outstanding_cents, due_date]);
  // The day on which the order is due before there is an invoice; what no invoice covers stays due
  // then.
  const [[, delivery]] = printer() as [[number, string]];
  for (const [name, text] of [
    ["deposit", "Total: £35.00\nDue 31 December 2026"],
    ["second part", "Sub-total: £41.67\nTotal: £50.00\nDue 1 January 2027"],
  ] as const) {
    const form = new FormData();
    form.append("file", await paperPdf(`${name}.pdf`, text));
    await post("event/101/purchase-orders/2/invoices", form);
    world.clock.advance(5_000);
  }
  const later = [
    [5_000, "2027-01-01"],
    [10_000, delivery],
  ];
  // Of 18,500 the invoices claim 3,500 and 5,000, which leaves 10,000 for the day of delivery. The
  // second invoice counts with its total of £50.00 and not with its sub-total.
  expect(printer()).toEqual([[3_500, "2026-12-31"], ...later]);
  // What the bank is to pay of it goes once somebody has paid that elsewhere.
  payees(world).remove("2");
  const listed = { name: "Old Market Print", role: "supplier", amount: "35.00", currency: "GBP" };
  const asSuggested = { ...listed, request_id: "the-deposit", suggestion_id: "purchase_order-2" };
  const made = await post("brand/10/banking/events/101/payees", asSuggested);
  const order = { payable_kind: "purchase_order", payable_id: 2, currency: "GBP" };
  // Pays exactly the deposit, so its part disappears from what is due, and the payee who was
  // listed for it is removed.
  await post("event/101/payments", { ...order, amount_cents: 3_500, paid_on: "2026-12-30" });
  expect(printer()).toEqual(later);
  expect(payees(world).find(made.body.item.payee_id)).toMatchObject({ status: "removed" });
});

it("owes an order by the day of its last invoice, where that replaces an earlier one", async () => {
  const { world, post } = signIn();
  for (const day of ["2 January 2027", "30 January 2027"]) {
    const form = new FormData();
    form.append("file", await paperPdf("invoice.pdf", `Total: £185.00\nDue ${day}`));
    await post("event/101/purchase-orders/2/invoices", form);
    world.clock.advance(5_000);
  }
  const printer = paymentsDueAt(world, "101").filter(({ payee }) => payee === "Old Market Print");
  // Both invoices are for the whole £185.00. One row of 18,500 shows that the second took the
  // place of the first and wasn't added to it.
  expect(printer).toMatchObject([{ outstanding_cents: 18_500, due_date: "2027-01-30" }]);
});

it("owes whom the team has listed with the bank, also what a payment in part leaves", async () => {
  const { get, post } = signIn();
  const owed = async () => {
    const { items, totals } = (await get("event/107/payments-due")).data;
    const own = items.filter(({ payee }: { payee: string }) => payee === "Nadia Rahman");
    return [totals[0].outstanding_cents, own.map((item: Payable) => [item.state, item.total_cents])];
  };
  // The event's total as it stands at first, to measure the later one against.
  const [total] = await owed();
  expect(await owed()).toEqual([total, [["no_date", 28_000]]]);
  const paid = { payable_kind: "payee", payable_id: 4, currency: "GBP", paid_on: "2027-01-02", method: "cash" };
  // One more than the 28,000 owed is refused, so the payment of 20,000 below starts from the full
  // sum.
  expect((await post("event/107/payments", { ...paid, amount_cents: 28_001 })).status).toBe(409);
  await post("event/107/payments", { ...paid, amount_cents: 20_000 });
  // A payment in part splits the row: 8,000 is still owed without a date, and 20,000 stands as
  // paid. The event's total falls by the 20,000.
  const left = [
    ["no_date", 8_000],
    ["paid", 20_000],
  ];
  expect(await owed()).toEqual([total - 20_000, left]);
});

it("owes a vendor whose quote was accepted, and no more than they were paid once they drop out", async () => {
  const { world, post } = signIn();
  const owed = () => payablesAt(world, "101").find(({ payee }) => payee === "Harbour Stewards");
  // A quote alone is no debt; the row appears once the thread is confirmed.
  expect(owed()).toBeUndefined();
  await post("event/101/vendor-threads/1/confirm");
  const { payable_kind, payable_id, currency, outstanding_cents } = owed()!;
  expect(outstanding_cents).toBe(118_000);
  await post("event/101/payments", { payable_kind, payable_id, currency, amount_cents: 50_000, paid_on: "2027-01-02" });
  vendorThreads(world).change("1", { status: "replied", quote: null });
  // Without the quote, the 118,000 shrinks to the 50,000 that was paid. The row stays, so the
  // payment isn't lost from view.
  expect(owed()).toMatchObject({ total_cents: 50_000, state: "paid" });
});

it("pays no vendor who drops out after their payment was prepared", async () => {
  const { world, app, post } = signIn();
  await post("event/101/vendor-threads/1/confirm");
  const [money, payeesAt] = [{ amount: "1180.00", currency: "GBP" }, "brand/10/banking/events/101/payees"];
  const stewards = { ...money, name: "Harbour Stewards", role: "supplier", suggestion_id: "vendor_quote-1" };
  const { payee_id } = (await post(payeesAt, { ...stewards, request_id: "the-stewards" })).body.item;
  const items = [{ ...money, payee_id, beneficiary_id: "ben_2", purpose: "supplier" }];
  const batch = { request_id: "stewards-1", name: "Stewards", event_id: 101, items };
  const batches = "brand/10/banking/payout-batches";
  const { batch_id } = (await post(batches, batch)).body.item;
  // The vendor withdraws from their own side, after the batch was prepared and before it is sent.
  await app.request("/_outside/vendor", { method: "POST", body: new URLSearchParams({ thread: "1", lost: "1" }) });
  // The vendor's loss has moved the batch on from version 1, so the request names 2 and is refused
  // for its payees and not for its version.
  const sent = await post(`${batches}/${batch_id}/send`, { expected_version: 2 }, scaHeaders(world));
  expect(sent.body).toMatchObject({ code: "PAYEES_CHANGED" });
});

it("counts what the bank has paid to the crew", () => {
  const world = new World();
  const before = payablesAt(world, "101").length;
  const order = { brandId: "10", eventId: "101", createdBy: USERS.owner.id, reference: "Doors" };
  sendPayment(world, { ...order, beneficiaryId: "ben_4", amount: 32_000, currency: "GBP" });
  // A payment to the crew that is still under way adds no row, as there was no debt for it to
  // settle. The row comes with the money, already paid.
  expect(payablesAt(world, "101")).toHaveLength(before);
  world.clock.advance(60_000);
  expect(payablesAt(world, "101").at(-1)).toMatchObject({ payee: "Nadia Rahman", state: "paid", total_cents: 32_000 });
});

it("owes an act nothing more once the bank has paid what its show was settled at", () => {
  const world = new World();
  const suggestionId = "balance-172";
  const owed = { brandId: "10", eventId: "107", name: "The Velvet Foxes", role: "performer", suggestionId };
  const money = { amount: 116_465, currency: "GBP" };
  // The suggestionId is what connects this payee with the booking's balance; the name is not
  // enough to go by.
  const payee = payees(world).create({ ...owed, ...money, version: 1, status: "open" });
  const item = { ...money, payeeIds: [payee.id], beneficiaryId: "ben_3", purpose: "performer" };
  const order = { brandId: "10", eventId: "107", name: "Fee", preparedBy: USERS.owner.id, items: [item] };
  const batch = createBatch(world, order);
  batch.items[0]!.paymentId = sendPayment(world, orderOf(batch, batch.items[0]!)).id;
  world.clock.advance(60_000);
  // Sums the whole event, so a remainder under another part of the fee would show up as well.
  expect(sum(payablesAt(world, "107"), (each) => each.outstanding_cents)).toBe(0);
});

it("counts the offer, the contract and the deposit of an act that is taken off and booked again", async () => {
  const { world, ...client } = signIn();
  // Taken out before the booking is deleted, to compare the new one with.
  const { display_name, fee_amount_cents, balance_amount_cents } = artists(world).find("2")!;
  const contract = contracts(world).find("2");
  await client.delete("event/101/talent-bookings/2");
  // Only the name is sent, so the fee, the deposit and the contract have to come from the booking
  // that was taken off.
  const { data: again } = await client.post("event/101/talent-bookings", { display_name });
  expect(contract).toMatchObject({ status: "fully_signed", talent_booking_id: again.id });
  const fees = payablesAt(world, "101").filter(({ payee, what }) => payee === display_name && what !== "per_diem");
  expect(sum(fees, ({ total_cents }) => total_cents)).toBe(fee_amount_cents);
  // The deposit counts as paid for the new booking too, which leaves the balance. The per diem is
  // kept out above, as it isn't part of the fee.
  expect(sum(fees, ({ outstanding_cents }) => outstanding_cents)).toBe(balance_amount_cents);
});

// In the first case the other show is booked while the first still stands, with the same contact.
// In the second the booking is gone before another act of that name, with an agency of its own, is
// booked.
it.each([
  ["the same act's other show", false, {}],
  ["another act of that name", true, { primary_contact_email: "jo@another-agency.example" }],
])("takes the deposit of a booking that fell through off no fee of %s", async (_, isRemovedFirst, contact) => {
  const { world, ...client } = signIn();
  const { display_name, primary_contact_email } = artists(world).find("2")!;
  const remove = () => client.delete("event/101/talent-bookings/2");
  if (isRemovedFirst) await remove();
  world.clock.advance(DAY);
  const other = { display_name, fee_amount_cents: 100_000, ...contact };
  const { data } = await client.post("event/101/talent-bookings", other);
  world.clock.advance(DAY);
  if (!isRemovedFirst) await remove();
  const owed = () => payablesAt(world, "101").filter(({ payee }) => payee === display_name);
  // The full 100,000 stays owed: the deposit paid for the removed booking must not be set against
  // this one, although the names agree.
  expect(sum(owed(), ({ outstanding_cents }) => outstanding_cents)).toBe(100_000);
  expect(offerTo(world, data.id)).toBeUndefined();
  // Nor once it is booked again.
  await client.post("event/101/talent-bookings", { display_name, primary_contact_email });
  // Narrowed to the other booking by its id, because the act that has been booked again shares its
  // name.
  const ofOther = owed().filter(({ payable_id }) => payable_id === Number(data.id));
  expect(sum(ofOther, ({ outstanding_cents }) => outstanding_cents)).toBe(100_000);
});

it("leaves the bank nobody to pay who is owed less by now, or nothing", async () => {
  const { world, ...client } = signIn();
  const owed = { brandId: "10", eventId: "101", role: "performer", currency: "GBP", version: 1 };
  // The suggestionId names the booking whose balance the payee is to get, which is how a later
  // change to that booking finds them.
  const balanceOf = (id: number, amount: number) =>
    payees(world).create({ ...owed, name: "", amount, suggestionId: `balance-${id}`, status: "open" });
  const [juniper, tin] = [balanceOf(2, 90_000), balanceOf(5, 60_000)];
  await client.delete("event/101/talent-bookings/2");
  await client.patch("event/101/talent-bookings/5", { fee_amount_cents: 100_000 });
  await client.post("event/101/purchase-orders/2/cancel", { reason: "Too dear" });
  // The first booking is gone and so is its payee. The second's fee of 100,000 less the deposit of
  // 60,000 leaves 40,000, to which its payee is lowered. The cancelled order's payee goes as well.
  expect([juniper, tin, payees(world).find("2")]).toMatchObject([
    { status: "removed" },
    { status: "open", amount: 40_000 },
    { status: "removed" },
  ]);
  const item = { payee_id: "2", beneficiary_id: "ben_2", amount: "185.00", currency: "GBP", purpose: "supplier" };
  const posters = { request_id: "posters-1", name: "Posters", event_id: 101, items: [item] };
  expect((await client.post("brand/10/banking/payout-batches", posters)).body).toMatchObject({
    code: "PAYEES_CHANGED",
  });
});

// In the first case the order is cancelled while the batch is still being prepared; in the second
// the batch has been sent but waits for a day a week ahead.
it.each([
  ["is sent", false, "PAYEES_CHANGED", "cancelled"],
  ["leaves on its day", true, "VERSION_CONFLICT", "failed"],
])("pays nobody for an order that is cancelled before its batch %s", async (_, isSent, code, status) => {
  const { world, ...client } = signIn();
  const pay_on = isSent ? toApiDay(+world.now() + 7 * DAY) : undefined;
  const item = { payee_id: "2", beneficiary_id: "ben_2", amount: "185.00", currency: "GBP", purpose: "supplier" };
  const prepared = { request_id: "posters-1", name: "Posters", event_id: 101, items: [item] };
  const batches = "brand/10/banking/payout-batches";
  const { batch_id: id } = (await client.post(batches, prepared)).body.item;
  const send = () => client.post(`${batches}/${id}/send`, { expected_version: version, pay_on }, scaHeaders(world));
  // send reads this when it is called and not when it is defined, so the new value below applies
  // to the second call.
  let version = 1;
  if (isSent) await send();
  await client.post("event/101/purchase-orders/2/cancel", { reason: "Too dear" });
  version = 2;
  expect((await send()).body).toMatchObject({ code });
  // An item that was never sent is cancelled, while one that was waiting for its day has failed.
  // In both cases the payee is removed.
  expect((await client.get(`${batches}/${id}`)).body.item.items).toMatchObject([{ status }]);
  expect(payees(world).find("2")).toMatchObject({ status: "removed" });
});

it("pays what the team has raised, until less is owed, also once it is reopened", async () => {
  const { world, ...client } = signIn();
  const payeesAt = "brand/10/banking/events/101/payees";
  const tin = { name: "Tin Harbour", role: "performer", amount: "600.00", currency: "GBP" };
  const made = await client.post(payeesAt, { ...tin, request_id: "tin-harbour", suggestion_id: "balance-5" });
  const { payee_id: id } = made.body.item;
  // Takes the payee's version anew for each step, as the steps before may have raised it.
  const act = (path: string, sent = {}) =>
    client.post(`${payeesAt}/${id}/${path}`, { ...sent, expected_version: payees(world).find(id)!.version });
  await client.patch(`${payeesAt}/${id}`, { ...tin, amount: "650.00", expected_version: 1 });
  // Another act's fee changes, which sets off a new look at the payees. The amount raised by hand
  // to 650.00 must come through that unharmed.
  await client.patch("event/101/talent-bookings/2", { fee_amount_cents: 170_000 });
  expect(payees(world).find(id)).toMatchObject({ status: "open", amount: 65_000 });
  await act("mark-paid-elsewhere");
  // The booking goes while the payee counts as paid, so it is the reopening that has to notice
  // that nothing is owed any more.
  await client.delete("event/101/talent-bookings/5");
  await act("reopen");
  expect(payees(world).find(id)).toMatchObject({ status: "removed" });
});

it("goes on owing what a payment has left", () => {
  const world = new World();
  const item = { payeeIds: ["2"], beneficiaryId: "ben_2", amount: 10_000, currency: "GBP", purpose: "supplier" };
  const order = { brandId: "10", eventId: "101", name: "Print", preparedBy: USERS.owner.id, items: [item] };
  const batch = createBatch(world, order);
  batch.items[0]!.paymentId = sendPayment(world, orderOf(batch, batch.items[0]!)).id;
  world.clock.advance(60_000);
  // The bank paid 10,000 of the 18,500, and the order goes on owing the other 8,500.
  expect(payablesAt(world, "101").find(({ payee }) => payee === "Old Market Print")).toMatchObject({
    outstanding_cents: 8_500,
    payments: [{ amount_cents: 10_000 }],
  });
});

// The booking's deposit is 60,000, so with a fee of 50,000 or 0 the deposit itself has to shrink.
it.each([50_000, 0])("owes no more than the fee where that is %i by now, less than the deposit", async (fee) => {
  const { world, patch } = signIn();
  await patch("event/101/talent-bookings/5", { fee_amount_cents: fee });
  // Picks the parts of this booking's fee by key, which leaves out its per diem and the other
  // acts.
  const owed = payablesAt(world, "101").filter(({ key }) => /^(deposit|balance|fee)-5$/.test(key));
  expect(sum(owed, ({ outstanding_cents }) => outstanding_cents)).toBe(fee);
});

it("owes nothing for an offer that nobody has accepted", () => {
  const world = new World();
  // The offer gives no row at all, not even one with nothing outstanding.
  expect(payablesAt(world, "101").some(({ payee }) => payee === "DJ Marigold")).toBe(false);
});

it("counts a deposit that was paid when the fee is due in one sum by now", async () => {
  const world = new World();
  // Rows with a cost_id come from recorded costs and not from the fee, so they are left out.
  const fee = () => payablesAt(world, "101").filter((each) => each.payee === "Juniper Vale" && !each.cost_id);
  const before = sum(fee(), (each) => each.outstanding_cents);
  await signIn(USERS.owner, world).patch("event/101/talent-bookings/2", {
    deposit_amount_cents: 0,
    balance_amount_cents: 0,
  });
  // The deposit keeps a row although its total is 0 now, and what was paid of it still comes off
  // the 180,000, so the sum outstanding is the same as before.
  expect(fee().map(({ what, total_cents }) => [what, total_cents])).toEqual([
    ["fee", 180_000],
    ["deposit", 0],
  ]);
  expect(sum(fee(), (each) => each.outstanding_cents)).toBe(before);
});

// A case gives the fee to expect, the parts agreed at first, the invoices by part and, where
// needed, the parts as they stand afterwards. The invoices needn't add up to the fee: 30,000 for
// the deposit and 90,000 for the fee make 120,000, yet only 90,000 is owed.
it.each([
  ["the balance, where only a deposit was agreed", 120_000, { deposit_amount_cents: 60_000 }, { balance: 60_000 }],
  ["each half of an undivided fee", 130_000, {}, { deposit: 65_000, balance: 65_000 }],
  [
    "all of a fee with a deposit",
    90_000,
    { deposit_amount_cents: 45_000, balance_amount_cents: 45_000 },
    { balance: 90_000 },
  ],
  ["the deposit, then for all of the fee", 90_000, {}, { deposit: 30_000, fee: 90_000 }],
  [
    "all of a divided fee, entered as its deposit",
    65_000,
    { deposit_amount_cents: 32_500, balance_amount_cents: 32_500 },
    { deposit: 65_000 },
  ],
  [
    "a larger deposit than agreed, then for all of the fee",
    65_000,
    { deposit_amount_cents: 32_500, balance_amount_cents: 32_500 },
    { deposit: 39_000, balance: 65_000 },
  ],
  ...["deposit", "balance"].map((part): [string, number, object, object, object] => [
    `all of a divided fee, entered as its ${part}, before the settlement raises that`,
    70_000,
    { fee_amount_cents: 65_000, deposit_amount_cents: 32_500, balance_amount_cents: 32_500 },
    { [part]: 65_000 },
    { fee_amount_cents: 70_000, balance_amount_cents: 37_500 },
  ]),
  [
    "all of a fee that the contract raises and divides afterwards",
    90_000,
    {},
    { fee: 80_000 },
    { deposit_amount_cents: 45_000, balance_amount_cents: 45_000 },
  ],
])("an invoice for %s leaves the fee owed once", async (_, fee_amount_cents, parts, invoices, partsByThen?: object) => {
  const world = new World();
  // The case's own parts come last, so they can also set a lower fee to begin with: 65,000 is
  // agreed at first and raised to 70,000 after the invoice.
  artists(world).change("3", { fee_amount_cents, deposit_amount_cents: 0, balance_amount_cents: 0, ...parts });
  const { post } = signIn(USERS.owner, world);
  const [paper] = agentPapers(world).all(({ filename }) => filename === "The Saltmarsh Choir deposit invoice.pdf");
  for (const [part, amount_cents] of Object.entries(invoices)) {
    // One paper serves for each invoice in turn, so it is put back to "confirmed" before it is
    // used again, and its version is read after that.
    agentPapers(world).change(paper!.id, { status: "confirmed" });
    const invoice = {
      part,
      amount_cents,
      currency: "GBP",
      expected_version: agentPapers(world).find(paper!.id)!.version,
    };
    expect(await post(`event/101/paperwork/papers/${paper!.id}/invoice`, invoice)).toMatchObject({ status: 200 });
  }
  // Changes the agreed parts only after the invoices are in, which is the order these cases are
  // about.
  artists(world).change("3", partsByThen ?? {});
  const owed = payablesAt(world, "101").filter(({ key }) => /^(deposit|balance|fee)-3$/.test(key));
  expect(sum(owed, ({ total_cents }) => total_cents)).toBe(fee_amount_cents);
});

// With a fifth added as tax, 85,000 and 15,000 become 102,000 and 18,000. The deposit alone then
// exceeds the fee of 100,000, but the balance is still owed, 120,000 in all. In the last case the
// first invoice covers the whole fee, so the second adds nothing.
it.each([
  ["with tax, of which the deposit's reaches the fee", 85_000, { deposit: 102_000, balance: 18_000 }, 120_000],
  ["with tax, of which the balance's reaches the fee", 9_995, { deposit: 11_994, balance: 108_006 }, 120_000],
  ["for all of the fee and then for the balance", 50_000, { deposit: 100_000, balance: 50_000 }, 100_000],
])("owes an act its whole fee, and that once, by invoices %s", (_, deposit, invoices, owed) => {
  const world = new World();
  const terms = { deposit_amount_cents: deposit, balance_amount_cents: 100_000 - deposit };
  artists(world).change("3", { fee_amount_cents: 100_000, ...terms });
  // Entered as costs directly, without a paper or a route, so the case tests nothing but how
  // payablesAt adds them up.
  for (const [what, amount_cents] of Object.entries(invoices))
    enter(world, "booking_cost", costs, { ...costFields, eventId: "101", talent_booking_id: 3, what, amount_cents });
  const parts = payablesAt(world, "101").filter(({ key }) => /^(deposit|balance|fee)-3$/.test(key));
  expect(sum(parts, ({ total_cents }) => total_cents)).toBe(owed);
});

it("counts what was paid of a fee at its worth, once the fee is in another currency, and lets the bank pay the new one", async () => {
  const { world, ...client } = signIn();
  const due = () => payablesAt(world, "101").filter(({ payable_id, what }) => payable_id === 5 && what !== "per_diem");
  // Kept from before the change of currency, so that the payment is made in the old one.
  const [deposit] = due();
  const { payable_kind, payable_id, total_cents: amount_cents, currency } = deposit!;
  await client.post("event/101/payments", { payable_kind, payable_id, amount_cents, currency, paid_on: "2027-01-02" });
  const suggested = { suggestionId: "balance-5", suggested: 60_000, suggestedIn: currency };
  const owed = { brandId: "10", eventId: "101", role: "performer", name: "", currency, amount: 60_000, version: 1 };
  // Listed for the balance in the old currency, in which nothing is owed after the change; were
  // the payee left open, the bank could still pay that sum.
  const payee = payees(world).create({ ...owed, ...suggested, status: "open" });
  await client.patch("event/101/talent-bookings/5", { fee_currency: "JPY" });
  // £600 is ¥112,500, of a fee of ¥120,000.
  expect(sum(due(), ({ outstanding_cents }) => outstanding_cents)).toBe(7_500);
  expect(payee.status).toBe("removed");
});
