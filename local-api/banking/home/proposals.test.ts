/*
 * Checks that proposals follow the records behind them: they appear, shrink, vanish and come back
 * as payees, batches, invoices, card payments and disputes change. The tests act mostly through
 * the HTTP routes and read the list again after a step, because a read is what brings the stored
 * proposals up to date. The expected_version numbers count the changes a proposal has been
 * through, so a step added or removed in the middle of a test shifts the numbers after it.
 */
import { expect, it } from "vitest";
import { signIn } from "../../test-client.ts";
import { workOut } from "../../venue-operations/settlements/work-out.ts";
import { cardPayments } from "../cards/spending.ts";

const Z = "brand/10/banking";

it("settles with an artist by the parts of the fee that nobody has listed yet, and never asks for one twice", async () => {
  const { get, post } = signIn();
  const payees = async () => (await get(`${Z}/events/107/payees`)).body;
  // Listed items and open suggestions are read side by side and for one act only, so other payees
  // of the event can't disturb the comparison.
  const fee = async () => {
    const { items, suggestions } = await payees();
    const ofAct = (rows: { name: string; amount: string }[]) =>
      rows.filter(({ name }) => name === "The Velvet Foxes").map(({ amount }) => amount);
    return { listed: ofAct(items), suggested: ofAct(suggestions) };
  };
  const decide = (action: string, version: number, changes = {}) =>
    post(`${Z}/proposals/settlement_107/${action}`, { expected_version: version, changes });
  const before = await fee();
  expect(before).toEqual({ listed: [], suggested: ["250.00", "250.00"] });

  // 400.00 is less than the 500.00 suggested, so the parts are filled in order: 250.00 first, then
  // the 150.00 that is left. The chosen beneficiary's name takes the place of the act's.
  await decide("accept", 1, { amount: { amount: "400.00" }, beneficiary_id: "ben_1" });
  expect(await payees()).toMatchObject({ suggestions: [] });
  const added = (await payees()).items.slice(-2).map(({ name, amount }: Record<string, string>) => [name, amount]);
  expect(added).toEqual([
    ["Quayside Properties Ltd", "250.00"],
    ["Quayside Properties Ltd", "150.00"],
  ]);
  // Accepting raised the version from 1 to 2. Undoing has to take both new items off the list,
  // which brings the two suggestions back.
  await decide("undo", 2);
  expect(await fee()).toEqual(before);
});

it("proposes only the balance once the deposit is on the list, and nothing once both are", async () => {
  const { get, post } = signIn();
  const proposed = async () =>
    (await get(`${Z}/proposals?kind=artist_settlement`)).body.items.map(
      ({ facts }: { facts: { amount: { amount: string } } }) => facts.amount.amount,
    );
  const { suggestions } = (await get(`${Z}/events/107/payees`)).body;
  // The first reading comes before the loop, so the result has one entry more than there are
  // suggestions: 500.00 with nothing listed, 250.00 after one, none after both.
  const amounts = [await proposed()];
  for (const { suggestion_id, name, role, amount, currency } of suggestions) {
    // Each suggestion gets a request id of its own, since the two carry the same amount and must
    // count as separate requests.
    const request_id = `request_${suggestion_id}`;
    await post(`${Z}/events/107/payees`, { suggestion_id, name, role, amount, currency, request_id });
    amounts.push(await proposed());
  }
  expect(amounts).toEqual([["500.00"], ["250.00"], []]);
});

it("proposes again what a batch was to pay that somebody has cancelled or undone", async () => {
  const { get, post } = signIn();
  const isProposed = async () =>
    (await get(`${Z}/proposals?status=proposed&kind=supplier_invoice`)).body.items.length > 0;
  const { result } = (await post(`${Z}/proposals/invoice_2291/accept`, { expected_version: 1 })).body;
  expect(await isProposed()).toBe(false);
  await post(`${Z}/payout-batches/${result.id}/cancel`, { expected_version: 1 });
  expect(await isProposed()).toBe(true);
  // Version 3, because accepting made it 2 and the read after the cancellation reopened the
  // proposal as 3. This acceptance makes it 4, which the undo then names.
  await post(`${Z}/proposals/invoice_2291/accept`, { expected_version: 3 });
  await post(`${Z}/proposals/invoice_2291/undo`, { expected_version: 4 });
  expect(await isProposed()).toBe(true);
});

it("asks no deposit of a customer who has been billed for the hire", async () => {
  const { get, post } = signIn();
  const proposed = async () => (await get(`${Z}/proposals?kind=deposit_link`)).body.items.length;
  expect(await proposed()).toBe(1);
  // inv_4 is the draft among the seeded invoices, so it can still be finalised.
  await post(`${Z}/invoices/inv_4/finalize`);
  expect(await proposed()).toBe(0);
});

it("proposes what was paid by card for an event for that event's budget", async () => {
  const { world, get, post, put } = signIn();
  const [payment] = cardPayments(world).all(({ status }) => status === "CLEARED");
  const linkTo = (event_id: string) => put(`${Z}/issuing/transactions/${payment!.id}/details`, { event_id });
  const proposed = async () =>
    (await get(`${Z}/proposals?status=proposed&kind=card_spend&event_id=102`)).body.items as { proposal_id: string }[];
  await linkTo("101");
  expect(await proposed()).toEqual([]);
  await linkTo("102");
  // The amount equals the card payment's, so the cost counts as recorded by hand already and isn't
  // proposed until that record is reversed.
  const deposit = { payable_kind: "venue_offer", payable_id: 1, amount_cents: payment!.amount, currency: "GBP" };
  const recorded = await post("event/102/payments", { ...deposit, paid_on: "2026-12-30", method: "card" });
  expect(await proposed()).toEqual([]);
  await post(`event/102/payments/${recorded.data.id}/reverse`, { reason: "It was for lamps" });
  const [{ proposal_id }] = (await proposed()) as [{ proposal_id: string }];
  // Still version 1: the row for event 102 was first stored by the read just above, as no earlier
  // read had a finding for it.
  await post(`${Z}/proposals/${proposal_id}/accept`, { expected_version: 1 });
  expect(await proposed()).toEqual([]);
  // A payment's amount is positive and a cost in the settlement is negative, hence the sign.
  const cost = expect.objectContaining({ amount_cents: -payment!.amount });
  expect(workOut(world, "102")).toContainEqual(cost);

  // It was for another event after all, and then it wasn't.
  await linkTo("101");
  expect(workOut(world, "102")).not.toContainEqual(cost);
  await linkTo("102");
  // The proposal accepted earlier is open again, so the cost waits for a new decision instead of
  // returning to the budget by itself.
  expect(await proposed()).toHaveLength(1);
});

it.each([
  ["40.00", -4_000],
  ["", undefined],
])("proposes for the budget what a dispute over %j has left of a card payment", async (amount, less) => {
  const { world, app, get, post, put } = signIn();
  // A payment above 4_000 leaves something to propose after 40.00 is taken off: 10_000 would leave
  // 6_000.
  const [payment] = cardPayments(world).all(({ status, amount: paid }) => status === "CLEARED" && paid > 4_000);
  const { id: transaction_id } = payment!;
  await put(`${Z}/issuing/transactions/${transaction_id}/details`, { event_id: "102" });
  const dispute = new FormData();
  const sent = { transaction_id, amount, request_id: "never-arrived", reason: "It never arrived" };
  for (const [name, value] of Object.entries(sent)) dispute.append(name, value);
  const { item } = (await post(`${Z}/card-disputes`, dispute)).body;
  const proposed = async () =>
    (await get(`${Z}/proposals?kind=card_spend&event_id=102`)).body.items.map(
      ({ facts }: { facts: { amount: { amount: string } } }) => Math.round(Number(facts.amount.amount) * 100),
    );
  // An open dispute changes nothing yet; only the verdict below lowers the amount.
  expect(await proposed()).toEqual([payment!.amount]);
  const verdict = new URLSearchParams({ disputeId: item.id, verdict: "WON" });
  await app.request("/_outside/bank/dispute", { method: "POST", body: verdict });
  expect(await proposed()).toEqual(less ? [payment!.amount + less] : []);
});
