/*
 * These tests drive the offers API through a signed-in client and check what follows from an
 * offer: the act it books, the sums owed, its contract and its settlement. Most go the same way,
 * creating an offer, sending it, then accepting it, and read the result over the API or straight
 * from the world's tables. Signatures, payments and read replies are written into those tables
 * directly, and time passes by moving the world's clock or an event's start. Event and offer
 * numbers refer to rows that the world already holds.
 */
import { expect, test } from "vitest";
import { shiftClock } from "../../../src/kernel/format/wall-clock.ts";
import { artists } from "../../artists/artists.ts";
import { contractTemplates } from "../../artists/contract-templates.ts";
import { contracts } from "../../artists/contracts.ts";
import { payments } from "../../artists/deals.ts";
import { payablesAt } from "../../artists/payables.ts";
import { DAY } from "../../clock.ts";
import { messagesOf } from "../../outside/messages.ts";
import { links, stateOfLink } from "../../portals/links.ts";
import { sum } from "../../rows.ts";
import { signIn } from "../../test-client.ts";
import { toApiDay } from "../../times.ts";
import { offerTo, venueOffers } from "../offers.ts";

/**
 * The festival test uses a path of its own, as its event is offered under brand 11.
 */
const PATH = "brand/10/venue-ops/offers";

test("an offer is sent with its fee, closes with its day, and can still be accepted when the agent says yes late", async () => {
  const { world, post, get } = signIn();
  // Days are counted from the world's clock, the one that is advanced below, so the deadline and
  // the show keep their distance from it.
  const day = (days: number) => toApiDay(+world.now() + days * DAY);
  const { data: offer } = await post(PATH, { performer_name: "Ada Quill", show_date: day(30), expires_on: day(2) });
  const send = () => post(`${PATH}/${offer.id}/send`);
  expect((await send()).body.message).toBe("Enter the guarantee before you send the offer.");
  // A second client signs in to the same world and adds the guarantee, so the first client's next
  // send has to see a change it didn't make.
  await signIn(undefined, world).patch(`${PATH}/${offer.id}`, { guarantee_cents: 50_000 });
  expect((await send()).data.status).toBe("sent");
  // Four days pass a deadline that was two days off, while the show is still 26 days away. Nothing
  // else is called in between, so reading the offer must be enough to show it as expired, with an
  // entry by the system.
  world.clock.advance(4 * DAY);
  expect((await get(`${PATH}/${offer.id}`)).data).toMatchObject({
    status: "expired",
    history: [{ kind: "created" }, { kind: "sent" }, { kind: "expired", actor_kind: "system" }],
  });
  // Expired isn't final: accepting works from there without sending again.
  expect((await post(`${PATH}/${offer.id}/accept`)).data.status).toBe("accepted");
});

test("a deal in the organiser's own words needs no guarantee, and its performer reads them, and until when to answer", async () => {
  const { world, post } = signIn();
  // There is no guarantee_cents here. The check that stopped the first test's offer must not apply
  // to this kind of deal.
  const deal = { deal_kind: "other", deal_type: "80% of the door after costs", agent_email: "edie@agents.example" };
  const { data: offer } = await post(PATH, {
    performer_name: "Ada Quill",
    show_date: "2039-01-07",
    expires_on: "2038-12-01",
    ...deal,
  });
  await post(`${PATH}/${offer.id}/send`);
  // The pattern is tied to the end of the text, so the deal's words must come through unchanged
  // and the deadline must be the last thing said.
  expect(messagesOf(world).all().at(-1)).toMatchObject({
    to: deal.agent_email,
    text: expect.stringMatching(/: 80% of the door after costs\.\n\nPlease answer by 2038-12-01\.$/),
  });
});

test("an agent's answer keeps the offer open, and its fee is owed once the event's team has recorded it", async () => {
  const { world, post, get } = signIn();
  const day = (days: number) => toApiDay(+world.now() + days * DAY);
  const act = { performer_name: "Paper Comets", event_id: 106, guarantee_cents: 70_000, show_date: day(9) };
  const { data: offer } = await post(PATH, { ...act, expires_on: day(2) });
  await post(`${PATH}/${offer.id}/send`);
  // Stands in for a reply from the agent that was read. It only suggests an answer; the status
  // changes when somebody records it below.
  venueOffers(world).change(String(offer.id), { reply_suggestion: { answer: "accepted", quote: "Yes" } });
  const waiting = (await get("brand/10/venue-ops/attention")).data;
  // Entries about other things have no offer_id and give undefined here, which does no harm to the
  // comparison.
  expect(waiting.map(({ offer_id }: { offer_id?: number }) => offer_id)).not.toContain(offer.id);
  // Now two days past the deadline but five days before the show, so the recorded answer is late
  // only by the offer's own date.
  world.clock.advance(4 * DAY);
  const record = (answer: string) => post(`${PATH}/${offer.id}/answer`, { answer });
  expect((await record("accepted")).data.status).toBe("accepted");
  expect(payablesAt(world, "106")).toMatchObject([{ payee: "Paper Comets", outstanding_cents: 70_000 }]);
  // The first answer stands. A second one is a conflict and doesn't turn the accepted offer round.
  expect((await record("declined")).status).toBe(409);
});

test("an answer that was read says nothing of terms that came after it", async () => {
  const { world, post, patch } = signIn();
  const act = { performer_name: "Paper Comets", event_id: 106, guarantee_cents: 50_000, show_date: "2039-01-07" };
  const { data: offer } = await post(PATH, act);
  await post(`${PATH}/${offer.id}/send`);
  venueOffers(world).change(String(offer.id), { reply_suggestion: { answer: "accepted", quote: "Yes" } });
  const change = (values: object) => patch(`${PATH}/${offer.id}`, values);
  // Notes aren't terms, so the agent's yes still fits the offer.
  expect((await change({ notes: "Friends of the house" })).data.reply_suggestion).toBeTruthy();
  // The yes was given to 50,000. With the guarantee at 10,000 it says nothing any more and is
  // dropped.
  expect((await change({ guarantee_cents: 10_000 })).data.reply_suggestion).toBeNull();
});

test("an advance above the guarantee is owed in full, and leaves no balance", async () => {
  const { world, post, get } = signIn();
  // The deposit of 30,000 is higher than this guarantee of 20,000. A plain subtraction would leave
  // a balance of -10,000, and the test wants 0.
  const share = { deal_kind: "versus", guarantee_cents: 20_000, backend_percent: 70, backend_basis: "net" };
  const act = { performer_name: "Paper Comets", event_id: 106, show_date: toApiDay(+world.now() + 9 * DAY) };
  const { data: offer } = await post(PATH, { ...act, ...share, deposit_cents: 30_000 });
  // The steps are awaited one after the other because an offer is sent before it is accepted.
  // Later tests repeat this loop.
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  const booked = artists(world).all(({ eventId }) => eventId === "106");
  expect(booked).toMatchObject([{ deposit_amount_cents: 30_000, balance_amount_cents: 0 }]);
  // An array must match in length too, so the deposit is the only thing owed at this event.
  expect(payablesAt(world, "106")).toMatchObject([{ what: "deposit", outstanding_cents: 30_000 }]);
  // The act's terms and the offer's must still count as the same, although the deposit exceeds the
  // guarantee.
  expect((await get("event/106/paperwork")).data.acts[0].offer_differences).toEqual([]);
});

test("whoever accepts an offer for an event is one of its acts, under contract once both have signed", async () => {
  const { world, post, patch } = signIn();
  const act = { performer_name: "Paper Comets", event_id: 101, show_date: toApiDay(+world.now() + 9 * DAY) };
  const share = { deal_kind: "versus", backend_percent: 70, backend_basis: "net" };
  const terms = { ...share, guarantee_cents: 90_000, agent_name: "Tom Reyes", agent_email: "tom@agents.example" };
  // Both texts are looked for in the contract: the first closes its opening clause, the second is
  // the whole of its last one.
  const words = { clauses_text: "Two performances.", cancellation_terms: "Free until a week before." };
  const { data: offer } = await post(PATH, { ...act, ...terms, ...words });
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  // The act is fetched once and read again after each later step, so the expectations below rely
  // on the table changing this same object.
  const [booked] = artists(world).all(({ display_name }) => display_name === "Paper Comets");
  expect(booked).toMatchObject({ eventId: "101", performance_date: act.show_date, fee_amount_cents: 90_000 });

  const template_id = contractTemplates(world).all(({ kind }) => kind === "performer")[0]!.id;
  const start = { source: "offer", source_id: offer.id, template_id };
  const { data: contract } = await post("event/101/contracts", start);
  expect(JSON.stringify(contract.clauses)).toContain("pays £900.00 against 70% of ticket sales after tax and fees");
  expect(contract.clauses[0].body).toMatch(/Two performances\.$/);
  expect(contract.clauses.at(-1).body).toBe("Free until a week before.");
  // The performer's signature is set in the table between the two calls, since the organiser's
  // countersignature comes after it. The contract and its amendment both go through here.
  async function sign(id: number) {
    await post(`event/101/contracts/${id}/send`);
    contracts(world).change(String(id), { status: "counterparty_signed" });
    await post(`event/101/contracts/${id}/countersign`, { signer_name: "Mara", consent_text: "I agree" });
  }
  await sign(contract.id);
  expect(offerTo(world, booked!.id)?.status).toBe("contracted");
  // The offer named no deposit. After signing, the act has one of half its fee, 45,000 of 90,000,
  // with the balance due on the day of the show.
  expect(booked).toMatchObject({ deposit_amount_cents: 45_000, balance_due_date: act.show_date });

  const { data: amendment } = await post(`event/101/contracts/${contract.id}/amend`);
  // The higher fee is given only as text inside the clauses; no amount is sent beside it. The
  // 110,000 expected below therefore has to come from the signed wording.
  const dearer = JSON.parse(JSON.stringify(amendment.clauses).replaceAll("£900.00", "£1,100.00"));
  await patch(`event/101/contracts/${amendment.id}`, { clauses: dearer });
  await sign(amendment.id);
  // Reads the act's fee and the offer's guarantee together, as both have to follow the contract
  // that is in force.
  const fees = () => [booked!.fee_amount_cents, offerTo(world, booked!.id)!.guarantee_cents];
  expect(fees()).toEqual([110_000, 110_000]);
  // Voiding the signed amendment makes the first contract count again, so both amounts go back to
  // 90,000.
  await post(`event/101/contracts/${amendment.id}/void`, { reason: "We stay with the first one" });
  expect(fees()).toEqual([90_000, 90_000]);

  // Puts the act's fee out of step with the offer on purpose. Voiding an amendment that nobody
  // signed must bring back the contract's 90,000, not keep the 80,000.
  await patch(`event/101/talent-bookings/${booked!.id}`, { fee_amount_cents: 80_000 });
  const { data: refused } = await post(`event/101/contracts/${contract.id}/amend`);
  await post(`event/101/contracts/${refused.id}/void`, { reason: "They want what was agreed" });
  expect(fees()).toEqual([90_000, 90_000]);
});

test("an act agrees to another day before the event moves there, and is booked for that day", async () => {
  const { world, post, patch, get } = signIn();
  const { startDate, endDate } = world.events.find("106")!;
  // Both ends move by one day so that the event keeps its length. The cast is there because map
  // loses the fact that there are exactly two.
  const [starts, ends] = [startDate, endDate].map((time) => shiftClock(time!, { days: 1 })) as [string, string];
  const act = {
    performer_name: "Paper Comets",
    event_id: 106,
    guarantee_cents: 70_000,
    show_date: starts.slice(0, 10),
  };
  // The offer names the new day while the event is still on the old one.
  const { data: offer } = await post(PATH, act);
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  const differing = async () => (await get("event/106/paperwork")).data.acts[0].offer_differences;
  // Checked before and after the move: the day in the offer is what was agreed, so neither state
  // of the event may show up as a difference.
  expect(await differing()).toEqual([]);
  await patch("events/106", { startDate: starts, endDate: ends });
  expect(await differing()).toEqual([]);
  expect(artists(world).all(({ eventId }) => eventId === "106")).toMatchObject([{ performance_date: act.show_date }]);
});

// Runs once with the act already in the line-up and once without it. Both must end with the same
// two acts, so an act that is already there is used for one of the shows and not left over.
test.each([true, false])(
  "two shows of an act at a festival are owed with both fees (in the line-up: %s)",
  async (isKnown) => {
    const { world, post } = signIn();
    const day = (days: number) => shiftClock(world.events.find("105")!.startDate!, { days }).slice(0, 10);
    const act = { performer_name: "Ada Quill", event_id: 105 };
    if (isKnown) await post("event/105/talent-bookings", { display_name: "Ada Quill" });
    const path = "brand/11/venue-ops/offers";
    // The requests run side by side, but Promise.all returns the ids in the order of the list, so
    // the last id is the offer that was agreed anew.
    const offers = await Promise.all(
      [
        { show_date: day(0), guarantee_cents: 200_000 },
        { show_date: day(2), guarantee_cents: 300_000 },
        // Agreed anew.
        { show_date: day(2), guarantee_cents: 350_000 },
      ].map(async (show) => (await post(path, { ...act, ...show })).data.id as number),
    );
    // All three offers are sent before the first is accepted, and they are accepted in list order,
    // so the 350,000 for the third day comes last.
    for (const step of ["send", "accept"]) for (const id of offers) await post(`${path}/${id}/${step}`);
    const booked = artists(world).all(({ eventId }) => eventId === "105");
    // Three offers give two acts, one for each day. The repeated day adds no third one.
    expect(booked.map(({ performance_date, fee_amount_cents }) => [performance_date, fee_amount_cents])).toEqual([
      [day(0), 200_000],
      [day(2), 300_000],
    ]);
    // The act's own row keeps 300,000, while the offer that now stands behind it is the later one.
    expect(offerTo(world, booked[1]!.id)?.guarantee_cents).toBe(350_000);
  },
);

test("an offer that was accepted by mistake is withdrawn: only what was paid stays, until the show is settled", async () => {
  const { world, post } = signIn();
  const act = { performer_name: "Paper Comets", event_id: 101, show_date: toApiDay(+world.now() + 9 * DAY) };
  const { data: offer } = await post(PATH, { ...act, guarantee_cents: 90_000, deposit_cents: 30_000 });
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  // Limited to one payee, so that whatever else is owed at this event doesn't disturb the
  // comparison.
  const owed = () =>
    payablesAt(world, "101")
      .filter(({ payee }) => payee === "Paper Comets")
      .map(({ what, total_cents, outstanding_cents }) => [what, total_cents, outstanding_cents]);
  expect(owed()).toEqual([
    ["deposit", 30_000, 30_000],
    ["balance", 60_000, 60_000],
  ]);
  // The deposit comes first in the list, as the expectation above has shown, so this is what gets
  // paid.
  const { payable_kind, payable_id } = payablesAt(world, "101").find(({ payee }) => payee === "Paper Comets")!;
  // The payment is written straight into the table, and the cast allows a row with only the fields
  // that matter here.
  payments(world).create({ eventId: "101", payable_kind, payable_id, amount_cents: 30_000, currency: "GBP" } as never);
  expect((await post(`${PATH}/${offer.id}/withdraw`)).data.status).toBe("withdrawn");
  // The unpaid balance of 60,000 is gone. The deposit stays in the list because money was paid for
  // it, with nothing outstanding.
  expect(owed()).toEqual([["deposit", 30_000, 0]]);
  const { data: next } = await post(PATH, { ...act, guarantee_cents: 70_000 });
  for (const step of ["send", "accept"]) await post(`${PATH}/${next.id}/${step}`);
  // The 30,000 paid under the withdrawn offer count towards the new one: 70,000 less 30,000 leaves
  // 40,000.
  expect(sum(owed(), ([, , outstanding]) => Number(outstanding))).toBe(40_000);
  expect((await post(`${PATH}/4/withdraw`)).data.status).toBe("withdrawn");
  // Offer 6 is the case of a settled show, where withdrawing is refused. Offer 4, just above, can
  // still be withdrawn.
  expect((await post(`${PATH}/6/withdraw`)).status).toBe(422);
});

test("of two acts with one name, the one whose agent accepts an offer is owed it", async () => {
  const { world, post } = signIn();
  // The contact's address is all that tells the two acts apart.
  const agents = ["ann@agents.example", "tom@agents.example"];
  for (const primary_contact_email of agents)
    await post("event/101/talent-bookings", { display_name: "Ada Quill", primary_contact_email });
  const show_date = toApiDay(+world.now() + 9 * DAY);
  const terms = { performer_name: "Ada Quill", event_id: 101, guarantee_cents: 90_000, show_date };
  // Names the second agent, so choosing simply the first act with that name would fail.
  const { data: offer } = await post(PATH, { ...terms, agent_email: agents[1] });
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  const booked = artists(world).all(({ display_name }) => display_name === "Ada Quill");
  // The acts were added one at a time, so their order is known: the first stays without a fee.
  expect(booked.map(({ fee_amount_cents }) => fee_amount_cents)).toEqual([0, 90_000]);
});

test("nobody signs the contract of an offer that was withdrawn, unless the act has another one", async () => {
  const { world, post } = signIn();
  const act = {
    performer_name: "Paper Comets",
    event_id: 101,
    guarantee_cents: 90_000,
    agent_email: "tom@agents.example",
  };
  // Makes an accepted offer with the same act, event and day on every call, so either offer can
  // carry the booking alone.
  async function agree() {
    const { data: offer } = await post(PATH, { ...act, show_date: toApiDay(+world.now() + 9 * DAY) });
    for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
    return offer.id;
  }
  // The awaits inside the list run in turn, so the first offer is accepted before the second is
  // created.
  const [first, second] = [await agree(), await agree()];
  const template_id = contractTemplates(world).all(({ kind }) => kind === "performer")[0]!.id;
  const { data } = await post("event/101/contracts", { source: "offer", source_id: first, template_id });
  await post(`event/101/contracts/${data.id}/send`);
  // Taken after sending the contract, and the number is turned into text because the link keeps
  // its subject that way.
  const [link] = links(world).all(({ kind, subjectId }) => kind === "contract" && subjectId === String(data.id));
  await post(`${PATH}/${first}/withdraw`);
  // The contract was made from the first offer, but the second still binds the act. Signing and
  // reminding therefore go on.
  expect(stateOfLink(world, link!)).toBe("active");
  const remind = () => post(`event/101/contracts/${data.id}/remind`);
  expect((await remind()).status).toBe(200);
  await post(`${PATH}/${second}/withdraw`);
  // With both offers withdrawn nothing is left to sign for, so the same link stops and a reminder
  // is refused.
  expect(stateOfLink(world, link!)).toBe("stopped");
  expect((await remind()).status).toBe(422);
});

test("a deposit that was taken out of the agreed terms isn't due any more", async () => {
  const { world, post, patch } = signIn();
  const terms = { performer_name: "Paper Comets", event_id: 101, guarantee_cents: 90_000, deposit_percent: 50 };
  const { data: offer } = await post(PATH, { ...terms, show_date: toApiDay(+world.now() + 9 * DAY) });
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  // Null clears a term. Before this, half of the 90,000 was due as a deposit.
  await patch(`${PATH}/${offer.id}`, { deposit_percent: null, deposit_due_on: null });
  const owed = payablesAt(world, "101").filter(({ payee }) => payee === "Paper Comets");
  // Exactly one entry may remain, and it carries the whole fee, so the former deposit isn't lost
  // but moves into the balance.
  expect(owed).toMatchObject([{ what: "balance", total_cents: 90_000 }]);
});

test("a buyout and an agency's fee are owed and settled like the fee, whoever gets them", async () => {
  const { world, post } = signIn();
  // The agency gets 10% of the guarantee, 8,000 of 80,000, on top of it. The buyout of 12,000 goes
  // to the performer as an entry of its own.
  const terms = { guarantee_cents: 80_000, buyout_cents: 12_000, agency_fee_percent: 10, agent_name: "Tom Reyes" };
  const { data: offer } = await post(PATH, {
    performer_name: "Paper Comets",
    event_id: 106,
    ...terms,
    show_date: "2090-03-04",
  });
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  const owed = () => payablesAt(world, "106").map(({ payee, total_cents }) => [payee, total_cents]);
  // Sorted, since the order of the entries isn't what is tested. Without a compare function the
  // pairs sort as text, by payee first.
  expect(owed().toSorted()).toEqual([
    ["Paper Comets", 12_000],
    ["Paper Comets", 80_000],
    ["Tom Reyes", 8_000],
  ]);
  // Settling the whole event and settling the one offer must agree: 80,000, 12,000 and 8,000 make
  // costs of 100,000.
  for (const offer_id of [null, offer.id]) {
    const { data } = await post("brand/10/venue-ops/settlements", { event_id: 106, offer_id });
    expect(data.totals.GBP.result_cents).toBe(-100_000);
  }
  const show = world.events.find("106")!;
  const { startDate } = show;
  // Event 106 borrows the start of event 111 so that it counts as over. The object is the table's
  // own row, so the API sees the change.
  show.startDate = world.events.find("111")!.startDate;
  const { data: settled } = await post("brand/10/venue-ops/settlements", { event_id: 106 });
  const wrong = settled.lines.find(({ label }: { label: string }) => label === "Agency fee, Tom Reyes");
  // Replaces the agency's line of -8,000 with -5,000. What is owed must follow the corrected
  // settlement and not the percentage in the offer.
  await post(`brand/10/venue-ops/settlements/${settled.id}/reverse`, { line_id: wrong.id, amount_cents: -5_000 });
  expect(owed()).toContainEqual(["Tom Reyes", 5_000]);
  // The show is postponed.
  show.startDate = startDate;
  // With the show ahead again and nothing paid, withdrawing clears all three entries, the
  // corrected one included.
  await post(`${PATH}/${offer.id}/withdraw`);
  expect(owed()).toEqual([]);
});

test("an agreed offer that goes to another event is owed there, unless its show is settled or partly paid", async () => {
  const { world, post, patch } = signIn();
  // Agreed without an event, so the fee has no place to be owed until the offer is moved to one.
  const act = { performer_name: "Paper Comets", event_id: null, show_date: "2090-03-04", guarantee_cents: 70_000 };
  const { data: offer } = await post(PATH, act);
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  const owedAt = (eventId: string) => payablesAt(world, eventId).map(({ payee, total_cents }) => [payee, total_cents]);
  const moveTo = async (event_id: number, id = offer.id) => (await patch(`${PATH}/${id}`, { event_id })).status;
  // The first is last year's show, which was settled without it.
  expect([await moveTo(116), await moveTo(103), await moveTo(106)]).toEqual([200, 200, 200]);
  expect([owedAt("103"), owedAt("106")]).toEqual([[], [["Paper Comets", 70_000]]]);
  const booked = artists(world).all(({ display_name }) => display_name === "Paper Comets");
  // One act came along through all the moves. A row left at an earlier event would show up here.
  expect(booked.map(({ eventId }) => eventId)).toEqual(["106"]);
  const { payable_kind, payable_id } = payablesAt(world, "106")[0]!;
  // Pays 30,000 of the 70,000. From here on the offer is tied to event 106.
  payments(world).create({ eventId: "106", payable_kind, payable_id, amount_cents: 30_000, currency: "GBP" } as never);
  // Two separate reasons to refuse: the first offer is partly paid, and offer 6 belongs to a
  // settled show.
  expect([await moveTo(103), await moveTo(106, 6)]).toEqual([422, 422]);
});

// Each case has the first deal, the later change and words that only the changed contract can
// contain. In the last one the deposit is never changed itself: 25% of the new 110,000 makes
// £275.00, where it was £250.00 before.
test.each([
  [{ deal_kind: "other", deal_type: "70% after costs" }, { deal_type: "65% after costs" }, "pays 65% after costs."],
  [
    { deal_kind: "versus", guarantee_cents: 30_000, backend_percent: 60, backend_basis: "gross" },
    { backend_percent: 55, guarantee_cents: 35_000 },
    "pays £350.00 against 55% of ticket sales, whichever is higher.",
  ],
  [
    { deal_kind: "plus", guarantee_cents: 100_000, backend_percent: 60, backend_basis: "net", deposit_percent: 25 },
    { guarantee_cents: 110_000 },
    "A deposit of £275.00 ",
  ],
])("a contract has the share that was agreed anew, also where it was sent before: %o", async (deal, change, said) => {
  const { world, post, patch } = signIn();
  const act = { performer_name: "Paper Comets", event_id: 101, show_date: toApiDay(+world.now() + 9 * DAY) };
  const { data: offer } = await post(PATH, { ...act, ...deal, agent_email: "tom@agents.example" });
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  const template_id = contractTemplates(world).all(({ kind }) => kind === "performer")[0]!.id;
  const { data: contract } = await post("event/101/contracts", { source: "offer", source_id: offer.id, template_id });
  // A second contract from the same offer. This one is sent and the other stays a draft, so one
  // change can be watched in both.
  const { data: sent } = await post("event/101/contracts", { source: "offer", source_id: offer.id, template_id });
  await post(`event/101/contracts/${sent.id}/send`);
  await patch(`${PATH}/${offer.id}`, change);
  // Looks the contracts up again on each call, so it shows their clauses as they are at that
  // moment.
  const texts = () => [contract, sent].map(({ id }) => JSON.stringify(contracts(world).find(id)!.clauses));
  // The draft takes the new terms at once. What was already sent keeps its wording until it is
  // revised below.
  expect(texts().map((text) => text.includes(said))).toEqual([true, false]);
  await post(`event/101/contracts/${sent.id}/revise`);
  expect(texts()[1]).toContain(said);
});

test("a change to what was agreed is kept in the history, other details aren't", async () => {
  const { patch } = signIn();
  const { data } = await patch(`${PATH}/4`, { event_id: 101, notes: "Back door" });
  // The two entries were there before. Moving the offer to an event and adding a note brings no
  // third.
  expect(data.history).toHaveLength(2);
  const { data: changed } = await patch(`${PATH}/4`, { guarantee_cents: 160_000 });
  // A new guarantee is a change of terms, so it is recorded with the name of whoever is signed in.
  expect(changed.history.at(-1)).toMatchObject({ kind: "terms", actor_name: "Mara Lindqvist" });
});

test("a settlement counts the performer once, whatever the act is called by now, and is owed in its currency after the show", async () => {
  const { world, post } = signIn();
  const terms = { deal_kind: "versus", guarantee_cents: 90_000, show_date: toApiDay(+world.now() + 9 * DAY) };
  const { data: offer } = await post(PATH, { performer_name: "Paper Comets", event_id: 101, ...terms });
  for (const step of ["send", "accept"]) await post(`${PATH}/${offer.id}/${step}`);
  const [act] = artists(world).all(({ display_name }) => display_name === "Paper Comets");
  // Changes the act's row behind the offer's back, so neither its name nor its currency matches
  // the offer any longer.
  Object.assign(act!, { display_name: "The Paper Comets", fee_currency: "EUR" });
  const settle = () => post("brand/10/venue-ops/settlements", { event_id: 101, offer_id: offer.id });
  await settle();
  // The show is still nine days off, and a settlement made this early must leave the act's
  // currency alone.
  expect(act).toMatchObject({ fee_currency: "EUR" });
  // Takes the start of another event so that the show is over, then settles again.
  world.events.find("101")!.startDate = world.events.find("111")!.startDate;
  const { data } = await settle();
  // The ending fits the old name and the new one, so a performer counted under both would give two
  // lines and fail.
  const fees = data.lines.filter(({ label }: { label: string }) => label.endsWith("Paper Comets"));
  expect(fees).toMatchObject([{ kind: "deal", amount_cents: -90_000 }]);
  // Settling after the show brings the act to what was settled: 90,000 in the offer's currency.
  expect(act).toMatchObject({ fee_amount_cents: 90_000, fee_currency: "GBP" });
});

test("a reversed line is taken off the result once, and the right amount added", async () => {
  const { post, get } = signIn();
  const path = "brand/10/venue-ops/settlements/8";
  const { data: before } = await get(path);
  const wrong = before.lines.find(({ kind }: { kind: string }) => kind === "costs");
  const { data: after } = await post(`${path}/reverse`, { line_id: wrong.id, amount_cents: -1000 });
  // The correction is an amount of its own. With a wrong line of -5,000, the result would rise by
  // 5,000 and fall by 1,000, so it ends 4,000 higher.
  expect(after.totals.GBP.result_cents).toBe(before.totals.GBP.result_cents - wrong.amount_cents - 1000);
  expect((await post(`${path}/reverse`, { line_id: wrong.id })).body.message).toBe("This line was already reversed.");

  // Finds the line that took the wrong one off. Reversing it makes the wrong line count again,
  // which is why that line may then be reversed a second time.
  const correction = after.lines.find(({ reverses_line_id }: { reverses_line_id?: number }) => reverses_line_id);
  await post(`${path}/reverse`, { line_id: correction.id });
  const { data: again } = await post(`${path}/reverse`, { line_id: wrong.id });
  // The added -1,000 was never touched and the wrong line is off once more, so the totals are back
  // where they were after the first correction.
  expect(again.totals).toEqual(after.totals);
});
