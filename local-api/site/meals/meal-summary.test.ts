/*
 * Checks how many meals the summary expects, through the same API that its users call. The first
 * test covers somebody on the rota without a pass, whose meals follow from shifts and meal times.
 * The second covers an act's party, whose passes get their number of meals from the advance, and
 * then eats at the desk to see that both count alike.
 */
import { expect, it } from "vitest";
import { advances } from "../../artists/advances.ts";
import { momentAt } from "../../events/event-rules.ts";
import { passTypes } from "../../people/passes.ts";
import { signIn } from "../../test-client.ts";

it("expects whoever works without a pass at the meals of their shift", async () => {
  const { get, post } = signIn();
  const day = "2027-07-03";
  const { data: cook } = await post("event/105/crew", { name: "Kit Vane", role: "Bar" });
  const { data: shift } = await post("event/105/shifts", {
    department: "Bar",
    role: "Bar",
    headcount_needed: 1,
    starts_at: `${day} 12:00:00`,
    ends_at: `${day} 22:00:00`,
  });
  await post(`event/105/shifts/${shift.id}/places`, { people: [{ person_kind: "crew", person_id: cook.id }] });
  for (const [name, starts_time, ends_time] of [
    ["Lunch", "12:00", "14:00"],
    ["Dinner", "18:00", "19:00"],
  ])
    await post("event/105/meal-times", { event_day: day, name, starts_time, ends_time });
  const { days } = (await get(`event/105/meals/summary?day=${day}`)).data;
  // The shift from 12:00 to 22:00 covers lunch and dinner, so one person makes 2 expected meals.
  // Waiting counts people, so it is 1.
  expect(days).toContainEqual(expect.objectContaining({ day, expected: 2, waiting: 1 }));
});

it("expects an act's people as often as its advance says, on the days of their pass, and the desk agrees", async () => {
  const { get, post, world } = signIn();
  const [act] = advances(world).all(({ eventId, party }) => eventId === "101" && party.length > 1);
  const artist = passTypes(world).all(({ eventId, name }) => eventId === "101" && name === "Artist")[0]!;
  const event = world.events.find("101")!;
  const day = event.startDate!.slice(0, 10);
  // Read anew at each call, since the test compares the day before and after the passes are
  // issued.
  const expected = async () => {
    const { days } = (await get("event/101/meals/summary")).data;
    return days.find((each: { day: string }) => each.day === day).expected;
  };
  const before = await expected();
  const keys = act!.party.map(({ id }) => `${act!.id}/${id}`);
  const { data: made } = await post("event/101/passes/people", { keys, credential_id: artist.credential_id });
  await post("event/101/passes/issue", { pass_ids: made.map(({ id }: { id: number }) => id) });
  // The pass type allows one meal a day, yet each pass adds two: a party of 3 raises the count by
  // 6.
  expect([artist.access.meals_per_day, (await expected()) - before]).toEqual([1, 2 * keys.length]);

  const eat = async (request_key: string) =>
    (await post("event/101/desk/actions", { action: "give_meal", pass_id: made[0].id, request_key })).body.code;
  // The pass is now good on the first event day only, and the clock hasn't reached that day yet.
  artist.access.valid_dates = [day];
  expect(await eat("early")).toBe("no_meals_left");
  world.clock.moveTo(momentAt(event, event.startDate!));
  // Each call has its own request key, so each asks for a new meal. No code means that the meal
  // was given.
  expect([await eat("first"), await eat("second"), await eat("third")]).toEqual([
    undefined,
    undefined,
    "no_meals_left",
  ]);
});
