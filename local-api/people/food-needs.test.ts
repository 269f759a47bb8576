import { expect, test } from "vitest";
import { needsIn } from "./food-needs.ts";

test.each([
  ["Celiac, no peanuts", ["gluten_free", "nut_allergy"]],
  ["Vegetarisch, Erdnussallergie", ["vegetarian", "nut_allergy"]],
  ["Laktosefrei", ["dairy_free"]],
  ["Allergic to kiwi", ["other"]],
  ["None", []],
  ["Keine Allergien", []],
  ["Без рыбы", ["other"]],
])("the kitchen reads '%s' as %j", (note, needs) => expect(needsIn(note)).toEqual(needs));
