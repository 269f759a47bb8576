/*
 * Checks that missing access settings get defaults while given ones stay, and that toggling list
 * values leaves the input alone.
 */
import { expect, test } from "vitest";
import { toggleListValue, toPassTypeAccess } from "./pass-type-access";

test("only what a pass type lacks takes its default", () => {
  const none = { ticket_type_id: null, zone_ids: [], valid_from_time: null, meals_per_day: 0, prints_photo: false };
  expect(toPassTypeAccess({})).toMatchObject(none);
  const access = { zone_ids: [3], meals_per_day: 2 };
  expect(toPassTypeAccess({ access })).toMatchObject({ ...none, ...access });
});

test("a value that is toggled twice comes last", () => {
  // Frozen, so changing it in place would throw.
  expect(toggleListValue(toggleListValue(Object.freeze([1, 2]), 1), 1)).toEqual([2, 1]);
});
