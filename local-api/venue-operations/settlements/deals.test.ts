/*
 * Checks that offers, bookings, settlements and payments agree on what a performer is owed, from
 * the first offer to a settlement that is made again or corrected. The tests work through the API
 * as a signed-in user and reach into the tables only to set up a state or to read one. Each signs
 * in for itself, and playShow gives the first its sales and costs. Amounts are in pence, apart
 * from the bank's payees, which have decimal text. In a settlement's lines, what goes out is
 * negative.
 */
import { expect, test } from "vitest";
import { artists } from "../../artists/artists.ts";
import { contractTemplates } from "../../artists/contract-templates.ts";
import { contracts } from "../../artists/contracts.ts";
import { payments } from "../../artists/deals.ts";
import { payablesAt } from "../../artists/payables.ts";
import { sum } from "../../rows.ts";
import { issueGuestTickets, placeOrder, refundOrder } from "../../sales/writes.ts";
import { signIn, type Client } from "../../test-client.ts";
import { ticketTypes } from "../../tickets/inventory.ts";
import { venueOffers } from "../offers.ts";

const BRAND = "brand/10/venue-ops";
const EVENT = "106";
const DEPOSIT = 10_000;

/**
 * 40 tickets at £20, of which one was refunded and the platform keeps £1 each, 3 for guests, and £100 in cash at the
 * door: 39 × £20 + £100 = £880, or £841 after fees. Catering cost £45, the act's taxi £15.
 * Somebody wanted 5 more, and never paid.
 */
async function playShow({ world, post }: Client): Promise<void> {
  const event = world.events.find(EVENT)!;
  event.startDate = world.events.find("111")!.startDate;
  // The £1 comes out of the takings rather than on top of the price, so gross and net differ:
  // 88,000 and 84,100 with the cash.
  event.bookingFeeType = "absorbed";
  const [type] = ticketTypes(world).all(({ eventId }) => eventId === "101");
  const { id: typeId } = ticketTypes(world).create({ ...type!, eventId: EVENT, faceValue: 2000 });
  const buyer = { firstName: "Ida", lastName: "Holm", email: "ida@example.com" };
  const order = placeOrder(world, event, { buyer, tickets: [{ typeId, quantity: 40 }] }, { overridesStock: true });
  // One ticket of the order goes back, so the order itself still counts, with 39 tickets.
  refundOrder(world, order, { parts: [order.tickets[0]!] });
  issueGuestTickets(world, event, [{ buyer, tickets: [{ typeId, quantity: 3 }] }], { overridesStock: true });
  // An order that still waits for its payment and isn't on invoice is left out by neverPaid.
  // Counted, it would add 10,000 to the gross.
  const unpaid = { buyer, tickets: [{ typeId, quantity: 5 }], status: "Pending For Oxxo" as const };
  placeOrder(world, event, unpaid, { overridesStock: true });
  const record = (sectionKey: string, amountCents: number) =>
    post(`event/${EVENT}/intelligence/budget/actuals`, { sectionKey, label: "Cash", amountCents, currency: "GBP" });
  // The cash is added to gross and net alike, as no fee is taken from it. The two below are costs,
  // 6,000 together.
  await record("ticket_sales", 10_000);
  await record("production", 4_500);
  await record("talent", 1_500);
}

/**
 * Half of 88,000 is 44,000, and half of the net 84,100 below is 42,050.
 */
const gross = { backend_percent: 50, backend_basis: "gross" };
const net = { backend_percent: 50, backend_basis: "net" };
/**
 * Its description in words is what lets this deal be sent without a guarantee.
 */
const inWords = { deal_kind: "other", deal_type: "80% of the door after costs" };

// A versus deal pays the higher of the two: 50,000 beats the share of 44,000, while 30,000
// doesn't. A plus deal shares only what lies above the guarantee: 84,100 - 30,000 = 54,100, of
// which half is 27,050. A deal in words has no formula, so its fee is the one in the booking if
// there is one, and else the guarantee or 0.
test.each([
  { deal: { deal_kind: "flat", guarantee_cents: 30_000 }, fee: 30_000 },
  { deal: { deal_kind: "versus", guarantee_cents: 50_000, ...gross }, fee: 50_000 },
  { deal: { deal_kind: "versus", guarantee_cents: 30_000, ...gross }, fee: 44_000 },
  { deal: { deal_kind: "plus", guarantee_cents: 30_000, ...net }, fee: 30_000 + 27_050 },
  { deal: { deal_kind: "percentage", ...gross }, fee: 44_000 },
  { deal: { deal_kind: "percentage", ...net }, fee: 42_050 },
  { deal: { ...inWords, guarantee_cents: 30_000 }, fee: 30_000 },
  { deal: inWords, fee: 0 },
  // Another fee was agreed afterwards, and entered in the booking.
  { deal: { deal_kind: "flat", guarantee_cents: 30_000 }, booked: 35_000, fee: 35_000 },
  { deal: inWords, booked: 41_200, fee: 41_200 },
])("a show is settled at $fee for $deal, whether or not its offer is chosen", async ({ deal, booked, fee }) => {
  const api = signIn();
  const { world, post } = api;
  await playShow(api);
  const performer = { performer_name: "Paper Comets", event_id: Number(EVENT), show_date: "2090-03-04" };
  const { data: offer } = await post(`${BRAND}/offers`, { ...performer, deposit_cents: DEPOSIT, ...deal });
  for (const step of ["send", "accept"]) await post(`${BRAND}/offers/${offer.id}/${step}`);
  // Accepting has made the booking by now, and the test takes the event's first act to be this
  // one.
  const [act] = artists(world).all(({ eventId }) => eventId === EVENT);
  // The fee is changed in the row itself, as if entered after the offer was accepted, with the
  // deposit taken off the balance.
  if (booked) Object.assign(act!, { fee_amount_cents: booked, balance_amount_cents: booked - DEPOSIT });
  const deposit = { payable_kind: "deposit", payable_id: Number(act!.id), amount_cents: DEPOSIT, currency: "GBP" };
  payments(world).create({ eventId: EVENT, ...deposit } as never);

  // The same show is settled three times, without the offer, with it and without it again. The
  // figures must not depend on that choice, nor add up from one settlement to the next.
  for (const offer_id of [null, offer.id, null]) {
    const { data } = await post(`${BRAND}/settlements`, { event_id: Number(EVENT), offer_id });
    // Read after the settlement, since settling is what turns a share into an amount owed.
    const owed = sum(payablesAt(world, EVENT), ({ outstanding_cents }) => outstanding_cents);
    // Before the fee the show leaves 74,100 + 10,000 - 6,000 = 78,100. A flat fee of 30,000 gives
    // a result of 48,100, with 20,000 still owed after the deposit. With a fee of 0 nothing is
    // owed, rather than -10,000.
    expect([data.totals.GBP.result_cents, owed]).toEqual([
      39 * 1_900 + 10_000 - 6_000 - fee,
      Math.max(fee - DEPOSIT, 0),
    ]);
  }
});

test("a fee that is agreed anew after the settlement is owed, and counts once the show is settled again", async () => {
  const { world, post, patch } = signIn();
  world.events.find(EVENT)!.startDate = world.events.find("111")!.startDate;
  const terms = { deal_kind: "flat", guarantee_cents: 45_000, show_date: "2090-03-04" };
  const { data: offer } = await post(`${BRAND}/offers`, {
    performer_name: "Ada Quill",
    event_id: Number(EVENT),
    ...terms,
  });
  for (const step of ["send", "accept"]) await post(`${BRAND}/offers/${offer.id}/${step}`);
  const settle = () => post(`${BRAND}/settlements`, { event_id: Number(EVENT), offer_id: offer.id });
  await settle();

  // The whole row is sent back with the new guarantee, which includes the version that the
  // resource works with.
  await patch(`${BRAND}/offers/${offer.id}`, { ...venueOffers(world).find(offer.id), guarantee_cents: 50_000 });
  // The new fee is owed at once, through onWritten, without another settlement. Nothing was paid
  // yet, so it is the full 50,000.
  expect(sum(payablesAt(world, EVENT), ({ outstanding_cents }) => outstanding_cents)).toBe(50_000);
  // Nothing else counts at this event, so the result is the fee alone.
  expect((await settle()).data.totals.GBP.result_cents).toBe(-50_000);
});

test("a share that was settled stays owed, also where its contract with the guarantee is signed afterwards", async () => {
  const { world, post, get } = signIn();
  const deal = { deal_kind: "versus", guarantee_cents: 30_000, ...gross, agent_email: "tom@agents.example" };
  const performer = { performer_name: "Paper Comets", event_id: 111, show_date: "2026-11-17" };
  const { data: offer } = await post(`${BRAND}/offers`, { ...performer, ...deal });
  for (const step of ["send", "accept"]) await post(`${BRAND}/offers/${offer.id}/${step}`);
  await post(`${BRAND}/settlements`, { event_id: 111, offer_id: offer.id });
  // This is the booking's own row and not a copy, so the later steps show in it.
  const [act] = artists(world).all(({ display_name }) => display_name === "Paper Comets");
  // Settling has written the share into the booking. The number is kept apart here, as the row may
  // change below.
  const share = act!.fee_amount_cents;
  // Without a share above the guarantee, the test couldn't tell whether the contract had put the
  // guarantee back.
  expect(share).toBeGreaterThan(30_000);

  const template_id = contractTemplates(world).all(({ kind }) => kind === "performer")[0]!.id;
  const { data: contract } = await post("event/111/contracts", { source: "offer", source_id: offer.id, template_id });
  await post(`event/111/contracts/${contract.id}/send`);
  // Stands for the performer's side signing, which the countersignature needs to come after.
  contracts(world).change(String(contract.id), { status: "counterparty_signed" });
  await post(`event/111/contracts/${contract.id}/countersign`, { signer_name: "Mara", consent_text: "I agree" });
  // The contract names the guarantee of 30,000, and signing it must not bring the fee down to
  // that.
  expect(act).toMatchObject({ fee_amount_cents: share, balance_amount_cents: share });
  const { data } = await get("event/111/paperwork");
  const own = data.acts.find(({ performer_name }: { performer_name: string }) => performer_name === "Paper Comets");
  // Signing moves the offer on to "contracted", and a fee above the guarantee isn't reported as a
  // difference from the offer.
  expect([own.offer.status, own.offer_differences]).toEqual(["contracted", []]);
});

test("a settlement counts whom the team has listed to pay, whether they are paid yet or not", async () => {
  const { post } = signIn();
  // Settles the show anew each time and picks the two payees by the start of their labels, in the
  // order of the lines.
  async function crewAt(event_id: number) {
    const { data } = await post(`${BRAND}/settlements`, { event_id });
    return data.lines
      .filter(({ label }: { label: string }) => /^(Nadia|Quayside)/.test(label))
      .map(({ amount_cents }: { amount_cents: number }) => amount_cents);
  }
  expect(await crewAt(107)).toEqual([-28_000, -65_000]);
  // Only the state of one payment changes. If paid and unpaid payees were counted from different
  // places, one of them could now go missing or count twice.
  await post("brand/10/banking/events/107/payees/4/mark-paid-elsewhere", { expected_version: 1 });
  expect(await crewAt(107)).toEqual([-28_000, -65_000]);
});

test("a settlement counts what acts and suppliers were paid above what was agreed, as the budget does", async () => {
  const { world, post } = signIn();
  const [act] = artists(world).all(({ eventId }) => eventId === "107");
  // The deposit and the balance add up to the fee, so whatever the result loses below comes from
  // paying more than that.
  Object.assign(act!, { fee_amount_cents: 60_000, deposit_amount_cents: 20_000, balance_amount_cents: 40_000 });
  const taxi = { talent_booking_id: Number(act!.id), what: "other", amount_cents: 6_000, currency: "GBP" };
  const { data: cost } = await post("event/107/booking-costs", taxi);
  const result = async () => (await post(`${BRAND}/settlements`, { event_id: 107 })).data.totals.GBP.result_cents;
  // Lists a payee for one suggested payment, marks it as paid with the amount given, and settles
  // again. The suggestion's id is what ties the payment to the deposit, balance or cost it is for.
  async function resultAfter(suggestion_id: string, amount: string) {
    const listed = { name: act!.display_name, role: "performer", amount, currency: "GBP", suggestion_id };
    const { item } = (await post("brand/10/banking/events/107/payees", { ...listed, request_id: suggestion_id })).body;
    const payee = `brand/10/banking/events/107/payees/${item.payee_id}`;
    await post(`${payee}/mark-paid-elsewhere`, { expected_version: item.version });
    return result();
  }
  const agreed = await result();
  // The balance is less by it.
  expect(await resultAfter(`deposit-${act!.id}`, "250.00")).toBe(agreed);
  // The deposit was paid 5,000 above the agreed 20,000, which alone only lowers the balance to
  // 35,000. Paying the full 40,000 all the same makes 65,000 for a fee of 60,000.
  expect(await resultAfter(`balance-${act!.id}`, "400.00")).toBe(agreed - 5_000);
  // The taxi cost 7,200 instead of 6,000, so another 1,200 comes on top of the 5,000.
  expect(await resultAfter(`cost-${cost.id}`, "72.00")).toBe(agreed - 6_200);
});

test("the bank pays whoever was listed with a guarantee the share that the show is settled at", async () => {
  const { world, post, get } = signIn();
  const payeesAt = "brand/10/banking/events/111/payees";
  const deal = { deal_kind: "versus" as const, guarantee_cents: 30_000, backend_percent: 50 };
  // One act has a booking, and the other only its offer.
  const performer = { performer_name: "Paper Comets", event_id: 111, show_date: "2026-11-17" };
  const { data: offer } = await post(`${BRAND}/offers`, { ...performer, ...deal });
  for (const step of ["send", "accept"]) await post(`${BRAND}/offers/${offer.id}/${step}`);
  // The other act's offer gets the same terms directly in the table, without the steps that would
  // make a booking.
  Object.assign(venueOffers(world).find("4")!, deal);
  // The payees are listed before the settlement, so at this point they stand at the guarantee and
  // not at the share.
  const { suggestions } = (await get(payeesAt)).body;
  for (const { name, role, amount, currency, suggestion_id } of suggestions)
    await post(payeesAt, { name, role, amount, currency, suggestion_id, request_id: suggestion_id });

  const { data } = await post(`${BRAND}/settlements`, { event_id: 111 });
  const settled = data.lines.filter(({ kind }: { kind: string }) => kind === "deal");
  const { items } = (await get(payeesAt)).body;
  // Rounding is needed because decimals don't multiply exactly: 0.29 * 100 is just below 29.
  // Without a comparator toSorted goes by text, which is enough here, as equal amounts end up in
  // the same order on both sides.
  expect(items.map(({ amount }: { amount: string }) => Math.round(Number(amount) * 100)).toSorted()).toEqual(
    settled.map(({ amount_cents }: { amount_cents: number }) => -amount_cents).toSorted(),
  );
});

test("a cost that is corrected in a settlement is owed as corrected, and as before once that is reversed", async () => {
  const { world, post, get } = signIn();
  const [act] = artists(world).all(({ eventId }) => eventId === "107");
  const taxi = { talent_booking_id: Number(act!.id), what: "other", amount_cents: 6_000, currency: "GBP" };
  await post("event/107/booking-costs", taxi);
  const { data: settlement } = await post(`${BRAND}/settlements`, { event_id: 107 });
  // Corrects one line of the first settlement and reads what is owed then. An amount of null takes
  // the line out, and a number replaces it.
  async function owedAfter(line_id: number, amount_cents: number | null) {
    await post(`${BRAND}/settlements/${settlement.id}/reverse`, { line_id, amount_cents });
    const { items } = (await get("brand/10/banking/events/107/payees")).body;
    const hire = items.find(({ name }: { name: string }) => name === "Quayside Properties");
    return [payablesAt(world, "107").find(({ what }) => what === "other")?.total_cents, hire.amount];
  }
  const lineOf = (name: RegExp): number => settlement.lines.find(({ label }: { label: string }) => name.test(label)).id;
  // Corrections are lines too, with ids that run on from the settlement's own, so the first one
  // made below is last + 1.
  const last = settlement.lines.length;
  // The taxi is no longer owed at all, while the hire stays as it was.
  expect(await owedAfter(lineOf(/^Other cost/), null)).toEqual([undefined, "650.00"]);
  expect(await owedAfter(lineOf(/^Quayside/), -60_000)).toEqual([undefined, "600.00"]);
  // Reversing the correction itself brings the taxi back at 6,000. The hire keeps its own
  // correction.
  expect(await owedAfter(last + 1, null)).toEqual([6_000, "600.00"]);
  // A colleague settles the show again meanwhile.
  await post(`${BRAND}/settlements`, { event_id: 107 });
  // The correction goes to the earlier settlement, which no longer decides what is owed, so both
  // amounts stay as they were.
  expect(await owedAfter(lineOf(/^Other cost/), null)).toEqual([6_000, "600.00"]);
});
