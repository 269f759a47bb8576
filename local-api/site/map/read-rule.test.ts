/*
 * Gives readRule sentences as an event team might write them and compares the kind and parameters
 * it finds, using the places of event 101.
 */
import { expect, test } from "vitest";
import { World } from "../../world.ts";
import { placesOf } from "../map-places.ts";
import { readRule } from "./read-rule.ts";

// Each row holds a sentence, the kind expected and the parameters expected. The ids are those of
// places in that event, such as 9 and 10 for the exits.
test.each([
  ["Keep the two coffee vans apart", "keep_apart", { traders: { words: ["coffee"] }, metres: null }],
  [
    "Food trucks at least 10 m from market stalls",
    "keep_apart",
    { traders: { words: ["food"] }, others: { words: ["market"] }, metres: 10 },
  ],
  [
    "Keep mulled wine within 20 metres of the Long bar",
    "keep_near",
    { traders: { words: ["mulled", "wine"] }, items: [5], metres: 20 },
  ],
  [
    "No more than three drink traders in the Market lane",
    "zone_cap",
    { zone_id: 2, traders: { words: ["drink"] }, max: 3 },
  ],
  ["The food yard has 250 amps", "power_supply", { zone_id: 1, amps: 250 }],
  ["Nothing may block the exits", "keep_clear", { items: [9, 10] }],
  ["Make it nice", undefined, {}],
])("Orin reads “%s”", (text, kind, params) => {
  // An unreadable sentence gives undefined, which becomes an undefined kind, as the last row
  // expects.
  const { kind: found, params: read = {} } = readRule(text, placesOf(new World(), "101")) ?? {};
  expect({ kind: found, ...read }).toMatchObject({ kind, ...params });
});
