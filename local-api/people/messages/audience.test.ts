import { expect, test } from "vitest";
import { artists } from "../../artists/artists.ts";
import { programmingItems } from "../../artists/programme.ts";
import { World } from "../../world.ts";
import { recipientsOf } from "./audience.ts";

test("an act's team reads the stage that the act plays on by now", () => {
  const world = new World();
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 1);
  programmingItems(world).change(set!.id, { venue_id: 2 });
  const [first] = recipientsOf(world, "101", { groups: [{ source: "collaborators" }] });
  expect(first!.merge).toMatchObject({ performer: "Orchid & Iron", stage: "Quay Room" });
});

test("an act is written to before anybody has named its team", () => {
  const world = new World();
  const named = { display_name: "Tin Parade", primary_contact_email: "tin@parade.example" };
  artists(world).create({ ...artists(world).find("1")!, ...named });
  const reached = recipientsOf(world, "101", { groups: [{ source: "collaborators" }] });
  expect(reached.at(-1)).toMatchObject({ email: "tin@parade.example", merge: { performer: "Tin Parade" } });
});
