/*
 * Runs deals from booking or offer to signed contract against a simulated world, to pin down when
 * the words of a contract follow the booking and when they stay fixed. A test usually takes a
 * world from signIn, acts through the client's routes and then reads or sets rows straight in the
 * world's tables. Rows from find and all are live, so a change made to one is seen by later calls,
 * and a status can be set without going through signing. Drafts are rewritten when the event,
 * booking, offer or fee changes; sent and signed texts stay until somebody revises them. The last
 * tests call clausesFor and feeIn directly, without a client.
 */
import { expect, it } from "vitest";
import { shiftClock } from "../../src/kernel/format/wall-clock.ts";
import { HOUR } from "../clock.ts";
import { lastMessageTo } from "../outside/messages.ts";
import { sum } from "../rows.ts";
import { tradeFees, traders } from "../site/traders.ts";
import { signIn } from "../test-client.ts";
import { offerTo } from "../venue-operations/offers.ts";
import { World } from "../world.ts";
import { advances } from "./advances.ts";
import { artists } from "./artists.ts";
import { clausesFor, feeIn, writeDay, type Party } from "./contract-parties.ts";
import { contractTemplates, type Clause } from "./contract-templates.ts";
import { contracts } from "./contracts.ts";
import { costs, payments, purchaseOrders } from "./deals.ts";
import { hireLines, hireNeeds } from "./hire/records.ts";
import { documentPacks } from "./packs/packs.ts";
import { inductions } from "./requests/inductions.ts";
import { staffDocuments } from "./requests/staff-documents.ts";
import { sessionPicks, sessions } from "./sessions.ts";

it("starts with deals whose offers, contracts and payments agree with the bookings", () => {
  const world = new World();
  for (const act of artists(world).all()) {
    const id = Number(act.id);
    const contract = contracts(world).find(act.id);
    // A purchase order can carry the same payable_id as an act, since ids are only compared by
    // number here, so its payments are left out of the sum.
    const paid = payments(world).all(
      (payment) => payment.payable_id === id && payment.payable_kind !== "purchase_order",
    );
    expect(offerTo(world, act.id)).toMatchObject({ guarantee_cents: act.fee_amount_cents });
    // An act without a contract, or a contract without a fee, falls back to the act's own fee and
    // passes; only a contract that states another fee fails.
    expect(contract?.fee_cents ?? act.fee_amount_cents).toBe(act.fee_amount_cents);
    expect(act.deposit_amount_cents + act.balance_amount_cents).toBe(act.fee_amount_cents);
    // Payments come whole: nothing, the deposit, or the full fee. Part of a deposit, or a balance
    // without its deposit, would fail here.
    expect([0, act.deposit_amount_cents, act.fee_amount_cents]).toContain(
      sum(paid, ({ amount_cents }) => amount_cents),
    );
    // Reads as an implication: once an act has a payment, its contract must be fully signed. Acts
    // without payments pass whatever their contract says.
    expect(!paid.length || contract?.status === "fully_signed").toBe(true);
  }
  const others = [
    advances,
    hireLines,
    hireNeeds,
    contractTemplates,
    costs,
    purchaseOrders,
    documentPacks,
    inductions,
    sessions,
  ];
  for (const table of others) expect(table(world).all()).not.toEqual([]);
  // These two tables start empty, unlike the ones above, so rows found in them later come from
  // what a test did.
  expect([...staffDocuments(world).all(), ...sessionPicks(world).all()]).toEqual([]);
});

it("has nobody sign for an event that is cancelled, and leaves them what they have signed", async () => {
  const { world, get, post } = signIn();
  const reading = async () => (await get("links/contract/demo")).status;
  // Set on the row itself, so that the counterparty counts as having signed before the event is
  // cancelled. Their link then still opens the contract.
  contracts(world).find("4")!.status = "counterparty_signed";
  await post("events/101/cancel");
  expect(await reading()).toBe(200);

  // A second sign-in brings a world of its own, where contract 4 is still waiting for a signature.
  // The change made to the first world's row doesn't reach it.
  const other = signIn();
  await other.post("events/101/cancel");
  const answer = { signer_name: "Liv Aasen", agree: true, consent_text: "I agree" };
  expect((await other.post("links/contract/demo/sign", answer)).status).toBe(410);
  // The refused signature must leave no trace: the status stays as it was, besides the 410 that
  // the signer gets.
  expect(contracts(other.world).find("4")!.status).toBe("sent");
  expect((await other.post("event/101/contracts/4/remind")).status).toBe(422);
});

it("has nobody sign for an act that was taken off, until it is booked again", async () => {
  const { world, get, post, delete: remove } = signIn();
  // Read before the booking is removed, because the same name is needed below to book the act
  // again.
  const { display_name } = artists(world).find("4")!;
  await get("event/101/contracts");
  await remove("event/101/talent-bookings/4");
  expect((await get("links/contract/demo")).status).toBe(410);
  expect((await post("event/101/contracts/4/remind")).status).toBe(422);
  // Revising is still allowed without a booking; it is the sending that is refused. After the act
  // is booked again under the same name, contract 4 can go out.
  const { data: draft } = await post("event/101/contracts/4/revise");
  expect((await post(`event/101/contracts/${draft.id}/send`)).status).toBe(422);
  await post("event/101/talent-bookings", { display_name });
  expect((await post("event/101/contracts/4/send")).status).toBe(200);
});

it("shows whoever has taken over a booking no contract with somebody else", async () => {
  const { world, get } = signIn();
  // Items of the pack that carry no contracts count as an empty list, so the result is one flat
  // list over the whole pack.
  const contractsInPack = async () =>
    (await get("links/pack/demo")).data.items.flatMap(({ contracts: own = [] }: { contracts?: object[] }) => own);
  expect(await contractsInPack()).toHaveLength(1);
  const before = { counterparty_name: "Iris Calloway", counterparty_email: "iris@calloway.example" };
  // Rewrites the counterparty on the contracts and leaves the bookings alone, so the two no longer
  // name the same person. The pack goes by that match and drops the contract it showed before.
  for (const row of contracts(world).all()) Object.assign(row, before);
  expect(await contractsInPack()).toEqual([]);
});

it("keeps a signed contract as it was signed, whatever becomes of the event", async () => {
  const { world, get } = signIn();
  const copy = async () => (await get("event/101/contracts/1/signed-copy")).data.html as string;
  const signed = await copy();
  // Makes sure the copy really names the event. Without this, two copies that never mention it
  // would also be equal below.
  expect(signed).toContain("Winter Lights");
  world.events.change("101", { displayName: "Spring Night", startDate: "2027-04-01T19:00:00" });
  expect(await copy()).toBe(signed);
});

it("names the new day and name in a draft when the event changes them", async () => {
  const { world, post, patch } = signIn();
  // Amending a signed contract makes a draft with an id of its own and leaves contract 1 in place,
  // so both texts can be compared after the event has moved.
  const { id } = (await post("event/101/contracts/1/amend", { expected_version: 1 })).data;
  const { startDate, endDate } = world.events.find("101")!;
  const later = (time: string) => shiftClock(time, { days: 7 });
  const dates = { startDate: later(startDate!), endDate: later(endDate!) };
  // Start and end move together by seven days, so the event keeps its length and only its place in
  // the calendar changes.
  await patch("events/101", { ...dates, displayName: "Spring Night" });
  const [signed, draft] = [1, id].map((each) => contracts(world).find(each)!.clauses[0]!.body);
  expect(signed).toContain(writeDay(startDate));
  expect(signed).toContain("at Winter Lights");
  expect(draft).toContain(`at Spring Night on ${writeDay(later(startDate!))}`);
});

it("keeps a balance due on the day of the show when the event moves", async () => {
  const { world, post, patch } = signIn();
  const { startDate, endDate } = world.events.find("101")!;
  // Serves as both input and expectation. The balance date is tied to the show and must move with
  // it, while the deposit date is fixed in both and so must stay at 2026-12-31.
  const days = (day: string) => ({ performance_date: day, balance_due_date: day, deposit_due_date: "2026-12-31" });
  const { data: act } = await post("event/101/talent-bookings", {
    display_name: "Ines Dahl",
    ...days(startDate!.slice(0, 10)),
  });
  // Free text in place of a date, one of them a readable day. Neither has the form 2027-01-09, and
  // both must come through the move unchanged instead of being shifted or emptied.
  const words = ["TBC", "Sat 9 Jan 2027"];
  for (const performance_date of words)
    await post("event/101/talent-bookings", { display_name: "Bo", performance_date });
  const later = (time: string) => shiftClock(time, { days: 7 });
  await patch("events/101", { startDate: later(startDate!), endDate: later(endDate!) });
  // The first ten characters of the start time are its date, such as 2027-04-24 from
  // 2027-04-24T10:00:00.
  const day = later(startDate!).slice(0, 10);
  expect(artists(world).find(act.id)).toMatchObject(days(day));
  // The schedule alone says when Juniper Vale plays.
  expect(artists(world).find("2")).toMatchObject({ performance_date: null, balance_due_date: day });
  const kept = artists(world).all(({ display_name }) => display_name === "Bo");
  expect(kept.map(({ performance_date }) => performance_date)).toEqual(words);
});

it("names the day in a draft that an act without a set is booked for by now", async () => {
  const { world, post, patch } = signIn();
  // Two days make the show's day ambiguous: an act booked without a date could play on either, so
  // the draft keeps its placeholder until one is chosen.
  world.events.change("104", { startDate: "2027-04-24T10:00:00", endDate: "2027-04-25T18:00:00" });
  const { data: act } = await post("event/104/talent-bookings", { display_name: "Ines Dahl" });
  const made = { source: "performer", source_id: act.id, template_id: contractTemplates(world).all()[0]!.id };
  const { id } = (await post("event/104/contracts", made)).data;
  // Looks the contract up again at each call, so it reports the text as it stands after the latest
  // change.
  const saying = () => contracts(world).find(id)!.clauses[0]!.body;
  expect(saying()).toContain("on {{show_date}}.");
  for (const day of [24, 25]) {
    await patch(`event/104/talent-bookings/${act.id}`, { performance_date: `2027-04-${day}` });
    expect(saying()).toContain(`on ${day} April 2027.`);
  }
  // Taking the date away brings the placeholder back. The draft must not keep the last day it
  // named, and it must still be able to take a new one.
  await patch(`event/104/talent-bookings/${act.id}`, { performance_date: null });
  expect(saying()).toContain("on {{show_date}}.");
});

it("names each day that an act plays on, also when a signed contract is changed after another set was added", async () => {
  const { world, post } = signIn();
  world.events.change("104", { startDate: "2027-04-24T10:00:00", endDate: "2027-04-25T18:00:00" });
  const { data: act } = await post("event/104/talent-bookings", { display_name: "Ines Dahl" });
  // Puts a set on the programme with the booking as its participant. The act has no
  // performance_date here, so these sets are what tells the contract its days.
  const play = (day: number) =>
    post("event/104/programming-items", {
      title: "Ines Dahl",
      start_at: `2027-04-${day} 14:00:00`,
      participants: [{ talent_booking_id: act.id }],
    });
  await play(24);
  const made = { source: "performer", source_id: act.id, template_id: contractTemplates(world).all()[0]!.id };
  const { id } = (await post("event/104/contracts", made)).data;
  const contract = contracts(world).find(id)!;
  const saying = () => contracts(world).find(id)!.clauses[0]!.body;
  expect(saying()).toContain("on 24 April 2027.");
  // A clause added by hand that happens to name the same day as the first clause. Revising may
  // update the day in the contract's own wording but must leave this one exactly as it is.
  const loadIn = { key: "", title: "", body: "Load-in is on 24 April 2027." };
  Object.assign(contract, { status: "sent", clauses: [...contract.clauses, loadIn] });
  await play(25);
  // The second set is already on the programme, but the contract has been sent, so its text holds
  // until the revise below.
  expect(saying()).toContain("on 24 April 2027.");
  await post(`event/104/contracts/${id}/revise`);
  expect(saying()).toContain("on 24 April 2027 – 25 April 2027.");
  expect(contracts(world).find(id)!.clauses).toContainEqual(loadIn);
});

it("names each day of an offer for several, also in a draft from before one was dropped", async () => {
  const { world, post, patch } = signIn();
  // An offer over three days. Once it is accepted, the contract made from it also knows its
  // booking through talent_booking_id, which the later steps use.
  const show = { event_id: 104, show_date: "2027-04-23", show_end_date: "2027-04-25" };
  const offers = "brand/10/venue-ops/offers";
  const { data: offer } = await post(offers, { performer_name: "Paper Comets", guarantee_cents: 90_000, ...show });
  for (const step of ["send", "accept"]) await post(`${offers}/${offer.id}/${step}`);
  const made = { source: "offer", source_id: offer.id, template_id: contractTemplates(world).all()[0]!.id };
  const { id } = (await post("event/104/contracts", made)).data;
  const contract = () => contracts(world).find(id)!;
  const saying = () => contract().clauses[0]!.body;
  expect(saying()).toContain("on 23 April 2027 – 25 April 2027.");
  await patch(`${offers}/${offer.id}`, { show_end_date: "2027-04-24" });
  expect(saying()).toContain("on 23 April 2027 – 24 April 2027.");
  // A day set on the booking goes before the days of the offer, so 23 to 24 April gives way to 25
  // April alone.
  await patch(`event/104/talent-bookings/${contract().talent_booking_id}`, { performance_date: "2027-04-25" });
  expect(saying()).toContain("on 25 April 2027.");
  const participants = [{ talent_booking_id: contract().talent_booking_id }];
  // Sets go before both. Two of them, on the 23rd and the 25th, are written as a span from first
  // to last, although none is on the 24th.
  for (const day of ["23", "25"])
    await post("event/104/programming-items", { title: "Set", start_at: `2027-04-${day} 14:00:00`, participants });
  expect(saying()).toContain("on 23 April 2027 – 25 April 2027.");
});

it("names the pitch fee in a trader's draft that they owe by now", async () => {
  const { world, post, patch } = signIn();
  const [, drinks] = tradeFees(world).all();
  const trader = traders(world).all(({ status }) => status === "approved")[0]!;
  // Without a pitch fee there is no amount to name, so the draft made next starts with the
  // placeholder in its fee clause.
  await patch(`event/101/sales-vendors/${trader.id}`, { pitch_fee_id: null, expected_version: trader.version });
  const { id: template_id } = contractTemplates(world).all(({ kind }) => kind === "trader")[0]!;
  const { data: draft } = await post("event/101/contracts", { source: "trader", source_id: trader.id, template_id });
  const fee = () =>
    contracts(world)
      .find(draft.id)!
      .clauses.find(({ key }) => key === "fee")?.body;
  expect(fee()).toMatch("{{fee}}");
  // The version is read from the live row again, so it includes whatever the first patch did to
  // it. A number kept from before that patch could be out of date.
  const pitch = { pitch_fee_id: Number(drinks!.id), expected_version: trader.version };
  await patch(`event/101/sales-vendors/${trader.id}`, pitch);
  expect(fee()).toMatch("£320.00");
  // This time the trader is untouched and the price of the chosen fee changes: 45,000 cents must
  // appear in the draft as £450.00.
  await patch(`event/101/trade-setup/fees/${drinks!.id}`, { price_cents: 45_000, expected_version: drinks!.version });
  expect(fee()).toMatch("£450.00");
});

it("names the terms in a draft that its booking has by now, also where the fee's clause was reworded", async () => {
  const { world, post, patch } = signIn();
  const { data: act } = await post("event/101/talent-bookings", {
    display_name: "Ines Dahl",
    primary_contact_email: "ines@dahl.example",
    fee_amount_cents: 80_000,
  });
  const made = { source: "performer", source_id: act.id, template_id: contractTemplates(world).all()[0]!.id };
  const { data: draft } = await post("event/101/contracts", made);
  // Picks the fee and deposit clauses by key, in the order of the contract, so index 0 is the fee
  // and index 1 the deposit.
  const saying = () =>
    contracts(world)
      .find(draft.id)!
      .clauses.flatMap(({ key, body }) => (/fee|dep/.test(key) ? body : []));
  expect(saying()[1]).toMatch(/^A deposit of 50% of the fee/);
  const [template] = contractTemplates(world).all();
  // Changes the template after the draft was made. The expected fee sentence below ends without
  // "In pounds.", which shows that new terms are put into the draft's own wording and not into the
  // template's present one.
  const longer = template!.clauses.map((clause) => ({ ...clause, body: `${clause.body} In pounds.` }));
  await patch(`brand/10/contract-templates/${template!.id}`, { clauses: longer, version: template!.version });
  const terms = { fee_amount_cents: 90_000, deposit_amount_cents: 30_000, special_conditions: "No smoke machines." };
  await patch(`event/101/talent-bookings/${act.id}`, terms);
  expect(saying()).toEqual([
    "The organiser pays £900.00.",
    expect.stringMatching(/^A deposit of £300.00 is due 30 days/),
  ]);
  // Special conditions go on a line of their own at the end of the first clause.
  expect(contracts(world).find(draft.id)!.clauses[0]!.body).toMatch(/\nNo smoke machines\.$/);

  const { clauses, version } = contracts(world).find(draft.id)!;
  // Rewords only the end of the fee sentence. The amount stays in it, and that is what a later
  // revise has to find and replace.
  const reworded = clauses.map(({ body, ...rest }) => ({
    ...rest,
    body: body.replace("£900.00.", "£900.00 in cash."),
  }));
  await patch(`event/101/contracts/${draft.id}`, { clauses: reworded, expected_version: version });
  world.clock.advance(HOUR);
  await post(`event/101/contracts/${draft.id}/send`);
  world.clock.advance(HOUR);
  const later = { display_name: "Duo Dahl", fee_amount_cents: 95_000, deposit_amount_cents: 40_000 };
  await patch(`event/101/talent-bookings/${act.id}`, later);
  // Sent text stays at £900.00 though the booking now says £950.00. Revising then swaps the amount
  // and keeps "in cash", so the hand-written part survives.
  expect(saying()[0]).toBe("The organiser pays £900.00 in cash.");
  const { data: revised } = await post(`event/101/contracts/${draft.id}/revise`);
  expect(revised.counterparty_name).toBe("Duo Dahl");
  expect(revised.clauses[0].body).toMatch(/^Duo Dahl performs/);
  expect(saying()).toEqual(["The organiser pays £950.00 in cash.", expect.stringContaining("deposit of £400.00")]);

  // The contract is a draft again after the revise, so a change to the booking reaches it at once,
  // here turning the general term into a fixed date.
  await patch(`event/101/talent-bookings/${act.id}`, { deposit_due_date: "2026-12-20" });
  expect(saying()[1]).toBe("A deposit of £400.00 is due by 20 December 2026, and the rest on the day of the show.");
});

// Three ways to state a deposit: as an amount, as a share of the fee (a third of 1,500 is 500), or
// as a share with the rest spelled out (1,500 less 1,000 is 500). Dots and commas swap roles
// between the English and German rows.
it.each([
  ["€700 deposit on signing, the rest on the night.", 70_000],
  ["A third of €1,500 on signing.", 50_000],
  ["Ein Drittel bei Unterschrift, die übrigen 1.000 € nach dem Auftritt.", 50_000],
])("owes what both have signed where the fee and the deposit were written anew: %s", async (deposit, deposit_cents) => {
  const { world, post, patch } = signIn();
  const { data: act } = await post("event/101/talent-bookings", {
    display_name: "Küstenwind",
    primary_contact_email: "hauke@kuestenwind.example",
    fee_amount_cents: 180_000,
    fee_currency: "EUR",
    deposit_amount_cents: 50_000,
  });
  const made = { source: "performer", source_id: act.id, template_id: contractTemplates(world).all()[0]!.id };
  const { data: draft } = await post("event/101/contracts", made);
  // Holds new wording for the fee and deposit clauses by key; a clause under another key finds
  // nothing here and keeps its body.
  const own = (fee: string): Record<string, string> => ({
    fee: `Der Veranstalter zahlt ${fee} €.`,
    deposit,
  });
  const reword = (fee: string) => {
    // Starts from the clauses as the draft was first made, so a second call replaces the first
    // rewording completely.
    const clauses = draft.clauses.map(({ key, body, ...rest }: Clause) => ({
      ...rest,
      key,
      body: own(fee)[key] ?? body,
    }));
    return patch(`event/101/contracts/${draft.id}`, { clauses });
  };
  await reword("1.800,00");
  // The text says 1.800,00 and the booking had 180,000 cents, so the amount is recognised and
  // replaced. The new one keeps the decimal comma but comes without a dot for the thousands.
  await patch(`event/101/talent-bookings/${act.id}`, { fee_amount_cents: 170_000 });
  expect(contracts(world).find(String(draft.id))!.clauses[1]!.body).toBe("Der Veranstalter zahlt 1700,00 €.");

  // Now the text leads: 1.500,00 is read from the clause as 150,000 cents, although the booking
  // still says 170,000.
  expect((await reword("1.500,00")).data.fee_cents).toBe(150_000);
  await post(`event/101/contracts/${draft.id}/send`);
  contracts(world).change(String(draft.id), { status: "counterparty_signed" });
  // The second signature carries the agreed terms over to the booking. Its fee drops from 170,000
  // to 150,000 cents, and the deposit becomes the one the clause describes.
  await post(`event/101/contracts/${draft.id}/countersign`, { signer_name: "Mara", consent_text: "I agree" });
  const terms = { fee_amount_cents: 150_000, deposit_amount_cents: deposit_cents };
  expect(artists(world).find(act.id)).toMatchObject(terms);
});

// Performers and traders differ in their route and in the field that holds the address, so both
// are given per row and the steps stay the same.
it.each([
  {
    source: "performer",
    path: "talent-bookings",
    who: { display_name: "Ines Dahl", primary_contact_name: "Ines Dahl" },
    field: "primary_contact_email",
  },
  {
    source: "trader",
    path: "sales-vendors",
    who: { business_name: "Dahl's Pies", contact_name: "Ines Dahl", status: "approved" },
    field: "email",
  },
])(
  "lets a $source whose address was wrong sign at the right one, and nobody by the first link",
  async ({ source, path, who, field }) => {
    const { world, get, post, patch } = signIn();
    const { data: party } = await post(`event/101/${path}`, { ...who, [field]: "ines@dal.example" });
    const { id: template_id } = contractTemplates(world)
      .all()
      .find(({ kind }) => kind === source)!;
    const { data: draft } = await post("event/101/contracts", { source, source_id: party.id, template_id });
    // A trade's fee is agreed by itself.
    await patch(`event/101/contracts/${draft.id}`, {
      clauses: draft.clauses.filter(({ key }: Clause) => key !== "fee"),
    });
    await post(`event/101/contracts/${draft.id}/send`);
    // The contract is already out to the wrong address. The reminder has to go to the new one with
    // a working link, and the link sent first must stop opening the contract.
    await patch(`event/101/${path}/${party.id}`, { [field]: "ines@dahl.example" });
    await post(`event/101/contracts/${draft.id}/remind`);
    // Follows the link in the latest message to an address, as its reader would, and gives the
    // status of the answer.
    const open = async (to: string) => (await get(`links${lastMessageTo(world, to)!.link!.path}`)).status;
    expect([await open("ines@dal.example"), await open("ines@dahl.example")]).toEqual([410, 200]);
  },
);

it("names all days of the event to somebody who isn't there for a set of their own", () => {
  const world = new World();
  world.events.change("101", { startDate: "2027-04-24T10:00:00", endDate: "2027-04-25T18:00:00" });
  // No show_day is set, so the placeholder falls back to the full span of the event. With a
  // show_day, as in the last check, that one day is named instead.
  const supplier: Party = {
    id: 1,
    kind: "supplier",
    name: "",
    email: "",
    contacts: [],
    fee_cents: 0,
    currency: "GBP",
    of: {},
  };
  const named = (party: Party) =>
    clausesFor(world, "101", party, [{ key: "work", title: "", body: "{{show_date}}" }])[0]!.body;
  expect(named(supplier)).toBe("24 April 2027 – 25 April 2027");
  expect(named({ ...supplier, show_day: "2027-04-25" })).toBe("25 April 2027");
});

// Amounts count only in the contract's own currency, and a percentage or a number of days is no
// amount. Pounds become cents, so 10.000 £ is 1,000,000, while yen have no smaller unit and
// ¥80,000 stays 80,000.
it.each([
  ["The organiser pays £1,300.50 plus VAT.", "GBP", 130_050],
  ["The organiser pays 10.000 £.", "GBP", 1_000_000],
  ["The organiser pays £900.00 against 70% of ticket sales.", "GBP", 90_000],
  ["The organiser pays 70% of ticket sales.", "GBP", undefined],
  ["The organiser pays €700.", "GBP", undefined],
  ["The organiser pays ¥80,000 within 14 days of the event.", "JPY", 80_000],
  ["The promoter pays £500.00 in rent and keeps the door.", "GBP", undefined],
  ["The organiser pays £500 rent, keeps the door.", "GBP", undefined],
])("reads the fee in %j", (body, currency, fee) => {
  // With fee_cents null there is no stored figure to fall back on, so a result has to come from
  // the clause.
  const contract = { clauses: [{ key: "fee", title: "Fee", body }], currency, fee_cents: null, talent_booking_id: 1 };
  // The second argument speaks of £500 rent. The two rows whose clause names that same rent must
  // give no fee, even though they hold an amount in the right currency.
  expect(feeIn(contract, "£500 rent, keeps the door")).toBe(fee);
});
