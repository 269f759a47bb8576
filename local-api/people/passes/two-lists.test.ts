/*
 * Checks that somebody who is both in the crew and a volunteer is treated as one person: one pass,
 * one set of food needs, no two shifts at once, one meal, and a full list of shifts in each email.
 * The opposite is checked as well, that people who merely share a name or an address stay apart.
 * Each test signs in anew and gets the second record from withKwameInCrew.
 */
import { expect, test } from "vitest";
import { messagesOf } from "../../outside/messages.ts";
import { signIn } from "../../test-client.ts";
import { foodNeedsOf, forgetFoodNeeds, recordFoodNeeds } from "../food-needs.ts";
import { linesAt } from "../hours/lines.ts";
import { shiftOffers } from "../offers.ts";
import { passes } from "../passes.ts";
import { acceptOffer, changePlace, clockOf, offerShift, putOnShift } from "../rota/staffing.ts";
import { shiftPlaces } from "../shift-places.ts";
import { shifts } from "../shifts.ts";
import { volunteers } from "../volunteers.ts";
import { enterPass } from "./approving.ts";

const kwame = { person_kind: "volunteer", person_id: 2 } as const;

/** Signs in to where Kwame Boateng, who volunteers, is in the crew, too. */
async function withKwameInCrew() {
  const api = signIn();
  const { email } = volunteers(api.world).find("2")!;
  // The trailing space and the capitals are there on purpose: the two records match only if names
  // and addresses are trimmed and lowercased before they are compared.
  const { data } = await api.post("event/101/crew", { name: "Kwame Boateng ", email: email!.toUpperCase() });
  return { ...api, inCrew: { person_kind: "crew", person_id: Number(data.id) } as const };
}

test("whoever is in two lists has one pass and their food needs as long as they are in one of them", async () => {
  const { world, get, post, delete: remove, inCrew } = await withKwameInCrew();
  const offered = async (name: string) =>
    (await get("event/101/passes/people")).data.filter((each: { name: string }) => each.name.startsWith(name)).length;
  recordFoodNeeds(world, "101", kwame, { note: "Nut allergy" });
  // His volunteer's pass covers the crew record, too, because the two share a name and address.
  expect(await offered("Kwame")).toBe(0);

  const { version } = volunteers(world).find("2")!;
  // Declining him takes him out of the volunteers at work, so his pass is released and finds the
  // crew record to go to.
  await post("event/101/volunteering/decisions", { decision: "decline", volunteers: [{ id: 2, version }] });
  const [pass] = passes(world).all(({ person_name }) => person_name === "Kwame Boateng");
  // Still issued, now with the crew reference in place of the volunteer's.
  expect(pass).toMatchObject({ status: "issued", ...inCrew });
  expect(foodNeedsOf(world, inCrew)).toMatchObject({ needs: ["nut_allergy"] });
  expect(await offered("Kwame")).toBe(0);
  await remove(`event/101/crew/${inCrew.person_id}`);
  // Now no list has him any more, so the same pass is revoked instead of moved.
  expect(pass).toMatchObject({ status: "revoked" });

  // Neither record has a pass yet.
  for (const email of ["ivy@marsh.example", "Ivy@marsh.example", "another@marsh.example"])
    await post("event/101/crew", { name: "Ivy Marsh", email });
  // Three rows make two people: the first two addresses differ only in a capital, the third is
  // another one.
  expect(await offered("Ivy")).toBe(2);
});

test("the meal desk reads what somebody has told the kitchen, in whichever of two lists they have a pass", async () => {
  const { world, get, inCrew } = await withKwameInCrew();
  // Leaves the answer in the crew record alone, so the desk has to find it from there.
  forgetFoodNeeds(world, kwame);
  recordFoodNeeds(world, "101", inCrew, { note: "Nut allergy" });
  const { matches } = (await get("event/101/desk/passes?search=Kwame")).data;
  expect(matches).toMatchObject([{ dietary: { needs: ["nut_allergy"], answered: true, version: 0 } }]);
});

test("whoever is in two lists neither picks nor accepts a shift at the time of another, nor has both unflagged", async () => {
  const { world, get, post, inCrew } = await withKwameInCrew();
  const [busy, other] = ["1", "2"].map((id) => shifts(world).find(id)!);
  // Both shifts now have the same hours, and with nine needed a full shift can't be the reason for
  // a refusal.
  Object.assign(other!, { starts_at: busy!.starts_at, ends_at: busy!.ends_at, headcount_needed: 9 });
  // Without his places as a volunteer, the one in the crew is all that can clash.
  for (const { id } of shiftPlaces(world).all((place) => place.person_kind === "volunteer" && place.person_id === 2))
    shiftPlaces(world).remove(id);
  const place = putOnShift(world, busy!, inCrew, { status: "confirmed" });
  const reasonOf = async (shiftId: number) =>
    (await get("links/volunteer/demo")).data.open_shifts.find(({ id }: { id: number }) => id === shiftId)?.reason;
  expect(await reasonOf(2)).toBe("overlap");
  expect(await post("links/volunteer/demo/shifts/2/pick")).toMatchObject({ body: { code: "overlap" } });
  const offer = shiftOffers(world).find("1")!;
  Object.assign(offer, { ...kwame, shift_id: 2, status: "offered" });
  expect(() => acceptOffer(world, offer)).toThrow("another shift");
  // The offer is closed first, so that it isn't what keeps him from getting another.
  offer.status = "declined";
  expect(offerShift(world, other!, [kwame])).toMatchObject({ offered: 0, skipped: [{ reason: "busy" }] });

  const times = { checked_in_at: busy!.starts_at, checked_out_at: clockOf(world, "101"), status: "checked_out" };
  busy!.starts_at = other!.starts_at = times.checked_in_at = "2026-01-01 08:00:00";
  for (const each of [place, putOnShift(world, other!, kwame)]) changePlace(world, each, times);
  const overlapsOf = (name: string) =>
    linesAt(world, "101").filter(({ person_name, flags }) => person_name.startsWith(name) && flags.includes("overlap"));
  // He has two lines for the same hours, and just one of them carries the flag.
  expect(overlapsOf("Kwame")).toHaveLength(1);

  // Two whom an outside firm has yet to name.
  const unnamed = { eventId: "101", person_name: "To be named", email: "office@firm.example" };
  // Both have the same name and address, but as two rows of one list they count as two people, so
  // their equal hours are no overlap.
  const guards = [1, 2].map(() => ({ person_kind: "pass", person_id: Number(enterPass(world, unnamed).id) }) as const);
  for (const guard of guards) changePlace(world, putOnShift(world, busy!, guard), times);
  expect(overlapsOf("To be named")).toEqual([]);
});

test("whoever is in two lists eats once, and reads of all their shifts in whichever email they open", async () => {
  const { world, get, post, inCrew } = await withKwameInCrew();
  const [morning, evening] = ["1", "2"].map((id) => shifts(world).find(id)!);
  const day = morning!.starts_at.slice(0, 10);
  Object.assign(morning!, { starts_at: `${day} 08:00:00`, ends_at: `${day} 12:30:00` });
  // Starts at the minute the morning ends, so the shifts touch without overlapping.
  Object.assign(evening!, { starts_at: `${day} 12:30:00`, ends_at: `${day} 18:00:00` });
  const lunch = async () => {
    const { days } = (await get(`event/101/meals/summary?day=${day}`)).data;
    const [time] = (await get("event/101/meal-times")).data;
    return [time.people, days.find((each: { day: string }) => each.day === day).expected];
  };
  putOnShift(world, morning!, inCrew);
  const before = await lunch();
  putOnShift(world, evening!, kwame);
  // The second shift is in his other record, and a count by record would have gone up by one.
  expect(await lunch()).toEqual(before);

  await post("event/101/shifts/summaries", { day });
  const told = messagesOf(world).all(({ to, subject }) => /^kwame/i.test(to) && subject?.startsWith("Your shifts"));
  // One to each record's address, which differ only in capitals, hence the pattern that ignores
  // case.
  expect(told).toHaveLength(2);
  // A dot doesn't match a line break, so the two shifts have to stand on successive lines, the
  // morning first.
  for (const { text } of told) expect(text).toMatch(/08:00 to 12:30.*\n.*12:30 to 18:00/);
});
