/*
 * Runs the world's clock around a landing and checks what becomes of the pickup, its warnings and
 * the suggested change of driver. Times are set relative to the scheduled arrival of journey 1, so
 * the tests don't depend on the day they run.
 */
import { expect, test } from "vitest";
import { HOUR } from "../../clock.ts";
import { momentAt } from "../../events/event-rules.ts";
import { lastMessageTo } from "../../outside/messages.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { World } from "../../world.ts";
import { travelReservations } from "../reservations.ts";

test("a flight that is late in the air moves its pickup by itself, and its driver's next one is seen to", async () => {
  const world = new World();
  const api = signIn(USERS.owner, world);
  const journey = travelReservations(world).find("1")!;
  const day = journey.pickup_due_at!.slice(0, 10);
  const groundDay = async () => (await api.get(`event/101/ground-transport?day=${day}`)).data;
  const lands = momentAt(world.events.find("101")!, journey.segments[0]!.scheduled_arrival_at!);

  // Five hours ahead is outside the three hours in which the hourly check looks at a flight, so
  // the pickup keeps its time.
  world.clock.moveTo(new Date(+lands - 5 * HOUR));
  expect(await groundDay()).toMatchObject({ warnings: [], pickups: [{ pickup_at: `${day} 15:10:00` }, {}] });
  world.clock.moveTo(new Date(+lands - HOUR));
  const { pickups, planner } = await groundDay();
  // The 45 minutes of delay move the pickup from 15:10 to 15:55.
  expect(pickups[0]).toMatchObject({ pickup_at: `${day} 15:55:00`, arrives_at: `${day} 15:20:00` });

  await api.post("event/101/ground-transport/replans", { day });
  expect((await groundDay()).planner.replans).toHaveLength(2);
  // This suggestion was read before the request for replans and must still be open to approval
  // after it.
  const [{ proposal_id, version }] = planner.replans;
  await api.post(`event/101/today/proposals/${proposal_id}/approve`, { expected_version: version });
  expect(await groundDay()).toMatchObject({ warnings: [], planner: { replans: [] } });
  expect(lastMessageTo(world, "+44 7700 900116")?.subject).toContain("Mira Solberg");
});

test("a party that doesn't fit into another driver's car stays with its own", async () => {
  const { world, post } = signIn();
  // Six people are too many for the cars of the drivers who are free, so nobody is suggested.
  travelReservations(world).find("1")!.traveler_count = 6;
  const late = await post("event/101/ground-transport/pickups/1/flight-late", { minutes: 45 });
  expect(late.data.replan).toBeNull();
});

test("nobody arrives by a flight that is cancelled, and the plan says to check its pickup", async () => {
  const { world, get, patch } = signIn();
  const journey = travelReservations(world).find("1")!;
  const day = journey.pickup_due_at!.slice(0, 10);
  const lands = momentAt(world.events.find("101")!, journey.segments[0]!.scheduled_arrival_at!);
  // Just the flight is off; the journey itself stays booked.
  journey.segments[0]!.status = "cancelled";
  // Two hours after the landing the journey would otherwise count as arrived.
  world.clock.moveTo(new Date(+lands + 2 * HOUR));
  expect(journey).toMatchObject({ status: "booked", segments: [{ status: "cancelled" }] });
  const pathOfDay = `event/101/ground-transport?day=${day}`;
  expect((await get(pathOfDay)).data.warnings).toContainEqual({ code: "flight_off", trip_keys: ["1"] });
  expect(await patch("event/101/ground-transport/pickups/1", { driver_id: null })).toMatchObject({ status: 200 });
  // Once the pickup is called off too, there is nothing left to check.
  journey.pickup_status = "cancelled";
  expect((await get(pathOfDay)).data.warnings).toEqual([]);
});
