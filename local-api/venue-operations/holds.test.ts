/*
 * Drives the venue holds through the API with a signed-in test client, and checks ranks, statuses
 * and messages after each decision. Each test signs in for itself and mostly places holds on one
 * day in 2040, so that they queue behind one another. Deadlines and expiries are reached by moving
 * the world's clock. Some tests rely on seeded events and holds, and a few change the world's
 * tables directly to set up what they need.
 */
import { expect, test } from "vitest";
import { payablesAt } from "../artists/payables.ts";
import { DAY, HOUR } from "../clock.ts";
import { signIn, type Client } from "../test-client.ts";
import { fromApiTime, toApiDay } from "../times.ts";
import { openProposals } from "../workspace/proposals.ts";
import { venueSpaces } from "./spaces.ts";

const PATH = "brand/10/venue-ops";

function holdsOf({ get, post, patch }: Client) {
  // Without further values, each hold asks for the same space and day and so joins the same queue.
  // Values in "more" come last and win over these defaults.
  const place = async (hold_for: string, more: object = {}) => {
    const days = { starts_on: "2040-05-04", ends_on: "2040-05-04" };
    const { data } = await post(`${PATH}/holds`, { space_id: 3, hold_for, ...days, ...more });
    return data.id as number;
  };
  const read = async (id: number) => (await get(`${PATH}/holds/${id}`)).data;
  return {
    place,
    read,
    change: (id: number, values: object) => patch(`${PATH}/holds/${id}`, values),
    decide: (id: number, decision: string, values: object = {}) => post(`${PATH}/holds/${id}/${decision}`, values),
    // Gives one entry for each id, in the order asked: the rank of an ordinary hold, or else the
    // status. So [1, "released", 2] is a queue of two with a hold that left it.
    queue: async (...ids: number[]) =>
      (await Promise.all(ids.map(read))).map(({ status, rank }) => (status === "hold" ? rank : status)),
  };
}

test("the third challenges the first, who lets the time pass: the date is given on and confirmed", async () => {
  const client = signIn();
  const { place, read, decide, queue } = holdsOf(client);
  // These run one after another, and the order of placing decides the ranks.
  const ids = [await place("Ada"), await place("Bo"), await place("Cy")];
  const [first, second, third] = ids as [number, number, number];
  expect(await queue(...ids)).toEqual([1, 2, 3]);

  await decide(third, "challenge", { hours: 48 });
  // The 48 hours have only begun, so the date can't be given on yet.
  expect((await decide(first, "give-date")).body.message).toBe("Ada has no challenge that ran out.");
  // One hour past the deadline of 48.
  client.world.clock.advance(49 * HOUR);
  const { data: items } = await client.get(`${PATH}/attention`);
  expect(items[0]).toMatchObject({ kind: "challenge_lapsed", hold: { id: first, challenger_name: "Cy" } });
  // Once the time has run out, the challenged hold can't be confirmed either.
  expect((await decide(first, "confirm")).status).toBe(422);

  await decide(first, "give-date");
  // Cy challenged, so Cy moves from 3 to 1 and passes Bo, who stays at 2.
  expect(await queue(...ids)).toEqual(["released", 2, 1]);
  expect((await read(third)).history.at(-1)).toMatchObject({ kind: "moved", rank: 1, actor_name: "Mara Lindqvist" });

  // Keeping the other holds leaves Bo in the queue, so the next attempt meets the confirmed
  // booking and not an ended hold.
  await decide(third, "confirm", { other_holds: "keep" });
  const refused = await decide(second, "confirm");
  expect(refused.body.message).toBe("These dates are confirmed for Cy. Release that booking first.");
  await decide(third, "release");
  // Releasing the confirmed booking moves Bo up to 1, and nothing blocks the dates any more.
  expect(await queue(...ids)).toEqual(["released", 1, "released"]);
  expect((await decide(second, "confirm")).data.status).toBe("confirmed");
});

test("whoever challenged and lets go leaves an ordinary hold behind; confirming can free the other holds", async () => {
  const { place, decide, queue } = holdsOf(signIn());
  const ids = [await place("Ada"), await place("Bo"), await place("Cy")];
  await decide(ids[1]!, "challenge", { hours: 24 });
  expect(await queue(...ids)).toEqual(["challenged", 2, 3]);
  await decide(ids[1]!, "release");
  // With the challenger gone, Ada's hold is an ordinary one again at rank 1, and Cy closes the
  // gap.
  expect(await queue(...ids)).toEqual([1, "released", 2]);
  await decide(ids[0]!, "confirm", { other_holds: "release" });
  expect(await queue(...ids)).toEqual(["confirmed", "released", "released"]);
});

test("a challenger for two days passes nobody who has the first hold on the other day", async () => {
  const { place, decide, queue } = holdsOf(signIn());
  const next = { starts_on: "2040-05-05", ends_on: "2040-05-05" };
  // Ada has the 4th, Bo the 5th, and Cy wants both days, which puts Cy behind each of them.
  const ids = [await place("Ada"), await place("Bo", next), await place("Cy", { ends_on: "2040-05-05" })];
  // Ada and Bo both have rank 1. The sort by rank is stable, so the first one in the list of
  // rivals is challenged, here Ada.
  await decide(ids[2]!, "challenge", { hours: 24 });
  await decide(ids[0]!, "release");
  // Ada's day is free, but Bo still comes first on the 5th, so Cy has rank 2.
  expect(await queue(...ids)).toEqual(["released", 1, 2]);
});

test("a challenge has nothing to ask for once the dates are confirmed for somebody else", async () => {
  const { place, decide, queue } = holdsOf(signIn());
  const ids = [await place("Ada"), await place("Bo"), await place("Cy")];
  await decide(ids[2]!, "challenge", { hours: 24 });
  // Bo is neither first nor part of the challenge: confirming looks for a confirmed rival, not at
  // the rank.
  await decide(ids[1]!, "confirm");
  // Ada's challenge is dropped without an answer. Ada and Cy keep their order behind the confirmed
  // hold.
  expect(await queue(...ids)).toEqual([2, "confirmed", 3]);
});

test("nobody is asked to let go of a date that is confirmed for an event that won't take place", async () => {
  const { get, post } = signIn();
  // Collects who the dates are confirmed for; the empty list drops items of other kinds. In the
  // seeded holds, Bristol Brass waits behind The Velvet Foxes, who are confirmed for event 102.
  const behind = async () =>
    (await get(`${PATH}/attention`)).data.flatMap((item: { kind: string; confirmed_for?: string }) =>
      item.kind === "behind_confirmed" ? item.confirmed_for : [],
    );
  expect(await behind()).toContain("The Velvet Foxes");
  await post("events/102/cancel");
  expect(await behind()).not.toContain("The Velvet Foxes");
});

test("a hold lapses at the end of its day at the space, and those behind it move up", async () => {
  const client = signIn();
  const { world } = client;
  const { place, read, queue } = holdsOf(client);
  const { data: space } = await client.post(`${PATH}/spaces`, { name: "Kyoto Yard" });
  // Tokyo is nine hours ahead of UTC, so a day there ends at 15:00 UTC.
  venueSpaces(world).change(space.id, { timezone: "Asia/Tokyo" });
  const there = { space_id: Number(space.id) };
  const day = toApiDay(+world.now() + 2 * DAY);
  const ids = [await place("Ada", { ...there, expires_on: day }), await place("Bo", there)];
  const today = { starts_on: day, ends_on: day };
  // Has to be placed before the clock moves, as a new hold for a past day is refused.
  const past = await place("Cy", { ...there, ...today });
  // 23:59 at the space: Ada's last day isn't over yet.
  world.clock.moveTo(new Date(`${day}T14:59Z`));
  expect(await queue(...ids)).toEqual([1, 2]);
  // 00:01 of the next day at the space, though UTC still has the same date.
  world.clock.moveTo(new Date(`${day}T15:01Z`));
  expect(await queue(...ids)).toEqual(["expired", 1]);
  expect((await read(ids[0]!)).history.at(-1)).toMatchObject({ kind: "expired", actor_kind: "system" });

  // A hold for that day itself is no current one any more.
  const { data: current } = await client.get(`${PATH}/holds?status=active`);
  // Cy's hold has no expiry and wasn't released, but its only day is over, which is enough to
  // leave the active list.
  expect(current.map(({ id }: { id: number }) => id)).not.toContain(past);
  const late = await client.post(`${PATH}/holds`, { hold_for: "Di", ...there, ...today });
  expect(late.fields).toEqual({ ends_on: "Choose today or a later day." });
});

test("dates and space stay, a space with current holds too, and another brand's event can't be linked", async () => {
  const client = signIn();
  const { place, change, decide } = holdsOf(client);
  const id = await place("Ada");
  // Moving a hold is refused as a whole, so this looks at the status and not at a field's message.
  expect((await change(id, { starts_on: "2040-05-05", ends_on: "2040-05-05" })).status).toBe(422);
  expect((await change(id, { event_id: 105 })).fields).toHaveProperty("event_id");
  // The confirm action makes its own check of the event, because the id comes with the decision
  // and not through a change.
  expect((await decide(id, "confirm", { event_id: 105 })).status).toBe(422);
  expect((await change(id, { hold_for: " " })).fields.hold_for).toBe("Enter who the date is held for.");
  expect((await client.delete(`${PATH}/spaces/3`)).body.message).toContain("still has current holds");
});

test("a confirmed booking in a room that was removed since can still be changed", async () => {
  const client = signIn();
  const { place, change, decide } = holdsOf(client);
  const { data: space } = await client.post(`${PATH}/spaces`, { name: "Old Barn" });
  const id = await place("Ada", { space_id: Number(space.id) });
  await decide(id, "confirm");
  await client.delete(`${PATH}/spaces/${space.id}`);
  // The space is checked only when a hold is placed, so its removal doesn't block this edit.
  expect((await change(id, { contact_name: "Liv Aasen" })).data.contact_name).toBe("Liv Aasen");
});

test("a date stays held when its event is deleted, and is confirmed without one", async () => {
  const client = signIn();
  const { place, read, decide } = holdsOf(client);
  // Two different spaces, so that neither hold is a rival of the other and both can be confirmed
  // at once.
  const ids = [await place("Ada", { event_id: 103 }), await place("Bo", { event_id: 109, space_id: 2 })];
  await client.delete("events/103");
  expect((await read(ids[0]!)).event_id).toBeNull();
  // An explicit null unlinks Bo's event, while Ada's is already gone with the deletion.
  const outcomes = await Promise.all(ids.map((id) => decide(id, "confirm", { event_id: null })));
  expect(outcomes.map(({ data }) => [data.status, data.event_id])).toEqual([
    ["confirmed", null],
    ["confirmed", null],
  ]);
});

test("what was agreed on a hold is owed at the event that the hold is linked to later", async () => {
  const client = signIn();
  const { place, decide } = holdsOf(client);
  const hold_id = await place("Ada");
  const terms = { performer_name: "Ada", show_date: "2040-05-04", guarantee_cents: 98_000 };
  // The offer knows only its hold at this point, and has no event at which anything could be owed.
  const { data: offer } = await client.post(`${PATH}/offers`, { ...terms, hold_id });
  for (const step of ["send", "accept"]) await client.post(`${PATH}/offers/${offer.id}/${step}`);
  // Linking the event while confirming hands it to the agreed offer and books the performer, which
  // makes the guarantee payable there.
  await decide(hold_id, "confirm", { event_id: 102 });
  expect(payablesAt(client.world, "102")).toContainEqual(expect.objectContaining({ total_cents: 98_000 }));
});

test("a hold and an offer can still be changed once their event belongs to another brand", async () => {
  const client = signIn();
  const { place, change } = holdsOf(client);
  const id = await place("Ada", { event_id: 103 });
  const { data: offer } = await client.post(`${PATH}/offers`, { performer_name: "Ada", event_id: 103 });
  // The owner changes after both were linked. The edits below leave event_id as it is, so
  // ownership isn't checked again.
  client.world.events.change("103", { ownerId: "11" });
  expect((await change(id, { contact_name: "Liv Aasen" })).data.contact_name).toBe("Liv Aasen");
  expect((await client.patch(`${PATH}/offers/${offer.id}`, { notes: "Back door" })).data.notes).toBe("Back door");
});

test("Orin asks an agent for an answer until the show is over", async () => {
  const { world, post } = signIn();
  const end = fromApiTime(world.events.find("106")!.endDate);
  const act = { performer_name: "Paper Comets", event_id: 106, show_date: toApiDay(end), guarantee_cents: 70_000 };
  const { data: offer } = await post(`${PATH}/offers`, { ...act, agent_email: "edie@agents.example" });
  await post(`${PATH}/offers/${offer.id}/send`);
  const questions = () => openProposals(world, "106").filter(({ title }) => title.startsWith("Ask Paper Comets"));
  // Lands exactly one day before the end of the show. The later step of two days lands one day
  // after it.
  world.clock.advance(end - DAY - +world.now());
  expect(questions()).toHaveLength(1);
  world.clock.advance(2 * DAY);
  expect(questions()).toEqual([]);
});

test("Orin drafts the question to a linked show's contact, once, as soon as she may write emails", async () => {
  const client = signIn();
  const { place, decide } = holdsOf(client);
  const tomorrow = new Date(+client.world.now() + 24 * HOUR).toISOString().slice(0, 10);
  const mayWrite = (enabled: boolean) => client.patch("brand/10/event/103/tools/send_email", { enabled });
  await mayWrite(false);
  // The hold runs out tomorrow, which calls for a question to its contact, but writing emails is
  // still switched off.
  await place("Ada", { expires_on: tomorrow, event_id: 103, contact_email: "ada@quill.example" });
  client.world.clock.advance(HOUR);
  await mayWrite(true);
  // Several hours pass with the tool on, and there must still be just one draft.
  client.world.clock.advance(3 * HOUR);
  const drafts = openProposals(client.world, "103").filter(({ kind }) => kind === "venue_follow_up");
  expect(drafts.map(({ payload }) => payload.to)).toEqual([["ada@quill.example"]]);
  // Nobody is offered a date that is somebody else's.
  await place("Bo", { event_id: 104, contact_email: "bo@agents.example" });
  // Cy's confirmation takes the date for which Bo is waiting, so Bo's event gets a task to decide
  // and no email.
  await decide(await place("Cy"), "confirm");
  client.world.clock.advance(HOUR);
  expect(openProposals(client.world, "104")).toMatchObject([
    { action: "create_tasks", title: expect.stringMatching(/^Decide on Bo's hold/) },
  ]);
  // The agent of an act at the festival is asked for an answer already.
  expect(openProposals(client.world, "101").filter(({ kind }) => kind === "venue_follow_up")).toEqual([]);
});
