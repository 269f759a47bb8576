import { expect, test } from "vitest";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { World } from "../../world.ts";
import { travelReservations } from "../reservations.ts";

const path = "event/101/ground-transport";

test("a pickup is checked at its new time, also where it then comes after the driver's next one", async () => {
  const world = new World();
  const api = signIn(USERS.owner, world);
  const day = travelReservations(world).find("1")!.pickup_due_at!.slice(0, 10);
  const [first] = (await api.get(`${path}?day=${day}`)).data.pickups;
  const move = (time: string) => api.patch(`${path}/pickups/${first.id}`, { pickup_at: `${day} ${time}:00` });
  expect(await move("16:30")).toMatchObject({ body: { code: "plan_warnings" } });
  expect(await move("19:00")).toMatchObject({ data: { pickup_at: `${day} 19:00:00` } });
});

test("drivers keep their pickups, shuttles and link under a new name", async () => {
  const api = signIn(USERS.owner, new World());
  const before = (await api.get("links/driver-day/demo")).data;
  await api.patch(`${path}/drivers/1`, { name: "Donna Hill" });
  const after = (await api.get("links/driver-day/demo")).data;
  expect(after).toMatchObject({ driver_name: "Donna Hill", pickups: [{}, {}], shuttles: [{}] });
  expect(after.pickups).toHaveLength(before.pickups.length);
});
