/*
 * Follows money between settlements, the budget, the payments due and the spend page, and checks
 * that they agree. Most tests settle an event, change something at its source or correct a
 * settlement line, and then settle or read again. Settlement lines are signed, with income above
 * zero and costs below, while payments due and spend are positive. Amounts are whole cents, so
 * 150_000 is 1,500.00.
 */
import { expect, test } from "vitest";
import { payees } from "../banking/home/payee-rows.ts";
import { DAY } from "../clock.ts";
import { placeOrder } from "../sales/writes.ts";
import { signIn } from "../test-client.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { budgetActuals } from "../workspace/budget.ts";
import { offersAt } from "./offers.ts";
import { unsettledShows } from "./settlements/settlements.ts";

test("a festival is settled with all its acts, suppliers and traders, and costs the same on the spend page", async () => {
  const { world, get, post, patch } = signIn();
  const { data: settled } = await post("brand/10/venue-ops/settlements", { event_id: 101 });
  // Gives undefined for a label that has no line, which the check on the act without an accepted
  // offer uses.
  const cents = (label: string) => settled.lines.find((line: { label: string }) => line.label === label)?.amount_cents;
  expect(["Traders", "Orchid & Iron", "Per diem, Orchid & Iron", "Harbour Sound & Light"].map(cents)).toEqual([
    289_200, -450_000, -17_500, -148_000,
  ]);
  // The budget's "Actual" has the other £1,274.00.
  expect(settled.lines).toContainEqual(
    expect.objectContaining({ label: "Traders", note: "£1,618.00 of it not paid yet" }),
  );
  // What traders have paid stays, though one has lost their place and the fee of another has risen.
  await post("event/101/sales-vendors/2/decide", { decision: "decline", notify: false });
  await patch("event/101/trade-setup/fees/1013", { price_cents: 19_000 });
  // A settlement keeps the lines it was made with, so the changes above show only in a new one.
  // Traders rise from 289,200 to 309,200 although one of them was declined.
  const { data: anew } = await post("brand/10/venue-ops/settlements", { event_id: 101 });
  expect(anew.lines).toContainEqual(expect.objectContaining({ label: "Traders", amount_cents: 309_200 }));
  // Nobody has accepted that offer.
  expect(cents("DJ Marigold")).toBeUndefined();
  // The show is still to come, and has to be settled once it is over.
  expect(unsettledShows(world, "10", +world.now() + 30 * DAY).map(({ id }) => id)).toContain("101");

  const { data: spend } = await get("brand/10/spend?period=next_quarter");
  const festival = spend.events.find(({ id }: { id: number }) => id === 101);
  // Currencies stay apart instead of being converted: the euro costs have a row of their own,
  // planned but with nothing recorded.
  expect(festival.amounts).toMatchObject([
    { currency: "GBP", planned_cents: 1_695_370, recorded_cents: 608_950 },
    { currency: "EUR", planned_cents: 45_000, recorded_cents: 0 },
  ]);
});

test("what is corrected in a settlement is owed to suppliers, until their order is changed", async () => {
  const { world, get, post, patch } = signIn();
  await post("event/101/vendor-threads/1/confirm");
  // The total owed to a payee, or undefined once nothing is listed for them.
  const owed = async (name: string) =>
    (await get("event/101/payments-due")).data.items.find(({ payee }: { payee: string }) => payee === name)
      ?.total_cents;
  const { data: settled } = await post("brand/10/venue-ops/settlements", { event_id: 101 });
  const lineOf = (name: string) => settled.lines.find(({ label }: { label: string }) => label === name);
  expect(lineOf("Harbour Stewards").amount_cents).toBe(-118_000);
  // With an amount the line is replaced by it; without one the line is taken back altogether.
  const correct = (line_id: number, amount_cents?: number) =>
    post(`brand/10/venue-ops/settlements/${settled.id}/reverse`, { line_id, amount_cents });
  // Three cases: a cost that rises from 118,000 to 120,000, one that is dropped and one that is
  // set to 10,000. The corrections are negative because they are costs, and what is owed comes out
  // positive.
  await correct(lineOf("Harbour Stewards").id, -120_000);
  await correct(lineOf("Harbour Catering").id);
  await correct(lineOf("Old Market Print").id, -10_000);
  expect(payees(world).find("2")).toMatchObject({ name: "Old Market Print", amount: 10_000 });
  expect([await owed("Harbour Stewards"), await owed("Harbour Catering")]).toEqual([120_000, undefined]);
  // The correction changes what is owed but not the order, which keeps its own total of 42,000.
  const { data: order } = await get("event/101/purchase-orders/3");
  expect(order.total_cents).toBe(42_000);
  // Changing and approving the order puts it in charge again: 70 towels at 300 make 21,000, and
  // the supplier who was dropped above is owed that.
  await patch("event/101/purchase-orders/3", { lines: [{ name: "Towel", quantity: 70, unit_cents: 300 }] });
  await post("event/101/purchase-orders/3/approve");
  expect(await owed("Harbour Catering")).toBe(21_000);
});

test("a table that was scanned counts its guests in what an event costs a person", async () => {
  const { world, get } = signIn();
  const checkedIn = async () =>
    (await get("brand/10/spend?period=past_year")).data.events.find(({ id }: { id: number }) => id === 115).checked_in;
  // Read before the order is placed, because the event may have guests checked in already.
  const before = await checkedIn();
  const [type] = ticketTypes(world).all(({ eventId }) => eventId === "115");
  const buyer = { firstName: "Ida", lastName: "Holm", email: "ida@post.example" };
  // Two tables for a party of 20, so each ticket stands for 10 guests.
  const tickets = [{ typeId: type!.id, quantity: 2, price: 20_000, depositPercent: 25 }];
  const order = placeOrder(
    world,
    world.events.find("115")!,
    { buyer, tickets, guestCount: 20 },
    { overridesStock: true },
  );
  // Only one of the two tables is scanned, so the count goes up by 10 and not by 1 or 20.
  order.tickets[0]!.checkIn = { at: +world.now() } as never;
  expect(await checkedIn()).toBe(before + 10);
});

test("a settlement says what a table's deposit leaves to pay", async () => {
  const { world, post } = signIn();
  const [type] = ticketTypes(world).all(({ eventId }) => eventId === "115");
  const buyer = { firstName: "Ida", lastName: "Holm", email: "ida@post.example" };
  // A quarter of 20,000 is paid now, which is 5,000, and the other 15,000 is the £150.00 in the
  // note.
  const tickets = [{ typeId: type!.id, quantity: 1, price: 20_000, depositPercent: 25 }];
  placeOrder(world, world.events.find("115")!, { buyer, tickets }, { overridesStock: true });
  const { data } = await post("brand/10/venue-ops/settlements", { event_id: 115 });
  expect(data.lines[0]).toMatchObject({ source: "tickets", note: "£150.00 of it not paid yet" });
});

test("each act gets its share of the sales, whichever offer a show is settled with, and the spend page counts it", async () => {
  const { world, get, post } = signIn();
  // A null offer_id settles the show without naming an offer.
  const settle = async (offer_id: number | null) =>
    (await post("brand/10/venue-ops/settlements", { event_id: 115, offer_id })).data;
  // The show's own offer has no booking; the second act's has one.
  const offers = "brand/10/venue-ops/offers";
  // The act gets its guarantee or its share of the sales, whichever is more. Here 10% of the sales
  // is expected to win over the 10,000.
  const share = { deal_kind: "versus", guarantee_cents: 10_000, backend_percent: 10, backend_basis: "gross" };
  const support = { performer_name: "Paper Comets", event_id: 115, show_date: "2026-01-10", ...share };
  const { data: offer } = await post(offers, support);
  for (const step of ["send", "accept"]) await post(`${offers}/${offer.id}/${step}`);
  const [own] = offersAt(world, "115");

  // Fees are costs and so negative in the lines; the sign is turned to compare them with what is
  // owed.
  const feesOf = ({ lines }: { lines: { kind: string; label: string; amount_cents: number }[] }) =>
    Object.fromEntries(lines.filter(({ kind }) => kind === "deal").map((line) => [line.label, -line.amount_cents]));
  const together = await settle(null);
  const fees = feesOf(together);
  expect(fees["The Velvet Foxes"]).toBeGreaterThanOrEqual(250_000);
  // The booking fee on top is the platform's, and nobody gets a share of it.
  const sold = together.lines.find(({ label }: { label: string }) => label === "Ticket sales").amount_cents;
  expect(fees["Paper Comets"]).toBe(Math.round(sold / 10));
  // Naming either offer must change neither the fees nor the totals, or an act would be left out
  // or paid twice.
  for (const id of [Number(own!.id), offer.id]) {
    const { lines, totals } = await settle(id);
    expect([feesOf({ lines }), totals]).toEqual([fees, together.totals]);
  }
  expect((await get("event/115/payments-due")).data.items).toMatchObject([
    { payee: "Paper Comets", outstanding_cents: fees["Paper Comets"] },
    // Paid after the show, and so in the event's budget too.
    { payee: "The Velvet Foxes", total_cents: fees["The Velvet Foxes"], state: "paid" },
  ]);
  const { data: spend } = await get("brand/10/spend?period=past_year");
  const acts = spend.sections.find(({ name }: { name: string }) => name === "Artists");
  // At least the fee, since the section can hold the costs of other acts too.
  expect(acts.recorded_cents).toBeGreaterThanOrEqual(fees["The Velvet Foxes"]!);
});

test("tickets that the budget has count once in a settlement, and in the performer's share of the sales", async () => {
  const { post } = signIn();
  const offers = "brand/10/venue-ops/offers";
  const share = { deal_kind: "percentage", backend_percent: 80, backend_basis: "net" };
  const { data: offer } = await post(offers, {
    performer_name: "Paper Comets",
    event_id: 101,
    show_date: "2026-01-10",
    ...share,
  });
  for (const step of ["send", "accept"]) await post(`${offers}/${offer.id}/${step}`);
  const settle = async () =>
    (await post("brand/10/venue-ops/settlements", { event_id: 101 })).data.totals.GBP.result_cents;
  // The result before the budget has any of these entries, which both later settlements are
  // measured against.
  const result = await settle();
  // The settlement has these sales already, so entering them in the budget must leave the result
  // as it was.
  const sold = { sectionKey: "ticket_sales", label: "Box office", amountCents: 23_300, currency: "GBP" };
  await post("event/101/intelligence/budget/actuals", sold);
  expect(await settle()).toBe(result);
  // These sales are new: of the 10,000 the performer gets 80%, which is 8,000, and 2,000 is left
  // for the result.
  await post("event/101/intelligence/budget/actuals", { ...sold, label: "Cash at the door", amountCents: 10_000 });
  expect(await settle()).toBe(result + 2_000);
});

test("a cost that was entered twice counts once, whether its settlement or the budget puts it right, or both", async () => {
  const { world, post } = signIn();
  const settle = async () => (await post("brand/10/venue-ops/settlements", { event_id: 111, offer_id: 4 })).data;
  const tuning = { sectionKey: "production", label: "Piano tuning", amountCents: 8_000, currency: "GBP" };
  const record = () => post("event/111/intelligence/budget/actuals", tuning);
  await record();
  // The totals with the cost entered once. Everything after this has to come back to them.
  const { totals } = await settle();
  await record();
  const { id, lines } = await settle();
  // Both entries have the same label, so the last match picks one of the two lines to take back.
  const line_id = lines.findLast(({ label }: { label: string }) => label === tuning.label).id;
  await post(`brand/10/venue-ops/settlements/${id}/reverse`, { line_id });
  expect((await settle()).totals).toEqual(totals);
  const [first] = budgetActuals(world).all(({ label }) => label === tuning.label);
  // The duplicate is now put right in both places. If the reversal still counted beside the
  // removal, the cost would vanish altogether.
  budgetActuals(world).remove(first!.id);
  expect((await settle()).totals).toEqual(totals);
});

test("a show that was booked for the venue owes its fee, and what it was settled at afterwards", async () => {
  const { get, post } = signIn();
  const owed = async () => (await get("event/111/payments-due")).data.items[0];
  expect(await owed()).toMatchObject({ payee: "Brass Tides", outstanding_cents: 150_000 });
  const { data: settled } = await post("brand/10/venue-ops/settlements", { event_id: 111, offer_id: 4 });
  const fee = settled.lines.find(({ label }: { label: string }) => label === "Brass Tides");
  // Lowers the fee from 150,000 to 140,000 in the settlement, and what is owed follows.
  await post(`brand/10/venue-ops/settlements/${settled.id}/reverse`, { line_id: fee.id, amount_cents: -140_000 });
  expect((await owed()).outstanding_cents).toBe(140_000);

  // Settling again makes version 2, which must start from the corrected fee: its totals equal
  // those of the corrected first version.
  const { data: again } = await post("brand/10/venue-ops/settlements", { event_id: 111, offer_id: 4 });
  expect([again.version_no, again.totals]).toEqual([
    2,
    (await get(`brand/10/venue-ops/settlements/${settled.id}`)).data.totals,
  ]);
  expect((await owed()).outstanding_cents).toBe(140_000);

  // An act at the event, whose fee the booking says: it is put right there, down to less than the deposit.
  const { data: supper } = await post("brand/10/venue-ops/settlements", { event_id: 107 });
  // Its act_id is the payable_id under which the act's fee is owed, and correct below finds the
  // parts by it.
  const agreed = supper.lines.find(({ kind }: { kind: string }) => kind === "deal");
  const correct = async (line_id: number, amount_cents: number) => {
    const { data } = await post(`brand/10/venue-ops/settlements/${supper.id}/reverse`, { line_id, amount_cents });
    const { items } = (await get("event/107/payments-due")).data;
    const own = items.filter(({ payable_id }: { payable_id: number }) => payable_id === agreed.act_id);
    const parts = own.map(({ outstanding_cents }: { outstanding_cents: number }) => outstanding_cents);
    // The correction adds a line at the end, and the next correction has to name that line instead
    // of the one it replaced.
    return { right: data.lines.at(-1).id, parts };
  };
  // The deposit stays at 25,000 and the balance takes the rest of the 60,000.
  const raised = await correct(agreed.id, -60_000);
  expect(raised.parts).toEqual([25_000, 35_000]);
  // 20,000 is less than the deposit, so a single part is left and there is no balance.
  expect((await correct(raised.right, -20_000)).parts).toEqual([20_000]);
});
